/*
 * Holds `hash256` to known digests in its forms, and `unpackedText` to reading packed and plain
 * texts alike.
 */
import { expect, test } from 'vitest';
import { hash256, unpackedText } from './encodings.ts';

test('SHA-256 of the UTF-8 bytes, in three forms', async () => {
  expect(await hash256('قهوة', 2)).toBe('16279a3c895acf10df4635d3364599fe4721da0c7047eb97c7b19fd773bd5402');
  expect(await hash256('abc', 1)).toBe('ungWv48Bz+pBQUDeXa4iI7ADYaOWF3qctBD/YfIAFa0=');
  expect(await hash256('abc')).toHaveLength(32);
});

// The comma makes `atob` throw; "Summer sale" passes it, since spaces are skipped, and fails only
// as UTF-8.
test.each([
  ['2K7YqNiy', 'خبز'],
  ['Buy 12, get 2', 'Buy 12, get 2'],
  ['Summer sale', 'Summer sale'],
])('a text of the company, packed or not: %s', (text, read) => {
  expect(unpackedText(text)).toBe(read);
});

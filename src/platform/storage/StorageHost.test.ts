/*
 * Writes through the app's file functions into storage in memory and reads the content back, once
 * with writes that overlap and once with an entry put straight on the disk.
 */
import { expect, test } from 'vitest';
import { MemoryDisk, memoryStorage } from './memoryStorage.ts';

test('files that are written at the same time keep what is theirs', async () => {
  const { files } = await memoryStorage();
  // One name begins with the whole of another, and each text holds its own name, so bytes that
  // went to the wrong file would show.
  const names = ['images/shelf', 'images/shelf_', 'media/plan'];
  await Promise.all(names.map((name) => files.write(name, `This is ${name}`)));
  for (const name of names) expect(new TextDecoder().decode(await files.read(name))).toBe(`This is ${name}`);
});

// Private windows of Safari take no Blob, and earlier versions have stored nothing else.
test('files are stored as bytes, and those that were stored as Blobs are still read', async () => {
  const disk = new MemoryDisk();
  await disk.files.set('images/earlier', new Blob(['a picture']));
  const { files } = await memoryStorage(disk);
  await files.write('images/now', 'a picture');
  expect(await disk.files.get('images/now')).toBeInstanceOf(ArrayBuffer);
  for (const name of ['images/earlier', 'images/now'])
    expect(new TextDecoder().decode(await files.read(name))).toBe('a picture');
});

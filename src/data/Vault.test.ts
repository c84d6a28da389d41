/*
 * Follows a token from readable text in its table, through the sealing at a restart, to `open`,
 * which gives it back here and yields null under another browser's key.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';

test('keys and tokens lie encrypted after a download and after a restart, and only this browser opens them', async () => {
  const t = await startTestApp({ user: 'sami' });
  const read = () => t.rows<{ ZatcaToken: string }>('SELECT ZatcaToken FROM bfrdOwner');
  // Written by plain SQL, so it lies readable until the restart; the Arabic letters take several
  // bytes each in UTF-8.
  await t.rows("UPDATE bfrdOwner SET ZatcaToken = 'terminal|كلمة'");
  await t.restart();
  const [owner] = await read();
  expect(owner!.ZatcaToken).toMatch(/^sealed:[\w+/=]+$/);
  expect(await t.app.data.vault.open(owner!.ZatcaToken)).toBe('terminal|كلمة');
  expect(await t.rows('SELECT Token FROM bfrdUserToken')).toEqual([
    { Token: expect.stringMatching(/^sealed:/) },
  ]);

  const other = await startTestApp({ isNew: true });
  // AES-GCM checks integrity: a foreign key makes decryption throw, and `open` turns that into
  // null.
  expect(await other.app.data.vault.open(owner!.ZatcaToken)).toBeNull();
  // What has come in the meantime can be read until it is encrypted.
  expect(await other.app.data.vault.open('new')).toBe('new');
});

/*
 * Checks the order inside a full synchronisation: a failed upload ends it before the download, and
 * a repeated run completes both.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('a full synchronisation sends the work first, and replaces no data when that fails', async () => {
  const t = await startTestApp({ user: 'sami' });
  const synchronise = async () => {
    const result = t.app.sync.fullSync({ syncDownloadGuid: crypto.randomUUID() });
    await t.wait(0);
    return result;
  };
  t.company.setSetting('MoneyRound', 1);
  t.company.fail('InsertUploadRecords', 'drop');
  expect(await synchronise()).toMatchObject({ ok: false });
  // The company already says 1, so 2 shows that the download has replaced nothing.
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(2);

  expect(await synchronise()).toEqual({ ok: true });
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
  expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
});

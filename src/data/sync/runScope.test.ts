/*
 * Runs a full synchronisation twice against a practice company, first with its upload cut off and
 * then undisturbed, and reads from one setting whether new data arrived.
 */
import { beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

let t: TestApp;
beforeEach(async () => {
  t = await startTestApp({ user: 'sami' });
});

test('a full synchronisation sends the work first, and replaces no data when that fails', async () => {
  // The device holds 2, so a 2 after the failed run proves that no download followed.
  t.company.setSetting('MoneyRound', 1);
  t.company.fail('InsertUploadRecords', 'drop');
  expect((await t.run(() => t.app.sync.fullSync())).answer).toMatchObject({ ok: false });
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(2);

  expect((await t.run(() => t.app.sync.fullSync())).answer).toEqual({ ok: true });
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
  expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
});

/*
 * Saves results through `recordResults` inside a real document save of a test app, then reads the
 * rows of the table to see what was corrected and what was added. Uploads between the saves close
 * the earlier rows, and settings change how results are joined.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { foundToday, type NewResult, recordResults } from './results.ts';

/**
 * Latitudes end at 90 and longitudes at 180, so this is no real place. No test here looks at the
 * coordinates.
 */
const nowhere = { latitude: 999, longitude: 999, LivePosition: false };

async function atWork(settings: Record<string, number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}

/**
 * One call is one save. Its results do not correct each other, so a correction takes a second
 * call.
 */
const record = (t: TestApp, ...results: NewResult[]) =>
  t.run(() =>
    t.app.tolka.saveDocument(async (tx, save) => {
      await recordResults(t.app, tx, save, results, nowhere);
      return true;
    }),
  );

interface Stored {
  SurveyProcessID: string;
  SurveyBatchID: string;
  CustomInt1: number;
  PictureID: string | null;
}
const stored = (t: TestApp) =>
  t.rows('SELECT * FROM bfruSupervisorSurveyResults ORDER BY Id') as unknown as Promise<Stored[]>;

const water = (CustomInt1: number): NewResult => ({
  record: 'FieldItemExist',
  MainEntityValue: 1,
  CustomInt1,
});
const juice = (CustomInt1: number): NewResult => ({
  record: 'FieldItemExist',
  MainEntityValue: 2,
  CustomInt1,
});

test('an answer is corrected until the company may have it, then it gets another one', async () => {
  const t = await atWork();
  await record(t, water(5), juice(6));
  await record(t, water(7));
  expect((await stored(t)).map((row) => row.CustomInt1)).toEqual([7, 6]);
  await t.run(() => t.app.sync.fullUpload());
  t.setClock(new Date(2026, 2, 2, 11));
  // The row with 7 is uploaded and no longer open, so this one is added.
  await record(t, water(8));
  const rows = await stored(t);
  expect(rows.map((row) => row.CustomInt1)).toEqual([7, 6, 8]);
  // Though a new row, it belongs to the process and batch of the day's first result.
  expect(rows[2]).toMatchObject({
    SurveyProcessID: rows[0]!.SurveyProcessID,
    SurveyBatchID: rows[0]!.SurveyBatchID,
  });
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruSupervisorSurveyResults')).toHaveLength(3);
  const found = await t.app.data.transaction((tx) => foundToday(t.app, tx, ['FieldItemExist']));
  // The 8 replaces the 7 under the same key, which keeps its place before the juice.
  expect(found.map((row) => [row.MainEntityValue, row.CustomInt1])).toEqual([
    [1, 8],
    [2, 6],
  ]);
});

// With 0 the later picture joins the batch of the first row, with 2 it gets its own.
test.each([0, 2])(
  'pictures are added to those that wait for the upload, with mode %i',
  async (SVPictureMode) => {
    const t = await atWork({ SVPictureMode });
    const picture = (PictureID: string): NewResult => ({ record: 'FieldItemExistImage', PictureID });
    await record(t, water(1), picture('a'), picture('b'));
    await record(t, picture('c'));
    const rows = await stored(t);
    expect(rows.map(({ PictureID }) => PictureID)).toEqual([null, 'a', 'b', 'c']);
    expect(rows[3]!.SurveyBatchID === rows[0]!.SurveyBatchID).toBe(SVPictureMode === 0);
  },
);

// With 1 the second audit corrects the first; with 2 both stay, each in its own batch.
test('each audit of a van is a new one where the company wants that', async () => {
  const audit: NewResult = { record: 'VanAuditCash', MainEntityValue: 101, CustomNumeric1: 5 };
  for (const [VanAuditMode, count] of [
    [1, 1],
    [2, 2],
  ] as const) {
    const t = await atWork({ VanAuditMode });
    await record(t, audit);
    await record(t, audit);
    expect(new Set((await stored(t)).map(({ SurveyBatchID }) => SurveyBatchID)).size).toBe(count);
  }
});

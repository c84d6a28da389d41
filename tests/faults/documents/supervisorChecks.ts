/*
 * Records a random choice of three items as found, together with one new picture, in a single
 * document. The check then builds a key from the date, item and picture of each row, and expects
 * no two rows to share one.
 */
import type { DeviceRow } from '../../../src/data/sync/upload/deviceRows.ts';
import { type NewResult, recordResults } from '../../../src/surveys/checks/results.ts';
import { documentKind } from '../documentKind.ts';

/**
 * Latitude ends at 90 and longitude at 180, so 999 can't be taken for a real place.
 */
const nowhere = { latitude: 999, longitude: 999, LivePosition: false };

/** What is found of an item is found again and again: until the company has it, it stays one result. */
export default documentKind(
  (app, random) => {
    // below(2) gives 0 or 1, and 0 drops the item; with none left the picture is still recorded.
    const items = [1, 2, 3].filter(() => random.below(2));
    const found = items.map(
      (MainEntityValue): NewResult => ({
        record: 'FieldItemExist',
        MainEntityValue,
        CustomInt1: random.below(99),
      }),
    );
    const picture: NewResult = { record: 'FieldItemExistImage', PictureID: crypto.randomUUID() };
    return app.tolka.saveDocument(async (tx, save) => {
      await recordResults(app, tx, save, [...found, picture], nowhere);
      return true;
    });
  },
  (rowsOf: (table: string) => DeviceRow[]) => {
    const rows = rowsOf('bfruSupervisorSurveyResults');
    const moments = new Set(
      rows.map((row) => `${row.SurveyBatchDate} ${row.MainEntityValue} ${row.PictureID}`),
    );
    if (moments.size < rows.length) throw new Error('A result stands twice');
  },
  { changesEarlier: 3 },
);

/*
 * Checks the two calculations behind a merchandiser's percentages: the rates of her route, from
 * plain numbers, and her own rating, from survey records put into the test database.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { routeRates } from '../../../core/product/dayVisits.ts';
import { readSelfAssessment } from './selfAssessment.ts';

// Rates are cut, not rounded: 9 of 14 is 64.3 and gives 64, 6 of 14 is 42.9 and gives 42, 6 of 9
// is 66.7 and gives 66. Where there is nothing to divide by, the rate is 0.
test.each([
  [{ planned: 0, inRoute: 0, soldInRoute: 0 }, [0, 0, 0]],
  [{ planned: 14, inRoute: 0, soldInRoute: 0 }, [0, 0, 0]],
  [{ planned: 14, inRoute: 9, soldInRoute: 6 }, [64, 42, 66]],
])('%j makes %j %%', (visits, rates) => {
  // The three visits outside the route must not change any rate. Object.values makes the order of
  // the fields count.
  expect(Object.values(routeRates({ ...visits, outRoute: 3, soldOutRoute: 3 }))).toEqual(rates);
});

test("a merchandiser's own rating counts the last survey at each customer, if it is of today and about her work", async () => {
  const [OWN_WORK, OTHER] = [7, 8];
  const t = await startTestApp({
    user: 'maya',
    settings: { SelfAssessmentSurveyGroupID: OWN_WORK },
  });
  const rating = () => t.app.data.transaction((tx) => readSelfAssessment(t.app, tx));
  expect(await rating()).toBeUndefined();
  // Customer 101 counts with S2, 0.5 + 0.25. 102 drops out because the last survey there is of
  // another group, 103 because it is of the day before. The mean of 75 and 66.1 is 70.55, cut to
  // 70.
  const reports: [serial: number, CustomerID: number, MSGroupID: number, day: string, values: number[]][] = [
    [1, 101, OWN_WORK, '20260302', [0.1]],
    [2, 101, OWN_WORK, '20260302', [0.5, 0.25]],
    [3, 102, OWN_WORK, '20260302', [0.9]],
    [4, 102, OTHER, '20260302', [1]],
    [5, 103, OWN_WORK, '20260301', [1]],
    [6, 104, OWN_WORK, '20260302', [0.6, 0.061]],
  ];
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruMSReportHeader: reports.map(([MSReportSerial, CustomerID]) => ({
        MSReportType: 1,
        MSReportNumber: `S${MSReportSerial}`,
        MSReportSerial,
        CustomerID,
      })),
      bfruMSReportDetail: reports.flatMap(([serial, CustomerID, MSGroupID, day, values]) =>
        values.map((MSChoiceNumVal, MSIssueID) => ({
          MSReportType: 1,
          MSReportNumber: `S${serial}`,
          CustomerID,
          MSGroupID,
          MSIssueID,
          MSReportDate: `${day}100000000`,
          MSChoiceNumVal,
        })),
      ),
    }),
  );
  // 75 and 66.1
  expect(await rating()).toBe(70);
  // With S2 belonging to somebody else, S1 becomes the last one at customer 101: 10 and 66.1 make
  // 38.05.
  await t.rows("UPDATE bfruMSReportHeader SET _OwnerID = 999 WHERE MSReportNumber = 'S2'");
  expect(await rating()).toBe(38);
});

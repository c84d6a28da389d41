/*
 * Drives both supervisor boards through a started app, with result tables that the tests fill or
 * empty themselves. The table tests put in rows, open a board and compare the controller's entries
 * and total with numbers reckoned by hand. The others tap through the screens and read the text
 * shown, including search, the page of one entry and the state without scores.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { ExceptionResult } from '../../data/tables/exceptions.ts';
import type { ElementScore } from '../../data/tables/scoreboard.ts';
import type { ScoreBoardController } from './ScoreBoardController.ts';

const SALESMEN = 'scoreboardmanagement-scoreboard';
const MERCHANDISERS = 'scoreboardmanagement-fieldcheckscoreboard';

const huda = () => startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });

/** What the board says of each subject and person: his name, the percentage, and the points where there are some. */
async function board(t: TestApp, code: typeof SALESMEN | typeof MERCHANDISERS) {
  // The screen has to be open before its controller is asked for, as its entries are read on
  // opening.
  await t.open(code);
  const screen = t.app.core.getViewController(code) as ScoreBoardController;
  // Percentages are rounded here because those of single people are quotients of points and
  // weight, and need not be whole.
  const told = (side: 'Subject' | 'Person') =>
    screen.entries[side].map((entry) => [screen.nameOf(entry), Math.round(entry.percent), entry.points]);
  return { subjects: told('Subject'), people: told('Person'), total: screen.total };
}

// Salesmen --------------------------------------------------------------------------------------------------------------

const [RETURNS, ROUTE] = [11, 12];
const [SAMI, OMAR, TARIQ, WALID] = [1, 6, 8, 4];
type Found = [
  ExceptionID: number,
  UserID: number,
  weight: number,
  score: number,
  other?: Partial<ExceptionResult>,
];

async function found(results: Found[]) {
  const t = await huda();
  await t.app.data.transaction(async (tx) => {
    // The results that the app starts with would mix with those of the case.
    await tx.executeSql('DELETE FROM bfrdExceptionTrackingResult');
    // The fifth part of a tuple is spread last, so a case can move its row to another month,
    // period or customer. Without it a row is monthly, of March 2026 and of no customer.
    await tx.insertData({
      bfrdExceptionTrackingResult: results.map(([ExceptionID, UserID, weight, score, other], index) => ({
        ExceptionResultID: index + 1,
        ExceptionID,
        UserID,
        CustomerID: null,
        ExceptionTrackingPeriodID: 4,
        ExecutionDate: '20260301050000000',
        ExceptionScoreWeight: weight,
        ExceptionScore: score,
        ExceptionStatusID: 5,
        ...other,
      })),
    });
  });
  return board(t, SALESMEN);
}

// In the first case 70 % and 81 % have the mean 75.5, so 76 %, and 76 % of 20 gives 15.2, so 15
// points. Each person is reckoned from his rounded points instead: 16.2 becomes 16, and 16 of 20
// is 80 %. In the second, 28.5 points become 29, so both stand at 58 % and keep the order in which
// they were read.
test.each<[string, Found[], subjects: unknown[], people: unknown[], points: number]>([
  [
    'it is the rounded mean that weighs',
    [
      [RETURNS, SAMI, 20, 0.7],
      [RETURNS, OMAR, 20, 0.81],
    ],
    [['Few returns', 76, 15]],
    [
      ['Omar Khalil', 80, 16],
      ['Sami Haddad', 70, 14],
    ],
    15,
  ],
  [
    'a half counts as a half, whatever the computer makes of it',
    [
      [RETURNS, SAMI, 50, 0.57],
      [RETURNS, OMAR, 50, 0.58],
    ],
    [['Few returns', 58, 29]],
    [
      ['Sami Haddad', 58, 29],
      ['Omar Khalil', 58, 29],
    ],
    29,
  ],
  [
    'points of several exceptions add up, and what weighs most comes first',
    [
      [RETURNS, SAMI, 10, 0.5],
      [ROUTE, SAMI, 30, 0.5],
    ],
    [
      ['Route followed', 50, 15],
      ['Few returns', 50, 5],
    ],
    [['Sami Haddad', 50, 20]],
    20,
  ],
  [
    'other months, other periods, customers and people who are no salesmen do not count',
    [
      [RETURNS, SAMI, 10, 0.5],
      [RETURNS, OMAR, 10, 1, { ExecutionDate: '20260228050000000' }],
      [RETURNS, OMAR, 10, 1, { ExceptionTrackingPeriodID: 1 }],
      [RETURNS, TARIQ, 10, 1, { CustomerID: 101 }],
      [RETURNS, WALID, 10, 1],
    ],
    [['Few returns', 50, 5]],
    [['Sami Haddad', 50, 5]],
    5,
  ],
])('salesmen: %s', async (_, results, subjects, people, points) => {
  // The total also has a weight and a percentage, which `toMatchObject` leaves out of the
  // comparison.
  expect(await found(results)).toMatchObject({ subjects, people, total: { points } });
});

test('a supervisor sees where her salesmen are weak, and who it is', async () => {
  const t = await huda();
  await t.tap('MyScoreboard');
  expect(t.shown()).toMatch(/Score this month \d+ of .* Invoices paid in time 49 % 12 of 25 points Low/);
  await t.tap('Details', 'Invoices paid in time');
  expect(t.shown()).toMatch(
    /Invoices paid in time 49 % Low .*Sami Haddad 62 % .*Youssef Amer 29 % 7 of 25 points Low/,
  );
  await t.tap('backButton');
  await t.tap('BySalesman');
  await t.tap('titlebarSearch');
  // The name is typed in Arabic though the list shows it in English: the search looks through the
  // names of a row, not through the text on the screen.
  await t.type('searchField', 'يوسف');
  expect(t.shown()).toContain('Youssef Amer');
  expect(t.shown()).not.toContain('Sami Haddad');
  await t.tap('Details', 'Youssef Amer');
  expect(t.shown()).toMatch(/Youssef Amer 38 of .* Few returns 38 % 11 of 30 points Low Route followed/);
  // Month 3 is April, as months count from 0. After a minute the open screen has read again, and
  // the results of March no longer belong to the current month.
  t.setClock(new Date(2026, 3, 1));
  await t.wait(60_000);
  expect(t.shown()).toContain('No scores yet');
});

// Merchandisers ---------------------------------------------------------------------------------------------------------

test('merchandisers stand by their average, elements as the company orders them', async () => {
  const t = await huda();
  const [SHELVES, PRICES] = [
    { MSIssueID: 1, MSIssueDescLan1: 'Shelves', MSIssueSequence: 1, MSIssueWeight: 0.2 },
    { MSIssueID: 2, MSIssueDescLan1: 'Prices', MSIssueSequence: 2, MSIssueWeight: 0.1 },
  ];
  // Prices are put in before shelves, so the expected order can come from `MSIssueSequence` alone.
  // Shelves reach (65 + 80) / 2 = 72.5, so 73 %, and 14.5, so 15 points. The total is the mean of
  // all three scores, 235 / 3, so 78 %, not that of the two subjects.
  const scores: Partial<ElementScore>[] = [
    { ...PRICES, ToOwnerID: 1, ToOwnerDescLan1: 'Maya', ElementScore: 90, WeightedElementScore: 9 },
    { ...SHELVES, ToOwnerID: 2, ToOwnerDescLan1: 'Rami', ElementScore: 65, WeightedElementScore: 13 },
    { ...SHELVES, ToOwnerID: 1, ToOwnerDescLan1: 'Maya', ElementScore: 80, WeightedElementScore: 16 },
  ];
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('DELETE FROM bfrdScoreboard');
    await tx.insertData({ bfrdScoreboard: scores });
  });
  expect(await board(t, MERCHANDISERS)).toEqual({
    subjects: [
      ['Shelves', 73, 15],
      ['Prices', 90, 9],
    ],
    people: [
      ['Maya', 85, undefined],
      ['Rami', 65, undefined],
    ],
    total: { percent: 78 },
  });
});

test('nobody was scored yet', async () => {
  const t = await huda();
  await t.rows('DELETE FROM bfrdScoreboard');
  await t.tap('FieldCheckScoreBoard');
  expect(t.shown()).toContain('No scores yet');
});

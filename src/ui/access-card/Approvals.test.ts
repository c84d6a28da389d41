/*
 * Tests what Approvals remembers and what it saves, without the dialog itself: prepared answers
 * stand in for the supervisor, and the steps of the test app show how often she was asked. Asking
 * is tried with pairs of questions, to see which approval covers which question. Saving is tried
 * by adding an approval, saving it with a document and comparing the rows of bfruACReason. Most of
 * it needs an open visit and the number series below, since both end up in the rows.
 */
import { expect, test } from 'vitest';
import { CUSTOMER, startVisits, type TestVisits } from '../../visits/customer/testVisits.ts';
import type { Approval, ApprovalDetails, Reason } from './Approvals.ts';
import { Approvals } from './Approvals.ts';
import { testApproval } from './testApproval.ts';

/**
 * The next numbers to be given out. They return in the expected rows: prefix A and serial 7 as
 * 'A7', the log serial as 50.
 */
const numbers = [
  { VouTypeID: 1, VouTypeCode: 'LOGSERIAL', VouPrefix: '', CurrentSerial: 50, VouTypeBarcodeID: 1 },
  { VouTypeID: 2, VouTypeCode: 'ACREASON', VouPrefix: 'A', CurrentSerial: 7, VouTypeBarcodeID: 1 },
];

const reason = (ReasonUseACID: number, changes: Partial<Reason> = {}): Reason => ({
  ReasonUseACID,
  ReasonUseACDescLan1: `reason ${ReasonUseACID}`,
  ReasonUseACDescLan2: null,
  ReasonUseACDescLan3: null,
  ReasonUseACDescLan4: null,
  ...changes,
});

/**
 * The prepared operation has to be marked as one with reasons, or the chosen ones would not be
 * expected in the rows.
 */
const withReasons = { ...testApproval('X').ACTransRecord, IsHaveReasons: 1 as const };

async function inVisit(): Promise<TestVisits & { approvals: Approvals }> {
  const t = await startVisits({}, { bfrdOwnerVou: numbers });
  await t.visit();
  return { ...t, approvals: new Approvals(t.app) };
}

/**
 * Starts with a new Approvals each time, but in the same database: the rows returned include those
 * of earlier calls, and the numbering goes on.
 */
const saved = async (t: TestVisits, approval: Approval, ...columns: string[]) => {
  const approvals = new Approvals(t.app);
  approvals.add(approval);
  await t.app.data.transaction((tx) =>
    approvals.save(tx, { type: 4, number: 'INV00007', date: '20260302101500000' }),
  );
  return t.rows('bfruACReason', ...columns);
};

type Question = [details: ApprovalDetails, item?: number];

// Each row has two questions and whether the second needs an approval of its own. Covering goes by
// every part: 4 is within 5, but 5.01 is not, nor is a value with pieces where only the value was
// allowed.
test.each<[string, first: Question, then: Question, isAsked: boolean]>([
  ['the same question', [{ messageParams: [3] }, 1], [{ messageParams: [3] }, 1], false],
  ['another one', [{ messageParams: [3] }, 1], [{ messageParams: [4] }, 1], true],
  ['another item', [{}, 1], [{}, 2], true],
  ['less', [{ covers: { value: 5, pieces: 1 } }], [{ covers: { value: 4 }, ACCustomField8: 4 }], false],
  ['more', [{ covers: { value: 5 } }], [{ covers: { value: 5.01 } }], true],
  ['something else as well', [{ covers: { value: 5 } }], [{ covers: { value: 5, pieces: 1 } }], true],
  [
    'another customer',
    [{ covers: { value: 5 } }],
    [{ covers: { value: 5 }, ACCustomField3: CUSTOMER + 1 }],
    true,
  ],
  ['whatever is asked', [{ messageParams: [3] }], [{ covers: 'all', messageParams: [4] }], false],
])('a supervisor has allowed what she was asked for, or less: %s', async (_, first, then, isAsked) => {
  const { approvals, answers, steps } = await inVisit();
  const ask = ([details, item]: Question) => approvals.ask('CHNGITMPRICE', details, item);
  const asked = () => steps.filter((step) => step === 'CHNGITMPRICE').length;
  // No answer is prepared yet, so this counts as one question asked and leaves nothing to
  // remember.
  expect(await ask(first)).toBeUndefined();
  answers.CHNGITMPRICE = testApproval('CHNGITMPRICE');
  for (const question of [first, then, first, then]) {
    expect(await ask(question)).toMatchObject(answers.CHNGITMPRICE!);
  }
  // One asking failed, one was for `first`. A third comes only if `then` is not covered; the
  // second round adds none, so both approvals are kept side by side.
  expect(asked()).toBe(isAsked ? 3 : 2);
});

// In the expected rows, -1 as reason stands for a row without a chosen one, whether it holds his
// own words or nothing. At least one row is written even then. With reasons alone nobody approved,
// and the user is -1; with a card it is null.
test.each<[string, Partial<Approval>, unknown[][]]>([
  ['an operation without reasons', {}, [['A7', -1, '', 0, 4711, 1, 50]]],
  [
    'the reasons, and one in his own words',
    {
      ACTransRecord: withReasons,
      ACRecord: { ACID: 3, ACBarcode: 'C-3' },
      UserID: null,
      IsOnline: 0,
      ReasonList: [reason(1), reason(2)],
      CustomReason: 'late',
    },
    [
      ['A7', 1, 'reason 1', 3, null, 0, 50],
      ['A7', 2, 'reason 2', 3, null, 0, 50],
      ['A7', -1, 'late', 3, null, 0, 50],
    ],
  ],
  [
    'a reason that nobody chose',
    { ACTransRecord: { ...withReasons, HHActionID: 0 } },
    [['A7', -1, '', 0, 4711, 1, 0]],
  ],
  [
    'reasons alone',
    { IsUsingAC: 0, ACTransRecord: withReasons, UserID: null, IsOnline: 0, ReasonList: [reason(1)] },
    [['A7', 1, 'reason 1', 0, -1, 0, 50]],
  ],
])('rows of %s', async (_name, changes, rows) => {
  const t = await inVisit();
  const columns = ['ACReasonNumber', 'ReasonUseACID', 'ReasonUseACDescLan1', 'ACID', 'ACUserID', 'IsOnline'];
  expect(await saved(t, testApproval('X', changes), ...columns, 'HHLogSerial')).toEqual(rows);
  // The customer comes from the open visit, the number and type from the document it was saved
  // with.
  expect(
    await t.rows('bfruACReason', 'CustomerID', 'ACReasonTransNumber', 'ACReasonTransType'),
  ).toContainEqual([CUSTOMER, 'INV00007', 4]);
});

// Reasons share a number when customer and day are the same: the first two get A7, the next day
// A8, the other customer A9.
test('reasons about several customers and days have numbers of their own, and none is given out twice', async () => {
  const t = await inVisit();
  const ReasonList = [
    reason(1, { CustomerID: 1, RouteDate: 20260301 }),
    reason(2, { CustomerID: 1, RouteDate: 20260301 }),
    reason(1, { CustomerID: 1, RouteDate: 20260302 }),
    reason(1, { CustomerID: 2, RouteDate: 20260302 }),
  ];
  const approval = testApproval('X', { ACTransRecord: withReasons, ReasonList });
  expect(await saved(t, approval, 'ACReasonNumber', 'CustomerID')).toEqual([
    ['A7', 1],
    ['A7', 1],
    ['A8', 1],
    ['A9', 2],
  ]);
  // The four rows of the first saving are still there, so index 4 is the first row of the second.
  expect((await saved(t, approval, 'ACReasonNumber')).at(4)).toEqual(['A10']);
});

// Started without number series, so no row can be numbered. Saving must not throw, as that would
// take the document down with it; it writes no rows and reports VouNotFound instead.
test('a document is saved also where approvals have no numbers, and the company hears of it', async () => {
  const t = await startVisits();
  const noted: object[] = [];
  t.app.sync.insertSyncException = (exception) => void noted.push(exception);
  expect(await saved(t, testApproval('X'), 'Id')).toEqual([]);
  expect(noted).toEqual([expect.objectContaining({ HHExceptionMessage: 'VouNotFound' })]);
});

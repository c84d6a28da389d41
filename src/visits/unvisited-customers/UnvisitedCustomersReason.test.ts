/*
 * Runs the screen for unvisited customers in a test app, from its opening to the answer it hands
 * back. Both tests share leaveOut, which rewrites visits and route in the database before the
 * screen opens, because the screen reads them only once, when it loads. The tests then tap keys as
 * a salesman would and compare the answer, which is there only after the screen has closed.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Approval } from '../../ui/access-card/Approvals.ts';
import type { UnvisitedCustomersReasonController } from './UnvisitedCustomersReasonController.ts';

/** Of today's route two customers are left, and of yesterday's one: the first of the two. */
async function leaveOut(settings: Record<string, number>): Promise<{
  t: TestApp;
  ids: number[];
  asked: { answer: Approval | undefined };
  screen: UnvisitedCustomersReasonController;
}> {
  // The settings of a test come last and so win over the default given here.
  const t = await startTestApp({ user: 'sami', settings: { HHEntryReasonsMode: 1, ...settings } });
  const route = await t.rows<{ CustomerID: number }>(
    'SELECT CustomerID FROM bfrdRoute WHERE RouteDate = 20260302 ORDER BY CustomerSequence',
  );
  const ids = route.slice(0, 2).map(({ CustomerID }) => CustomerID);
  await t.app.data.transaction(async (tx) => {
    // The date is followed by a time because the query for left-out customers compares only the
    // first eight characters of the stamp.
    const visitedUntil = async (date: string, where: string) =>
      tx.executeSql(`UPDATE bfrdCustomer SET _LastVisitDate = '${date}090000000' WHERE ${where}`);
    // Everybody counts as visited today first; the next two updates then take two customers back.
    // In the other order this one would overwrite them.
    await visitedUntil('20260302', 'TRUE');
    await visitedUntil('20260228', `CustomerID = ${ids[0]}`);
    await visitedUntil('20260301', `CustomerID = ${ids[1]}`);
    // Moves one planned visit from 6 March to 1 March, so the first customer is planned on both
    // days. His last visit, 28 February, is before either. The second was visited on 1 March and
    // is missing only on the 2nd.
    await tx.executeSql(`UPDATE bfrdRoute SET RouteDate = 20260301 WHERE Id = (
      SELECT Id FROM bfrdRoute WHERE RouteDate = 20260306 AND CustomerID = ${ids[0]})`);
  });
  // Days after this one are looked at, here 1 and 2 March. It has to be set before the screen
  // opens and runs its query.
  t.app.core.setSetting('AccountedRouteDate', 20260228);
  const asked = await t.run(() => t.app.core.addPanelModal('tolka-unvisitedcustomersreason'));
  return { t, ids, asked, screen: t.app.core.getActiveModal() as UnvisitedCustomersReasonController };
}

/**
 * Reads the rows in view, so the filters of the screen count.
 */
const left = (screen: UnvisitedCustomersReasonController) =>
  screen.customerStore.rows.map(({ CustomerID, RouteDate }) => [CustomerID, RouteDate]);

// Mode 2 is not the one-for-all mode, so the three rows are explained separately and the answer
// carries a customer and a day with each reason.
test('each customer has reasons of his own for each day, chosen or in own words', async () => {
  const { t, ids, asked, screen } = await leaveOut({ UnvisitedReasonMode: 2 });
  const [first, second] = ids;
  expect(left(screen)).toEqual([
    [first, 20260301],
    [first, 20260302],
    [second, 20260302],
  ]);
  await t.tap('AddReason');
  expect(t.message()).toBe('SelectCustomerFirts');
  await t.tap('ok');
  await t.tap('RouteDate_20260302');
  await t.tap('SelectAll');
  await t.tap('AddReason');
  await t.tap('reason_2');
  await t.tap('ok');
  expect(screen.customerStore.count).toBe(0);
  // Called directly, since the view draws no Confirm key while a customer, here the first on 1
  // March, lacks a reason.
  await t.run(() => screen.onConfirmUnvisitedCustomersLabelTap({ key: 'Confirm' }));
  expect(t.message()).toBe('AddReasonsForCustomers');
  await t.tap('ok');

  await t.tap('All');
  await t.tap('Checked');
  await t.tap('AddReason');
  await t.type('CustomReason', 'I was ill');
  await t.tap('reason_1');
  await t.tap('ok');

  // The last one was a mistake.
  await t.tap('ShowCustomerWithoutReason');
  // Rows with reasons are in view again, and the name picks the third. Its dialog opens with
  // reason 2 marked; after both taps only reason 3 remains.
  await t.tap('ChangeReason', screen.lan(screen.customerStore.getAt(2)!, 'CustomerDesc'));
  await t.tap('reason_2');
  await t.tap('reason_3');
  await t.tap('ok');
  await t.tap('Confirm');
  expect(asked.answer?.ReasonList.map((one) => [one.CustomerID, one.RouteDate, one.ReasonUseACID])).toEqual([
    [first, 20260301, -1],
    [first, 20260301, 1],
    [first, 20260302, 2],
    [second, 20260302, 3],
  ]);
  // The salesman's own words have moved into an entry with the number -1, which leaves the common
  // field empty.
  expect([asked.answer?.ReasonList[0]?.ReasonUseACDescLan2, asked.answer?.CustomReason]).toEqual([
    'I was ill',
    '',
  ]);
});

test('one answer may count for all of them', async () => {
  const { t, asked } = await leaveOut({ UnvisitedReasonMode: 1 });
  await t.tap('AddReason');
  await t.tap('reason_4');
  await t.type('CustomReason', 'Flat tyre');
  await t.tap('ok');
  // An answer exists by now, so going back asks first, and "no" keeps the screen open with that
  // answer.
  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('no');
  await t.tap('Confirm');
  expect(asked.answer).toMatchObject({
    CustomReason: 'Flat tyre',
    ReasonList: [{ ReasonUseACID: 4 }],
  });
  // In this mode the dialog's answer is passed on as it is, without being spread over customers
  // and days.
  expect(asked.answer?.ReasonList[0]).not.toHaveProperty('CustomerID');
});

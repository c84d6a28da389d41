/*
 * Drives the account statement through a started test app, and checks what is shown as well as
 * what the controller holds. Both tests begin with a visit to a customer of today's route who owes
 * something. One follows the figures from the screen to the paper and then tries days in the wrong
 * order; the other cuts the connection and lets two answers overlap.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { paperOf } from '../../printing/testPaper.ts';

async function openStatement() {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<{ CustomerDescLan1: string; CustomerBalance: number }>(
    'SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerBalance > 0 LIMIT 1',
  );
  // The screen takes its customer from the setting VisitCustomerID, so the visit comes before the
  // opening.
  await t.visitCustomer(customer!.CustomerDescLan1);
  await t.open('sales-customercredittransaction');
  const screen = t.app.core.getViewController(
    'sales-customercredittransaction',
  ) as unknown as Screens['sales-customercredittransaction'];
  return { t, screen, owed: customer!.CustomerBalance };
}

test('the account of the chosen days ends with what the customer owes, on the screen and on paper', async () => {
  const { owed, screen, t } = await openStatement();
  expect(t.shown()).toContain('Nothing in these days');

  // The statement opens on the month so far. One month back from its first day gives 2026/02/01,
  // which the paper shows below.
  await t.tap('FromDate');
  await t.tap('Month_Down');
  await t.tap('Ok');
  const { ClosingBalance, OpeningBalance, TransDetail } = screen;
  expect(ClosingBalance).toBe(owed);
  // Opening balance plus all movements must give the debt; close is enough, as sums of fractions
  // may be off by a hair.
  expect(TransDetail.reduce((sum, { TotalAmount }) => sum + TotalAmount, OpeningBalance)).toBeCloseTo(owed);
  expect(t.shown()).toContain(t.app.utils.moneyText(owed));

  const paper = await paperOf(t, async () => screen.onTransactionLabelTap({ key: 'Print' }) as Promise<void>);
  expect(paper).toMatchObject({ LayoutDocID: 41 });
  expect(paper!.printData.CustomerCreditTransaction).toHaveLength(TransDetail.length);
  expect(paper!.printData.CustomerCreditTransaction![0]).toMatchObject({
    FromDate: '2026/02/01',
    ToDate: '2026/03/02',
    DocumentDate: expect.stringMatching(/^2026\/02\/\d\d \d\d:00:00$/),
  });

  // The first day cannot lie behind the last one.
  await t.tap('ToDate');
  // Two months back from 2 March is 2 January, before the first day of 1 February: the choice is
  // refused and ToDate stays.
  await t.tap('Month_Down');
  await t.tap('Month_Down');
  await t.tap('Ok');
  expect([t.message(), screen.ToDate]).toEqual(['invalidSelectedDate', '20260302000000000']);
});

test('without an answer it says so, and a late answer does not take the place of a newer one', async () => {
  const { screen, t } = await openStatement();
  t.isOnline = false;
  await t.tap('refresh');
  expect(t.shown()).toContain('The company does not answer');
  t.isOnline = true;
  await t.tap('Refresh');
  expect([screen.failure, t.shown()]).toEqual([undefined, expect.stringContaining('Nothing in these days')]);

  // Setting the field asks for nothing yet; the tap on refresh does. Its answer comes after 5000
  // ms, when Today has asked again, and must not fill the list.
  screen.FromDate = '20260101000000000';
  t.company.fail('GetCustomerCreditTransaction', 'delay:5000');
  await t.tap('refresh');
  await t.tap('Today');
  await t.wait(6000);
  expect([screen.isLoading, screen.TransDetail]).toEqual([false, []]);
});

/** What is paid need not be a voucher: here it is a plain debt of a customer, on a screen of its own. */
import { html } from 'lit';
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { Approvals } from '../access-card/Approvals.ts';
import { paymentLinesView } from './PaymentLinesView.ts';
import type { PaidDocument } from './paymentFacts.ts';
import { type PaymentLine, paymentOf } from './paymentOf.ts';
import { WaysToPay } from './WaysToPay.ts';

// Follows one debt of 100 through both views: all of it is first filled in as cash, then a cheque
// of 40 leaves 60.
test('a debt is paid by a cheque, and the rest in cash', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { customer, data, utils } = t.app;
  const screen = t.app.core.activePanel!;
  const debtor = (await data.transaction((tx) => customer.getCustomer(tx, 102)))!;
  const debt: PaidDocument = {
    customer: debtor,
    code: 'RECEIPT',
    LOBID: null,
    isPaidOut: false,
    terms: {
      InvoiceTotalVal: 100,
      InvoiceCustomAllowance: 0,
      CurrencyID: 1,
      cash: { isTaken: true, isFilled: true, givesWay: true },
      pointsSpent: 0,
      toMoney: (value) => utils.toMoney(value),
    },
    payments: null,
    // Worked out anew at each reading, so it follows whatever `pay` has put in last.
    get payment() {
      return paymentOf(this.payments ?? [], this.terms);
    },
    pay(payments: readonly PaymentLine[]) {
      Object.assign(this, { payments });
    },
    approvals: new Approvals(t.app),
  };
  let isOnLines = false;
  // Given this function, `ways` opens no page by itself; the flag only tells the view below what
  // to draw.
  const ways = new WaysToPay(screen, debt, () => {
    isOnLines = true;
  });
  // With `payments` still null, this enters the company's own cash, which the app fills in up to
  // the 100 due.
  await ways.start();
  screen.view = () =>
    html`${isOnLines ? paymentLinesView(ways.lines) : ways.view(({ record }) => ways.ask(record), html``)}`;
  await t.run(() => t.app.core.redraw());
  expect(t.shown()).toContain('Cash 100.00');

  await t.tap('PaymentType', 'Cheque');
  // Small "ok" confirms the keypad, while "OK" further down is the key in the foot that takes the
  // payments over.
  for (const key of ['Value', '4', '0', 'ok', 'Number', '7', 'ok', 'BankBranchID']) await t.tap(key);
  await t.pick('Malaz');
  await t.tap('CheckDate');
  await t.tap('Ok');
  await t.tap('OK');
  // Finishing closes a page but knows nothing of this flag, so the test goes back to the list
  // itself.
  isOnLines = false;
  await t.run(() => t.app.core.redraw());
  expect(t.shown()).toMatch(/Cash 60.00 .*Cheque 40.00/);
});

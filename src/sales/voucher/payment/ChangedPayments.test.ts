/** How a voucher is paid when it has become another one meanwhile, or when the company has rules of its own for the customer. */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import { screenOf, tapAll } from '../testScreen.ts';

/**
 * Each field may be left out; `sell` then opens a cash customer with nothing sold and nothing
 * returned.
 */
interface Sale {
  settings?: Record<string, string | number>;
  /** How the customer pays: 1 in cash, 3 on credit. */
  method?: 1 | 3;
  sold?: number;
  returned?: number;
  prepare?: (t: TestApp) => Promise<unknown>;
}

/** Pieces for 11.50 each are sold and taken back. */
async function sell({ method = 1, prepare, returned = 0, settings = {}, sold = 0 }: Sale) {
  // The order matters: `prepare` changes the data after the visit has begun but before the invoice
  // is opened, so that the screen is built on the changed data.
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await prepare?.(t);
  const [customer] = await t.rows<{ CustomerID: number }>(
    'SELECT CustomerID FROM bfrdCustomer WHERE PaymentMethodID = ? ORDER BY CustomerID',
    method,
  );
  await t.open('sales-invoice', { featureCode: 'IR', CustomerID: customer!.CustomerID });
  const screen = screenOf(t);
  const water = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  // A quantity replaces the one entered before for the same part and is not added to it. That is
  // why a test can go from 13 returned pieces to 12 by calling this again.
  const enter = (part: 'Invoice' | 'Return', ItemQty: number) =>
    t.run(() =>
      screen.voucher.enter(water, part, {
        ItemQty,
        ItemPriceUnit1: 10,
        ItemPriceUnit2: 120,
        ItemDiscountPer: 0,
        CashDiscountPer: 0,
      }),
    );
  // Both parts are entered even when their quantity is 0, so a test that only names `returned`
  // still passes through the sale part.
  await enter('Invoice', sold);
  await enter('Return', returned);
  await t.tap('Next');
  return { t, screen, enter };
}

/**
 * Switches off payment type 1 for the voucher type CASHINV. It has to be in the table before the
 * invoice opens, hence its use as `prepare`.
 */
const hideCash = (t: TestApp) =>
  t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdOwnerPaymentVouMatrix: [{ PaymentType: 1, VouTypeID: 4, VouTypeCode: 'CASHINV', IsShow: 0 }],
    }),
  );

test('nobody is booked as having paid cash where the company takes none', async () => {
  const { t, screen } = await sell({ sold: 2, prepare: hideCash });
  await t.tap('Next');
  // Two pieces at 11.50 are 23.00. All of it is still open, because no cash is proposed in place
  // of the hidden way to pay.
  expect(t.shown()).toContain('Still to pay 23.00');
  expect(screen.pages.payment.ways.types.map(({ PaymentType }) => PaymentType)).not.toContain(1);
});

test('what is paid later is owed, unless what comes back has paid for it', async () => {
  const settings = { AllowPaymentDelayForCashInvoices: 2, ReturnSettlementMode: 5 };
  const { t, screen } = await sell({ sold: 1, returned: 3, settings });
  // The voucher is marked as unpaid although 1 piece is sold and 3 come back. The balance is 2 x
  // 11.50 = 23.00 in the customer's favour, so the mark must be gone from the saved header and the
  // receipt holds -23.
  await t.run(() => screen.voucher.change({ UnpaidInvoice: 1 }));
  await tapAll(t, 'Next');
  await t.tap('1', 'Good');
  expect(t.shown()).toContain('Paid out 23.00');
  await tapAll(t, 'Confirm', 'yes');
  expect(await t.rows('SELECT InvoiceIsUnpaid FROM bfruInvoiceHeader')).toEqual([{ InvoiceIsUnpaid: 0 }]);
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([{ PaymentVal: -23 }]);
});

test('a sale that turns into a refund forgets how it was to be paid', async () => {
  // Ten pieces make 115.00 to pay, of which 40.00 are then put on a bank card before the return is
  // entered.
  const { t, enter, screen } = await sell({ sold: 10, settings: { ReturnSettlementMode: 5 } });
  await t.tap('Payment');
  await t.tap('PaymentType', 'Bank card');
  await tapAll(t, 'Value', '4', '0', 'ok', 'Number', '7', 'ok', 'BankAccountID');
  await t.pick('Desert Bank 0417');
  await tapAll(t, 'OK');
  expect(t.shown()).toContain('Bank card 40.00 SAR');
  // What he was let off was for paying.
  await tapAll(t, 'InvoiceCustomAllowance', '5', 'ok', 'backButton', 'backButton');
  // 13 back against 10 sold turns the voucher round: 3 x 11.50 = 34.50 is now owed to the
  // customer. The single payment left is the cash refund, so the card payment has been dropped.
  await enter('Return', 13);
  await tapAll(t, 'Next', 'Next');
  await t.tap('1', 'Good');
  expect(t.shown()).toContain('Cash 34.50 SAR');
  expect(screen.voucher.header.payments).toHaveLength(1);
  // Less comes back after all than he was given for it.
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, '3', '0', 'ok', 'OK', 'backButton', 'backButton');
  // With 12 back the refund is only 2 x 11.50 = 23.00. The 30 typed by hand would be too much, so
  // the proposal has to replace it.
  await enter('Return', 12);
  await tapAll(t, 'Next', 'Next');
  await t.tap('1', 'Good');
  expect(t.shown()).toContain('Cash 23.00 SAR');
});

test('money that a terminal has taken stays in sight when the customer gets money back after all', async () => {
  const { t, enter, screen } = await sell({ sold: 10, settings: { ReturnSettlementMode: 5 } });
  // The payment is put straight into the voucher with an `attempt`, which stands for money already
  // taken, without playing through a terminal.
  await t.run(() =>
    screen.voucher.change({
      payments: [{ PaymentTypeID: 13, CurrencyID: 1, Checked: 1, Value: 115, attempt: 'one' }],
    }),
  );
  await t.tap('backButton');
  await enter('Return', 13);
  await tapAll(t, 'Next', 'Next');
  await t.tap('1', 'Good');
  // Unlike the bank card in the test above, this payment survives the change to a refund. Removing
  // it takes a tap and a confirmed warning, and only then is the cash refund of 34.50 proposed.
  await t.tap('PaymentType', 'Card terminal');
  expect(t.message()).toBe('PaymentIsTaken');
  await t.tap('yes');
  expect(t.shown()).toContain('Cash 34.50 SAR');
});

test('what a gateway has taken can be given back before the invoice is paid otherwise', async () => {
  const { t, screen } = await sell({ sold: 10 });
  const payment = { PaymentTypeID: 9, CurrencyID: 1, Checked: 1, Value: 115, attempt: 'one' } as const;
  await t.run(() => screen.voucher.change({ payments: [payment] }));
  await t.tap('Next');
  await t.tap('PaymentType', 'Hala');
  // Once the 115 is given back, the whole sum is open again and is proposed as cash.
  await t.tap('1', 'Give it back');
  expect(t.shown()).toContain('Cash 115.00 SAR');
});

test('the receipt tells how the customer stood, what was paid, and that a transfer has not arrived yet', async () => {
  const settings = { DealingWithIndirectPaymentTypes: 1 };
  const { t, screen } = await sell({ method: 3, sold: 20, returned: 2, settings });
  // Summed before anything is saved, because the receipt has to state what was owed without the
  // new invoice.
  const before = screen.context.open.reduce((sum, one) => sum + one.InvoiceTotalVal - one.InvoicePaidVal, 0);
  const transfer = { PaymentTypeID: 5, CurrencyID: 1, Checked: 1, Value: 50, Number: '9' } as const;
  await t.run(() => screen.voucher.change({ payments: [transfer] }));
  await t.tap('Next');
  await t.tap('1', 'Good');
  await tapAll(t, 'Confirm', 'yes');
  expect(await t.rows('SELECT * FROM bfruReceiptHeader')).toMatchObject([
    { ReceiptStatusID: 'P', _OutstandingInvoices: before, _CustomerCreditLimit: 5000, ReceiptTotalVal: 50 },
  ]);
  // Of 230, 23 came back in goods and 50 in money. He has thirty days for the rest.
  expect(await t.rows('SELECT * FROM bfruReceiptInvoice')).toMatchObject([
    {
      InvoiceTotalVal: 230,
      InvoicePaidVal: 73,
      ReceiptPaymentVal: 50,
      InvoiceTotalPaidVal: 73,
      _InvoiceRemainingVal: 157,
      _InvoiceDueDate: expect.stringMatching(/^20260401/),
    },
  ]);
});

test('the receipt of a return names the invoices that it pays as they are', async () => {
  // Nothing is sold here, so the 20 x 11.50 = 230 that comes back is free to pay an older invoice.
  const { t } = await sell({ method: 3, returned: 20, settings: { ReturnSettlementMode: 5 } });
  // Read before saving, as the comparison needs the invoice in its earlier state. The one with the
  // first due date is taken, since it is expected first on the receipt.
  const [owed] = await t.rows<{ InvoiceTotalVal: number }>(
    'SELECT InvoiceNumber, InvoiceTotalVal, InvoiceDate FROM bfrdInvoiceAging WHERE CustomerID = 101 ORDER BY InvoiceDueDate',
  );
  await t.tap('Next');
  await t.tap('1', 'Good');
  await tapAll(t, 'Confirm', 'yes');
  // The receipt table has the date under another name, with a leading underscore, so it is taken
  // out of the row and compared separately.
  const { InvoiceDate, ...invoice } = owed as unknown as Record<string, unknown>;
  expect((await t.rows('SELECT * FROM bfruReceiptInvoice'))[0]).toMatchObject({
    ...invoice,
    _InvoiceDate: InvoiceDate,
    ReceiptPaymentVal: 230,
    _InvoiceRemainingVal: 610.5,
  });
});

/*
 * Sells goods for a fixed amount and pays for them in two ways. `sell` brings the invoice up to
 * the page where it can be paid. The test then enters a cheque, sees the cash shrink by it,
 * confirms, and reads both payments from the receipt table. What the cheque does not cover stays
 * cash, so the two add up to the invoice.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { InvoiceController } from './InvoiceController.ts';

/**
 * Looks the screen up at each call, so it has to be open already.
 */
const invoice = ({ app }: TestApp) => app.core.getViewController('sales-invoice') as InvoiceController;

/** Goods for 230, on the way to be paid. */
async function sell(options: TestAppOptions = {}, customer = 'PaymentMethodID = 1') {
  const t = await startTestApp({ user: 'sami', ...options });
  await t.visitCustomer();
  // He may pay in every way.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdOwnerPaymentVouMatrix', []));
  // `customer` is put into the query as a condition, and the lowest ID that meets it is taken. If
  // nobody does, the destructuring throws.
  const [{ CustomerID }] = (await t.rows<{ CustomerID: number }>(
    `SELECT CustomerID FROM bfrdCustomer WHERE ${customer} ORDER BY CustomerID`,
  )) as [{ CustomerID: number }];
  await t.open('sales-invoice', { CustomerID });
  const screen = invoice(t);
  const line = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  // Fixed prices and no discounts make the amount independent of the price list: 20 pieces are one
  // pack of 12 for 120 and 8 pieces for 80, so 200, and with 15% tax 230.
  await t.run(() =>
    screen.voucher.enter(line, 'Invoice', {
      ItemQty: 20,
      ItemPriceUnit1: 10,
      ItemPriceUnit2: 120,
      ItemDiscountPer: 0,
      CashDiscountPer: 0,
    }),
  );
  await t.tap('Next');
  return { t, screen, CustomerID };
}

/**
 * One key after the other, since a tap may open what the next key is on.
 */
const tapAll = async (t: TestApp, ...keys: string[]): Promise<void> => {
  for (const key of keys) await t.tap(key);
};

test('a cheque takes its part of the cash, and both stand on the receipt', async () => {
  const { t, screen } = await sell();
  await t.tap('Payment');
  expect(t.shown()).toMatch(/Cash 230.00/);
  await t.tap('PaymentType', 'Cheque');
  console.log(t.shown());
  // The digits make 100, which leaves 230 − 100 = 130 in cash.
  await tapAll(t, 'Value', '1', '0', '0', 'ok');
  await tapAll(t, 'Number', '8', '8', '1', 'ok');
  await t.tap('BankBranchID');
  await t.pick('Malaz');
  await t.tap('CheckDate');
  await t.tap('Ok');
  await t.tap('OK');
  expect(t.shown()).toMatch(/Cash 130.00 .*Cheque 100.00/);
  await t.tap('Confirm');
  await t.tap('yes');
  expect(screen.voucher.header.payments).toHaveLength(2);
  const paid =
    'SELECT PaymentType, PaymentNumber, PaymentVal, BankID FROM bfruReceiptDetail ORDER BY PaymentType';
  // The rows become plain lists in the order of the selected columns. The cash bears the receipt's
  // own number, the cheque the number typed for it, and only the cheque has a bank.
  expect((await t.rows(paid)).map(Object.values)).toEqual([
    [1, 'REC00018', 130, null],
    [2, '881', 100, 1],
  ]);
});

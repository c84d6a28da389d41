/*
 * Makes documents by selling through the voucher screen, or by writing payment slips straight into
 * the device's tables, and then opens them from sales-viewsales. The tests read the text of the
 * viewers and the request that Print hands to its panel, so both what is seen and what goes on
 * paper are checked. Document numbers such as REC00018 are expected literally and depend on the
 * test data that startTestApp begins with.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { PrintRequest } from '../../printing/printData.ts';
import { openVoucherScreen, screenOf, tapAll } from '../../sales/voucher/testScreen.ts';
import { CASH, CHEQUE } from '../../ui/payment/paymentKinds.ts';

async function printed(t: TestApp): Promise<PrintRequest> {
  await t.tap('Print');
  // Read while the print panel is still the active one: the step back replaces it, and the caller
  // goes on from where it was, be that a viewer or the list.
  const request = t.app.core.activePanel!.config as PrintRequest;
  await t.tap('backButton');
  return request;
}

/** Services for 230 are sold, and paid as it is said. */
async function sold(pay: (t: TestApp) => Promise<unknown>, options: Partial<TestAppOptions> = {}) {
  const t = await startTestApp({ user: 'sami', ...options });
  await t.visitCustomer();
  await t.open('sales-invoice', { CustomerID: t.app.core.getIntSetting('VisitCustomerID', 0) });
  const { itemStore, voucher } = screenOf(t);
  const line = itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Dispenser cleaning')!;
  // 4 at 50 without a discount make 200. With what the app adds, the document comes to 230, which
  // is the sum the payments below have to reach.
  await t.run(() => voucher.enter(line, 'Invoice', { ItemQty: 4, ItemPriceUnit1: 50, ItemDiscountPer: 0 }));
  await tapAll(t, 'Next', 'Payment');
  await pay(t);
  await t.run(() => voucher.change({ ReceiptRefNo: 'B-77' }));
  await tapAll(t, 'Confirm', 'yes');
  await t.open('sales-viewsales');
  return t;
}

test('a receipt tells how it was paid, and for which invoices', async () => {
  const due = { CheckDate: '20260401000000000', BankID: 1, BankBranchID: 11, CheckOwner: 'Omar' };
  // Cash 100 and cheque 130 cover the 230. The cash is in currency 2 at a rate of 0.25, so 100 SAR
  // must also read as 25.00 US dollar.
  const t = await sold((t) =>
    t.run(() =>
      screenOf(t).voucher.change({
        payments: [
          { PaymentTypeID: CASH, CurrencyID: 2, ExchangeRate: 0.25, Value: 100, Checked: 1 },
          { PaymentTypeID: CHEQUE, CurrencyID: 1, Number: '881', Value: 130, Checked: 1, ...due },
        ],
      }),
    ),
  );
  await t.tap('voucher', 'Receipt');
  await t.tap('View');
  expect(t.shown()).toMatch(/Cash 100\.00 SAR 25\.00 US dollar .*Cheque 130\.00 SAR 881 .*230\.00 SAR/);
  expect(t.shown()).toContain('Reference B-77');
  await t.tap('choice_2');
  // The dollar amount belongs to the cash line, so its absence shows that the viewer has gone on
  // to another part.
  expect(t.shown()).not.toContain('25.00');
  await t.tap('line', 'Cheque');
  expect(t.shown()).toMatch(/Due 01\/04\/2026/);
  await t.tap('part_1');
  await t.tap('line', 'INV00007');
  expect(t.shown()).toMatch(/230\.00 SAR .*Still owed 0\.00/);
  // Printed from the invoice line of the receipt, it is still the receipt that goes on paper.
  expect(await printed(t)).toMatchObject({ LayoutDocID: 3, VouNumber: 'REC00018' });
});

test('the credit note that a promotion gives opens like a return, and goes with its invoice alone', async () => {
  const { t, screen } = await openVoucherScreen();
  await t.run(() => screen.voucher.enter(screen.voucher.line(4011)!, 'Invoice', { ItemQty: 12 }));
  await tapAll(t, 'Next', 'Next', 'confirm', 'Next', 'yes');
  await t.open('sales-viewsales');
  await t.tap('voucher', 'DCN00001');
  // A tap is refused when nothing of that name is drawn, so this proves that the list does not
  // offer to delete the credit note by itself.
  await expect(t.tap('Delete')).rejects.toThrow('no "Delete"');
  await t.tap('View');
  expect(t.shown()).toMatch(/Discount credit note DCN00001 .*Tuna/);
  expect(await printed(t)).toMatchObject({ LayoutDocID: 214 });
});

test('what the company does not number has its paper too: special discounts, and each slip of a card', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-specialdiscount');
  await tapAll(t, 'Invoice', 'SpecialDiscountInvoiceDiscountVal', '9', 'ok', 'Confirm', 'yes');
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  // Two slips for the same invoice and amount, which differ in their id, status and time. Status 3
  // is the one that the list calls refused.
  const asked = (id: string, PaymentTransactionStatusID: number) => ({
    VoucherPaymentTransactionID: id,
    VoucherType: 4,
    VoucherNumber: 'INV00007',
    CustomerID,
    PaymentType: 34,
    PaymentVal: 40,
    PaymentTransactionStatusID,
    PaymentUniqueID: id,
    PaymentRequestDate: `2026030207${id}0000000`,
    _IsSettled: 1 as const,
  });
  await t.app.data.transaction((tx) =>
    tx.insertData({ bfruVoucherPaymentTransaction: [asked('10', 3), asked('20', 2)] }),
  );
  await t.open('sales-viewsales');
  expect(t.shown()).toMatch(/9\.00 SAR Invoice discount · 8:00 AM/);
  await t.tap('voucher', 'Invoice discount');
  expect(await printed(t)).toMatchObject({ LayoutDocID: 45 });
  await t.tap('voucher', 'refused');
  const slip = await printed(t);
  // An array within toMatchObject has to agree in length too, so slip 20 printed along with slip
  // 10 would fail here.
  expect(slip).toMatchObject({ printData: { ePaymentData: [{ VoucherPaymentTransactionID: '10' }] } });
});

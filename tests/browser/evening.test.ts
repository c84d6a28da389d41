/*
 * Walks through the end of a working day in one browser session, checking accessibility at nearly
 * every screen on the way. It first plants three vouchers and one unfinished invoice, then opens
 * the day, hands money to a colleague, looks at that transfer and closes the day. The steps build
 * on each other: what the transfer leaves behind is what the closing counts, so neither the
 * amounts nor the order can change alone.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('the money of a day can be counted, handed to a colleague and closed by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run(async ({ data, tolka }) => {
    // Only PaymentType 2 carries a bank and a due date; with 1 both stay null. The value serves as
    // payment and currency total alike.
    const of = (PaymentType: number, number: string, value: number) => ({
      VoucherType: 3,
      VoucherNumber: number,
      PaymentType,
      PaymentNumber: number,
      CurrencyID: 1,
      PaymentDate: '20260302080000000',
      TotalPaymentValue: value,
      TotalCurrencyValue: value,
      BankID: PaymentType === 2 ? 1 : null,
      CheckDueDate: PaymentType === 2 ? '20260402000000000' : null,
    });
    await data.transaction((tx) =>
      tx.insertData({
        bfrdCashSettlementVouchers: [of(1, 'REC1', 460), of(2, 'REC2', 240), of(2, 'REC3', 12_340.75)],
      }),
    );
    const held = {
      InvoiceID: 1,
      CustomerID: 101,
      CustomerDescLan1: 'Al Noor Grocery',
      InvoiceTotalVal: 73.5,
    };
    const kind = { InvoiceDescLan1: 'Cash invoice', IsInvoice: true, InvoiceDate: '20260302090000000' };
    tolka.inProcessInvoices.Invoices = [{ ...held, ...kind, InvoiceDetail: [] } as never];
  });

  await t.run((app) => void app.core.addPanelModal('sales-openworkingday'));
  await t.key('Start').waitFor();
  await t.isAccessible();
  for (const key of ['Start', 'yes']) await t.tap(key);
  await t.sees('The working day is open');

  await t.run((app) => void app.core.addPanel('sales-cashtransfer'));
  await t.tap('Radio', 'Youssef');
  await t.isAccessible();
  await t.tap('TransferOut');
  await t.sees('Waiting for Youssef');
  await t.isAccessible();
  await t.key('TransferPaymentValue').waitFor();
  await t.isAccessible();
  await t.tap('TransferPaymentValue');
  await t.isAccessible();
  for (const key of ['2', '0', '0', 'ok', 'Send']) await t.tap(key);
  await t.isAccessible();
  await t.tap('Send');
  // The 200 typed above is taken from the 460 of PaymentType 1, while both vouchers of PaymentType
  // 2 go over whole: 200 + 240 + 12,340.75 = 12,780.75.
  await t.sees('Youssef has taken 12,780.75 SAR');
  await t.isAccessible();
  await t.tap('ok');

  await t.run((app) => void app.core.addPanel('sales-cashtransfers'));
  await t.tap('View');
  await t.sees('Desert Bank');
  await t.isAccessible();
  for (const key of ['backButton', 'backButton']) await t.tap(key);

  await t.run((app) => void app.core.addPanel('sales-closeworkingday'));
  await t.tap('selectItem');
  await t.isAccessible();
  // After the transfer 460 - 200 = 260 is left. Counting 255 leaves 5 short, which brings up the
  // word that is awaited next.
  for (const key of ['Delete', 'yes', 'Next', 'TotalPaymentCountedValue', '2', '5', '5', 'ok'])
    await t.tap(key);
  await t.sees('Missing');
  await t.isAccessible();
  await t.tap('Next');
  await t.isAccessible();
  for (const key of ['Finish', 'yes']) await t.tap(key);
  await t.sees('Print the report of the day?');
});

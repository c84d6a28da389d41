/** New data from the company come while a voucher is open. */
import { expect, test } from 'vitest';
import type { CompanyData } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { openVoucherScreen, screenOf, tapAll } from './testScreen.ts';

const WATER = 'Still water 600 ml';
const WATER_ID = 1013;

/** An invoice over two boxes of water and one of juice. */
async function sell(settings = {}) {
  const { t, screen } = await openVoucherScreen({}, settings);
  // Quantities are typed in packs here: 2 of water are 24 pieces and 1 of juice is 6, which is how
  // later tests find them in `InvoiceItemQty`.
  await tapAll(t, ['item', WATER], '2', 'ok', ['item', 'Orange juice 330 ml'], '1', 'ok');
  return { t, screen };
}
const download = (t: TestApp) => t.run(() => t.app.sync.fullSync());

/** Changes the rows of the water; without fields they are gone. */
const change =
  (table: string, fields?: object) =>
  (data: CompanyData): void => {
    // An empty list drops the row out of `flatMap`, so without fields the item goes. With fields
    // the row is copied, and the object that was there before keeps its values.
    const rows = (data.get(table) as { ItemID: number }[]).flatMap((row) =>
      row.ItemID !== WATER_ID ? row : fields ? { ...row, ...fields } : [],
    );
    data.set(table, rows);
  };

// The same 2 packs are entered again after the download. Were there a second line beside the one
// on view, the entry would change only one of them and the total would differ.
test('an item that is looked at is one line of the voucher, before and after a download', async () => {
  const { t, screen } = await sell();
  const total = screen.voucher.totals.TotaLValue;
  await t.hold('item', WATER);
  await download(t);
  await tapAll(t, 'InvoiceItemQty', '2', 'ok');
  expect([screen.voucher.totals.TotaLValue, t.message()]).toEqual([total, undefined]);
});

/**
 * What the two runs below are compared by. Detail rows are sorted, as SQL promises no order
 * otherwise. Document numbers can be compared too, since each run starts an app of its own.
 */
const documents = [
  'SELECT InvoiceNumber, InvoiceTotalVal, InvoiceTotalDiscountVal FROM bfruInvoiceHeader',
  'SELECT ItemID, ItemBatch, InvoiceItemQty, InvoiceItemTotalVal FROM bfruInvoiceDetail ORDER BY ItemID, ItemBatch',
  'SELECT ReturnNumber, ReturnTotalVal FROM bfruReturnHeader',
  'SELECT ItemID, ReturnItemQty, ReturnItemTotalVal FROM bfruReturnDetail ORDER BY ItemID',
  'SELECT OrderNumber, OrderTotalVal FROM bfruOrderHeader',
  'SELECT OrderNumber, OrderStatusID FROM bfruDeliveryStatus ORDER BY OrderNumber',
  'SELECT PaymentType, PaymentVal FROM bfruReceiptDetail ORDER BY PaymentType',
  'SELECT ProID, ItemID, TotalBonusQty FROM bfruProOutput ORDER BY ProID, ItemID',
];
type Tap = string | readonly [key: string, row: string] | { pick: string };
const invoice: Tap[] = [
  ['item', WATER],
  '2',
  'ok',
  ['item', 'Orange juice 330 ml'],
  '2',
  'ok',
  'Next',
  'Next',
];
const inDollars: Tap[] = [['PaymentType', 'Cash'], ['ValueInSelected', 'US dollar'], '5', 'ok', 'OK'];
const good = { pick: 'Good' };

test.each<[string, string | undefined, Tap[]]>([
  ['I', undefined, [...invoice, 'Payment', ...inDollars, 'Confirm', 'yes']],
  ['R', undefined, [['item', WATER], '2', 'ok', 'Next', 'Next', good, 'yes']],
  ['F', undefined, ['invoice', 'item', '1', 'ok', 'Next', 'Next', good, 'yes']],
  ['QTO', undefined, ['quotation', 'Next', 'Next', 'Next', 'yes']],
  [
    'Y',
    'Saj Corner Bakery',
    [
      ['OrderGiftDeliveryItem', 'ORD30002'],
      'Next',
      'Next',
      'Next',
      { pick: 'L2' },
      ['entry', 'WD-4711'],
      ['entry', 'WD-4712'],
      'ok',
      'yes',
    ],
  ],
])('a download between any two taps changes nothing: %s', async (featureCode, customer, taps) => {
  const saved = [];
  for (const downloads of [false, true]) {
    const t = await startTestApp({ user: 'sami' });
    await t.visitCustomer(customer);
    await t.open('sales-invoice', { featureCode });
    for (const tap of taps) {
      // This comes before the tap, so the first download meets an untouched voucher and the last
      // one the open question before `yes`. The invoice has 16 taps and thus 16 downloads.
      if (downloads) await download(t);
      if (typeof tap === 'string') await t.tap(tap);
      else await ('pick' in tap ? t.pick(tap.pick) : t.tap(...tap));
    }
    // Two vouchers that got stuck alike would leave equal tables as well. The screen must
    // therefore be gone before the tables say anything.
    expect(screenOf(t)).toBeUndefined();
    saved.push(await Promise.all(documents.map((sql) => t.rows(sql))));
  }
  expect(saved[1]).toEqual(saved[0]);
});

test('what is entered while new data are being read is not lost', async () => {
  const { t, screen } = await sell();
  const { voucher } = screen;
  await t.run(async () => {
    // Not awaited at once: `renew` runs up to its first wait, so the 7 is entered when the reading
    // has begun but the new data are not yet taken over.
    const renewed = screen.renew();
    voucher.enter(voucher.line(WATER_ID)!, 'Invoice', { ItemQty: 7 });
    await renewed;
  });
  expect(screen.voucher.line(WATER_ID)!.InvoiceItemQty).toBe(7);
});

const gone = `No longer on offer, and left out: ${WATER}`;

// The last column holds the pieces of water that stay entered, 0 if the line goes. Too large a
// quantity is told but not cut: with 3 pieces on the van the 24 remain.
test.each<[string, (data: CompanyData) => void, string, number]>([
  ['an item is gone', change('bfrdItem'), gone, 0],
  ['it has no price any more', change('bfrdPriceList'), gone, 0],
  [
    'it costs twice as much',
    change('bfrdPriceList', { PListSellPrice1: 2, PListSellPrice2: null, PListSellPrice3: null }),
    `${WATER}: 55.20 instead of 27.05`,
    24,
  ],
  [
    'the van has less of it',
    change('bfrdOwnerItemQty', { OwnerItemQty: 3 }),
    `${WATER}: the van holds only 3 pc`,
    24,
  ],
])('%s: that is told once, and all else stays', async (_, happens, told, left) => {
  const { t } = await sell();
  t.company.change(happens);
  // The app may be killed when the data have just arrived.
  for (const isKilled of [true, false]) {
    // The open screen does not hear of the download, so what it has kept still shows the old
    // state. After the restart `tellSince` has to find the change by comparing with the lines as
    // they were seen.
    if (isKilled) Object.assign(t.app.core.screens, { onPanelChange() {} });
    await download(t);
    if (isKilled) await t.restart();
    const { voucher } = screenOf(t);
    expect(voucher.entered.map(({ InvoiceItemQty }) => InvoiceItemQty)).toEqual([left, 6].filter(Boolean));
    expect(t.message()).toBe(isKilled ? 'ChangedMeanwhile' : undefined);
    // The second round downloads the same data once more and must stay silent, because the first
    // round has already told the change.
    if (!isKilled) break;
    expect(t.shown()).toBe(`Something has changed for Siteen Street Grocery ${told} OK`);
    await t.tap('ok');
  }
});

/** Changes all rows of the table. */
const changeAll = (table: string, fields: object) => (data: CompanyData) =>
  void data.set(
    table,
    data.get(table)!.map((row) => ({ ...row, ...fields })),
  );

test('a customer to whom sales are blocked meanwhile buys nothing without a supervisor', async () => {
  const { t, screen } = await sell();
  await tapAll(t, 'Next', 'Next');
  // Each note is given to this customer, whoever had it before. The change is made at the company
  // only, so the app learns of it with the download below.
  t.company.change(
    changeAll('bfrdNote', { CustomerID: screen.customerData.CustomerID, RestrictionSales: 1 }),
  );
  await t.tap('no');
  await download(t);
  expect(t.shown()).toContain('Sales to this customer are blocked');
  await tapAll(t, 'ok', 'Next');
  await t.approve('ALLOWSALES');
  await t.tap('yes');
  expect(await t.rows('SELECT InvoiceNumber FROM bfruInvoiceHeader')).toHaveLength(1);
});

test('a customer who pays otherwise by now has an invoice of the other kind, which is told', async () => {
  const { t, screen } = await sell();
  await t.tap('Next');
  t.company.change(changeAll('bfrdCustomer', { PaymentMethodID: 3 }));
  await download(t);
  expect(t.shown()).toContain('Credit invoice instead of Cash invoice');
  // The page beneath was opened as a cash invoice. It has the new name because `nameVoucher` goes
  // over the pages in `containerList` too, not just the one on view.
  await tapAll(t, 'ok', 'backButton');
  expect([t.shown().startsWith('Credit invoice'), screen.voucher.filled.length]).toEqual([true, 2]);
});

test('a customer who is gone from the data leaves what was entered for him', async () => {
  const { t, screen } = await sell();
  // Without the customer `renew` returns before it touches the voucher. The name in the message
  // comes from the customer data that the screen still holds.
  t.company.change((data) => void data.set('bfrdCustomer', []));
  await download(t);
  expect(t.shown()).toContain('Siteen Street Grocery is no longer in your data');
  expect(screen.voucher.entered).toHaveLength(2);
});

test('an order that goes out while it is being changed cannot be changed any more, which is told at once', async () => {
  const { t } = await openVoucherScreen({ featureCode: 'O' });
  await tapAll(t, ['item', WATER], '2', 'ok', 'Next', 'Next', 'yes');
  await t.open('sales-invoice', { featureCode: 'O' });
  await t.tap('EarlierOnes');
  await t.pick('ORD00031');
  await download(t);
  expect(t.shown()).toContain('This order was sent or cancelled meanwhile');
});

test('who is asked whether to save while a price changes is asked again, with the new total', async () => {
  const { t } = await sell();
  await tapAll(t, 'Next', 'Next');
  expect(t.shown()).toContain('42.26 SAR');
  t.company.change(
    change('bfrdPriceList', { PListSellPrice1: 2, PListSellPrice2: null, PListSellPrice3: null }),
  );
  await download(t);
  // This `yes` answers the question asked at 42.26, so it must not save. Water rises from 27.05 to
  // 55.20 and the juice stays at 15.21, which makes the 70.41 of the next question.
  await tapAll(t, 'ok', 'yes');
  expect([t.message(), t.shown()]).toEqual(['ConfirmVoucher', expect.stringContaining('70.41 SAR')]);
  await t.tap('yes');
  expect(await t.rows('SELECT InvoiceTotalVal FROM bfruInvoiceHeader')).toEqual([{ InvoiceTotalVal: 70.41 }]);
});

test('a credit invoice that is saved at the very moment when its customer begins to pay cash is paid or owed', async () => {
  const { t, screen } = await openVoucherScreen();
  const payBy = (method: number) =>
    t.app.data.transaction((tx) =>
      tx.executeSql('UPDATE bfrdCustomer SET PaymentMethodID = ? WHERE CustomerID = ?', [
        method,
        screen.customerData.CustomerID,
      ]),
    );
  await payBy(3);
  await t.run(() => screen.renew());
  await tapAll(t, ['item', WATER], '2', 'ok', 'Next', 'Next');
  await payBy(1);
  const question = t.app.core.getActiveModal()!;
  // Save and renewal start together with no wait in between, so the save begins on a credit
  // invoice whose customer already pays cash in the table.
  await t.run(() => {
    question.close(true as never);
    return screen.renew();
  });
  while (t.message()) await t.tap(t.message() === 'ConfirmVoucher' ? 'yes' : 'ok');
  // Adds what is owed to what is paid. `TOTAL` gives 0 for an empty table, where the null of `SUM`
  // would spoil the addition. Booked once it is 27.05, booked both ways it would be 54.10.
  const documents = await t.rows(`SELECT InvoiceType, InvoiceTotalVal,
    (SELECT TOTAL(InvoiceTotalVal) FROM bfruInvoiceAging) + (SELECT TOTAL(PaymentVal) FROM bfruReceiptDetail) AS Booked
    FROM bfruInvoiceHeader`);
  expect(documents).toEqual([{ InvoiceType: 4, InvoiceTotalVal: 27.05, Booked: 27.05 }]);
});

/*
 * Drives the item list of a voucher screen in a test app: scans, filters, sort orders, later
 * payment, gifts, and the opening of the next voucher. A test opens a screen with its settings,
 * acts through the taps and scans of `t`, and then reads the lines in `itemStore`, the voucher,
 * the message or the database. The lines are the live objects of the screen, so a value put on one
 * with `Object.assign` counts from the next step on. Steps build on each other within a test, and
 * a dialog has to be closed before the list can be tapped again.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import type { Step } from '../../../platform/storage/Storage.ts';
import type { Line } from '../../model/lines.ts';
import { readOffered } from '../../model/offerItems.ts';
import { openVoucher } from '../../model/openVoucher.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { openVoucherScreen, screenOf } from '../testScreen.ts';

type Settings = Record<string, string | number>;

/**
 * The feature code picks the kind of voucher, an invoice if none is given. The settings have to be
 * there before the screen opens, so they are passed in here and not set afterwards.
 */
async function open(settings: Settings = {}, featureCode = 'I') {
  const { t, screen } = await openVoucherScreen({ featureCode }, settings);
  // Looks in `allRows`, so a line is found even while a filter hides it. A name that does not
  // exist gives undefined despite the `!`, and the test then fails where the line is first used.
  const find = (name: string) => screen.itemStore.allRows.find((line) => line.ItemNameLan1 === name)!;
  return { t, screen, find };
}
/**
 * What the list shows now, after search and filters and in the order of the list. Compare with
 * `allRows`, which also holds what is hidden.
 */
const shown = ({ itemStore }: InvoiceController): readonly Line[] => itemStore.rows;

// Scans ---------------------------------------------------------------------------------------------------------------

test('where scans count, each adds its unit, and no keypad opens', async () => {
  const { t, screen, find } = await open({ BarcodeCounting: 1 });
  const water = find('Still water 600 ml');
  await t.scan(water.ItemUnitBarcode2!);
  // A 2 before the item's own number is read as a barcode too: item 1013 would be scanned as
  // 21013. The two scans together must give one pack of `ItemPackSize12` and one single piece.
  await t.scan(`2${water.ItemID}`);
  expect([water.InvoiceItemQty, screen.keypad.target]).toEqual([water.ItemPackSize12! + 1, undefined]);
});

test('one label brings several serials, and a second reading adds only what is new', async () => {
  const { t, find } = await open();
  const dispenser = find('Hot and cold dispenser');
  // The start index counts from 1. `BOX-7;WD-4712;WD-4714` falls into three parts at the
  // semicolons, the serials begin at the second, and so the box number is not taken for a serial.
  Object.assign(dispenser, { EnableGroupBarcode: 1, GroupBarcodeSplitter: ';', GroupBarcodeStartIndex: 2 });
  await t.scan('BOX-7;WD-4712;WD-4714');
  // A function, because the places have to be read after the scan. Places from which nothing is
  // taken stay in the array with a quantity of 0 or less and are filtered out.
  const serials = () =>
    dispenser.Invoice.places.filter(({ ItemQty }) => ItemQty > 0).map(({ ItemBatch }) => ItemBatch);
  expect([dispenser.InvoiceItemQty, serials()]).toEqual([2, ['WD-4712', 'WD-4714']]);
  await t.scan('BOX-7;WD-4712;WD-4713');
  // WD-4712 is on the line already and is passed over without a message, WD-4713 is new: 2 + 1 =
  // 3.
  expect([dispenser.InvoiceItemQty, t.message()]).toEqual([3, undefined]);
  await t.scan('WD-0000');
  // A serial that is not known changes nothing: the quantity stays 3, and the message tells why.
  expect([dispenser.InvoiceItemQty, t.message()]).toEqual([3, 'InvalidBarcode']);
});

test('a scan brings what the voucher offers, also when something else was looked for', async () => {
  const { t, screen, find } = await open();
  const [water, milk] = [find('Still water 600 ml'), find('Fresh milk 1 L')];
  // Goods of kind 8 are among `allRows` but not offered on an invoice, so the scan finds the item
  // and still has to refuse it.
  const gift = screen.itemStore.allRows.find(({ ItemKindID }) => ItemKindID === 8)!;
  await t.scan(gift.ItemUnitBarcode1!);
  expect([t.message(), screen.keypad.itemRecord]).toEqual(['ItemNotOffered', undefined]);
  screen.voucher.enter(milk, 'Invoice', { ItemQty: 1 });
  // Narrows the list to the milk, so that the water is hidden when it is scanned. The scan must
  // open the keypad for it and also bring its row back into the list.
  screen.itemList.showEntered();
  await t.scan(water.ItemUnitBarcode1!);
  expect([screen.keypad.itemRecord, shown(screen).includes(water)]).toEqual([water, true]);
});

test('where goods are sold and taken back, each scan begins with what is sold', async () => {
  const { t, screen, find } = await open({}, 'IR');
  const [water, juice] = [find('Still water 600 ml'), find('Orange juice 200 ml')];
  await t.scan(water.ItemUnitBarcode1!);
  // Moves the keypad from the sold quantity to the returned one, to show that the next scan does
  // not stay in that field.
  await t.tap('field1');
  expect(screen.keypad.fieldName).toBe('ReturnItemQty');
  // No ok follows. The next scan has to take the typed 2 over to the water before the keypad
  // changes to the juice, otherwise the entry would be lost.
  await t.tap('2');
  await t.scan(juice.ItemUnitBarcode1!);
  const { fieldName, itemRecord } = screen.keypad;
  expect([water.ReturnItemQty > 0, itemRecord, fieldName]).toEqual([true, juice, 'InvoiceItemQty']);
});

test('what comes back is scanned into the open list of its serials', async () => {
  const { t, find } = await open({}, 'R');
  await t.type('searchtext', 'Hot and cold');
  await t.tap('item', 'Hot and cold dispenser');
  // Opens the list of serials. While it is open, the scan goes to the returned quantity of this
  // item, which becomes 1.
  await t.tap('featurereturn');
  await t.scan('WD-9001');
  expect([t.message(), find('Hot and cold dispenser').ReturnItemQty]).toEqual([undefined, 1]);
});

// Filters -------------------------------------------------------------------------------------------------------------

test('the first item decides which others go on the same voucher', async () => {
  const { screen, find } = await open({ UseItemVouSplitCategory: '1' });
  const [water, milk] = [find('Still water 600 ml'), find('Fresh milk 1 L')];
  // No other line has category 77, so once the water is the first item on the voucher it is the
  // only one that can stay in the list.
  Object.assign(water, { VoucherSplitCategoryID: 77 });
  expect(shown(screen)).toContain(milk);
  screen.voucher.enter(water, 'Invoice', { ItemQty: 1 });
  expect(shown(screen)).toEqual([water]);
  // With the voucher empty there is no first item any more, and the restriction has to go with it.
  screen.voucher.clear();
  expect(shown(screen)).toContain(milk);
});

test('categories that are left out leave the list, and come back', async () => {
  const { t, screen, find } = await open();
  const all = shown(screen).length;
  const water = find('Still water 600 ml');
  await t.tap('Category');
  // A tap on a category switches it: the first leaves it out, and the same tap further down brings
  // it back.
  await t.tap(`Category_${water.CategoryID}`);
  await t.tap('ok');
  expect(shown(screen)).not.toContain(water);
  await t.tap('Category');
  await t.tap(`Category_${water.CategoryID}`);
  await t.tap('ok');
  expect(shown(screen)).toHaveLength(all);
});

test('of what a search hides only that stays out whose category was left out', async () => {
  const { t, screen, find } = await open();
  const all = shown(screen);
  const { CategoryID } = find('Still water 600 ml');
  // Opens the choice of categories while a search hides most items, then clears the search. What
  // is still missing after that was left out by the choice and not by the search.
  const choose = async (...keys: string[]) => {
    await t.type('searchtext', '600 ml');
    for (const key of ['Category', ...keys, 'ok']) await t.tap(key);
    await t.type('searchtext', '');
  };
  // Confirms without touching a category. Items that were hidden by the search alone must not be
  // taken for left out.
  await choose();
  expect(shown(screen)).toHaveLength(all.length);
  await choose(`Category_${CategoryID}`);
  expect(shown(screen)).toEqual(all.filter((line) => line.CategoryID !== CategoryID));
  expect(t.shown()).toContain('Some categories are hidden');
  // Lifts the choice of categories in one step, and the hint that some are hidden disappears with
  // it.
  await t.tap('showAll');
  expect([shown(screen), t.shown().includes('are hidden')]).toEqual([all, false]);
});

test('whoever clears everything sees all items again', async () => {
  const { t, screen, find } = await open();
  const all = shown(screen).length;
  screen.voucher.enter(find('Still water 600 ml'), 'Invoice', { ItemQty: 1 });
  // Leaves one row, so the test starts from a filtered list. The reset has to lift this filter
  // together with the quantities.
  await t.run(() => screen.itemList.showEntered());
  expect(shown(screen)).toHaveLength(1);
  await t.tap('Reset');
  await t.tap('yes');
  expect(shown(screen)).toHaveLength(all);
});

// The count is how many rows of the water remain after its price is deleted: none for an invoice
// or a return, one where the shelves are counted. `ShowItemsWithNoPrice` is on in the three cases
// and does not change that.
test.each([
  ['I', 0],
  ['R', 0],
  ['D', 1],
])('what has no price is not offered, but counted in a shop: %s', async (kind, count) => {
  const { t, screen } = await open({ ShowItemsWithNoPrice: 1 }, kind);
  const water = 'Still water 600 ml';
  await t.rows('DELETE FROM bfrdPriceList WHERE ItemID = 1013');
  // The screen has read its items before the price was deleted, so it must load again to notice.
  await t.run(() => screen.load());
  expect(shown(screen).filter(({ ItemNameLan1 }) => ItemNameLan1 === water)).toHaveLength(count);
});

/**
 * Water comes before Food by `LOBOrder`, and the third line of business is not active. `?1` is the
 * customer's number; in the last statement it only serves as a condition that is true for a number
 * other than 0, so water goes to 2 and the rest to 1.
 */
const linesOfBusiness = [
  `INSERT INTO bfrdLineOfBusiness (LOBID, LOBDescLan1, isActive, LOBOrder)
    VALUES (1, 'Food', 1, 2), (2, 'Water', 1, 1), (3, 'Gone', 0, 3)`,
  'INSERT INTO bfrdCustomerLineOfBusiness (CustomerID, LOBID) SELECT ?1, LOBID FROM bfrdLineOfBusiness',
  "UPDATE bfrdItem SET LineOfBusinessID = IIF(ItemNameLan1 LIKE '%water%' AND ?1, 2, 1)",
];

test('a voucher of one line of business asks for it, and offers its goods alone', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ItemLineOfBusinessMode: 1 } });
  await t.visitCustomer();
  const customer = t.app.core.getIntSetting('VisitCustomerID', 0);
  await t.app.data.transaction(async (tx) => {
    for (const statement of linesOfBusiness) {
      await tx.executeSql(statement, statement.includes('?1') ? [customer] : []);
    }
  });
  // Not awaited, because the question for the line of business comes up while the voucher is still
  // opening. The tap below answers it.
  void t.open('sales-invoice');
  await t.run(() => undefined);
  // Follows `LOBOrder`: Water has 1 and Food has 2. The inactive one is not asked for, although
  // the customer has it.
  expect(t.shown()).toMatch(/Water Food$/);
  // Picks by position, counted from 1, and not by `LOBID`: the first entry is Water, whose number
  // is 2.
  await t.tap('1');
  const screen = screenOf(t);
  const offered = new Set(shown(screen).map(({ LineOfBusinessID }) => LineOfBusinessID));
  expect([screen.voucher.header.LOBID, offered]).toEqual([2, new Set([2])]);
});

// Later payment -------------------------------------------------------------------------------------------------------

test('a cash invoice that is paid later has no receipt, and one approval for as much as the supervisor saw', async () => {
  const { t, screen, find } = await open({ AllowPaymentDelayForCashInvoices: 3 });
  screen.voucher.enter(find('Still water 600 ml'), 'Invoice', { ItemQty: 1 });
  await t.tap('UnpaidInvoice');
  // The request for approval carries the net value as JSON text, so the supervisor decides on an
  // amount. It must be the total of the voucher at this moment.
  const { ACCustomField9 } = t.app.core.getActiveModal()!.config as { ACCustomField9: string };
  expect(JSON.parse(ACCustomField9)).toEqual({ HeaderNetValue: screen.voucher.totals.TotaLValue });
  await t.approve('ALLOWDELCSHINV');
  // A second tap takes the mark back. The third one sets it again without a new approval, as the
  // total is still the approved one.
  await t.tap('UnpaidInvoice');
  expect(screen.voucher.header.UnpaidInvoice).toBe(0);
  await t.tap('UnpaidInvoice');
  // With 20 pieces the total exceeds what was approved, so going on to the end has to ask the
  // supervisor once more.
  screen.voucher.enter(find('Still water 600 ml'), 'Invoice', { ItemQty: 20 });
  for (const key of ['Next', 'Next']) await t.tap(key);
  await t.approve('ALLOWDELCSHINV');
  expect(t.shown()).toContain('The customer pays later.');
  await t.tap('yes');
  expect(await t.rows('SELECT InvoiceIsUnpaid FROM bfruInvoiceHeader')).toEqual([{ InvoiceIsUnpaid: 1 }]);
  // Nothing was paid, so saving the cash invoice must not write a receipt beside it.
  expect(await t.rows('SELECT 1 FROM bfruReceiptHeader')).toEqual([]);
});

test('whether he may pay later his own record says before the company', async () => {
  const { t, screen } = await open({ AllowPaymentDelayForCashInvoices: 3 });
  const { CustomerID } = screen.customerData;
  // Deletes before it inserts, so the customer keeps one record of this setting. `initTolka` runs
  // last and in the same transaction, after the new value has been written.
  const setOwn = (Value: number) =>
    t.run(() =>
      t.app.data.transaction(async (tx) => {
        await tx.deleteData({ bfrdCustomerSetting: { CustomerID } });
        const SettingCode = 'AllowPaymentDelayForCashInvoices';
        const own = { CustomerID, SettingCode, Value: String(Value), ValueType: 'int' };
        await tx.insertData({ bfrdCustomerSetting: [own] });
        await t.app.tolka.initTolka(tx);
      }),
    );
  // The company's value is 3, which asks for approval. The customer's own 2 goes before it: one
  // tap is enough, and no approval is needed.
  await setOwn(2);
  await t.tap('UnpaidInvoice');
  expect(screen.voucher.header.UnpaidInvoice).toBe(1);
  await t.tap('UnpaidInvoice');
  await setOwn(1);
  // With the customer's own 1 the button is gone, even though the company still says 3. A tap on
  // something that is not shown throws, which is what the test relies on.
  await expect(t.tap('UnpaidInvoice')).rejects.toThrow('There is no "UnpaidInvoice"');
});

test('gifts are given away within what is left for the customer, and cost nothing', async () => {
  const { t, screen } = await open({ MustSelectFreeInvoiceReason: 1 }, 'GT');
  const [gift] = shown(screen);
  expect(new Set(shown(screen).map(({ ItemKindID }) => ItemKindID))).toEqual(new Set([8]));
  await t.tap('item', gift!.ItemNameLan1!);
  // 99 pieces are too many in any case. Whether the customer's limit or the stock on the van stops
  // them first depends on the data, so either message will do.
  for (const key of ['9', '9', 'ok']) await t.tap(key);
  expect(t.message()).toMatch(/QtyExceedLimit|QtyOverVan/);
  // The first ok closes the message, the two deletes remove both nines, and 1 is within the limit.
  // The rest leads through to saving.
  for (const key of ['ok', 'delete', 'delete', '1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT InvoiceType, InvoiceTotalVal FROM bfruInvoiceHeader')).toEqual([
    { InvoiceType: 9, InvoiceTotalVal: 0 },
  ]);
  expect(await t.rows('SELECT COUNT(*) AS Count FROM bfruHHUserLog WHERE HHActionID = 156')).toEqual([
    { Count: 1 },
  ]);
});

test('an order is sorted by what the warehouse has, an invoice by what is on the van', async () => {
  for (const [featureCode, field, name] of [
    ['O', 'WHQty', 'Most in the warehouse'],
    ['I', 'VanQty', 'Most on the van'],
  ] as const) {
    const { t, screen } = await open({}, featureCode);
    await t.tap('OrderBy');
    expect(t.shown()).toMatch(new RegExp(`${name}$`));
    // The key is the position in the menu, counted from 1, and not the `OrderID`: the warehouse
    // has 7 and the van 4, yet both stand fifth and last for their kind of voucher.
    await t.tap('5');
    const quantities = shown(screen).map((line) => line[field]);
    // `toSorted` works on a copy, so the order of the list is compared with a sorted one and not
    // with itself.
    expect(quantities).toEqual(quantities.toSorted((a, b) => b - a));
  }
});

test('an item that is held shows all about it, and a swipe leads to the next one', async () => {
  const { t } = await openVoucherScreen();
  await t.hold('item', 'Still water 600 ml');
  expect(t.shown()).toContain('Item');
  await t.tap('InvoiceItemQty');
  for (const key of ['2', 'ok']) await t.tap(key);
  expect(t.shown()).toMatch(/Sold 2 pk/);
  await t.tap('previous');
  expect(t.shown()).toContain('Still water 330 ml');
  // The first step leads from 330 ml back to 600 ml, the second on to 1.5 L.
  await t.tap('next');
  await t.tap('next');
  expect(t.shown()).toContain('Still water 1.5 L');
});

test('rows have room for all that a voucher fills in: thousands of them are opened at once', async () => {
  const { t, screen } = await open();
  const { CustomerID } = screen.customerData;
  const [row] = await t.app.data.transaction((tx) => readOffered(tx, CustomerID, 'ViewInSales'));
  // The order of the keys is compared as well. A line on the screen must have just the fields it
  // was read with; a field added while the voucher is filled in would change the shape of
  // thousands of objects.
  expect(Object.keys(shown(screen).at(-1)!)).toEqual(Object.keys(row!));
});

test("the next invoice does not read all items again, and has its own customer's", async () => {
  const { t, screen, find } = await open();
  const water = find('Still water 600 ml');
  await t.run(() => screen.voucher.enter(water, 'Invoice', { ItemQty: 1 }));
  // For customer 104 the first item is hidden by a 0, while the second has no say about being
  // shown and a number of the customer's own.
  await t.rows(
    'INSERT INTO bfrdCustomerItemInfo (CustomerID, ItemID, ViewInSales, CustomerItemNumber) VALUES (104, 1013, 0, NULL), (104, 1014, NULL, 7)',
  );
  const { voucher } = (await openVoucher(t.app, screen.kind, 105))!;
  // Set after the voucher for customer 105 is open, so that what is counted are the statements for
  // 104 alone.
  const run = vi.spyOn(t.app.platform.storage, 'run');
  const { voucher: other } = (await openVoucher(t.app, screen.kind, 104))!;
  // Flattens the arguments of the calls down to single steps and keeps those that read the item
  // table itself. Statements that merely join it to another table do not match.
  const all = run.mock.calls
    .flat(2)
    .filter((step) => /FROM bfrdItem i\s+(WHERE|JOIN)/.test((step as Step).sql ?? ''));
  expect(all).toEqual([]);
  // Customer 105 has no number of his own for 1013. For 104 that item is missing, and 1014 stays,
  // since NULL does not hide it; its number 7 comes back as text.
  expect([
    voucher.line(1013)?.CustomerItemNumber,
    other.line(1013),
    other.line(1014)?.CustomerItemNumber,
  ]).toEqual([null, undefined, '7']);
  // Must be a different object, or the quantity entered on the first invoice would appear on the
  // next customer's.
  expect(voucher.line(1013)).not.toBe(water);
});

/*
 * Drives the daily sales screen in a test app and compares what it shows, or what its stores hold,
 * after taps. Most cases put rows of vouchers straight into the tables, and must do so before the
 * screen opens, because the report is read on opening. The first case sells through the invoice
 * screen instead, and cancels while the report is open, so that it has to read again. The expected
 * numbers rest on the goods of the test app, such as water in packs of 12.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { SaveObject } from '../../data/database/Transaction.ts';
import type { DailySalesReportController } from './DailySalesReportController.ts';

const CODE = 'sales-dailysalesreport';
/**
 * TODAY has to be the date that the test app takes for today, since the list of days is expected
 * to begin with it.
 */
const [TODAY, YESTERDAY, THURSDAY] = ['20260302', '20260301', '20260226'];
/** Sold in packs of 12, in pieces, and by weight. */
const [WATER, MILK, CHEESE, GONE] = [1012, 2013, 11021, 99];

interface Line {
  item: number;
  qty: number;
  bonus?: number;
  pieces?: number;
  /** The kind of invoice that it comes back from. */
  from?: number;
}

/** Rows of saved vouchers, as all that makes invoices and returns leaves them. */
function voucher(
  document: 'Invoice' | 'Return',
  type: number,
  day: string,
  lines: Line[],
  header: object = {},
): SaveObject {
  const name = { [`${document}Type`]: type, [`${document}Number`]: `${type}-${++made}` };
  // The time follows the eight digits of the day. The query for the days cuts it off again, so two
  // vouchers of one day count as one day.
  const status = { [`${document}StatusID`]: 'A', [`${document}Date`]: `${day}093000000` };
  // The given header is spread last, so a case can replace the status or add an owner. A line of a
  // return names the kind of invoice it came from, which decides whether it lessens the sales or
  // the free goods.
  return {
    [`bfru${document}Header`]: [{ ...name, ...status, ...header }],
    [`bfru${document}Detail`]: lines.map(({ bonus = 0, from = 0, item, pieces = 0, qty }) => ({
      ...name,
      ItemID: item,
      ItemStatusID: 0,
      ItemBatch: '0',
      [`${document}ItemQty`]: qty,
      [`${document}ItemBonusTotalQty`]: bonus,
      [`${document}ItemCWQty`]: pieces,
      [`${document}ItemBonusTotalCWQty`]: 0,
      ...(document === 'Return' && { InvoiceType: from, InvoiceNumber: '' }),
    })),
  };
}
/**
 * It may stand below the function that uses it, because `voucher` first runs inside a test, when
 * the whole module has been evaluated. Counting up keeps the numbers of the vouchers apart.
 */
let made = 0;
const [CASH, CREDIT, FREE, RETURN] = [4, 5, 9, 10];

async function openReport(...vouchers: SaveObject[]) {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction(async (tx) => {
    for (const rows of vouchers) await tx.insertData(rows);
  });
  await t.open(CODE);
  return { t, screen: t.app.core.getViewController(CODE) as DailySalesReportController };
}

/**
 * Keyed by item, the result says nothing of the order of the rows; the test of the order reads the
 * store itself.
 */
const quantities = ({ invoiceItemStore }: DailySalesReportController) =>
  Object.fromEntries(
    invoiceItemStore.rows.map(({ BonusQty, FreeQty, ItemID, NetSales }) => [
      ItemID,
      [NetSales, BonusQty, FreeQty],
    ]),
  );

test('what a salesman has just sold is there, also when the company has received it; cancelled, it is gone', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice');
  for (const key of ['item', '2', 'ok', 'Next', 'Next', 'yes'])
    await (key === 'item' ? t.tap(key, 'Still water 600 ml') : t.tap(key));
  await t.run(() => t.app.sync.fullSync());
  await t.open(CODE);
  expect(t.shown()).toMatch(/Today Sold 24 pieces Bonus 0 pieces Free 0 pieces .* Still water 600 ml 2 pk/);

  // The screen stays open here, so the empty report shows that it read the day again by itself.
  await t.run(() => t.app.sales.cancelVoucher({ VouTypeID: CASH, VouNumber: 'INV00007' }));
  expect(t.shown()).toContain('Nothing sold on this day');
});

test('sales less returns, with what was given: by items, by categories, and all together', async () => {
  const { screen, t } = await openReport(
    voucher('Invoice', CASH, TODAY, [
      { item: WATER, qty: 40, bonus: 6 },
      { item: CHEESE, qty: 4500, pieces: 5 },
      { item: GONE, qty: 3 },
    ]),
    voucher('Invoice', CREDIT, TODAY, [{ item: MILK, qty: 7 }]),
    voucher('Invoice', FREE, TODAY, [{ item: MILK, qty: 4 }]),
    // An order of gifts is delivered by an invoice that costs nothing.
    voucher('Invoice', CASH, TODAY, [{ item: MILK, qty: 2, bonus: 1 }], { OrderType: 41 }),
    voucher('Return', RETURN, TODAY, [
      { item: WATER, qty: 10, bonus: 3 },
      { item: MILK, qty: 1, from: FREE },
    ]),
    voucher('Invoice', CASH, TODAY, [{ item: WATER, qty: 500 }], { InvoiceStatusID: 'C' }),
    voucher('Return', RETURN, TODAY, [{ item: WATER, qty: 500 }], { ReturnStatusID: 'C' }),
    // Another salesman had the device before.
    voucher('Invoice', CASH, TODAY, [{ item: WATER, qty: 500 }], { _OwnerID: 999 }),
    voucher('Invoice', CASH, YESTERDAY, [{ item: WATER, qty: 500 }]),
  );
  // Water: 40 less 10 are 30 pieces, or 2.5 packs, and a bonus of 6 less 3 is 0.25 of a pack.
  // Milk: 7 are sold, and free are 4, plus 2 and 1 of the gift order, less the 1 that came back,
  // so 6. The rows with 500 would show at once if a cancelled voucher, another owner or another
  // day were counted.
  expect(quantities(screen)).toEqual({
    [WATER]: [2.5, 0.25, 0],
    [MILK]: [7, 0, 6],
    [CHEESE]: [4.5, 0, 0],
    [GONE]: [3, 0, 0],
  });
  // Pieces of all goods: 30 of water, 7 of milk, 5 of cheese and 3 of the last item. Cheese counts
  // by its 5 pieces and not by its weight, and the line stays the same when the unit is changed.
  const totals = 'Sold 45 pieces Bonus 3 pieces Free 6 pieces';
  expect(t.shown()).toContain(totals);

  await t.tap('radioButton');
  await t.tap('Display');
  await t.tap('CheckDisplayRadio', 'Smallest unit');
  await t.tap('Apply');
  expect(quantities(screen)).toEqual({
    [WATER]: [30, 3, 0],
    [MILK]: [7, 0, 6],
    [CHEESE]: [5, 0, 0],
    [GONE]: [3, 0, 0],
  });
  await t.tap('Category');
  expect(t.shown()).toContain(totals);
  expect(t.shown()).toMatch(
    /Other items 3 pieces Dairy 7 pieces 2 Free 6 pieces .* Water and juices 30 pieces 1 Bonus 3 pieces/,
  );
});

test('another day is shown when it is applied, and not when it cannot be read', async () => {
  const { screen, t } = await openReport(
    voucher('Return', RETURN, THURSDAY, [{ item: MILK, qty: 2 }]),
    voucher('Invoice', CASH, YESTERDAY, [{ item: WATER, qty: 12 }]),
    voucher('Invoice', CASH, YESTERDAY, [{ item: MILK, qty: 1 }]),
    voucher('Invoice', CASH, '20260225', [{ item: MILK, qty: 1 }], { InvoiceStatusID: 'C' }),
  );
  expect(t.shown()).toContain('Nothing sold on this day');
  await t.tap('radioButton');
  // Yesterday has two invoices and stands once, Thursday is there for a return alone, and the 25th
  // is missing because its only invoice is cancelled.
  expect(screen.days).toEqual([TODAY, YESTERDAY, THURSDAY]);
  await t.tap('CheckDateRadio', '26/02/2026');
  await t.tap('Cancel');
  expect(t.shown()).toContain('Today');

  await t.tap('radioButton');
  await t.tap('CheckDateRadio', 'Yesterday');
  await t.tap('Apply');
  expect([t.shown(), quantities(screen)]).toEqual([
    expect.stringContaining('Yesterday Sold 13 pieces'),
    { [WATER]: [1, 0, 0], [MILK]: [1, 0, 0] },
  ]);

  await t.tap('radioButton');
  await t.tap('CheckDateRadio', '26/02/2026');
  vi.spyOn(console, 'error').mockImplementationOnce(() => undefined);
  // Without this table the reading fails before anything is put into the stores. The report must
  // then keep yesterday with its 13 pieces, and the filter page stays open until it is left by the
  // back button.
  await t.rows('ALTER TABLE bfruReturnDetail RENAME TO lost');
  await t.tap('Apply');
  expect(t.message()).toBe('UnexpectedError');
  await t.tap('ok');
  await t.tap('backButton');
  expect(t.shown()).toContain('Yesterday Sold 13 pieces');
});

test('it is put in order and searched by what stands on the screen', async () => {
  const { screen, t } = await openReport(
    voucher('Invoice', CASH, TODAY, [
      { item: WATER, qty: 60 },
      { item: MILK, qty: 5 },
      { item: CHEESE, qty: 5000, pieces: 6 },
      { item: GONE, qty: -1 },
    ]),
    voucher('Invoice', FREE, TODAY, [{ item: MILK, qty: 1 }]),
  );
  const listed = () => screen.invoiceItemStore.rows.map(({ ItemID }) => ItemID);
  const order = async (name: string) => {
    await t.tap('salesValue');
    await t.pick(name);
    return listed();
  };
  expect(listed()).toEqual([GONE, CHEESE, MILK, WATER]);
  // All three come to 5 of their units: what was given for nothing decides.
  expect((await order('From Lower To Higher')).at(-1)).toBe(MILK);
  // Water with 60 pieces in packs of 12, milk with 5 and cheese with 5000 by weight tie at 5, and
  // only milk has a free one, so it is last upwards and first downwards.
  expect((await order('From Higher To Lower')).at(0)).toBe(MILK);
  expect(await order('Number')).toEqual([GONE, WATER, MILK, CHEESE]);
  await order('Name');

  await t.run(() => t.app.core.changeLanguageTo('ar'));
  expect(listed()).toEqual([GONE, CHEESE, MILK, WATER]);
  await t.tap('titlebarSearch');
  // The English name is found although the screen is in Arabic, and a part of a number is enough.
  for (const [typed, found] of [
    ['جبنه', CHEESE],
    ['cheese', CHEESE],
    ['201', MILK],
  ] as const) {
    await t.type('searchField', typed);
    expect(listed()).toEqual([found]);
  }
  // Changing the list ends the search, so the four items are listed again and the search has to be
  // opened anew for the categories.
  await t.tap('Category');
  expect(listed()).toHaveLength(4);
  await t.tap('titlebarSearch');
  await t.type('searchField', 'البان');
  expect(screen.invoiceCategoryStore.rows.map(({ CategoryDescLan1 }) => CategoryDescLan1)).toEqual(['Dairy']);
});

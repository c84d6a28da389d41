/*
 * Checks the sums of `CreditNote` without a screen or a database of invoices. `creditNote` turns
 * short tuples into invoice lines and the history of what was asked back, and passes both through
 * `invoicedItems`, so that grouping and remainders are tested too. The tests then set a share,
 * tick items and compare the total. The share has to be set before the tick that is to apply it.
 */
import { expect, test } from 'vitest';
import { sumOf } from '../../base/arrays.ts';
import { startRules } from '../../core/product/testRules.ts';
import type { EarlierLine } from '../../data/tables/earlierInvoices.ts';
import { CreditNote, invoicedItems } from './CreditNote.ts';

/** A line of an invoice: its goods before tax, what was taken off them, how much was asked back before, and what came back as goods. */
type Sold = readonly [ItemID: number, value: number, discount?: number, before?: number, returned?: number];

/**
 * With `isEInvoicing` the one row with a start date in the past turns e-invoicing on, and `total`
 * takes its longer way.
 */
async function creditNote(sold: readonly Sold[], isEInvoicing = false, validation = 0) {
  const app = await startRules({
    bfrdSetting: [{ SettingCode: 'MoneyRound', Value: '2', ValueType: 'int' }],
    bfrdZatcaSetting: isEInvoicing ? [{ ZatcaStartDate: '20200101000000000' }] : [],
  });
  const toMoney = (value: number) => app.utils.toMoney(value);
  const lines = sold.map(([ItemID, value, discount = 0]) => {
    // Tax is rounded for each line here, but for all goods at once in `InvoiceTotalVal` below.
    // Three lines of 0.09 come to 0.10 each, thus 0.30, while the invoice says 0.27 * 1.15 = 0.31.
    // The cases about cents live on this difference.
    const InvoiceItemTaxVal = toMoney((value - discount) * 0.15);
    const InvoiceItemTotalVal = toMoney(value - discount + InvoiceItemTaxVal);
    const amounts = {
      InvoiceItemQtyPriceVal: value,
      InvoiceItemTaxPer: 0.15,
      InvoiceItemTaxVal,
      InvoiceItemTotalVal,
    };
    return {
      ItemID,
      ItemNumber: `${ItemID}`,
      InvoiceItemQty: 1,
      InvoiceItemPrice: value,
      ...amounts,
    } as EarlierLine;
  });
  // One row for each item, not for each line: an item without a row would be dropped by
  // `invoicedItems`.
  const history = [...new Set(sold.map(([ItemID]) => ItemID))].map((ItemID) => {
    const ItemCreditNoteRequestVal = sumOf(sold, ([id, , , before = 0]) => (id === ItemID ? before : 0));
    const returned = sumOf(sold, ([id, , , , back = 0]) => (id === ItemID ? back : 0));
    const paid = sumOf(lines, (line) => (line.ItemID === ItemID ? line.InvoiceItemTotalVal : 0));
    // Returned goods lessen what remains but not what counts as asked back, which is what tells
    // the two validations apart.
    const ItemCreditNoteRequestRemainVal = toMoney(paid - ItemCreditNoteRequestVal - returned);
    return { InvoiceID: 1, ItemID, ItemCreditNoteRequestVal, ItemCreditNoteRequestRemainVal };
  });
  const goods = sumOf(sold, ([, value, discount = 0]) => value - discount);
  const invoice = {
    InvoiceID: 1,
    InvoiceNumber: 'INV1',
    InvoiceType: 4,
    InvoiceTotalVal: toMoney(goods * 1.15),
  };
  return new CreditNote(app, invoice, { items: invoicedItems(lines, history) }, validation);
}

/**
 * With tax they are worth 115 and 57.5, together 172.5.
 */
const twoItems: readonly Sold[] = [
  [1, 100],
  [2, 50],
];

/**
 * `before` is given with tax: 0.1 is all that was paid for such a line.
 */
const cents = (before: number): readonly Sold[] => [1, 2, 3].map((ItemID) => [ItemID, 0.09, 0, before]);

// Where items are whole, `share` is 0 or 1. For a part, the remainders are multiplied: 115 * 0.3 +
// 57.5 * 0.3 = 51.75. What was asked back before is taken off first: two lines of 115 and 23, less
// 23, leave 115.
test.each<[string, readonly Sold[], ticked: number[], share: number, isEInvoicing: boolean, total: number]>([
  ['an item, whole', twoItems, [1], 0, false, 115],
  ['a part of each', twoItems, [1, 2], 0.3, false, 51.75],
  ['what is left of an item', [[1, 100, 0, 57.5]], [1], 0, false, 57.5],
  [
    'two lines of an item',
    [
      [1, 100],
      [1, 20, 0, 23],
      [2, 50],
    ],
    [1],
    0,
    false,
    115,
  ],
  ['an e-invoice', twoItems, [1, 2], 0, true, 172.5],
  [
    'an e-invoice, of which another item was asked back',
    [
      [1, 100, 0, 115],
      [2, 50],
    ],
    [2],
    0,
    true,
    57.5,
  ],
  ['a discount on an e-invoice', [[1, 100, 20]], [1], 1, true, 92],
  [
    'all of an item on an e-invoice was asked back',
    [
      [1, 100, 0, 115],
      [2, 50],
    ],
    [1],
    0,
    true,
    0,
  ],
  ['a part of each on an e-invoice', twoItems, [1, 2], 0.5, true, 86.25],
  // Line by line the tax is a cent more than on the invoice, which came to 0.69.
  [
    'no cent more than was paid',
    [
      [1, 0.3, 0, 0.35],
      [2, 0.3],
    ],
    [2],
    0,
    true,
    0.34,
  ],
  // Line by line the tax is a cent less: that cent is asked for once, with the last of them.
  ['a part of an e-invoice, no cent more than its items', cents(0), [1, 2], 0, true, 0.2],
  ['a whole e-invoice, to the cent', cents(0), [1, 2, 3], 0, true, 0.31],
  ['no cent when all of it was asked back', cents(0.1), [1, 2, 3], 0, true, 0],
])('%s', async (_, sold, ticked, share, isEInvoicing, total) => {
  const credit = await creditNote(sold, isEInvoicing);
  credit.share = share;
  // `tick` is a toggle, and it copies the share into `applied`.
  for (const item of credit.items) if (ticked.includes(item.ItemID)) credit.tick(item);
  expect(credit.total).toBe(total);
});

test('a new share counts when it is applied, or with the next tick, for all items alike', async () => {
  const credit = await creditNote(twoItems);
  const [first, second] = credit.items;
  credit.share = 0.5;
  credit.tick(first!);
  credit.share = 0.2;
  // Still 115 * 0.5: the 0.2 has been typed, but not applied.
  expect(credit.total).toBe(57.5);
  credit.tick(second!);
  // The second tick applies 0.2 to the first item as well: 172.5 * 0.2.
  expect(credit.total).toBe(34.5);
  credit.share = 0;
  // Both are ticked, so the first call clears them and the second ticks them again, now whole.
  credit.tickAll();
  credit.tickAll();
  expect(credit.total).toBe(172.5);
});

test.each([
  [0, [1, 2, 3, 4]],
  [1, [3, 4]],
  [2, [2, 3, 4]],
])('with validation %i items are offered by what was asked back of them', async (validation, offered) => {
  // Remaining are 0, 105, 115 and 105. Item 4 has had goods returned but no money asked back, so
  // validation 1 still offers it; item 2 is the reverse, and only validation 1 leaves it out.
  const sold: readonly Sold[] = [
    [1, 100, 0, 115],
    [2, 100, 0, 10],
    [3, 100],
    [4, 100, 0, 0, 10],
  ];
  const { items } = await creditNote(sold, false, validation);
  expect(items.map(({ ItemID }) => ItemID)).toEqual(offered);
});

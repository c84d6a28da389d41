/** Goods that are told apart: each way of tracking from the keypad to the company. */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { openVoucherScreen, tapAll } from '../testScreen.ts';

/**
 * One way of tracking, run through the whole sale: what is tapped on the keypad, what is answered
 * later, and what has to be stored.
 */
interface Case {
  item: string;
  /** A key, a row of a list with what stands in it, a field with what is typed there, or "scan" with the code. */
  taps: (string | [key: string, row: string])[];
  /** What is asked in the summary, and answered there. */
  summary?: Case['taps'];
  settings?: Record<string, string | number>;
  /**
   * The expected invoice details in the order of their `Id`, which need not be that of the taps:
   * WD-4715 is scanned before WD-4711, yet stands after it here.
   */
  rows: object[];
}

const cases: Record<string, Case> = {
  serials: {
    item: 'Hot and cold dispenser',
    taps: ['featureinvoice', ['entry', 'WD-4712'], ['entry', 'WD-4714'], 'ok'],
    rows: [
      { ItemBatch: 'WD-4712', InvoiceItemQty: 1 },
      { ItemBatch: 'WD-4714', InvoiceItemQty: 1 },
    ],
  },
  'serials, counted first': {
    item: 'Hot and cold dispenser',
    taps: ['1', 'ok'],
    summary: [['entry', 'WD-4713'], 'ok'],
    rows: [{ ItemBatch: 'WD-4713', InvoiceItemQty: 1 }],
  },
  'serials that are read from the goods': {
    item: 'Hot and cold dispenser',
    settings: { SerialNumberSelectionAndEntryMode: 2, BehaviourOfItemSerialsInMobileScreens: 2 },
    taps: ['2', 'ok'],
    summary: [['ItemBatch', '= WD-4715'], 'addFeature', ['ItemBatch', '= WD-4711'], 'addFeature', 'ok'],
    rows: [
      { ItemBatch: 'WD-4711', InvoiceItemQty: 1 },
      { ItemBatch: 'WD-4715', InvoiceItemQty: 1 },
    ],
  },
  'serials that are scanned': {
    item: 'Hot and cold dispenser',
    settings: { SerialNumberSelectionAndEntryMode: 4 },
    taps: ['2', 'ok'],
    summary: [['scan', 'WD-4715'], ['scan', 'WD-4711'], 'ok'],
    rows: [
      { ItemBatch: 'WD-4711', InvoiceItemQty: 1 },
      { ItemBatch: 'WD-4715', InvoiceItemQty: 1 },
    ],
  },
  coupons: {
    item: 'Water coupons 20 x 19 L',
    taps: ['featureinvoice', ['entry', '471201'], 'ok'],
    rows: [{ ItemBatch: '471201', InvoiceItemQty: 1 }],
  },
  'goods by weight': {
    item: 'Whole chicken',
    taps: ['field1', '3', 'field0', 'unit5', '4', '5', '0', 'ok'],
    rows: [{ ItemBatch: '0', InvoiceItemQty: 3450, InvoiceItemCWQty: 3 }],
  },
};

// Every case sells one item on a fresh screen, then checks both the stored details and the stock
// that is left.
test.each(Object.entries(cases))('%s', async (_, { item, taps, summary = [], settings, rows }) => {
  const { t } = await openVoucherScreen({}, settings);
  const tap = async (keys: Case['taps']) => {
    for (const key of keys) {
      // A plain key becomes a list of one, so `text` is undefined for it; a pair stays as it is.
      // `['ItemBatch', '= WD-4715']` types WD-4715 into the field, while `['entry', 'WD-4712']`
      // taps that row.
      const [name, text] = [key].flat() as [string, string?];
      if (name === 'scan') await t.scan(text!);
      else await (text?.startsWith('= ') ? t.type(name, text.slice(2)) : t.tap(name, text));
    }
  };
  // Summed over all states and batches of the item, so that it does not matter which of them the
  // goods were taken from.
  const held = () =>
    t.rows<{ Qty: number; CWQty: number }>(
      `SELECT SUM(OwnerItemQty) AS Qty, SUM(OwnerItemCWQty) AS CWQty FROM bfrdOwnerItemQty
       WHERE ItemID = (SELECT ItemID FROM bfrdItem WHERE ItemNameLan1 = ?)`,
      item,
    );
  // Read before anything is entered, as the stock after the sale is compared with it.
  const [before] = await held();
  await t.type('searchtext', item);
  await t.tap('item', item);
  await tap(taps);
  await t.tap('Next');
  await t.tap('Next');
  // Nothing is tapped here for cases that have settled their places on the keypad; the
  // confirmation must then come by itself.
  await tap(summary);
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');

  const saved = await t.rows<{ InvoiceItemQty: number; InvoiceItemCWQty: number }>(
    'SELECT * FROM bfruInvoiceDetail ORDER BY Id',
  );
  // Columns that a case does not name are ignored, but the number of rows must agree: one detail
  // too many fails as well.
  expect(saved).toMatchObject(rows);
  const sum = (name: keyof (typeof saved)[0]) => saved.reduce((total, row) => total + row[name], 0);
  // Reckoned from what was stored, not from what was typed. For the chicken, 3450 of weight and 3
  // pieces must be gone.
  const left = { Qty: before!.Qty - sum('InvoiceItemQty'), CWQty: before!.CWQty - sum('InvoiceItemCWQty') };
  expect(await held()).toEqual([left]);
});

/** A customer who buys short-dated goods as well. */
async function openWithTwoStates(stock: string[] = []) {
  const t = await startTestApp({ user: 'sami' });
  // The stock is changed before the visit starts, so the voucher opens on the changed quantities.
  for (const query of stock) await t.rows(query);
  const [shop] = await t.rows<{ CustomerDescLan1: string }>(
    `SELECT CustomerDescLan1 FROM bfrdCustomer JOIN bfrdItemStatusCustomer USING (CustomerID)
     WHERE InTodayRoute = 1 ORDER BY CustomerSequence`,
  );
  await t.visitCustomer(shop!.CustomerDescLan1);
  await t.open('sales-invoice');
  return t;
}

test('whoever sells sees what there is in each state; what is left is taken of the other one unasked', async () => {
  const t = await openWithTwoStates();
  await t.enter('Still water 330 ml', 12);
  await tapAll(t, 'Next', 'Next');
  expect(t.shown()).toMatch(/in which state\? .*Good 12 ct 2 pk 1 pc .*Short-dated 2 pc/);
  // This state holds 2 pieces. They cover 2 of the 12, and the other 10 come from the good ones
  // without a second question.
  await t.pick('Short-dated');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  expect(
    await t.rows('SELECT ItemStatusID, InvoiceItemQty FROM bfruInvoiceDetail ORDER BY ItemStatusID'),
  ).toEqual([
    { ItemStatusID: 0, InvoiceItemQty: 10 },
    { ItemStatusID: 1, InvoiceItemQty: 2 },
  ]);
});

test('no state gives more pieces of goods by weight than it holds', async () => {
  // Both states hold 4500 of weight and 3 pieces. The 4 pieces that are sold therefore fit into
  // neither state alone.
  const t = await openWithTwoStates([
    'UPDATE bfrdOwnerItemQty SET OwnerItemQty = 4500, OwnerItemCWQty = 3 WHERE ItemID = 11011',
    `INSERT INTO bfrdOwnerItemQty (ItemID, ItemStatusID, ItemBatch, OwnerItemQty, OwnerItemCWQty)
     VALUES (11011, 1, '0', 4500, 3)`,
  ]);
  await t.type('searchtext', 'Whole chicken');
  await t.tap('item', 'Whole chicken');
  await tapAll(t, 'field1', '4', 'ok', 'Next', 'Next');

  // First the weight is shared out: 4400 for the good ones is refused, and after that each state
  // gets 2200.
  await tapAll(t, ['entry', 'Good'], 'unit5', '4', '4', '0', '0', ['entry', 'Short-dated']);
  expect(t.message()).toBe('QtyOverVan');
  await tapAll(t, 'ok', 'unit5', '2', '2', '0', '0', ['entry', 'Short-dated'], 'unit5', '2', '2', '0', '0');
  // Then the pieces: 4 is more than the 3 good ones there are, although the weight would suffice.
  // With 3 and 1 the keypad can be closed.
  await tapAll(t, 'field1', ['entry', 'Good'], '4', ['entry', 'Short-dated']);
  expect(t.message()).toBe('QtyOverVan');
  await tapAll(t, 'ok', '3', ['entry', 'Short-dated'], '1', 'ok');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  expect(
    await t.rows('SELECT InvoiceItemQty, InvoiceItemCWQty FROM bfruInvoiceDetail ORDER BY ItemStatusID'),
  ).toEqual([
    { InvoiceItemQty: 2200, InvoiceItemCWQty: 3 },
    { InvoiceItemQty: 2200, InvoiceItemCWQty: 1 },
  ]);
});

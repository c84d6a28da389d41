/*
 * Makes invoices in the running test app by taps, typed keys and scans, and checks the screen, the
 * app's tables and what reaches the company. Each test begins with `openInvoice`, and most goods
 * are entered through `sell`. From the items, one `Next` leads to the summary and another to the
 * question whether to save, unless batches have to be chosen first; `yes` then saves. Some tests
 * change stock or numbers by a transaction of their own while that question is open, so the save
 * meets other data than the screen has shown. After a restart the screen has to be fetched again
 * with `screenOf`.
 */
import { expect, test, vi } from 'vitest';
import type { TestApp } from '../../../tests/app.ts';
import { openVoucherScreen, screenOf } from './testScreen.ts';

/** The salesman at a customer's, with an invoice before him. */
const openInvoice = (settings: Record<string, string | number> = {}) => openVoucherScreen({}, settings);

/**
 * Adds up all batches and states of the item. `SUM` without groups gives one row even if nothing
 * matches, with null as `Qty`.
 */
const onVan = (t: TestApp, ItemID: number) =>
  t.rows<{ Qty: number }>('SELECT SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty WHERE ItemID = ?', ItemID);

/**
 * Digits are tapped one by one, so '1', '0' is ten. The unit depends on the item: '2' of still
 * water is 2 packs or 24 pieces, while ten of fresh milk are 10 pieces.
 */
async function sell(t: TestApp, item: string, ...keys: string[]): Promise<void> {
  await t.tap('item', item);
  for (const key of [...keys, 'ok']) await t.tap(key);
}

/** A document that takes goods meanwhile. */
const elsewhere = { VouTypeID: 4, VouNumber: 'INV1' };

test('what is sold for cash is numbered, paid, out of the van, in the log and at the company', async () => {
  const { t, screen } = await openInvoice();
  const line = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  const [before] = await onVan(t, line.ItemID);

  await sell(t, 'Still water 600 ml', '2');
  await sell(t, 'Sparkling water 250 ml', '1');
  // Read before the save and compared with both the invoice and its receipt. No payment is entered
  // in this test, so the receipt must cover the whole total by itself.
  const total = screen.voucher.totals.TotaLValue;
  await t.tap('Next');
  expect(t.shown()).toMatch(/600 ml .* 2 pk Sparkling water 250 ml .* 1 pk/);
  await t.tap('Next');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');

  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home']);
  const number = { InvoiceType: 4, InvoiceNumber: 'INV00007' };
  expect(await t.rows('SELECT * FROM bfruInvoiceHeader')).toMatchObject([
    { ...number, InvoiceTotalVal: total, InvoiceStatusID: 'A', CustomerID: screen.voucher.terms.CustomerID },
  ]);
  expect(await t.rows('SELECT * FROM bfruInvoiceDetail ORDER BY Id')).toMatchObject([
    { ...number, ItemID: line.ItemID, InvoiceItemQty: 24, ItemStatusID: 0, ItemBatch: '0' },
    { ...number, InvoiceItemQty: 6 },
  ]);
  const paid = await t.rows<{ PaymentVal: number }>('SELECT * FROM bfruReceiptDetail');
  expect(paid).toMatchObject([{ ReceiptNumber: 'REC00018', PaymentType: 1, PaymentVal: total }]);
  expect(await onVan(t, line.ItemID)).toEqual([{ Qty: before!.Qty - 24 }]);
  // Sorted by `Id`, the log also proves the order: the invoice is written down before the receipt
  // that pays it.
  const steps = await t.rows(
    'SELECT HHActionID, HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID IN (55, 21) ORDER BY Id',
  );
  expect(steps.map(Object.values)).toEqual([
    [55, 'INV00007'],
    [21, 'REC00018'],
  ]);

  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruInvoiceHeader')).toMatchObject([number]);
  expect(await t.company.uploaded('bfruInvoiceDetail')).toHaveLength(2);
});

test('the total follows each digit, and a refused quantity is not on the invoice', async () => {
  const { t, screen } = await openInvoice();
  await t.tap('item', 'Still water 600 ml');
  const shown = () => t.shown().match(/Grocery ([\d.,]+) SAR/)?.[1];
  expect(shown()).toBe('0.00');
  await t.tap('1');
  expect(shown()).toBe('13.52');
  // The 5 follows the 1, which makes 15 packs or 180 pieces. The van has 3 packs and 2 pieces,
  // that is 38, so `ok` is refused and the line stays empty.
  await t.tap('5');
  await t.tap('ok');
  expect([t.message(), screen.voucher.filled]).toEqual(['QtyOverVan', []]);
  expect(t.shown()).toContain('the van has 3 pk 2 pc');
  await t.tap('ok');
  await t.tap('cancel');
  expect(t.shown()).toContain('0.00 SAR');
});

test('an invoice outlives a killed app, and is only left on purpose', async () => {
  const { t } = await openInvoice();
  await sell(t, 'Still water 600 ml', '2');
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toMatch(/Still water 600 ml 2 pk/);

  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('no');
  expect(screenOf(t).voucher.filled).toHaveLength(1);
  await t.tap('backButton');
  await t.tap('yes');
  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home']);
  // Opening the screen again shows that leaving has also dropped the kept voucher, which would
  // otherwise be taken up here.
  await t.open('sales-invoice');
  expect(screenOf(t).voucher.filled).toEqual([]);
});

test('an app that is killed right after the save says so, and does not offer the invoice again, nor another one', async () => {
  const { t } = await openInvoice();
  // The screen now stays open after a save, as if the app were killed before it could close. Both
  // invoices below are left behind in this way.
  t.app.core.removePanel = () => {};
  const save = async () => {
    await sell(t, 'Still water 600 ml', '1');
    for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  };
  await save();
  await t.open("sales-invoice.{featureCode:'I'}");
  await save();
  await t.restart();
  // The first save took INV00007, so this is the second one. It is told before anybody has signed
  // in.
  expect(t.app.core.messages.told?.text).toBe('INV00008 is saved');
  await t.signIn('sami');
  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home']);
  await t.open('sales-invoice');
  expect(screenOf(t).voucher.filled).toEqual([]);
});

test('a number that has gone while the user was asked is not given twice', async () => {
  const { t } = await openInvoice();
  await sell(t, 'Still water 600 ml', '1');
  await t.tap('Next');
  await t.tap('Next');
  // Uses up INV00007 while the question is open. The invoice must take its number when it is
  // saved, not when the user is asked.
  await t.app.data.transaction((tx) => t.app.tolka.incOwnerVou(tx, 'CASHINV'));
  await t.tap('yes');
  expect(await t.rows('SELECT InvoiceNumber FROM bfruInvoiceHeader')).toEqual([
    { InvoiceNumber: 'INV00008' },
  ]);
  // The join has no condition and pairs each row with each other one. A single row in the result
  // thus also shows that there is just one of both.
  const receipt = 'SELECT i.InvoiceNumber, DocumentNumber FROM bfruReceiptInvoice i JOIN bfruReceiptHeader';
  expect(await t.rows(receipt)).toEqual([{ InvoiceNumber: 'INV00008', DocumentNumber: 'INV00008' }]);
});

test('what has left the van in the meantime is not sold again, and nothing is saved by half', async () => {
  const { t, screen } = await openInvoice();
  const { ItemID } = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  await sell(t, 'Still water 600 ml', '2');
  await t.tap('Next');
  await t.tap('Next');
  // Of 38 pieces 18 are left, fewer than the 24 on the invoice, which the screen still believes to
  // be there.
  const loss = { ItemID, ItemStatusID: 0, Qty: -20 };
  await t.app.data.transaction((tx) => t.app.tolka.moveVanStock(tx, elsewhere, [loss]));
  await t.tap('yes');
  expect(t.message()).toBe('VanHoldsLess');
  // The invoice and its receipt are looked for together: a refusal must leave neither of them
  // behind.
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader UNION SELECT 1 FROM bfruReceiptHeader')).toEqual([]);

  // The salesman sees what there is, corrects it, and goes on.
  await t.tap('ok');
  await t.tap('Next');
  expect(t.message()).toBe('ItemOverVan');
  await t.tap('ok');
  await t.run(() => {
    // `VanQty` is read only now, when the screen knows of the loss. A value from before the
    // refusal would be too high again.
    const line = screen.itemStore.find((one) => one.ItemID === ItemID)!;
    screen.voucher.enter(line, 'Invoice', { ItemQty: line.VanQty });
  });
  for (const key of ['Next', 'yes']) await t.tap(key);
  // It tells that it was to be saved twice.
  expect(await t.rows('SELECT ConfirmLogStr FROM bfruInvoiceHeader')).toEqual([
    { ConfirmLogStr: expect.stringMatching(/^(C-\d{17},){2}$/) },
  ]);
});

test('what the company counts below nothing in another state holds up no sale', async () => {
  const { t, screen } = await openInvoice();
  const { ItemID } = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  // The sale takes from state 0, as the invoice lines above show. A shortage in state 3 must not
  // be counted against it.
  const loss = { ItemID, ItemStatusID: 3, Qty: -2 };
  await t.app.data.transaction((tx) => t.app.tolka.moveVanStock(tx, elsewhere, [loss]));
  await sell(t, 'Still water 600 ml', '1');
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toHaveLength(1);
});

test('of a batch no more is sold than there is, though the van has enough of others', async () => {
  const { t, screen } = await openInvoice();
  const milk = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Fresh milk 1 L')!;
  const [first, second] = milk.Invoice.places;
  const { ItemID } = milk;
  const ItemQty = first!.ExistQty;
  await t.run(() => {
    // First the quantity of the line is entered, then the same number is taken from the first
    // batch, which is thereby used up.
    screen.voucher.enter(milk, 'Invoice', { ItemQty });
    screen.voucher.take(milk, 'Invoice', first!, { ItemQty });
  });
  await t.tap('Next');
  await t.tap('Next');
  // One piece moves from the first batch to the second. The sum on the van stays the same, so only
  // a check of each batch can notice the shortage.
  await t.app.data.transaction((tx) =>
    t.app.tolka.moveVanStock(tx, elsewhere, [
      { ...first!, ItemID, Qty: -1 },
      { ...second!, ItemID, Qty: 1 },
    ]),
  );
  await t.tap('yes');
  expect(t.message()).toBe('VanHoldsLess');

  await t.tap('ok');
  await t.tap('Next');
  expect(t.shown()).toContain('Fresh milk 1 L: which ones?');
  await t.pick(second!.BatchNumber!);
  await t.tap('yes');
  const sold = { BatchID: second!.BatchID, InvoiceItemQty: ItemQty };
  expect(await t.rows('SELECT BatchID, InvoiceItemQty FROM bfruInvoiceBatchDetail')).toEqual([sold]);
});

test('a scan opens the keypad on its item; letters and Enter do too', async () => {
  const { t, screen } = await openInvoice();
  const line = screen.itemStore.allRows[30]!;
  await t.scan(line.ItemUnitBarcode2!);
  // The barcode belongs to the second unit of the item, so the keypad must stand on that unit and
  // not merely on the right item.
  expect([screen.keypad.itemRecord, screen.keypad.focusItemUnitID]).toEqual([line, line.ItemUnitID2]);
  await t.tap('cancel');
  await t.scan('nobody knows this');
  expect(t.message()).toBe('InvalidBarcode');
  expect(t.shown()).toContain('nobody knows this');
  await t.tap('ok');

  await t.type('searchtext', 'olive 250');
  const names = screen.itemStore.rows.map(({ ItemNameLan1 }) => ItemNameLan1);
  // The best match comes first, but an item that has only one of the two words stays in the list.
  expect([names[0], names.includes('Olive oil 1 L')]).toEqual(['Olive oil 250 ml', true]);
  await t.press('Enter', 'searchtext');
  expect(screen.keypad.itemRecord).toBe(screen.itemStore.rows[0]);

  await t.tap('cancel');
  await t.type('searchtext', 'still 600');
  await t.press('Enter', 'searchtext');
  await t.keys('1\n');
  await t.type('searchtext', '');
  // With an empty search text Enter opens no keypad but goes on to the summary.
  await t.press('Enter', 'searchtext');
  expect(screen.page?.name).toBe('summary');
});

test('a quick hand types the quantity before the keypad is in sight', async () => {
  const { t, screen } = await openInvoice();
  await t.type('searchtext', 'still 600');
  // Held on to before the keys are typed, since the focus may move. Its text shows at the end that
  // the 3 did not land in the search.
  const field = document.activeElement as HTMLInputElement;
  // The callback is not called, so whatever waits for the next frame does not happen while the
  // keys come in. The 3 must still count as 3 packs, or 36 pieces.
  const frames = vi.spyOn(globalThis, 'requestAnimationFrame').mockReturnValue(0);
  await t.keys('\n3\n', 60);
  frames.mockRestore();
  expect([screen.voucher.filled.map((line) => line.InvoiceItemQty), field.value]).toEqual([
    [36],
    'still 600',
  ]);
});

test('the summary asks for the batches, and every piece comes from one of them', async () => {
  const { t, screen } = await openInvoice();
  await sell(t, 'Fresh milk 1 L', '1', '0');
  const [first, second] = screen.voucher.filled[0]!.Invoice.places;
  // The first batch has 9 pieces and 10 are wanted, so it cannot serve the line alone.
  expect([first!.ExistQty, second!.ExistQty]).toEqual([9, 27]);
  await t.tap('Next');
  await t.tap('Next');
  expect(t.shown()).toContain('Fresh milk 1 L: which ones?');
  await t.pick('Several');
  const tap = async (...keys: string[]) => {
    for (const key of keys) await t.tap(key);
  };
  await t.tap('entry', first!.BatchNumber!);
  await tap('6');
  await t.tap('entry', second!.BatchNumber!);
  // 6 and 5 are 11, one more than the 10 on the line, and are refused. With 4 in place of the 5
  // the sum is right.
  await tap('5', 'ok');
  expect(t.message()).toBe('SelectedQtyExceedRequired');
  await tap('ok', 'delete', '4', 'ok');
  expect(t.message()).toBe('ConfirmVoucher');
  await tap('yes');

  const batches = await t.rows('SELECT BatchID, InvoiceItemQty FROM bfruInvoiceBatchDetail ORDER BY Id');
  expect(batches.map(Object.values)).toEqual([
    [first!.BatchID, 6],
    [second!.BatchID, 4],
  ]);
  // The invoice keeps one line over all 10 pieces; how they are split stands only in the batch
  // table.
  expect(await t.rows('SELECT InvoiceItemQty, ItemBatch FROM bfruInvoiceDetail')).toEqual([
    { InvoiceItemQty: 10, ItemBatch: '0' },
  ]);
});

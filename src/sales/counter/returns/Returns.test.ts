/*
 * Plays whole visits at the counter through a test app: goods are sold, brought back and paid out,
 * and then the screens, the messages and the saved rows are looked at. Each test opens a counter
 * of its own. After F4 another counter takes the place of the first, so `counterOf(t)` is asked
 * anew at each step and its answer is not kept. Amounts follow from the water: a box of twelve is
 * worth 12.71, a single piece 1.06.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { eInvoicing } from '../../../../sandbox/eInvoicing.ts';
import type { TestApp } from '../../../../tests/app.ts';
import { codesOf, counterOf, openCounter } from '../testCounter.ts';

const F4 = 115;
/**
 * Goes in by the keyboard entry of the core instead of a label, because F4 has to work wherever
 * the cashier is.
 */
const press = (t: TestApp, keyCode: number) => t.run(() => t.app.core.accessNumpadByKeyboard(keyCode, ''));
/**
 * The order counts: home comes first, then the counter. Two entries, not three, show that a
 * counter was replaced and not stacked on the former one.
 */
const screens = ({ app }: TestApp) => app.core.panels.map(({ panelCode }) => panelCode);

/** The customer pays, or gets his money. */
async function settle(t: TestApp, ...answers: string[]): Promise<void> {
  // The extra answers go in after Confirm and before the last yes, for questions that come up in
  // between. A test whose keys run in another order has to tap them itself.
  for (const key of ['ConfirmPayment', 'Confirm', ...answers, 'yes']) await t.tap(key);
}

/** Two boxes of water, of twelve each. Answers the number of the invoice. */
async function sellWater(t: TestApp, ...answers: string[]): Promise<string> {
  // The codes begin with the smallest unit, so the second one is the box. Scanning it twice makes
  // 24 pieces on the invoice.
  const [, box] = await codesOf(t, 'Still water 600 ml');
  for (const code of [box!, box!]) await t.scan(code);
  await settle(t, ...answers);
  // Takes the first row without a filter, so it gives the right number only while this is the one
  // invoice in the table. Call it once, before anything else is sold.
  const [sold] = await t.rows<{ InvoiceNumber: string }>('SELECT InvoiceNumber FROM bfruInvoiceHeader');
  return sold!.InvoiceNumber;
}

/**
 * One row for each line that came back, the oldest first. The total is that of the whole return,
 * and is rounded here so that it can be compared with 12.71 exactly.
 */
const returned = (t: TestApp) =>
  t.rows(
    `SELECT d.ReturnItemQty, d.ItemStatusID, round(h.ReturnTotalVal, 2) AS total, h.ReturnInvoiceNumber AS number
     FROM bfruReturnHeader h JOIN bfruReturnDetail d ON d.ReturnNumber = h.ReturnNumber ORDER BY d.Id`,
  );

// Both runs do the same, but for a full sync between the two returns: what has come back already
// must count whether or not the data were fetched anew.
test.each(['before', 'after'])('goods come back with their receipt once, %s a download', async (when) => {
  const t = await openCounter();
  const number = await sellWater(t);
  const [piece, box] = await codesOf(t, 'Still water 600 ml');
  await press(t, F4);
  expect(screens(t)).toEqual(['tolka-home', 'sales-posinvoice.{featureCode:"F"}']);
  // On this page a scan is that of a receipt.
  await t.scan(number);
  await t.tap('invoice', number);
  await t.scan(box!);
  expect(t.shown()).toContain('12.71 SAR');
  await settle(t);
  const [till] = await t.rows('SELECT round(TotalCashValue, 2) AS cash FROM bfrdRemainingCashSettlement');
  // Two boxes were paid for and one was refunded, so the worth of one box is left in the till.
  expect(till).toEqual({ cash: 12.71 });
  const half = { ReturnItemQty: 12, ItemStatusID: 0, total: 12.71, number };
  expect(await returned(t)).toEqual([half]);
  // Once the refund is saved, the counter for sales is back in its place.
  expect(screens(t)).toEqual(['tolka-home', 'sales-posinvoice.{featureCode:"I"}']);

  if (when === 'after') await t.run(() => t.app.sync.fullSync());
  await press(t, F4);
  await t.tap('invoice', number);
  // Of 24 pieces 12 are back already. The box takes the other 12, so the single piece would be the
  // 25th.
  for (const code of [box!, piece!]) await t.scan(code);
  const [juice] = await codesOf(t, 'Orange juice 1 L');
  await t.scan(juice!);
  expect(t.shown()).toContain(`${juice} It was not sold with this invoice`);
  // The juice was scanned last but stands first: after this tap the one refusal left is that of
  // the surplus piece.
  await t.tap('refusal0');
  // What is too much stays in sight, and holds nobody up.
  expect(t.shown()).toMatch(/Still water 600 ml .* 12\.71 SAR/);
  expect(counterOf(t).refusals.all).toMatchObject([{ why: 'QtyOverInvoice' }]);
  await t.tap('refusal0');
  await settle(t);
  // The second return has 12 pieces and not 13, so the refused one was neither saved nor paid out.
  expect(await returned(t)).toEqual([half, half]);

  await press(t, F4);
  await t.tap('invoice', number);
  expect(t.message()).toBe('InvoiceIsTotalyReturned');
});

test('a return waits on hold like a sale, and no goods come back twice by that', async () => {
  const t = await openCounter();
  const number = await sellWater(t);
  await press(t, F4);
  await t.tap('invoice', number);
  await t.tap('FullReturn');
  await t.tap('ok');
  // FullReturn enters all that was sold, two boxes of twelve.
  expect(counterOf(t).voucher.filled).toMatchObject([{ ReturnItemQty: 24 }]);
  await t.tap('InProcessInvoiceAdd');
  // The next customer has another invoice, or the same one.
  await t.tap('invoice', number);
  const [, box] = await codesOf(t, 'Still water 600 ml');
  await t.scan(box!);
  // This return of 12 is saved while the one on hold still asks for all 24.
  await settle(t);

  await press(t, F4);
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water 600 ml');
  // The held return was right when it was entered, but only 12 pieces are left by now. The
  // quantities therefore have to be checked again at payment, or 36 of 24 would come back.
  await t.tap('ConfirmPayment');
  expect(t.message()).toBe('ReturnOverInvoices');
  await t.tap('ok');
  expect(await returned(t)).toHaveLength(1);
});

test('whoever looks for another invoice loses nothing, also where taking goods off needs a supervisor', async () => {
  // With 2, `mayVoid` asks a supervisor before goods are taken off. The loop below taps through
  // without any approval, so changing the invoice must not count as taking off.
  const t = await openCounter({ settings: { AllowVoidItemsInPOSScreens: 2 } });
  const number = await sellWater(t);
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await press(t, F4);
  await t.tap('invoice', number);
  await t.scan(piece!);
  // First the same invoice again, where the piece is still entered, then another one, which starts
  // empty.
  for (const other of [number, 'INV04118']) {
    await t.tap('backButton');
    await t.tap('invoice', other);
    expect(counterOf(t).voucher.filled).toHaveLength(other === number ? 1 : 0);
  }
  // What was entered for the first invoice has gone on hold by itself: one piece, a twelfth of
  // 12.71.
  expect(t.app.tolka.inProcessInvoices.Invoices).toMatchObject([{ InvoiceTotalVal: 1.06, featureCode: 'F' }]);
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water');
  await t.tap('DeleteAllItem');
  await t.tap('yes');
  expect(t.shown()).toContain('A supervisor has to allow that goods are taken off');
  // The operation is the one for returns, though the question is worded as for a sale.
  await t.approve('ALLWVOIDRTNITMS');
  await t.tap('backButton');
  expect(t.shown()).toContain(number);
});

test('without its invoice something comes back where a supervisor allows it, by a scan too', async () => {
  const t = await openCounter();
  await t.tap('ReturnFromInvoice');
  await t.tap('SalesReturn');
  // The dialog in front is the request for approval, and this field of it is JSON text.
  const { ACCustomField9 } = t.app.core.getActiveModal()!.config as { ACCustomField9: string };
  expect(JSON.parse(ACCustomField9)).toMatchObject({ HHUserID: 5, HHUserDescLan1: 'Carla Saad' });
  // Searches the raw text, so that a password would be found at whatever depth it stood.
  expect(ACCustomField9).not.toMatch(/password/i);
  await t.approve('ALLOWSALESRTN');
  // The spaces belong to this panel code, which has to match the one in `counters` to the letter.
  expect(screens(t)).toEqual(['tolka-home', 'sales-posinvoice.{ featureCode: "R" }']);
  const [piece] = await codesOf(t, 'Still water 600 ml');
  for (const code of [piece!, piece!]) await t.scan(code);
  // It can wait too: whoever takes it up again is at the right counter.
  await t.tap('InProcessInvoiceAdd');
  // What she has allowed lasts for the next one here.
  expect(counterOf(t).asker.approvals.get('ALLOWSALESRTN')).toBeDefined();
  // F4 leads from here to the counter for returns with an invoice. Taking up the held return has
  // to lead back again, as the two checks of `kind` show.
  await press(t, F4);
  expect(counterOf(t).kind.isReturnFromInvoice).toBe(true);
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water 600 ml');
  expect(counterOf(t).kind.isReturnFromInvoice).toBe(false);
  await settle(t);
  expect(await returned(t)).toMatchObject([{ ReturnItemQty: 2, ItemStatusID: 0 }]);
  // One row under the number of the return: the approval was given before any goods were entered,
  // and is saved with them.
  expect(await t.rows('SELECT ACReasonTransNumber FROM bfruACReason')).toEqual([
    { ACReasonTransNumber: 'RET00004' },
  ]);
});

test('a discount that ends with a return takes all goods along that it was given on', async () => {
  const t = await openCounter({ settings: { ValidateStockOnPOSOperations: 2 } });
  const [small, large] = [6011, 6012];
  // Enters quantities straight into the voucher, by item and without scans, for the sale as well
  // as for the return.
  const enter = (part: 'Invoice' | 'Return', ...quantities: [id: number, ItemQty: number][]) =>
    t.run(() => {
      const { voucher } = counterOf(t);
      for (const [id, ItemQty] of quantities) voucher.enter(voucher.line(id)!, part, { ItemQty });
    });
  // Teas: 5 % off from 100 on.
  await enter('Invoice', [small, 3], [large, 9]);
  for (const key of ['ConfirmPayment', 'Next', 'Confirm', 'yes']) await t.tap(key);
  await press(t, F4);
  await t.tap('invoice', 'INV00007');
  await enter('Return', [small, 3]);
  for (const key of ['ConfirmPayment', 'Next']) await t.tap(key);
  // The discount lost on everything sold is set against three small ones, which leaves less than
  // nothing to refund.
  expect(t.message()).toBe('TotalInvoiceLessThanZero');
  await t.tap('ok');
  // A scan leads back to the goods.
  const [code] = await codesOf(t, 'Black tea bags 50 pcs');
  await t.scan(code!);
  expect(counterOf(t).page?.name).toBe('items');
  // With the scanned tea added, the same keys get through to the last question.
  for (const key of ['ConfirmPayment', 'Next', 'Confirm']) await t.tap(key);
  expect(t.message()).toBe('ConfirmVoucher');
});

test('where the tax authority wants to know the invoice, its number has to be one', async () => {
  const company = createCompany();
  company.change(eInvoicing(1));
  const t = await openCounter({ company });
  await t.tap('ReturnFromInvoice');
  await t.tap('SalesReturn');
  await t.approve('ALLOWSALESRTN');
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.scan(piece!);
  // A number with a space in it brings the question back, and `no` leaves it. The second one is
  // accepted, and the payment page opens.
  for (const [number, then] of [
    ['INV 7', 'FillReferenceInvoice'],
    ['INV00007', undefined],
  ] as const) {
    await t.wait(3_000);
    await t.tap('ConfirmPayment');
    expect(t.message()).toBe('FillReferenceInvoice');
    await t.tap('yes');
    await t.type('ReferenceInvoice', number);
    await t.tap('ok');
    expect(t.message()).toBe(then);
    if (then) await t.tap('no');
  }
  expect(counterOf(t).page?.name).toBe('payment');
});

test('after two weeks a supervisor has to allow it, once for each invoice', async () => {
  const t = await openCounter();
  const number = await sellWater(t);
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfruInvoiceHeader SET InvoiceDate = '20260210100000000'", []),
  );
  await press(t, F4);
  expect(t.shown()).not.toContain(number);
  // The receipt is found whatever days are shown.
  await t.scan(number);
  await t.tap('invoice', number);
  await t.approve('EXDRETVADTIM');
  // Leaving and choosing the invoice again leads straight to the goods: the approval given for it
  // still holds.
  await t.tap('backButton');
  await t.tap('invoice', number);
  expect(counterOf(t).page?.name).toBe('items');
});

test('a supervisor allows goods in a bad state to come back before the refund is counted', async () => {
  const t = await openCounter();
  const number = await sellWater(t);
  // Every state now needs a supervisor, so the box does too without being given another one.
  await t.rows('UPDATE bfrdItemStatus SET ItemStatusMustUseAC = 1');
  await press(t, F4);
  await t.tap('invoice', number);
  await t.scan((await codesOf(t, 'Still water 600 ml'))[1]!);
  await t.tap('ConfirmPayment');
  expect(counterOf(t).page?.name).toBe('items');
  await t.approve('EditItemStatus');
  // The approval itself leads on to payment. ConfirmPayment must not be tapped a second time,
  // which is why `settle` is not used here.
  expect(counterOf(t).page?.name).toBe('payment');
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  expect(await returned(t)).toMatchObject([{ ReturnItemQty: 12, number }]);
});

test('whether goods come back although their money was requested is asked once, before the refund is counted', async () => {
  const t = await openCounter();
  const number = await sellWater(t);
  // The sync has to come first: the insert below copies from the history tables, and would find no
  // row of this sale there.
  await t.run(() => t.app.sync.fullSync());
  await t.rows(
    `INSERT INTO bfrdInvoiceCreditNoteRequestHistory (InvoiceID, ItemID, ItemCreditNoteRequestVal, ItemCreditNoteRequestRemainVal)
     SELECT d.InvoiceID, d.ItemID, d.InvoiceItemTotalVal, 0 FROM bfrdInvoiceDetailHistory d
     JOIN bfrdInvoiceHistory h ON h.InvoiceID = d.InvoiceID WHERE h.InvoiceNumber = ?`,
    number,
  );
  await press(t, F4);
  await t.tap('invoice', number);
  await t.scan((await codesOf(t, 'Still water 600 ml'))[1]!);
  await t.tap('ConfirmPayment');
  expect([t.message(), counterOf(t).page?.name]).toEqual(['RequestedBefore', 'items']);
  // The first yes answers the question about the request. If it were asked again later, these keys
  // would no longer be enough.
  for (const key of ['yes', 'Confirm', 'yes']) await t.tap(key);
  expect(await returned(t)).toMatchObject([{ ReturnItemQty: 12, number }]);
});

test('an approval counts for the return of its own invoice alone', async () => {
  const t = await openCounter();
  const number = await sellWater(t);
  await t.app.data.transaction(async (tx) => {
    // Both tables are dated back, so that INV04118 needs an approval as much as the invoice just
    // sold.
    for (const table of ['bfruInvoiceHeader', 'bfrdInvoiceHistory'])
      await tx.executeSql(`UPDATE ${table} SET InvoiceDate = '20260210100000000'`, []);
  });
  await press(t, F4);
  for (const one of ['INV04118', number]) {
    await t.scan(one);
    await t.tap('invoice', one);
    await t.approve('EXDRETVADTIM');
    if (one !== number) await t.tap('backButton');
  }
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.scan(piece!);
  await settle(t);
  // Two approvals were given but one return was saved, so the one for INV04118 must not be among
  // the reasons.
  expect(await t.rows('SELECT ACReasonTransNumber FROM bfruACReason')).toHaveLength(1);
});

// The columns are the title, the customer's VAT number and how many receipts are printed. The last
// also tells whether a return is possible.
test.each([
  ['whoever comes in gets his receipt at once, and can give goods back', null, 1],
  ['a business gets no invoice that is not cleared, and nothing comes back from it', '310000000000003', 0],
])('e-invoices: %s', async (_, CustomerVatNumber, papers) => {
  const company = createCompany();
  company.change(eInvoicing(1, { ApplyZatcaValidation: 1 }));
  const t = await openCounter({ company, settings: { PaymentInPOSMode: 1 } });
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerVatNumber = ? WHERE CustomerID = 160', [
      CustomerVatNumber,
    ]),
  );
  // The counter was opened before the customer's number changed, so it begins anew with him.
  await t.run(() => counterOf(t).renew());
  const print = vi.spyOn(t.app.printing, 'print').mockResolvedValue(undefined as never);
  t.isOnline = false;
  // Nobody can check it before it is saved.
  const number = await sellWater(t, 'yes');
  expect(print).toHaveBeenCalledTimes(papers);
  if (t.message()) await t.tap('no');
  await press(t, F4);
  await t.tap('invoice', number);
  expect(t.message()).toBe(papers ? undefined : 'cannotReturnInvoice');
});

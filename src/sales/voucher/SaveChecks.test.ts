/*
 * Takes vouchers through the checks between the last entry and the saved rows: approvals, reasons,
 * restrictions from notes, production dates, warehouse stock, totals and signatures. Most tests
 * open a screen with `open` and enter water with `fill`, which stops at whatever the second Next
 * brings up; they then answer it, change a line and tap Next again to see which questions return.
 * Replies of the warehouse and faults of the data check are queued on spies for single calls, so
 * they must be in place before the tap that uses them. The tests on points call their function
 * directly with a small draft.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Draft } from '../model/save/draft.ts';
import { voucherPointsTold } from '../model/save/voucherPoints.ts';
import { changeSaleType } from './changeSaleType.ts';
import { openVoucherScreen, screenOf } from './testScreen.ts';
import type { InvoiceConfig } from './VoucherScreen.ts';

async function open(config: InvoiceConfig, settings: Record<string, string | number> = {}) {
  const { t, screen } = await openVoucherScreen(config, settings);
  return { t, screen };
}

/**
 * Taps the water, the given keys and 'ok', then Next twice. It does not answer what the last Next
 * asks, so the caller goes on from there: with the state of returned goods, for example, or the
 * confirmation.
 */
async function fill(t: TestApp, ...taps: string[]): Promise<void> {
  await t.tap('item', 'Still water 600 ml');
  for (const key of [...taps, 'ok', 'Next', 'Next']) await t.tap(key);
}

test('what a customer asks to give back stays with him, has its reason, and is no return yet', async () => {
  const { t } = await open({ featureCode: 'R', isReturnRequest: 1 });
  // The stock of the van is read before and after. A request must leave it as it was, and the
  // fixed order of the rows lets the two readings be compared as a whole.
  const van = () => t.rows('SELECT * FROM bfrdOwnerItemQty ORDER BY Id');
  const before = await van();
  await fill(t, '5');
  await t.pick('Good');
  expect(t.shown()).toContain('The customer wants to give goods back');
  // Leaving the question for the reason must save nothing. The next try starts again with Next and
  // has to be the only one that is logged.
  await t.tap('cancel');
  expect(await t.rows('SELECT 1 FROM bfruReturnRequestHeaderV2')).toEqual([]);

  await t.tap('Next');
  // The keys of the reasons come from the data, so the first one on the page is taken instead of a
  // fixed key.
  await t.tap(document.querySelector('[key^=reason_]')!.getAttribute('key')!);
  await t.tap('ok');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  const number = { ReturnRequestType: 62, ReturnRequestNumber: 'RRQ00002' };
  expect(await t.rows('SELECT * FROM bfruReturnRequestHeaderV2')).toMatchObject([number]);
  expect(await t.rows('SELECT * FROM bfruReturnRequestDetailV2')).toMatchObject([
    { ...number, ReturnRequestItemQty: 5 },
  ]);
  expect(await van()).toEqual(before);
  expect(await t.rows('SELECT 1 FROM bfruReturnHeader')).toEqual([]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 340')).toHaveLength(1);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruReturnRequestHeaderV2')).toMatchObject([number]);
});

test('discounts that the salesman has given as he liked are allowed once, together', async () => {
  const { t, screen } = await open({}, { EnableUserDefineClassDiscount: 7 });
  // Without a discount typed by hand the voucher goes straight to its confirmation. This is the
  // measure for the steps that follow.
  await fill(t, '2');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('no');

  const [line] = screen.voucher.filled;
  screen.voucher.enter(line!, 'Invoice', { ItemDiscountPer: 0.1 });
  await t.tap('Next');
  expect(t.shown()).toContain('discount');
  await t.approve('CHNGITMDISCOUNT');
  expect(t.message()).toBe('ConfirmVoucher');
  // Declining the confirmation does not use up the approval: with the discount still at 0.1, Next
  // leads to the confirmation at once. Only the change to 0.2 calls for a new one.
  await t.tap('no');
  await t.tap('Next');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('no');
  screen.voucher.enter(line!, 'Invoice', { ItemDiscountPer: 0.2 });
  await t.tap('Next');
  await t.approve('CHNGITMDISCOUNT');
  await t.tap('yes');
  expect(await t.rows('SELECT InvoiceItemDiscountPer FROM bfruInvoiceDetail')).toEqual([
    { InvoiceItemDiscountPer: 0.2 },
  ]);
});

test('a note about the customer holds back one way to sell, or all of them', async () => {
  const { t, screen } = await open({});
  // The statement has no WHERE, so every note now belongs to this customer. A `RestrictionSales`
  // of 5 lets the sale through with an approval, whereas the 1 set further down blocks the screen
  // when it is opened.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      `UPDATE bfrdNote SET CustomerID = ${screen.voucher.terms.CustomerID}, RestrictionReturns = 0,
        RestrictionSales = 5`,
    ),
  );
  // The screen was opened before the notes were changed, so it has to load anew to know of them.
  await t.run(() => screen.load());
  const water = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  // The quantity is built from the pack size, so the test holds for any pack larger than 5. With a
  // pack of 12 it would be 29 pieces, told as '2/5': two packs and five pieces.
  await t.run(() => screen.voucher.enter(water, 'Invoice', { ItemQty: 2 * water.ItemPackSize12! + 5 }));
  for (const key of ['Next', 'Next']) await t.tap(key);
  // Whoever approves gets the figures of the voucher as a JSON string inside the configuration of
  // the open window, so it is parsed before the total is compared.
  const { ACCustomField9 } = t.app.core.getActiveModal()!.config as { ACCustomField9: string };
  expect(JSON.parse(ACCustomField9).HeaderInfo.HeaderTotalQty).toBe('2/5');
  await t.approve('ALLOWSALES');
  await t.tap('yes');
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toHaveLength(1);

  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdNote SET RestrictionSales = 1'));
  await t.open('sales-invoice');
  expect(t.shown()).toContain('Sales to this customer are blocked');
});

test('goods that come back in some states tell when they were made, and a return is worth something', async () => {
  const { t, screen } = await open({ featureCode: 'R' }, { ValidateNetReturnValue: 2 });
  // Makes state 1 ask for a production date. 'Short-dated' is that state, as the saved row shows,
  // and the following load brings the change to the screen.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdItemStatus SET ReturnDateEntryModeID = 3 WHERE ItemStatusID = 1'),
  );
  await t.run(() => screen.load());
  await fill(t, '5');
  await t.pick('Short-dated');
  expect(t.shown()).toContain('Still water 600 ml (Short-dated): produced on');
  // The date is accepted as offered, and the saved row must begin with that day.
  await t.tap('Ok');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('no');
  const [line] = screen.voucher.filled;
  // A price of 0 makes the return worth nothing, which is refused even though its date has been
  // given. With a price of 1 the same Next leads to the confirmation.
  screen.voucher.enter(line!, 'Return', { ItemPriceUnit1: 0 });
  await t.tap('Next');
  expect(t.message()).toBe('InvalidReturnValue');
  await t.tap('ok');
  screen.voucher.enter(line!, 'Return', { ItemPriceUnit1: 1 });
  for (const key of ['Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT ItemStatusID, ReturnProductionDate FROM bfruReturnDetail')).toEqual([
    { ItemStatusID: 1, ReturnProductionDate: expect.stringMatching(/^20260302/) },
  ]);
});

test('who sells from the warehouse offers what it holds, and nothing that has gone there meanwhile', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET AllowOnlineInvoice = 1'));
  await t.open('sales-invoice');
  const screen = screenOf(t);
  const water = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  const held = water.VanQty;
  // The 96 pieces entered below are well within what the van data shows, so only the warehouse's
  // answer of 20 can hold the voucher back.
  expect(held).toBeGreaterThanOrEqual(200);

  const oil = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Olive oil 250 ml')!;
  await t.run(() => screen.voucher.enter(oil, 'Invoice', { ItemOrderedQty: 1, ItemQty: 1 }));
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['9', '6', 'ok', 'Next']) await t.tap(key);
  // The reply names the water alone. The oil is missing from it and counts as not held: both are
  // listed in the message, but only the oil leaves the voucher, while the water gets 20 as its new
  // stock.
  const asked = vi.spyOn(t.app.sales, 'getOnlineInvoiceStockQty').mockResolvedValueOnce({
    ok: true,
    reply: { data: [{ ItemID: water.ItemID, ItemStatusID: 0, StockQty: 20 }], data1: [] },
  } as never);
  await t.tap('Next');
  expect(t.message()).toBe('overOnlineStock');
  expect(t.shown()).toMatch(/Olive oil 250 ml\s+Still water 600 ml/);
  await t.tap('yes');
  expect(screen.voucher.filled).toEqual([water]);
  expect([screen.page?.name, water.VanQty, asked.mock.calls.length]).toEqual(['items', 20, 1]);
});

test('free goods from the warehouse are looked for there before their page is left', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET AllowOnlineInvoice = 1'));
  await t.open('sales-invoice');
  const screen = screenOf(t);
  const juice = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Orange juice 330 ml')!;
  await t.run(() => screen.voucher.enter(juice, 'Invoice', { ItemOrderedQty: 12, ItemQty: 12 }));
  await t.tap('Next');
  expect(screen.page?.name).toBe('invoicePromotion');
  // The 12 that are sold would fit into 13. It is the free goods on top that go beyond it, so they
  // must be counted before the promotion page is left.
  vi.spyOn(t.app.sales, 'getOnlineInvoiceStockQty').mockResolvedValueOnce({
    ok: true,
    reply: { data: [{ ItemID: juice.ItemID, ItemStatusID: 0, StockQty: 13 }], data1: [] },
  } as never);
  await t.tap('Next');
  expect(t.message()).toBe('overOnlineStock');
  await t.tap('no');
  await t.tap('Next');
  expect(screen.page?.name).toBe('summary');
});

test.each([
  [0, 'Points taken back: 3<br>Points earned: 12<br>'],
  [6, 'Points earned: 12<br>'],
])('points that come and go with a voucher are told before it is saved (%i)', async (mode, told) => {
  const t = await startTestApp({ user: 'sami', settings: { InvoiceClassDiscountMode: mode } });
  // Holds just the document types and the point rows, hence the cast. Rows are added up by type: 5
  // + 7 = 12 earned on the invoice and 3 taken back on the return. In mode 6 the points taken back
  // are not told.
  const draft = {
    stamp: { numbers: { invoice: { VouTypeID: 4 }, return: { VouTypeID: 10 } } },
    rows: {
      bfruPromotionLoyaltyProgramPointOutput: [
        { DocumentTypeID: 4, PointQty: 5 },
        { DocumentTypeID: 10, PointQty: 3 },
        { DocumentTypeID: 4, PointQty: 7 },
      ],
    },
  };
  expect(voucherPointsTold(t.app, draft as unknown as Draft)).toBe(told);
});

test.each([
  ['nobody pays for what he gives back', 'R', 'Return'],
  ['nobody is paid for what he buys', 'I', 'Invoice'],
] as const)('%s', async (_, featureCode, part) => {
  const { t, screen } = await open({ featureCode });
  await fill(t, '2');
  const [line] = screen.voucher.filled;
  // A negative tax larger than the price pushes the total of the line below zero, which neither an
  // invoice nor a return may have.
  screen.voucher.enter(line!, part, { ItemTaxPer: -1.5 });
  // The two kinds stand at different questions after `fill`: the return still asks for the state
  // of the goods, while the invoice already asks to be confirmed and is sent back.
  if (part === 'Return') await t.pick('Good');
  else await t.tap('no');
  // Answering the state may carry the return on to the refusal by itself. Next is tapped only
  // where no message is open yet, since it would otherwise be tapped behind the message.
  if (!t.message()) await t.tap('Next');
  expect(t.message()).toBe('InvalidItemTotalVal');
});

test('the customer signs for free goods, and anew when they have changed', async () => {
  const { t, screen } = await open({ featureCode: 'O' });
  await t.run(() => changeSaleType(screen, 'freeOrder'));
  await fill(t, '5');
  expect(t.shown()).toContain('Free order FOR00001');
  await t.tap('cancel');
  expect(await t.rows('SELECT 1 FROM bfruOrderHeader')).toEqual([]);

  // It could not be saved after he had signed, and was changed.
  const refused = vi.spyOn(t.app.data, 'checkData').mockReturnValueOnce(undefined);
  // The queued answers are used in order: the first call finds nothing and the second names
  // `OrderNote`. The refusal thus arrives when the first signature has already been given.
  refused.mockReturnValueOnce({ columnName: 'OrderNote' } as never);
  await t.tap('Next');
  await t.sign('first');
  expect(t.message()).toBe('CheckData');
  await t.tap('ok');
  // Going from 5 to 1 makes the first signature worthless, so the customer is asked again, and
  // only 'second' may be saved.
  await t.run(() => screen.voucher.enter(screen.voucher.filled[0]!, 'Order', { ItemQty: 1 }));
  await t.tap('Next');
  await t.sign('second');
  const signed = 'SELECT DigitalSignature, DigitalSignatureCode FROM bfruOrderHeader';
  expect(await t.rows(signed)).toEqual([{ DigitalSignature: 'second', DigitalSignatureCode: '' }]);
});

/*
 * Plays whole sales on a test app, from the quantities on a voucher over its promotions to the
 * summary, and in some tests on to the saved rows. Most tests put quantities straight into the
 * voucher, tap Next and then work the promotion page by its keys. What they expect is read from
 * the message on screen, the page that is open, the voucher itself or the database. Each test
 * starts an app of its own, so changed master data and settings stay within it. The steps inside a
 * test build on each other and cannot be reordered.
 */
import { describe, expect, test } from 'vitest';
import { tableOf } from '../../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { openVoucherScreen } from '../testScreen.ts';

/**
 * These ids must exist as lines of the opened voucher, since the tests take the result of
 * voucher.line() without looking whether there is one.
 */
const item = {
  sweetCorn: 4042,
  greenPeas: 4082,
  tomatoPaste: 4061,
  orangeJuice: 1031,
  tuna: 4011,
  teaOf25: 6011,
  teaOf50: 6012,
  sunflowerOil: 5011,
  peanuts: 7062,
};

/** The salesman at a customer's, with these quantities on an invoice, on his way to the summary. */
async function sell(
  quantities: [ItemID: number, quantity: number][],
  featureCode = 'I',
  settings: Record<string, number> = {},
) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode });
  const { voucher } = invoice(t);
  // The first part of the voucher's kind takes the quantities, so the same helper serves invoices,
  // orders and returns, depending on the feature code.
  const part = voucher.kind.parts[0] as PricedPart;
  await t.run(() => {
    for (const [ItemID, ItemQty] of quantities) voucher.enter(voucher.line(ItemID)!, part, { ItemQty });
  });
  // The caller gets the app after this step, so its first check already sees what the promotions
  // have led to: a page with something to choose, or a message.
  await t.tap('Next');
  return t;
}

/**
 * Looks the controller up on each call. After a restart a voucher or controller that was kept from
 * before is out of date, so tests ask here again.
 */
const invoice = ({ app }: TestApp) => app.core.getViewController('sales-invoice') as InvoiceController;

/**
 * A key stands alone or with a text beside it that tells which of several equal keys is meant.
 * flat() makes an argument list of both: 'ok' becomes ['ok'], and a pair stays as it is. Each tap
 * is awaited before the next, because it may open what the next one needs.
 */
async function taps(t: TestApp, ...keys: (string | [key: string, beside: string])[]): Promise<void> {
  for (const key of keys) await t.tap(...([key].flat() as [string, string?]));
}

/** What is given on the invoice, by item. */
const free = (t: TestApp) =>
  invoice(t)
    .voucher.filled.filter(({ InvoiceProQty }) => InvoiceProQty > 0)
    .map(({ ItemID, InvoiceProQty }) => [ItemID, InvoiceProQty]);

test('who begins to enter something while promotions are calculated is not led away from it', async () => {
  const { t } = await openVoucherScreen();
  const { keypad, pages, voucher } = invoice(t);
  const water = voucher.line(1013)!;
  await t.run(async () => {
    voucher.enter(voucher.line(item.tomatoPaste)!, 'Invoice', { ItemQty: 24 });
    // Not awaited yet on purpose: the keypad has to open while the step to the promotions is still
    // under way. Awaiting it here would leave nothing to test.
    const next = pages.items.next();
    await keypad.show(water);
    await next;
  });
  // The step has finished, but the page is still the items and the keypad still holds the water.
  // The later Next then goes on as usual.
  expect([keypad.itemRecord, invoice(t).page?.name]).toEqual([water, 'items']);
  await t.tap('2');
  await t.tap('ok');
  await t.tap('Next');
  expect(water.InvoiceItemQty).toBeGreaterThan(0);
  expect(invoice(t).page?.name).toBe('invoicePromotion');
});

test('10 free among two items: the rest is asked for, the van is looked at, and less may be given', async () => {
  const t = await sell([[item.tomatoPaste, 24]]);
  const choose = (name: string, quantity: string) => taps(t, ['EditItemQty', name], quantity, 'ok');
  await t.tap('choose');
  await choose('Sweet corn', '4');
  // Only 4 of the 10 are chosen, so the output is not filled and Next is refused.
  await taps(t, 'confirm', 'Next');
  expect(t.message()).toBe('PromotionMustFilled');

  await t.tap('ok');
  // No tap on 'choose' is needed: once the reminder is closed, the page itself opens the editor of
  // the first output that is not filled.
  await choose('Green peas', '6');
  expect(t.message()).toBe('QtyOverVan');
  await taps(t, 'ok', 'delete', '5', 'ok', 'confirm');
  // 4 and 5 make 9 of 10. Of a choice, asking for less changes only the required quantity and
  // leaves the items alone, so with 9 required the output is filled. What remains is a question,
  // which 'yes' answers, and no longer a refusal.
  await taps(t, 'less', '9', 'ok', 'Next');
  expect(t.message()).toBe('PromotionNotCompleted');
  await t.tap('yes');
  expect(invoice(t).page!.name).toBe('summary');
  expect(free(t)).toEqual([
    [item.sweetCorn, 4],
    [item.greenPeas, 5],
  ]);

  await taps(t, 'Next', 'yes');
  const given = await t.rows('SELECT ProID, ItemID, TotalBonusQty FROM bfruProOutput ORDER BY ItemID');
  expect(given.map(Object.values)).toEqual([
    [2, item.sweetCorn, 4],
    [2, item.greenPeas, 5],
  ]);
});

test('what was chosen is not asked again after the app was killed, until something else is sold', async () => {
  const t = await sell([[item.tomatoPaste, 24]]);
  await taps(t, 'choose', ['EditItemQty', 'Sweet corn'], '1', '0', 'ok', 'confirm');
  await t.restart();
  await t.signIn('sami');
  // No check stops the way to the summary, so the 10 chosen before the restart still fill the
  // output.
  await taps(t, 'Next', 'Next');
  expect(invoice(t).page!.name).toBe('summary');
  expect(free(t)).toEqual([[item.sweetCorn, 10]]);

  const { voucher } = invoice(t);
  // With 36 instead of 24 the promotions are calculated anew and the old choice is dropped, so
  // nothing is given until the user chooses again.
  await t.run(() => voucher.enter(voucher.line(item.tomatoPaste)!, 'Invoice', { ItemQty: 36 }));
  expect(free(t)).toEqual([]);
});

test('what may be refused is switched off and on again, and what was chosen outlives a look at the items', async () => {
  const t = await sell([
    [item.tomatoPaste, 24],
    [item.orangeJuice, 12],
  ]);
  // 'rest' enters what is still open, here all 10.
  await taps(t, 'choose', ['EditItemQty', 'Sweet corn'], 'rest', 'ok', 'confirm');
  await t.tap('switch');
  // The free juice is switched off and gone from the voucher, while the sweet corn of the other
  // promotion stays.
  expect(free(t)).toEqual([[item.sweetCorn, 10]]);
  await taps(t, 'backButton', 'Next', 'switch');
  expect(free(t)).toHaveLength(2);

  // Another quantity earns something else.
  await taps(t, 'Next', ['line', 'Tomato'], 'unit1', '1', 'ok', 'Next');
  expect(invoice(t).page!.name).toBe('invoicePromotion');
  expect(invoice(t).containerList).toHaveLength(1);
});

test('a promotion that gives goods and a discount says which is which', async () => {
  const t = await sell([[item.peanuts, 24]]);
  expect(t.shown()).toMatch(
    /6 sweets for 24 Cream wafers 18 g · Date biscuits 16 g .* Discount: Roasted peanuts 150 g -/,
  );
  // This promotion has two outputs, each with a tick of its own under the head row. The text picks
  // the one of the discount, and a tick on an output leaves its neighbour as it was.
  await t.tap('switch', 'Discount:');
  expect(
    invoice(t).voucher.promotions!.Invoice![0]!.ProOutputList.map(({ ProChecked }) => ProChecked),
  ).toEqual([true, false]);
});

test('an editor that is left without a confirmation has changed nothing', async () => {
  const t = await sell([[item.tomatoPaste, 24]]);
  await taps(t, 'choose', ['Plus', 'Sweet corn'], 'backButton');
  // The editor hands its items over only when confirmed. Left by the back button it returns none,
  // so the voucher is not touched, and opened again it starts from 0.
  expect(free(t)).toEqual([]);
  await t.tap('choose');
  expect(t.shown()).toMatch(/Sweet corn 340 g 0 /);
});

test('what is given by weight with an order is counted too', async () => {
  const [chicken, cheese] = [11011, 11021];
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const parameters = {
    BuyItems: [chicken],
    BuyQuantity: 11_000,
    FreeItems: [chicken, cheese],
    FreeQuantity: 2_000,
  };
  // The rule of promotion 2 is replaced before the voucher is opened: 11,000 of chicken earn 2,000
  // of chicken or cheese. The order below meets the threshold exactly.
  const list = Object.entries(parameters).map(([Name, ValueJsonData]) => ({ Name, ValueJsonData }));
  const ProJsonData = JSON.stringify({ ParametersList: list });
  await t.app.data.transaction((tx) =>
    tx.updateData({ bfrdPromotion: [{ pk: { ProID: 2 }, dt: { ProJsonData } }] }),
  );
  await t.open('sales-invoice', { featureCode: 'O' });
  const { voucher } = invoice(t);
  await t.run(() => voucher.enter(voucher.line(chicken)!, 'Order', { ItemQty: 11_000 }));
  await taps(t, 'Next', 'choose', ['EditItemQty', 'Akkawi'], 'rest', 'ok');
  // Beside the weight stands a number of pieces, here 2 at first. It can be changed on its own,
  // but 0 is refused while there is a weight.
  expect(t.shown()).toContain('2 pc');
  await taps(t, ['ProItemCWQty', 'Akkawi'], '0', 'ok');
  expect(t.message()).toBe('CWQuantityCantBeZero');
  await taps(t, 'ok', '3', 'ok', 'confirm');
  const given = () => {
    const { OrderItemProCWQty, OrderProQty } = invoice(t).voucher.line(cheese)!;
    return [OrderProQty, OrderItemProCWQty];
  };
  expect(given()).toEqual([2_000, 3]);
  await t.restart();
  await t.signIn('sami');
  await t.tap('Next');
  expect(given()).toEqual([2_000, 3]);

  // Entering 1 stores a weight of 1,000. The number of pieces follows the new weight, and the 3
  // entered by hand before is not kept.
  await taps(t, 'choose', ['EditItemQty', 'Akkawi'], '1', 'ok', 'confirm');
  expect(given()).toEqual([1_000, 1]);
});

test('free goods that the van does not hold beside the sold ones lead back to the items', async () => {
  const t = await sell([[item.orangeJuice, 12]]);
  // The juice earns 2 of item 1032. With only 1 in the van the invoice cannot go on, and 'yes'
  // leads to the items with the keypad already open on that item.
  Object.assign(invoice(t).voucher.line(1032)!, { VanQty: 1 });
  await t.tap('Next');
  expect(t.message()).toBe('exceedAvailableQtyStockTplMessage');
  await t.tap('yes');
  expect(invoice(t).page!.name).toBe('items');
  expect(invoice(t).keypad.itemRecord!.ItemID).toBe(1032);
});

test('a discount that comes back by a credit note is confirmed first', async () => {
  const t = await sell([[item.tuna, 12]]);
  const { totals } = invoice(t).voucher;
  // The discount is kept apart from the invoice's own, which stays 0, and is written below as a
  // separate return.
  expect([totals.InvoiceTotalDiscountVal, totals.InvoiceCNDiscount > 0]).toEqual([0, true]);
  await taps(t, 'Next', 'cancel');
  expect(invoice(t).page!.name).toBe('invoicePromotion');
  await taps(t, 'Next', 'confirm');
  expect(invoice(t).page!.name).toBe('summary');
  await taps(t, 'Next', 'yes');
  const note = { ReturnType: 80, ReturnNumber: 'DCN00001' };
  const { InvoiceCNDiscount: ReturnQtyPriceVal, InvoiceCNDiscountTax: ReturnTaxVal } = totals;
  expect(await t.rows('SELECT * FROM bfruReturnHeader')).toMatchObject([
    { ...note, ReturnQtyPriceVal, ReturnTaxVal, ReturnInvoiceNumber: 'INV00007' },
  ]);
  // The note carries money alone: its single detail row has a quantity of 0.
  expect(await t.rows('SELECT * FROM bfruReturnDetail')).toMatchObject([{ ...note, ReturnItemQty: 0 }]);
});

test('a download on the way brings its own promotions', async () => {
  const t = await sell([[item.orangeJuice, 12]]);
  await t.run(() => invoice(t).onPanelChange());
  expect(free(t)).toEqual([[1032, 2]]);
  await t.tap('Next');
  expect(invoice(t).page!.name).toBe('summary');
});

test('with returned goods comes back what they had earned', async () => {
  const t = await sell([[item.orangeJuice, 12]], 'R');
  expect(t.shown()).toMatch(/Promotions to take back .* Orange juice: 12 \+ 2 2 pc/);
  await taps(t, 'Next', 'Next');
  await t.pick('Good');
  await t.pick('Good');
  await t.tap('yes');
  const back = await t.rows(
    'SELECT ItemID, ReturnItemQty, ReturnItemBonusProQty FROM bfruReturnDetail ORDER BY ItemID',
  );
  // Sold and free goods come back as separate rows, the quantity of each in its own column.
  expect(back.map(Object.values)).toEqual([
    [item.orangeJuice, 12, 0],
    [1032, 0, 2],
  ]);
});

test('less of a discount is shared out over its items at once, and can be shared out otherwise', async () => {
  const t = await sell([
    [item.teaOf25, 12],
    [item.teaOf50, 6],
  ]);
  const off = () => invoice(t).voucher.filled.map(({ InvoiceProDiscount }) => InvoiceProDiscount);
  // Together 6.83, which is why 7 is refused below.
  expect(off()).toEqual([3.53, 3.3]);
  await taps(t, 'less', '7', 'ok');
  expect(t.message()).toBe('InvalidRequiredValue');
  await taps(t, 'ok', 'delete', '5', 'ok');
  // The 5 is divided by the earned shares: 5 × 3.53 / 6.83 gives 2.58 and 5 × 3.30 / 6.83 gives
  // 2.42, together 5 again.
  expect(off()).toEqual([2.58, 2.42]);

  // The key to share out otherwise is there because less is now asked of more than one item. After
  // these two taps the shares no longer add up to 5, so Next is refused.
  await taps(t, 'choose', ['Minus', '25 pcs'], ['Plus', '50 pcs'], 'confirm', 'Next');
  expect(t.message()).toBe('PromotionMustFilled');
  await taps(t, 'ok', ['EditItemQty', '25 pcs'], 'rest', 'ok', 'confirm');
  // The second item is back at its full 3.30, which leaves 1.70 of the 5 for the first.
  expect(off()).toEqual([1.7, 3.3]);
});

test('a discount on one of several items goes to those that are bought, and takes off no more than they cost', async () => {
  // Stands in for a promotion program and answers the same for any basket: one piece and a
  // discount of 50 on three items, of which tuna is never bought here.
  const program = `(class {
    setParameter() {}
    calculate(basket, answer) { answer({ proOutput: [{ Items: [4011, 4042, 4061], Quantity: 1, Discount: 50 }] }); }
    getItems() { return [4061]; }
  })`;
  const t = await startTestApp({ user: 'sami' });
  const change = (table: string, pk: object, dt: object) =>
    t.app.data.transaction((tx) => tx.updateData({ [table]: [{ pk, dt }] } as never));
  await change('bfrdProTemplate', { ProTemplateID: 3 }, { ProJSTemplate: program });
  // Must come before the next change. Promotion 2 is moved to template 3 there, and would
  // otherwise be switched off together with the others of that template.
  await change('bfrdPromotion', { ProTemplateID: 3 }, { ProIsActive: 0 });
  await change('bfrdPromotion', { ProID: 2 }, { ProTemplateID: 3 });
  await t.visitCustomer();
  await t.open('sales-invoice');
  const { voucher } = invoice(t);
  const enter = (id: number, ItemQty: number) => voucher.enter(voucher.line(id)!, 'Invoice', { ItemQty });
  await t.run(() => [enter(item.tomatoPaste, 12), enter(item.sweetCorn, 1)]);
  await taps(t, 'Next', ['choose', 'Tuna'], ['Plus', 'Sweet corn'], 'confirm', ['choose', '19.80']);
  // Tuna could be chosen as free goods a moment ago, but a discount is offered only on items that
  // are on the invoice.
  expect(t.shown()).not.toContain('Tuna');
  await taps(t, ['EditItemQty', 'Sweet corn'], '9', 'ok');
  expect(t.message()).toBe('InvalidItemDiscount');
});

test('of a group the salesman picks one, and is asked once', async () => {
  const t = await sell([[item.sunflowerOil, 12]]);
  expect(t.shown()).toMatch(/Sunflower oil Sunflower oil: 6 \+ a bottle of corn oil Corn oil .* 2 pc/);
  const earned = () => invoice(t).voucher.promotions?.Invoice?.map(({ proData }) => proData.ProID);
  await t.tap('Next');
  expect(t.message()).toBe('SelectOnePromotion');
  await taps(t, 'ok', 'promotionDetails_13');
  expect(t.shown()).toMatch(/4 % from 60 on .* 2 \/ 2/);
  await taps(t, 'backButton', 'Radio_13', 'Next');
  expect(earned()).toEqual([13]);
  await taps(t, 'backButton', 'Radio_12', 'Next');
  expect(earned()).toEqual([12]);

  await t.restart();
  await t.signIn('sami');
  const { voucher } = invoice(t);
  // Unlike the items chosen within an output, the promotion picked from a group is kept over both
  // a restart and another quantity.
  await t.run(() => voucher.enter(voucher.line(item.sunflowerOil)!, 'Invoice', { ItemQty: 18 }));
  await t.tap('Next');
  expect(earned()).toEqual([12]);
});

describe('before an order the company is asked what it may still give', () => {
  /** On the way to the summary with another order, after something has changed. */
  async function orderAnew(mode: number, change: (t: TestApp) => void) {
    const juice: [number, number] = [item.orangeJuice, 12];
    const t = await sell([juice], 'O', { SalesOrderWHStockValidationMode: mode });
    expect(pageOf(t)).toBe('orderPromotion');
    await t.tap('backButton');
    change(t);
    const { voucher } = invoice(t);
    // The changed quantity makes the order ask again, now under the changed conditions.
    await t.run(() => voucher.enter(voucher.line(item.orangeJuice)!, 'Order', { ItemQty: 24 }));
    await t.tap('Next');
    return t;
  }
  // Declared after the function that uses it, which works because that function runs only once the
  // tests do, when this block has been read to its end.
  const pageOf = (t: TestApp) => invoice(t).page!.name;

  test('what others have given away in the meantime is not offered', async () => {
    const t = await orderAnew(5, ({ company }) =>
      company.change((data) => {
        Object.assign(tableOf(data, 'bfrdPromotion')[0]!, { MaxBonusQty: 60 });
        // 70 given away against a limit of 60 leaves nothing, so the order goes straight to the
        // summary without free goods.
        Object.assign(tableOf(data, 'bfrdProOwnerIssuedBonus')[0]!, { ProID: 1, TotalBonusQty: 70 });
      }),
    );
    expect([pageOf(t), invoice(t).voucher.totals.OrderProQty]).toEqual(['summary', 0]);
  });

  test.each([
    [5, 'items'],
    [6, 'orderPromotion'],
  ])('without a network it depends on the mode: %i', async (mode, expected) => {
    // The network goes only after the first calculation, so the order has quantities from before
    // that can be out of date. Both modes say so, but 5 stays at the items while 6 goes on to the
    // promotions.
    const t = await orderAnew(mode, (device) => {
      device.isOnline = false;
    });
    expect(t.message()).toBe('OutdatedQtys');
    await t.tap('ok');
    expect(pageOf(t)).toBe(expected);
  });
});

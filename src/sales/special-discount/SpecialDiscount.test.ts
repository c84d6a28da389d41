/*
 * Drives the special discount screen through a test app the way a user would: it taps keys, types
 * digits on the keypad and answers questions. The results are read from the message on display,
 * from the pages of the screen and from the rows in the database. Each test starts an app of its
 * own, so budgets and documents do not carry over from one to the next. Within a test the order of
 * taps matters, because messages, questions and the keypad have to be closed before the next step.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { SpecialDiscountController } from './SpecialDiscountController.ts';

/**
 * The customer has to be visited first, since the screen loads its offers for that customer. The
 * returned screen is the panel open now; after a save and a new opening it still points to the old
 * one.
 */
async function openDiscounts(settings: Record<string, number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('sales-specialdiscount');
  return { t, screen: t.app.core.activePanel as SpecialDiscountController };
}

/**
 * Where several rows have the same key, the text in beside picks the row.
 */
async function type(t: TestApp, key: string, digits: string, beside?: string): Promise<void> {
  await t.tap(key, beside);
  for (const digit of digits) await t.tap(digit);
  await t.tap('ok');
}

/** What a refusal says; then the user closes it. */
async function refused(t: TestApp, key = 'Confirm'): Promise<string | undefined> {
  // The message is read before ok closes it. When the key is itself the ok of the keypad, the
  // keypad is still open afterwards and needs a cancel.
  await t.tap(key);
  const message = t.message();
  await t.tap('ok');
  return message;
}

test('a better promotion is granted once other goods cover what it costs', async () => {
  const { t, screen } = await openDiscounts();
  expect(await refused(t)).toBe('invalidConfirm');
  expect(await refused(t, 'SelectProItem')).toBe('EnterQty');
  await type(t, 'ProQty', '24', 'Orange juice');
  const [juice] = screen.pages.Promotion.promotions;
  // 24 + 6 instead of 24 + 4: two bottles, at what each of 28 costs then.
  const price = juice!.ProCost / 2;
  // 24 bottles at 2.25 make 54; spread over the 28 that the usual promotion yields, that is about
  // 1.93 a bottle, so the two extra ones cost about 3.86.
  expect(price).toBeCloseTo((24 * 2.25) / 28, 2);

  expect(await refused(t)).toBe('lessThanPromotionscost');
  await t.tap('SelectProItem', 'Orange juice');
  await t.tap('ItemQtyAdd', 'Black tea');
  // Goods that cover another promotion are not saved with this one.
  await type(t, 'ProQty', '24', 'Basmati rice');
  // The tea entered under the juice stays there while the juice is at 0, yet it must not pay for
  // the rice. Once the juice is back at 24 the tea counts again, without being entered anew.
  await type(t, 'ProQty', '0', 'Orange juice');
  expect(await refused(t)).toBe('lessThanPromotionscost');
  await type(t, 'ProQty', '0', 'Basmati rice');
  await type(t, 'ProQty', '24', 'Orange juice');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(t.app.core.activePanel?.type).toBe('home');
  expect(t.shown()).toContain('Documents to send: 1');
  expect(
    await t.rows('SELECT SpecialDiscountTypeID, SpecialDiscountDescLan1 FROM bfruSpecialDiscount'),
  ).toEqual([{ SpecialDiscountTypeID: 1, SpecialDiscountDescLan1: 'Promotion discount' }]);
  expect(
    await t.rows(
      'SELECT StandardPromotionID, SpecialPromotionID, PromotionQty FROM bfruSpecialDiscountPromotion',
    ),
  ).toEqual([{ StandardPromotionID: 1, SpecialPromotionID: 101, PromotionQty: 24 }]);
});

test('a promotion that gives no more than the usual one is not granted', async () => {
  const { t, screen } = await openDiscounts();
  await type(t, 'ProQty', '6', 'Orange juice');
  // At 6 the variant gives nothing beyond its promotion, so the cost is 0 and confirming is
  // refused.
  expect(screen.pages.Promotion.promotions[0]!.ProCost).toBe(0);
  expect(await refused(t)).toBe('ZeroProCostNotAllowed');
});

const issued = async (t: TestApp) => {
  const [budget] = await t.rows<{ IssuedDiscount: number }>(
    'SELECT * FROM bfrdSpecialDiscountInvoiceBudgetDef',
  );
  return budget!.IssuedDiscount;
};

test('a budget of 220 is spent once, whatever the company has heard of', async () => {
  const { t } = await openDiscounts();
  const grant = async (amount: string) => {
    await t.tap('Invoice');
    await type(t, 'SpecialDiscountInvoiceDiscountVal', amount);
    await t.tap('Confirm');
  };
  await t.tap('Invoice');
  expect(await refused(t)).toBe('WrongDiscVal');
  await t.tap('SpecialDiscountInvoiceDiscountVal');
  for (const digit of '151') await t.tap(digit);
  // 151 is over what the customer may get on one invoice, though the budget would still allow it.
  expect(await refused(t, 'ok')).toBe('ExceedVal');
  await t.tap('cancel');

  await grant('150');
  await t.tap('yes');
  // 780 were issued at the start, so 150 more make 930. Neither a download before the upload nor a
  // full sync afterwards may lose this amount or count it twice.
  expect(await issued(t)).toBe(930);
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'before the upload' }));
  expect(await issued(t)).toBe(930);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'after it' }));
  expect(await issued(t)).toBe(930);

  await t.open('sales-specialdiscount');
  // 70 of the 1000 are left: 71 is refused, 70 empties the budget exactly.
  await grant('71');
  expect(t.message()).toBe('WrongRemBudget');
  await t.tap('ok');
  await grant('70');
  await t.tap('yes');
  expect(await issued(t)).toBe(1000);
});

test('what was confirmed twice, or when another discount has just emptied the budget, is not taken out of it again', async () => {
  const { t, screen } = await openDiscounts();
  await t.tap('Invoice');
  await type(t, 'SpecialDiscountInvoiceDiscountVal', '100');
  for (let i = 0; i < 2; i++) {
    // Calls the handler directly because the first save already removed the panel. The screen
    // keeps one id for its discount, so the second round adds neither a row nor an amount: 780 +
    // 100 = 880.
    await t.run(() => screen.onConfirmLabelTap({ key: 'Confirm' }));
    await t.tap('yes');
  }
  expect([await issued(t), (await t.rows('SELECT * FROM bfruSpecialDiscount')).length]).toEqual([880, 1]);

  await t.open('sales-specialdiscount');
  await t.tap('Invoice');
  await type(t, 'SpecialDiscountInvoiceDiscountVal', '100');
  // Changes the budget behind the open screen, which still counts 120 left when only 50 are. The
  // page therefore lets the 100 pass, and the refusal comes from saving, after the yes.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdSpecialDiscountInvoiceBudgetDef SET IssuedDiscount = 950'),
  );
  await t.tap('Confirm');
  await t.tap('yes');
  expect([t.message(), await issued(t)]).toEqual(['WrongRemBudget', 950]);
});

test('item discounts tell on which invoice they are allowed; another page begins anew', async () => {
  const { t, screen } = await openDiscounts({ MaxQuantity: 1000 });
  await t.tap('Item');
  await type(t, 'ItemQty', '2', 'Black tea');
  const tea = screen.pages.Item.items.find(({ ItemID }) => ItemID === 6011)!;
  // The customer's share is 5 percent, so the invoice has to be worth 20 times the discount.
  expect(screen.pages.Item.ItemMinInvVal).toBeCloseTo(tea.rateValue / 0.05, 2);
  await t.tap('ItemQty', 'Black tea');
  for (const digit of '99') await t.tap(digit);
  expect(await refused(t, 'ok')).toBe('MaxQuantity');
  await t.tap('cancel');
  await t.tap('Promotion');
  expect(t.message()).toBe('changeDiscountKind');
  // Declining keeps both the page and its entries, which is why the back button asks again
  // afterwards.
  await t.tap('no');
  expect(screen.current).toBe('Item');
  await t.tap('backButton');
  await t.tap('yes');
  expect(t.app.core.activePanel?.type).toBe('home');
});

test('a discount that is being granted is there again after the app was killed', async () => {
  const { t } = await openDiscounts();
  await type(t, 'ProQty', '24', 'Orange juice');
  await t.tap('SelectProItem', 'Orange juice');
  await t.tap('ItemQtyAdd', 'Black tea');
  await t.restart();
  await t.signIn('sami');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await t.rows('SELECT PromotionQty FROM bfruSpecialDiscountPromotion')).toEqual([
    { PromotionQty: 24 },
  ]);
  // After the save nothing is kept any more, so this second restart leads home instead of back to
  // the discount.
  await t.restart();
  await t.signIn('sami');
  expect(t.app.core.activePanel?.type).toBe('home');
});

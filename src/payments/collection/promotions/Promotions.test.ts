import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../../tests/app.ts';
import type { CollectionController } from '../CollectionController.ts';

/**
 * Of his invoice CRD002, 865.00, a promotion takes 25.00. Of CRD003, 2310.75 and 2 % less today, another one takes 46.20 and may give tins;
 * the third gives goods of two kinds, four times.
 */
const CustomerID = 101;

async function collect(
  { settings = {}, sql = [] }: { settings?: TestAppOptions['settings']; sql?: readonly string[] } = {},
  ticked = ['CRD002', 'CRD003'],
) {
  const t = await startTestApp({ user: 'sami', settings: { CashDefaultPayment: 2, ...settings } });
  await t.app.data.transaction(async (tx) => {
    for (const statement of sql) await tx.executeSql(statement);
  });
  await t.open('sales-collection', { CustomerID });
  for (const number of ticked) await t.tap('SelectInvoice', number);
  await t.tap('Next');
  return t;
}

const rewardsOf = (t: TestApp) => (t.app.core.activePanel as CollectionController).collection.rewards;
const invoice = (InvoiceNumber: string) => ({ InvoiceType: 5, InvoiceNumber });
const ofOil = { ...invoice('CRD002'), ProID: 17, BonusSchemID: null, discount: 25 };
const ofTomatoes = { ...invoice('CRD003'), ProID: 19, BonusSchemID: 2, discount: 46.2 };
const peanuts = { ItemID: 7061, ItemQty: 4, BonusSchemOptionID: 12 };

test('a customer takes money and goods for paying, and pays what is left', async () => {
  const t = await collect();
  await t.tap('Next');
  expect(t.message()).toBe('SelectPromotion');
  await t.tap('ok');
  await t.tap('Ok');
  expect(t.message()).toBe('SelectPromotion');
  await t.tap('ok');
  await t.tap('Select', 'Cream wafers');
  await t.tap('Ok');
  expect(t.message()).toBe('InsertOptionQuantity');
  await t.tap('ok');
  await t.tap('ItemQty', 'Cream wafers');
  for (const key of ['5', 'ok']) await t.tap(key);
  await t.tap('backButton');
  expect(t.message()).toBe('InsertCorrectQty');
  await t.tap('ok');
  await t.tap('Plus', 'Date biscuits');
  expect(t.shown()).toContain('All chosen 16 pc');
  for (const key of ['Ok', 'Next']) await t.tap(key);
  expect(t.message()).toBe('ConfirmCollectionPro');
  await t.tap('yes');

  // 2 % of what the promotion has left of the later invoice
  expect(t.shown()).toMatch(/Promotions -71\.20 .* For paying early -45\.29 .* To pay 3,059\.26/);
  expect(t.shown()).toContain('Still to pay 0.00');
  const sweets = [
    { ItemID: 7041, ItemQty: 5, BonusSchemOptionID: 11 },
    { ItemID: 7031, ItemQty: 7, BonusSchemOptionID: 11 },
  ];
  expect(rewardsOf(t)).toEqual([
    ofOil,
    {
      ...{ ...invoice('CRD003'), ProID: 18, BonusSchemID: 1, discount: 0 },
      bonus: { VouTypeID: 9, items: [...sweets, peanuts] },
    },
    ofTomatoes,
  ]);
  await t.tap('backButton');
  expect(t.shown()).toContain('Next');
  expect(t.shown()).not.toContain('Promotions');
});

test('another kind of goods clears what was chosen; what the van lacks is ordered; a killed app forgets nothing', async () => {
  const t = await collect({}, ['CRD003']);
  await t.tap('Details', 'Orange juice');
  await t.tap('Select', 'Cream wafers');
  await t.tap('Plus', 'Cream wafers');
  await t.tap('Select', 'Orange juice');
  expect(t.message()).toBe('ChangeBonusType');
  await t.tap('yes');
  await t.tap('Ok');
  await t.tap('Details', 'Sweet corn');
  await t.tap('ItemQty', 'Green peas');
  for (const key of ['1', '0', 'ok', 'Ok']) await t.tap(key);
  expect(t.message()).toBe('ChangeVoucherToFreeOrder');
  await t.tap('yes');
  await t.restart();
  await t.signIn('sami');
  await t.tap('Next');
  await t.tap('Details', 'Green peas');
  await t.tap('FreeVouChecked');
  expect(t.message()).toBe('AllowChangeVoucherToFreeOrder');
  for (const key of ['ok', 'Ok', 'Next', 'yes']) await t.tap(key);
  const juice = { ItemID: 1032, ItemQty: 8, BonusSchemOptionID: 10 };
  const peas = { ItemID: 4082, ItemQty: 10, BonusSchemOptionID: 20 };
  expect(rewardsOf(t).map(({ bonus }) => bonus)).toEqual([
    { VouTypeID: 9, items: [juice] },
    { VouTypeID: 41, items: [peas] },
  ]);
});

const JUICE = "InvoiceNumber = 'CRD003' AND ItemID = 1032";
test.each<[string, string, RegExp]>([
  [
    'goods that came back earn nothing',
    `UPDATE bfrdOutstandingInvoiceDetail SET ReturnItemQty = 50 WHERE ${JUICE}`,
    /2 pc Orange juice/,
  ],
  [
    'what the device does not know is earned once',
    `DELETE FROM bfrdOutstandingInvoiceDetail WHERE ${JUICE}`,
    /2 pc Orange juice/,
  ],
  [
    'what was taken is gone',
    'UPDATE bfrdOutstandingInvPromotions SET Taken = 1 WHERE ProID = 17',
    /^(?!.*Sunflower).*Tomato/,
  ],
  [
    'whoever pays too late earns nothing',
    'UPDATE bfrdOutstandingInvPromotions SET PayPeriod = 26 WHERE ProID = 17',
    /^(?!.*Sunflower).*Tomato/,
  ],
  [
    'the larger amount counts, though it is not given',
    'UPDATE bfrdOutstandingInvPromotions SET PercentDiscountVal = 26 WHERE ProID = 17',
    /^(?!.*Sunflower).*Tomato/,
  ],
])('%s', async (_, sql, shown) => {
  const t = await collect({ sql: [sql] });
  await t.tap('Details', 'Orange juice');
  const goods = t.shown();
  await t.tap('backButton');
  expect(`${t.shown()} ${goods}`).toMatch(shown);
});

test('promotions take no more off an invoice than is left of it, and cannot keep it from being paid', async () => {
  const t = await collect(
    { sql: ['UPDATE bfrdOutstandingInvPromotions SET UnitDiscountVal = 900 WHERE ProID = 17'] },
    ['CRD002'],
  );
  await t.tap('Next');
  expect(t.message()).toBe('InvoiceDiscountOverRemaining');
  for (const key of ['ok', 'CheckedDiscount', 'Next', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('To pay 865.00');
});

test('an invoice that the money does not reach keeps its promotions', async () => {
  const t = await collect({ sql: ['DELETE FROM bfrdOutstandingInvPromotions WHERE ProID = 18'] });
  for (const key of ['Next', 'yes']) await t.tap(key);
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  for (const key of ['5', '0', '0', 'ok', 'OK']) await t.tap(key);
  expect(rewardsOf(t)).toEqual([ofOil]);
  expect(t.shown()).toContain('Still to pay 2,559.26');
  await t.tap('Confirm');
  expect(t.message()).toBe('PromotionsStay');
});

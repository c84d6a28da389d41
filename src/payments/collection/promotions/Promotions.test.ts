/*
 * Plays a customer's payment through the app's own screens, from ticking invoices over the choice
 * of promotions to the saved receipt. Every test starts an app of its own through one of two
 * helpers, which change data first and stop after the first `Next`, where the promotions are
 * offered. The earlier tests look at messages, shown text and the rewards that the collection
 * works out from the choices. The later ones confirm the receipt and compare the tables of the
 * device with what the company has received, also after a cancellation and for e-invoices.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { tableOf } from '../../../../sandbox/data.ts';
import { eInvoicing } from '../../../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../../tests/app.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import type { CollectionController } from '../CollectionController.ts';

/**
 * Of his invoice CRD002, 865.00, a promotion takes 25.00. Of CRD003, 2310.75 and 2 % less today, another one takes 46.20 and may give tins;
 * the third gives goods of two kinds, four times.
 */
const CustomerID = 101;

/**
 * The statements run before the screen is opened, so that the collection is built from the changed
 * data. Settings of a test are spread last and win over the default here.
 */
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

/**
 * Works while the collection is the active panel; the cast does not check it.
 */
const rewardsOf = (t: TestApp) => (t.app.core.activePanel as CollectionController).collection.rewards;
const invoice = (InvoiceNumber: string) => ({ InvoiceType: 5, InvoiceNumber });
/**
 * Without `bonus`, as no goods are taken here.
 */
const ofOil = { ...invoice('CRD002'), ProID: 17, BonusSchemID: null, discount: 25 };
const ofTomatoes = { ...invoice('CRD003'), ProID: 19, BonusSchemID: 2, discount: 46.2 };
/**
 * The one item of its option. No test taps it, its 4 pieces come with the kind of goods.
 */
const peanuts = { ItemID: 7061, ItemQty: 4, BonusSchemOptionID: 12 };

// The offer of two kinds has no discount, so its goods are ticked from the start but no kind is.
// That stops the first `Next` and opens its page, where each wrong way to finish gets its own
// message.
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
  // Chosen just to be cleared: after the reset, the wafers begin again from 0.
  await t.tap('Plus', 'Date biscuits');
  await t.tap('Reset');
  await t.tap('ItemQty', 'Cream wafers');
  for (const key of ['5', 'ok']) await t.tap(key);
  // Leaving with 5 of 12 is refused, as something has been begun.
  await t.tap('backButton');
  expect(t.message()).toBe('InsertCorrectQty');
  await t.tap('ok');
  // Plus adds the 7 that are missing and no more. With the 4 peanuts that makes 5 + 7 + 4 = 16.
  await t.tap('Plus', 'Date biscuits');
  expect(t.shown()).toContain('All chosen 16 pc');
  for (const key of ['Ok', 'Next']) await t.tap(key);
  expect(t.message()).toBe('ConfirmCollectionPro');
  await t.tap('yes');

  // 2 % of what the promotion has left of the later invoice
  expect(t.shown()).toMatch(/Promotions -71\.20 .* For paying early -45\.29 .* To pay 3,059\.26/);
  // The sum behind it: 2 % of 2,310.75 - 46.20 = 2,264.55 is 45.29, and 865.00 + 2,310.75 - 71.20
  // - 45.29 = 3,059.26.
  expect(t.shown()).toContain('Still to pay 0.00');
  const sweets = [
    { ItemID: 7041, ItemQty: 5, BonusSchemOptionID: 11 },
    { ItemID: 7031, ItemQty: 7, BonusSchemOptionID: 11 },
  ];
  // In the order of the offers. The tomatoes bring money alone, because their tins were never
  // ticked.
  expect(rewardsOf(t)).toEqual([
    ofOil,
    {
      ...invoice('CRD003'),
      ProID: 18,
      BonusSchemID: 1,
      discount: 0,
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
  // Wafers have been chosen by now, so the change of kind has to be confirmed.
  await t.tap('Select', 'Orange juice');
  expect(t.message()).toBe('ChangeBonusType');
  await t.tap('yes');
  // Juice is the one item of its kind and needs no quantity.
  await t.tap('Ok');
  await t.tap('Details', 'Sweet corn');
  await t.tap('ItemQty', 'Green peas');
  for (const key of ['1', '0', 'ok', 'Ok']) await t.tap(key);
  expect(t.message()).toBe('ChangeVoucherToFreeOrder');
  await t.tap('yes');
  // Kind, quantity and the order in place of the van all have to survive this.
  await t.restart();
  await t.signIn('sami');
  await t.tap('Next');
  await t.tap('Details', 'Green peas');
  // The van still has too few peas, so they stay ordered; the 41 below shows it, against 9 for
  // goods from the van.
  await t.tap('FreeVouChecked');
  expect(t.message()).toBe('AllowChangeVoucherToFreeOrder');
  for (const key of ['ok', 'Ok', 'Next', 'yes']) await t.tap(key);
  // Earned four times at 2 pieces each.
  const juice = { ItemID: 1032, ItemQty: 8, BonusSchemOptionID: 10 };
  const peas = { ItemID: 4082, ItemQty: 10, BonusSchemOptionID: 20 };
  expect(rewardsOf(t).map(({ bonus }) => bonus)).toEqual([
    { VouTypeID: 9, items: [juice] },
    { VouTypeID: 41, items: [peas] },
  ]);
});

const JUICE = "InvoiceNumber = 'CRD003' AND ItemID = 1032";
// Each row changes one thing in the data and says what the two pages together must show. Juice
// earned once is 2 pieces instead of 8; the patterns with a lookahead want the offer of CRD002
// gone and the other one still there.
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
  // Nothing is begun on the page of the goods, so the back button leaves it without a question.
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
  // Once unticked, the 900 are more than the 865.00 left, which is the one case in which money off
  // may be passed over. The invoice is then paid in full.
  for (const key of ['ok', 'CheckedDiscount', 'Next', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('To pay 865.00');
});

test('an invoice that the money does not reach keeps its promotions', async () => {
  const t = await collect({ sql: ['DELETE FROM bfrdOutstandingInvPromotions WHERE ProID = 18'] });
  // Without the offer of two kinds nothing is left to choose, and `Next` leads straight to the
  // confirmation.
  for (const key of ['Next', 'yes']) await t.tap(key);
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  for (const key of ['5', '0', '0', 'ok', 'OK']) await t.tap(key);
  // 500 do not even cover the 840 of the first invoice, so the second gets no reward yet.
  expect(rewardsOf(t)).toEqual([ofOil]);
  // 3,059.26 - 500; the money off the second invoice is still counted in.
  expect(t.shown()).toContain('Still to pay 2,559.26');
  await t.tap('Confirm');
  expect(t.message()).toBe('PromotionsStay');
});

/** He takes juice from the van, orders peas, and has money off both invoices. */
async function takeAll(t: TestApp) {
  await t.tap('Details', 'Orange juice');
  await t.tap('Select', 'Orange juice');
  await t.tap('Ok');
  await t.tap('Details', 'Green peas');
  // Ordered before the quantity is entered, so the van's shortage of peas raises no question.
  await t.tap('GiftVouChecked');
  await t.tap('ItemQty', 'Green peas');
  for (const key of ['1', '0', 'ok', 'Ok', 'Next', 'yes', 'Confirm', 'yes']) await t.tap(key);
}
/** What he owes, what the van holds of the juice, and what is still offered for these invoices. */
const books = async (t: TestApp) =>
  (
    await t.rows<{ owed: number; juice: number; offers: number }>(
      `SELECT round(CustomerBalance, 2) AS owed,
        (SELECT sum(OwnerItemQty) FROM bfrdOwnerItemQty WHERE ItemID = 1032) AS juice,
        (SELECT count(*) FROM bfrdOutstandingInvPromotions WHERE InvoiceNumber IN ('CRD002', 'CRD003') AND Taken = 0) AS offers
       FROM bfrdCustomer WHERE CustomerID = ?`,
      CustomerID,
    )
  )[0]!;
const receipt = { VouTypeID: 3, VouNumber: 'REC00018' };

test('what he takes is saved with the receipt, and goes with it', async () => {
  const t = await collect();
  const before = await books(t);
  await takeAll(t);
  // The debt falls by the full invoices, because money off settles them just as payment does. The
  // peas are ordered and leave the van's stock alone.
  const after = { owed: before.owed - 865 - 2310.75, juice: before.juice - 8, offers: 0 };
  expect(await books(t)).toEqual(after);
  // Neither way of fetching data may undo what was saved or count it twice.
  for (const renew of [() => t.app.sync.download(), () => t.app.sync.fullSync()]) {
    await t.run(renew);
    expect(await books(t)).toEqual(after);
  }
  const [free] = await t.company.uploaded('bfruInvoiceHeader');
  expect(free).toMatchObject({ InvoiceType: 9, InvoiceTotalVal: 0, DocumentNumber: 'CRD003' });
  expect(await t.company.uploaded('bfruOrderDetail')).toMatchObject([
    { OrderNumber: 'GFT00001', OrderType: 41, ItemID: 4082, OrderItemQty: 10, OrderItemTotalVal: 0 },
  ]);
  // Money off becomes one document for each invoice.
  expect(await t.company.uploaded('bfruReturnHeader')).toMatchObject([
    { ReturnType: 80, ReturnNumber: 'DCN00001', ReturnInvoiceNumber: 'CRD002', ReturnTotalVal: 25 },
    { ReturnType: 80, ReturnNumber: 'DCN00002', ReturnInvoiceNumber: 'CRD003', ReturnTotalVal: 46.2 },
  ]);

  expect((await t.run(() => t.app.sales.cancelVoucher(receipt))).answer).toBe(true);
  // Debt and juice are back at once, but the offers return with the full sync below.
  expect(await books(t)).toEqual({ ...before, offers: 0 });
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(before);
});

/** At a company whose invoices the tax authority gets. His record names these fields. */
async function collectTaxed(
  rules: Parameters<typeof eInvoicing>[1],
  fields: Partial<Customer> = {},
  ticked = ['CRD002', 'CRD003'],
) {
  // The company is changed before the app starts, so the app meets these rules and this customer
  // from the beginning.
  const company = createCompany();
  company.change(eInvoicing(1, rules));
  company.change((data) => {
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find((one) => one.CustomerID === CustomerID)!;
    Object.assign(customer, fields);
  });
  const t = await startTestApp({ user: 'sami', settings: { CashDefaultPayment: 2 }, company });
  await t.open('sales-collection', { CustomerID });
  for (const number of ticked) await t.tap('SelectInvoice', number);
  await t.tap('Next');
  return t;
}
const eInvoices = (t: TestApp) => t.rows('SELECT VoucherNumber, VoucherCounter FROM bfruZatcaVoucher');

test('free goods and money off are e-invoices, one after the other in their chain', async () => {
  const t = await collectTaxed({ ZatcaShowMessageWhenIssuingB2CVouchersID: 2 });
  await takeAll(t);
  expect(t.message()).toBe('SimplifiedInvoice');
  await t.tap('ok');
  // Numbered in the order of the rewards: money off CRD002, juice, money off CRD003. The ordered
  // peas have no entry.
  expect(await eInvoices(t)).toEqual([
    { VoucherNumber: 'DCN00001', VoucherCounter: 1 },
    { VoucherNumber: 'FRE00003', VoucherCounter: 2 },
    { VoucherNumber: 'DCN00002', VoucherCounter: 3 },
  ]);
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.taxAuthority.audit()).toEqual([]);
});

test('where the company invoices businesses itself, free goods come with a delivery note', async () => {
  const t = await collectTaxed({ ZatcaGenerateModeID: 2 }, { CustomerVatNumber: '310000000000003' });
  await takeAll(t);
  expect(await t.rows('SELECT InvoiceNumber, IsDeliveryNote FROM bfruInvoiceHeader')).toEqual([
    { InvoiceNumber: 'DLV00001', IsDeliveryNote: 1 },
  ]);
  // The device itself issues no e-invoice here, for the money off either.
  expect(await eInvoices(t)).toEqual([]);
});

test('a business of which the record does not say enough for e-invoices gets nothing that needs them', async () => {
  const record = { CustomerVatNumber: '310000000000003', Street: null };
  // This invoice brings money off and no goods, so the discount alone is enough to need the
  // missing street.
  const t = await collectTaxed({}, record, ['CRD002']);
  for (const key of ['Next', 'yes', 'Confirm', 'yes']) await t.tap(key);
  expect(t.message()).toBe('ZatcaValidateMandatory');
  // The receipt is held back as a whole, not just its discount.
  expect(await t.rows('SELECT 1 FROM bfruReceiptHeader')).toEqual([]);
});

/*
 * Follows prices and discounts from the keypad to the totals, the approvals and the stored rows.
 * Most tests open a voucher with one setting that switches a rule on, type through `tap`, and
 * compare the amounts before and after. The longest one keeps a customer's discount balance right
 * while the device, a download and the company each know something different. The last one looks
 * at prices paid earlier, with a reply put in place of the server's.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { BALANCE_PLACE } from '../../../sandbox/demo/discountBalance.ts';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { openVoucherScreen, screenOf } from './testScreen.ts';

/** The salesman at a customer's, with a voucher before him. */
async function open(featureCode: string, settings: TestAppOptions['settings'] = {}) {
  const { t, screen } = await openVoucherScreen({ featureCode }, settings);
  // Keys are parted by spaces, so '1 2 ok' types 12; a name with a space in it needs `t.tap`
  // itself.
  const tap = async (keys: string) => {
    for (const key of keys.split(' ')) await t.tap(key);
  };
  return { t, screen, tap };
}

// With this setting a typed price needs an approval before it is on the line. Two packs at 12 make
// 24; 5% off leaves 22.80, and with 15% tax 26.22.
test('a price and a discount are typed on the line, and stored with what the price list says', async () => {
  const { t, screen, tap } = await open('I', { EnableUserDefineItemPrice: 2 });
  const line = [...screen.voucher.lines].find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  const type = async (
    field: 'InvoiceItemQty' | 'InvoiceItemPriceUnit' | 'InvoiceItemDiscountPer',
    keys: string,
  ) => {
    // Shows the keypad on the wanted field directly, so the next digits go there.
    await t.run(() => screen.keypad.show(line, field));
    await tap(keys);
  };
  await type('InvoiceItemQty', '2');
  await type('InvoiceItemPriceUnit', '1 2 ok');
  await t.approve('CHNGITMPRICE');
  expect(line).toMatchObject({ InvoiceItemPriceUnit2: 12, InvoiceItemQtyPriceVal: 24 });

  await type('InvoiceItemDiscountPer', '5');
  // The amount follows the typing; ok comes afterwards.
  expect(t.shown()).toContain('26.22 SAR');
  await tap('ok Next Next yes');
  const [row] = await t.rows('SELECT * FROM bfruInvoiceDetail');
  // The percentage is stored as a fraction, 5 as 0.05, and the discount as an amount, 24 × 0.05 =
  // 1.2. The base price stays that of the price list beside the typed one.
  expect(row).toMatchObject({
    InvoiceItemPrice: line.InvoiceItemPriceUnit1,
    InvoiceItemBasePrice: line.selling!.PListSellPrice1,
    InvoiceItemDiscountPer: 0.05,
    InvoiceItemDiscountVal: 1.2,
    InvoiceItemTotalVal: 26.22,
  });
});

// The approval was given for two packs. One pack passes under it, three do not: the line stays at
// 12 pieces until the new approval, and then becomes 36.
test('a price that was allowed is asked for again when more is sold, and not for less', async () => {
  const { t, screen, tap } = await open('I', { EnableUserDefineItemPrice: 2 });
  await t.tap('item', 'Still water 600 ml');
  const line = screen.keypad.itemRecord!;
  const sell = async (boxes: string) => {
    await t.run(() => screen.keypad.show(line, 'InvoiceItemQty'));
    await tap(`${boxes} ok`);
  };
  await tap('2');
  await t.run(() => screen.keypad.show(line, 'InvoiceItemPriceUnit'));
  await tap('1 2 ok');
  await t.approve('CHNGITMPRICE');
  await sell('1');
  await sell('3');
  expect(line.InvoiceItemQty).toBe(12);
  await t.approve('CHNGITMPRICE');
  expect(line.InvoiceItemQty).toBe(36);
});

// Digits choose from the list while it is open: 1 leads to the price. After closing it, `field0`
// is the way back to the quantity.
test('of many values the rarer ones are listed with what they are', async () => {
  const { t, screen, tap } = await open('O');
  await t.tap('item', 'Still water 600 ml');
  await t.tap('otherFields');
  expect(t.shown()).toMatch(/Price 11.76 \/pk .* Cash discount % 0% .* Tax % 15%/);
  await t.tap('1');
  expect(screen.keypad.fieldName).toBe('OrderItemPriceUnit');
  await tap('otherFields close field0');
  expect(screen.keypad.fieldName).toBe('OrderItemQty');
});

// The ceiling is 1 and the discount 3, so ok asks for an approval. The amount is already shown
// with it while it is typed.
test('an invoice gets a discount on everything, up to its ceiling and beyond it with an approval', async () => {
  const { t, screen, tap } = await open('I', { MaxClassDiscountVal: 1 });
  await t.tap('item', 'Still water 600 ml');
  await tap('2 ok');
  const { InvoiceItemQtyPriceVal: value } = screen.voucher.totals;
  await tap('more Discount field1 3');
  // Tax comes after the discount: it is reckoned on the value less 3.
  const total = ((value - 3) * 1.15).toFixed(2);
  expect(t.shown()).toContain(`Cash invoice Siteen Street Grocery ${total} SAR`);
  await t.tap('ok');
  await t.approve('BREAKVALDESCMAX');
  // The value of the goods stays whole, and the discount stands beside it instead of being taken
  // out of it.
  expect(screen.voucher.totals).toMatchObject({ InvoiceItemDiscountVal: 3, InvoiceItemQtyPriceVal: value });
  await t.tap('Next');
  expect(t.shown()).toMatch(/Discount -3.00/);
});

// The 20% are within the balance of 3 for one pack at 11.76, being about 2.35. For two packs they
// grow to about 4.70, so the check has to run again at Next and not just when the discount is
// typed.
test('a customer gets no more discount than he has left, however much he buys after it was given', async () => {
  const { t, tap } = await open('I', { InvoiceClassDiscountMode: 5, DiscountBalance: 3 });
  await t.tap('item', 'Still water 600 ml');
  await tap('1 ok more Discount field0 2 0 ok');
  expect(t.message()).toBeUndefined();
  await t.tap('item', 'Still water 600 ml');
  // `delete` removes the old digit first, else the 2 would be added behind it.
  await tap('delete 2 ok Next');
  expect(t.message()).toBe('exceedDiscountBalance');
});

// The balance runs 20, 8 and 5. At each stage a discount must be taken off exactly once, whether
// it is known to the device alone or already counted by the company.
test('a discount is used up once, whoever knows of it: the device, a download that does not, and the company', async () => {
  // The two tables come in batches of their own, so the test can fetch the customers' settings
  // without the general ones, and the other way round.
  const company = createCompany({ groups: { 8: ['bfrdSetting'], 9: ['bfrdCustomerSetting'] } });
  const t = await startTestApp({ user: 'sami', company });
  const [shop] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE CustomerSequence = ?',
    BALANCE_PLACE,
  );
  await t.visitCustomer(shop!.CustomerDescLan1!);
  // Opens a voucher to ask, as the balance is part of its terms. The voucher stays open, and
  // `give` works on it.
  const left = async (): Promise<number> => {
    await t.open('sales-invoice');
    return screenOf(t).voucher.terms.DiscountBalance;
  };
  const give = async (boxes: string, amount: string) => {
    await t.tap('item', 'Still water 600 ml');
    // The amount is spread into its digits: '12' becomes the keys 1 and 2.
    for (const key of [boxes, 'ok', 'more', 'Discount', 'field1', ...amount, 'ok']) await t.tap(key);
  };
  const save = async () => {
    for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
    // Messages may follow the saving; they are closed until none is left.
    while (t.message()) await t.tap('ok');
  };
  expect(await left()).toBe(20);
  await give('2', '12');
  await save();

  expect(await left()).toBe(8);
  // 9 is more than the 8 that are left. The dialog and then the voucher are taken away, so nothing
  // of this attempt is used up.
  await give('1', '9');
  expect(t.message()).toBe('exceedDiscountBalance');
  await t.run(() => t.app.core.removePanelModal());
  await t.run(() => t.app.core.removePanel());

  // The company turns the discount's document down, so it does not know of the 12. The balance it
  // sends must still end as 8 on the device.
  company.refuse('CRD00012', 'Busy');
  const fetch = (SynchBatchID: number) => t.run(() => t.app.sync.startPartialDownload({ SynchBatchID }));
  expect((await fetch(9)).answer).toEqual({ ok: true });
  expect(await left()).toBe(8);
  // Without a text the refusal is lifted, and the full sync brings the document over.
  company.refuse('CRD00012');
  await t.run(() => t.app.sync.fullSync());
  expect(await company.uploaded('bfruCustomerDiscountTransaction')).toMatchObject([
    { CustomerID: shop!.CustomerID, DocumentTypeID: 5, DocumentNumber: 'CRD00012', DiscountVal: 12 },
  ]);
  // Now the stored setting itself is 8. The open voucher must show 8 too: taking the 12 off once
  // more would make it negative.
  expect(t.app.tolka.getCustomerSetting('DiscountBalance', shop!.CustomerID, 0)).toBe(8);
  expect(screenOf(t).voucher.terms.DiscountBalance).toBe(8);

  await give('1', '3');
  await save();
  // The company hears of it now, but tells no customer's balance.
  expect((await fetch(8)).answer).toEqual({ ok: true });
  // 8 − 3 = 5, although this batch brought no new balance.
  expect(await left()).toBe(5);
});

// The first Next stops at the discount page, the second at the summary. After going back twice, a
// single Next reaches the summary, so the page does not come up again.
test('the discount on an order has a page, which is passed once', async () => {
  const { t, screen, tap } = await open('O', { OrderClassDiscountMode: 4 });
  await t.tap('item', 'Still water 600 ml');
  await tap('2 ok Next');
  const before = screen.voucher.totals.OrderItemTotalVal;
  await tap('OrderDiscountPercent 5 0 ok');
  // Half the total, within 0.05 to allow for rounding.
  expect(screen.voucher.totals.OrderItemTotalVal).toBeCloseTo(before / 2, 1);
  await t.tap('Next');
  expect(screen.page?.name).toBe('summary');
  await tap('backButton backButton Next');
  expect(screen.page?.name).toBe('summary');
});

test('an order shows what the customer paid before', async () => {
  const { t, screen, tap } = await open('O');
  // With tax 46 / 4 = 11.50, without it (46 − 6) / 4 = 10.00. The second order has no pieces, so
  // there is nothing to divide by and a dash is shown.
  const earlier = [
    { OrderDate: '20261201000000000', OrderItemQty: 4, OrderItemTotalVal: 46, OrderItemTaxVal: 6 },
    { OrderDate: '20261101000000000', OrderItemQty: 0, OrderItemTotalVal: 0, OrderItemTaxVal: 0 },
  ];
  const reply = { ok: true, reply: { success: true, data: earlier } } as const;
  // The reply holds for one request; the call itself is kept, so its arguments can be checked.
  const request = vi.spyOn(t.app.sync, 'request').mockResolvedValueOnce(reply);
  await t.tap('item', 'Still water 600 ml');
  await t.tap('featurePriceHistory');
  const asked = { itemID: screen.keypad.itemRecord!.ItemID, customerID: screen.voucher.terms.CustomerID };
  expect(request).toHaveBeenCalledWith('GetOrderPriceHistory', asked, { silent: true });
  expect(t.shown()).toMatch(/10\.00 SAR .* 11\.50 with tax .* –/);

  // The history was shown a moment ago, but asking again without a network gives the message.
  t.isOnline = false;
  await tap('featurehome featurePriceHistory');
  expect(t.message()).toBe('ServerNotAvailable');
});

/*
 * Drives the whole app by taps and then reads the tables to see what was saved. A quotation is
 * made under the feature QUO and turned into an order under QTO. Tests that run for "device" and
 * "company" differ in one step: for the company, all is uploaded and the local rows are deleted,
 * so the quotation has to come back from the company's reply. Numbers such as QUO00005 and
 * ORD00031 hold because a test starts its own app and makes its documents in a fixed order.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { screenOf, tapAll } from '../testScreen.ts';

/**
 * Settings have to be given here, since they are handed over when the app starts, before the visit
 * begins.
 */
async function visit(settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}

/**
 * The rows are compared by position through Object.values, so the order of the columns matters as
 * much as that of the items.
 */
const ORDERED =
  'SELECT ItemID, OrderItemQty, OrderItemBonusProQty, OrderItemPrice FROM bfruOrderDetail ORDER BY ItemID';

test('the customer gets what the office has offered him: its prices, and what it has promised', async () => {
  const t = await visit();
  await t.open('sales-invoice', { featureCode: 'QTO' });
  await t.tap('quotation', 'QUO1129');
  // The restart comes while the order is half done. The quotation is not opened again afterwards,
  // so the taps on Next work only if the voucher was kept.
  await t.restart();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next');
  expect(t.shown()).toContain('Total 110.40');
  await t.tap('Next');
  expect(t.shown()).toContain('Once it is saved, it cannot be changed.');
  await t.tap('yes');

  // The lines come to 48 × 0.95 + 24 × 2.1 = 96, and the total is 1.15 times that: 110.40.
  // DocumentNumber ties the order to its quotation.
  const order = { OrderType: 1, DocumentType: 105, DocumentNumber: 'QUO1129', OrderTotalVal: 110.4 };
  expect(await t.rows('SELECT * FROM bfruOrderHeader')).toMatchObject([order]);
  expect((await t.rows(ORDERED)).map(Object.values)).toEqual([
    [1013, 48, 0, 0.95],
    [1032, 24, 6, 2.1],
  ]);
  // An order has come from it, so it is no longer on offer.
  await t.open('sales-invoice', { featureCode: 'QTO' });
  expect(t.shown()).toContain('There are no quotations');
});

test('what was offered is changed with an approval, and the promotion is earned anew', async () => {
  const t = await visit({ AllowEditSalesOrderFromPriceQuotation: 3 });
  await t.open('sales-invoice', { featureCode: 'QTO' });
  await t.tap('quotation');
  // A scan changes nothing: it shows where the goods are.
  const { keypad, itemStore } = screenOf(t);
  await t.scan(itemStore.rows[0]!.ItemUnitBarcode1!);
  expect(keypad.target).toBeUndefined();
  await t.tap('item', 'Orange juice');
  await t.tap('yes');
  await t.approve('ALOWEDITORDQUO');
  // The quantity can be typed only after both the question and the approval.
  await tapAll(t, '1', 'ok', 'Next', 'Next');
  // It stays open for another order.
  await tapAll(t, 'savePriceQuotation', 'yes');
  // The first row, item 1013, is skipped. The juice went from 24 to 30, yet its free quantity fell
  // from the promised 6 to 4: it was calculated again, not copied.
  const [, juice] = await t.rows(ORDERED);
  expect(juice).toEqual({ ItemID: 1032, OrderItemQty: 30, OrderItemBonusProQty: 4, OrderItemPrice: 2.1 });
  await t.open('sales-invoice', { featureCode: 'QTO' });
  expect(t.shown()).toContain('QUO1129');
});

test('a quotation of this device becomes an order without a network, or is rejected', async () => {
  const t = await visit();
  // Makes two quotations, for 10 and for 20: the first is ordered later, the second rejected.
  for (const quantity of ['1', '2']) {
    await t.open('sales-invoice', { featureCode: 'QUO' });
    await t.tap('item', 'Orange juice 200 ml');
    await tapAll(t, quantity, '0', 'ok', 'Next', 'Next', 'Next', 'yes');
  }
  // From here on nothing can be asked of the company, so the list, the rejection and the order
  // must all work from local rows.
  t.isOnline = false;
  await t.open('sales-invoice', { featureCode: 'QTO' });
  await t.tap('cancelPriceQuotation', 'QUO00006');
  await t.tap('yes');
  expect(t.shown()).not.toContain('QUO00006');
  await t.tap('quotation', 'QUO00005');
  await tapAll(t, 'Next', 'Next', 'Next', 'yes');

  const headers = await t.rows(
    'SELECT OrderNumber, OrderStatusID, DocumentNumber FROM bfruOrderHeader ORDER BY Id',
  );
  expect(headers.map(Object.values)).toEqual([
    ['QUO00005', 'A', null],
    ['QUO00006', 'L', null],
    ['ORD00031', 'A', 'QUO00005'],
  ]);
  // Only the order's outputs are left at "A". Those of the ordered quotation are at "C", although
  // its header stays at "A".
  const given = await t.rows('SELECT DocumentNumber, DocumentStatusID FROM bfruProOutput ORDER BY Id');
  expect(given.map(Object.values)).toEqual([
    ['QUO00005', 'C'],
    ['QUO00006', 'L'],
    ['ORD00031', 'A'],
  ]);
});

test.each([
  ['device', { OrderDiscountVal: 1.01 }],
  ['company', { OrderDiscountVal: 1.01 }],
  ['company', { OrderDiscountPer: 0.125 }],
])(
  'an order costs what was quoted, whatever the price of a carton and the discount: from the %s, %o',
  async (from, discount) => {
    const t = await visit({ OrderClassDiscountMode: 2, EnableUserDefineClassDiscount: 1 });
    // With a second price, the amount of a line need not be its first price times the quantity. An
    // order that multiplied anew could then differ from what was quoted.
    await t.rows('UPDATE bfrdPriceList SET PLModeID = 2, PListSellPrice2 = 9.5 WHERE ItemID = 1013');
    // A function, since opening another voucher brings another screen: a stored one would be out
    // of date.
    const screen = () => screenOf(t);
    await t.open('sales-invoice', { featureCode: 'QUO' });
    for (const item of ['Still water 600 ml', 'Fresh milk 1 L', 'Halva 250 g', 'Olive oil 250 ml']) {
      await t.type('searchtext', item);
      await t.tap('item', item);
      await tapAll(t, '1', 'ok');
    }
    await t.run(() => screen().voucher.change(discount));
    await t.tap('Next');
    // The number of pages before the summary depends on what is earned, so it taps on until it
    // gets there.
    while (screen().page?.name !== 'summary') await t.tap('Next');
    await tapAll(t, 'Next', 'yes');

    // Takes the newest header: first the quotation, and at the end, with the same query, the
    // order.
    const totals = 'SELECT OrderTotalVal, OrderQtyPriceVal FROM bfruOrderHeader ORDER BY Id DESC LIMIT 1';
    const quoted = await t.rows(totals);
    if (from === 'company') {
      // The upload has to come before the deletion, or the company would have nothing to send
      // back.
      await t.run(() => t.app.sync.fullUpload());
      for (const table of ['bfruOrderHeader', 'bfruOrderDetail', 'bfruProOutput']) {
        await t.rows(`DELETE FROM ${table}`);
      }
    }

    await t.open('sales-invoice', { featureCode: 'QTO' });
    await t.tap('quotation', 'QUO00005');
    await t.tap('Next');
    while (screen().page?.name !== 'summary') await t.tap('Next');
    await tapAll(t, 'Next', 'yes');
    expect(await t.rows(totals)).toEqual(quoted);
  },
);

test.each(['device', 'company'])(
  'points that were promised come with the order, also those that are only given twice a month: from the %s',
  async (from) => {
    const t = await visit();
    const screen = () => screenOf(t);
    await t.open('sales-invoice', { featureCode: 'QUO' });
    await t.run(() => screen().voucher.enter(screen().voucher.line(6041)!, 'Order', { ItemQty: 12 }));
    await tapAll(t, 'Next', 'Next', 'Next', 'yes');
    if (from === 'company') {
      await t.run(() => t.app.sync.fullUpload());
      const tables = ['bfruOrderHeader', 'bfruOrderDetail', 'bfruPromotionLoyaltyProgramPointOutput'];
      for (const table of tables) await t.rows(`DELETE FROM ${table}`);
    }
    await t.open('sales-invoice', { featureCode: 'QTO' });
    await t.tap('quotation', 'QUO00005');
    await tapAll(t, 'Next', 'Next', 'Next', 'yes');

    // Limited to the order's number, so that points stored under the quotation's number cannot
    // make the test pass.
    const points =
      "SELECT ProID, PointQty FROM bfruPromotionLoyaltyProgramPointOutput WHERE DocumentNumber = 'ORD00031' ORDER BY Id";
    expect((await t.rows(points)).map(Object.values)).toEqual([
      [4, 21],
      [5, 100],
    ]);
    const counted = 'SELECT PromotionRatio FROM bfrdAccumulatedPeriodPromotion';
    expect(await t.rows(counted)).toEqual([{ PromotionRatio: 2 }]);
  },
);

test.each(['device', 'company'])(
  'pieces that promotions give with a quotation are not given twice: from the %s',
  async (from) => {
    const t = await visit();
    const voucher = () => screenOf(t).voucher;
    await t.open('sales-invoice', { featureCode: 'QUO' });
    const meat = [...voucher().lines].find(({ IsCWItem, selling }) => IsCWItem && selling)!;
    const weight = meat.ItemCWNominalQty!;
    // Pieces and weight have to agree: two pieces are sold and one is given, at the nominal
    // weight.
    const entries = { ItemCWQty: 2, ItemQty: 2 * weight, ItemBonusCWQty: 1, BonusQty: weight };
    await t.run(() => voucher().enter(meat, 'Order', entries));
    await tapAll(t, 'Next', 'Next', 'yes');
    // Two of the three free pieces come from promotions.
    await t.rows(
      'UPDATE bfruOrderDetail SET OrderItemBonusTotalCWQty = 3, OrderItemBonusTotalQty = ?',
      3 * weight,
    );
    if (from === 'company') {
      await t.run(() => t.app.sync.fullUpload());
      for (const table of ['bfruOrderHeader', 'bfruOrderDetail']) await t.rows(`DELETE FROM ${table}`);
    }
    await t.open('sales-invoice', { featureCode: 'QTO' });
    await t.tap('quotation', 'QUO00005');
    // Only the one piece that was entered may come back as the salesman's own. With all three, the
    // two from promotions would be given again on top.
    expect(voucher().line(meat.ItemID)!.Order).toMatchObject(entries);
  },
);

test.each(['device', 'company'])(
  'an order shows the pictures of its quotation, which keeps them: from the %s',
  async (from) => {
    const t = await visit();
    await t.open('sales-invoice', { featureCode: 'QUO' });
    await t.tap('item', 'Still water 600 ml');
    await tapAll(t, '1', 'ok', 'MoreInfo', 'VoucherImages', 'TakePicture');
    await t.takePicture();
    await tapAll(t, 'Back', 'ok', 'Next', 'Next', 'yes');
    if (from === 'company') {
      await t.run(() => t.app.sync.fullUpload({ uploadImage: 1 }));
      for (const table of ['bfruOrderHeader', 'bfruVoucherPicturesData'])
        await t.rows(`DELETE FROM ${table}`);
    }
    const open = async () => {
      await t.open('sales-invoice', { featureCode: 'QTO' });
      await t.tap('quotation', 'QUO00005');
    };
    // Who leaves the order leaves the picture where it is.
    await open();
    // Leaves the order unsaved and opens it again, so the picture must have survived the first
    // attempt.
    await tapAll(t, 'backButton', 'backButton');
    await open();
    await tapAll(t, 'Next', 'Next', 'yes');
    await t.run(() => t.app.sync.fullUpload({ uploadImage: 1 }));
    const shown = await t.company.uploaded('bfruVoucherPicturesData');
    expect(shown.map(({ VoucherNumber }) => VoucherNumber)).toEqual(['QUO00005', 'ORD00031']);
    // Two records, one for each document, share one picture and a single file.
    expect(shown[0]!.PictureID).toBe(shown[1]!.PictureID);
    expect((await t.company.records).files()).toHaveLength(1);
  },
);

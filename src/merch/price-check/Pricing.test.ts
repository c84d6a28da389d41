/*
 * Plays whole price checks in a test app, from the taps of a merchandiser to the rows in the
 * database, the log and the upload. Each test starts its own app through inShop, which also begins
 * the visit, because a new check belongs to the customer who is being visited. After that, check
 * ticks and prices one row of the open list, and save takes the open check through its summary.
 * Later steps build on the documents that earlier ones have saved, so their order within a test
 * matters.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const MILK = 'Fresh milk 1 L';
const WATER = 'Still water 600 ml';

async function inShop(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya', settings });
  await t.visitCustomer();
  return t;
}

/** Ticks it; a price that is not known is asked for. */
async function check(t: TestApp, name: string, price = ''): Promise<void> {
  await t.type('searchtext', name);
  await t.tap('CheckBox', name);
  // The keypad opens by itself only where the tick leaves a row without a price, so a price is
  // passed only for such rows. '5.25' is tapped as 5, dot, 2, 5.
  for (const key of price) await t.tap(key === '.' ? 'dot' : key);
  if (price) await t.tap('ok');
}

async function save(t: TestApp): Promise<void> {
  // The first tap opens the summary, the second asks for the save and 'yes' agrees. If a ticked
  // row has no price, the first tap brings a message instead and the rest does not fit.
  await t.tap('Next');
  await t.tap('Next');
  await t.tap('yes');
}

const idOf = async (t: TestApp, name: string) =>
  (await t.rows('SELECT ItemID FROM bfrdItem WHERE ItemNameLan1 = ?', name))[0]!.ItemID;

/**
 * It is 0 when no customer is being visited.
 */
const visited = (t: TestApp): number => t.app.core.getIntSetting('VisitCustomerID', 0);

test('the prices that a merchandiser finds offline reach the company, with a line for each item', async () => {
  const t = await inShop();
  t.isOnline = false;
  await t.open('merch-pricing');
  await check(t, MILK, '5.25');
  // One price gives the other: 5.25 × 12 = 63.00 for the carton.
  expect(t.shown()).toMatch(/Fresh milk 1 L 5.25 \/pc 2013 63.00 \/ct/);
  await check(t, WATER, '3');
  // A second tick: it has no price tag after all.
  await t.tap('CheckBox', WATER);
  // Nothing is saved yet, and the screen is not opened again below: the check has to come back
  // with its ticks from what was kept at each change.
  await t.restart();
  await t.signIn('maya');

  await save(t);
  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  const CustomerID = visited(t);
  const document = { PricingType: 18, PricingNumber: 'PRC00001' };
  expect(await t.company.uploaded('bfruPricingHeader')).toMatchObject([
    { ...document, CustomerID, PricingStatusID: 'A' },
  ]);
  const lines = await t.company.uploaded('bfruPricingDetail');
  const lineOf = async (name: string) => {
    const id = await idOf(t, name);
    return lines.find(({ ItemID }) => ItemID === id);
  };
  const milk = await lineOf(MILK);
  const water = await lineOf(WATER);
  expect(milk).toMatchObject({ ...document, PricingUnit1: 5.25, PricingUnit2: 63 });
  // A line tells two cases apart: 0 is an item without a price tag, -1 one that nobody looked at.
  expect(water).toMatchObject({ PricingUnit1: 0, PricingUnit2: 0, PricingUnit3: 0, PricingUnit4: 0 });
  const others = lines.filter((line) => line !== milk && line !== water);
  // On an empty list the check with every below would pass without proving anything.
  expect(others.length).toBeGreaterThan(10);
  expect(others.every(({ PricingUnit1, PricingUnit4 }) => PricingUnit1 === -1 && PricingUnit4 === -1)).toBe(
    true,
  );
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 390')).toEqual([
    { HHLogTransNumber: 'PRC00001' },
  ]);
  expect(await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE _LastPricingDate IS NOT NULL')).toEqual([
    { CustomerID },
  ]);

  // The next time whoever only passes a price has not checked it; a tick says that it is still the same.
  await t.open('merch-pricing');
  await t.type('searchtext', 'milk');
  const [{ ItemUnitBarcode1 }] = (await t.rows(
    'SELECT ItemUnitBarcode1 FROM bfrdItem WHERE ItemNameLan1 = ?',
    MILK,
  )) as [{ ItemUnitBarcode1: string }];
  await t.scan(ItemUnitBarcode1);
  // Passes milk unchanged and enters 4 for the row after it. Only that row counts as checked,
  // while milk still shows the price of the last time.
  for (const key of ['down', '4', 'ok']) await t.tap(key);
  expect(t.shown()).toMatch(/Last time 5.25 \/pc .* Checked 1 \/ /);
  await t.tap('Next');
  // A scan in the summary leads back to the list and opens the keypad of the item.
  await t.scan(ItemUnitBarcode1);
  expect(t.shown()).toMatch(/Price in the shop .* Piece 5.25/);
  await t.tap('cancel');
  await check(t, MILK);
  expect(t.shown()).toMatch(/Fresh milk 1 L 5.25 \/pc 2013 63.00 \/ct/);
});

test('what is ticked without a price, and what is left out where all is wanted, holds the check back and is shown', async () => {
  const t = await inShop({ MustCheckAllItemsInPricing: 2 });
  await t.open('merch-pricing');
  await check(t, MILK);
  // Closes the keypad without a price, so milk stays ticked but unpriced.
  await t.tap('ok');
  await t.type('searchtext', '');
  await t.tap('Next');
  // A ticked row without a price is reported before one that was left out, even though both are
  // present here.
  expect(t.message()).toBe('ZeroPrice');
  await t.tap('ok');
  // After the message the keypad of milk is open, so the digit goes there.
  await t.tap('5');
  await t.tap('ok');
  await t.tap('Next');
  expect(t.message()).toBe('CheckAllItems');
  await t.tap('ok');
  // The first that is missing is open.
  await t.tap('9');
  await t.tap('ok');
  expect(t.shown()).toMatch(/Checked 2 \/ \d+/);
});

test('a check that is corrected after the visit stays with its shop, until the company has it', async () => {
  const t = await inShop();
  const CustomerID = visited(t);
  await t.open('merch-pricing');
  await check(t, MILK, '5.25');
  await save(t);
  const made = 'VisitNo, JourneyNo, PricingDate, PricingFiscDate';
  const [before] = await t.rows(`SELECT ${made} FROM bfruPricingHeader`);
  await t.run(() => t.app.customer.exitCustomer());
  // From here on the shop can come only from the saved check, not from a visit.
  expect(visited(t)).toBe(0);

  const saved = { PricingType: 18, PricingNumber: 'PRC00001', PricingSerial: 1 };
  await t.open('merch-pricing', saved);
  await t.type('searchtext', MILK);
  // Tapping the row opens its keypad. Ticking it would be a second tick, which means that there is
  // no price tag.
  await t.tap('item', MILK);
  for (const key of ['5', 'dot', '4', 'ok']) await t.tap(key);
  await save(t);
  // A correction keeps the number, the customer, and the visit and dates of the first save.
  expect(await t.rows(`SELECT PricingNumber, CustomerID, ${made} FROM bfruPricingHeader`)).toEqual([
    { PricingNumber: 'PRC00001', CustomerID, ...before },
  ]);
  // He was not in a shop again.
  expect(
    await t.rows('SELECT CustomerID, _LastPricingDate FROM bfrdCustomer WHERE _LastPricingDate > 0'),
  ).toEqual([{ CustomerID, _LastPricingDate: before!.PricingDate }]);
  const logged = 'SELECT HHLogCustomCharField1 AS customer FROM bfruHHUserLog WHERE HHActionID = 390';
  // Each of the two saves leaves a log line, both with the shop, although the second was made
  // outside a visit.
  expect(await t.rows(logged)).toEqual(Array(2).fill({ customer: String(CustomerID) }));
  // The corrected line replaces the old one, and the carton follows the new price: 5.40 × 12 =
  // 64.80.
  expect(await t.rows('SELECT ItemID, PricingUnit2 FROM bfruPricingDetail WHERE PricingUnit1 > 0')).toEqual([
    { ItemID: await idOf(t, MILK), PricingUnit2: 64.8 },
  ]);

  // Without a number it is the last one of a customer.
  await t.open('merch-viewpricing', { CustomerID: CustomerID + 1 });
  expect(t.message()).toBe('NoPricing');
  await t.tap('ok');
  await t.open('merch-viewpricing', { CustomerID });
  expect(t.shown()).toMatch(/^Price check PRC00001 .* Fresh milk 1 L 5.40 \/pc 2013 64.80 \/ct Edit$/);

  await t.open('merch-pricing', saved);
  await check(t, WATER, '1');
  // The upload comes while the correction is already open, so it is the save that must notice it,
  // not the opening.
  await t.run(() => t.app.sync.fullUpload());
  await save(t);
  expect(t.message()).toBe('VoucherIsUploaded');
});

test('where the company looks at categories, their prices are those of the units that all items share', async () => {
  const t = await inShop({ PricingItemCategoryLevel: 2 });
  await t.open('merch-pricing');
  await check(t, 'Water', '2');
  await save(t);
  const lines = await t.rows(
    'SELECT CategoryLevelNo, PricingUnit1 FROM bfruPricingCategoryDetail ORDER BY PricingUnit1 DESC',
  );
  expect(lines[0]).toEqual({ CategoryLevelNo: 2, PricingUnit1: 2 });
  // As with items, a category that nobody looked at is saved with -1.
  expect(lines[1]).toEqual({ CategoryLevelNo: 2, PricingUnit1: -1 });
  expect(await t.rows('SELECT Id FROM bfruPricingDetail')).toEqual([]);
  await t.open('merch-viewpricing', { PricingType: 18, PricingNumber: 'PRC00001' });
  expect(t.shown()).toContain('Water and juices 2.00 /pc');

  // With no item left to ask about there is no category row either, and the screen refuses to
  // open.
  await t.rows('UPDATE bfrdItem SET ViewIndistribution = 0');
  await t.open('merch-pricing');
  expect(t.message()).toBe('NoResult');
});

test('a note about the customer holds the check back, one about another does not; what is entered is not lost by a slip', async () => {
  const t = await inShop();
  const CustomerID = visited(t);
  const note = 'UPDATE bfrdNote SET RestrictionPricing = 1, CustomerID = ?';
  await t.rows(note, CustomerID + 1);
  await t.open('merch-pricing');
  await t.tap('backButton');
  await t.rows(note, CustomerID);
  // Not awaited yet, because the opening is held until the approval on the next line is given.
  const opened = t.open('merch-pricing');
  await t.approve('ALLOWPRICING');
  await opened;

  await check(t, MILK, '5');
  await t.tap('backButton');
  // Now that a price is entered, going back asks first instead of closing.
  expect(t.message()).toBe('CancelPricing');
});

test('what the company has stopped to ask about stays in the check where it was found', async () => {
  const t = await inShop();
  await t.open('merch-pricing');
  await check(t, MILK, '5.25');
  await save(t);
  await t.rows('UPDATE bfrdItem SET ViewIndistribution = 0 WHERE ItemNameLan1 = ?', MILK);
  await t.open('merch-pricing', { PricingType: 18, PricingNumber: 'PRC00001' });
  await check(t, WATER, '1');
  await save(t);
  const found = 'SELECT PricingUnit1 FROM bfruPricingDetail WHERE PricingUnit1 > 0 ORDER BY 1';
  // Milk is no longer offered, but its row is added again from the saved check, so saving anew
  // does not drop its 5.25.
  expect(await t.rows(found)).toEqual([{ PricingUnit1: 1 }, { PricingUnit1: 5.25 }]);
});

test('a check that is corrected in a later visit counts there, as long as it is not cancelled', async () => {
  const t = await inShop({ MustMakePricing: 3 });
  await t.open('merch-pricing');
  await check(t, MILK, '5.25');
  await save(t);
  const leave = () => t.run(() => t.app.customer.exitCustomer());
  await leave();
  await t.wait(60_000);
  await t.visitCustomer();
  await t.open('merch-pricing', { PricingType: 18, PricingNumber: 'PRC00001' });
  await check(t, WATER, '1');
  await save(t);
  await t.open('merch-viewmerch');
  await t.tap('Delete');
  await t.tap('yes');
  await leave();
  // The only check is deleted, so nothing meets the demand for one and leaving is held back.
  expect(t.message()).toBe('MustMakePricing');
});

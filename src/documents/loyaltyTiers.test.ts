/*
 * Checks in a started test app how customerLoyaltyProgramTierUpgrade raises a customer's tier, and
 * by plain calls which day pointExpiry returns. The tests of tiers take one path: start replaces
 * the loyalty tables, raise runs the upgrade inside the saving of a document, and the tables are
 * then read back. The makers of rows share one customer and one programme, so a test names only
 * what differs.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { pointExpiry } from '../core/product/loyaltyPoints.ts';
import type { SaveObject } from '../data/database/Transaction.ts';
import { customerLoyaltyProgramTierUpgrade } from './loyaltyTiers.ts';

const CustomerID = 1;
/**
 * The ids are also positions: tier finds its name at id - 1, so GOLD, 2, takes the second one.
 */
const SILVER = 1;
const GOLD = 2;
const PLATINUM = 3;

/**
 * Without an end it stays open. It accepts no decimals, which is why the 20.7 extra points of a
 * tier are expected as 20.
 */
const programme = {
  LoyaltyProgramID: 1,
  LoyaltyProgramDescLan1: 'Palm points',
  LoyaltyProgramIsActive: 1,
  LoyaltyProgramFromDate: '20250101000000000',
  LoyaltyProgramToDate: null,
  LoyaltyProgramAcceptDecimal: 0,
  LoyaltyProgramExpiryCalculationTypeID: 1,
};
const tier = (LoyaltyProgramTierID: number, from: number, to: number, more: object = {}) => ({
  LoyaltyProgramTierID,
  LoyaltyProgramID: 1,
  LoyaltyProgramTierDescLan1: ['Silver', 'Gold', 'Platinum'][LoyaltyProgramTierID - 1],
  LoyaltyProgramTierPointFrom: from,
  LoyaltyProgramTierPointTo: to,
  LoyaltyProgramTierIsActive: 1,
  LoyaltyProgramTierPointValue: 0.5,
  LoyaltyProgramTierUpgradeExtraPointValue: 20.7,
  ...more,
});
/**
 * The ranges join without a gap, so 499 and 500 points, or 999 and 1000, lie on either side of a
 * border.
 */
const tiers = [tier(SILVER, 0, 499), tier(GOLD, 500, 999), tier(PLATINUM, 1000, 5000)];
const member = {
  CustomerID,
  LoyaltyProgramID: 1,
  LoyaltyProgramTierID: SILVER,
  LoyaltyProgramCustomerEnrollmentDate: '20250101000000000',
  LoyaltyProgramCustomerIsActive: 1,
  LoyaltyProgramTierUpdateDate: null,
};
/**
 * PointValue follows the 0.5 of the tier: 500 points are worth 250. It is worked out from PointQty
 * alone, so a value changed through more does not alter it.
 */
const points = (PointQty: number, more: object = {}) => ({
  PointTransactionID: crypto.randomUUID(),
  CustomerID,
  LoyaltyProgramID: 1,
  LoyaltyProgramTierID: SILVER,
  LoyaltyProgramTierPointValue: 0.5,
  DocumentTypeID: 4,
  DocumentNumber: 'INV1',
  PointQty,
  PointValue: PointQty / 2,
  PointTransactionDate: '20250601000000000',
  PointTransactionFiscDate: '20250601000000000',
  RefPointTransactionID: null,
  ...more,
});
/**
 * What makes a row count as spent is that it refers to another. The id is random and belongs to no
 * row here.
 */
const spent = { RefPointTransactionID: crypto.randomUUID() };

/** A company with this customer alone. */
async function start(rows: SaveObject) {
  const t = await startTestApp({ user: 'sami' });
  // A table given by the test replaces the default one whole; rows are not merged. A test that
  // changes one tier has to list the others it needs.
  const all: SaveObject = {
    bfrdLoyaltyProgram: [programme],
    bfrdLoyaltyProgramTier: tiers,
    bfrdLoyaltyProgramCustomer: [member],
    ...rows,
  };
  await t.app.data.transaction(async (tx) => {
    // The balance has no default rows and is named separately, so that points of the demo data
    // cannot count in a test that gives none. All tables are emptied before anything is inserted.
    for (const table of [...Object.keys(all), 'bfrdLoyaltyProgramCustomerPointBalance'])
      await tx.deleteData({ [table]: {} });
    await tx.insertData(all);
  });
  return t;
}
const raise = (t: TestApp) =>
  t.run(() =>
    t.app.tolka.saveDocument(async (tx, save) => {
      await customerLoyaltyProgramTierUpgrade(t.app, tx, save, CustomerID);
      return true;
    }),
  );
/**
 * Needs no condition, because start leaves a single member in the table.
 */
const tierNow = async (t: TestApp) =>
  (await t.rows<{ id: number }>('SELECT LoyaltyProgramTierID AS id FROM bfrdLoyaltyProgramCustomer'))[0]?.id;

// The sums decide: 400 + 599 = 999 is still Gold, and 1000 goes from Silver straight to Platinum.
// Spending 100 of 500 leaves the 500 that count, but a row of document type 10 is taken off: 500 -
// 1 = 499, one short of Gold.
test.each<[string, SaveObject, number]>([
  ['one point is missing', { bfrdLoyaltyProgramCustomerPointBalance: [points(499)] }, SILVER],
  ['just enough', { bfrdLoyaltyProgramCustomerPointBalance: [points(500)] }, GOLD],
  ['the most for it', { bfrdLoyaltyProgramCustomerPointBalance: [points(400), points(599)] }, GOLD],
  ['one tier is left out', { bfrdLoyaltyProgramCustomerPointBalance: [points(1000)] }, PLATINUM],
  ['nobody falls', { bfrdLoyaltyProgramCustomer: [{ ...member, LoyaltyProgramTierID: GOLD }] }, GOLD],
  [
    'what he has spent he has had',
    { bfrdLoyaltyProgramCustomerPointBalance: [points(500), points(-100, spent)] },
    GOLD,
  ],
  [
    'what he has given back he has not',
    { bfrdLoyaltyProgramCustomerPointBalance: [points(500), points(-1, { ...spent, DocumentTypeID: 10 })] },
    SILVER,
  ],
  [
    'the programme is over',
    {
      bfrdLoyaltyProgram: [{ ...programme, LoyaltyProgramToDate: '20250801000000000' }],
      bfrdLoyaltyProgramCustomerPointBalance: [points(500)],
    },
    SILVER,
  ],
  [
    'a tier that nobody gets any more',
    {
      bfrdLoyaltyProgramTier: [tiers[0]!, tier(GOLD, 500, 999, { LoyaltyProgramTierIsActive: 0 })],
      bfrdLoyaltyProgramCustomerPointBalance: [points(500)],
    },
    SILVER,
  ],
])('which tier a customer is in: %s', async (_, rows, expected) => {
  const t = await start(rows);
  await raise(t);
  expect(await tierNow(t)).toBe(expected);
});

test('the points for it are whole, last, and are given once, also after a download', async () => {
  const t = await start({ bfrdLoyaltyProgramCustomerPointBalance: [points(500)] });
  await raise(t);
  expect(t.shown()).toContain('New loyalty level: Gold The customer gets 20 points');
  await t.tap('ok');
  // 20.7 is cut to 20 points, worth 20 × 0.5 = 10. They carry the new tier, not the one he had
  // when he earned the 500.
  const given = { PointQty: 20, PointValue: 10, LoyaltyProgramTierID: GOLD, DocumentTypeID: 0 };
  // The quantity tells the reward from the 500 points he began with.
  const rewards = () => t.rows('SELECT * FROM bfrdLoyaltyProgramCustomerPointBalance WHERE PointQty = 20');
  expect(await rewards()).toMatchObject([given]);
  expect(await t.rows('SELECT * FROM bfruLoyaltyProgramPointTransaction')).toMatchObject([given]);

  // The company has sent him again before it has heard of it.
  await t.app.data.transaction(async (tx) => {
    // Only the member goes back to Silver; the reward and the 500 points stay. The second raise
    // therefore meets a customer who is due for Gold but has been paid for it.
    await tx.deleteData({ bfrdLoyaltyProgramCustomer: {} });
    await tx.insertData({ bfrdLoyaltyProgramCustomer: [member] });
    await t.app.tolka.countWaitingWork(tx, ['bfrdLoyaltyProgramCustomer']);
  });
  await raise(t);
  // The list holds exactly one reward, so a second one would fail here even if it were equal.
  expect([await tierNow(t), await rewards()]).toEqual([GOLD, [expect.objectContaining(given)]]);
  expect(t.message()).toBeUndefined();
});

// 0.9 comes to no whole point: he still rises to Gold, but no message appears and no row of points
// is written.
test('a tier without points for it is no news', async () => {
  const bfrdLoyaltyProgramTier = [
    tiers[0]!,
    tier(GOLD, 500, 999, { LoyaltyProgramTierUpgradeExtraPointValue: 0.9 }),
  ];
  const t = await start({
    bfrdLoyaltyProgramTier,
    bfrdLoyaltyProgramCustomerPointBalance: [points(500)],
  });
  await raise(t);
  expect([await tierNow(t), t.message()]).toEqual([GOLD, undefined]);
  expect(await t.rows('SELECT * FROM bfruLoyaltyProgramPointTransaction')).toEqual([]);
});

// He starts in both tables, and a single row is expected afterwards: the waiting one is changed,
// not joined by another. It stays inactive and is marked as not uploaded.
test('the company hears of who has risen, also of a member who has left', async () => {
  const left = { ...member, LoyaltyProgramCustomerIsActive: 0 };
  const t = await start({
    bfrdLoyaltyProgramCustomer: [left],
    bfruLoyaltyProgramCustomer: [left],
    bfrdLoyaltyProgramCustomerPointBalance: [points(500)],
  });
  await raise(t);
  expect(await t.rows('SELECT * FROM bfruLoyaltyProgramCustomer')).toMatchObject([
    { CustomerID, LoyaltyProgramTierID: GOLD, LoyaltyProgramCustomerIsActive: 0, _IsUploaded: 0 },
  ]);
});

/** Days are 1 and months 2 for points, the other way round for the periods of a tier. */
test.each<[string, number, object, string | null]>([
  ['never', 1, {}, '23270131'],
  ['after days', 2, { LoyaltyProgramExpiryTypeID: 1 }, '20270302'],
  [
    'after months, at the end of a short one',
    2,
    { LoyaltyProgramExpiryTypeID: 2, LoyaltyProgramExpiryTypeValue: 1 },
    '20270228',
  ],
  ['years after the programme', 3, { LoyaltyProgramExpiryTypeID: 3 }, '20570601'],
  [
    'after a programme without an end',
    3,
    { LoyaltyProgramToDate: null, LoyaltyProgramExpiryTypeID: 3 },
    null,
  ],
  ['with the third period of a tier', 4, {}, '20270401'],
  ['nobody says', 0, {}, null],
])('when points expire: %s', (_, LoyaltyProgramExpiryCalculationTypeID, more, expected) => {
  // Counted from 31 January 2027: 30 days end on 2 March, one month on 28 February, and "never"
  // means 300 years on. Thirty years after the programme's end give 1 June 2057. Periods of three
  // months from 1 July 2026 put that day in the third, which ends on 1 April 2027. The calculation
  // type comes after more, so the column of the table wins.
  const expiry = pointExpiry(
    {
      LoyaltyProgramToDate: '20270601000000000',
      LoyaltyProgramExpiryTypeID: null,
      LoyaltyProgramExpiryTypeValue: 30,
      LoyaltyProgramTierPeriodTypeID: 1,
      LoyaltyProgramTierPeriodTypeValue: 3,
      LoyaltyProgramTierPeriodStartDate: '20260701000000000',
      ...more,
      LoyaltyProgramExpiryCalculationTypeID,
    },
    new Date(2027, 0, 31),
  );
  // Only the day is compared, not the time; a missing expiry counts as null.
  expect(expiry?.slice(0, 8) ?? null).toBe(expected);
});

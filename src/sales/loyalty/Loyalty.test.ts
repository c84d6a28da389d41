/*
 * Checks loyalty programmes through the running app: joining one, who is allowed to join, rising
 * to a higher tier with a sale, and the figures for the way to the next tier. Most tests act as
 * the salesman would, by tapping, and then compare three things: what is shown, what the device's
 * tables hold and what the company has received. The last group opens the points screen with a
 * made-up programme and reads its controller directly.
 */
import { describe, expect, test } from 'vitest';
import { RISING_PLACE } from '../../../sandbox/demo/loyaltyProgrammes.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { CustomerProgramme } from '../../core/product/loyaltyPoints.ts';
import type { LoyaltyProgramPointController } from './sales-loyaltyprogrampoint.ts';

/**
 * Starts the app with a device that reports its location as on and gives a fixed position, then
 * visits a customer, whose card is where joining begins.
 */
async function atCustomer(settings: Record<string, number | undefined> = {}) {
  const readPosition = async () => ({ latitude: 24.7, longitude: 46.7, accuracy: 10 });
  const t = await startTestApp({
    user: 'sami',
    settings,
    device: { isLocationOn: async () => true, readPosition },
  });
  await t.visitCustomer();
  return t;
}

/**
 * Sorted by programme, because the tests compare the rows as an exact list. The customer is the
 * one being visited at that moment.
 */
const members = (t: TestApp) =>
  t.rows(`SELECT LoyaltyProgramID, LoyaltyProgramTierID FROM bfrdLoyaltyProgramCustomer
    WHERE CustomerID = ${t.app.core.getIntSetting('VisitCustomerID')} ORDER BY LoyaltyProgramID`);

test('a customer joins a programme from his card, once, though the first answer was lost', async () => {
  const t = await atCustomer();
  const before = await members(t);
  await t.tap('RegistCustomer');
  await t.tap('registration'); // nothing is chosen yet, so that comes first
  await t.pick('Coffee club');
  await t.tap('ok');
  // The first attempt ends without an answer, so the device cannot know whether it counted. It has
  // to say that nothing is registered and leave its own table as it was.
  t.company.fail('customerLoyaltyRegistration', 'lose');
  await t.tap('registration');
  await t.tap('yes');
  expect(t.shown()).toContain('Not registered yet');
  expect(await members(t)).toEqual(before);

  await t.tap('tryAgain');
  expect(t.message()).toBe('LoyaltyRegistered');
  await t.tap('ok');
  expect(t.shown()).toContain('Coffee club 0 points');
  expect(t.shown()).not.toContain('Join a loyalty');
  const joined = [...before, { LoyaltyProgramID: 2, LoyaltyProgramTierID: 3 }];
  expect(await members(t)).toEqual(joined);
  // Two attempts were made, yet the company may hold one row only: trying again must not join the
  // customer twice.
  expect(await t.company.uploaded('bfruLoyaltyProgramCustomer')).toHaveLength(1);
  // A full sync afterwards must neither drop the new membership nor bring it in a second time.
  await t.run(() => t.app.sync.fullSync());
  expect(await members(t)).toEqual(joined);
});

test('what the company refuses is not taken for done', async () => {
  const t = await atCustomer();
  await t.tap('RegistCustomer');
  await t.tap('edit');
  await t.pick('Coffee club');
  await t.tap('ok');
  // Unlike a lost answer this is a clear no, and it too has to end as not registered.
  t.company.fail('customerLoyaltyRegistration', 'refuse:OwnerNotAssigned');
  await t.tap('registration');
  await t.tap('yes');
  expect(t.shown()).toContain('Not registered yet');
});

test('who has enough points rises with the next sale that changes them, and the company hears of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  // The customer is looked up by his place in today's route, since the demo data puts the one who
  // is about to rise there.
  const [rising] = await t.rows<{ name: string }>(
    'SELECT CustomerDescLan1 AS name FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerSequence = ?',
    RISING_PLACE,
  );
  await t.visitCustomer(rising!.name);
  await t.open('sales-invoice');
  await t.enter('Dispenser cleaning', 1);
  await t.tap('Next');
  await t.tap('Payment');
  await t.tap('PaymentType', 'Loyalty points');
  // Paying 5 shows up as 100 points spent, the same 100 that is uploaded below as -100.
  for (const key of ['5', 'ok', 'Confirm']) await t.tap(key);
  expect(t.shown()).toContain('Points spent: 100');
  await t.tap('yes');
  expect(t.shown()).toContain('New loyalty level: Gold');
  await t.tap('ok');
  // The list is compared exactly, so the new tier has to replace the old one and not stand beside
  // it.
  const gold = [{ LoyaltyProgramID: 1, LoyaltyProgramTierID: 2 }];
  expect(await members(t)).toEqual(gold);
  await t.run(() => t.app.sync.fullSync());
  expect(await members(t)).toEqual(gold);
  // The sale makes two entries, 100 points spent and 20 earned, and the earned ones already carry
  // the new tier. Only the fields named here are compared.
  expect(await t.company.uploaded('bfruLoyaltyProgramPointTransaction')).toMatchObject([
    { PointQty: -100 },
    { PointQty: 20, LoyaltyProgramTierID: 2 },
  ]);
});

describe('the company decides who may join', () => {
  // A setting that is missing has to work like the one that forbids it.
  test.each([
    ['nobody unless it says so', undefined, 'NotAllowLoyaltyReg'],
    ['nobody', 2, 'NotAllowLoyaltyReg'],
  ])('%s', async (_, AllowCustomerLoyaltyRegistration, message) => {
    // The card does not offer joining, but the screen can also be opened by its name, so it has to
    // refuse by itself.
    const t = await atCustomer({ AllowCustomerLoyaltyRegistration });
    expect(t.shown()).not.toContain('Join a loyalty');
    await t.open('sales-loyaltyregistration');
    expect(t.message()).toBe(message);
  });

  test('a supervisor allows it', async () => {
    const t = await atCustomer({ AllowCustomerLoyaltyRegistration: 3 });
    // With this value the card does offer joining, and the approval is asked for before the
    // programmes are shown.
    await t.tap('RegistCustomer');
    await t.approve('AllowLoyaltyReg');
    expect(t.shown()).toContain('Choose programmes');
  });
});

describe('the way to the next tier', () => {
  const FIRST = '20260202000000000';
  // The next tier is reached at 500 points: with 250 there are 250 left, which is 50 percent. The
  // period lasts one month, so a start on 2 February runs to 2 March, which is still in time. A
  // start on 31 January ended with 28 February, as that month has no 31st, and then there is no
  // next tier to reach.
  test.each<[string, number, string, object | undefined]>([
    ['none collected yet', 0, FIRST, { remaining: 500, percent: 0, reachBy: '20260302000000000' }],
    ['half of it', 250, FIRST, { remaining: 250, percent: 50 }],
    ['he is at the top', 500, FIRST, undefined],
    ['a month after 31 January was two days ago', 0, '20260131000000000', undefined],
  ])('%s', async (_, PointQty, LoyaltyProgramTierPeriodStartDate, expected) => {
    const t = await startTestApp({ user: 'sami' });
    // Only some fields of a programme are filled in, which is why the cast is needed.
    const LoyaltyProgram = {
      LoyaltyProgramID: 1,
      LoyaltyProgramTierID: 1,
      LoyaltyProgramTierPeriodTypeID: 1,
      LoyaltyProgramTierPeriodTypeValue: 1,
      LoyaltyProgramTierPeriodStartDate,
      PointQty,
    } as CustomerProgramme;
    await t.open('sales-loyaltyprogrampoint', { LoyaltyProgram });
    const { nextTier } = t.app.core.activePanel as LoyaltyProgramPointController;
    // Only the fields given in a case are compared, so the one with 250 points says nothing about
    // the day.
    if (expected) expect(nextTier).toMatchObject(expected);
    else expect(nextTier).toBeUndefined();
  });
});

/*
 * Runs the screen for customer positions in a test app with a simulated device, and checks what
 * ends up in the database. The setting ChangeCustomerGpsLocation differs from test to test: 1
 * refuses entry, 4 asks for an approval, and 5 records a position without changing the customer's
 * own record. Each test taps through the screen and then reads the tables.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { CustomerGpsController } from './tolka-customergps.ts';

/**
 * The device reports this position at every reading, so a saved value can be compared with it
 * exactly.
 */
const HERE = { latitude: 24.7, longitude: 46.7 };

async function openScreen(mode: number) {
  const t = await startTestApp({
    user: 'sami',
    settings: { ChangeCustomerGpsLocation: mode },
    device: { isLocationOn: async () => true, readPosition: async () => HERE },
  });
  await t.open('tolka-customergps');
  return t;
}

const screenOf = (t: Awaited<ReturnType<typeof openScreen>>) =>
  t.app.core.getViewController('tolka-customergps') as CustomerGpsController;

test('the company may keep salesmen from it, or ask for an approval first', async () => {
  // The one panel left shows that the refused screen was not opened on top.
  const refused = await openScreen(1);
  expect([refused.message(), refused.app.core.panels.length]).toEqual(['NoPrivilegeToAccess', 1]);

  const t = await openScreen(4);
  await t.approve('CHNGCUSCOORD', 'New map');
  const { CustomerID } = screenOf(t).customerStore.rows[0]!;
  // The same customer is moved twice, to 24.7 and then 24.71. Both saves must leave a row of their
  // own, so the second may not replace the first.
  for (let round = 0; round < 2; round++) {
    await t.tap('customer');
    await t.wait(1000);
    const { choice } = screenOf(t);
    await t.run(() => choice!.moved({ latitude: 24.7 + round / 100, longitude: 46.71 }));
    await t.tap('save');
  }
  expect(await t.rows('SELECT Latitude FROM bfruCustomerlocation WHERE CustomerID = ?', CustomerID)).toEqual([
    { Latitude: 24.7 },
    { Latitude: 24.71 },
  ]);
  // One approval covers both rounds, yet each save records its reason.
  expect(await t.rows('SELECT Id FROM bfruACReason')).toHaveLength(2);
  expect(await t.rows('SELECT Latitude FROM bfrdCustomer WHERE CustomerID = ?', CustomerID)).toEqual([
    { Latitude: 24.71 },
  ]);
});

test('a position belongs to its customer, and what was not moved is not saved', async () => {
  const t = await openScreen(5);
  const [first, second] = screenOf(t).customerStore.rows;
  const names = [first!, second!].map(({ CustomerDescLan1 }) => CustomerDescLan1!);
  // Opens one customer, goes back, then saves the next without moving anything: no row may appear.
  await t.tap('customer', names[0]);
  await t.tap('backButton');
  await t.tap('customer', names[1]);
  await t.tap('save');
  expect(await t.rows('SELECT Id FROM bfruCustomerlocation')).toEqual([]);

  // Now the first customer is moved but abandoned, and the second gets the current position. Both
  // positions are HERE, so it is the CustomerID that proves nothing was carried over.
  await t.tap('customer', names[0]);
  await t.wait(1000);
  await t.run(() => screenOf(t).choice!.moved(HERE));
  await t.tap('backButton');
  await t.tap('yes');
  await t.tap('customer', names[1]);
  await t.tap('current');
  await t.tap('save');
  expect(await t.rows('SELECT CustomerID, Latitude FROM bfruCustomerlocation')).toEqual([
    { CustomerID: second!.CustomerID, Latitude: HERE.latitude },
  ]);
  // The company decides about it first.
  const [stored] = await t.rows('SELECT Latitude FROM bfrdCustomer WHERE CustomerID = ?', second!.CustomerID);
  expect(stored!.Latitude).not.toBe(HERE.latitude);
});

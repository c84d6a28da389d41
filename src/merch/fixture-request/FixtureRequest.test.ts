/*
 * Plays a user who asks for fixtures in a shop, by tapping keys in a started test app, and then
 * compares messages, local rows and what the company has received. Each test starts an app of its
 * own, so the first request saved in it is FXR00001. The quantities pass from the keys through the
 * controller into the header and detail tables, and reach the company only with a synchronisation.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

const FRIDGE = 'Drinks fridge';
const PARASOL = 'Parasol';

async function inShop(): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  return t;
}

/**
 * The setting gives 0 where no customer is visited. The tests read it while the visit runs, to
 * compare it later with the saved CustomerID.
 */
const visited = (t: TestApp): number => t.app.core.getIntSetting('VisitCustomerID', 0);

/**
 * Sorted by ItemID, so that the expected rows do not depend on the order in which they were
 * written.
 */
const lines = (t: TestApp) =>
  t.rows('SELECT ItemID, FixtureRequestQty FROM bfruFixtureRequestDetail ORDER BY ItemID');

test('what a customer wants to be lent outlives a killed app, and reaches the company whatever was searched for last', async () => {
  const t = await inShop();
  const CustomerID = visited(t);
  await t.open('merch-fixturerequest');
  await t.tap('ItemQtyAdd', FRIDGE);
  await t.tap('item', PARASOL);
  await tapAll(t, '1', '2', 'ok');
  // The keypad has set 12 parasols and this takes one away: 11, which with the one fridge makes
  // the 12 pieces of the question below.
  await t.tap('ItemQtyMinus', PARASOL);
  await t.restart();
  await t.signIn('maya');
  // The search matches neither fixture, but the total is summed over all fixtures and not over the
  // rows on the screen.
  await t.type('searchtext', 'coffee');
  await tapAll(t, 'Next');
  expect(t.shown()).toContain('Ask for 12 pieces?');
  await t.tap('yes');

  await t.run(() => t.app.sync.fullSync());
  const document = { FixtureRequestType: 128, FixtureRequestNumber: 'FXR00001', CustomerID };
  expect(await t.company.uploaded('bfruFixtureRequestHeader')).toMatchObject([
    { ...document, FixtureRequestStatusID: 'A', FixtureRequestNote: null },
  ]);
  expect(await t.company.uploaded('bfruFixtureRequestDetail')).toMatchObject([
    { ...document, ItemID: 9001, ItemUnitListID: 1, FixtureRequestQty: 1 },
    { ...document, ItemID: 9004, FixtureRequestQty: 11 },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 395')).toEqual([
    { HHLogTransNumber: 'FXR00001' },
  ]);
});

test('it is corrected and cancelled after the visit, for the same customer and under its number, until the company has it', async () => {
  const t = await inShop();
  const CustomerID = visited(t);
  await t.open('merch-fixturerequest');
  await t.tap('ItemQtyAdd', FRIDGE);
  await tapAll(t, 'Next', 'yes');
  await t.run(() => t.app.customer.exitCustomer());

  await t.open('merch-viewmerch');
  await tapAll(t, 'Edit', 'Next');
  // Next can be tapped because one piece is still wanted, but nothing differs from the saved
  // request, so a message comes in place of the question.
  expect(t.message()).toBe('FixtureRequestNotChanged');
  await t.tap('ok');
  await t.tap('ItemQtyMinus', FRIDGE);
  await t.tap('Next');
  // With no piece left, the change itself is what lets the user go on. There is no note either, so
  // the total reads as 0 pieces.
  expect(t.shown()).toContain('Ask for 0 pieces?');
  await t.tap('no');
  await t.tap('ItemQtyAdd', PARASOL);
  await tapAll(t, 'Next', 'yes');
  expect(await t.rows('SELECT FixtureRequestNumber, CustomerID FROM bfruFixtureRequestHeader')).toEqual([
    { FixtureRequestNumber: 'FXR00001', CustomerID },
  ]);
  // The fridge stands at 0 and so is not among the wanted fixtures: its former line is gone, while
  // the header has kept its number.
  expect(await lines(t)).toEqual([{ ItemID: 9004, FixtureRequestQty: 1 }]);

  await t.tap('View');
  expect(t.shown()).toMatch(/Parasol 1 FX-4/);
  await tapAll(t, 'backButton', 'Delete', 'yes');
  expect(await t.rows('SELECT FixtureRequestStatusID AS status FROM bfruFixtureRequestHeader')).toEqual([
    { status: 'C' },
  ]);
});

test('a fixture that the company has stopped to lend stays on a request that is corrected', async () => {
  const t = await inShop();
  await t.open('merch-fixturerequest');
  await t.tap('ItemQtyAdd', FRIDGE);
  await t.tap('ItemQtyAdd', PARASOL);
  await tapAll(t, 'Next', 'yes');
  // The list is read from this table, so the fridge can no longer be shown, though its line in the
  // request still exists.
  await t.rows('DELETE FROM bfrdFixtureItem WHERE ItemID = 9001');
  await t.open('merch-viewmerch');
  await t.tap('Edit');
  expect(t.message()).toBe('FormerItemsStay');
  await t.tap('ok');
  await t.tap('ItemQtyAdd', PARASOL);
  await tapAll(t, 'Next', 'yes');
  expect(await lines(t)).toEqual([
    { ItemID: 9001, FixtureRequestQty: 1 },
    { ItemID: 9004, FixtureRequestQty: 2 },
  ]);
});

test('a note alone is a request, too; nothing is thrown away by a slip', async () => {
  const t = await inShop();
  await t.open('merch-fixturerequest');
  await t.tap('more');
  await t.tap('noteButton');
  await t.type('Notes', 'A sign above the door');
  await t.tap('ok');
  await t.tap('backButton');
  expect(t.message()).toBe('CancelFixtureRequest');
  // After "no" the note is still there, and it alone is enough of a change for Next to go on with
  // 0 pieces.
  await tapAll(t, 'no', 'Next', 'yes');
  expect(await t.rows('SELECT FixtureRequestNote AS note FROM bfruFixtureRequestHeader')).toEqual([
    { note: 'A sign above the door' },
  ]);
  expect(await lines(t)).toEqual([]);
});

test('some customers get nothing more, and for others a supervisor decides, whose approval is saved with the request', async () => {
  const t = await startTestApp({ user: 'maya' });
  // The order matters for the names: the customer with sequence 3 comes first and is `asked`, the
  // one with 4 is `refused`.
  const [asked, refused] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE CustomerSequence IN (3, 4) ORDER BY CustomerSequence',
  );
  await t.visitCustomer(refused!.CustomerDescLan1!);
  await t.open('merch-fixturerequest');
  expect(t.message()).toBe('CannotMakeFixtureRequest');
  await t.tap('ok');
  await t.run(() => t.app.customer.exitCustomer());

  await t.visitCustomer(asked!.CustomerDescLan1!);
  // Not awaited yet, because opening asks for the approval that the next line gives.
  const opened = t.open('merch-fixturerequest');
  await t.approve('ALLWMAKEFIXREQ');
  await opened;
  await t.tap('ItemQtyAdd', FRIDGE);
  await tapAll(t, 'Next', 'yes');
  // The approval was given before the request had been saved, yet its row carries the number of
  // the request.
  expect(await t.rows('SELECT ACReasonTransNumber AS number FROM bfruACReason')).toEqual([
    { number: 'FXR00001' },
  ]);
});

/*
 * Drives the page with a customer's position through a whole test app. Taps, map moves and answers
 * to questions go in; the local tables, the last message and the map mode show what came of them.
 * openPosition sets the company's setting, stores a known position for the customer and opens the
 * page from the list, and the helpers it returns work on that one app and customer. A correction
 * runs in a fixed order: edit, an approval where the setting wants one, a move of the map, then
 * save with its question.
 */
import { describe, expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerListController } from '../customer-list/CustomerListController.ts';
import type { PositionPage } from './PositionPage.ts';

/**
 * The device stands at HERE, while the customer is put at 24.5, 46.5, so a test can tell which of
 * the two places was stored.
 */
const HERE = { latitude: 24.7, longitude: 46.7 };
const CORNER = { latitude: 24.701, longitude: 46.702 };

/** The page of a customer of today's route, the first one unless said otherwise. */
async function openPosition(mode: number, changes: Partial<Customer> = {}) {
  const t = await startTestApp({ user: 'sami', settings: { ChangeCustomerGpsLocation: mode } });
  t.app.device.lastPosition = { ...HERE, LivePosition: true };
  const [customer] = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE CustomerSequence = 1');
  const { CustomerID } = customer!;
  // Written before the list opens, so that the record the page gets from the list has this
  // position. The changes come last and win: with 0 and 0 the customer has no known position.
  await t.app.data.transaction((tx) =>
    tx.updateData({
      bfrdCustomer: [{ pk: { CustomerID }, dt: { Latitude: 24.5, Longitude: 46.5, ...changes } }],
    }),
  );
  await t.open('tolka-customerlist');
  await t.tap('gps');
  const list = t.app.core.getViewController('tolka-customerlist') as CustomerListController;
  const page = list.position as PositionPage;
  /** The user moves the map, once it has come to rest. */
  const move = async (place: typeof HERE) => {
    // The choice exists only in edit mode, so edit has to be tapped, and any approval given,
    // before this is called.
    await t.wait(1000);
    await t.run(() => page.choice!.moved(place));
  };
  const stored = async () => {
    const [row] = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE CustomerID = ?', CustomerID);
    return [row!.Latitude, row!.Longitude];
  };
  const sent = () =>
    t.rows('SELECT CustomerID, Latitude, Longitude, LocationStatus FROM bfruCustomerlocation');
  return { t, page, move, stored, sent, CustomerID };
}

/**
 * The question comes before the place is checked, so even a save that is refused needs the yes.
 */
async function save(t: TestApp) {
  await t.tap('save');
  await t.tap('yes');
}

test('a corrected position is used at once, reaches the company and stands in the log', async () => {
  const { t, page, move, stored, sent, CustomerID } = await openPosition(3);
  // The second round starts from what the first one saved. Its log entry below therefore has HERE
  // as the old place, which holds only if the page's own customer record was changed along with
  // the table.
  for (const place of [HERE, CORNER]) {
    await t.tap('edit');
    await move(place);
    await save(t);
  }
  expect(await stored()).toEqual([CORNER.latitude, CORNER.longitude]);
  // One row after two corrections: insertPosition deletes the customer's earlier rows before it
  // adds the new one.
  expect(await sent()).toEqual([
    { CustomerID, Latitude: CORNER.latitude, Longitude: CORNER.longitude, LocationStatus: 'N' },
  ]);
  const [, log] = await t.rows('SELECT * FROM bfruHHUserLog WHERE HHActionID = 331');
  // The log writes a place as longitude, underscore, latitude, the reverse of the order in which
  // the rest of the test gives it.
  expect(log).toMatchObject({ HHLogCustomCharField2: '46.7_24.7', HHLogCustomCharField3: '46.702_24.701' });
  expect(page.mapMode).toBe(1);
  const { customerStore } = t.app.core.getViewController('tolka-customerlist') as CustomerListController;
  expect(customerStore.find((one) => one.CustomerID === CustomerID)).toMatchObject({ Latitude: 24.701 });
});

describe('the company decides who may correct a position', () => {
  // Setting 1 has no rule at all. Setting 7 has one, but it falls away because 24.5, 46.5 is a
  // valid position. Either way the page returns before it changes its mode, which stays 1.
  test.each([
    ['nobody', 1, {}],
    ['nobody where one is known', 7, {}],
  ])('%s', async (_, mode, changes) => {
    const { t, page } = await openPosition(mode, changes);
    await t.tap('edit');
    expect([t.message(), page.mapMode]).toEqual(['NoPrivilegeToAccess', 1]);
  });

  // The map is not moved here. With no position of the customer to begin from, the choice starts
  // at the device's own place, and that is what gets saved.
  test('where none is known it can be taken, standing there', async () => {
    const { t, stored } = await openPosition(7, { Latitude: 0, Longitude: 0 });
    await t.tap('edit');
    await save(t);
    expect(await stored()).toEqual([HERE.latitude, HERE.longitude]);
  });

  // The rule for 2 is empty, so isUsedAtOnce is false: the correction is written for the upload,
  // but the customer's row keeps 24.5, 46.5.
  test('the company looks at it first', async () => {
    const { t, move, stored, sent } = await openPosition(2);
    await t.tap('edit');
    await move(HERE);
    await save(t);
    expect(await stored()).toEqual([24.5, 46.5]);
    expect(await sent()).toHaveLength(1);
  });

  test('a supervisor allows it, which is saved with it', async () => {
    const { t, move } = await openPosition(4);
    await t.tap('edit');
    // Edit mode begins only after the approval, so the map cannot be moved earlier. The reason is
    // then saved in the same transaction as the position and its log entry.
    await t.approve('CHNGCUSCOORD', 'He has moved');
    await move(HERE);
    await save(t);
    expect(await t.rows('SELECT ReasonUseACDescLan1 AS reason FROM bfruACReason')).toEqual([
      { reason: 'He has moved' },
    ]);
    expect(await t.rows('SELECT IsUsingAC FROM bfruHHUserLog WHERE HHActionID = 331')).toEqual([
      { IsUsingAC: 1 },
    ]);
  });

  // Setting 5 refuses a place only where both numbers are 0; latitude 0 with longitude 46.7 would
  // pass. The refusal comes before anything is written, hence no row to send.
  test('nowhere is no position', async () => {
    const { t, move, sent } = await openPosition(5);
    await t.tap('edit');
    await move({ latitude: 0, longitude: 0 });
    await save(t);
    expect([t.message(), await sent()]).toEqual(['MustChangeGPSCoordinates', []]);
  });
});

test.each([
  ['moved', CORNER, 'cancelInvoice'],
  ['moved straight north', { latitude: 24.9, longitude: 46.5 }, undefined],
  ['left as it is', undefined, undefined],
])('a position that was %s is left', async (_, place, question) => {
  const { t, page, move } = await openPosition(3);
  await t.tap('edit');
  if (place) await move(place);
  await t.tap('back');
  // While the question is open the page is still in edit mode, 2, because back waits for the
  // answer before it shows the plain map again.
  expect([t.message(), page.mapMode]).toEqual([question, question ? 2 : 1]);
});

test('the way needs both ends, and a network', async () => {
  const { t, page } = await openPosition(3);
  await t.tap('direction');
  expect([page.mapMode, page.way?.route.length]).toEqual([3, expect.any(Number)]);
  // Going back drops the way that was found, so the next tap has to ask for it again, now without
  // a network.
  await t.tap('back');
  t.isOnline = false;
  await t.tap('direction');
  expect(t.message()).toBe('directionFailed');
  await t.tap('ok');
  // 999 lies outside the range of both coordinates, so the user has no place. That is checked
  // before the way is asked for, which is why the message differs although the network is still
  // gone.
  t.app.device.lastPosition = { latitude: 999, longitude: 999, LivePosition: false };
  await t.tap('direction');
  expect(t.message()).toBe('noCurrentLocation');
});

test('the way may be left to the navigation app', async () => {
  const { t } = await openPosition(3);
  const navigate = vi.spyOn(t.app.platform.device, 'navigate').mockResolvedValue(false);
  await t.tap('navigate');
  // The page hands over just the customer's place; the user's own is added on the way to the
  // platform. The answer false stands for a device that could not open a navigation app.
  expect(navigate).toHaveBeenCalledWith({ latitude: 24.5, longitude: 46.5 }, expect.objectContaining(HERE));
  expect(t.message()).toBe('noNavigation');
});

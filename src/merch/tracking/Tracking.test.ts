/*
 * Runs tracking and picking in a whole test app, from entered quantities to the rows that are
 * saved and uploaded. Each test visits the same shop and reads a tracking. A killed app is played
 * by reading again and restoring what was kept: unconfirmed entries live in the kept map,
 * confirmed ones in the database. Quantities are entered before a Picking is made, because it
 * takes its lines from the shortages of that moment.
 */
import { expect, test, vi } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { Picking, placedQty, totalsOf } from './Picking.ts';
import { noteTracking, readTracking } from './trackingDocument.ts';
import { saveTracking } from './VisitTracking.ts';

const rules = { whatCounts: 0, whatIsMarked: 0, hasStates: false };
const STILL_WATER = 1013;

/** Maya in the shop whose shelves the company knows. */
async function atTheShelves() {
  const t = await startTestApp({ user: 'maya' });
  await t.startJourney();
  await t.visitCustomer(dueWork.locations);
  const kept = new Map<string, object>();
  const keep = (key: string, entered: object | undefined) => {
    // A copy, so that later changes to the same object do not slip into the map without a call of
    // keep.
    if (entered) kept.set(key, structuredClone(entered));
    else kept.delete(key);
  };
  const read = () => t.app.data.transaction((tx) => readTracking(t.app, tx, { rules, keep }));
  return { t, kept, read };
}
const confirm = ({ app }: TestApp, tracking: Awaited<ReturnType<typeof readTracking>>) =>
  saveTracking(app, undefined, (noted, tx, save) => noteTracking(app, tracking, noted, tx, save));

test('what is missing is fetched, placed in parts, and confirmed', async () => {
  const { t, kept, read } = await atTheShelves();
  const tracking = await read();
  const water = tracking.placesOf({
    item: tracking.items.find(({ item }) => item.ItemID === STILL_WATER)!.item,
  });
  // The middle place stays uncounted: its shortage is null, and Picking leaves it out.
  const [shelf, , till] = water as [(typeof water)[0], (typeof water)[0], (typeof water)[0]];
  tracking.enter(shelf, 'BeforeQty', 10);
  tracking.enter(till, 'ShortageQty', 5);
  // Either quantity gives the other: of 24 on the shelf 10 are there, so 14 are missing; of 12 at
  // the till 5 are missing, so 7 are there.
  expect([shelf.ShortageQty, till.BeforeQty]).toEqual([14, 7]);

  const picking = new Picking(tracking);
  // 19 are missing in all. 12 × 14 / 19 is 8 with 16 left over, 12 × 5 / 19 is 3 with 3 left over.
  // That makes 11, and the last one goes to the larger remainder: 9 and 3.
  picking.pick(picking.linesOf(shelf), 12);
  expect(picking.lines.map((line) => line.PickedQty)).toEqual([9, 3]);
  // 12 are picked, and the till counts with its 3 although nothing was placed there yet: 10 + 3 is
  // too many, 6 + 3 is not. The accepted call also marks the shelf, so only the till still needs
  // mark.
  expect(picking.place(shelf, 10)).toBe(false);
  expect(picking.place(shelf, 6)).toBe(true);
  picking.mark([till], true);
  picking.fill(picking.marked);

  // The app is killed.
  const again = await read();
  again.restore(Object.fromEntries(kept));
  const next = new Picking(again);
  expect(next.marked).toEqual([]);
  // 6 of the 9 for the shelf were placed, so 3 are in hand. The till must have kept a 0: null
  // would fall back to the 2 that it still lacks.
  expect(next.lines.map(placedQty)).toEqual([3, 0]);
  expect(totalsOf(next.lines)).toMatchObject({ missing: 8 + 2, picked: 3 });

  expect(await confirm(t, again)).toBeTruthy();
  const outlet = await t.rows(`SELECT SUM(ItemQtyBeforeFilling) AS before, SUM(ItemQtyAfterFilling) AS after,
    SUM(ItemQtyShortage) AS missing FROM bfruLocationTrackFillingDetail WHERE ItemID = ${STILL_WATER}`);
  // 10 + 7 were there, and 6 + 3 were added, which makes 26. The shortage stays 14 + 5 as counted,
  // whatever was filled since.
  expect(outlet).toEqual([{ before: 17, after: 26, missing: 19 }]);
  // The log tells of both shelves that they were filled, and looked at.
  expect(await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID IN (90, 91)')).toHaveLength(4);
});

test('what was confirmed can be taken back, also after the app was killed', async () => {
  const { t, kept, read } = await atTheShelves();
  const first = await read();
  const water = first.items.find(({ item }) => item.ItemID === STILL_WATER)!;
  first.enter(water, 'BeforeQty', 10);
  first.enter(water, 'StoreQty', 30);
  await confirm(t, first);
  await t.run(() => t.app.sync.fullSync());
  // The storeroom is that of all shelves, but at the others nobody has been.
  expect(await t.rows('SELECT LocationID FROM bfruLocationTrackHeader')).toEqual([{ LocationID: 1 }]);
  // From here on, only what was confirmed can bring the quantities back.
  kept.clear();

  const second = await read();
  const places = second.placesOf(water);
  expect(places.map(({ StoreQty }) => StoreQty)).toEqual([30, 30, 30]);
  second.uncount(places[0]!);
  const third = await read();
  third.restore(Object.fromEntries(kept));
  // The confirmed 10 is still in the database at this point, so taking it back has to be kept as
  // an entry of its own.
  expect(third.placesOf(water)[0]!.BeforeQty).toBeNull();
  await confirm(t, third);
  expect(
    await t.rows(
      'SELECT ItemQtyBeforeFilling, ItemQtyShortage, ItemStoreQty FROM bfruLocationTrackFillingDetail',
    ),
  ).toEqual([{ ItemQtyBeforeFilling: null, ItemQtyShortage: null, ItemStoreQty: 30 }]);
  await t.run(() => t.app.sync.fullSync());
  // The row goes up with null in place of the 10, and still as a single row.
  expect(await t.company.uploaded('bfruLocationTrackFillingDetail')).toMatchObject([
    { ItemQtyBeforeFilling: null },
  ]);
  vi.useRealTimers();
});

test('one tracking a visit, which each confirmation goes on with', async () => {
  const { t, read } = await atTheShelves();
  const filledToday = () =>
    t.rows(
      "SELECT DashboardValue FROM bfrdDashboard WHERE DashboardKey = 'CustomerLocationsItemFilledCount'",
    );
  const tracking = await read();
  const [first, second] = tracking.items as [(typeof tracking.items)[0], (typeof tracking.items)[0]];
  tracking.enter(first, 'BeforeQty', 4);
  const saved = await confirm(t, tracking);
  expect(await filledToday()).toEqual([{ DashboardValue: '1' }]);
  await t.run(() => t.app.sync.fullSync());

  const later = await read();
  expect(later.items[0]).toMatchObject({ BeforeQty: 4, ShortageQty: first.ShortageQty });
  // A count that equals ItemDefaultQty is work done too: it raises the figure on the dashboard to
  // 2.
  later.enter(later.items[1]!, 'BeforeQty', second.place.ItemDefaultQty!);
  expect((await confirm(t, later))?.name).toEqual(saved?.name);
  expect(await filledToday()).toEqual([{ DashboardValue: '2' }]);
  expect(
    await t.rows('SELECT COUNT(DISTINCT LocationTrackNumber) AS trackings FROM bfruLocationTrackHeader'),
  ).toEqual([{ trackings: 1 }]);
  await t.run(() => t.app.sync.fullSync());
  // Two confirmations and two synchronisations leave one row for each counted item, and the last
  // synchronisation does not move the figure.
  expect(await t.company.uploaded('bfruLocationTrackFillingDetail')).toHaveLength(2);
  expect(await filledToday()).toEqual([{ DashboardValue: '2' }]);
  vi.useRealTimers();
});

test('an empty place is a count of nothing, until something is found there', async () => {
  const { read } = await atTheShelves();
  const tracking = await read();
  const water = tracking.items.find(({ item }) => item.ItemID === STILL_WATER)!;
  tracking.toggleOutOfStock(water);
  expect(water).toMatchObject({ BeforeQty: 0, ShortageQty: 24 });
  // Back to null and not to 0: null is a place that nobody counted, which has no shortage either.
  tracking.toggleOutOfStock(water);
  expect(water).toMatchObject({ BeforeQty: null, ShortageQty: null });
  tracking.toggleOutOfStock(water);
  tracking.enter(water, 'BeforeQty', null);
  expect(water.IsItemQtyBeforeFillingOutOfStock).toBe(0);
  tracking.toggleOutOfStock(water);
  // Entering a count lifts the mark without another toggle, and 24 - 3 = 21 are missing.
  tracking.enter(water, 'BeforeQty', 3);
  expect(water).toMatchObject({ IsItemQtyBeforeFillingOutOfStock: 0, ShortageQty: 21 });
});

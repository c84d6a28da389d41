/*
 * Follows orders between a salesman, a supervisor and a storekeeper, each in an app of their own,
 * with one simulated company as the only thing they share. Every step relies on the one before
 * having reached that company, so the apps run one after the other, and a stopped one is started
 * and signed in again when its turn comes back. The first test takes a load through a return by
 * the warehouse, the second an unload whose answers get lost. Both end by counting the van again
 * after repeated syncs, where goods booked twice would show.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { WarehouseOrderController } from '../warehouse-orders/WarehouseOrderController.ts';
import type { OrderOwner } from './orderRows.ts';
import type { TeamOrderController } from './TeamOrderController.ts';

const WATER = 1013;
const JUICE = 1033;

/** How much lies in his van, by its state. */
const heldBy = async (t: TestApp, item: number): Promise<number[]> => {
  // One sum for each state, in the order of the states, from the salesman's own tables. Sums of 0
  // are dropped, so a van without the item gives an empty list.
  const held = await t.rows<{ quantity: number }>(
    `SELECT sum(OwnerItemQty) AS quantity FROM bfrdOwnerItemQty WHERE ItemID = ${item} GROUP BY ItemStatusID ORDER BY ItemStatusID`,
  );
  return held.map(({ quantity }) => quantity).filter((quantity) => quantity !== 0);
};

/**
 * One tap is finished before the next begins, because a later button may appear only through an
 * earlier one.
 */
async function taps(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}

test('goods that a salesman asks for go through all hands, and come into his van once', async () => {
  const company = createCompany();
  // The settings are made before the first app starts, so that all of them work under the same
  // rules.
  company.setSetting('ApproveStockRequests', 1);
  company.setSetting('DefaultDateForLoadOrders', 2);
  const device = (identifier: string) => ({ company, user: identifier, device: { identifier } });
  const sami = await startTestApp(device('sami'));
  await sami.open('store-stockrequest');
  await sami.enter('Still water 600 ml', 60);
  await taps(sami, 'Next', 'Confirm', 'yes');
  // The supervisor's list comes from the company, so the request has to leave his device before
  // the app stops.
  await sami.run(() => sami.app.sync.fullSync());
  await sami.stop();

  const huda = await startTestApp({ ...device('huda'), role: 'supervisor', hhType: 'KySupervisor' });
  await huda.open('store-autoload');
  await huda.tap('salesman', 'Sami Haddad');
  await taps(huda, 'more', 'CopyOption');
  await huda.pick('What he has asked for');
  await huda.tap('ItemQtyAdd', 'Still water 600 ml');
  // Copying brings the 60 he asked for, and plus adds one pack. The 108 is the worth of the order
  // in money, not a quantity.
  expect((huda.app.core.activePanel as TeamOrderController).order.value).toBe(108);
  await taps(huda, 'Next', 'Confirm', 'yes');
  await huda.stop();

  const walid = await startTestApp({ ...device('walid'), role: 'storekeeper', hhType: 'KyStore' });
  await walid.open('store-managevanloadoperations');
  await walid.tap('order', 'Sami Haddad');
  await taps(walid, 'more', 'SendBack', 'yes');
  await walid.stop();

  await huda.start();
  await huda.signIn('huda');
  await huda.open('store-sentbackautoload');
  await huda.tap('salesman', 'Sami Haddad');
  const back = huda.app.core.activePanel as TeamOrderController;
  // The returned order already has a quantity, and 96 replaces it rather than adding to it.
  await huda.run(() => back.confirmItemQty(back.goods.line(WATER)!, 96));
  await taps(huda, 'Next', 'Confirm', 'yes');
  await huda.stop();

  await walid.start();
  await walid.signIn('walid');
  await walid.open('store-managevanloadoperations');
  await walid.tap('order', 'Sami Haddad');
  await taps(walid, 'Next', 'yes');
  await walid.open('store-processvanloadoperations');
  await walid.tap('order', 'Sami Haddad');
  const picking = walid.app.core.activePanel as WarehouseOrderController;
  // The storekeeper has to count the 96 of the second decision, neither the 60 asked for nor the
  // quantity sent back.
  await walid.run(() => picking.confirmItemQty(picking.goods.line(WATER)!, 96));
  await taps(walid, 'Next', 'yes');
  await walid.stop();

  await sami.start();
  await sami.signIn('sami');
  await sami.run(() => sami.app.sync.fullSync());
  await sami.open('store-confirmautoload');
  // The return has not used up a number: the order is still the first load.
  await sami.tap('order', 'LD-00001');
  await sami.enter('Still water 600 ml', 96);
  await taps(sami, 'Next', 'yes');
  // He had 38, and 96 have come: 134 in one state. More syncs must not book the load again.
  for (let times = 0; times < 3; times++) {
    expect(await heldBy(sami, WATER)).toEqual([38 + 96]);
    await sami.run(() => sami.app.sync.fullSync());
  }
}, 120_000);

test('sound and damaged goods leave his van once, whatever answer gets lost', async () => {
  const company = createCompany();
  const device = (identifier: string) => ({ company, user: identifier, device: { identifier } });
  const huda = await startTestApp({ ...device('huda'), role: 'supervisor', hhType: 'KySupervisor' });
  await huda.open('store-autounload');
  await huda.tap('salesman', 'Sami Haddad');
  const { goods, order } = huda.app.core.activePanel as TeamOrderController;
  const juice = goods.line(JUICE)!;
  // Unloading fills each state with all that is there, here for the juice alone: 120 in the first
  // and 2 in the second.
  await huda.run(() => order.unload([juice]));
  expect(juice.places.map(({ ItemQty }) => ItemQty)).toEqual([120, 2]);
  await huda.tap('Next');
  // The company takes the order but its answer is lost, so she confirms again. The second attempt
  // has to learn that the order has arrived, instead of making another.
  company.fail('ConfirmSupervisorUnload', 'lose');
  await taps(huda, 'Confirm', 'yes', 'ok', 'Confirm', 'yes');
  expect(huda.message()).toBe('OrderHasArrived');
  await huda.stop();

  const walid = await startTestApp({ ...device('walid'), role: 'storekeeper', hhType: 'KyStore' });
  await walid.open('store-confirmvanloadoperations');
  await walid.tap('order', 'UL-00001');
  // This answer is lost as well, but he does not repeat the step: the next screen has to find the
  // order all the same.
  company.fail('ConfirmUnLoadOrder', 'lose');
  await taps(walid, 'yes', 'ok');
  await walid.open('store-processvanloadoperations');
  await walid.tap('order', 'UL-00001');
  const picking = walid.app.core.activePanel as WarehouseOrderController;
  // The warehouse counts both states together: 120 and 2 make 122.
  await walid.run(() => picking.confirmItemQty(picking.goods.line(JUICE)!, 122));
  await taps(walid, 'Next', 'yes');
  await walid.stop();

  const sami = await startTestApp(device('sami'));
  await sami.run(() => sami.app.sync.fullSync());
  // Picking in the warehouse takes nothing from the van; the goods count as his until he confirms.
  expect(await heldBy(sami, JUICE)).toEqual([120, 2]);
  // Until he has handed them over, nobody orders them from him again.
  const isLocked = async () => {
    // Asks the company itself for the list that supervisors choose from, and reads the lock of its
    // first salesman.
    const { answer } = await sami.run(() =>
      sami.app.sync.request<{ data: OrderOwner[] }>('GetSupervisorUnloadOwner'),
    );
    return answer?.ok && answer.reply.data[0]?.LockUnload;
  };
  expect(await isLocked()).toBe(true);
  await sami.open('store-confirmautoload');
  await sami.tap('order', 'UL-00001');
  await sami.enter('Orange juice 1 L', 122);
  await taps(sami, 'Next', 'yes');
  // His confirmation empties both states, and further syncs must neither bring the goods back nor
  // take them a second time.
  for (let times = 0; times < 3; times++) {
    expect(await heldBy(sami, JUICE)).toEqual([]);
    await sami.run(() => sami.app.sync.fullSync());
  }
  // With the goods handed over the lock is gone, and he can be chosen for an unload again.
  expect(await isLocked()).toBe(false);
}, 120_000);

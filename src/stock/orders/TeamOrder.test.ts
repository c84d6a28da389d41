/*
 * Plays a supervisor's orders for the vans of her salesmen through the running app, against a test
 * company that can be told to fail. A test opens one of the lists, chooses a salesman or an order,
 * enters goods, goes on to the summary and confirms or rejects. What counts in the end is the
 * message on the screen and what the company has received, which `ordered` reads from the uploads.
 * Failures and changed data are set on the company just before the step that is to meet them, so
 * the order of the lines matters.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { TeamOrderController } from './TeamOrderController.ts';

const WATER = 1013;
const DISPENSER = 12011;
/** Omar's order that the warehouse has sent back. */
const BACK = 'LD-03021';

/**
 * Tests that are not about the date pass DefaultDateForLoadOrders 2: the order then begins with
 * today's date, where the default of 1 leaves it empty and `Next` would stop there.
 */
const startHuda = (settings: TestAppOptions['settings'] = {}) =>
  startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', settings });

async function taps(t: TestApp, ...keys: string[]): Promise<void> {
  // One after the other, since a key may stand on a page or in a dialog that the tap before it has
  // opened.
  for (const key of keys) await t.tap(key);
}

/** All of Sami's van is ordered back, up to the confirmation. */
async function unloadAll(t: TestApp): Promise<void> {
  // Stops on the summary, so that a test can set up a failure before it taps Confirm.
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  await taps(t, 'more', 'UnloadAll', 'Next');
}
/**
 * The cast holds while an order is open. Once it has closed, another panel is the active one.
 */
const order = (t: TestApp) => t.app.core.activePanel as TeamOrderController;

/** What the company has of them, a line for each step. */
const ordered = async (t: TestApp) =>
  (await t.company.uploaded('LoadOrder')).map(({ Content }) => {
    // Gives the state first and then a triple for each entry, such as ['S', [1013, 0, 144]]: item,
    // state of the goods, quantity.
    const { goods, state } = JSON.parse(String(Content));
    return [
      state,
      ...goods.map((one: Record<string, number>) => [one.ItemID, one.ItemStatusID, one.ItemQty]),
    ];
  });

test('what a salesman asks for is taken over, changed and ordered for a day, once', async () => {
  const t = await startHuda();
  await t.open('store-autoload');
  await t.tap('salesman', 'Youssef Amer');
  await t.hold('item', 'Still water 600 ml');
  expect(t.shown()).toContain('Free in the warehouse');
  await t.run(() => order(t).closePage());
  // These 12 are there to be replaced: copying what he asked for sets the quantity and does not
  // add to it.
  await t.enter('Still water 600 ml', 12);
  await taps(t, 'more', 'CopyOption');
  await t.pick('What he has asked for');
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  // 96 were copied and the tap adds a carton of 48, which makes 144. Had the 12 been kept, it
  // would be 156.
  expect(order(t).goods.line(WATER)).toMatchObject({ ItemQty: 96 + 48, OwnerVanQty: 38 });
  await t.tap('Next');
  expect(t.message()).toBe('MustHaveLoadDate');
  await t.tap('ok');
  order(t).form.values.LoadDate = '20260303000000000';
  await t.tap('Next');
  // 38 on the van and 144 ordered make 182 pieces: 3 cartons of 48, 3 packs of 12 and 2 pieces.
  expect(t.shown()).toContain('then 3 ct 3 pk 2 pc on the van');

  // With 'lose' the company takes the order but its answer does not come back. The second try must
  // find that order and not make another.
  t.company.fail('ConfirmSupervisorLoad', 'lose');
  await taps(t, 'Confirm', 'yes');
  expect(t.message()).toBe('ServerNotAvailable');
  await taps(t, 'ok', 'Confirm', 'yes');
  expect(t.message()).toBe('OrderHasArrived');
  const orders = await ordered(t);
  expect(orders).toHaveLength(1);
  expect(orders[0]).toEqual(expect.arrayContaining(['S', [WATER, 0, 144]]));
  await t.tap('ok');
  expect(t.shown()).toContain('No load waits for you');
});

test('goods leave the van in the states that she names, or all of them', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  // Needs an item that lies on the van in more than one state, as otherwise there is no state to
  // ask about.
  const line = order(t).goods.lines.find(({ places }) => places.length > 1)!;
  const [sound, damaged] = line.places;
  // One piece more than can go. The check fails before anything is entered, so the quantity stays
  // as it was.
  await t.run(() => order(t).confirmItemQty(line, line.MostQty + 1));
  expect(t.message()).toBe('QtyOverVan');
  await t.tap('ok');
  await t.run(() => order(t).confirmItemQty(line, line.MostQty));
  await t.tap('Next');
  // Nobody has said yet which of them go.
  expect(order(t).page?.name).toBe('items');
  // Closes the question about the states without answering it. Below, `UnloadAll` names the states
  // itself, by entering what there is of each.
  await t.run(() => t.app.core.removePanelModal());
  t.company.fail('ConfirmSupervisorUnload', 'lose');
  await taps(t, 'more', 'AllItems', 'UnloadAll', 'Next', 'Confirm', 'yes');
  expect(t.message()).toBe('ServerNotAvailable');
  // She tries again.
  await taps(t, 'ok', 'Confirm', 'yes');
  expect(t.message()).toBe('OrderHasArrived');
  await t.tap('ok');
  expect(await ordered(t)).toEqual([
    [
      'S',
      [line.ItemID, sound!.ItemStatusID, sound!.ExistQty],
      [line.ItemID, damaged!.ItemStatusID, damaged!.ExistQty],
    ],
  ]);
  // The list was read again when the order closed, and he is now locked on it, so a message comes
  // in place of a second order.
  await t.tap('salesman', 'Sami Haddad');
  expect(t.message()).toBe('OwnerUnloadIsLocked');
});

test('what a warehouse has sent back begins with what was ordered, and goes to it again or is dropped', async () => {
  const t = await startHuda();
  await t.open('store-sentbackautoload');
  await t.tap('salesman', BACK);
  // Nothing has been entered yet: these are the quantities of the order that came back, which
  // `TeamOrder` restores when it is built.
  expect(order(t).goods.entered.map(({ ItemQty }) => ItemQty)).toEqual([240, 96, 24]);
  await t.tap('ItemQtyMinus', 'Still water 600 ml');
  await taps(t, 'Next', 'Confirm', 'yes');
  // One carton less: 240 - 48 = 192. The slice leaves out the other items, which were not touched.
  expect((await ordered(t))[0]?.slice(0, 2)).toEqual(['S', [WATER, 0, 192]]);
  expect(t.shown()).toContain('Nothing was sent back');

  await t.open('store-sentbackautounload');
  await t.tap('salesman', 'Tariq Salem');
  expect(order(t).goods.entered.map(({ ItemID, ItemQty }) => [ItemID, ItemQty])).toEqual([
    [WATER, 12],
    [4082, 2],
  ]);
  await taps(t, 'more', 'Reject', 'yes');
  // The load from the first half is among the uploads too, so the last one is looked at.
  expect((await ordered(t)).at(-1)?.[0]).toBe('D');
});

test('an unload that goes to the warehouse again is noted by its number, which the company does not repeat', async () => {
  const t = await startHuda();
  await t.open('store-sentbackautounload');
  await t.tap('salesman', 'Tariq Salem');
  await taps(t, 'Next', 'Confirm', 'yes');
  // The number comes from the salesman's row on the list: `#finish` falls back to it where the
  // company's answer has none.
  const noted = 'SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 384';
  expect(await t.rows(noted)).toEqual([{ HHLogTransNumber: 'UL-03024' }]);
});

test('more than the van usually holds takes an approval', async () => {
  const t = await startHuda({ DefaultDateForLoadOrders: 2, IgnoreWHStock: 1 });
  t.company.change((data) => {
    // With 38 pieces on the van, 48 more would make 86, which is over 60.
    for (const limit of data.get('bfrdItemLoadLimit') as { MaxQty: number }[]) limit.MaxQty = 60;
  });
  await t.open('store-autoload');
  await t.tap('salesman', 'Youssef Amer');
  await t.enter('Still water 600 ml', 48);
  // She does not allow it herself: her manager answers.
  await taps(t, 'Next', 'Confirm', 'yes', 'request');
  // Nothing has reached the company's orders while the manager's answer is awaited.
  expect(await ordered(t)).toEqual([]);
  await t.wait(20_000);
  expect(await ordered(t)).toEqual([['S', [WATER, 0, 48]]]);
});

test('what a supervisor has allowed is allowed for no more than she has seen, and the van takes no more than it may', async () => {
  const t = await startHuda({ DefaultDateForLoadOrders: 2, IgnoreWHStock: 1 });
  t.company.change((data) => {
    for (const limit of data.get('bfrdItemLoadLimit') as { MaxQty: number }[]) limit.MaxQty = 60;
  });
  await t.open('store-autoload');
  await t.tap('salesman', 'Youssef Amer');
  await t.enter('Still water 600 ml', 48);
  await t.tap('Next');
  const water = order(t).goods.line(WATER)!;
  // Quantities can still be changed on the summary. So Confirm runs the same checks as Next, and
  // this one ends at the van's limit before anything is sent.
  await t.run(() => order(t).confirmItemQty(water, 10_000_000));
  await t.tap('Confirm');
  expect(t.message()).toBe('ExceedSalemanCap');
  await t.tap('ok');
  await t.run(() => order(t).confirmItemQty(water, 48));
  // The first request gets through and is answered with the demand for an approval. The second,
  // which carries the approval, is dropped and leaves no order behind.
  t.company.fail('ConfirmSupervisorLoad', 'drop', { after: 1 });
  await taps(t, 'Confirm', 'yes');
  await t.approve('StockDeviation');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  // The approval was given for 48. It does not cover 96, so the next Confirm has to ask for a new
  // one.
  await t.run(() => order(t).confirmItemQty(water, 96));
  await taps(t, 'Confirm', 'yes');
  await t.approve('StockDeviation');
  expect(await ordered(t)).toEqual([['S', [WATER, 0, 96]]]);
});

test('an order whose answer was lost is found again, also by an app that was killed', async () => {
  const t = await startHuda({ DefaultDateForLoadOrders: 2 });
  await t.open('store-autoload');
  await t.tap('salesman', 'Youssef Amer');
  await t.enter('Still water 600 ml', 48);
  await t.tap('Next');
  t.company.fail('ConfirmSupervisorLoad', 'lose');
  await taps(t, 'Confirm', 'yes');
  expect(t.message()).toBe('ServerNotAvailable');
  // The note of the order that was sent is kept with the unsaved work, so it outlasts the restart.
  await t.restart();
  await t.signIn('huda');
  expect(t.message()).toBe('OrderHasArrived');
  await t.tap('ok');
  expect(await ordered(t)).toHaveLength(1);
  // The order has closed by itself, and whatever is on top now, if anything, is no order.
  expect(order(t)?.type).not.toBe('teamorder');
});

test('an order that arrives only when she has tried again is known as hers', async () => {
  const t = await startHuda();
  await unloadAll(t);
  // The company has listed his orders by then, and refuses the second one.
  t.company.fail('ConfirmSupervisorUnload', 'late:2');
  // Two whole tries in one go; the 'ok' between them closes the message of the first.
  await taps(t, 'Confirm', 'yes', 'ok', 'Confirm', 'yes');
  expect(t.message()).toBe('OrderHasArrived');
  expect(await ordered(t)).toHaveLength(1);
});

test('the order of one salesman is never taken for that of another', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  await t.enter('Still water 600 ml', 12);
  // 'no' has to leave Sami's order open, or the second round would have nothing to ask about.
  // 'yes' gives it up for Omar's.
  for (const answer of ['no', 'yes']) {
    await t.open('store-autounload');
    await t.tap('salesman', 'Omar Khalil');
    expect(t.message()).toBe('cancelOrder');
    await t.tap(answer);
    expect(t.shown()).toContain(answer === 'no' ? 'Sami Haddad' : 'Omar Khalil');
  }
  // The 12 entered for Sami have not come along.
  expect(order(t).goods.entered).toEqual([]);
});

test('an order that the browser repeats by itself is made once, and known as hers', async () => {
  const t = await startHuda();
  // Taken before the spy is set, since the mock would otherwise call itself.
  const { fetch } = t.company;
  vi.spyOn(t.company, 'fetch').mockImplementation((...request) =>
    fetch(...request).catch(() => fetch(...request)),
  );
  await unloadAll(t);
  t.company.fail('ConfirmSupervisorUnload', 'lose');
  await taps(t, 'Confirm', 'yes');
  expect(t.message()).toBe('OrderHasArrived');
  expect(await ordered(t)).toHaveLength(1);
});

test('an order that the device could not note is not ordered again', async () => {
  const t = await startHuda();
  await unloadAll(t);
  // Fails once only. `#finish` closes the order after its transaction, so an error there leaves
  // the order open and she can confirm again.
  vi.spyOn(t.app.data, 'transaction').mockRejectedValueOnce(new Error('The disk is full'));
  await taps(t, 'Confirm', 'yes');
  expect(order(t).type).toBe('teamorder');
  await t.tap('ok');
  await taps(t, 'Confirm', 'yes');
  expect(t.message()).toBe('OrderHasArrived');
  expect(await ordered(t)).toHaveLength(1);
});

test('who leaves an order that nobody has answered cannot order it again from an old list', async () => {
  const t = await startHuda();
  await unloadAll(t);
  t.company.fail('ConfirmSupervisorUnload', 'lose');
  await taps(t, 'Confirm', 'yes', 'ok');
  // The list is read again when the order closes, and that request fails. The old rows stay, with
  // Sami not yet locked on them.
  t.company.fail('GetSupervisorUnloadOwner', 'drop');
  await t.run(() => t.app.core.removePanel());
  await taps(t, 'ok');
  // Choosing from an old list reads it again first. This time the request gets through and shows
  // the lock.
  await t.tap('salesman', 'Sami Haddad');
  expect(t.message()).toBe('OwnerUnloadIsLocked');
});

test('a request that somebody else has decided on closes, also when it is rejected', async () => {
  const t = await startHuda({ DefaultDateForLoadOrders: 2 });
  await t.open('store-autoload');
  await t.tap('salesman', 'Youssef Amer');
  // The company has rejected the request, but she does not hear of it. Her second try is told that
  // it is dealt with, which closes the order.
  t.company.fail('RejectSupervisorLoad', 'lose');
  await taps(t, 'more', 'Reject', 'yes');
  expect(t.message()).toBe('ServerNotAvailable');
  await taps(t, 'ok', 'more', 'Reject', 'yes');
  expect(t.message()).toBe('OrderIsDealtWith');
  await t.tap('ok');
  expect(t.shown()).toContain('No load waits for you');
});

test('of a search, everything means what fits all of it', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  await t.type('searchtext', 'orange juice 330');
  await taps(t, 'more', 'UnloadAll');
  // `UnloadAll` has taken the one item that fits the whole search, and nothing else of the van.
  expect(order(t).goods.entered.map(({ ItemID }) => ItemID)).toEqual([1032]);
});

test('damaged goods leave the van alone', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  const damaged = order(t).states.at(-1)!;
  await taps(t, `Status_${damaged.ItemStatusID}`, 'more', 'UnloadAll', 'Next', 'Confirm', 'yes');
  // Skips the state of the order, which comes first, and keeps its goods. The empty defaults let a
  // missing order fail at the comparison below.
  const [[, ...goods] = []] = await ordered(t);
  expect(new Set(goods.map(([, state]) => state))).toEqual(new Set([damaged.ItemStatusID]));
});

test('goods of which the company tells no states leave the van as sound ones', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  const { OwnerVanQty } = order(t).goods.line(DISPENSER)!;
  // With none on the van nothing would be entered, and the rest would prove little.
  expect(OwnerVanQty).toBeGreaterThan(0);
  await t.type('searchtext', 'dispenser');
  await taps(t, 'more', 'UnloadAll', 'Next', 'Confirm', 'yes');
  // An item without places is ordered as a single entry with its whole quantity, in the state of
  // sound goods, 0.
  expect(await ordered(t)).toEqual([['S', [DISPENSER, 0, OwnerVanQty]]]);
});

test('a refused order that is still back has not arrived, also where the report tells no states', async () => {
  const t = await startHuda({ IgnoreWHStock: 1 });
  const { fetch } = t.company;
  vi.spyOn(t.company, 'fetch').mockImplementation(async (...request) => {
    const response = await fetch(...request);
    // Only the report is changed. Its field is renamed, so the app finds no state on the orders
    // listed there.
    if (!String(request[0]).endsWith('/GetSupervisorReportLoad')) return response;
    return new Response((await response.text()).replaceAll('"SRStatusID"', '"Unknown"'));
  });
  await t.open('store-sentbackautoload');
  await t.tap('salesman', BACK);
  // An empty warehouse makes the company refuse the order. The order that came back is still on
  // the report and must not be taken for one that has arrived.
  t.company.change((data) => data.set('bfrdStoreItemQty', []));
  await taps(t, 'Next', 'Confirm', 'yes');
  expect(t.message()).toBe('WarehouseHasLess');
});

test('no more leaves the van than it still holds', async () => {
  const t = await startHuda();
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  await t.enter('Still water 600 ml', 38);
  // The van now holds 12 of the 38 that were entered. `Refresh` keeps what she entered, so it is
  // Next that notices.
  t.company.change((data) => {
    for (const held of data.get('bfrdOwnerItemQty') as { ItemID: number; OwnerItemQty: number }[])
      if (held.ItemID === WATER) held.OwnerItemQty = 12;
  });
  await taps(t, 'more', 'Refresh', 'Next');
  expect(t.message()).toBe('ExceedOwnerVan');
  await t.tap('ok');
  // With nothing left on the van, there is no order to show, and reading it again closes it.
  t.company.change((data) => data.set('bfrdOwnerItemQty', []));
  await taps(t, 'more', 'Refresh');
  expect(t.message()).toBe('NothingToUnload');
});

test('whoever has to clock in does so first, also with an order that was open over night', async () => {
  const t = await startTestApp({ user: 'nadia', role: 'surveyor', hhType: 'KySupervisor' });
  await t.open('store-autounload');
  expect(t.message()).toBe('DoClockIn');
  await t.tap('ok');
  t.app.survey.setFinishTask('ClockIn', 1);
  await t.open('store-autounload');
  await t.tap('salesman', 'Sami Haddad');
  await t.enter('Still water 600 ml', 12);
  // Months count from 0, so this is the morning of 3 March. The clock-in of the day before no
  // longer counts.
  t.setClock(new Date(2026, 2, 3, 7));
  await t.tap('Next');
  expect(t.message()).toBe('DoClockIn');
});

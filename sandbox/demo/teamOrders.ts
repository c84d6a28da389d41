/**
 * What waits every morning for a supervisor and for a warehouse, besides what users do: Youssef wants a load, a load of Omar and an unload of
 * Tariq have come back, and the warehouse has two orders of them to accept and to pick.
 */
import { addDays, toDateTolkaString, toToday, toTolkaString } from '../../src/base/dates.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import type { LoadOrder, OrderedGoods } from '../loadOrders.ts';
import { demo } from './demo.ts';
import { staff } from './owners.ts';
import { STORE } from './stores.ts';

const [OMAR, YOUSSEF, TARIQ] = [staff.omar.OwnerID, staff.youssef.OwnerID, staff.tariq.OwnerID];
const DAMAGED = 2;

const WANTED = [
  [1013, 96],
  [1032, 48],
  [2041, 72],
  [4011, 48],
] as const;

export function demoRequests(ownerId: number, now: Date) {
  if (ownerId !== YOUSSEF) return [];
  const SRDate = toTolkaString(toToday(now));
  const request = { SRNumber: `SRQ-${toDateTolkaString(now).slice(4, 8)}`, SRDate };
  return [{ request, goods: WANTED.map(([ItemID, SRQty]) => ({ ItemID, SRQty })) }];
}

const good = (ItemID: number, ItemQty: number, ItemStatusID = 0): OrderedGoods => ({
  ItemID,
  ItemStatusID,
  ItemQty,
});

export function demoOrders(now: Date): LoadOrder[] {
  const today = toToday(now);
  const day = toDateTolkaString(now).slice(4, 8);
  const dates = { SRDate: toTolkaString(today), SRLoadDate: toTolkaString(addDays(today, 1)) };
  const order = (OwnerID: number, state: LoadOrder['state'], number: number, goods: OrderedGoods[]) => ({
    OwnerID,
    StockIOType: PreparedKind.load,
    StockIONumber: `LD-${day}${number}`,
    StoreID: STORE.main,
    state,
    ...dates,
    requests: [],
    goods,
  });
  return [
    order(OMAR, 'B', 1, [good(1013, 240), good(1032, 96), good(2041, 24)]),
    order(TARIQ, 'S', 2, [good(1013, 96), good(2041, 48)]),
    order(OMAR, 'P', 3, [good(1032, 48), good(12011, 2)]),
    {
      ...order(TARIQ, 'B', 4, [good(1013, 12), good(4082, 2, DAMAGED)]),
      StockIOType: PreparedKind.unload,
      StockIONumber: `UL-${day}4`,
    },
  ];
}

/** Who keeps a warehouse may change what was ordered, and cancel it. */
export default demo(() => [
  rows(bfrdSetting, [setting('WHMCanEditAutoLoad', 1), setting('WHMCanDeleteAutoLoad', 1)]),
]);

/** Reads the goods of an order as the company tells them: what there is to order of each item, where it lies, and what was ordered before. */
import { grouped, sumOf } from '../../base/arrays.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { asWhole, type GoodsLine, type KeptGoods } from '../../documents/Goods.ts';
import { placeIn, placeKey, type StockPlace } from '../../documents/places.ts';
import type { OrderKind } from './orderKinds.ts';
import { type ItemInState, itemInState, type OrderItem, orderItem } from './orderRows.ts';

export interface OrderedItem extends OrderItem {
  /** As much of it as can be ordered. */
  MostQty: number;
}
export type OrderLine = GoodsLine<OrderedItem>;

export interface OrderGoods {
  items: readonly OrderedItem[];
  /** The states in which an item lies, by its id; none where nobody asks for them. */
  places: ReadonlyMap<number, readonly StockPlace[]>;
  /** What an order that came back is about. */
  before: KeptGoods;
}

/** Some companies order more than the warehouse holds (`isFree`). */
export function readOrder(
  { isBack, way }: Pick<OrderKind, 'isBack' | 'way'>,
  { data, data1 }: { data?: unknown; data1?: unknown },
  isFree: boolean,
): OrderGoods {
  const isIn = way === 'in';
  const roomIn = (free: number): number => (isIn && isFree ? Number.POSITIVE_INFINITY : Math.max(0, free));
  const rows = asRows({ columns: orderItem }, data, ['ItemID']);
  // Of an unload that came back, each row is an item in one state.
  const states = asRows({ columns: itemInState }, !isIn && isBack ? data : data1, ['ItemID', 'ItemStatusID']);
  const byItem = grouped(isIn && isBack ? [] : states, ({ ItemID }) => ItemID);
  const placeOf = (state: ItemInState): StockPlace => {
    const free = isIn ? state.WHAvailableQty - state.WHReservedQty : heldIn(state);
    return placeIn(state, { ExistQty: roomIn(free) });
  };
  const places = new Map([...byItem].map(([ItemID, all]) => [ItemID, all.map(placeOf)]));
  const sound = states.find(({ ItemStatusID }) => ItemStatusID === SOUND);
  const items = [...new Map(rows.map((row) => [row.ItemID, row])).values()].map((row) => {
    const own = byItem.get(row.ItemID) ?? [];
    const onVan = own.length > 0 ? sumOf(own, heldIn) : row.OwnerVanQty;
    // Goods that are not told by their states leave the van as sound ones.
    if (!isIn && own.length === 0)
      places.set(row.ItemID, [placeIn({ ...sound, ItemStatusID: SOUND }, { ExistQty: roomIn(onVan) })]);
    // What it has reserved itself does not stand in its way.
    const inWarehouse = row.WHAvailableQty - row.WHReservedQty + (isBack ? row.OwnerSRQty : 0);
    return {
      ...asWhole(row),
      OwnerVanQty: isIn ? row.OwnerVanQty : onVan,
      MostQty: roomIn(isIn ? inWarehouse : onVan),
    };
  });
  const before = items.flatMap(({ ItemID, OwnerSRQty }): KeptGoods => {
    const own = byItem.get(ItemID) ?? [];
    const ItemQty = isIn ? OwnerSRQty : sumOf(own, ({ ActualLoadQty }) => ActualLoadQty);
    if (ItemQty <= 0) return [];
    const at = own.map((state) => [placeKey(placeIn(state)), { ItemQty: state.ActualLoadQty }]);
    return [[ItemID, { ItemQty, ...(at.length > 0 && { at: Object.fromEntries(at) }) }]];
  });
  return { items, places, before: isBack ? before : [] };
}

/** What the van held before the order that came back was about it. */
const heldIn = ({ ActualLoadQty, OwnerVanQty }: ItemInState): number => OwnerVanQty + ActualLoadQty;

/** What is counted: the goods of the van as it should hold them, and the states that they may be in. */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import { namesFrom } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ReasonUseAC } from '../../data/tables/accessCards.ts';
import type { ToOwner } from '../../data/tables/owner.ts';
import { type NamedState, type OwnerItemQty, SOUND } from '../../data/tables/stock.ts';
import { asWhole, inStates, statesOf } from '../../documents/Goods.ts';
import { isToldOneByOne, placeIn, type StockPlace } from '../../documents/places.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import { readStockItems, type StockItem } from '../document/queries.ts';
import { Count, type CountConfig } from './Count.ts';
import type { SettlingMode } from './modes.ts';

const STATES = sql<NamedState>`
  SELECT ItemStatusID, ItemStatusDescLan1, ItemStatusDescLan2, ItemStatusDescLan3, ItemStatusDescLan4
  FROM bfrdItemStatus ORDER BY ItemStatusSequence, Id`;

/** Of which the company has more sales than loads in its books. What is found of them has to make up for that first. */
const OWED = sql<Pick<OwnerItemQty, 'ItemID' | 'ItemStatusID' | 'OwnerItemQty' | 'OwnerItemCWQty'>>`
  SELECT q.ItemID, q.ItemStatusID, sum(q.OwnerItemQty) AS OwnerItemQty, sum(coalesce(q.OwnerItemCWQty, 0)) AS OwnerItemCWQty
  FROM bfrdOwnerItemQty q GROUP BY q.ItemID, q.ItemStatusID HAVING sum(q.OwnerItemQty) < 0`;

/** A count of the van as it is now. Where it is settled, goods may be found in any state; else each item is one. */
export async function readCount(
  app: App,
  tx: Transaction,
  mode: SettlingMode | undefined,
  onChange?: CountConfig['onChange'],
): Promise<Count> {
  const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
  const van = await readVanPlaces(tx);
  const states = (await tx.getData(STATES)).map((state) => placeIn(state, { ItemBatch: noBatch }));
  const sound =
    states.find(({ ItemStatusID }) => ItemStatusID === SOUND) ??
    placeIn({ ItemStatusID: SOUND }, { ItemBatch: noBatch });
  const items = await readStockItems(app, tx, van);
  const owed = grouped(await tx.getData(OWED), ({ ItemID }) => ItemID);
  const statesOfItem = (item: StockItem): readonly StockPlace[] => {
    const held = statesOf(van.get(item.ItemID) ?? [], noBatch);
    const others = states
      .filter((state) => held.every((one) => one.ItemStatusID !== state.ItemStatusID))
      .map((state) => {
        const books = owed.get(item.ItemID)?.find((one) => one.ItemStatusID === state.ItemStatusID);
        return books
          ? { ...state, ExistQty: books.OwnerItemQty, ExistCWQty: books.OwnerItemCWQty ?? 0 }
          : state;
      });
    // A piece that has a number is found where that is known.
    return isToldOneByOne(item) ? held : [...held, ...others];
  };
  const whole = ({ ItemID }: StockItem): StockPlace[] => {
    const places = van.get(ItemID) ?? [];
    const ExistCWQty = sumOf(places, (place) => place.ExistCWQty);
    return [{ ...sound, ExistQty: quantityAt(places), ExistCWQty }];
  };
  return new Count(items.map(mode ? inStates : asWhole), {
    placesOf: mode ? statesOfItem : whole,
    unloads: mode?.unloads ?? (() => false),
    ...(onChange && { onChange }),
  });
}

/** The reasons for a count are those of the company's operation of this name. */
const REASONS = sql<ReasonUseAC, []>`
  SELECT r.* FROM bfrdReasonUseAC r JOIN bfrdACTransaction t ON t.ACTransID = r.ACTransID
  WHERE t.ACTransCode = 'STOCKTAKING' ORDER BY r.Id`;
const OTHER_SALESMEN = sql<ToOwner, [ownerId: number]>`
  SELECT * FROM bfrdToOwner WHERE ToOwnerID <> ? ORDER BY Id`;

/** The device may not know the customer that the salesman is bound to. */
const BOUND_CUSTOMER = sql<{ CustomerID: number }, [customerId: number | null]>`
  SELECT CustomerID FROM bfrdCustomer WHERE CustomerID = ?`;

/** What the first page offers, and who pays for what is missing: the salesman himself comes first among those who may have the van next. */
export async function readAddress({ tolka }: App, tx: Transaction) {
  const owner = await tolka.getOwner(tx);
  const others = await tx.getData(OTHER_SALESMEN, owner?.OwnerID ?? 0);
  const himself = owner && {
    ToOwnerID: owner.OwnerID,
    ...namesFrom(owner, 'OwnerDesc', 'ToOwnerDesc'),
  };
  const buyer = await tx.getRecord(BOUND_CUSTOMER, owner?.BindedCustomerID ?? null);
  return {
    owner,
    buyerId: buyer?.CustomerID,
    OwnerVanStore: himself ? [himself, ...others] : others,
    reasonsData: await tx.getData(REASONS),
  };
}

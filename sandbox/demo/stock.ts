/**
 * What the van holds: enough of most items for a day with forty customers, little of some and nothing of a few, so that every
 * state of a list can be seen. Goods in batches, with serial numbers and by weight have theirs.
 */
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import {
  bfrdItemBatch,
  bfrdItemStatus,
  bfrdItemStatusCustomer,
  bfrdOwnerItemBatchQty,
  bfrdOwnerItemQty,
} from '../../src/data/tables/stock.ts';
import { inLan, rows, setting } from '../data.ts';
import { type CatalogueItem, items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/** Stands as the batch of goods that have none. */
const NO_BATCH = '0';

const STATUS = { good: 0, shortDated: 1, damaged: 2, expired: 3 };

/** The pieces that are left of what sells out today. */
const RUNNING_OUT: Record<number, number> = {
  1013: 38, // Still water 600 ml
  2041: 30, // Laban 200 ml
  4011: 22, // Tuna in oil 95 g
  4082: 5, // Green peas 400 g
};

/** What a day's boxes of an item are worth, beside those that are always loaded. */
const DAILY_VALUE = 400;

interface Held {
  ItemStatusID?: number;
  ItemBatch?: string;
  ItemBatchTo?: string;
  OwnerItemQty: number;
  OwnerItemCWQty?: number;
}

/** Of fresh goods and gifts there are a few boxes; of all else the more, the cheaper a box is. */
function piecesOf({ ItemID, packs: [pack = 1], price, batches, free }: CatalogueItem, index: number): number {
  const few = (index % 5) + 1;
  const boxes = batches || free ? few : few + 4 + Math.round(DAILY_VALUE / (price * pack));
  return RUNNING_OUT[ItemID] ?? pack * boxes + (index % 3);
}

/** Batches are taken together here. */
function heldOf(item: CatalogueItem, index: number): Held[] {
  const { grams, serials, coupons, service, batches } = item;
  if (service) return [];
  if (grams) return [{ OwnerItemQty: 12 * grams + 340, OwnerItemCWQty: 12 }];
  // The company writes pieces that follow each other as one range.
  if (serials) return [{ ItemBatch: 'WD-4711', ItemBatchTo: 'WD-4715', OwnerItemQty: 5 }];
  if (coupons) return numbers(8, (n) => ({ ItemBatch: `${n}01`, ItemBatchTo: `${n}20`, OwnerItemQty: 1 }));
  if (index % 11 === 10) return [];
  const held = [{ OwnerItemQty: piecesOf(item, index) }];
  if (batches || index % 9 > 1) return held;
  return [...held, { ItemStatusID: index % 9 ? STATUS.shortDated : STATUS.damaged, OwnerItemQty: 2 }];
}

const numbers = <Made>(count: number, make: (n: number) => Made): Made[] =>
  Array.from({ length: count }, (_, index) => make(4_711 + index));

/** A little is left of the batch that expires first, most is of the second, and the third is still in the warehouse. */
const inBatches = (quantity: number) => [
  { expires: 6, OwnerItemQty: Math.floor(quantity / 4) },
  { expires: 20, OwnerItemQty: Math.ceil((quantity * 3) / 4) },
  { expires: 34, OwnerItemQty: 0 },
];

export default demo(({ days }) => {
  const stock = items.flatMap((item, index) => heldOf(item, index).map((held) => ({ ...item, ...held })));
  const batches = stock
    .filter((held) => held.batches)
    .flatMap(({ ItemID, OwnerItemQty }) =>
      inBatches(OwnerItemQty).map((batch, index) => ({
        ...batch,
        ItemID,
        BatchID: ItemID * 10 + index,
        BatchNumber: `L${days.number(batch.expires - 45)}`,
      })),
    );

  return [
    rows(bfrdSetting, [
      setting('ItemBatchStaticValue', NO_BATCH),
      setting('DefaultStockAdjustmentOutStatus', STATUS.good),
      // A supervisor allows it.
      setting('StockAdjustmentCancellationMode', 3),
    ]),
    rows(
      bfrdOwnerItemQty,
      stock.map(({ ItemID, ItemStatusID, ItemBatch, ItemBatchTo, OwnerItemQty, OwnerItemCWQty }) => ({
        ItemID,
        ItemStatusID: ItemStatusID ?? STATUS.good,
        ItemBatch: ItemBatch ?? NO_BATCH,
        ItemBatchTo: ItemBatchTo ?? null,
        OwnerItemQty,
        OwnerItemCWQty: OwnerItemCWQty ?? 0,
      })),
    ),
    rows(
      bfrdOwnerItemBatchQty,
      batches
        .filter(({ OwnerItemQty }) => OwnerItemQty > 0)
        .map(({ ItemID, BatchID, BatchNumber, OwnerItemQty }) => ({
          ItemID,
          ItemStatusID: STATUS.good,
          ItemBatch: BatchNumber,
          BatchID,
          OwnerItemQty,
          OwnerItemCWQty: 0,
        })),
    ),
    rows(
      bfrdItemBatch,
      batches.map(({ ItemID, BatchID, BatchNumber, expires }) => ({
        BatchID,
        ItemID,
        BatchNumber,
        BatchBarcode: `B${BatchID}`,
        ProductionDate: days.at(expires - 45),
        ExpiryDate: days.at(expires),
        BatchCreationDate: days.at(expires - 45),
      })),
    ),
    rows(bfrdItemStatus, [
      status(STATUS.good, ['Good', 'سليم', 'Bon état'], { CanBeSold: 1, SellableForAllCustomers: 1 }),
      status(STATUS.shortDated, ['Short-dated', 'قريب الانتهاء', 'Date courte'], { CanBeSold: 1 }),
      status(STATUS.damaged, ['Damaged', 'تالف', 'Endommagé']),
      status(STATUS.expired, ['Expired', 'منتهي الصلاحية', 'Périmé']),
    ]),
    // Some shops sell short-dated goods the same day.
    rows(
      bfrdItemStatusCustomer,
      everyCustomer
        .filter((_, index) => index % 4 === 0)
        .map((CustomerID) => ({ ItemStatusID: STATUS.shortDated, CustomerID })),
    ),
  ];
});

const status = (
  ItemStatusID: number,
  names: Parameters<typeof inLan>[1],
  sale: { CanBeSold?: 1; SellableForAllCustomers?: 1 } = {},
) => ({
  ItemStatusID,
  ...inLan('ItemStatusDesc', names),
  ItemStatusSequence: ItemStatusID + 1,
  CanBeSold: 0 as const,
  SellableForAllCustomers: 0 as const,
  ItemStatusMustUseAC: 0 as const,
  ReturnDateEntryModeID: null,
  ...sale,
});

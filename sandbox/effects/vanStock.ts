/** The van's stock after everything that its devices sold, returned, loaded or exchanged. */
import { serialRange } from '../../src/core/utils/serialRange.ts';
import type { Setting } from '../../src/data/tables/settings.ts';
import type { OwnerItemBatchQty, OwnerItemQty, VanStockMove } from '../../src/data/tables/stock.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { effect } from '../effect.ts';
import { piecesFor } from '../itemExchanges.ts';

/**
 * Brings two tables up to date from the same moves: the stock by batch and the stock by item.
 * Pieces handed over by colleagues are added before the moves are, and ranges are split before
 * that too, so that a move of a single piece finds its row.
 */
export default effect((data, { owner, uploaded, uploadedBy }) => {
  // The quantities take the names they have in the stock, so that addTo can add one to the other.
  // The rest of a move is dropped.
  const moves = uploaded<VanStockMove>('bfruVanStockMove').map(({ MoveQty, MoveCWQty, ...place }) => ({
    ItemID: place.ItemID,
    ItemStatusID: place.ItemStatusID,
    ItemBatch: place.ItemBatch,
    BatchID: place.BatchID,
    OwnerItemQty: MoveQty,
    OwnerItemCWQty: MoveCWQty,
  }));
  const noBatch = tableOf<Setting>(data, 'bfrdSetting').find(
    ({ SettingCode }) => SettingCode === 'ItemBatchStaticValue',
  )?.Value;

  const batches = tableOf<OwnerItemBatchQty>(data, 'bfrdOwnerItemBatchQty');
  // Only goods with a batch have a row in this table.
  addTo(
    batches,
    moves.filter(({ BatchID }) => BatchID !== 0),
  );
  const items = tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty');
  const others = Object.values(owners).filter(({ OwnerID }) => OwnerID !== owner.id);
  const got = piecesFor(
    data,
    owner.id,
    uploadedBy,
    others.map(({ OwnerID }) => OwnerID),
  );
  items.push(...got);
  // The array is emptied and refilled rather than replaced, because it is the one that addTo
  // changes below. Without moves the ranges can stay whole.
  if (moves.length > 0) items.splice(0, items.length, ...items.flatMap(oneByOne));
  // Goods in batches are kept here under the one static value, so moves of different batches of an
  // item in the same state meet in one row. Others keep their ItemBatch, which may be the number
  // of a piece.
  addTo(
    items,
    moves.map(({ BatchID, ItemBatch, ...move }) => ({
      ...move,
      ItemBatch: BatchID === 0 ? ItemBatch : (noBatch ?? ''),
      ItemBatchTo: null,
    })),
  );
});

/** The pieces of a range, so that one of them can leave it. */
function oneByOne(place: OwnerItemQty): OwnerItemQty[] {
  const { ItemBatch, ItemBatchTo, OwnerItemQty } = place;
  const numbers = OwnerItemQty > 1 && ItemBatchTo ? serialRange(ItemBatch, ItemBatchTo) : undefined;
  // Unless the range has exactly as many numbers as the quantity says, the row stays as it is.
  // That also holds for single pieces and rows without an end. A quantity of 3 with three numbers
  // becomes three rows of 1.
  if (numbers?.length !== OwnerItemQty) return [place];
  return numbers.map((number) => ({ ...place, ItemBatch: number, ItemBatchTo: number, OwnerItemQty: 1 }));
}

/**
 * The columns that both stock tables share, and all that addTo needs to know of them.
 */
type Place = Pick<OwnerItemQty, 'ItemID' | 'ItemStatusID' | 'ItemBatch' | 'OwnerItemQty' | 'OwnerItemCWQty'>;

/**
 * Adds moves to the rows with the same item, state and batch, changing the stock in place. 5
 * pieces and a move of -2 leave 3; a row that comes to 0 stays.
 */
function addTo<Stock extends Place>(stock: Stock[], moves: Stock[]): void {
  const keyOf = ({ ItemID, ItemStatusID, ItemBatch }: Place) => [ItemID, ItemStatusID, ItemBatch].join();
  const places = new Map(stock.map((place) => [keyOf(place), place]));
  for (const move of moves) {
    const place = places.get(keyOf(move));
    if (place) {
      place.OwnerItemQty += move.OwnerItemQty;
      place.OwnerItemCWQty += move.OwnerItemCWQty;
    } else {
      // What else moves there is added to it, and not to the move itself.
      const first = { ...move };
      stock.push(first);
      places.set(keyOf(move), first);
    }
  }
}

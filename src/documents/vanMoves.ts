/**
 * Which goods come into the van, or leave it, with a document: those that expire first, unless it names a batch.
 *
 *   const moves = takenFromVan(await readVanPlaces(tx), goods);
 *   await tolka.moveVanStock(tx, vou, moves);
 *   const short = await shortItem(tx, moves); // the van may hold less by now
 *   if (short) save.refuse('VanHoldsLess', core.lan(short, 'ItemName'));
 */
import type { StockMove } from '../core/product/vanStock.ts';
import type { GoodsItem, GoodsPlace } from './Goods.ts';
import { isToldOneByOne, type StockPlace } from './places.ts';
import type { PlacesOfItems } from './vanPlaces.ts';

/** Goods of an item that come or go, and where they are said to lie. */
export interface MovingGoods {
  line: GoodsItem;
  place: MovingPlace;
}
type PlaceName = Pick<StockPlace, 'ItemStatusID' | 'BatchID' | 'ItemBatch'>;
type MovingPlace = PlaceName & Pick<GoodsPlace, 'ItemQty' | 'ItemCWQty'>;

const nameOf = ({ ItemID }: Pick<GoodsItem, 'ItemID'>, { BatchID, ItemBatch, ItemStatusID }: PlaceName) => ({
  ItemID,
  ItemStatusID,
  ItemBatch,
  BatchID,
});

/** Goods that come into the van lie where they are said to. */
export const broughtIn = ({ line, place }: MovingGoods): StockMove => ({
  ...nameOf(line, place),
  Qty: place.ItemQty,
  CWQty: place.ItemCWQty,
});

/** What names its batch comes from there. All else leaves what is left of its state then. */
export function takenFromVan(held: PlacesOfItems, leaving: readonly MovingGoods[]): StockMove[] {
  const isNamed = ({ place }: Pick<MovingGoods, 'place'>) => place.BatchID > 0;
  const inOrder = [...leaving.filter(isNamed), ...leaving.filter((one) => !isNamed(one))];
  const left = new Map(held);
  return inOrder.flatMap(({ line, place }) => {
    const there = left.get(line.ItemID) ?? [];
    const moves = takenFrom(isNamed({ place }) ? there.filter(liesIn(place)) : there, line, place);
    const goneFrom = (one: StockPlace) =>
      moves.find((move) => liesIn(move)(one) && move.ItemBatch === one.ItemBatch);
    left.set(
      line.ItemID,
      there.map((one) => {
        const { CWQty = 0, Qty = 0 } = goneFrom(one) ?? {};
        return { ...one, ExistQty: one.ExistQty + Qty, ExistCWQty: one.ExistCWQty + CWQty };
      }),
    );
    return moves;
  });
}
const liesIn =
  ({ BatchID, ItemStatusID }: Pick<StockMove, 'BatchID' | 'ItemStatusID'>) =>
  (place: StockPlace): boolean =>
    place.BatchID === BatchID && place.ItemStatusID === ItemStatusID;

/** Goods of a state that lie in batches leave those that expire first. What the van does not hold is taken all the same, and refused then. */
export function takenFrom(held: readonly StockPlace[], line: GoodsItem, place: MovingPlace): StockMove[] {
  const there = held.filter(
    (one) =>
      one.ItemStatusID === place.ItemStatusID && (!isToldOneByOne(line) || one.ItemBatch === place.ItemBatch),
  );
  let left = place.ItemQty;
  let pieces = place.ItemCWQty;
  const moves = there.map((one): StockMove => {
    const taken = Math.min(left, one.ExistQty);
    // Where nothing is left no piece is, whatever it usually weighs; and no more of them leave than there are.
    const counted = taken === one.ExistQty ? one.ExistCWQty : Math.min(pieces, one.ExistCWQty);
    left -= taken;
    pieces = Math.max(0, pieces - counted);
    return { ...nameOf(line, one), Qty: -taken, CWQty: -counted };
  });
  if (left > 0) moves.push({ ...nameOf(line, place), Qty: -left, CWQty: -pieces });
  return moves.filter(({ Qty }) => Qty !== 0);
}

/** What a van should hold of the goods that sell every day, how much of them is ordered at a time, and what the company would load. */
import { bfrdItemLoadLimit } from '../../src/data/tables/loads.ts';
import { rows } from '../data.ts';
import { type CatalogueItem, items } from './catalogue.ts';
import { demo } from './demo.ts';

/** Water, laban and tuna run out today. */
const SOLD_DAILY = [1013, 2041, 4011];
/** Fresh goods and what is told piece by piece are loaded as the day wants it. */
const isLimited = (
  { batches, coupons, free, grams, ItemID, serials, service }: CatalogueItem,
  index: number,
) =>
  SOLD_DAILY.includes(ItemID) ||
  (index % 6 === 0 && !(batches || coupons || free || grams || serials || service));

export default demo(() => [
  rows(
    bfrdItemLoadLimit,
    items.filter(isLimited).map(({ ItemID, packs: [box = 1, boxes = 1] }) => {
      const carton = box * boxes;
      return {
        ItemID,
        MinQty: carton,
        MaxQty: 40 * carton,
        MinOrderQty: box,
        MinLoadQty: 0,
        SugVanQty: 2 * carton,
        TargetQty: 60 * carton,
        AchievedQty: 2 * carton,
      };
    }),
  ),
]);

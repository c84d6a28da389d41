/** What becomes of a count, by the company's `VanStocktakingMode`. */
import { SOUND } from '../../data/tables/stock.ts';
import type { StockPlace } from '../../documents/places.ts';

export interface SettlingMode {
  /** What is found there goes back to the warehouse, unless the salesman says otherwise. */
  unloads: (place: StockPlace) => boolean;
  /** He may say how much of it does. */
  typesUnload: boolean;
}

/** Who counts here pays for what is missing. */
const settling: Readonly<Record<number, SettlingMode>> = {
  3: { unloads: () => false, typesUnload: true },
  6: { unloads: () => true, typesUnload: true },
  7: { unloads: ({ ItemStatusID }) => ItemStatusID !== SOUND, typesUnload: true },
  8: { unloads: () => false, typesUnload: false },
};

/** Nothing where the company only wants to know what there is: then an item is counted as a whole, whatever state its goods are in. */
export const settlingMode = (mode: number): SettlingMode | undefined => settling[mode];

/** What a quantity that was found or goes back has to meet, before it stands in the count. */
import type { App } from '../../app.ts';
import type { Check } from '../../ui/asking/agree.ts';
import type { CountedPlace, CountField, CountLine } from './Count.ts';

/** A quantity that is about to be entered at a place. */
export interface CountEntry {
  app: App;
  line: CountLine;
  place: CountedPlace;
  value: number;
  /** It was typed, or scanned, for the whole item. */
  total?: number;
  /** It takes what was found with it. */
  fills: boolean;
}

/** More digits are a slip. */
const MOST_DIGITS = 8;
const isNoSlip: Check<CountEntry> = ({ value }) =>
  String(value).length > MOST_DIGITS ? { message: 'QTYOverAllowed' } : undefined;

/** The value of `ValidateStocktakingMaxStockVal` with which nobody finds more than there should be. */
const NO_SURPLUS = 2;
const isNoSurplus: Check<CountEntry> = ({ app, line, total }) =>
  total !== undefined &&
  total > line.VanQty &&
  app.tolka.getSetting('ValidateStocktakingMaxStockVal', 1) === NO_SURPLUS
    ? { message: 'QtyOverVan', params: [app.utils.unitText(line, line.VanQty) || 0] }
    : undefined;

const isWhole: Check<CountEntry> = ({ app, line, value }) =>
  app.utils.checkEnforceMinUnitPolicy(line, value)
    ? undefined
    : { message: 'EnforceMinUnit', params: [app.core.lan(line, 'ItemName')] };

const tooMuch = { message: 'UnloadQtyOverStock' };
const tooManyPieces = { message: 'UnloadCWQtyOverCWStock' };

const holdsUnloaded: Check<CountEntry> = ({ fills, place, value }) =>
  !fills && value < place.UnloadQty ? tooMuch : undefined;
const holdsUnloadedPieces: Check<CountEntry> = ({ fills, place, value }) =>
  !fills && value < place.UnloadItemCWQty ? tooManyPieces : undefined;

/** Whatever weighs something is one piece at least. */
const hasPieces: Check<CountEntry> = ({ place, value }) =>
  value === 0 && place.ItemQty > 0 ? { message: 'CWQuantityCantBeZero' } : undefined;

const isCounted: Check<CountEntry> = ({ place }) =>
  place.IsChecked === 1 ? undefined : { message: 'EnterStockQty' };
const isFound: Check<CountEntry> = ({ place, value }) => (value > place.ItemQty ? tooMuch : undefined);
const areFound: Check<CountEntry> = ({ line, place, value }) => {
  if (value > place.StockItemCWQty) return tooManyPieces;
  const weight = Math.round(value * (line.ItemCWNominalQty ?? 0));
  return place.UnloadQty === 0 && weight > place.ItemQty ? tooMuch : undefined;
};

export const countChecks: Readonly<Record<CountField, readonly Check<CountEntry>[]>> = {
  ItemQty: [isNoSlip, isNoSurplus, isWhole, holdsUnloaded],
  StockItemCWQty: [isNoSlip, isWhole, hasPieces, holdsUnloadedPieces],
  UnloadQty: [isCounted, isWhole, isFound],
  UnloadItemCWQty: [isCounted, isWhole, areFound],
};

/** What follows from an entry: a weight from its pieces, where nothing was said of it yet, and no piece where there is no weight. */
export function withWeight(
  { line, place }: Pick<CountEntry, 'line' | 'place'>,
  field: CountField,
  value: number,
): Partial<Record<CountField, number>> {
  const weight = Math.round(value * (line.ItemCWNominalQty ?? 0));
  if (field === 'StockItemCWQty' && place.ItemQty === 0) return { [field]: value, ItemQty: weight };
  if (field === 'UnloadItemCWQty' && place.UnloadQty === 0) return { [field]: value, UnloadQty: weight };
  if (field === 'ItemQty' && value === 0) return { ItemQty: 0, StockItemCWQty: 0 };
  if (field === 'UnloadQty' && value === 0) return { UnloadQty: 0, UnloadItemCWQty: 0 };
  return { [field]: value };
}

/** What the company's settings make different at the counter of a shop, where goods and people are not to wait for questions. */
import type { App } from '../../app.ts';
import type { Item } from '../../data/tables/items.ts';
import { type NamedState, SOUND } from '../../data/tables/stock.ts';
import { isToldOneByOne, placeIn, type StockPlace } from '../../documents/places.ts';
import type { PricedPart } from './voucherKinds.ts';

export interface CounterTerms {
  /** The place of good stock where there is none of it. */
  noStock: StockPlace;
  /** More is sold than there is: the shop puts its stock right later. */
  sellsBelowZero: boolean;
  /** Stands as the number of cash on receipts, where the company has one for it. */
  cashNumber: string;
  /** The discounts of the price list that are taken off what comes back without its invoice too. */
  discountsOnReturns: Readonly<Record<'CashDiscountPer' | 'ItemDiscountPer', boolean>>;
}

/** The values of `ValidateStockOnPOSOperations` with which nothing is sold that is not there. */
const KEEPS_TO_STOCK = [1, 3];

export function counterTermsOf({ tolka }: App, states: readonly NamedState[]): CounterTerms {
  const isOn = (code: string): boolean => tolka.getSetting(code, 0) === 1;
  const good = states.find(({ ItemStatusID }) => ItemStatusID === SOUND) ?? { ItemStatusID: SOUND };
  return {
    noStock: placeIn(good, { ItemBatch: tolka.getSetting('ItemBatchStaticValue', '') }),
    sellsBelowZero: !KEEPS_TO_STOCK.includes(tolka.getSetting('ValidateStockOnPOSOperations', 1)),
    cashNumber: String(tolka.getSetting('PaymentCashNumber', '')),
    discountsOnReturns: {
      CashDiscountPer: isOn('ApplyCashDiscountInReturn'),
      ItemDiscountPer: isOn('ApplyClassDiscountInReturn'),
    },
  };
}

/** What comes back has its usual state first among its places. */
export const usualState = (places: readonly StockPlace[], part: PricedPart): number | undefined =>
  part === 'Invoice' ? SOUND : places[0]?.ItemStatusID;

/**
 * The places of an item at the counter, with the one that is meant where nobody says another: good stock for what is sold, and for what comes
 * back the state in which it usually does. Of several batches or serials somebody has to tell which.
 */
export function withUsualPlace(
  places: readonly StockPlace[],
  part: PricedPart,
  item: Pick<Item, 'ItemTypeID' | 'ItemIsService'>,
  { noStock }: CounterTerms,
): readonly StockPlace[] {
  if (isToldOneByOne(item) || item.ItemIsService) return places;
  const state = usualState(places, part);
  const [usual, another] = places.filter(({ ItemStatusID }) => ItemStatusID === state);
  if (another) return places;
  if (usual) return places.map((place) => (place === usual ? { ...place, isUsual: true } : place));
  return part === 'Invoice' ? [{ ...noStock, isUsual: true }, ...places] : places;
}

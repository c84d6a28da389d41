/** What was entered on the lines of a voucher, and nothing that follows from it: this is what outlives a killed app. */

import type { Choice, StockPlace } from '../../documents/places.ts';
import type { Part, PricedPart } from './kinds.ts';
import type { DistributionEntries, PartEntries } from './partFields.ts';
import type { ChosenSales } from './returns/earlierSales.ts';

/** What can be entered in each part. */
export interface EntriesOf extends Record<PricedPart, PartEntries> {
  Distribution: DistributionEntries;
}

export type EnteredPart<P extends Part = PricedPart> = Partial<EntriesOf[P]> & {
  /** Where the goods come from, as far as somebody has chosen. */
  choice?: Choice | undefined;
  /** Places that nobody knew of: the serials of goods that come back. */
  found?: readonly StockPlace[];
  /** The earlier invoices that goods come back from, as far as somebody has chosen. */
  chosenSales?: ChosenSales;
};

export type Entered = { [P in Part]?: EnteredPart<P> } & {
  ItemNote?: string | undefined;
};

export const PRICED_PARTS = ['Invoice', 'Return', 'Order'] as const satisfies PricedPart[];

/** Whether anything of the item was entered in this part. */
export function hasQuantity(entered: Entered | undefined, part: Part): boolean {
  const { Distribution } = entered ?? {};
  if (part === 'Distribution') {
    return Boolean(Distribution?.ShelfQty || Distribution?.StoreQty || Distribution?.IsExist);
  }
  const { ItemQty, BonusQty } = entered?.[part] ?? {};
  return Boolean(ItemQty || BonusQty);
}

export const isFilled = (entered: Entered | undefined): boolean =>
  [...PRICED_PARTS, 'Distribution' as const].some((part) => hasQuantity(entered, part));

/** Takes what is sold of an item off a voucher. What comes back of it stays. */
export const NOTHING_SOLD = {
  ItemQty: 0,
  BonusQty: 0,
  ItemCWQty: 0,
  ItemBonusCWQty: 0,
  ItemOrderedQty: 0,
} satisfies Partial<PartEntries>;

/**
 * A price or a discount that a supervisor has allowed was allowed for a quantity: for more of the item she is asked again. She sees the
 * new quantity, with price and discount as they are.
 */
import type { Check } from '../asking.ts';
import { startPrices } from '../items/startPrices.ts';
import { UNITS, type UnitPrices } from '../items/unitPrices.ts';
import type { PricedPart } from '../kinds.ts';
import { documentOf } from '../save/documents.ts';
import { discountDetails, priceDetails } from './approvalDetails.ts';
import type { Entry } from './lineChecks.ts';
import type { Discount } from './lineDiscounts.ts';
import type { PlacedEntry } from './placedQuantity.ts';
import './priceMessages.ts';

type QuantityCheck = Check<Entry & { place?: PlacedEntry['place'] | undefined }>;

/** Nothing where there is no more of it than before. */
const moreOf = (
  part: PricedPart,
  { line, place, value }: Parameters<QuantityCheck>[0],
): number | undefined => {
  const { ItemQty, SelectedItemQty } = line[part];
  const quantity = place ? SelectedItemQty + value - place.ItemQty : value;
  return quantity > ItemQty ? quantity : undefined;
};

const again = { countsFor: 'entry', isRenewal: true } as const;

const price =
  (part: PricedPart): QuantityCheck =>
  (entry) => {
    const { line, voucher } = entry;
    const quantity = moreOf(part, entry);
    const listed = startPrices(line, part, voucher.terms);
    const isListed = UNITS.every(
      (unit) => line[part][`ItemPriceUnit${unit}`] === listed[`ItemPriceUnit${unit}`],
    );
    if (quantity === undefined || isListed) return undefined;
    const prices: UnitPrices = line[part];
    return {
      ...again,
      message: 'ReadACToChangePrice',
      approval: 'CHNGITMPRICE',
      document: documentOf[part],
      readDetails: () => priceDetails({ ...entry, part }, prices, quantity),
    };
  };

const discount =
  (part: PricedPart, kind: Discount, approval: string): QuantityCheck =>
  (entry) => {
    const { line, voucher } = entry;
    const quantity = moreOf(part, entry);
    const { [`${kind}Per` as const]: rate } = line[part];
    const isListed = rate === startPrices(line, part, voucher.terms)[`${kind}Per`];
    if (quantity === undefined || isListed) return undefined;
    const kept = { ...entry, part, discount: kind, isAmount: false, rate };
    return {
      ...again,
      message: approval,
      approval,
      document: documentOf[part],
      details: discountDetails(kept, quantity),
    };
  };

/** For the end of a list of checks on a quantity. */
export const allowedBefore = (part: PricedPart): readonly QuantityCheck[] => [
  price(part),
  discount(part, 'CashDiscount', 'CHNGCSHDISCOUNT'),
  discount(part, 'ItemDiscount', 'CHNGITMDISCOUNT'),
];

/**
 * A price or a discount that a supervisor has allowed was allowed for a quantity: for more of the item she is asked again. She sees the
 * new quantity, with price and discount as they are.
 */
import type { Check, Objection } from '../../../ui/asking/agree.ts';
import { startPrices } from '../items/startPrices.ts';
import { PRICES } from '../items/unitPrices.ts';
import type { PricedPart } from '../kinds.ts';
import type { PartEntries } from '../partFields.ts';
import type { Entry } from './lineChecks.ts';
import { type Discount, discountApprovals } from './lineDiscounts.ts';
import { priceApprovals } from './linePrices.ts';
import type { PlacedEntry } from './placedQuantity.ts';

type QuantityEntry = Entry & { place?: PlacedEntry['place'] | undefined };
type QuantityCheck = Check<QuantityEntry>;

/** Nothing where there is no more of it than before, and where these values are those that the line began with. */
const ofMore =
  (
    part: PricedPart,
    fields: readonly (keyof PartEntries)[],
    check: (entry: QuantityEntry, quantity: number) => Objection | undefined,
  ): QuantityCheck =>
  (entry) => {
    const { line, place, value, voucher } = entry;
    const { ItemQty, SelectedItemQty } = line[part];
    const quantity = place ? SelectedItemQty + value - place.ItemQty : value;
    if (quantity <= ItemQty) return undefined;
    const start = startPrices(line, part, voucher.terms);
    const objection = fields.some((field) => line[part][field] !== start[field]) && check(entry, quantity);
    return objection ? { ...objection, isRenewal: true } : undefined;
  };

const discount = (part: PricedPart, kind: Discount): QuantityCheck =>
  ofMore(part, [`${kind}Per`], (entry, quantity) => {
    const { [`${kind}Per` as const]: rate } = entry.line[part];
    return discountApprovals[kind]({ ...entry, part, discount: kind, isAmount: false, rate, quantity });
  });

/** For the end of a list of checks on a quantity. */
export const allowedBefore = (part: PricedPart): readonly QuantityCheck[] => [
  ...priceApprovals.map((check) =>
    ofMore(part, PRICES, (entry, quantity) => {
      const { ItemPriceUnit1, ItemPriceUnit2, ItemPriceUnit3, ItemPriceUnit4 } = entry.line[part];
      const prices = { ItemPriceUnit1, ItemPriceUnit2, ItemPriceUnit3, ItemPriceUnit4 };
      return check({ ...entry, part, prices, value: [], quantity });
    }),
  ),
  discount(part, 'CashDiscount'),
  discount(part, 'ItemDiscount'),
];

/** What a quantity of an item has to meet, whatever it is entered for. Each list of checks takes those it needs, in its order. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { type PlacedQuantities, takenWith, type Use } from '../../../documents/places.ts';
import type { Check, Objection } from '../../../ui/asking/agree.ts';
import type { Line, PartEntries } from '../lines.ts';
import { sellsOnline } from '../onlineSales.ts';
import { isCreditByItem } from '../saleTypes.ts';
import { documentOf } from '../save/voucherDocuments.ts';
import { PRICES, startPrices } from '../unitPrices.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { type Discount, discountApprovals, discountFields } from './discountRules.ts';
import { type Entry, lineFigures } from './lineEntry.ts';
import { priceApprovals } from './linePrices.ts';
import './messages.ts';

type LineCheck = Check<Entry>;

const PROMOTED = 2;

export const notOnlyPromoted: LineCheck = ({ line }) =>
  line.ItemKindID === PROMOTED ? { message: 'CantSellPromotedItem' } : undefined;

export const isForSale: LineCheck = ({ line }) =>
  line.ViewInSales ? undefined : { message: 'CantSellItem' };

export const isSoldOnCredit: LineCheck = ({ app, voucher, line }) => {
  const isRefused = voucher.header.invoiceType === 'creditInvoice' && !line.AllowCreditSales;
  return isRefused && isCreditByItem(app) ? { message: 'NotAllowCreditSales' } : undefined;
};

// What is given away --------------------------------------------------------------------------------------------------

/** The values of `EnableUserDefineBonus`. */
const BonusMode = {
  free: 1,
  approved: 2,
  never: 3,
  /** As 2, but nothing is given of what is sold by weight. */
  approvedByPiece: 4,
};

/** Why nothing of the item can be given away, whoever approves. */
function whyNot({ tolka }: App, { AllowChangeBonus, IsCWItem }: Line): string | undefined {
  const mode = tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
  if (mode === BonusMode.never || AllowChangeBonus === 0) return 'CantEditBouns';
  return mode === BonusMode.approvedByPiece && IsCWItem ? 'BonusNotAllowedForCWItems' : undefined;
}

/** Whether the salesman may give something away on a line. The company decides, for all items and for each. */
export const canHaveBonus = (app: App, line: Line): boolean => whyNot(app, line) === undefined;

export const mayGiveBonus = ({ app, line }: Entry): Objection | undefined => {
  const message = whyNot(app, line);
  return message ? { message } : undefined;
};

/** What is sold by weight is given in pieces as well. */
export const isBonusApproved =
  (part: PricedPart, field: 'BonusQty' | 'ItemBonusCWQty' = 'BonusQty') =>
  (entry: Entry & { place?: PlacedQuantities | undefined }): Objection | undefined => {
    const { app, line, place, value } = entry;
    const mode = app.tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
    if (mode !== BonusMode.approved && mode !== BonusMode.approvedByPiece) return undefined;
    const elsewhere = place ? sumOf(line[part].places, (one) => one[field]) - place[field] : 0;
    return {
      message: 'ReadACToChangeBonus',
      approval: 'BONUSQTY',
      covers: lineFigures({ ...entry, part }, { [field]: value + elsewhere }, 0),
      document: documentOf[part],
      details: { ACCustomField8: value },
    };
  };

// What was allowed before ---------------------------------------------------------------------------------------------

type QuantityEntry = Entry & { place?: PlacedQuantities | undefined };
type QuantityCheck = Check<QuantityEntry>;

/** Asks only where there is more of the item than before, and where these fields are not what the line began with. */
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
  ofMore(part, [discountFields[kind].rate], (entry, quantity) => {
    const { [discountFields[kind].rate]: rate } = entry.line[part];
    return discountApprovals[kind]({ ...entry, part, discount: kind, isAmount: false, rate, quantity });
  });

/**
 * A price or a discount that a supervisor has allowed was allowed for a quantity: for more of the item she is asked again. She sees the
 * new quantity, with price and discount as they are.
 * These checks stand at the end of a list.
 */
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

// Places --------------------------------------------------------------------------------------------------------------

/** More than there is on the van, or in the warehouse. The user hears how much that is. */
export const overStock = (
  { app, line, voucher }: Pick<Entry, 'app' | 'line' | 'voucher'>,
  there: number,
  isOfPieces = false,
): Objection => ({
  message: sellsOnline(voucher) ? 'QtyOverOnlineWHQty' : 'QtyOverVan',
  params: [stockText(app, line, there, isOfPieces)],
});

/** In its units, as the item list shows it. */
export const stockText = ({ utils }: App, line: Line, there: number, isOfPieces = false): string =>
  utils.unitText(line, Math.max(0, there), isOfPieces) || '0';

type PlacedReturn = Check<Entry & { use: Use; place?: PlacedQuantities | undefined }>;

/** Each batch comes back as far as it was sold, and as far as it was given. */
export const isOfBatch: PlacedReturn = ({ line, use, place, value }) =>
  place?.sold &&
  line.rfi?.isNetPrice &&
  takenWith(true, line.Return.places, place, use) + value - place[use] > place.sold[use]
    ? { message: 'SelectedQtyExceedInvoiceBatchQty' }
    : undefined;

/** A serial comes back once, paid or free. */
export const isOnce: PlacedReturn = ({ place, use, value }) =>
  place && value + place.TotalQty - place[use] > place.ExistQty
    ? { message: 'ItemBatchExists', params: [place.ItemBatch] }
    : undefined;

/** A batch comes back once, in whatever states it does. */
export const isInBatch: PlacedReturn = ({ app, line, use, place, value }) =>
  place && takenWith(true, line.Return.places, place, 'TotalQty') + value - place[use] > place.ExistQty
    ? { message: 'QtyOverBatchQty', params: [stockText(app, line, place.ExistQty)] }
    : undefined;

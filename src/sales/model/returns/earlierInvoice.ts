/**
 * An invoice that goods come back from. It says how much of each item the customer may return, and what he paid for it. What he
 * has returned since is taken off by whoever reads the invoice.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type {
  EarlierBatch,
  EarlierInvoice,
  EarlierLine,
  EarlierSerial,
} from '../../../data/tables/earlierInvoices.ts';
import type { ItemBatch } from '../../../data/tables/stock.ts';
import { byItem } from '../../../documents/places.ts';
import type { InvoicePromotions } from '../../promotions/earlierPromotions.ts';

export interface ReferencedInvoice extends Partial<InvoicePromotions> {
  InvoiceHeader: Pick<
    EarlierInvoice,
    'InvoiceID' | 'InvoiceType' | 'InvoiceNumber' | 'InvoiceGuid' | 'InvoiceTotalVal' | 'IsNetPrice'
  > & {
    InvoiceDate?: string;
    /** The customer's request that is fulfilled: it says what comes back. */
    ReturnRequestID?: number;
  };
  InvoiceDetail: readonly EarlierLine[];
  InvoiceSerialDetail: readonly EarlierSerial[];
  InvoiceBatchDetail: readonly EarlierBatch[];
  /** Batches that the device may not know. */
  InvoiceBatchInfo?: readonly ItemBatch[];
}

/** What the invoice says of an item. */
export interface SoldLine {
  InvoiceItemQty: number;
  /** Free of charge: by the salesman, and with what promotions gave. */
  InvoiceItemBonusCustomQty: number;
  InvoiceItemBonusTotalQty: number;
  /** Of the smallest unit; below 0 where the item must not come back. */
  InvoiceItemPrice: number;
  /** False where the price spreads what was paid over free goods too: they come back like the others. */
  isNetPrice: boolean;
  ItemDiscountPer: number;
  CashDiscountPer: number;
  /** The values that go with its price, as they were rounded there. */
  ofPiece?: OfPiece;
  /** What promotions took off each of it. Of a single invoice they are calculated anew, for what the customer keeps. */
  promotionVal?: number;
  /** What the customer's points took off all of it. */
  InvoiceItemLoyaltyDiscountVal?: number;
  ItemTaxPer: number;
  /** How far the tax that is left of it differs from its rate, since taxes are rounded. */
  taxRounding?: number;
  /** It was given away by a free invoice. */
  isGiven?: boolean;
}

/** What each of the smallest unit had of them. */
export interface OfPiece {
  discounts: readonly number[];
  cashDiscount: number;
  excise: number;
  freeExcise: number;
  /** On goods that cost nothing, beside paid ones or on a free invoice. */
  freeTax: number;
  givenTax: number;
  /** The tax on free goods, where these come back like the others. */
  spreadTax: number;
}

/** The type of free invoices. */
const FREE_INVOICE = 9;

interface Sold {
  InvoiceHeader: Pick<EarlierInvoice, 'InvoiceType' | 'IsNetPrice'>;
  InvoiceDetail: readonly EarlierLine[];
}

/** An item may stand on several lines, one for each state that it was sold in. */
export function soldLines({ InvoiceHeader, InvoiceDetail }: Sold): Map<number, SoldLine> {
  const isNetPrice = InvoiceHeader.IsNetPrice !== 0;
  const isGiven = InvoiceHeader.InvoiceType === FREE_INVOICE;
  const sold = new Map(
    [...byItem(InvoiceDetail)].map(([ItemID, lines]) => [
      ItemID,
      soldLine(lines.map(withTaxes), isNetPrice, isGiven),
    ]),
  );
  handRoundingOn([...sold.values()]);
  return sold;
}

/**
 * A discount may come back with other goods than it was given on. What was rounded on goods that are all back is then made up for
 * by others with the same tax.
 */
function handRoundingOn(sold: readonly SoldLine[]): void {
  const isBack = (one: SoldLine) => returnableQty(one) === 0 && one.InvoiceItemBonusTotalQty === 0;
  for (const line of sold.filter(isBack)) {
    const next = sold.find((one) => returnableQty(one) > 0 && one.ItemTaxPer === line.ItemTaxPer);
    if (next) next.taxRounding = exact((next.taxRounding ?? 0) + (line.taxRounding ?? 0));
  }
}

type Sum = (...columns: (keyof EarlierLine)[]) => number;

function soldLine(lines: readonly EarlierLine[], isNetPrice: boolean, isGiven: boolean): SoldLine {
  const sum: Sum = (...columns) => sumOf(lines, (line) => sumOf(columns, (column) => Number(line[column])));
  const quantity = sum('InvoiceItemQty');
  const free = sum('InvoiceItemBonusTotalQty');
  const value = sum('InvoiceItemQtyPriceVal');
  const share = (part: number, whole: number) => (whole > 0 ? part / whole : 0);
  // A price that is spread over free goods has its discounts in it.
  const off: Sum = (...columns) => (isNetPrice ? sum(...columns) : 0);
  const [excise, freeExcise] = [sum('InvoiceItemTaxExciseItemVal'), sum('InvoiceItemTaxExciseBonusVal')];
  const [tax, freeTax] = [sum('InvoiceItemTaxVal'), sum('InvoiceItemTaxBonusVal')];
  const net = sum('InvoiceItemTotalVal') - tax - sum('InvoiceItemStampVal');
  const rest = exact(tax - freeTax - net * lines[0]!.InvoiceItemTaxPer);
  return {
    InvoiceItemQty: quantity,
    InvoiceItemBonusCustomQty: sum('InvoiceItemBonusCustomQty'),
    InvoiceItemBonusTotalQty: free,
    InvoiceItemPrice: priceOf(lines, isNetPrice, sum),
    isNetPrice,
    ItemDiscountPer: share(off('InvoiceItemDiscountVal', 'InvoiceDiscountVal'), value),
    CashDiscountPer: share(off('InvoiceCashDiscountVal'), value),
    ofPiece: {
      discounts: [share(off('InvoiceItemDiscountVal'), quantity), share(off('InvoiceDiscountVal'), quantity)],
      cashDiscount: share(off('InvoiceCashDiscountVal'), quantity),
      excise: isNetPrice ? share(excise, quantity) : share(excise + freeExcise, quantity + free),
      freeExcise: isNetPrice ? share(freeExcise, free) : 0,
      freeTax: isNetPrice ? share(freeTax, free) : 0,
      givenTax: isGiven ? share(rest, quantity) : 0,
      spreadTax: isNetPrice ? 0 : share(freeTax, quantity + free),
    },
    promotionVal: share(off('InvoiceItemPromotionDiscountVal'), quantity),
    InvoiceItemLoyaltyDiscountVal: off('InvoiceItemLoyaltyDiscountVal'),
    ItemTaxPer: lines[0]!.InvoiceItemTaxPer,
    taxRounding: isGiven ? 0 : rest,
    isGiven,
  };
}

/** A line with what was charged besides the price. Where that is spread over free goods, it has its discounts in it. */
export function withTaxes<Line extends EarlierLine>(line: Line): Line {
  const told = withToldTaxes(line);
  if (line.IsNetPrice) return told;
  return {
    ...told,
    InvoiceItemQtyPriceVal: exact(line.InvoiceItemQtyPriceVal - line.InvoiceItemTotalDiscountVal),
    ...{ InvoiceItemDiscountVal: 0, InvoiceItemPromotionDiscountVal: 0, InvoiceItemLoyaltyDiscountVal: 0 },
    ...{ InvoiceDiscountVal: 0, InvoiceCashDiscountVal: 0, InvoiceItemTotalDiscountVal: 0 },
    InvoiceItemTaxExciseItemVal: exact(
      Number(told.InvoiceItemTaxExciseItemVal) + Number(told.InvoiceItemTaxExciseBonusVal),
    ),
    InvoiceItemTaxExciseBonusVal: 0,
  };
}

/** Where the company does not tell it, it follows from the rest. */
function withToldTaxes<Line extends EarlierLine>(line: Line): Line {
  if (typeof line.InvoiceItemTaxBonusVal === 'number') return line;
  const { InvoiceItemTaxVal, InvoiceItemTotalVal } = line;
  const net = InvoiceItemTotalVal - InvoiceItemTaxVal;
  const besides = net - line.InvoiceItemQtyPriceVal + line.InvoiceItemTotalDiscountVal;
  const onFree = line.InvoiceItemBonusTotalQty > 0 ? InvoiceItemTaxVal - net * line.InvoiceItemTaxPer : 0;
  return {
    ...line,
    InvoiceItemTaxExciseItemVal: exact(Math.max(0, besides)),
    InvoiceItemTaxExciseBonusVal: 0,
    InvoiceItemTaxBonusVal: exact(Math.max(0, onFree)),
    InvoiceItemStampVal: 0,
  };
}

/** What a piece has cost there: a carton may have been cheaper than its pieces. */
function priceOf(lines: readonly EarlierLine[], isNetPrice: boolean, sum: Sum): number {
  const [{ InvoiceItemPrice, InvoicePriceDistributed }] = lines as [EarlierLine];
  if (InvoiceItemPrice < 0) return InvoiceItemPrice;
  const value = sum('InvoiceItemQtyPriceVal');
  const quantity = sum('InvoiceItemQty');
  if (isNetPrice) return quantity > 0 ? exact(value / quantity) : InvoiceItemPrice;
  if (InvoicePriceDistributed !== null) return InvoicePriceDistributed;
  // The company tells it with the next download: what was paid, for each piece that he got.
  const all = quantity + sum('InvoiceItemBonusTotalQty');
  return all > 0 ? exact((value - sum('InvoiceItemTotalDiscountVal')) / all) : 0;
}

/** How many may come back as goods that were paid for. */
export const returnableQty = ({ isNetPrice, ...sold }: SoldLine): number =>
  sold.InvoiceItemQty + (isNetPrice ? 0 : sold.InvoiceItemBonusTotalQty);

/**
 * An invoice that goods come back from. It says how much of each item the customer may return, and what he paid for it. What he
 * has returned since is taken off by whoever reads the invoice.
 */
import { exact } from '../../../core/utils/numbers.ts';
import type {
  EarlierBatch,
  EarlierInvoice,
  EarlierLine,
  EarlierSerial,
} from '../../../data/tables/earlierInvoices.ts';
import type { ItemBatch } from '../../../data/tables/stock.ts';
import type { InvoicePromotions } from '../../promotions/earlierPromotions.ts';
import { byItem } from '../places.ts';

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
  /** What these discounts took off each of the smallest unit, where that is known: each of them was rounded by itself. */
  discounts?: Discounts;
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

export interface Discounts {
  item: readonly number[];
  cash: readonly number[];
}

/** The type of free invoices. */
const FREE_INVOICE = 9;

interface Sold {
  InvoiceHeader: Pick<EarlierInvoice, 'InvoiceType' | 'IsNetPrice'>;
  InvoiceDetail: readonly EarlierLine[];
}

/** An item may stand on several lines, one for each state that it was sold in. */
export function soldLines({ InvoiceHeader, InvoiceDetail }: Sold): Map<number, SoldLine> {
  const sold = new Map(
    [...byItem(InvoiceDetail)].map(([ItemID, lines]) => [
      ItemID,
      {
        ...soldLine(lines, InvoiceHeader.IsNetPrice !== 0),
        isGiven: InvoiceHeader.InvoiceType === FREE_INVOICE,
      },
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
  for (const line of sold.filter((one) => returnableQty(one) === 0)) {
    const next = sold.find((one) => returnableQty(one) > 0 && one.ItemTaxPer === line.ItemTaxPer);
    if (next) next.taxRounding = exact((next.taxRounding ?? 0) + (line.taxRounding ?? 0));
  }
}

type Sum = (...columns: (keyof EarlierLine)[]) => number;

function soldLine(lines: readonly EarlierLine[], isNetPrice: boolean): SoldLine {
  const sum: Sum = (...columns) =>
    lines.reduce(
      (total, line) => columns.reduce((ofLine, column) => ofLine + Number(line[column]), total),
      0,
    );
  const value = sum('InvoiceItemQtyPriceVal');
  const tax = sum('InvoiceItemTaxVal');
  // A price that is spread has its discounts in it.
  const shareOf = (discount: number) => (isNetPrice && value ? discount / value : 0);
  const ofPiece = (column: keyof EarlierLine) =>
    isNetPrice && sum('InvoiceItemQty') > 0 ? sum(column) / sum('InvoiceItemQty') : 0;
  return {
    InvoiceItemQty: sum('InvoiceItemQty'),
    InvoiceItemBonusCustomQty: sum('InvoiceItemBonusCustomQty'),
    InvoiceItemBonusTotalQty: sum('InvoiceItemBonusTotalQty'),
    InvoiceItemPrice: priceOf(lines, isNetPrice, sum),
    isNetPrice,
    ItemDiscountPer: shareOf(sum('InvoiceItemDiscountVal', 'InvoiceDiscountVal')),
    CashDiscountPer: shareOf(sum('InvoiceCashDiscountVal')),
    discounts: {
      item: [ofPiece('InvoiceItemDiscountVal'), ofPiece('InvoiceDiscountVal')],
      cash: [ofPiece('InvoiceCashDiscountVal')],
    },
    promotionVal: ofPiece('InvoiceItemPromotionDiscountVal'),
    InvoiceItemLoyaltyDiscountVal: isNetPrice ? sum('InvoiceItemLoyaltyDiscountVal') : 0,
    ItemTaxPer: lines[0]!.InvoiceItemTaxPer,
    taxRounding: exact(tax - (sum('InvoiceItemTotalVal') - tax) * lines[0]!.InvoiceItemTaxPer),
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

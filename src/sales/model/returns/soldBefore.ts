/**
 * What was sold to a customer before, as far as goods that come back need it: how much of each item he may return, and what he paid for
 * it. Goods come back from one invoice, or from any of them. What he has returned since is taken off by whoever reads them.
 */
import { sumOf } from '../../../base/arrays.ts';
import { withTaxes } from '../../../core/product/returnedBefore.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { RequestedBefore } from '../../../data/tables/creditNoteRequests.ts';
import type {
  EarlierBatch,
  EarlierInvoice,
  EarlierLine,
  EarlierSerial,
} from '../../../data/tables/earlierInvoices.ts';
import type { ItemBatch } from '../../../data/tables/stock.ts';
import { byItem } from '../../../documents/places.ts';
import type { InvoicePromotions } from '../../promotions/earlierPromotions.ts';

/** The invoice that goods come back from. Vouchers and lines have it as `rfi`, "return from invoice". */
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
  /** What its customer has asked back of it, where the company has told the invoice. */
  InvoiceCreditNoteRequestHistory?: readonly RequestedBefore[];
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

// From any invoice ----------------------------------------------------------------------------------------------------

/**
 * An item on one of the customer's invoices. Where goods may come back from any of them, a line has these as `rfmi`, "return from many
 * invoices". Each costs what it did when it was sold, beginning with the newest sale that has any left.
 */
export interface EarlierSale
  extends Pick<
    SoldLine,
    'CashDiscountPer' | 'ofPiece' | 'isGiven' | 'ItemDiscountPer' | 'ItemTaxPer' | 'taxRounding'
  > {
  ItemID: number;
  /** 0 where the company has not told it yet. */
  InvoiceID: number;
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate: string;
  /** How much of it may still come back, in the smallest unit. */
  ItemQty: number;
  /** Of the smallest unit, with the rates that held. */
  ItemPrice: number;
  /** What promotions and the customer's points took off each of it, as far as that is known. Promotions are part of the discount. */
  promotionVal?: number;
  pointsVal?: number;
}

type Sales = readonly EarlierSale[];

export const quantityOf = (sales: Sales): number => sumOf(sales, ({ ItemQty }) => ItemQty);

/** Tells the invoices apart, also those that have no id yet. */
export const invoiceKeyOf = ({
  InvoiceNumber,
  InvoiceType,
}: Pick<EarlierSale, 'InvoiceNumber' | 'InvoiceType'>) => `${InvoiceType}/${InvoiceNumber}`;

/** How much the salesman takes back from each sale, by the names of their invoices. */
export type ChosenSales = Readonly<Record<string, number>>;

/** The sales that a quantity comes back from, each with its part of it: those that were chosen, then the first. */
export function salesFor(sales: Sales, quantity: number, chosen: ChosenSales = {}): EarlierSale[] {
  let left = quantity;
  const take = (most: number): number => {
    const taken = Math.max(0, Math.min(left, most));
    left -= taken;
    return taken;
  };
  // A voucher that was begun with an earlier version names them by their ids.
  const chosenOf = (sale: EarlierSale) => chosen[invoiceKeyOf(sale)] ?? chosen[sale.InvoiceID] ?? 0;
  const wanted = sales.map((sale) => take(Math.min(chosenOf(sale), sale.ItemQty)));
  return sales.flatMap((sale, index) => {
    const ItemQty = wanted[index]! + take(sale.ItemQty - wanted[index]!);
    return ItemQty > 0 ? { ...sale, ItemQty } : [];
  });
}

/** What his points had taken off all of these parts. */
export const pointsOn = (parts: Sales): number =>
  sumOf(parts, ({ ItemQty, pointsVal = 0 }) => ItemQty * pointsVal);

type Prices = Pick<EarlierSale, 'ItemPrice' | 'ItemDiscountPer' | 'CashDiscountPer' | 'ItemTaxPer'>;

/** What goods cost on average: together with its rates it comes to what the parts were sold for. */
export function averageOf(parts: Sales): Prices | undefined {
  const [only, ...others] = parts;
  if (!only || others.length === 0) return only;
  const sum = (of: (sale: EarlierSale) => number) => sumOf(parts, of);
  const value = (sale: EarlierSale) => sale.ItemQty * sale.ItemPrice;
  const net = (sale: EarlierSale) => value(sale) * (1 - sale.ItemDiscountPer - sale.CashDiscountPer);
  const share = (part: number, whole: number) => (whole ? part / whole : 0);
  return {
    ItemPrice: exact(share(sum(value), quantityOf(parts))),
    ItemDiscountPer: exact(
      share(
        sum((sale) => value(sale) * sale.ItemDiscountPer),
        sum(value),
      ),
    ),
    CashDiscountPer: exact(
      share(
        sum((sale) => value(sale) * sale.CashDiscountPer),
        sum(value),
      ),
    ),
    ItemTaxPer: exact(
      share(
        sum((sale) => net(sale) * sale.ItemTaxPer),
        sum(net),
      ),
    ),
  };
}

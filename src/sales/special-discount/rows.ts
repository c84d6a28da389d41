/** The rows of a special discount. They follow from what was granted and from the stamp. */
import { sumOf } from '../../base/arrays.ts';
import type { MessageLan } from '../../core/locale/Locale.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { SaveObject } from '../../data/database/Transaction.ts';
import type { CustomerSpecialDiscount, DiscountBudget } from '../../data/tables/specialDiscounts.ts';
import { byItem } from '../../documents/places.ts';
import type { CountedItem } from './CountedItem.ts';
import type { SpecialPromotion } from './SpecialPromotion.ts';

/** What is granted, with the number of its kind. */
export type Grant =
  | { type: 1; promotions: readonly SpecialPromotion[] }
  | { type: 2; budget: DiscountBudget; rate: number; value: number }
  | { type: 3; items: readonly CountedItem[]; minInvoiceOf(item: CountedItem): number };

/**
 * What the caller settles beforehand for one grant. As these are passed in, building the rows
 * reads neither the clock nor the locale.
 */
export interface GrantStamp {
  /**
   * Repeated in each line row, which is what ties the lines to their header.
   */
  SpecialDiscountGuid: string;
  /** When and by whom, for a scanner. */
  SpecialDiscountBarcode: string;
  /**
   * Only messageLan1 and messageLan2 are stored; the columns for the third and fourth language
   * stay null.
   */
  name: MessageLan;
  allowances: CustomerSpecialDiscount;
}

/**
 * Returns the header and its lines as one object keyed by table name, and writes nothing itself.
 */
export function specialDiscountRows(grant: Grant, stamp: GrantStamp): SaveObject {
  const { allowances, name, SpecialDiscountBarcode, SpecialDiscountGuid } = stamp;
  // Set for an invoice discount only. The other kinds therefore get null for the budget and its
  // dates, and 0 for rate and value: type 2 with rate 5 and value 40 stores 5 and 40, type 3
  // stores 0 and 0.
  const drawn = grant.type === 2 ? grant : undefined;
  const header = {
    SpecialDiscountGuid,
    SpecialDiscountBarcode,
    CustomerID: allowances.CustomerID,
    SpecialDiscountTypeID: grant.type,
    SpecialDiscountDescLan1: name.messageLan1,
    SpecialDiscountDescLan2: name.messageLan2,
    SpecialDiscountDescLan3: null,
    SpecialDiscountDescLan4: null,
    SpecialDiscountInvoiceBudgetID: drawn?.budget.SpecialDiscountInvoiceBudgetID ?? null,
    SpecialDiscountInvoiceOrginalDiscountPer: allowances.SpecialDiscountInvoiceDiscountPer,
    SpecialDiscountInvoiceOrginalDiscountVal: allowances.SpecialDiscountInvoiceDiscountVal,
    SpecialDiscountInvoiceDiscountPer: drawn?.rate ?? 0,
    SpecialDiscountInvoiceDiscountVal: drawn?.value ?? 0,
    SpecialDiscountItemDiscountPer: allowances.SpecialDiscountItemDiscountPer,
    InvoiceType: null,
    InvoiceNumber: null,
    FromDate: drawn?.budget.FromDate ?? null,
    ToDate: drawn?.budget.ToDate ?? null,
  };
  return { bfruSpecialDiscount: [header], ...lineRows(grant, SpecialDiscountGuid) };
}

function lineRows(grant: Grant, SpecialDiscountGuid: string): SaveObject {
  // An invoice discount has no lines; its header says it all.
  if (grant.type === 2) return {};
  if (grant.type === 3) {
    // Items left at 0 were offered but not granted, so they get no row.
    const items = grant.items.filter(({ ItemQty }) => ItemQty > 0);
    return {
      bfruSpecialDiscountItem: items.map((item) => ({
        SpecialDiscountGuid,
        ItemID: item.ItemID,
        ItemQty: item.ItemQty,
        ItemPrice: item.ItemPriceUnit1,
        ItemDiscounPer: item.rate,
        ItemDiscountVal: item.rateValue,
        InvoiceCoveredVal: grant.minInvoiceOf(item),
      })),
    };
  }
  // Only type 1 gets here. Promotions without a quantity drop out before the covering items are
  // gathered, so that items entered under them drop out too: with quantities 12 and 0, only the
  // first promotion and its items are stored.
  const promotions = grant.promotions.filter(({ ProQty }) => ProQty > 0);
  return {
    bfruSpecialDiscountPromotion: promotions.map(({ ProCost, ProQty, specialProData, standard }) => ({
      SpecialDiscountGuid,
      StandardPromotionID: standard.ProID,
      SpecialPromotionID: specialProData.SpecialDiscountPromotionID,
      PromotionQty: ProQty,
      PromotionCost: ProCost,
    })),
    bfruSpecialDiscountPromotionItem: coveringRows(promotions).map((row) => ({
      SpecialDiscountGuid,
      ...row,
    })),
  };
}

/** An item may cover several promotions: it has one row, with the price and the share of the first. */
function coveringRows(promotions: readonly SpecialPromotion[]) {
  // The order of the promotions decides whose price and rate a shared item keeps. Six pieces
  // covering 1.5 under one promotion and four covering 2 under the next become one row with
  // quantity 10 and value 3.5.
  const items = promotions.flatMap(({ proItemsList }) => proItemsList).filter(({ ItemQty }) => ItemQty > 0);
  return [...byItem(items)].map(([ItemID, all]) => ({
    ItemID,
    ItemPrice: all[0]!.ItemPriceUnit1,
    ItemQty: sumOf(all, ({ ItemQty }) => ItemQty),
    PromotionCostCoveredPer: all[0]!.rate,
    PromotionCostCoveredVal: exact(sumOf(all, ({ rateValue }) => rateValue)),
  }));
}

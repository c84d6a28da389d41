/** Saves what was granted, and takes an invoice discount out of its budget. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { grantedDiscount } from '../../core/product/documentCounts.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { CustomerSpecialDiscount, DiscountBudget } from '../../data/tables/specialDiscounts.ts';
import { byItem } from '../../documents/places.ts';
import type { CountedItem } from './ItemQuantities.ts';
import { isOverdrawn, isSaved } from './queries.ts';
import type { SpecialPromotion } from './SpecialPromotion.ts';

/** What is granted, with the number of its kind. */
export type Grant =
  | { type: 1; promotions: readonly SpecialPromotion[] }
  | { type: 2; budget: DiscountBudget; rate: number; value: number }
  | { type: 3; items: readonly CountedItem[]; minInvoiceOf(item: CountedItem): number };

/**
 * What belongs to the grant whatever its kind. The id is chosen by the caller, who has to pass the
 * same one again when he repeats a save.
 */
interface Granted {
  SpecialDiscountGuid: string;
  /** What the customer may get. */
  allowances: CustomerSpecialDiscount;
  /**
   * Called with the transaction of the save, after the rows are inserted. It is not called again
   * when the id turns out to be saved already.
   */
  whenSaved?: (tx: Transaction) => void;
}

/** Saves a grant once under its id, however often it is asked for. Nothing is answered when it was refused. */
export function saveSpecialDiscount(app: App, grant: Grant, granted: Granted): Promise<true | undefined> {
  const { SpecialDiscountGuid } = granted;
  // Built before the save begins, so the time in the barcode is that of the request and not of the
  // write.
  const rows = {
    bfruSpecialDiscount: [headerRow(app, grant, granted)],
    ...lineRows(grant, SpecialDiscountGuid),
  };
  return app.tolka.saveDocument(async (tx, save) => {
    // A repeated call ends here with the same answer as the first. Without this check the rows
    // would be inserted twice and the budget charged twice.
    if (await isSaved(tx, SpecialDiscountGuid)) return true;
    await save.insertData(rows);
    // The other two kinds draw on no budget, so for them inserting the rows is enough.
    if (grant.type === 2) {
      const { SpecialDiscountInvoiceBudgetID } = grant.budget;
      await save.post([grantedDiscount(SpecialDiscountGuid, SpecialDiscountInvoiceBudgetID, grant.value)]);
      // Checked after the posting, so that this grant counts as well. In a budget of 100, an
      // issued total of 105 leaves -5 and is refused, while exactly 100 leaves 0 and passes. A
      // budget whose row is not found counts as -1 and is refused too.
      if (await isOverdrawn(tx, SpecialDiscountInvoiceBudgetID)) save.refuse('WrongRemBudget');
    }
    granted.whenSaved?.(tx);
    return true;
  });
}

/** The messages that name the kinds of grants. */
const NAMES = { 1: 'promotionDiscount', 2: 'invoiceDiscount', 3: 'itemDiscount' } as const;

/**
 * Upper case and without padding: 26 becomes 1A. The barcode joins its two parts without a
 * separator, so a time of 1700000000000 and an ownerId of 26 give 18BCFE568001A.
 */
const hex = (value: number): string => value.toString(16).toUpperCase();

function headerRow({ core }: App, grant: Grant, { allowances, SpecialDiscountGuid }: Granted) {
  // The kind of the grant picks the message, whose texts are copied into the row. Later changes of
  // the wording leave saved grants as they are.
  const { messageLan1, messageLan2 } = core.locale.getFormatString(NAMES[grant.type]);
  // Undefined for types 1 and 3, which makes the budget columns below null and the granted rate
  // and value 0. The columns with Orginal in their names hold what the customer was allowed,
  // whatever the kind.
  const drawn = grant.type === 2 ? grant : undefined;
  return {
    SpecialDiscountGuid,
    // When and by whom, for a scanner.
    SpecialDiscountBarcode: hex(core.getDate().getTime()) + hex(core.getIntSetting('ownerId', 0)),
    CustomerID: allowances.CustomerID,
    SpecialDiscountTypeID: grant.type,
    SpecialDiscountDescLan1: messageLan1,
    SpecialDiscountDescLan2: messageLan2,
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
    _GrantedDate: toTolkaString(core.getDate()),
  };
}

function lineRows(grant: Grant, SpecialDiscountGuid: string): SaveObject {
  // With nothing to spread, only the header row is inserted.
  if (grant.type === 2) return {};
  if (grant.type === 3) {
    // The list holds all items on offer; those still at 0 were not chosen.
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
  return {
    bfruSpecialDiscountPromotion: grant.promotions.map(({ ProCost, ProQty, specialProData, standard }) => ({
      SpecialDiscountGuid,
      StandardPromotionID: standard.ProID,
      SpecialPromotionID: specialProData.SpecialDiscountPromotionID,
      PromotionQty: ProQty,
      PromotionCost: ProCost,
    })),
    bfruSpecialDiscountPromotionItem: coveringRows(grant.promotions).map((row) => ({
      SpecialDiscountGuid,
      ...row,
    })),
  };
}

/** An item may cover several promotions: it has one row, with the price and the share of the first. */
function coveringRows(promotions: readonly SpecialPromotion[]) {
  // Items are filtered before they are grouped, so a promotion where the item stayed at 0 cannot
  // supply the price and rate. With quantities 0 and 4, the row takes both from the second
  // promotion.
  const items = promotions.flatMap(({ proItemsList }) => proItemsList).filter(({ ItemQty }) => ItemQty > 0);
  return [...byItem(items)].map(([ItemID, all]) => ({
    ItemID,
    ItemPrice: all[0]!.ItemPriceUnit1,
    ItemQty: sumOf(all, ({ ItemQty }) => ItemQty),
    PromotionCostCoveredPer: all[0]!.rate,
    PromotionCostCoveredVal: exact(sumOf(all, ({ rateValue }) => rateValue)),
  }));
}

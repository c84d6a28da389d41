/** A voucher over a few made-up items, for tests of the model: no screen, no customer, no stock but what is said. */
import type { App } from '../../app.ts';
import { settings, startRules } from '../../core/product/testRules.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import type { StockPlace } from '../../documents/places.ts';
import { counterTermsOf } from './counterTerms.ts';
import type { OfferedItem } from './lines.ts';
import { type Terms, termsOf } from './terms.ts';
import { Voucher } from './Voucher.ts';
import { kindAtCounter, kindOf } from './voucherKinds.ts';

/** Pieces at 1.25, twelve to a carton, taxed with 15 %. The van holds 30. */
const item = {
  ItemID: 1,
  ItemNumber: '1001',
  ItemNameLan1: 'Water',
  ItemTypeID: 1,
  BatchTrackingModeID: 1,
  ItemKindID: 1,
  ItemIsService: 0,
  ViewInSales: 1,
  ViewInReturn: 1,
  ViewInOrderTaking: 1,
  AllowCreditSales: 1,
  IncludedInReturnLimitValidation: 0,
  AllowChangeBonus: 1,
  MustStockItem: 0,
  ItemUnitListID: 1,
  NumberOfUnits: 2,
  ItemUnitID1: 1,
  ItemUnitID2: 2,
  ItemPackSize12: 12,
  DefaultSalesUnit: 1,
  ItemTax1: 0.15,
  ItemTax2: 0,
  ItemTax3: 0,
  ItemTaxExciseUnitID: null,
  ItemTaxExciseVal: 0,
  ItemTaxExcisePer: 0,
  VanQty: 30,
  VanCWQty: 0,
  WHQty: MinIntValue,
  QuotaQty: MinIntValue,
} as OfferedItem;

/**
 * Only the smallest unit has a price, so `startPrices` works out the rest: a carton sells at 1.25
 * × 12 = 15 and comes back at 12.
 */
const prices = {
  PLModeID: 1,
  PListSellPrice1: 1.25,
  PListReturnPrice1: 1,
  PListCashDiscountPer: 0,
  PListOtherDiscountPer: 0,
  PListExtrachargePer: 0,
  PListSmallSellingUnit: 1,
} as PriceListEntry;

const customer = {
  CustomerID: 7,
  CustomerSalesDirectionID: 1,
  Tax1Applicable: 1,
  Tax2Applicable: 0,
  Tax3Applicable: 0,
  TaxExciseApplicable: 1,
  TaxExciseBonusPaidByCustomer: 0,
  TaxBonusApplicable: 0,
  TaxFreeInvoiceApplicable: 0,
  TaxFreeInvoicePaidByCustomer: 0,
  StampTaxApplicable: 0,
  StampTaxVal: 0,
} as const;

/**
 * The endless balance sets no limit to discounts; a test that wants one gives `DiscountBalance` in
 * its `terms`.
 */
const rights = {
  createReturnPriv: true,
  AllowOnlineInvoice: false,
  restrictions: [],
  paidWithoutCash: [],
  DiscountBalance: Number.POSITIVE_INFINITY,
};

export interface TestItem extends Partial<OfferedItem> {
  /**
   * Left out, the usual prices hold; an object replaces only the prices it names; null leaves the
   * item without a price list.
   */
  prices?: Partial<PriceListEntry> | null;
  /** Where it lies in the van, and where it may be put when it comes back. */
  places?: Partial<StockPlace>[];
  /**
   * Left out, there is one place without limit; an empty array means no place at all.
   */
  returnPlaces?: Partial<StockPlace>[];
}

export interface TestTerms {
  featureCode?: string;
  /**
   * Has no effect together with `isAtCounter`, where the kind follows from the code alone.
   */
  isReturnRequest?: boolean;
  /** It is made at the counter of a shop. */
  isAtCounter?: boolean;
  /**
   * Read only by `startVoucher`, while the app starts; `testVoucher` gets an app that is already
   * running.
   */
  settings?: Record<string, string | number>;
  /**
   * Laid over all computed terms, `counter` included.
   */
  terms?: Partial<Terms>;
}

export async function startVoucher(items?: TestItem[], options: TestTerms = {}) {
  const app = await startRules({ bfrdSetting: settings({ MoneyRound: 3, ...options.settings }) });
  return { app, ...testVoucher(app, items, options) };
}

export function testVoucher(app: App, items: TestItem[] = [{}], options: TestTerms = {}) {
  const terms = {
    ...termsOf(app, customer, rights),
    ...(options.isAtCounter && { counter: counterTermsOf(app, []) }),
    ...options.terms,
  };
  const kind = options.isAtCounter
    ? kindAtCounter(options.featureCode)
    : kindOf(options.featureCode, options.isReturnRequest);
  const voucher = new Voucher(kind, terms);
  // `places` and `returnPlaces` are taken out because they go to the voucher, not to the item.
  // Items are numbered from 1 by position, but `fields` comes last, so a test's own `ItemID` wins.
  const offered = items.map(({ prices: own, places: _, returnPlaces: __, ...fields }, index): OfferedItem => {
    const list = own === null ? undefined : { ...prices, ...own };
    return { ...item, ItemID: index + 1, selling: list, returning: list, ...fields };
  });
  // Keyed by the number of the offered item, so the fallback has to match the one above.
  const placesOf = (of: (item: TestItem) => Partial<StockPlace>[] | undefined, usual: Partial<StockPlace>) =>
    new Map(items.map((item, index) => [item.ItemID ?? index + 1, (of(item) ?? [usual]).map(testPlace)]));
  // These 30 do not follow a `VanQty` that a test sets: to have more there, it must give `places`
  // too.
  voucher.places.Invoice = placesOf(({ places }) => places, { ExistQty: 30 });
  voucher.places.Return = placesOf(({ returnPlaces }) => returnPlaces, {
    ExistQty: Number.POSITIVE_INFINITY,
  });
  // Built from the places just set, so it must come after them; an item whose places name no batch
  // has the single entry '0'.
  voucher.vanSerials = new Map(
    [...voucher.places.Invoice].map(([id, places]) => [
      id,
      new Set(places.map(({ ItemBatch }) => ItemBatch)),
    ]),
  );
  return { voucher, lines: voucher.offer(offered) };
}

/**
 * The position becomes the state, so two places of an item differ: 0, then 1. A place without
 * `ExistQty` is empty.
 */
const testPlace = (place: Partial<StockPlace>, index: number): StockPlace => ({
  ItemStatusID: index,
  ItemBatch: '0',
  BatchID: 0,
  ExistQty: 0,
  ExistCWQty: 0,
  ItemStatusDescLan1: null,
  ItemStatusDescLan2: null,
  ItemStatusDescLan3: null,
  ItemStatusDescLan4: null,
  ...place,
});

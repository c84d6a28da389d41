/** What holds for a voucher from its opening on: the rules of its customer and of the company, ready to calculate with. */
import type { App } from '../../app.ts';
import type { PricedItem, TaxGroup, TaxTotals } from '../../core/product/pricing.ts';
import type { CustomerRestriction } from '../../core/product/restrictions.ts';
import { type TaxedCustomer, type TaxTerms, taxTermsOf } from '../../core/product/taxTerms.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CashRule } from '../../ui/payment/paymentOf.ts';
import { cashRuleOf } from '../../ui/payment/paymentRules.ts';
import type { CounterTerms } from './counterTerms.ts';
import type { Header } from './header.ts';
import type { SaleType } from './saleTypes.ts';

/** What the salesman may do. */
export interface Rights {
  createReturnPriv: boolean;
  /** His invoices take goods from the warehouse, whose stock is asked for online. */
  AllowOnlineInvoice: boolean;
  /** What the customer is cut off from. */
  restrictions: readonly CustomerRestriction[];
  /** What the customer does not pay in cash. */
  paidWithoutCash: readonly Header['invoiceType'][];
  /** So much discount the customer may still get. */
  DiscountBalance: number;
}

export interface Terms extends TaxTerms, Rights {
  /** Only of what is made at the counter of a shop. */
  counter?: CounterTerms | undefined;
  CustomerID: number;
  /** 1 at home, 2 abroad, 3 a part of the company. */
  CustomerSalesDirectionID: number;
  /** All values are in the company's own currency. */
  CurrencyID: number;
  /** The discounts of the price list only say how much may be given. */
  isDiscountOnlyGranted: boolean;
  /** So much discount an invoice may have, as a share of its goods and as an amount. */
  MaxClassDiscountPer: number;
  MaxClassDiscountVal: number;
  toMoney(value: number): number;
  /** What the app does with cash that nobody typed. */
  cashRuleOf(header: Pick<Header, 'invoiceType'>): CashRule;
  /** The customer pays for gifts with his points. */
  giftsCostPoints: boolean;
  /** Serials are read from the goods, not listed. */
  listsReadSerials: boolean;
  /** Goods in shops are told by their dates from the start, and by the month rather than the day. */
  findsDates: boolean;
  findsMonths: boolean;
  /** What a quantity costs, as money. */
  priceOf(item: PricedItem, quantity: number): number;
  /** The part of it that an extra charge is taken of. */
  chargedPriceOf(item: PricedItem, quantity: number): number;
  /** The tax authority adds up all lines of a rate before it taxes them. */
  isEInvoicing(): boolean;
  taxByRate(groups: ReadonlyMap<number, TaxGroup>): TaxTotals;
}

/** Stands in the place of a limit. */
export const NO_LIMIT = -1;

type SoldTo = TaxedCustomer & Pick<Customer, 'CustomerID' | 'CustomerSalesDirectionID'>;

/** Neither excise nor taxes on what is free. */
export const withPlainTaxes = (terms: Terms): Terms => ({
  ...terms,
  isTaxExciseApplicable: false,
  isTaxBonusApplicable: false,
  isTaxFreeInvoiceApplicable: false,
});

/** The values of `EnableUserDefineClassDiscount` with which the salesman decides how much of a discount he gives. */
const GIVEN_BY_SALESMAN = [3, 4];

const GIFTS_FOR_POINTS = 2;
const SERIALS_ARE_READ = 2;
const DATED = [2, 4];
const BY_MONTH = 2;

export function termsOf(app: App, customer: SoldTo, rights: Rights): Terms {
  const { tolka, utils } = app;
  const decimals = utils.moneyRound;
  const limit = (code: string) => tolka.getCustomerSetting(code, customer.CustomerID, NO_LIMIT);
  return {
    ...taxTermsOf(app, customer),
    ...rights,
    CustomerID: customer.CustomerID,
    CustomerSalesDirectionID: customer.CustomerSalesDirectionID,
    CurrencyID: tolka.getSetting('BaseCurrencyID', 0),
    isDiscountOnlyGranted: GIVEN_BY_SALESMAN.includes(tolka.getSetting('EnableUserDefineClassDiscount', 0)),
    listsReadSerials: tolka.getSetting('BehaviourOfItemSerialsInMobileScreens', 1) === SERIALS_ARE_READ,
    MaxClassDiscountPer: limit('MaxClassDiscountPer'),
    MaxClassDiscountVal: limit('MaxClassDiscountVal'),
    findsDates: DATED.includes(tolka.getSetting('AdvancedDistributionMode', 1)),
    findsMonths: tolka.getSetting('DistributionBatchDateFormat', 1) === BY_MONTH,
    toMoney: (value) => round(value, decimals),
    cashRuleOf: (header) => cashRuleOf(app, header, rights.paidWithoutCash.includes(header.invoiceType)),
    giftsCostPoints: tolka.getSetting('GiftIssueScreenMode', 0) === GIFTS_FOR_POINTS,
    // What has no price can be given away: then it is worth nothing.
    priceOf: (item, quantity) => Math.max(0, tolka.getItemPriceQty(item, quantity)),
    chargedPriceOf: (item, quantity) => tolka.getChargePrice(item, quantity),
    isEInvoicing: () => tolka.isEInvoicing(),
    taxByRate: (groups) => tolka.calculateTaxValue(groups),
  };
}

// What a customer is cut off from ------------------------------------------------------------------------------------

/** The sale needs one before it is saved: for cash, on credit, or either. */
const atSave: Readonly<Record<number, readonly SaleType[]>> = {
  5: ['cashInvoice'],
  6: ['creditInvoice'],
  7: ['cashInvoice', 'creditInvoice'],
};

export const isSaleRestricted = (restrictions: readonly CustomerRestriction[], type: SaleType): boolean =>
  restrictions.some(({ RestrictionSales }) => atSave[RestrictionSales ?? 0]?.includes(type));

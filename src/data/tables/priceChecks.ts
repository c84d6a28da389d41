/** The prices at which customers offer the company's goods. */
import { madeInVisit } from './documents.ts';
import { dateTime, decimal, index, int, table, text } from './table.ts';

const document = ['PricingType', 'PricingNumber'] as const;

export const bfruPricingHeader = table(
  'bfruPricingHeader',
  {
    PricingType: int,
    PricingNumber: text,
    PricingSerial: int,
    ...madeInVisit,
    CurrencyID: int,
    CurrConvRate: decimal,
    /** "A" is valid, "C" cancelled. */
    PricingStatusID: text,
    PricingNote: text.null,
    PricingDate: dateTime,
    PricingFiscDate: dateTime,
  },
  [...document],
);

const prices = {
  PricingUnit1: decimal.null,
  PricingUnit2: decimal.null,
  PricingUnit3: decimal.null,
  PricingUnit4: decimal.null,
};

/** What one of each unit of an item costs in the shop: -1 where nobody has looked, 0 where it has no price. */
export const bfruPricingDetail = table(
  'bfruPricingDetail',
  {
    PricingType: int,
    PricingNumber: text,
    YearID: int,
    ItemID: int,
    ItemUnitListID: int,
    CurrencyID: int,
    PricingCurrConvRate: decimal,
    ...prices,
  },
  [...document, 'ItemID'],
  { document },
);

/** The same of a whole category, in the units of its first item. */
export const bfruPricingCategoryDetail = table(
  'bfruPricingCategoryDetail',
  {
    PricingType: int,
    PricingNumber: text,
    YearID: int,
    CategoryID: int,
    ItemUnitListID: int,
    CurrencyID: int,
    PricingCurrConvRate: decimal,
    ...prices,
    CategoryLevelNo: int,
  },
  [...document, 'CategoryID'],
  { document },
);

/** A check has a line for each item of the company. */
export const indexes = [
  index(bfruPricingDetail, 'PricingNumber'),
  index(bfruPricingCategoryDetail, 'PricingNumber'),
];

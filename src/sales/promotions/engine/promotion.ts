/** What the engine is given: promotions as the company defines them, and what a customer buys. */
import type { PromotionRow } from '../../../data/tables/promotions.ts';

/** A promotion. Those that are taken from an earlier document lack its conditions. */
export type Promotion = Pick<
  PromotionRow,
  'ProID' | 'ProGuid' | 'ProTemplateID' | 'ProJsonData' | `ProDescLan${1 | 2 | 3 | 4}`
> &
  Partial<PromotionRow>;

/** All that a promotion is calculated from. Its names are those that the company's programs know. */
export interface Basket {
  VouType: 'ORDER' | 'INVOICE' | 'RETURN';
  InvoiceType?: 'cashInvoice' | 'creditInvoice' | 'freeInvoice' | undefined;
  /** Of orders, 17 digits. */
  OrderDeliveryDate?: string | undefined;
  /** One entry for each item. */
  ItemList: readonly BasketItem[];
  BatchList?: readonly BasketBatch[] | undefined;
}

export interface BasketItem {
  ItemId: number;
  /** In the smallest unit. */
  ItemQty: number;
  ItemQtyPriceVal: number;
  ItemDiscountVal: number;
  ItemTaxVal: number;
  ItemTaxPer: number;
  /** Of the smallest unit. */
  ItemPrice: number;
  ItemUnitListID: number;
  NumberOfUnits: number;
  ItemUnitID1: number;
  ItemUnitID2: number | null;
  ItemUnitID3: number | null;
  ItemUnitID4: number | null;
  ItemPackSize12: number | null;
  ItemPackSize23: number | null;
  ItemPackSize34: number | null;
}

export interface BasketBatch {
  BatchId: number;
  BatchItemQty: number;
  ItemId: number;
}

type Parameters = ReadonlyMap<string, unknown>;
const parameters = new WeakMap<Promotion, Parameters>();

/** A parameter of its template that the engine itself looks at. */
export function parameterOf(promotion: Promotion, name: string): unknown {
  const known = parameters.get(promotion) ?? parametersIn(promotion.ProJsonData);
  parameters.set(promotion, known);
  return known.get(name);
}

/** None where they cannot be read: the program will say so. */
function parametersIn(json: string): Parameters {
  try {
    const { ParametersList } = JSON.parse(json) as {
      ParametersList: { Name: string; ValueJsonData: unknown }[];
    };
    return new Map(ParametersList.map(({ Name, ValueJsonData }) => [Name, ValueJsonData]));
  } catch {
    return new Map();
  }
}

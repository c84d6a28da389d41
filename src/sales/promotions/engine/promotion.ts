/**
 * Promotions as the company defines them, the basket of a customer and what he had before, and which promotions are for his voucher at
 * all. What they give is calculated in `evaluate.ts`.
 */
import { addDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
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
  /** The day on which an order arrives, 17 digits. */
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

interface BasketBatch {
  BatchId: number;
  BatchItemQty: number;
  ItemId: number;
}

/** What a promotion of an earlier document gave of an item. */
export interface StoredOutput {
  ProID: number;
  ItemID: number;
  /** 0 or nothing when it was not about a batch. */
  BatchID?: number | null;
  TotalBonusQty: number;
  TotalDiscountVal: number;
}

/** The points that an earlier document earned. */
export interface StoredPoints {
  ProID: number;
  LoyaltyProgramID: number;
  PointQty: number;
  /** Points that were counted over a period are not taken back with one invoice. */
  AccumulatedPeriodID?: number | null;
}

/** By what a promotion of an earlier invoice was earned. */
export interface InvoiceInput {
  ProID: number;
  ItemID: number;
  DeductQty: number;
  DeductValue: number;
}

/** What a customer had before. */
export interface History {
  /** How many times he has had each promotion. */
  executions: ReadonlyMap<number, number>;
  /** The loyalty programmes that he is a member of, and whether he still collects there. */
  programmes: ReadonlyMap<number, boolean>;
  /** How often he has earned a promotion in its present period, where it looks back. */
  accumulated: ReadonlyMap<number, number>;
}

/** The voucher that is asked about, at a moment of 17 digits. */
export interface Occasion extends Basket {
  now: string;
  isReturnFromInvoice?: boolean | undefined;
}

// Which promotions are for a voucher, before anybody calculates what they would give ---------------------------------

export const isEligible = (promotion: Promotion, occasion: Occasion, history: History): boolean =>
  Boolean(promotion.ProIsActive) &&
  isForVoucher(promotion, occasion) &&
  isInTime(promotion, occasion) &&
  isLeft(promotion, history) &&
  canCollect(promotion, occasion, history);

/** Whether it runs for this kind of document, whatever the customer, his payment and the delivery. */
export const isOnOffer = (promotion: Promotion, type: Basket['VouType'], now: string): boolean =>
  Boolean(promotion.ProIsActive) && isForType(promotion, type) && isRunning(promotion, now);

const isForType = (promotion: Promotion, type: Basket['VouType']): boolean =>
  Boolean(
    {
      ORDER: promotion.ProApplyInOrder,
      INVOICE: promotion.ProApplyInInvoice,
      RETURN: promotion.ProApplyInReturn,
    }[type],
  );

function isForVoucher(promotion: Promotion, { VouType, InvoiceType }: Occasion): boolean {
  const isForKind =
    VouType !== 'INVOICE' ||
    (InvoiceType === 'cashInvoice' && promotion.ProApplyInCashInvoice) ||
    (InvoiceType === 'creditInvoice' && promotion.ProApplyInCreditInvoice);
  return isForType(promotion, VouType) && Boolean(isForKind);
}

export const isRunning = (
  { ProActiveFromDate = '', ProActiveToDate = '' }: Promotion,
  now: string,
): boolean => ProActiveFromDate <= now && now <= ProActiveToDate;

/**
 * Whether it runs on the day that counts. For an order that may be the day on which the goods arrive, also when it lies a little behind the
 * last one.
 */
function isInTime(promotion: Promotion, { VouType, OrderDeliveryDate, now }: Occasion): boolean {
  const isByDelivery = VouType === 'ORDER' && promotion.ProApplyDeliveryDateInOrder;
  if (!isByDelivery || !OrderDeliveryDate) return isRunning(promotion, now);
  const lastDay = toTolkaDate(promotion.ProActiveToDate);
  const grace = promotion.OrderDeliveryDateDaysTolerance ?? 0;
  const ProActiveToDate = lastDay && toTolkaString(addDays(lastDay, grace));
  return isRunning({ ...promotion, ...(ProActiveToDate && { ProActiveToDate }) }, OrderDeliveryDate);
}

const isLeft = (promotion: Promotion, { executions }: History): boolean =>
  !promotion.ProApplyExecutionLimit ||
  (executions.get(promotion.ProID) ?? 0) < (promotion.ProExecutionLimitPerCustomer ?? 0);

/** Whether the customer can collect its points. They are for the members of their programme, but are taken back from former ones too. */
function canCollect(
  promotion: Promotion,
  { isReturnFromInvoice }: Occasion,
  { programmes }: History,
): boolean {
  const programme = parameterOf(promotion, 'OutputLoyaltyProgramID');
  if (!programme || parameterOf(promotion, 'ProOutType') !== 'LoyaltyPoint') return true;
  const collects = programmes.get(Number(programme));
  return collects !== undefined && (collects || Boolean(isReturnFromInvoice));
}

type Parameters = ReadonlyMap<string, unknown>;
const parameters = new WeakMap<Promotion, Parameters>();

/** A parameter of its template that the engine itself looks at. */
export function parameterOf(promotion: Promotion, name: string): unknown {
  const known = parameters.get(promotion) ?? parametersIn(promotion.ProJsonData);
  parameters.set(promotion, known);
  return known.get(name);
}

/** The parameters by their names; none where they cannot be read: the program will say so. */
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

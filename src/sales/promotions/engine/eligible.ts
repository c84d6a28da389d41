/** Whether a promotion is for this voucher at all, before anybody calculates what it would give. */
import { addDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { type Basket, type Promotion, parameterOf } from './promotion.ts';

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

export const isEligible = (promotion: Promotion, occasion: Occasion, history: History): boolean =>
  Boolean(promotion.ProIsActive) &&
  isForVoucher(promotion, occasion) &&
  isInTime(promotion, occasion) &&
  isLeft(promotion, history) &&
  canCollect(promotion, occasion, history);

/** The same without any condition about the customer, his payment or the delivery. */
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

/** An order may be judged by the day on which the goods arrive, and that day may lie a little behind the last one. */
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

/** Points are for the members of their programme. What was earned before is taken back from former ones too. */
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

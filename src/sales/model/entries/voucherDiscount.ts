/**
 * A discount on the whole. On invoices it takes the place of the lines' own discounts; on orders it comes on top of them, and is
 * taken of what the customer would pay, with the taxes. It follows whatever is entered afterwards.
 */
import type { App } from '../../../app.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Figures } from '../../../ui/access-card/Approvals.ts';
import { type Asker, agree, type Check, type Objection } from '../../../ui/asking/agree.ts';
import { type DiscountedPart, discountHeader, type StoredDiscount } from '../header.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';
import { voucherDiscountDetails } from './approvalDetails.ts';
import { type DiscountedInvoice, isBelowMaxPer, isBelowMaxVal, isInBalance } from './discountCeilings.ts';
import { capOf, voucherRule } from './discountRules.ts';
import './priceMessages.ts';

export interface VoucherDiscountEntry {
  app: App;
  voucher: Voucher;
  part: DiscountedPart;
  /** The value is an amount, else a rate such as 0.1. */
  isAmount: boolean;
  value: number;
}
type DiscountCheck = Check<VoucherDiscountEntry>;

/** What the discount is taken of. */
export function discountBase({ terms, totals }: Voucher, part: DiscountedPart): number {
  if (part === 'Invoice') return totals.InvoiceItemQtyPriceVal;
  const { OrderItemAfterDiscountTaxVal, OrderItemDiscountVal, OrderItemQtyPriceVal, OrderTaxExciseTotalVal } =
    totals;
  return terms.toMoney(
    OrderItemQtyPriceVal - OrderItemDiscountVal + OrderTaxExciseTotalVal + OrderItemAfterDiscountTaxVal,
  );
}

function rateOf({ isAmount, part, value, voucher }: VoucherDiscountEntry): number {
  if (!isAmount) return value;
  const base = discountBase(voucher, part);
  // Without goods there is nothing to take it of.
  return base > 0 ? value / base : value > 0 ? Number.POSITIVE_INFINITY : 0;
}

/** The discount as a rate and as an amount, whichever of them was typed. */
export function voucherDiscount(voucher: Voucher, part: DiscountedPart): { rate: number; amount: number } {
  const { [`${part}DiscountPer` as const]: rate, [`${part}DiscountVal` as const]: amount } = voucher.header;
  const base = discountBase(voucher, part);
  return amount
    ? { amount, rate: base > 0 ? exact(amount / base) : 0 }
    : { rate, amount: voucher.terms.toMoney(rate * base) };
}

/** What an approval of it covers. */
export const discountFigures = (part: DiscountedPart, value: number, isAmount: boolean): Figures => ({
  [`${part} ${isAmount ? 'amount' : 'rate'}`]: value,
});

const isAllowed: DiscountCheck = (entry) =>
  voucherRule(entry.app, 'approved')
    ? {
        message: 'CHNGINVDISCOUNT',
        approval: 'CHNGINVDISCOUNT',
        covers: discountFigures(entry.part, entry.value, entry.isAmount),
        readDetails: () => voucherDiscountDetails(entry),
      }
    : undefined;

/** By these settings an invoice may get an amount at most. */
const isChangeable: DiscountCheck = ({ app, isAmount, part }) =>
  part === 'Invoice' && !isAmount && voucherRule(app, 'fixed')
    ? { message: 'ChangeClassDiscNotAllowed' }
    : undefined;

/** Whether each line can bear the rate, besides the discounts that it keeps. */
export function bears(app: App, voucher: Voucher, part: DiscountedPart, rate: number): Objection | undefined {
  const own = (line: Line): number => (part === 'Order' ? line.OrderItemDiscountPer : 0);
  const lines = voucher.filled.filter((line) => line[part].ItemQtyPriceVal > 0);
  if (lines.some((line) => exact(rate + own(line) + line[part].CashDiscountPer) > 1)) {
    return { message: 'DiscPerOver100' };
  }
  const isCapped = voucherRule(app, 'capped');
  return isCapped && lines.some((line) => exact(rate + own(line)) > capOf(line, part))
    ? { message: 'DiscPerOverLimit' }
    : undefined;
}

const isBearable: DiscountCheck = (entry) => bears(entry.app, entry.voucher, entry.part, rateOf(entry));

const ofInvoice =
  (check: Check<DiscountedInvoice>): DiscountCheck =>
  (entry) => {
    const { app, isAmount, part, value, voucher } = entry;
    if (part !== 'Invoice') return undefined;
    const gross = discountBase(voucher, part);
    return check({ app, voucher, gross, discount: isAmount ? value : value * gross });
  };

const checks = [
  isChangeable,
  isAllowed,
  isBearable,
  ofInvoice(isInBalance),
  ofInvoice(isBelowMaxVal),
  ofInvoice(isBelowMaxPer),
] as const;

export async function enterVoucherDiscount(
  entry: VoucherDiscountEntry,
  asker: Asker<VoucherDiscountEntry>,
): Promise<boolean> {
  const { isAmount, part, value, voucher } = entry;
  if (!(await agree(checks, entry, asker))) return false;
  voucher.change(discountHeader(part, value, isAmount));
  return true;
}

/** Of some documents only the rate is known. Where their lines had something else than that, an amount was given. */
export function restoreAmount(voucher: Voucher, stored: StoredDiscount): void {
  const { OrderHeaderDiscountVal } = voucher.totals;
  const { OrderDiscountVal = OrderHeaderDiscountVal, _OrderDiscountAmount = null } = stored;
  if (_OrderDiscountAmount !== null || OrderHeaderDiscountVal === OrderDiscountVal) return;
  voucher.change(discountHeader('Order', voucherDiscount(voucher, 'Order').amount, true));
}

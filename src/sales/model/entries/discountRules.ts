/** Who decides about the discounts of price classes, by the company's setting and by the part of the voucher. */
import type { App } from '../../../app.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { PartLine } from '../partFields.ts';
import type { Voucher } from '../Voucher.ts';

interface Rules {
  /** The values of `EnableUserDefineClassDiscount` with which a discount stays as it is, is limited by the price list, or approved. */
  fixed: readonly number[];
  capped: readonly number[];
  approved: readonly number[];
}

// biome-ignore format: to be read as a table
const ofLines: Readonly<Record<PricedPart, Rules>> = {
  Invoice: { fixed: [5, 6], capped: [3, 4], approved: [2, 3] },
  Return:  { fixed: [],     capped: [4],    approved: [2, 3, 6] },
  Order:   { fixed: [],     capped: [3, 4], approved: [2, 3, 6] },
};
const ofVoucher: Rules = { fixed: [5, 6], capped: [3, 4], approved: [2, 3, 6] };

const modeOf = ({ tolka }: App): number => tolka.getSetting('EnableUserDefineClassDiscount', 0);

export const lineRule = (app: App, part: PricedPart, rule: keyof Rules): boolean =>
  ofLines[part][rule].includes(modeOf(app));

export const voucherRule = (app: App, rule: keyof Rules): boolean => ofVoucher[rule].includes(modeOf(app));

/** With this one the supervisor's answer is about the item and its quantity. */
export const isAskedWithItem = (app: App): boolean => modeOf(app) === 3;

/** With this one she is asked once, for all discounts of an invoice. */
export const isAskedAtSave = (app: App): boolean => modeOf(app) === 7;

/** Up to here a salesman may go. The price list says it. */
export const capOf = ({ returning, selling }: Line, part: PricedPart): number =>
  (part === 'Return' ? returning : selling)?.PListOtherDiscountPer ?? 0;

/** Its rates may not come to more than the whole. */
export const otherRates = ({ CashDiscountPer, HeaderDiscountPer }: PartLine): number =>
  CashDiscountPer + HeaderDiscountPer;

/** The values of `OrderClassDiscountMode`: lines have discounts of their own, the whole has one, or both. */
const BY_LINE = 1;
const BOTH = 4;
const orderMode = ({ tolka }: App): number => tolka.getSetting('OrderClassDiscountMode', BY_LINE);

/** Whether the discount of a line is offered to be changed at all. */
export function hasLineDiscount(app: App, { header, kind }: Voucher, part: PricedPart): boolean {
  const { tolka } = app;
  if (part === 'Invoice') return !lineRule(app, part, 'fixed') && header.invoiceType !== 'freeInvoice';
  if (part === 'Return') return kind.isReturn && tolka.getSetting('ApplyClassDiscountInReturn', 0) === 1;
  return modeOf(app) !== 0 && [BY_LINE, BOTH].includes(orderMode(app));
}

/** Whether the whole voucher may get one, and of which part. */
export function discountedPart(app: App, { header, kind }: Voucher): 'Invoice' | 'Order' | undefined {
  if (kind.isInvoice) return header.invoiceType === 'freeInvoice' ? undefined : 'Invoice';
  const isOffered = modeOf(app) !== 0 && orderMode(app) !== BY_LINE && header.orderType === 'normalOrder';
  return kind.hasHeaderDiscount && isOffered ? 'Order' : undefined;
}

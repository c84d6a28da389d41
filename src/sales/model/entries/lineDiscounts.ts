/**
 * The two discounts of a line: the cash discount, and that of the customer's price class. Each is typed as a rate or as an amount,
 * and kept as a rate, so that it follows the quantity.
 */
import { exact } from '../../../core/utils/numbers.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { PricedPart } from '../kinds.ts';
import { documentOf } from '../save/voucherDocuments.ts';
import type { Voucher } from '../Voucher.ts';
import { discountDetails, lineFigures } from './approvalDetails.ts';
import {
  type DiscountedInvoice,
  discountOf,
  isBelowMaxPer,
  isBelowMaxVal,
  isInBalance,
} from './discountCeilings.ts';
import { capOf, isAskedWithItem, lineRule, otherRates } from './discountRules.ts';
import type { Entry } from './lineChecks.ts';
import './priceMessages.ts';
import { bears, voucherDiscount } from './voucherDiscount.ts';

export type Discount = 'CashDiscount' | 'ItemDiscount';

/** The value is a rate, such as 0.05, or an amount. */
export interface DiscountEntry extends Entry {
  part: PricedPart;
  discount: Discount;
  isAmount: boolean;
}

export interface NewDiscount extends DiscountEntry {
  rate: number;
  /** Of how much, where that changes. */
  quantity?: number;
}
type DiscountCheck = Check<NewDiscount>;

const isWithinValue: DiscountCheck = ({ discount, line, part, rate }) => {
  const values = line[part];
  const others =
    discount === 'CashDiscount' ? values.ItemDiscountPer + values.HeaderDiscountPer : otherRates(values);
  return exact(rate + others) > 1 ? { message: 'DiscPerOver100' } : undefined;
};

// The cash discount ---------------------------------------------------------------------------------------------------

/** The value of `EnableUserDefineCashDiscount` that leaves it to the item. */
const BY_ITEM = 1;

const isCashAllowed: DiscountCheck = (entry) => {
  const { app, line, part } = entry;
  const isFree =
    app.tolka.getSetting('EnableUserDefineCashDiscount', 0) === BY_ITEM && line.AllowChangeDiscount;
  return isFree
    ? undefined
    : {
        message: 'CHNGCSHDISCOUNT',
        approval: 'CHNGCSHDISCOUNT',
        covers: lineFigures(entry, { CashDiscountPer: entry.rate }, entry.quantity),
        document: documentOf[part],
        details: discountDetails(entry),
      };
};

// The discount of the price class -------------------------------------------------------------------------------------

const isChangeable: DiscountCheck = ({ app, part }) =>
  lineRule(app, part, 'fixed') ? { message: 'ChangeClassDiscNotAllowed' } : undefined;

const isInPriceList: DiscountCheck = ({ app, line, part, rate }) =>
  lineRule(app, part, 'capped') && exact(rate + line[part].HeaderDiscountPer) > capOf(line, part)
    ? { message: 'DiscPerOverLimit' }
    : undefined;

/** Of invoices all discounts together are limited. */
const ofInvoice =
  (check: Check<DiscountedInvoice>): DiscountCheck =>
  ({ app, line, part, rate, voucher }) => {
    if (part !== 'Invoice') return undefined;
    const discount = discountOf(voucher, line) + rate * line.Invoice.ItemQtyPriceVal;
    return check({ app, voucher, discount, gross: voucher.totals.InvoiceItemQtyPriceVal });
  };

/** Of a discount on the whole every line keeps its part: it has to bear it. */
const isWholeBearable: DiscountCheck = ({ app, part, voucher }) => {
  const { rate } = part === 'Invoice' ? voucherDiscount(voucher, part) : { rate: 0 };
  return rate > 0 ? bears(app, voucher, 'Invoice', rate) : undefined;
};

const isAllowed: DiscountCheck = (entry) => {
  const { app, line, part, quantity = line[part].ItemQty, voucher } = entry;
  const isFreeOrder = part === 'Order' && voucher.header.orderType === 'freeOrder';
  if (isFreeOrder || !lineRule(app, part, 'approved')) return undefined;
  return {
    message: 'CHNGITMDISCOUNT',
    approval: 'CHNGITMDISCOUNT',
    covers: lineFigures(entry, { ItemDiscountPer: entry.rate }, quantity),
    document: documentOf[part],
    details: {
      ...discountDetails(entry),
      ...(isAskedWithItem(app) && { AcParams: [line.ItemID, Math.trunc(quantity)] }),
    },
  };
};

/** What a supervisor may have to allow of a discount. */
export const discountApprovals = { CashDiscount: isCashAllowed, ItemDiscount: isAllowed } as const;

const checks: Readonly<Record<Discount, readonly DiscountCheck[]>> = {
  CashDiscount: [isWithinValue, isCashAllowed],
  ItemDiscount: [
    isChangeable,
    isWithinValue,
    isInPriceList,
    isWholeBearable,
    ofInvoice(isInBalance),
    ofInvoice(isBelowMaxVal),
    ofInvoice(isBelowMaxPer),
    isAllowed,
  ],
};

export async function enterDiscount(entry: DiscountEntry, asker: Asker<NewDiscount>): Promise<boolean> {
  const { discount, isAmount, line, part, value, voucher } = entry;
  const { ItemQtyPriceVal, [`${discount}Per` as const]: before } = line[part];
  const ofAmount = ItemQtyPriceVal ? value / ItemQtyPriceVal : 0;
  const rate = isAmount ? ofAmount : value;
  if (rate === before) return true;
  if (!(await agree(checks[discount], { ...entry, rate }, asker))) return false;
  if (part === 'Invoice' && discount === 'ItemDiscount') endInvoiceDiscount(voucher);
  voucher.enter(line, part, { [`${discount}Per`]: rate });
  return true;
}

/** What every line has of a discount on the whole invoice is its own from now on. */
function endInvoiceDiscount(voucher: Voucher): void {
  const { InvoiceDiscountPer, InvoiceDiscountVal } = voucher.header;
  if (!InvoiceDiscountPer && !InvoiceDiscountVal) return;
  const rates = voucher.filled
    .filter((line) => line.InvoiceItemQty > 0)
    .map((line) => [line, line.InvoiceItemDiscountPer] as const);
  voucher.change({ InvoiceDiscountPer: 0, InvoiceDiscountVal: 0 });
  for (const [line, ItemDiscountPer] of rates) voucher.enter(line, 'Invoice', { ItemDiscountPer });
}

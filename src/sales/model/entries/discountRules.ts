/**
 * Discounts: those of a line and those on the whole. Who decides about them, and how far, is up to the company's settings, by the part
 * of the voucher.
 */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { ApprovalDetails, Figures } from '../../../ui/access-card/Approvals.ts';
import { type Asker, agree, type Check, type Objection } from '../../../ui/asking/agree.ts';
import { type DiscountedPart, discountHeader, type StoredDiscount } from '../header.ts';
import type { Line, PartLine } from '../lines.ts';
import { codeOf, documentOf } from '../save/voucherDocuments.ts';
import { NO_LIMIT } from '../terms.ts';
import { startPrices, unitPrices } from '../unitPrices.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { byUnit, type Entry, lineFigures } from './lineEntry.ts';
import './messages.ts';

/** The values of `EnableUserDefineClassDiscount` with which a discount stays as it is, is limited by the price list, or approved. */
interface Rules {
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

const lineRule = (app: App, part: PricedPart, rule: keyof Rules): boolean =>
  ofLines[part][rule].includes(modeOf(app));

export const voucherRule = (app: App, rule: keyof Rules): boolean => ofVoucher[rule].includes(modeOf(app));

/** Whether the supervisor's answer is about the item and its quantity. */
const isAskedWithItem = (app: App): boolean => modeOf(app) === 3;

/** Whether she is asked once, for all discounts of an invoice. */
export const isAskedAtSave = (app: App): boolean => modeOf(app) === 7;

/** How much discount the price list lets a salesman give. */
const capOf = ({ returning, selling }: Line, part: PricedPart): number =>
  (part === 'Return' ? returning : selling)?.PListOtherDiscountPer ?? 0;

/** The rates that a line has beside its own discount: together they may not come to more than the whole. */
const otherRates = ({ CashDiscountPer, HeaderDiscountPer }: PartLine): number =>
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

// How much an invoice may have in all ---------------------------------------------------------------------------------

/**
 * What the goods cost, and what the discounts of all lines would come to. A supervisor can allow more than the ceilings, but nobody more
 * than the customer has left.
 */
export interface DiscountedInvoice extends Pick<Entry, 'app' | 'voucher'> {
  gross: number;
  discount: number;
}
type CeilingCheck = Check<DiscountedInvoice>;

export const isInBalance: CeilingCheck = ({ app, discount, voucher }) => {
  const { DiscountBalance } = voucher.terms;
  return discount > 0 && DiscountBalance < app.utils.toMoney(discount)
    ? { message: 'exceedDiscountBalance', params: [app.utils.moneyText(Math.max(0, DiscountBalance))] }
    : undefined;
};

/** What an invoice takes of its customer's balance: all that it gives, unless that is what the price list gives to everybody. */
export function takenOfBalance({ filled, header, kind, terms, totals }: Voucher): number {
  const isLimited = Number.isFinite(terms.DiscountBalance) && header.invoiceType !== 'freeInvoice';
  if (!kind.isInvoice || !isLimited) return 0;
  const isGiven =
    Boolean(header.InvoiceDiscountPer || header.InvoiceDiscountVal) ||
    filled.some(
      (line) => line.InvoiceItemDiscountPer !== (startPrices(line, 'Invoice', terms).ItemDiscountPer ?? 0),
    );
  return isGiven ? totals.InvoiceItemDiscountVal : 0;
}

/**
 * The discounts of the lines, of all or of all others. They are taken by their rates: what is rounded on each line would make a constant
 * share of them waver.
 */
export function discountOf({ filled, header }: Voucher, except?: Line): number {
  const ofWhole = except ? 0 : header.InvoiceDiscountPer;
  return sumOf(filled, (line) =>
    line === except ? 0 : (ofWhole || line.InvoiceItemDiscountPer) * line.Invoice.ItemQtyPriceVal,
  );
}

export const isBelowMaxVal: CeilingCheck = ({ app: { utils }, discount, voucher }) => {
  const { MaxClassDiscountVal: most } = voucher.terms;
  const amount = utils.toMoney(discount);
  return most !== NO_LIMIT && amount > most
    ? {
        message: 'MAXDISCVAL',
        params: [utils.moneyText(most)],
        approval: 'BREAKVALDESCMAX',
        covers: { amount },
        isAboutDocument: true,
      }
    : undefined;
};

/** The same share of a larger invoice is a larger gift. */
export const isBelowMaxPer: CeilingCheck = ({ app: { utils }, discount, gross, voucher }) => {
  const { MaxClassDiscountPer: most } = voucher.terms;
  const share = gross > 0 ? utils.toMoneyPercent(discount / gross) : 0;
  return most !== NO_LIMIT && share > utils.toMoneyPercent(most)
    ? {
        message: 'MAXDISCPERC',
        params: [utils.toPercentStr(most)],
        approval: 'BREAKPERDESCMAX',
        covers: { share, amount: utils.toMoney(discount) },
        isAboutDocument: true,
      }
    : undefined;
};

// A discount on the whole ---------------------------------------------------------------------------------------------

/**
 * On invoices it takes the place of the lines' own discounts; on orders it comes on top of them, and is
 * taken of what the customer would pay, with the taxes. It follows whatever is entered afterwards.
 */
export interface VoucherDiscountEntry {
  app: App;
  voucher: Voucher;
  part: DiscountedPart;
  /** The value is an amount, else a rate such as 0.1. */
  isAmount: boolean;
  value: number;
}
type WholeCheck = Check<VoucherDiscountEntry>;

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

const isWholeAllowed: WholeCheck = (entry) =>
  voucherRule(entry.app, 'approved')
    ? {
        message: 'CHNGINVDISCOUNT',
        approval: 'CHNGINVDISCOUNT',
        covers: discountFigures(entry.part, entry.value, entry.isAmount),
        readDetails: () => voucherDiscountDetails(entry),
      }
    : undefined;

/** Some companies let an invoice have a discount as an amount, but not as a rate. */
const isWholeChangeable: WholeCheck = ({ app, isAmount, part }) =>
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

const isBearable: WholeCheck = (entry) => bears(entry.app, entry.voucher, entry.part, rateOf(entry));

const ofWholeInvoice =
  (check: Check<DiscountedInvoice>): WholeCheck =>
  (entry) => {
    const { app, isAmount, part, value, voucher } = entry;
    if (part !== 'Invoice') return undefined;
    const gross = discountBase(voucher, part);
    return check({ app, voucher, gross, discount: isAmount ? value : value * gross });
  };

const wholeChecks = [
  isWholeChangeable,
  isWholeAllowed,
  isBearable,
  ofWholeInvoice(isInBalance),
  ofWholeInvoice(isBelowMaxVal),
  ofWholeInvoice(isBelowMaxPer),
] as const;

export async function enterVoucherDiscount(
  entry: VoucherDiscountEntry,
  asker: Asker<VoucherDiscountEntry>,
): Promise<boolean> {
  const { isAmount, part, value, voucher } = entry;
  if (!(await agree(wholeChecks, entry, asker))) return false;
  voucher.change(discountHeader(part, value, isAmount));
  return true;
}

/** Enters the discount of a stored order as an amount, where its lines had something else than its rate comes to. */
export function restoreAmount(voucher: Voucher, stored: StoredDiscount): void {
  const { OrderHeaderDiscountVal } = voucher.totals;
  const { OrderDiscountVal = OrderHeaderDiscountVal, _OrderDiscountAmount = null } = stored;
  if (_OrderDiscountAmount !== null || OrderHeaderDiscountVal === OrderDiscountVal) return;
  voucher.change(discountHeader('Order', voucherDiscount(voucher, 'Order').amount, true));
}

// The discounts of a line ---------------------------------------------------------------------------------------------

/**
 * There are two: the cash discount, and that of the customer's price class. Each is typed as a rate or as an amount,
 * and kept as a rate, so that it follows the quantity.
 */
export type Discount = keyof typeof discountFields;

/** The fields of a line that hold each discount, as a rate and as an amount. */
export const discountFields = {
  CashDiscount: { rate: 'CashDiscountPer', amount: 'CashDiscountVal' },
  ItemDiscount: { rate: 'ItemDiscountPer', amount: 'ItemDiscountVal' },
} as const;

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
type LineCheck = Check<NewDiscount>;

const isWithinValue: LineCheck = ({ discount, line, part, rate }) => {
  const values = line[part];
  const others =
    discount === 'CashDiscount' ? values.ItemDiscountPer + values.HeaderDiscountPer : otherRates(values);
  return exact(rate + others) > 1 ? { message: 'DiscPerOver100' } : undefined;
};

/** The value of `EnableUserDefineCashDiscount` that leaves it to the item. */
const BY_ITEM = 1;

const isCashAllowed: LineCheck = (entry) => {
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

const isChangeable: LineCheck = ({ app, part }) =>
  lineRule(app, part, 'fixed') ? { message: 'ChangeClassDiscNotAllowed' } : undefined;

const isInPriceList: LineCheck = ({ app, line, part, rate }) =>
  lineRule(app, part, 'capped') && exact(rate + line[part].HeaderDiscountPer) > capOf(line, part)
    ? { message: 'DiscPerOverLimit' }
    : undefined;

/** Of invoices all discounts together are limited. */
const ofInvoice =
  (check: Check<DiscountedInvoice>): LineCheck =>
  ({ app, line, part, rate, voucher }) => {
    if (part !== 'Invoice') return undefined;
    const discount = discountOf(voucher, line) + rate * line.Invoice.ItemQtyPriceVal;
    return check({ app, voucher, discount, gross: voucher.totals.InvoiceItemQtyPriceVal });
  };

/** Every line keeps its part of a discount on the whole, and has to bear it. */
const isWholeBearable: LineCheck = ({ app, part, voucher }) => {
  const { rate } = part === 'Invoice' ? voucherDiscount(voucher, part) : { rate: 0 };
  return rate > 0 ? bears(app, voucher, 'Invoice', rate) : undefined;
};

const isItemDiscountAllowed: LineCheck = (entry) => {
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
export const discountApprovals = {
  CashDiscount: isCashAllowed,
  ItemDiscount: isItemDiscountAllowed,
} as const;

const lineChecks: Readonly<Record<Discount, readonly LineCheck[]>> = {
  CashDiscount: [isWithinValue, isCashAllowed],
  ItemDiscount: [
    isChangeable,
    isWithinValue,
    isInPriceList,
    isWholeBearable,
    ofInvoice(isInBalance),
    ofInvoice(isBelowMaxVal),
    ofInvoice(isBelowMaxPer),
    isItemDiscountAllowed,
  ],
};

export async function enterDiscount(entry: DiscountEntry, asker: Asker<NewDiscount>): Promise<boolean> {
  const { discount, isAmount, line, part, value, voucher } = entry;
  const { rate: field } = discountFields[discount];
  const { ItemQtyPriceVal, [field]: before } = line[part];
  const ofAmount = ItemQtyPriceVal ? value / ItemQtyPriceVal : 0;
  const rate = isAmount ? ofAmount : value;
  if (rate === before) return true;
  if (!(await agree(lineChecks[discount], { ...entry, rate }, asker))) return false;
  if (part === 'Invoice' && discount === 'ItemDiscount') endInvoiceDiscount(voucher);
  voucher.enter(line, part, { [field]: rate });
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

// What a supervisor sees of a discount --------------------------------------------------------------------------------

/** Prices are shown as the customer pays them. */
export function discountDetails({
  app,
  discount,
  isAmount,
  line,
  part,
  quantity = line[part].ItemQty,
  rate,
}: NewDiscount): ApprovalDetails {
  const fields = discountFields[discount];
  const { [fields.rate]: before, [fields.amount]: OldDiscVal, ItemQtyPriceVal } = line[part];
  const { utils } = app;
  const now = unitPrices(line, part);
  const figures = {
    OldDiscVal,
    OldDiscPerc: utils.toPercentStr(before),
    NewDiscVal: utils.toMoney(ItemQtyPriceVal * rate),
    NewDiscPerc: utils.toPercentStr(rate),
    Qty: utils.toUnitQty(line, quantity),
    isPerc: !isAmount,
    ...byUnit('OldDiscountPriceUnit', line, (unit) => now[unit - 1]),
    ...byUnit('NewDiscountPriceUnit', line, (unit) => exact(now[unit - 1]! * (1 - rate))),
  };
  return { ACCustomField9: JSON.stringify(figures) };
}

/** The discount on a whole document, which is named in fields of its own. */
async function voucherDiscountDetails(entry: VoucherDiscountEntry): Promise<ApprovalDetails> {
  const { app, isAmount, part, value, voucher } = entry;
  const code = codeOf(voucher, documentOf[part]);
  const numbered = await app.data.transaction((tx) => app.tolka.getOwnerVou(tx, code));
  const figures = isAmount ? { NewDiscVal: value } : { NewDiscPerc: app.utils.toPercentStr(value) };
  return {
    ...(numbered.ok && { ACCustomField4: numbered.vou.VouNumber, ACCustomField5: numbered.vou.VouTypeID }),
    ACCustomField6: value,
    ACCustomField9: JSON.stringify(figures),
  };
}

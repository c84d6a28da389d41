/** Which vouchers a customer confirms with a code that is sent to his phone, and what he is told of them. */
import type { FeatureCode } from '../kinds.ts';
import { contentsOf } from '../save/signature.ts';
import type { Stamp } from '../save/stamp.ts';
import { amountOf } from '../totals.ts';
import type { Voucher } from '../Voucher.ts';
import { debtOf, voucherPayment } from '../voucherPayment.ts';

/** By `RequireOTPForMobileOperations`. What is sold on credit needs one with all other values. */
const WITHOUT_CREDIT = [1, 12];
const SOLD_FOR_CASH = [2, 3, 4, 5, 6];
const RETURNED = [3, 5, 8, 10];
const ORDERED = [6, 11];
const PAID_WITH_POINTS = 12;

/** What a voucher costs in points. */
export const pointsOf = (voucher: Voucher): number => voucherPayment(voucher).customerLoyaltyRemainingBalance;

/** What he confirms: the goods, what they cost, and how he pays for them. Whatever is changed afterwards he confirms anew. */
export function agreedOn(voucher: Voucher): string {
  const { lines, totalOf } = voucherPayment(voucher);
  const kinds = [...new Set(lines.map(({ PaymentTypeID }) => PaymentTypeID))].sort((a, b) => a - b);
  const paid = kinds.map((kind) => [kind, totalOf(kind)]).filter(([, value]) => value !== 0);
  return JSON.stringify([contentsOf(voucher), pointsOf(voucher), debtOf(voucher), paid]);
}

export function needsCode(voucher: Voucher, mode: number): boolean {
  const { header, kind, totals } = voucher;
  const isOnCredit = header.invoiceType === 'creditInvoice';
  const isSold = (kind.isInvoice || kind.isOrderDelivery) && totals.InvoiceTotalQty > 0;
  const isReturned = totals.ReturnTotalQty > 0 && !kind.isReturnRequest;
  const isOrdered = kind.isOrder && !kind.isCustomerStockRequest && !kind.isPriceQuotation;
  return (
    (isSold && (isOnCredit ? !WITHOUT_CREDIT.includes(mode) : SOLD_FOR_CASH.includes(mode))) ||
    (isReturned && RETURNED.includes(mode)) ||
    (isOrdered && ORDERED.includes(mode)) ||
    (mode === PAID_WITH_POINTS && pointsOf(voucher) > 0)
  );
}

/** As the company's records name them, whatever language the app speaks. */
const operations: Partial<Record<FeatureCode, readonly [english: string, arabic: string]>> = {
  F: ['Return From Invoice', 'الترجيع من فاتورة'],
  IR: ['Return & Invoice', 'فواتير ومرتجعات'],
  IF: ['Return & Invoice Form Invoice', 'فواتير ومرتجعات من فاتورة'],
  R: ['Return', 'ترجيع'],
  O: ['Ordertaking', 'طلبية'],
  GT: ['Gift issue', 'إصدار هدية'],
};

export interface ConfirmedVoucher {
  OperationDescLan1: string;
  OperationDescLan2: string;
  OperationDescLan3: string;
  OperationDescLan4: string;
  VoucherType: string;
  VoucherNumber: string;
  VoucherValue: number;
  LoyaltyPaymentValue: number;
}

export function describeVoucher(voucher: Voucher, { numbers }: Stamp): ConfirmedVoucher {
  const { header, kind, totals } = voucher;
  const { invoiceType } = header;
  const isPlain = kind.isOrderDelivery || (kind.isInvoice && !kind.parts.includes('Return'));
  const [english, arabic] = isPlain
    ? [invoiceType, invoiceType]
    : (operations[kind.featureCode] ?? operations.R!);
  const { invoice, order, return: returned } = numbers;
  const both = [returned, invoice].flatMap((vou) => vou?.VouNumber ?? []);
  return {
    OperationDescLan1: english,
    OperationDescLan2: arabic,
    OperationDescLan3: invoiceType,
    OperationDescLan4: invoiceType,
    VoucherType: english,
    VoucherNumber: order?.VouNumber ?? both.join(kind.isReplacement ? '' : ','),
    VoucherValue: kind.isOrder ? amountOf(kind, totals) : totals.TotaLValue,
    LoyaltyPaymentValue: pointsOf(voucher),
  };
}

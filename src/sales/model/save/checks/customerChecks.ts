/** What the customer has to say before a voucher counts: his signature, a last question, the code from his phone, his money. */
import type { App } from '../../../../app.ts';
import { texts } from '../../../../base/translations.ts';
import { type CodedDocument, CustomerCode } from '../../../../documents/CustomerCode.ts';
import { type ChargedDocument, chargeChecks } from '../../../../documents/charge.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { onlinePayments } from '../../../../ui/payment/paymentOf.ts';
import { amountOf } from '../../computeVoucher.ts';
import type { Voucher } from '../../Voucher.ts';
import type { FeatureCode } from '../../voucherKinds.ts';
import { debtOf, dueOf, isPaidLater, voucherPayment } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';
import type { Stamp } from '../stamp.ts';
import { contentsOf } from '../voucherContents.ts';
import { type DocumentRole, documentTitle } from '../voucherDocuments.ts';
import { arePointsKnown, readPoints, voucherPointsTold } from '../voucherPoints.ts';

// His signature -------------------------------------------------------------------------------------------------------

const SIGNED: readonly DocumentRole[] = ['invoice', 'return', 'order'];

/** It holds for what he has seen: whatever is changed afterwards he signs anew. */
const isSigned = (voucher: Voucher): boolean => voucher.header.signature?.signedFor === contentsOf(voucher);

/** The company says which documents are signed. A free invoice never is. */
const needsSignature = ({ stamp: { numbers }, voucher: { header } }: Draft): boolean =>
  SIGNED.some(
    (role) =>
      numbers[role]?.UseDigitalSignature === 1 &&
      !(role === 'invoice' && header.invoiceType === 'freeInvoice'),
  );

const hasSigned: Check<Draft> = (draft) => {
  if (!needsSignature(draft) || isSigned(draft.voucher)) return undefined;
  return { message: 'Loading', fetch: () => (arePointsKnown(draft) ? sign(draft) : readPoints(draft)) };
};

async function sign(draft: Draft): Promise<boolean> {
  const { app, voucher } = draft;
  const signed = await app.core.addPanelModal('core-signature', {
    confirmMessage: 'ConfirmVoucher',
    confirmValue: [...documentTitle(draft), paymentTold(draft) + voucherPointsTold(app, draft)],
    choice: draft.paper,
  });
  if (signed) voucher.change({ signature: { ...signed, signedFor: contentsOf(voucher) } });
  return signed !== undefined;
}

// The last question ---------------------------------------------------------------------------------------------------

const words = texts({
  unpaid: ['The customer pays later.', 'سيدفع العميل لاحقًا.', 'Le client paiera plus tard.'],
  inPart: [
    'Paid now: {0}. On credit: {1}.',
    'المدفوع الآن: {0}. على الحساب: {1}.',
    'Payé maintenant : {0}. À crédit : {1}.',
  ],
  final: [
    'Once it is saved, it cannot be changed.',
    'لا يمكن التعديل بعد الحفظ.',
    'Une fois enregistré, ce document ne peut plus être modifié.',
  ],
  changeable: [
    'You can change it until it is sent to the company.',
    'يمكن التعديل حتى الإرسال إلى الشركة.',
    "Modification possible jusqu'à l'envoi à l'entreprise.",
  ],
});

/** What is left to pay. At a counter a customer may pay a part at once, and owe the rest. */
function paymentTold({ app: { core, utils }, voucher }: Draft): string {
  if (isPaidLater(voucher)) return `${core.getText(words.unpaid)}<br>`;
  const { header, kind } = voucher;
  const { InvoicePaymentVal } = voucherPayment(voucher);
  if (!kind.isPointOfSale || header.invoiceType !== 'creditInvoice' || InvoicePaymentVal === 0) return '';
  const amounts = [InvoicePaymentVal, debtOf(voucher)].map((amount) => utils.moneyText(amount));
  return `${core.getText(words.inPart, amounts)}<br>`;
}

const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher, stamp } = draft;
  // An order can still be changed after it is saved. Who has signed has agreed.
  if (voucher.kind.hasBasket || isSigned(voucher)) return undefined;
  if (!arePointsKnown(draft)) return { message: 'Loading', fetch: () => readPoints(draft) };
  const { distribution, order } = stamp.numbers;
  // A quotation and the order that it becomes stay as they were offered.
  const isOffer = voucher.kind.isPriceQuotation || voucher.quotation !== undefined;
  const isFinal = !distribution && (!order || isOffer);
  const ending = app.core.getText(isFinal ? words.final : words.changeable);
  const more = paymentTold(draft) + voucherPointsTold(app, draft) + ending;
  return {
    message: 'ConfirmVoucher',
    params: [...documentTitle(draft), more],
    isQuestion: true,
    choice: draft.paper,
  };
};
// The code from his phone ---------------------------------------------------------------------------------------------

const codes = new WeakMap<Voucher, CustomerCode>();

const hasCode: Check<Draft> = ({ app, stamp, voucher }) => {
  const { CustomerID } = voucher.terms;
  if (!needsCode(voucher, app.tolka.getCustomerSetting('RequireOTPForMobileOperations', CustomerID, 1)))
    return undefined;
  const code = codes.get(voucher) ?? new CustomerCode(app, CustomerID);
  codes.set(voucher, code);
  return code.objection({
    ...describeVoucher(voucher, stamp),
    agreedOn: agreedOn(voucher),
    figures: {
      ordered: voucher.totals.OrderItemTotalVal,
      sold: voucher.totals.InvoiceItemTotalVal,
      returned: voucher.totals.ReturnItemTotalVal,
      points: pointsOf(voucher),
      owed: debtOf(voucher),
    },
  });
};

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

export function describeVoucher(
  voucher: Voucher,
  { numbers }: Stamp,
): Omit<CodedDocument, 'agreedOn' | 'figures'> {
  const { header, kind, totals } = voucher;
  const { invoiceType } = header;
  const isPlain = kind.isOrderDelivery || (kind.isInvoice && !kind.parts.includes('Return'));
  const [english, arabic] = isPlain
    ? [invoiceType, invoiceType]
    : (operations[kind.featureCode] ?? operations.R!);
  const { invoice, order, return: returned } = numbers;
  const points = pointsOf(voucher);
  const both = [returned, invoice].flatMap((vou) => vou?.VouNumber ?? []);
  return {
    OperationDescLan1: english,
    OperationDescLan2: arabic,
    OperationDescLan3: invoiceType,
    OperationDescLan4: invoiceType,
    VoucherType: english,
    VoucherNumber: order?.VouNumber ?? both.join(kind.isReplacement ? '' : ','),
    VoucherValue: kind.isOrder ? amountOf(kind, totals) : totals.TotaLValue,
    LoyaltyPaymentValue: points,
    // Gifts cost him points, and no money.
    ...(kind.isGiftIssue && { told: points }),
  };
}

// His money -----------------------------------------------------------------------------------------------------------

/** The voucher, as terminals and wallets have to know it. */
export function chargedVoucher(app: App, voucher: Voucher, stamp: Stamp): Omit<ChargedDocument, 'rehearse'> {
  const { invoice, receipt } = stamp.numbers;
  return {
    app,
    id: voucher.id,
    CustomerID: voucher.terms.CustomerID,
    due: dueOf(voucher),
    payments: voucher.header.payments ?? [],
    online: onlinePayments(voucherPayment(voucher)),
    pay: (payments) => voucher.change({ payments }),
    numbers: invoice && receipt && { transactionDate: stamp.date, invoice, receipt },
  };
}

const isPaid = chargeChecks.map(
  (check): Check<Draft> =>
    ({ app, rehearse, stamp, voucher }) =>
      check({ ...chargedVoucher(app, voucher, stamp), rehearse }),
);

export const customerChecks = [hasSigned, isConfirmed, hasCode, ...isPaid] as const;

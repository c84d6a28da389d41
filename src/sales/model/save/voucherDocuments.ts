/** The documents that a voucher is saved as: the codes of their numbers, and how they are called. */
import type { App } from '../../../app.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { VoucherCode } from '../../../data/tables/vouchers.ts';
import { amountOf } from '../computeVoucher.ts';
import { invoiceCodes, orderCodes } from '../saleTypes.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart, VoucherKind } from '../voucherKinds.ts';
import { allowanceOf, settlementOf, voucherPayment } from '../voucherPayment.ts';

type OfKind = Pick<Voucher, 'kind'>;

const codes = {
  invoice: ({ header }) => invoiceCodes[header.invoiceType],
  return: ({ kind }: OfKind) => (kind.isReturnRequest ? 'RETRNREQST' : 'RETURN'),
  order: ({ header, kind }) => (kind.isPriceQuotation ? 'PRICEQUOTATION' : orderCodes[header.orderType]),
  distribution: ({ kind }: OfKind) => (kind.isSalesOut ? 'SALESOUTCHK' : 'DISTRIBUTION'),
  receipt: () => 'RECEIPT',
  adjustment: () => 'STOCKADJUSTMENT',
  discountNote: () => 'DISCOUNTCN',
} as const satisfies Record<string, (voucher: Voucher) => VoucherCode>;

export type DocumentRole = keyof typeof codes;

/** In which document a part of the voucher ends. */
export const documentOf = {
  Invoice: 'invoice',
  Return: 'return',
  Order: 'order',
} as const satisfies Record<PricedPart, DocumentRole>;

/** The number of each document that a voucher makes. */
export type Numbers = Readonly<Partial<Record<DocumentRole, NumberedVoucher>>>;

/** What a kind of voucher is made for. There are several where it is said later how it is paid. */
export function codesOfKind(kind: VoucherKind): readonly VoucherCode[] {
  const [part] = kind.parts;
  if (part === 'Invoice') return kind.isGiftIssue ? [invoiceCodes.freeInvoice] : Object.values(invoiceCodes);
  if (part === 'Return') return [codes.return({ kind })];
  if (part === 'Distribution') return [codes.distribution({ kind })];
  if (kind.isPriceQuotation) return ['PRICEQUOTATION'];
  if (kind.isCustomerStockRequest) return [orderCodes.customerStockReq];
  return kind.hasSaleTypes ? [orderCodes.normalOrder, orderCodes.freeOrder] : [orderCodes.normalOrder];
}

export const codeOf = (voucher: Voucher, role: DocumentRole): VoucherCode => codes[role](voucher);

/** The documents that this voucher makes, each with its code. */
export function documentCodes(voucher: Voucher, isEInvoiced: boolean): [DocumentRole, string][] {
  const { totals } = voucher;
  const isMade: Record<DocumentRole, boolean> = {
    invoice: totals.InvoiceTotalQty > 0,
    return: totals.ReturnTotalQty > 0,
    order: totals.OrderTotalQty > 0,
    distribution: voucher.filled.some(
      ({ Distribution }) => Distribution.IsExist === 1 || Distribution.TotalQty > 0,
    ),
    adjustment: (voucher.delivery?.conversions.length ?? 0) > 0,
    discountNote: hasCreditNote(voucher, isEInvoiced),
    // What is paid at once is receipted at once, and so is what he is let off.
    receipt:
      voucherPayment(voucher).InvoicePaymentVal +
        allowanceOf(voucher) +
        (settlementOf(voucher)?.InvoiceSettleVal ?? 0) >
      0,
  };
  const roles = Object.keys(codes) as DocumentRole[];
  return roles.filter((role) => isMade[role]).map((role) => [role, codeOf(voucher, role)]);
}

/** The tax authority wants a credit note for gifts. Without it they just cost nothing. */
const hasCreditNote = ({ kind, totals }: Voucher, isEInvoiced: boolean): boolean =>
  kind.isGiftDelivery ? isEInvoiced && totals.InvoiceItemTotalVal > 0 : totals.InvoiceCNDiscount > 0;

/** Of the documents that a save makes, the one that it is about. */
export const mainOf = ({ numbers }: { numbers: Numbers }): NumberedVoucher | undefined =>
  numbers.invoice ?? numbers.order ?? numbers.return ?? numbers.distribution;

interface Titled {
  app: App;
  voucher: Voucher;
  stamp: { numbers: Numbers; deliveryNote?: NumberedVoucher | undefined };
}

/** What a voucher is called before and after it is saved: the document, its number, and what it comes to. */
export function documentTitle({ app, voucher, stamp }: Titled): string[] {
  const vou = mainOf(stamp);
  const amount = amountOf(voucher.kind, voucher.totals);
  const isReturn = vou !== undefined && vou === stamp.numbers.return;
  const total = stamp.numbers.distribution
    ? app.core.getText('itemCount', [voucher.filled.length])
    : app.utils.amountText(isReturn ? Math.abs(amount) : amount);
  // Of gifts it is no matter whether their invoice is one for cash.
  const { isGiftDelivery, name } = voucher.kind;
  const named = vou === stamp.numbers.invoice ? (stamp.deliveryNote ?? vou) : vou;
  const title = named && !isGiftDelivery ? app.core.lan(named, 'VouTypeName') : app.core.getText(name);
  return [title, vou?.VouNumber ?? '', total];
}

/** The documents that a voucher is saved as, each with the code of its numbers. */
import type { Header } from '../header.ts';
import type { PricedPart } from '../kinds.ts';
import type { Voucher } from '../Voucher.ts';

export const invoiceCodes: Record<Header['invoiceType'], string> = {
  cashInvoice: 'CASHINV',
  creditInvoice: 'CREDITINV',
  freeInvoice: 'FREEINV',
};

export const orderCodes: Record<Header['orderType'], string> = {
  normalOrder: 'ORDER',
  freeOrder: 'FREEORDER',
  customerStockReq: 'CUSSTOCKREQ',
};

/**
 * documentCodes takes its roles from these keys, so their order here is the order in which a
 * voucher's documents are listed: invoice, return, order, receipt.
 */
const codes = {
  invoice: ({ header }) => invoiceCodes[header.invoiceType],
  return: () => 'RETURN',
  // A price quotation is numbered as one whatever its orderType, so the header counts only for the
  // other kinds.
  order: ({ header, kind }) => (kind.isPriceQuotation ? 'PRICEQUOTATION' : orderCodes[header.orderType]),
  receipt: () => 'RECEIPT',
} as const satisfies Record<string, (voucher: Voucher) => string>;

export type DocumentRole = keyof typeof codes;

/** In which document a part of the voucher ends. */
export const documentOf = {
  Invoice: 'invoice',
  Return: 'return',
  Order: 'order',
} as const satisfies Record<PricedPart, DocumentRole>;

export const codeOf = (voucher: Voucher, role: DocumentRole): string => codes[role](voucher);

const isPaidAtOnce = ({ invoiceType, UnpaidInvoice }: Readonly<Header>): boolean =>
  invoiceType === 'cashInvoice' && !UnpaidInvoice;

/**
 * A cash invoice of 100 on which goods also come back gives CASHINV, RETURN and RECEIPT, in that
 * order. At a total of 0 the receipt falls away and the invoice stays, since that one asks for a
 * quantity only.
 */
export function documentCodes(voucher: Voucher): [DocumentRole, string][] {
  const { header, totals } = voucher;
  // Typed by DocumentRole, so a role added to the codes does not compile until its condition
  // stands here.
  const isMade: Record<DocumentRole, boolean> = {
    invoice: totals.InvoiceTotalQty > 0,
    return: totals.ReturnTotalQty > 0,
    order: totals.OrderTotalQty > 0,
    // What is paid at once is receipted at once.
    receipt: isPaidAtOnce(header) && totals.InvoiceItemTotalVal > 0,
  };
  const roles = Object.keys(codes) as DocumentRole[];
  return roles.filter((role) => isMade[role]).map((role) => [role, codeOf(voucher, role)]);
}

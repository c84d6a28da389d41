/** The documents that a voucher is saved as, each with the code of its numbers. */
import type { Header } from '../header.ts';
import type { Voucher } from '../Voucher.ts';

export type DocumentRole = 'invoice' | 'return' | 'order' | 'receipt';

const invoiceCodes: Record<Header['invoiceType'], string> = {
  cashInvoice: 'CASHINV',
  creditInvoice: 'CREDITINV',
  freeInvoice: 'FREEINV',
};

const orderCodes: Record<Header['orderType'], string> = {
  normalOrder: 'ORDER',
  freeOrder: 'FREEORDER',
  customerStockReq: 'CUSSTOCKREQ',
};

export function documentCodes({ header, kind, totals }: Voucher): [DocumentRole, string][] {
  const codes: [DocumentRole, string][] = [];
  if (totals.InvoiceTotalQty > 0) codes.push(['invoice', invoiceCodes[header.invoiceType]]);
  if (totals.ReturnTotalQty > 0) codes.push(['return', 'RETURN']);
  if (totals.OrderTotalQty > 0) {
    codes.push(['order', kind.isPriceQuotation ? 'PRICEQUOTATION' : orderCodes[header.orderType]]);
  }
  // What is paid at once is receipted at once.
  if (header.invoiceType === 'cashInvoice' && totals.InvoiceItemTotalVal > 0)
    codes.push(['receipt', 'RECEIPT']);
  return codes;
}

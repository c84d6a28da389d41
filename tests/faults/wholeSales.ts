/** Looks at what the company has of sales: each with its money, and no money for anything else than was sold. */
import type { Company } from '../../sandbox/company.ts';
import type { DeviceRow } from '../../src/data/sync/upload/deviceRows.ts';
import type { InvoiceHeader } from '../../src/data/tables/invoices.ts';
import type { ReceiptHeader, ReceiptInvoice } from '../../src/data/tables/receipts.ts';
import type { ReturnHeader } from '../../src/data/tables/returns.ts';
import { documentsAtCompany } from './documents.ts';

const CASH_INVOICE = 4;
const CREDIT_INVOICE = 5;
/** Returns are paid as well. */
const isInvoice = (type: number | null): boolean => type === CASH_INVOICE || type === CREDIT_INVOICE;

/**
 * Goes over the documents three times: from the receipt's lines to the invoices, from the receipts
 * to the invoices, and from the cash invoices back to the receipts. It throws at the first that
 * does not fit.
 */
export async function checkSales(company: Company): Promise<void> {
  const rows = [...(await documentsAtCompany(company, ['salesman', 'colleague'])).values()].flat();
  const of = <Row>(name: string) =>
    rows.filter(({ table }) => table === name).map(({ row }) => row as Row & DeviceRow);
  // The owner belongs to the key, since two salesmen may use the same number. Receipts pass
  // DocumentType and DocumentNumber, and so get the very key of the invoice they pay.
  const nameOf = (row: DeviceRow, type: string, number: string) =>
    `${row._OwnerID} ${row[type]} ${row[number]}`;
  const invoices = new Map(
    of<InvoiceHeader>('bfruInvoiceHeader').map((row) => [nameOf(row, 'InvoiceType', 'InvoiceNumber'), row]),
  );
  const receipts = of<ReceiptHeader>('bfruReceiptHeader').filter(({ DocumentType }) =>
    isInvoice(DocumentType),
  );
  const paid = new Map(receipts.map((row) => [nameOf(row, 'DocumentType', 'DocumentNumber'), row]));
  // Goods that came back in the same moment have paid as well.
  const returned = new Set(of<ReturnHeader>('bfruReturnHeader').map(({ ReturnDate }) => ReturnDate));

  for (const row of of<ReceiptInvoice>('bfruReceiptInvoice')) {
    if (!isInvoice(row.InvoiceType)) continue;
    const name = nameOf(row, 'InvoiceType', 'InvoiceNumber');
    // An invoice that is not there gives undefined, which differs from the total too.
    if (invoices.get(name)?.InvoiceTotalVal !== row.InvoiceTotalVal)
      throw new Error(`${row.ReceiptNumber} pays ${name}, which the company has not got as it was sold`);
  }
  // Sale and receipt have to bear the same date, not merely the same number.
  for (const [name, { ReceiptDate, ReceiptNumber }] of paid)
    if (invoices.get(name)?.InvoiceDate !== ReceiptDate)
      throw new Error(`The company has the money of ${name} (${ReceiptNumber}) without the sale`);
  // Credit invoices, unpaid ones and those without a positive total need no receipt.
  for (const [name, { InvoiceDate, InvoiceIsUnpaid, InvoiceTotalVal, InvoiceType }] of invoices)
    if (InvoiceType === CASH_INVOICE && !InvoiceIsUnpaid && InvoiceTotalVal > 0 && !returned.has(InvoiceDate))
      if (paid.get(name)?.ReceiptDate !== InvoiceDate)
        throw new Error(`The company has ${name} without its money`);
}

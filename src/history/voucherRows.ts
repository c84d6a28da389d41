/** What invoices, returns, orders and receipts have alike as saved documents. */
import { texts } from '../base/translations.ts';
import type { SavedKind } from '../documents/saved/savedKind.ts';

/** Headers of all sales documents are built alike: their columns begin with what the document is. */
export const voucherRows = (table: string, prefix: string, more: string): string => `
  SELECT ${prefix}Type AS VoucherType, ${prefix}Number AS VoucherNumber, ${prefix}Serial AS VoucherSerial, ${prefix}Barcode AS VoucherBarcode,
    ${prefix}Date AS VoucherDate, ${prefix}StatusID AS StatusID, _IsUploaded, CustomerID AS PartyID, ${prefix}TotalVal AS VoucherValue,
    LineOfBusinessID, ${more}
  FROM ${table}`;

const names = texts({ note: ['delivery note', 'سند تسليم', 'bon de livraison'] });

/** For a business the company makes the invoice later. */
export const noteState: NonNullable<SavedKind['state']> = ({ IsDeliveryNote }) =>
  IsDeliveryNote ? names.note : undefined;

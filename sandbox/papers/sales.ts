/** What customers get when they buy and return. */
import type { Part } from './design.ts';
import { codeAndSignature, company, customer, goods, payments, title, totals } from './parts.ts';

const invoice: Part[] = [
  company,
  title('InvoiceHeader', 'Invoice'),
  customer('InvoiceHeader', 'LiableOwnerDescLan'),
  goods('InvoiceDetailWithBonusLine'),
  totals('InvoiceHeader', 'Invoice'),
  payments,
  codeAndSignature('EInvoiceQRCode.QRCodeData', 'InvoiceHeader.DigitalSignature'),
];

export const sales: Record<number, readonly Part[]> = { 1: invoice };

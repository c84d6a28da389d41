/** What the QR code of a printed document is made of, and what it says. */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
import { filledFrom } from '../core/utils/qrPayload.ts';
import { inAll } from './headers.ts';
import type { PrintRow } from './printData.ts';

/** Fields that have the same names in the header. */
const SAME = [
  'CompanyVatNumber',
  'CompanyAddress1',
  'CustAddress',
  'CustomerVatNumber',
  'CustomerName',
  'CommercialRegistrationNumber',
  'LOBVatNumber',
];
const SAME_IN_ALL = ['CompanyDesc', 'CustAddress', 'CustomerName', 'LOBDesc'];

/**
 * By the header of an invoice or a return. A document that the tax authority knows has the code of its e-invoice. Whoever prints one that
 * must not have any empties `QRCodeData`.
 */
export function qrRecord(
  { tolka, utils }: App,
  header: PrintRow,
  document: 'Invoice' | 'Return' | 'CreditNote',
): PrintRow {
  const of = (name: string) => header[`${document}${name}`];
  const value = Number(of('TotalValueWithoutBonus') ?? 0);
  const discount = Number(of('TotalDiscount') ?? 0);
  const known = {
    ...Object.fromEntries(SAME.map((field) => [field, header[field]])),
    ...Object.assign({}, ...SAME_IN_ALL.map((field) => inAll(field, (n) => header[`${field}Lan${n}`]))),
    VoucherDate: of('Date'),
    VoucherNetValue: of('NetValue'),
    VoucherTotalTax: of('TotalTax'),
    VoucherTotalValue: utils.toMoney(value - discount),
    VoucherNumber: of('Number'),
    VoucherTotalDiscount: discount,
    VoucherTotalDiscountPer: value ? discount / value : 0,
    VoucherTypeID: of('TypeID'),
    ...inAll('VoucherType', (n) => of(`TypeLan${n}`)),
    VoucherNote: of('Note'),
    InvoiceRefNumber: document === 'Return' ? header.InvoiceRefNumber : null,
  };
  const { CompanyQRCodeJSONData, CustomerQRCodeJSONData, VoucherQrCode } = header as Record<string, string>;
  const record = filledFrom(known, readObject(CustomerQRCodeJSONData), readObject(CompanyQRCodeJSONData));
  const QRCodeData = VoucherQrCode || utils.getQRCodeTLV(tolka.getSetting('QRCodeFormat', ''), record);
  return { ...record, QRCodeData };
}

/** Special discounts that customers were granted. They have no number: who shows his paper gets the discount. */
import type { Translations } from '../../base/translations.ts';
import { type SavedKind, savedKind } from '../../documents/saved/savedKind.ts';

/** `type` is the number of the kind, and `value` what it is worth. */
const granted = (code: string, type: number, value: string, name: Translations): SavedKind =>
  savedKind({
    lists: ['sales'],
    codes: [code],
    name,
    hasNoNumber: true,
    rows: `
      SELECT SpecialDiscountTypeID AS VoucherType, SpecialDiscountGuid AS VoucherNumber, NULL AS VoucherSerial,
        SpecialDiscountBarcode AS VoucherBarcode, coalesce(_GrantedDate, '') AS VoucherDate, 'A' AS StatusID, _IsUploaded,
        CustomerID AS PartyID, ${value} AS VoucherValue
      FROM bfruSpecialDiscount h WHERE SpecialDiscountTypeID = ${type}`,
    tells: ['VoucherValue'],
    party: 'customer',
  });

const sumOf = (column: string, table: string): string =>
  `(SELECT total(${column}) FROM ${table} d WHERE d.SpecialDiscountGuid = h.SpecialDiscountGuid)`;

const PROMOTIONS = sumOf('PromotionCostCoveredVal', 'bfruSpecialDiscountPromotionItem');
const ITEMS = sumOf('ItemDiscountVal', 'bfruSpecialDiscountItem');

export default [
  granted('Promotion Discount', 1, PROMOTIONS, ['Promotion discount', 'خصم عرض', 'Remise sur promotion']),
  granted('Invoice Discount', 2, 'SpecialDiscountInvoiceDiscountVal', [
    'Invoice discount',
    'خصم فاتورة',
    'Remise sur facture',
  ]),
  granted('Item Discount', 3, ITEMS, ['Item discount', 'خصم أصناف', 'Remise sur articles']),
];

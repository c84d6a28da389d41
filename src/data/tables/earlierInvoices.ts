/** Invoices that a customer had before, with their lines: what he may give back, and at which price. */
import { dateTime, decimal, guid, index, int, type Row, table, text } from './table.ts';

export const bfrdInvoiceHistory = table('bfrdInvoiceHistory', {
  InvoiceID: int,
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceGuid: guid.null,
  InvoiceDate: dateTime,
  CustomerID: int,
  InvoiceTotalVal: decimal,
  LiableOwnerID: int,
  ShippingAddressID: int.null,
  /** 0: the prices of the lines spread their value over paid and free goods. */
  IsNetPrice: int,
  /** Its e-invoice: 2 when the tax authority has cleared it. Companies may leave it out. */
  ZatcaStatusID: int.null,
});
export type EarlierInvoice = Row<typeof bfrdInvoiceHistory>;

/** What an invoice charged besides its goods. Companies may leave it out, and devices do not have it before their next download. */
const taxes = {
  InvoiceItemTaxExciseItemVal: decimal.null,
  /** The excise and the tax on free goods. */
  InvoiceItemTaxExciseBonusVal: decimal.null,
  InvoiceItemTaxBonusVal: decimal.null,
  InvoiceItemStampVal: decimal.null,
};

/** Quantities in smallest units, discounts and taxes as values unless they are shares (`Per`). */
export const bfrdInvoiceDetailHistory = table('bfrdInvoiceDetailHistory', {
  InvoiceID: int,
  ItemID: int,
  ItemNumber: text,
  ItemBatch: text,
  IsNetPrice: int,
  InvoiceItemQty: int,
  InvoiceItemCWQty: int,
  InvoiceItemBonusCustomQty: int,
  InvoiceItemBonusProQty: int,
  InvoiceItemBonusTotalQty: int,
  InvoiceItemPrice: decimal,
  /** What a unit cost when its free goods count as well. */
  InvoicePriceDistributed: decimal.null,
  InvoiceItemQtyPriceVal: decimal,
  InvoiceCashDiscountVal: decimal,
  InvoiceItemDiscountVal: decimal,
  InvoiceItemPromotionDiscountVal: decimal,
  InvoiceItemLoyaltyDiscountVal: decimal,
  /** The line's share of a discount on the whole invoice. */
  InvoiceDiscountVal: decimal,
  InvoiceItemTotalDiscountVal: decimal,
  InvoiceItemTaxPer: decimal,
  InvoiceItemTaxVal: decimal,
  InvoiceItemTotalVal: decimal,
  ...taxes,
});
export type EarlierLine = Row<typeof bfrdInvoiceDetailHistory>;

export const bfrdInvoiceSerialDetailHistory = table('bfrdInvoiceSerialDetailHistory', {
  InvoiceID: int,
  ItemID: int,
  ItemBatch: text,
});
export type EarlierSerial = Row<typeof bfrdInvoiceSerialDetailHistory>;

export const bfrdInvoiceBatchDetailHistory = table('bfrdInvoiceBatchDetailHistory', {
  InvoiceID: int,
  ItemID: int,
  BatchID: int,
  InvoiceItemQty: int,
  InvoiceItemBatchQty: int,
  InvoiceItemProQty: int,
  InvoiceItemBonusCustomQty: int,
});
export type EarlierBatch = Row<typeof bfrdInvoiceBatchDetailHistory>;

/** What customers may still return, as companies know it that keep no whole history on the device: what was sold, less `Return…`. */
export const bfrdOutstandingInvoiceDetail = table('bfrdOutstandingInvoiceDetail', {
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceDate: dateTime,
  CustomerID: int,
  ItemID: int,
  ItemBatch: text,
  ClassID: int.null,
  InvoiceItemQty: int,
  InvoiceItemBonusCustomQty: int,
  InvoiceItemBonusProQty: int,
  InvoiceItemBonusTotalQty: int,
  InvoiceItemPrice: decimal,
  InvoicePriceDistributed: decimal.null,
  InvoiceItemQtyPriceVal: decimal,
  InvoiceCashDiscountVal: decimal,
  InvoiceItemDiscountVal: decimal,
  InvoiceItemPromotionDiscountVal: decimal,
  InvoiceDiscountVal: decimal,
  InvoiceItemTotalDiscountVal: decimal,
  InvoiceItemTaxPer: decimal,
  InvoiceItemTaxVal: decimal,
  InvoiceItemTotalVal: decimal,
  ...taxes,
  ReturnItemQty: int,
  ReturnItemBonusCustomQty: int,
  ReturnItemBonusProQty: int,
  /** What was paid back for it. Companies may leave it out. */
  ReturnItemTaxBonusVal: decimal.null,
  ReturnItemTaxVal: decimal.null,
  ReturnItemTotalVal: decimal.null,
});
export type OutstandingLine = Row<typeof bfrdOutstandingInvoiceDetail>;

export const indexes = [
  index(bfrdInvoiceHistory, 'CustomerID'),
  index(bfrdInvoiceDetailHistory, 'InvoiceID'),
  index(bfrdOutstandingInvoiceDetail, 'CustomerID'),
];

/**
 * The columns that invoices, returns, requests of returns and orders have in common. Their rows are made with the names that an
 * invoice gives them; `renamedFor` puts those of the other documents in their place.
 */
import type { InvoiceDetail, InvoiceHeader } from '../../../../data/tables/invoices.ts';
import type { OrderDetail, OrderHeader } from '../../../../data/tables/orders.ts';
import type {
  ReturnDetail,
  ReturnHeader,
  ReturnRequestDetail,
  ReturnRequestHeader,
} from '../../../../data/tables/returns.ts';

/** The other documents, by what the names of their columns begin with. */
const DOCUMENTS = ['Return', 'ReturnRequest', 'Order'] as const;
/**
 * An invoice is not in `DOCUMENTS` because its names are the keys of the table below and need no
 * place in it. For the others the order counts: the position of a name in `DOCUMENTS` is the
 * position of its column in each entry. A further document therefore needs a name at the end of
 * the list, one more column in every entry, and one more type in the `satisfies` clause, which
 * checks the length of each entry and that its names exist in the tables of that document.
 */
export type DocumentName = 'Invoice' | (typeof DOCUMENTS)[number];

/** Each column of an invoice, and what it is called in the other documents. */
// biome-ignore format: a table, with a line for each column
const columns = {
  InvoiceType: ['ReturnType', 'ReturnRequestType', 'OrderType'],
  InvoiceNumber: ['ReturnNumber', 'ReturnRequestNumber', 'OrderNumber'],
  InvoiceSerial: ['ReturnSerial', 'ReturnRequestSerial', 'OrderSerial'],
  InvoiceBarcode: ['ReturnBarcode', 'ReturnRequestBarcode', 'OrderBarcode'],
  InvoiceStatusID: ['ReturnStatusID', 'ReturnRequestStatusID', 'OrderStatusID'],
  InvoiceDate: ['ReturnDate', 'ReturnRequestDate', 'OrderDate'],
  InvoiceFiscDate: ['ReturnFiscDate', 'ReturnRequestFiscDate', 'OrderFiscDate'],
  InvoiceNote: ['ReturnNote', 'ReturnRequestNote', 'OrderNote'],

  // The totals of a document; some are also on its lines.
  InvoiceQtyPriceVal: ['ReturnQtyPriceVal', 'ReturnRequestQtyPriceVal', 'OrderQtyPriceVal'],
  InvoiceItemDiscountVal: ['ReturnItemDiscountVal', 'ReturnRequestItemDiscountVal', 'OrderItemDiscountVal'],
  InvoicePromotionDiscountVal: ['ReturnPromotionDiscountVal', 'ReturnRequestPromotionDiscountVal', 'OrderPromotionDiscountVal'],
  InvoiceDiscountPer: ['ReturnDiscountPer', 'ReturnRequestDiscountPer', 'OrderDiscountPer'],
  InvoiceDiscountVal: ['ReturnDiscountVal', 'ReturnRequestDiscountVal', 'OrderDiscountVal'],
  InvoiceCashDiscountVal: ['ReturnCashDiscountVal', 'ReturnRequestCashDiscountVal', 'OrderCashDiscountVal'],
  InvoiceTotalDiscountVal: ['ReturnTotalDiscountVal', 'ReturnRequestTotalDiscountVal', 'OrderTotalDiscountVal'],
  InvoiceExtraChargeVal: ['ReturnExtraChargeVal', 'ReturnRequestExtraChargeVal', 'OrderExtraChargeVal'],
  InvoiceTaxExciseItemVal: ['ReturnTaxExciseItemVal', 'ReturnRequestTaxExciseItemVal', 'OrderTaxExciseItemVal'],
  InvoiceTaxExciseBonusVal: ['ReturnTaxExciseBonusVal', 'ReturnRequestTaxExciseBonusVal', 'OrderTaxExciseBonusVal'],
  InvoiceTaxExciseBonusActualVal: ['ReturnTaxExciseBonusActualVal', 'ReturnRequestTaxExciseBonusActualVal', 'OrderTaxExciseBonusActualVal'],
  InvoiceTaxExciseTotalVal: ['ReturnTaxExciseTotalVal', 'ReturnRequestTaxExciseTotalVal', 'OrderTaxExciseTotalVal'],
  InvoiceTaxPer: ['ReturnTaxPer', 'ReturnRequestTaxPer', 'OrderTaxPer'],
  InvoiceTaxVal: ['ReturnTaxVal', 'ReturnRequestTaxVal', 'OrderTaxVal'],
  InvoiceStampVal: ['ReturnStampVal', 'ReturnRequestStampVal', 'OrderStampVal'],
  InvoiceTotalVal: ['ReturnTotalVal', 'ReturnRequestTotalVal', 'OrderTotalVal'],

  // A line.
  InvoiceItemQty: ['ReturnItemQty', 'ReturnRequestItemQty', 'OrderItemQty'],
  InvoiceItemBonusCustomQty: ['ReturnItemBonusCustomQty', 'ReturnRequestItemBonusCustomQty', 'OrderItemBonusCustomQty'],
  InvoiceItemBonusProQty: ['ReturnItemBonusProQty', 'ReturnRequestItemBonusProQty', 'OrderItemBonusProQty'],
  InvoiceItemBonusTotalQty: ['ReturnItemBonusTotalQty', 'ReturnRequestItemBonusTotalQty', 'OrderItemBonusTotalQty'],
  InvoiceItemCWQty: ['ReturnItemCWQty', 'ReturnRequestItemCWQty', 'OrderItemCWQty'],
  InvoiceItemBonusTotalCWQty: ['ReturnItemBonusTotalCWQty', 'ReturnRequestItemBonusTotalCWQty', 'OrderItemBonusTotalCWQty'],
  InvoiceItemPrice: ['ReturnItemPrice', 'ReturnRequestItemPrice', 'OrderItemPrice'],
  InvoiceItemBasePrice: ['ReturnItemBasePrice', 'ReturnRequestItemBasePrice', 'OrderItemBasePrice'],
  InvoiceItemQtyPriceVal: ['ReturnItemQtyPriceVal', 'ReturnRequestItemQtyPriceVal', 'OrderItemQtyPriceVal'],
  InvoiceCashDiscountPer: ['ReturnCashDiscountPer', 'ReturnRequestCashDiscountPer', 'OrderCashDiscountPer'],
  InvoiceItemDiscountPer: ['ReturnItemDiscountPer', 'ReturnRequestItemDiscountPer', 'OrderItemDiscountPer'],
  InvoiceItemBaseDiscountPer: ['ReturnItemBaseDiscountPer', 'ReturnRequestItemBaseDiscountPer', 'OrderItemBaseDiscountPer'],
  InvoiceItemPromotionDiscountVal: ['ReturnItemPromotionDiscountVal', 'ReturnRequestItemPromotionDiscountVal', 'OrderItemPromotionDiscountVal'],
  InvoiceItemLoyaltyDiscountVal: ['ReturnItemLoyaltyDiscountVal', 'ReturnRequestItemLoyaltyDiscountVal', 'OrderItemLoyaltyDiscountVal'],
  InvoiceItemTotalDiscountVal: ['ReturnItemTotalDiscountVal', 'ReturnRequestItemTotalDiscountVal', 'OrderItemTotalDiscountVal'],
  InvoiceItemExtraChargePer: ['ReturnItemExtraChargePer', 'ReturnRequestItemExtraChargePer', 'OrderItemExtraChargePer'],
  InvoiceItemExtraChargeVal: ['ReturnItemExtraChargeVal', 'ReturnRequestItemExtraChargeVal', 'OrderItemExtraChargeVal'],
  InvoiceItemTaxExciseItemVal: ['ReturnItemTaxExciseItemVal', 'ReturnRequestItemTaxExciseItemVal', 'OrderItemTaxExciseItemVal'],
  InvoiceItemTaxExciseBonusVal: ['ReturnItemTaxExciseBonusVal', 'ReturnRequestItemTaxExciseBonusVal', 'OrderItemTaxExciseBonusVal'],
  InvoiceItemTaxExciseBonusActualVal: ['ReturnItemTaxExciseBonusActualVal', 'ReturnRequestItemTaxExciseBonusActualVal', 'OrderItemTaxExciseBonusActualVal'],
  InvoiceItemTaxExciseTotalVal: ['ReturnItemTaxExciseTotalVal', 'ReturnRequestItemTaxExciseTotalVal', 'OrderItemTaxExciseTotalVal'],
  InvoiceItemTaxPer: ['ReturnItemTaxPer', 'ReturnRequestItemTaxPer', 'OrderItemTaxPer'],
  InvoiceItemTaxBonusVal: ['ReturnItemTaxBonusVal', 'ReturnRequestItemTaxBonusVal', 'OrderItemTaxBonusVal'],
  InvoiceItemTaxVal: ['ReturnItemTaxVal', 'ReturnRequestItemTaxVal', 'OrderItemTaxVal'],
  InvoiceItemStampVal: ['ReturnItemStampVal', 'ReturnRequestItemStampVal', 'OrderItemStampVal'],
  InvoiceItemTotalVal: ['ReturnItemTotalVal', 'ReturnRequestItemTotalVal', 'OrderItemTotalVal'],
} as const satisfies Partial<Record<keyof (InvoiceHeader & InvoiceDetail), readonly [
  keyof (ReturnHeader & ReturnDetail), keyof (ReturnRequestHeader & ReturnRequestDetail), keyof (OrderHeader & OrderDetail),
]>>;

/**
 * Taken from the table itself, so a column can be passed to `renamedFor` only once it has an entry
 * there. Columns that are called the same everywhere, such as `ItemID` or `CustomerID`, are left
 * out, and callers spread them beside the result. The same goes for the columns that name the
 * invoice of returned goods: a return row has both its own `ReturnDate`, renamed from
 * `InvoiceDate`, and the `InvoiceDate` of the sale, and renaming the latter would make the two
 * collide.
 */
export type DocumentColumn = keyof typeof columns;

/** Values that are named as on an invoice, with the names that this document gives them. */
export function renamedFor(document: DocumentName, values: Partial<Record<DocumentColumn, unknown>>): object {
  // An invoice gets back the very object that was passed in, while the other documents get a new
  // one. `headerRow` and `rowsOf` in `documentRows.ts` spread the result at once, so it makes no
  // difference to them; a caller that changes the result would change its own input here.
  if (document === 'Invoice') return values;
  // The position is 0 for `Return`, 1 for `ReturnRequest` and 2 for `Order`; it cannot be -1,
  // since `Invoice` has left above. So `{ InvoiceItemQty: 3 }` for an order becomes `{
  // OrderItemQty: 3 }`, by the third name of that entry. Values are passed on as they are, null
  // and undefined included. The cast below is needed because `Object.entries` gives plain strings:
  // a key that slipped past the types and has no entry in the table would throw here and not be
  // stored under a wrong name.
  const place = DOCUMENTS.indexOf(document);
  return Object.fromEntries(
    Object.entries(values).map(([column, value]) => [columns[column as DocumentColumn][place], value]),
  );
}

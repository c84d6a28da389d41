/** Goods in customers' shops that colleagues have listed for the vendor to take back, and what has become of these requests. */
import { dateTime, decimal, index, int, type Row, table, text } from './table.ts';

/** The state of a request, by its `ReturnToVendorStatusID`. */
export const VendorRequestState = { waiting: 'A', collected: 'V', rejected: 'R' } as const;

export const bfrdReturnToVendorHeader = table('bfrdReturnToVendorHeader', {
  ReturnToVendorID: int,
  ReturnToVendorType: int,
  ReturnToVendorNumber: text,
  /** The number on the customer's own papers. */
  ReturnToVendorRefNumber: text.null,
  ReturnToVendorDate: dateTime,
  /** See `VendorRequestState`. */
  ReturnToVendorStatusID: text,
  ReturnToVendorBarcode: text.null,
  ReturnToVendorNote: text.null,
  CustomerID: int,
});
export type VendorRequestHeader = Row<typeof bfrdReturnToVendorHeader>;

export const bfrdReturnToVendorDetail = table('bfrdReturnToVendorDetail', {
  ReturnToVendorID: int,
  ItemID: int,
  ItemStatusID: int,
  ReturnToVendorItemQty: int,
  ReturnToVendorItemPrice: decimal,
  ReturnToVendorItemQtyPriceVal: decimal,
  ReturnToVendorItemTotalVal: decimal,
  ReturnToVendorItemNote: text.null,
});
export type VendorRequestLine = Row<typeof bfrdReturnToVendorDetail>;

/** What the device tells the company of a request: a return has brought the goods, or it was rejected. */
export const bfruReturnToVendorStatus = table(
  'bfruReturnToVendorStatus',
  {
    ReturnToVendorID: int,
    ReturnToVendorStatusID: text,
    ReturnNumber: text.null,
    ReturnType: int.null,
    YearID: int,
  },
  ['ReturnToVendorID'],
  // It reaches the company with the return, or neither does.
  { document: ['ReturnType', 'ReturnNumber'] },
);
export type VendorRequestStatus = Row<typeof bfruReturnToVendorStatus>;

export const indexes = [
  index(bfrdReturnToVendorHeader, 'CustomerID'),
  index(bfrdReturnToVendorDetail, 'ReturnToVendorID'),
];

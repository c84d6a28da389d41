/** Goods that go back to the vendor from a customer: taken off his shelf, or never handed over. */
import { dateTime, decimal, int, type Row, table, text } from './table.ts';

const document = ['ReturnToVendorType', 'ReturnToVendorNumber'] as const;

export const bfruReturnToVendorHeader = table(
  'bfruReturnToVendorHeader',
  {
    ReturnToVendorType: int,
    ReturnToVendorNumber: text,
    ReturnToVendorSerial: int,
    ReturnToVendorBarcode: text.null,
    YearID: int,
    HHUserID: int,
    VanID: int,
    RouteID: int,
    TodayRouteID: int,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    CustomerID: int,
    LOBID: int.null,
    /** "A" is valid, "C" cancelled. */
    ReturnToVendorStatusID: text,
    ReturnToVendorDate: dateTime,
    ReturnToVendorFiscDate: dateTime,
    /** The proof of delivery that has brought it about, if any. */
    DocumentType: int.null,
    DocumentNumber: text.null,
    DeliveryPersonID: int.null,
    ReturnToVendorRefNumber: text.null,
    ReturnToVendorRefDate: dateTime.null,
    ReturnToVendorNote: text.null,
    /** In the words of whoever made it. */
    ReturnToVendorCustomReason: text.null,
    DigitalSignature: text.null,
    DigitalSignatureCode: text.null,
  },
  [...document],
);
export type ReturnToVendor = Row<typeof bfruReturnToVendorHeader>;

/** How much of an item goes back in which state, and why. */
export const bfruReturnToVendorDetail = table(
  'bfruReturnToVendorDetail',
  {
    ReturnToVendorType: int,
    ReturnToVendorNumber: text,
    YearID: int,
    ItemID: int,
    ItemStatusID: int,
    /** 0 where the company knows no reasons for that state. */
    ItemStatuReasonID: int,
    ReturnToVendorItemQty: int,
    ReturnToVendorItemPrice: decimal,
    ReturnToVendorTotalValue: decimal,
  },
  [...document, 'ItemID', 'ItemStatusID', 'ItemStatuReasonID'],
  { document },
);
export type ReturnToVendorLine = Row<typeof bfruReturnToVendorDetail>;

/** Where the company wants to know it, the dates of such a line: days, without a time. */
export const bfruReturnToVendorStatusReasonDetail = table(
  'bfruReturnToVendorStatusReasonDetail',
  {
    ReturnToVendorType: int,
    ReturnToVendorNumber: text,
    YearID: int,
    ItemID: int,
    ItemStatusID: int,
    ItemStatuReasonID: int,
    ItemStatusReasonDateModeID: int,
    /** The same as the last day where goods are told apart by that alone. */
    ItemStatuReasonProductionDate: dateTime,
    ItemStatuReasonExpireDate: dateTime,
    ReturnToVendorItemQty: int,
  },
  [
    ...document,
    'ItemID',
    'ItemStatusID',
    'ItemStatuReasonID',
    'ItemStatuReasonProductionDate',
    'ItemStatuReasonExpireDate',
  ],
  { document },
);
export type ReturnToVendorDate = Row<typeof bfruReturnToVendorStatusReasonDetail>;

/** Why there is a return at all. */
export const bfruReturnToVendorReason = table(
  'bfruReturnToVendorReason',
  { ReasonUseACID: int, ReturnToVendorType: int, ReturnToVendorNumber: text },
  [...document, 'ReasonUseACID'],
  { document },
);

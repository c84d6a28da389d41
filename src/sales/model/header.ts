/** What is entered for a whole voucher. Until then it has these values. */
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { OrderHeader } from '../../data/tables/orders.ts';
import { int, text } from '../../data/tables/table.ts';
import type { VoucherPicture } from '../../documents/pictures.ts';
import type { PaymentLine } from '../../ui/payment/paymentOf.ts';
import type { InvoiceType } from '../../ui/payment/paymentRules.ts';
import type { Signature } from '../../ui/signature/core-signature.ts';
import type { Picks } from '../promotions/engine/selectPromotions.ts';
import type { PricedPart, VoucherKind } from './voucherKinds.ts';

/** The customer's signature. It holds for what he has seen: `signedFor` has the contents of the voucher at that moment. */
export interface VoucherSignature extends Signature {
  signedFor: string;
}

/** What a customer gives for his gifts. */
export const GiftMode = { free: 1, forPoints: 2 } as const;

/** A saved document that is changed. It stays with the visit in which it was made, wherever and whenever that is done. */
export interface EditedDocument extends NumberedVoucher {
  madeBy: DocumentSave['madeBy'];
  /** What was found in a shop stays that customer's, and was found when it was. */
  found?: { CustomerID: number; date: string; fiscDate: string };
}

type MadeBy = DocumentSave['madeBy'];
/** By whom and in which work a document was made, as its header says. */
export const madeByOf = (header: MadeBy): MadeBy => ({
  YearID: header.YearID,
  HHUserID: header.HHUserID,
  VanID: header.VanID,
  RouteID: header.RouteID,
  TodayRouteID: header.TodayRouteID,
  HHLogJourneyNo: header.HHLogJourneyNo,
  HHLogVisitNo: header.HHLogVisitNo,
});

export interface Header extends Picks {
  invoiceType: InvoiceType;
  orderType: 'normalOrder' | 'freeOrder' | 'customerStockReq';
  /** Of gifts, where the salesman chooses it. */
  SelectedGiftModeID: (typeof GiftMode)[keyof typeof GiftMode] | null;
  /** A cash invoice that is paid later. */
  UnpaidInvoice: 0 | 1;
  /** The line of business whose goods it holds. */
  LOBID: number | null;
  isCashOnDelivery: boolean;
  /** 1 for an order that is taken ahead of the visit that brings it to an end. */
  isPreSalesOrder: 0 | 1;
  /** Discounts on the whole, each as a rate or as an amount. */
  InvoiceDiscountPer: number;
  InvoiceDiscountVal: number;
  OrderDiscountPer: number;
  OrderDiscountVal: number;
  /** The customer's points pay for a discount of this amount. */
  InvoiceLoyaltyDiscountVal: number;
  /** The page for the discount on a whole order is done with. */
  orderDiscountFilled: boolean;
  /** He may pay with cheques of a later date, which earns no cash discount. */
  allowDelayedChecks: boolean;
  /** When the salesman wanted to save it. */
  ConfirmLogStr: string | null;
  /** The customer has signed for it. */
  signature: VoucherSignature | null;

  /** How it is paid. Until the salesman has said so, in cash, or later where it is sold on credit. */
  payments: readonly PaymentLine[] | null;
  /** What the customer is let off as he pays. */
  InvoiceCustomAllowance: number;
  ReceiptNote: string | null;
  /** The number on the paper receipt. */
  ReceiptRefNo: string | null;

  /** The state of goods that come back from several invoices; else the one in which an item usually does. */
  ReturnStatusID: number | null;

  /** What is found in a shop is told by its date. */
  DistItemIsBatch: 0 | 1;

  Notes: string | null;
  pictures: readonly VoucherPicture[];
  ShippingAddressID: number;
  /** Numbers on papers of the customer. */
  InvoiceRefNumber: string | null;
  ReferenceInvoice: string | null;
  PONumber: string | null;
  PODate: string | null;
  OrderClosingDate: string | null;
  OrderDeliveryDate: string | null;
  /** Of a quotation: the customer's number for it, and the days on which it holds. */
  OrderRefNumber: string | null;
  QuotationActiveFromDate: string | null;
  QuotationActiveToDate: string | null;
  /** The quotation that this order comes from stays open for another one. */
  savePriceQuotation: boolean;
  /** Who buys, where all customers of a counter are one account. */
  selectedPOSCustomerDetail: EndCustomer | null;
  /** The saved document that it takes the place of, under its number. */
  edited: EditedDocument | null;
  /** The requests of returns to vendors that a return fulfils. */
  SelectedReturnRTVArray: readonly string[];
  /** The requests for stock that an invoice fulfils. */
  SelectedInvoiceCSRArray: readonly string[];
  /** The customer has asked to give these goods back, and the company has agreed. */
  fetchedRequest: { type: number; number: string } | null;
}

const startHeader: Readonly<Header> = {
  invoiceType: 'cashInvoice',
  orderType: 'normalOrder',
  SelectedGiftModeID: null,
  UnpaidInvoice: 0,
  LOBID: null,
  isCashOnDelivery: false,
  isPreSalesOrder: 0,
  InvoiceDiscountPer: 0,
  InvoiceDiscountVal: 0,
  OrderDiscountPer: 0,
  OrderDiscountVal: 0,
  orderDiscountFilled: false,
  InvoiceLoyaltyDiscountVal: 0,
  allowDelayedChecks: false,
  payments: null,
  InvoiceCustomAllowance: 0,
  ReceiptNote: null,
  ReceiptRefNo: null,
  ConfirmLogStr: null,
  signature: null,
  ReturnStatusID: null,
  DistItemIsBatch: 0,
  Notes: null,
  pictures: [],
  ShippingAddressID: -1,
  InvoiceRefNumber: null,
  ReferenceInvoice: null,
  PONumber: null,
  PODate: null,
  OrderClosingDate: null,
  OrderDeliveryDate: null,
  OrderRefNumber: null,
  QuotationActiveFromDate: null,
  QuotationActiveToDate: null,
  savePriceQuotation: false,
  selectedPOSCustomerDetail: null,
  edited: null,
  SelectedReturnRTVArray: [],
  SelectedInvoiceCSRArray: [],
  fetchedRequest: null,
};

/** What holds of a header until somebody enters it. Goods in shops may be told by their dates from the start. */
export const startHeaderOf = (
  { isCustomerStockRequest }: VoucherKind,
  { findsDates }: { findsDates: boolean },
): Readonly<Header> => ({
  ...startHeader,
  // A request for stock is an order of its own sort.
  ...(isCustomerStockRequest && { orderType: 'customerStockReq' }),
  DistItemIsBatch: findsDates ? 1 : 0,
});

/** What only stands on papers changes nothing about the goods, nor does it matter to them how they are paid. */
export const PAPERWORK: readonly string[] = [
  'SelectedGiftModeID',
  'orderDiscountFilled',
  'InvoiceLoyaltyDiscountVal',
  'payments',
  'InvoiceCustomAllowance',
  'ReceiptNote',
  'ReceiptRefNo',
  'ConfirmLogStr',
  'signature',
  'ReturnStatusID',
  'Notes',
  'pictures',
  'ShippingAddressID',
  'InvoiceRefNumber',
  'ReferenceInvoice',
  'PONumber',
  'PODate',
  'OrderDeliveryDate',
  'OrderRefNumber',
  'QuotationActiveFromDate',
  'QuotationActiveToDate',
  'savePriceQuotation',
  'selectedPOSCustomerDetail',
] satisfies (keyof Header)[];

/** What says how the voucher is made is no entry on it: it stays when all of them are cleared. */
const LASTING = [
  'invoiceType',
  'orderType',
  'SelectedGiftModeID',
  'isCashOnDelivery',
  'LOBID',
  'proSelectedGroupID',
  'edited',
  'selectedPOSCustomerDetail',
] as const satisfies (keyof Header)[];

export const lasting = (header: Partial<Header>): Partial<Header> =>
  Object.fromEntries(LASTING.filter((name) => name in header).map((name) => [name, header[name]]));

/** The parts that may get a discount on the whole. */
export type DiscountedPart = 'Invoice' | 'Order';

/** A rate or an amount: one takes the place of the other. */
export function discountHeader(part: DiscountedPart, value: number, isAmount: boolean): Partial<Header> {
  const [rate, amount] = isAmount ? [0, value] : [value, 0];
  return part === 'Invoice'
    ? { InvoiceDiscountPer: rate, InvoiceDiscountVal: amount }
    : { OrderDiscountPer: rate, OrderDiscountVal: amount };
}

/** What a saved order tells of it: its rate, what the lines had of it, and the amount where one was given. */
export type StoredDiscount = Partial<
  Pick<OrderHeader, 'OrderDiscountPer' | 'OrderDiscountVal' | '_OrderDiscountAmount'>
>;

export const storedDiscount = ({ OrderDiscountPer = 0, _OrderDiscountAmount }: StoredDiscount) =>
  discountHeader('Order', _OrderDiscountAmount || OrderDiscountPer, Boolean(_OrderDiscountAmount));

/** What of it changes the values of a part. */
export interface PartHeader {
  DiscountPer: number;
  DiscountVal: number;
  /** Paid for with points. */
  LoyaltyDiscountVal: number;
  /** The goods cost nothing. */
  isFree: boolean;
  allowsDelayedChecks: boolean;
}

const NOTHING: PartHeader = {
  DiscountPer: 0,
  DiscountVal: 0,
  LoyaltyDiscountVal: 0,
  isFree: false,
  allowsDelayedChecks: false,
};

export function partHeader(part: PricedPart, header: Readonly<Header>): PartHeader {
  // There is nothing left to discount of what is free.
  if (part === 'Invoice') {
    return header.invoiceType === 'freeInvoice'
      ? { ...NOTHING, isFree: true }
      : {
          DiscountPer: header.InvoiceDiscountPer,
          DiscountVal: header.InvoiceDiscountVal,
          LoyaltyDiscountVal: header.InvoiceLoyaltyDiscountVal,
          isFree: false,
          allowsDelayedChecks: header.allowDelayedChecks,
        };
  }
  if (part === 'Return') return NOTHING;
  return header.orderType === 'freeOrder'
    ? { ...NOTHING, isFree: true }
    : { ...NOTHING, DiscountPer: header.OrderDiscountPer, DiscountVal: header.OrderDiscountVal };
}

// Who buys ------------------------------------------------------------------------------------------------------------

/** Who really buys at a counter, whose account stands for all of its customers. The company keeps them. */
export interface EndCustomer {
  /** Not there before the company has registered him. */
  POSCustomerID?: number;
  POSCustomerName: string;
  POSCustomerMobileNo: string;
  POSCustomerAddress: string;
  /** His e-mail address, his age, and "0" for a man or "1" for a woman. */
  POSCustomerCustom1: string;
  POSCustomerCustom2: string;
  POSCustomerCustom3: string;
  CustomerVatNumber: string;
}

export const MALE = '0';
export const FEMALE = '1';

export const nobody: Readonly<EndCustomer> = {
  POSCustomerName: '',
  POSCustomerMobileNo: '',
  POSCustomerAddress: '',
  POSCustomerCustom1: '',
  POSCustomerCustom2: '',
  POSCustomerCustom3: MALE,
  CustomerVatNumber: '',
};

/** The columns of a buyer, as the company answers them: what it does not know is empty. */
export const endCustomers = {
  columns: {
    POSCustomerID: int,
    POSCustomerName: text,
    POSCustomerMobileNo: text,
    POSCustomerAddress: text,
    POSCustomerCustom1: text,
    POSCustomerCustom2: text,
    POSCustomerCustom3: text,
    CustomerVatNumber: text,
  },
};

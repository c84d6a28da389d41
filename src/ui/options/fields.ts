/** What can be asked at the side of a document. A dialog shows those of which its opener gives a value. */
import type { Gallery } from '../../merch/general-gallery/merch-generalgallery.ts';
import type { OnlineStock } from '../../payments/SalesController.ts';
import type { FormField } from '../form/Form.ts';
import texts from './texts.ts';

/** Dates are 17-digit texts. */
export interface Options {
  PONumber?: string | null;
  PODate?: string | null;
  OrderDeliveryDate?: string | null;
  OrderClosingDate?: string | null;
  QuotationActiveFromDate?: string | null;
  QuotationActiveToDate?: string | null;
  RTVReferenceDate?: string | null;
  OrderRefNumber?: string | null;
  RTVRefNumber?: string | null;
  LoadRefNumber?: string | null;
  ReferenceNumber?: string | null;
  ReferenceInvoice?: string | null;
  PaymentNote?: string | null;
  Notes?: string | null;
  RTVRefNotes?: string | null;
  /** 1 or 0. */
  allowDelayedChecks?: 0 | 1;
  DistItemIsBatch?: 0 | 1;
  /** The group of promotions that was chosen. */
  ProGroupID?: number | null;
  /** The value of what was chosen from the list, such as an address. */
  value?: unknown;
  VoucherImages?: Gallery | [];
  AttachemntsImages?: Gallery | [];
  /** What the warehouse holds, once it has been asked. */
  InvoiceVanQtyData?: OnlineStock;
}

export const FIELDS: readonly FormField<Options>[] = [
  { name: 'PONumber', type: 'text', label: texts.orderNumber, isNullable: true },
  { name: 'PODate', type: 'date', label: texts.orderDate, isNullable: true },
  { name: 'OrderDeliveryDate', key: 'DeliveryDate', type: 'date', label: texts.deliveryDate },
  { name: 'OrderClosingDate', type: 'date', label: texts.closingDate, isNullable: true },
  { name: 'QuotationActiveFromDate', type: 'date', label: texts.validFrom },
  { name: 'QuotationActiveToDate', type: 'date', label: texts.validTo },
  { name: 'RTVReferenceDate', type: 'date', label: texts.referenceDate, isNullable: true },
  { name: 'OrderRefNumber', type: 'text', label: texts.reference },
  { name: 'RTVRefNumber', type: 'text', label: texts.reference },
  { name: 'LoadRefNumber', type: 'text', label: texts.reference },
  { name: 'ReferenceNumber', type: 'text', label: texts.reference },
  { name: 'ReferenceInvoice', type: 'text', label: texts.invoice, isNullable: true },
  { name: 'PaymentNote', type: 'note', label: texts.note },
  { name: 'Notes', type: 'note', label: texts.note },
  { name: 'RTVRefNotes', type: 'note', label: texts.note },
  { name: 'allowDelayedChecks', type: 'check', label: texts.delayedCheques },
  { name: 'DistItemIsBatch', type: 'check', label: texts.byBatch },
];

/** Lists of pictures, which have an album each. */
export const PICTURES = ['VoucherImages', 'AttachemntsImages'] as const;

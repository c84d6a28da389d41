/** Invoices, also those whose goods cost nothing. */
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { noteState, voucherRows } from '../voucherRows.ts';

/**
 * Three codes share one header table, one row query and one way of cancelling; the VoucherCode of
 * a row then picks its look and its cancelling operation. Both looks are made once, when the
 * module loads, and hold nothing of a document, so rows can share them.
 */
const invoiceLook = goodsLook('Invoice', 'InvoiceHeader', 'InvoiceDetail');
/** Their paper has other names for its lists. */
const freeLook = goodsLook('Invoice', 'tblHeader', 'tblDetail');

export default savedKind({
  lists: ['sales'],
  codes: ['CASHINV', 'CREDITINV', 'FREEINV'],
  rows: voucherRows('bfruInvoiceHeader', 'Invoice', 'IsDeliveryNote, OrderNumber AS DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'IsDeliveryNote', 'DocumentNumber'],
  party: 'customer',
  isTaxed: true,
  state: noteState,
  look: ({ VoucherCode }) => (VoucherCode === 'FREEINV' ? freeLook : invoiceLook),
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewinvoice', { InvoiceType: VoucherType, InvoiceNumber: VoucherNumber }),
  cancel: {
    // The operation is built from the code: CASHINV gives XCASHINV, FREEINV gives XFREEINV. A code
    // added above therefore needs an operation of that name.
    operation: ({ VoucherCode }: SavedDocument) => `X${VoucherCode}`,
    isApproved: true,
    isAfterUpload: true,
  },
});

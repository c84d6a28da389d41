/** What customers have got of invoices that the company has made out. What was missing then has made a return to the vendor, which goes with it. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { CANCELLED, savedKind } from '../../documents/saved/savedKind.ts';
import { proofLook } from '../delivery/deliveryLooks.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['PROOFOFDLVRY'],
  rows: `
    SELECT InvoiceDeliveryType AS VoucherType, InvoiceDeliveryNumber AS VoucherNumber, InvoiceDeliverySerial AS VoucherSerial,
      InvoiceDeliveryBarcode AS VoucherBarcode, InvoiceDeliveryDate AS VoucherDate, InvoiceDeliveryStatusID AS StatusID, _IsUploaded,
      CustomerID AS PartyID, DocumentNumber, (SELECT count(DISTINCT ItemID) FROM
        (SELECT InvoiceDeliveryType, InvoiceDeliveryNumber, ItemID FROM bfruInvoiceDeliveryDetail
          UNION ALL SELECT InvoiceDeliveryType, InvoiceDeliveryNumber, ItemID FROM bfruInvoiceDeliveryBatchDetail) d
        WHERE d.InvoiceDeliveryType = h.InvoiceDeliveryType AND d.InvoiceDeliveryNumber = h.InvoiceDeliveryNumber) AS ItemCount
    FROM bfruInvoiceDeliveryHeader h`,
  tells: ['ItemCount', 'DocumentNumber'],
  party: 'customer',
  look: proofLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewinvoicedelivery', {
      InvoiceDeliveryType: VoucherType,
      InvoiceDeliveryNumber: VoucherNumber,
    }),
  cancel: {
    operation: 'XPOD',
    isApproved: true,
    isAfterUpload: true,
    async write({ action }, tx, save, { VoucherNumber, VoucherType }) {
      await tx.updateData({
        bfruInvoiceDeliveryHeader: [
          {
            pk: { InvoiceDeliveryType: VoucherType, InvoiceDeliveryNumber: VoucherNumber },
            dt: { InvoiceDeliveryStatusID: CANCELLED },
          },
        ],
      });
      await cancelReturns(tx, { DocumentType: VoucherType, DocumentNumber: VoucherNumber });
      await save.demand(action.onCancelVoucher(tx, 0, VoucherType, VoucherNumber, save.date, false));
    },
  },
});

type Which =
  | { DocumentType: number; DocumentNumber: string }
  | { ReturnToVendorType: number; ReturnToVendorNumber: string };

export const cancelReturns = (tx: Transaction, pk: Which): Promise<void> =>
  tx.updateData({ bfruReturnToVendorHeader: [{ pk, dt: { ReturnToVendorStatusID: CANCELLED } }] });

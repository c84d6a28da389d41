/** What customers have got of invoices that the company has made out. What was missing then has made a return to the vendor, which goes with it. */
import { endSaved } from '../../documents/saved/endSaved.ts';
import { CANCELLED, savedKind } from '../../documents/saved/savedKind.ts';
import { proofLook } from '../delivery/deliveryLooks.ts';

/**
 * Reads proofs of delivery with a count of their items, and cancels them in two steps. The writer
 * made here from the column prefix ends the proof itself; `write` below runs it first and then
 * cancels the return to the vendor that refers to the proof. It is made once and serves every
 * cancellation.
 */
const end = endSaved({ prefix: 'InvoiceDelivery' });

/**
 * An item can have rows in the plain details and in the batch details. UNION ALL keeps both, and
 * the DISTINCT outside it counts the item once: item 7 in one table and items 7 and 9 in the other
 * give an ItemCount of 2.
 */
export default savedKind({
  lists: ['sales', 'merch'],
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
    async write(app, tx, save, document) {
      // If this throws, the return keeps its status. Both steps get the same tx, so they belong to
      // one transaction. The key that follows is not the return's own number: it names the
      // document the return refers to, by the proof's type and number.
      await end(app, tx, save, document);
      const pk = { DocumentType: document.VoucherType, DocumentNumber: document.VoucherNumber };
      await tx.updateData({ bfruReturnToVendorHeader: [{ pk, dt: { ReturnToVendorStatusID: CANCELLED } }] });
    },
  },
});

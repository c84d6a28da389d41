/** Goods that go back to the vendor. One that a proof of delivery has brought about can be cancelled alone: the proof stands. */
import { endSaved } from '../../documents/saved/endSaved.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import { returnLook } from '../delivery/deliveryLooks.ts';

/**
 * Reads returns to the vendor, whose value is added up from their detail lines: 12.5 and 7.5 give
 * 20. SQLite's total() gives 0.0 where there are no lines, while sum() would give NULL. The
 * aliases bring the columns to the names that `tells` and the functions below use. Cancelling is
 * left wholly to the writer that endSaved makes for this prefix.
 */
export default savedKind({
  lists: ['sales', 'merch'],
  codes: ['RETURNTOVENDOR'],
  rows: `
    SELECT ReturnToVendorType AS VoucherType, ReturnToVendorNumber AS VoucherNumber, ReturnToVendorSerial AS VoucherSerial,
      ReturnToVendorBarcode AS VoucherBarcode, ReturnToVendorDate AS VoucherDate, ReturnToVendorStatusID AS StatusID, _IsUploaded,
      CustomerID AS PartyID, LOBID AS LineOfBusinessID, DocumentNumber,
      (SELECT total(d.ReturnToVendorTotalValue) FROM bfruReturnToVendorDetail d
        WHERE d.ReturnToVendorType = h.ReturnToVendorType AND d.ReturnToVendorNumber = h.ReturnToVendorNumber) AS VoucherValue
    FROM bfruReturnToVendorHeader h`,
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  look: returnLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('merch-viewreturntovendor', {
      ReturnToVendorType: VoucherType,
      ReturnToVendorNumber: VoucherNumber,
    }),
  // Editing opens another panel than viewing, with the same type and number as key. The customer
  // goes along as the row has it, also when it is null.
  edit: ({ core }, { CustomerID, VoucherNumber, VoucherType }) =>
    core.addPanel('merch-returntovendor', {
      ReturnToVendorType: VoucherType,
      ReturnToVendorNumber: VoucherNumber,
      CustomerID,
    }),
  cancel: {
    operation: 'XRTV',
    isApproved: true,
    isAfterUpload: true,
    write: endSaved({ prefix: 'ReturnToVendor' }),
  },
});

/** Money that customers have paid before there was an invoice. It is read on its paper, and taken back with all that was saved along. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { advanceLook } from '../receiptLook.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['ADVANCENOTE'],
  rows: `
    SELECT AdvanceNoteType AS VoucherType, AdvanceNoteNumber AS VoucherNumber, AdvanceNoteSerial AS VoucherSerial,
      AdvanceNoteNumber AS VoucherBarcode, AdvanceNoteDate AS VoucherDate, AdvanceNoteStatusID AS StatusID, _IsUploaded,
      CustomerID AS PartyID, AdvanceNotePaymentVal AS VoucherValue, DocumentNumber
    FROM bfruAdvanceNoteHeader`,
  tells: ['VoucherValue', 'DocumentNumber'],
  party: 'customer',
  look: advanceLook,
  cancel: { operation: 'XADVANCENOTE', isApproved: true, isAfterUpload: true },
});

/** Money that he has given to a colleague, or got from one. The colleague has his own voucher about it, so nothing of it is cancelled here. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import texts from '../view-cash-transfer/texts.ts';

export const REJECTED = 'R';

export default savedKind({
  lists: ['sales'],
  codes: ['CASHTRANSFER'],
  rows: `
    SELECT CashTransferType AS VoucherType, CashTransferNumber AS VoucherNumber, CashTransferSerial AS VoucherSerial,
      NULL AS VoucherBarcode, CashTransferDate AS VoucherDate, CashTransferStatusID AS StatusID, _IsUploaded,
      iif(_IsSender = 1, RecipientOwnerID, TransferorOwnerID) AS PartyID,
      iif(_IsSender = 1, -CashTransferTotalValue, CashTransferTotalValue) AS VoucherValue
    FROM bfruCashTransferHeader`,
  party: 'colleague',
  tells: ['VoucherValue'],
  partyText: ({ VoucherValue }) => (VoucherValue! < 0 ? texts.toWhom : texts.fromWhom),
  state: ({ StatusID }) => (StatusID === REJECTED ? texts.rejected : undefined),
  view: (screen, { VoucherNumber, VoucherType }): unknown =>
    screen.core.addPanel('sales-viewcashtransfer', {
      CashTransferType: VoucherType,
      CashTransferNumber: VoucherNumber,
    }),
});

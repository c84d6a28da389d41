/** Cash that technicians have got for their points. */
import { savedKind } from '../../documents/saved/savedKind.ts';

/**
 * Lists the rows of bfruOwnerFoilCashBox as saved customer vouchers among the sales, with the
 * number serving as barcode too and the status fixed at 'A'.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['FREDEEM'],
  rows: `
    SELECT VouType AS VoucherType, VouNumber AS VoucherNumber, VouSerial AS VoucherSerial, VouNumber AS VoucherBarcode,
      VouDate AS VoucherDate, 'A' AS StatusID, _IsUploaded, ReferenceCustomerID AS PartyID, FoilCashBoxValue AS VoucherValue
    FROM bfruOwnerFoilCashBox`,
  tells: ['VoucherValue'],
  party: 'customer',
});

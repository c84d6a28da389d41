/** Where customers have the company's goods on their shelves. */
import { endSaved } from '../../documents/saved/endSaved.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import { shelvingLook } from '../shelving/shelvingLook.ts';

/**
 * Type and number together name one shelving. The panels for viewing and for editing get the same
 * pair, under the column names of the shelving tables.
 */
const nameOf = ({ VoucherNumber, VoucherType }: { VoucherNumber: string; VoucherType: number }) => ({
  ShelvingType: VoucherType,
  ShelvingNumber: VoucherNumber,
});

/**
 * Here each detail line counts, whatever it holds, and a header without lines gives 0. The inner
 * query must match on type as well as number, or lines of another type with the same number would
 * be counted too.
 */
export default savedKind({
  lists: ['merch'],
  codes: ['SHELVING'],
  rows: `
    SELECT ShelvingType AS VoucherType, ShelvingNumber AS VoucherNumber, ShelvingSerial AS VoucherSerial, NULL AS VoucherBarcode,
      ShelvingDate AS VoucherDate, ShelvingStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT count(*) FROM bfruShelvingDetail d
        WHERE d.ShelvingType = h.ShelvingType AND d.ShelvingNumber = h.ShelvingNumber) AS ItemCount
    FROM bfruShelvingHeader h`,
  party: 'customer',
  hasNoPaper: true,
  look: shelvingLook,
  view: ({ core }, document) => core.addPanel('merch-viewshelving', nameOf(document)),
  edit: ({ core }, document) => core.addPanel('merch-shelving', nameOf(document)),
  cancel: { write: endSaved({ prefix: 'Shelving', stamp: '_LastShelvingDate' }) },
});

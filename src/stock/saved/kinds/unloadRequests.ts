/** What the salesman has asked to unload, where warehouses want to be asked first. It is printed, and that is all. */
import { savedKind } from '../../../documents/saved/savedKind.ts';
import { stockLook } from '../stockLook.ts';

const goods = (columns: string) => `(
  SELECT ${columns} FROM (SELECT LoadRequestType, LoadRequestNumber, ItemID, RecipientStoreID FROM bfruLoadRequestDetail
    UNION ALL SELECT LoadRequestType, LoadRequestNumber, ItemID, RecipientStoreID FROM bfruLoadRequestBatchDetail) d
  WHERE d.LoadRequestType = h.LoadRequestType AND d.LoadRequestNumber = h.LoadRequestNumber)`;

export default savedKind({
  lists: ['stock'],
  codes: ['UNLOADREQUEST'],
  rows: `
    SELECT h.LoadRequestType AS VoucherType, h.LoadRequestNumber AS VoucherNumber, h.LoadRequestSerial AS VoucherSerial,
      h.LoadRequestBarcode AS VoucherBarcode, h.LoadRequestDate AS VoucherDate, h.LoadRequestStatusID AS StatusID, h._IsUploaded,
      ${goods('max(RecipientStoreID)')} AS PartyID, ${goods('count(DISTINCT ItemID)')} AS ItemCount
    FROM bfruLoadRequestHeader h`,
  look: stockLook('LoadOrderHeader', 'LoadOrderDetail'),
});

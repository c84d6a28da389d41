/** Goods that went between a warehouse and the van, or that a count has found. They have moved, so nothing of them is changed or cancelled here. */
import { savedKind } from '../../../documents/saved/savedKind.ts';
import { stockLook } from '../stockLook.ts';

export default savedKind({
  lists: ['stock'],
  codes: ['LOADORDER', 'UNLOADORDER', 'STOREADJUSTMENT'],
  rows: `
    SELECT h.LoadType AS VoucherType, h.LoadNumber AS VoucherNumber, h.LoadSerial AS VoucherSerial, h.LoadBarcode AS VoucherBarcode,
      h.LoadDate AS VoucherDate, h.LoadStatusID AS StatusID, h._IsUploaded,
      (SELECT iif(sum(LoadItemQty) < 0, RecipientStoreID, TransferorStoreID) FROM bfruLoadDetail
        WHERE LoadType = h.LoadType AND LoadNumber = h.LoadNumber) AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruLoadDetail WHERE LoadType = h.LoadType AND LoadNumber = h.LoadNumber) AS ItemCount
    FROM bfruLoadHeader h`,
  look: stockLook('LoadOrderHeader', 'LoadOrderDetail'),
  view(screen, { VoucherCode, VoucherNumber, VoucherType }): unknown {
    const load = { LoadOrderType: VoucherType, LoadOrderNumber: VoucherNumber };
    const unload = { UnLoadOrderType: VoucherType, UnLoadOrderNumber: VoucherNumber };
    if (VoucherCode === 'LOADORDER') return screen.core.addPanel('store-viewmanualload', load);
    if (VoucherCode === 'UNLOADORDER') return screen.core.addPanel('store-viewmanualunload', unload);
    return screen.core.addPanel('store-viewstoreadjustment', load);
  },
});

/** What the salesman has asked a warehouse for. As long as the company does not have it, it is changed or cancelled here. */
import { unpost } from '../../../core/product/ledger.ts';
import { CANCELLED, savedKind } from '../../../documents/saved/savedKind.ts';
import { isOfColleague } from '../../../documents/saved/whyClosed.ts';
import { readEditable } from '../../document/savedRequest.ts';
import { stockLook } from '../stockLook.ts';

export default savedKind({
  lists: ['stock'],
  codes: ['STOCKREQUEST', 'STOCKUNLOADRQST'],
  rows: `
    SELECT h.SRType AS VoucherType, h.SRNumber AS VoucherNumber, h.SRSerial AS VoucherSerial, h.SRBarcode AS VoucherBarcode,
      h.SRDate AS VoucherDate, h.SRStatus AS StatusID, h._IsUploaded, h.StoreID AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruSRDetail WHERE SRType = h.SRType AND SRNumber = h.SRNumber) AS ItemCount
    FROM bfruSRHeader h`,
  look: stockLook('StockRequestHeader', 'StockRequestDetail'),
  // The two panels name their parameters differently, so each code needs an object of its own. A
  // missing serial is handed on as an empty text, and the panel for unloading gets none.
  view: (screen, { VoucherCode, VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    VoucherCode === 'STOCKREQUEST'
      ? screen.core.addPanel('store-viewstockrequest', {
          StockRequestType: VoucherType,
          StockRequestNumber: VoucherNumber,
          StockRequestSerial: VoucherSerial ?? '',
        })
      : screen.core.addPanel('store-viewstockunloadrequest', {
          StockRequestUnloadType: VoucherType,
          StockRequestUnloadNumber: VoucherNumber,
        }),
  // Opens the screen in which such a request is entered, with the name of the saved one. The date
  // goes along only for unloading.
  edit: (screen, { VoucherCode, VoucherDate, VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    VoucherCode === 'STOCKREQUEST'
      ? screen.core.addPanel('store-stockrequest', {
          StockRequestType: VoucherType,
          StockRequestNumber: VoucherNumber,
          StockRequestSerial: VoucherSerial ?? '',
        })
      : screen.core.addPanel('store-stockunloadrequest', {
          StockUnloadRequestType: VoucherType,
          StockUnloadRequestNumber: VoucherNumber,
          StockUnloadRequestSerial: VoucherSerial ?? '',
          StockUnloadRequestDate: VoucherDate,
        }),
  cancel: {
    operation: 'XSTOCKREQ',
    // Both checks stand before the first write. The one for a colleague comes first, so that its
    // message is given rather than the general one.
    async write(app, tx, save, { VoucherNumber, VoucherType }) {
      const name = { VouTypeID: VoucherType, VouNumber: VoucherNumber };
      if (await isOfColleague(tx, name)) save.refuse('VoucherOfColleague', VoucherNumber);
      // A request that has been uploaded is turned down here.
      if (!(await readEditable(tx, name))) save.refuse('VoucherNotCancable');
      // One change serves both tables, as they share these column names. The key names no item, so
      // it covers the lines of the request together.
      const change = { pk: { SRType: VoucherType, SRNumber: VoucherNumber }, dt: { SRStatus: CANCELLED } };
      await tx.updateData({ bfruSRHeader: [change], bfruSRDetail: [change] });
      // Takes back what the request had added to the owner's pending amount; without it that
      // amount would stay raised after the cancelling.
      await unpost(app, tx, [name]);
      await save.demand(app.action.onCancelStockVoucher(tx, VoucherType, VoucherNumber, save.date));
    },
  },
});

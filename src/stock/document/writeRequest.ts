/** Writes what the salesman asks a warehouse for: the rows that the company gets, and his figures of what is pending. The van's stock stays as it is. */
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { pendingRequest } from '../../core/product/documentCounts.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type ItemBatch, SOUND } from '../../data/tables/stock.ts';
import { bfruSRDetail, bfruSRHeader } from '../../data/tables/stockRequests.ts';
import type { NewRow } from '../../data/tables/table.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import { piecesOf } from '../../documents/Goods.ts';
import type { StockPlace } from '../../documents/places.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import { type SavedRequestLine, saveRequest } from '../load-requests/saveRequest.ts';
import type { StockDraft } from './StockDocumentController.ts';
import { readEditable } from './savedRequest.ts';
import type { StockLine } from './stockKinds.ts';

/** Nobody has dealt with it. */
const PENDING = 'N';
const NO_ROUTE = -1;

const nameOf = ({ VouNumber, VouTypeID }: NumberedVoucher) => ({ SRType: VouTypeID, SRNumber: VouNumber });

const headerOf = (save: DocumentSave, { header, van }: StockDraft, vou: NumberedVoucher, SRDate: string) => ({
  ...nameOf(vou),
  SRSerial: vou.VouSerial,
  SRBarcode: vou.VouNumber,
  HHUserID: save.madeBy.HHUserID,
  StoreID: header.StoreID,
  SRLoadDate: header.RequestDate ?? SRDate,
  SRIsByAC: 0 as const,
  SRStatus: PENDING,
  SRDate,
  SmartRouteID: van.owner?.SmartRouteID || NO_ROUTE,
});

/** What both kinds say of an item. */
const lineOf = (
  save: DocumentSave,
  { header }: StockDraft,
  line: StockLine,
  pieces: number,
  SRDate: string,
) => ({
  HHUserID: save.madeBy.HHUserID,
  SRStatus: PENDING,
  SRDate,
  SRLoadDate: header.RequestDate ?? SRDate,
  ItemID: line.ItemID,
  SuggestedQty: 0,
  AverageHistoryQty: 0,
  AverageHistoryCWQty: 0,
  SRCWQty: pieces,
  OwnerCWQty: pieces,
  ItemCWUnitID: line.IsCWItem ? (line.ItemCWUnitID1 ?? 0) : 0,
  ItemCWNominalQty: line.IsCWItem ? (line.ItemCWNominalQty ?? 0) : 0,
});

/** One that changes keeps its warehouse. */
export async function writeStockRequest(
  tx: Transaction,
  save: DocumentSave,
  draft: StockDraft,
  { vou }: NumberedDocument,
): Promise<void> {
  const { app, goods, isEdit, OrderStockValue, van, warehouse } = draft;
  const { date } = save;
  if (isEdit) {
    if (!(await readEditable(tx, vou))) save.refuse('VoucherIsUploaded');
    await tx.deleteData({ bfruSRDetail: nameOf(vou) });
    await tx.updateData({ bfruSRHeader: [{ pk: nameOf(vou), dt: { SRDate: date } }] });
  } else await save.insert(bfruSRHeader, [headerOf(save, draft, vou, date)]);
  await save.insert(
    bfruSRDetail,
    goods.entered
      .filter(({ ItemQty }) => ItemQty > 0)
      .map((line) => ({
        ...nameOf(vou),
        ...lineOf(save, draft, line, piecesOf(line, line.ItemQty), date),
        SRQty: line.ItemQty,
        OwnerQty: line.ItemQty,
        ItemWHQty: warehouse.isShown ? warehouse.of(line) : null,
      })),
  );
  if (van.owner)
    await save.post([pendingRequest(vou, van.owner.OwnerID, { OwnerPendingSRVal: OrderStockValue })]);
  await save.demand(app.action.ConfirmStockRequest(tx, vou.VouNumber, vou.VouTypeID, date, !isEdit));
}

/** They may have been sold since they were entered. */
async function refuseGone(tx: Transaction, save: DocumentSave, { app, goods, isForPaper }: StockDraft) {
  if (isForPaper) return;
  const held = await readVanPlaces(tx);
  for (const line of goods.entered)
    for (const { BatchID, ItemQty, ItemStatusID } of line.places) {
      const isThere = (place: StockPlace) =>
        place.ItemStatusID === ItemStatusID && (BatchID === 0 || place.BatchID === BatchID);
      if (ItemQty > quantityAt((held.get(line.ItemID) ?? []).filter(isThere)))
        save.refuse('VanHoldsLess', app.core.lan(line, 'ItemName'));
    }
}

/** The value of `SplitUnloadRequestMode` with which goods that are not sound are asked for apart. */
const SPLIT = 2;

export async function writeUnloadRequest(
  tx: Transaction,
  save: DocumentSave,
  draft: StockDraft,
  { vou }: NumberedDocument,
): Promise<void> {
  const { app, goods, isEdit, van } = draft;
  const edited = isEdit ? await readEditable(tx, vou) : undefined;
  if (isEdit && !edited) save.refuse('VoucherIsUploaded');
  await refuseGone(tx, save, draft);
  const date = edited?.SRDate ?? save.date;
  if (isEdit) await tx.deleteData({ bfruSRHeader: nameOf(vou), bfruSRDetail: nameOf(vou) });

  type Line = Omit<NewRow<typeof bfruSRDetail>, 'SRType' | 'SRNumber'>;
  const lines = goods.entered.flatMap((line) =>
    line.places
      .filter(({ ItemCWQty, ItemQty }) => ItemQty > 0 || ItemCWQty > 0)
      .map(
        ({ ExistQty, ItemCWQty, ItemQty, ItemStatusID }): Line => ({
          ...lineOf(save, draft, line, line.IsCWItem ? ItemCWQty : 0, date),
          ItemStatusID,
          SRQty: ItemQty,
          OwnerQty: ExistQty,
        }),
      ),
  );
  const sound = lines.filter(({ ItemStatusID }) => ItemStatusID === SOUND);
  const isSplit =
    !draft.isForPaper &&
    app.tolka.getSetting('SplitUnloadRequestMode', 1) === SPLIT &&
    sound.length > 0 &&
    sound.length < lines.length;
  const others = lines.filter((line) => !sound.includes(line));
  const parts = isSplit
    ? [
        { number: vou, own: sound, isNew: !isEdit },
        { number: await save.takeNumberAlong(vou.VouTypeCode), own: others, isNew: true },
      ]
    : [{ number: vou, own: lines, isNew: !isEdit }];
  for (const { isNew, number, own } of parts) {
    await save.insert(bfruSRHeader, [headerOf(save, draft, number, date)]);
    await save.insert(
      bfruSRDetail,
      own.map((line) => ({ ...nameOf(number), ...line })),
    );
    if (isNew && van.owner)
      await save.post([pendingRequest(number, van.owner.OwnerID, { PendingUnloadSRCount: 1 })]);
    const { VouNumber, VouTypeID } = number;
    await save.demand(app.action.ConfirmStockRequest(tx, VouNumber, VouTypeID, save.date, isNew));
  }
}

const BATCH = sql<ItemBatch, [itemId: number, batchId: number]>`
  SELECT * FROM bfrdItemBatch WHERE ItemID = ? AND BatchID = ?`;

/** Asks whether goods may be unloaded, batch by batch: nothing moves before a warehouse has agreed. */
export async function writeUnloadOrderRequest(
  tx: Transaction,
  save: DocumentSave,
  draft: StockDraft,
  { vou }: NumberedDocument,
): Promise<void> {
  await refuseGone(tx, save, draft);
  const { app, goods, header, van } = draft;
  const lines: SavedRequestLine[] = [];
  for (const line of goods.entered) {
    for (const place of line.places.filter(({ ItemQty }) => ItemQty > 0)) {
      const batch = place.BatchID ? await tx.getRecord(BATCH, line.ItemID, place.BatchID) : undefined;
      lines.push({
        ...(batch ?? noBatch),
        TransferorStoreID: van.owner?.StoreID ?? null,
        RecipientStoreID: header.StoreID,
        ItemID: line.ItemID,
        ItemUnitListID: line.ItemUnitListID,
        ItemStatusID: place.ItemStatusID,
        ItemBatch: place.ItemBatch,
        BatchID: place.BatchID,
        ItemQty: place.ItemQty,
        VanQty: line.VanQty,
        IsConfirmed: 0,
      });
    }
  }
  const { VouBarcode, VouNumber, VouTypeID } = vou;
  const name = { LoadRequestType: VouTypeID, LoadRequestNumber: VouNumber, LoadRequestBarcode: VouBarcode };
  const { YearID } = save.madeBy;
  await saveRequest(
    save,
    { ...name, YearID, LoadRequestStatusID: PENDING, serial: vou.CurrentSerial },
    lines,
  );
  await save.demand(app.action.ConfirmLoadRequest(tx, VouTypeID, VouNumber, save.date));
}

const noBatch = {
  BatchNumber: null,
  BatchBarcode: null,
  BatchGRNumber: null,
  LotNumber: null,
  BatchCostPrice: null,
  ProductionDate: null,
  ExpiryDate: null,
  GRNDate: null,
  WHReceivedDate: null,
  BestBeforeDate: null,
  BatchCode1: null,
  BatchCode2: null,
  BatchCode3: null,
  BatchCode4: null,
  BatchCode5: null,
  BatchCode6: null,
};

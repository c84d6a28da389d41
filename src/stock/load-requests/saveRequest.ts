/** Saves a request with its lines: what lies in batches has a table of its own. Nothing moves with it. */
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import {
  bfruLoadRequestBatchDetail,
  bfruLoadRequestDetail,
  bfruLoadRequestHeader,
  type LoadRequest,
  type RequestedGoods,
} from '../../data/tables/loadRequests.ts';

/**
 * The columns that tell one request from another; the header and all its lines share them.
 */
type Name = 'YearID' | 'LoadRequestType' | 'LoadRequestNumber';

/**
 * A line comes without those columns, as saveRequest fills them in from the request.
 */
export interface SavedRequestLine extends Omit<RequestedGoods, Name> {
  ItemUnitListID: number;
  VanQty: number;
  IsConfirmed: 0 | 1;
}

/**
 * Writes one header row, and then each line into exactly one of two tables by its BatchID: 0 goes
 * to bfruLoadRequestDetail, anything else to bfruLoadRequestBatchDetail. The header is written
 * even when there are no lines.
 */
export async function saveRequest(
  save: DocumentSave,
  request: Pick<LoadRequest, Name | 'LoadRequestBarcode' | 'LoadRequestStatusID'> & { serial: number },
  lines: readonly SavedRequestLine[],
): Promise<void> {
  const { LoadRequestBarcode, LoadRequestNumber, LoadRequestStatusID, LoadRequestType, serial, YearID } =
    request;
  const { HHUserID, RouteID, VanID } = save.madeBy;
  // Goes into every row of all three tables, so that header and lines agree on key, maker and
  // date.
  const made = {
    YearID,
    LoadRequestType,
    LoadRequestNumber,
    HHUserID,
    VanID,
    RouteID,
    LoadRequestDate: save.date,
    LoadRequestFiscDate: save.fiscDate,
  };
  // The columns are named one by one, as a line may carry more fields than belong in these rows.
  const rowOf = (line: SavedRequestLine) => ({
    ...made,
    TransferorStoreID: line.TransferorStoreID,
    RecipientStoreID: line.RecipientStoreID,
    ItemUnitListID: line.ItemUnitListID,
    ItemID: line.ItemID,
    ItemBatch: line.ItemBatch,
    ItemStatusID: line.ItemStatusID,
    ItemQty: line.ItemQty,
    IsConfirmed: line.IsConfirmed,
  });
  await save.insert(bfruLoadRequestHeader, [
    { ...made, LoadRequestSerial: serial, LoadRequestBarcode, LoadRequestStatusID },
  ]);
  await save.insert(
    bfruLoadRequestDetail,
    lines.filter(({ BatchID }) => BatchID === 0).map((line) => ({ ...rowOf(line), VanQty: line.VanQty })),
  );
  // Only lines without a batch keep their quantity in the van; here it is 0 whatever the line
  // says.
  await save.insert(
    bfruLoadRequestBatchDetail,
    lines
      .filter(({ BatchID }) => BatchID !== 0)
      .map((line) => ({ ...rowOf(line), VanQty: 0, ...batchOf(line) })),
  );
}

/** What a request says of a batch, whoever knows it. */
export const batchOf = (line: Omit<RequestedGoods, Name>) => ({
  BatchID: line.BatchID,
  BatchNumber: line.BatchNumber,
  BatchBarcode: line.BatchBarcode,
  BatchGRNumber: line.BatchGRNumber,
  LotNumber: line.LotNumber,
  BatchCostPrice: line.BatchCostPrice,
  ProductionDate: line.ProductionDate,
  ExpiryDate: line.ExpiryDate,
  GRNDate: line.GRNDate,
  WHReceivedDate: line.WHReceivedDate,
  BestBeforeDate: line.BestBeforeDate,
  BatchCode1: line.BatchCode1,
  BatchCode2: line.BatchCode2,
  BatchCode3: line.BatchCode3,
  BatchCode4: line.BatchCode4,
  BatchCode5: line.BatchCode5,
  BatchCode6: line.BatchCode6,
});

/** A request that was saved, and can be changed as long as the company does not have it. */
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { StockRequest, StockRequestLine } from '../../data/tables/stockRequests.ts';
import type { Goods } from '../../documents/Goods.ts';
import type { StockItem } from './queries.ts';
import type { StockHeader } from './StockDocumentController.ts';

const EDITABLE = sql<StockRequest, [type: number, number: string]>`
  SELECT * FROM bfruSRHeader
  WHERE SRType = ? AND SRNumber = ? AND SRStatus <> 'C' AND _IsUploaded IS NOT 1 AND ${isOwn()}`;
const LINES = sql<StockRequestLine, [type: number, number: string]>`
  SELECT * FROM bfruSRDetail WHERE SRType = ? AND SRNumber = ? ORDER BY Id`;

/** Nothing when it is with the company by now, or cancelled, or that of a colleague. */
export const readEditable = (tx: Transaction, { VouNumber, VouTypeID }: DocumentName) =>
  tx.getRecord(EDITABLE, VouTypeID, VouNumber);

export interface SavedRequest {
  vou: NumberedVoucher;
  header: StockHeader;
  lines: readonly StockRequestLine[];
}

/** `numbered` is the next one of its kind. */
export async function readSavedRequest(
  tx: Transaction,
  name: DocumentName,
  numbered: NumberedVoucher,
): Promise<SavedRequest | undefined> {
  const saved = await readEditable(tx, name);
  if (!saved) return undefined;
  const lines = await tx.getData(LINES, name.VouTypeID, name.VouNumber);
  return {
    vou: {
      ...numbered,
      ...name,
      VouBarcode: saved.SRBarcode,
      VouSerial: saved.SRSerial,
      CurrentSerial: Number(saved.SRSerial),
    },
    header: {
      StoreID: saved.StoreID,
      RequestDate: lines[0]?.SRLoadDate ?? saved.SRLoadDate,
      LoadRefNumber: null,
      PaymentNote: null,
    },
    lines,
  };
}

/** Enters what was asked for. Answers how many lines are about goods that are not there any more. */
export function enterSaved(goods: Goods<StockItem>, lines: readonly StockRequestLine[]): number {
  let gone = 0;
  goods.together(() => {
    for (const saved of lines) {
      const line = goods.line(saved.ItemID);
      const place = line?.places.find(({ ItemStatusID }) => ItemStatusID === saved.ItemStatusID);
      const amount = { ItemQty: saved.SRQty, ...(line?.IsCWItem && { ItemCWQty: saved.SRCWQty }) };
      if (line && place) goods.enterAt(line, place, amount);
      else if (line?.places.length === 0) goods.enter(line, amount);
      else gone++;
    }
  });
  return gone;
}

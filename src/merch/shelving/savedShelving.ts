/** The rows of a shelving check: written, and read again to be shown, corrected, and confirmed with a tick the next time. */
import type { App } from '../../app.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import type { bfrdShelfType } from '../../data/tables/locations.ts';
import { bfruMerchPictures } from '../../data/tables/merchPictures.ts';
import { bfruShelvingDetail, bfruShelvingHeader } from '../../data/tables/shelvings.ts';
import type { Row } from '../../data/tables/table.ts';
import type { SavedCheck } from '../shopChecks.ts';
import type { FoundOnShelf, ShelfCheck } from './ShelfCheck.ts';

/** Where on the shelf something stands, as the company tells it apart. */
export type ShelfType = Row<typeof bfrdShelfType>;
const SHELF_TYPES = sql<ShelfType>`SELECT * FROM bfrdShelfType ORDER BY ShelfTypeID`;

/** Where an item is taken to stand when nobody has said. */
const USUAL_PLACE = 17;

interface SavedShelving extends SavedCheck {
  check: ShelfCheck;
  note: string;
}

export async function writeShelving(
  { tolka }: App,
  save: DocumentSave,
  { check, CustomerID, date, fiscDate, madeBy, note, vou }: SavedShelving,
): Promise<void> {
  const { HHUserID, YearID } = madeBy;
  const document = { ShelvingType: vou.VouTypeID, ShelvingNumber: vou.VouNumber, YearID, HHUserID };
  const ItemBatch = tolka.getSetting('ItemBatchStaticValue', '');
  const { checked } = check;
  await save.insert(bfruShelvingHeader, [
    {
      ...madeBy,
      ...document,
      ShelvingSerial: vou.CurrentSerial,
      CustomerID,
      ACID: null,
      ShelvingStatusID: 'A',
      ShelvingNote: note || null,
      ShelvingDate: date,
      ShelvingFiscDate: fiscDate,
    },
  ]);
  await save.insert(
    bfruShelvingDetail,
    checked.map(({ ItemID, ItemUnitListID, ShelfReading, ShelfTypeID }) => ({
      ...document,
      _ShelvingSerial: vou.CurrentSerial,
      ItemID,
      ItemUnitListID,
      ItemBatch,
      ShelfTypeID: ShelfTypeID ?? USUAL_PLACE,
      ShelfReading,
    })),
  );
  await save.insert(
    bfruMerchPictures,
    checked.flatMap(({ ItemID, PictureID }) =>
      PictureID
        ? {
            VoucherType: vou.VouTypeID,
            VoucherNumber: vou.VouNumber,
            YearID,
            ItemID,
            ItemBatch,
            ImageGuid: PictureID,
          }
        : [],
    ),
  );
}

const FOUND = sql<Item & FoundOnShelf, [type: number, number: string]>`
  SELECT i.*, d.ShelfReading, d.ShelfTypeID, (
    SELECT ImageGuid FROM bfruMerchPictures
    WHERE VoucherType = d.ShelvingType AND VoucherNumber = d.ShelvingNumber AND ItemID = d.ItemID LIMIT 1) AS PictureID
  FROM bfruShelvingDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.ShelvingType = ? AND d.ShelvingNumber = ? ORDER BY i.SalesSequence, i.ItemID`;

const LAST = sql<{ type: number; number: string }, [customerId: number]>`
  SELECT ShelvingType AS type, ShelvingNumber AS number FROM bfruShelvingHeader
  WHERE CustomerID = ? AND ShelvingStatusID = 'A' ORDER BY ShelvingDate DESC, Id DESC LIMIT 1`;

/** The items of a saved check, as they were found. */
export const readShelving = (
  tx: Transaction,
  type: number,
  number: string,
): Promise<(Item & FoundOnShelf)[]> => tx.getData(FOUND, type, number);

/** How things stood in this shop the last time. */
export async function readLastShelving(tx: Transaction, customerId: number): Promise<FoundOnShelf[]> {
  const last = await tx.getRecord(LAST, customerId);
  return last ? readShelving(tx, last.type, last.number) : [];
}

export const readShelfTypes = (tx: Transaction): Promise<readonly ShelfType[]> => tx.getKept(SHELF_TYPES);

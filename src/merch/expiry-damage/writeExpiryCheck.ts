/*
 * Stores the expiry dates and damage found in one shop as a document: a header row, then one
 * detail row for each thing found. Who made it and when comes from `save`, its number from `vou`,
 * and both inserts go through `save`. The transaction itself serves here only to look up the
 * owner's supervisor.
 */
import type { App } from '../../app.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { bfruItemExpiryTrackDetail, bfruItemExpiryTrackHeader } from '../../data/tables/expiryChecks.ts';
import type { ExpiryCheck } from './ExpiryCheck.ts';

interface FoundInShop {
  vou: NumberedVoucher;
  CustomerID: number;
  ExpiryTrackNotes: string;
  found: ExpiryCheck['found'];
}

export async function writeExpiryCheck(
  { tolka }: App,
  tx: Transaction,
  save: DocumentSave,
  { CustomerID, ExpiryTrackNotes, found, vou }: FoundInShop,
): Promise<void> {
  const { HHLogJourneyNo, HHLogVisitNo, HHUserID, RouteID, TodayRouteID, VanID } = save.madeBy;
  // Spread into the header and into each detail row alike, so that number, type, date and customer
  // cannot differ between them. Without an owner, or with one that has no supervisor,
  // `SupervisorID` is null.
  const check = {
    SupervisorID: (await tolka.getOwner(tx))?.SupervisorID ?? null,
    HHUserID,
    VanID,
    RouteID,
    TodayRouteID,
    CustomerID,
    ExpiryTrackDate: save.date,
    ExpiryTrackStatusID: 'A',
    ExpiryTrackTypeID: vou.VouTypeID,
    ExpiryTrackNumber: vou.VouNumber,
  };
  await save.insert(bfruItemExpiryTrackHeader, [
    {
      ...check,
      ACID: null,
      HHLogJourneyNo,
      HHLogVisitNo,
      HasPhotos: 0,
      ExpiryTrackNotes,
      ExpiryTrackSerial: vou.CurrentSerial,
    },
  ]);
  await save.insert(
    bfruItemExpiryTrackDetail,
    found.map(({ DamageQty, ExpiryDate, ExpiryItemNote, item, RepackQty, ValidQty }) => ({
      ...check,
      ItemID: item.ItemID,
      ItemExpiryDate: ExpiryDate,
      ItemValidQty: ValidQty,
      ItemDamagedQty: DamageQty,
      ItemRepackedQty: RepackQty,
      ItemExpiryNotes: ExpiryItemNote,
    })),
  );
}

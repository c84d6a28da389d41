/**
 * What was done at the shelves of shops, and the locations that were made here, as long as the company's data lack them. They are no rows `among` those
 * of the company (`core/product/ownRows.ts`): it knows more of a location than can be entered here, and that stays.
 */
import { PictureAction } from '../../core/images/album.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfrdLocationItem,
  bfrdMSGroupLocation,
  bfruLocation,
  bfruLocationItem,
  bfruMSGroupLocation,
} from '../../data/tables/locations.ts';
import type { Table } from '../../data/tables/table.ts';

/** Goods are turned round when the last of the three pictures shows it. A share that was measured here holds until the company has it. */
const DONE_THERE = `
  UPDATE bfrdLocation SET
    LocationLastRotationDate = NULLIF(MAX(COALESCE(LocationLastRotationDate, ''), COALESCE((
      SELECT MAX(LocationTrackDate) FROM bfruLocationTrackPictures p
      WHERE p.LocationID = bfrdLocation.LocationID AND p.PictureActionID = ${PictureAction.afterRotation}), '')), ''),
    LocationSharingPercent = COALESCE((
      SELECT LocationSharingPercent FROM bfruLocationTrackHeader h
      WHERE h.LocationID = bfrdLocation.LocationID AND h.LocationSharingPercent IS NOT NULL AND h._IsUploaded IS NOT 1
      ORDER BY h.Id DESC LIMIT 1), LocationSharingPercent)
  WHERE LocationID IN (SELECT LocationID FROM bfruLocationTrackHeader)`;
const USED = 'DELETE FROM bfrdAllocatedLocationID WHERE LocationID IN (SELECT LocationID FROM bfruLocation)';

/** Shelves that were made or changed here, and that the company knows otherwise, or not at all. */
const OURS = `SELECT LocationID FROM bfruLocation u WHERE _IsUploaded IS NOT 1
  OR NOT EXISTS (SELECT 1 FROM bfrdLocation known WHERE known.LocationID = u.LocationID)`;

/** Puts what belongs to them in the place of what the company has sent. */
async function putBelongings(tx: Transaction, from: Table, to: string): Promise<void> {
  const columns = Object.keys(from.columns);
  await tx.executeSql(`DELETE FROM ${to} WHERE LocationID IN (${OURS})`);
  await tx.executeSql(
    `INSERT INTO ${to} (${columns}) SELECT ${columns} FROM ${from.name} WHERE LocationID IN (${OURS})`,
  );
}

async function putShelves(tx: Transaction): Promise<void> {
  const columns = Object.keys(bfruLocation.columns).filter((name) => !NOT_MASTER.includes(name));
  await tx.executeSql(`UPDATE bfrdLocation SET (${columns}) = (
      SELECT ${columns} FROM bfruLocation u WHERE u.LocationID = bfrdLocation.LocationID)
    WHERE LocationID IN (${OURS})`);
  await tx.executeSql(`INSERT INTO bfrdLocation (${columns}) SELECT ${columns} FROM bfruLocation
    WHERE LocationID NOT IN (SELECT LocationID FROM bfrdLocation)`);
}
const NOT_MASTER = ['IsNewLocation', 'LocationCreationDate', 'LocationLastUpdateTime'];

export async function putOwnLocations(tx: Transaction): Promise<void> {
  await putBelongings(tx, bfruLocationItem, bfrdLocationItem.name);
  await putBelongings(tx, bfruMSGroupLocation, bfrdMSGroupLocation.name);
  await putShelves(tx);
  await tx.executeSql(USED);
  await tx.executeSql(DONE_THERE);
}

/** What was done at the shelves of shops, and the locations that were made here, as long as the company's data lack them. */
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfrdLocationItem,
  bfrdMSGroupLocation,
  bfruLocation,
  bfruLocationItem,
  bfruMSGroupLocation,
} from '../../data/tables/locations.ts';
import type { Table } from '../../data/tables/table.ts';

const DONE_THERE = `
  UPDATE bfrdLocation SET
    LocationLastRotationDate = MAX(COALESCE(LocationLastRotationDate, ''), COALESCE((
      SELECT MAX(LocationTrackEndTime) FROM bfruLocationTrackHeader h
      WHERE h.LocationID = bfrdLocation.LocationID AND h.HasRotation = 1), '')),
    LocationSharingPercent = COALESCE((
      SELECT LocationSharingPercent FROM bfruLocationTrackHeader h
      WHERE h.LocationID = bfrdLocation.LocationID AND h.LocationSharingPercent IS NOT NULL
      ORDER BY h.Id DESC LIMIT 1), LocationSharingPercent)
  WHERE LocationID IN (SELECT LocationID FROM bfruLocationTrackHeader)`;
const NO_DATE = `UPDATE bfrdLocation SET LocationLastRotationDate = NULL WHERE LocationLastRotationDate = ''`;
const USED = 'DELETE FROM bfrdAllocatedLocationID WHERE LocationID IN (SELECT LocationID FROM bfruLocation)';

/** Copies the rows that the company has not sent. */
async function putOwn(tx: Transaction, from: Table, to: string): Promise<void> {
  const columns = Object.keys(from.columns).filter((name) => !NOT_MASTER.includes(name));
  const isSame = from.key.map((name) => `known.${name} = own.${name}`).join(' AND ');
  await tx.executeSql(`INSERT INTO ${to} (${columns}) SELECT ${columns} FROM ${from.name} own
    WHERE NOT EXISTS (SELECT 1 FROM ${to} known WHERE ${isSame})`);
}
/** A shelf that was changed here, and not heard of there, is as it is here. */
async function putChanged(tx: Transaction): Promise<void> {
  const columns = Object.keys(bfruLocation.columns).filter((name) => !NOT_MASTER.includes(name));
  await tx.executeSql(`UPDATE bfrdLocation SET (${columns}) = (
      SELECT ${columns} FROM bfruLocation u WHERE u.LocationID = bfrdLocation.LocationID)
    WHERE LocationID IN (SELECT LocationID FROM bfruLocation WHERE _IsUploaded IS NOT 1)`);
}
const NOT_MASTER = ['IsNewLocation', 'LocationCreationDate', 'LocationLastUpdateTime'];

export async function putOwnLocations(tx: Transaction): Promise<void> {
  await putOwn(tx, bfruLocation, 'bfrdLocation');
  await putChanged(tx);
  await putOwn(tx, bfruLocationItem, bfrdLocationItem.name);
  await putOwn(tx, bfruMSGroupLocation, bfrdMSGroupLocation.name);
  await tx.executeSql(USED);
  await tx.executeSql(DONE_THERE);
  await tx.executeSql(NO_DATE);
}

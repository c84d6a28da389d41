/**
 * What checks have found of the fixtures at customers, noted in the company's list of them. It stands there until the company, which has the
 * check by then, sends a new list.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfrdCustomerFixture,
  FixtureAction,
  type FixtureCheckHeader,
  type FixtureCheckLine,
  type FixtureItem,
} from '../../data/tables/fixtures.ts';
import { ItemType } from '../../data/tables/items.ts';
import type { DocumentName } from './posting.ts';

const WAITING = sql<DocumentName, []>`
  SELECT FixtureCheckType AS VouTypeID, FixtureCheckNumber AS VouNumber FROM bfruFixtureCheckHeader
  WHERE FixtureCheckStatusID = 'A' AND _IsUploaded IS NOT 1 ORDER BY Id`;

/** After a download. */
export async function putFoundFixtures(_: App, tx: Transaction): Promise<void> {
  for (const check of await tx.getData(WAITING)) await noteFoundFixtures(tx, check);
}

/** The company may know a kind elsewhere that it does not lend here. */
type Kind = { [Column in keyof FixtureItem]: FixtureItem[Column] | null };
type Found = Kind & FixtureCheckLine & Pick<FixtureCheckHeader, 'CustomerID' | 'FixtureCheckDate'>;
const FOUND = sql<Found & { isListed: 0 | 1 }, [type: number, number: string]>`
  SELECT i.*, d.*, h.CustomerID, h.FixtureCheckDate, EXISTS (SELECT 1 FROM bfrdCustomerFixture f
    WHERE f.CustomerID = h.CustomerID AND f.ItemID = d.ItemID AND f.ItemBatch = d.ItemBatch) AS isListed
  FROM bfruFixtureCheckHeader h
  JOIN bfruFixtureCheckDetail d ON d.FixtureCheckType = h.FixtureCheckType AND d.FixtureCheckNumber = h.FixtureCheckNumber
  LEFT JOIN bfrdFixtureItem i ON i.ItemID = d.ItemID
  WHERE h.FixtureCheckType = ? AND h.FixtureCheckNumber = ? ORDER BY d.Id`;

/** What a saved check has found. What has come with it is on the list from now on. */
export async function noteFoundFixtures(
  tx: Transaction,
  { VouNumber, VouTypeID }: DocumentName,
): Promise<void> {
  for (const { isListed, ...line } of await tx.getData(FOUND, VouTypeID, VouNumber)) {
    const { CustomerID, ItemBatch, ItemID } = line;
    if (line.FixtureCheckActionID === FixtureAction.added && !isListed)
      await tx.insertData({ [bfrdCustomerFixture.name]: [addedFixture(line)] });
    const dt = {
      ItemIsExist: line.ItemIsExist,
      LastCheckDate: line.IsAssignedToOtherCustomer ? null : line.FixtureCheckDate,
      _Checked: 1,
      _FixtureCheckAvailableQty: line.FixtureCheckActualQty,
      _FixtureUsageID: line.FixtureUsageID,
      _FixtureStatusID: line.FixtureStatusID,
    };
    await tx.updateData({ [bfrdCustomerFixture.name]: [{ pk: { CustomerID, ItemID, ItemBatch }, dt }] });
  }
}

/** Of one that belongs to another customer the company has to say what it is here for. */
function addedFixture(line: Found): object {
  const own = line.IsAssignedToOtherCustomer === 0;
  const columns = Object.entries(line).filter(([name]) => name in bfrdCustomerFixture.columns);
  return {
    ...Object.fromEntries(columns),
    ItemNameLan1: line.ItemNameLan1 ?? line.ItemBatch,
    ItemTypeID: line.ItemTypeID ?? ItemType.serial,
    FixtureQty: own ? line.FixtureCheckActualQty : null,
    FixtureUsageID: own ? line.FixtureUsageID : null,
    FixtureStatusID: own ? line.FixtureStatusID : null,
    LastNote: own ? line.FixtureCheckNote : null,
    _FixtureCheckUtilizedQty: own ? null : -1,
  };
}

/** A check is corrected: what it had found counts no longer. */
export async function forgetFoundFixtures(
  tx: Transaction,
  CustomerID: number,
  lines: readonly Pick<FixtureCheckLine, 'ItemID' | 'ItemBatch' | 'FixtureCheckActionID'>[],
): Promise<void> {
  for (const { FixtureCheckActionID, ItemBatch, ItemID } of lines) {
    const pk = { CustomerID, ItemID, ItemBatch };
    if (FixtureCheckActionID === FixtureAction.added) await tx.deleteData({ bfrdCustomerFixture: pk });
    else await tx.updateData({ bfrdCustomerFixture: [{ pk, dt: NOTHING_FOUND }] });
  }
}
const NOTHING_FOUND = {
  ItemIsExist: 1,
  _Checked: 0,
  _FixtureCheckAvailableQty: null,
  _FixtureUsageID: null,
  _FixtureStatusID: null,
};

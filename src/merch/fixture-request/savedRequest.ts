/** The rows of a request for fixtures: what can be asked for, and what was. */
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfruFixtureRequestDetail,
  bfruFixtureRequestHeader,
  type FixtureRequestLine,
} from '../../data/tables/fixtureRequests.ts';
import type { FixtureItem } from '../../data/tables/fixtures.ts';
import type { SavedCheck } from '../shopChecks.ts';

/** A fixture with what the customer has of it, as the last check has found it, and what he wants. */
export interface WantedFixture extends FixtureItem {
  ownQty: number;
  FixtureRequestQty: number;
}

const FIXTURES = sql<WantedFixture, [customerId: number, type: number | null, number: string | null]>`
  SELECT i.*, coalesce(r.FixtureRequestQty, 0) AS FixtureRequestQty, coalesce((
    SELECT sum(max(0, coalesce(f._FixtureCheckAvailableQty, f.FixtureQty, 0))) FROM bfrdCustomerFixture f
    WHERE f.CustomerID = ?1 AND f.ItemID = i.ItemID AND f.ItemIsExist IS NOT 0), 0) AS ownQty
  FROM bfrdFixtureItem i LEFT JOIN bfruFixtureRequestDetail r
    ON r.FixtureRequestType = ?2 AND r.FixtureRequestNumber = ?3 AND r.ItemID = i.ItemID
  ORDER BY i.ItemID`;

/** With the quantities of a saved request, where it is corrected. */
export const readFixtures = (
  tx: Transaction,
  customerId: number,
  { type = null, number = null }: { type?: number | null; number?: string | null } = {},
): Promise<WantedFixture[]> => tx.getData(FIXTURES, customerId, type, number);

interface SavedRequest extends SavedCheck {
  wanted: readonly Pick<FixtureRequestLine, 'ItemID' | 'ItemUnitListID' | 'FixtureRequestQty'>[];
  note: string;
}

export async function writeFixtureRequest(
  save: DocumentSave,
  { CustomerID, date, fiscDate, madeBy, note, vou, wanted }: SavedRequest,
): Promise<void> {
  const { JourneyNo, VisitNo, ...maker } = madeBy;
  const document = {
    ...maker,
    FixtureRequestType: vou.VouTypeID,
    FixtureRequestNumber: vou.VouNumber,
    CustomerID,
    FixtureRequestDate: date,
    FixtureRequestFiscDate: fiscDate,
  };
  await save.insert(bfruFixtureRequestHeader, [
    {
      ...document,
      FixtureRequestSerial: vou.CurrentSerial,
      JourneyNo,
      VisitNo,
      FixtureRequestStatusID: 'A',
      FixtureRequestNote: note || null,
    },
  ]);
  await save.insert(
    bfruFixtureRequestDetail,
    wanted.map(({ FixtureRequestQty, ItemID, ItemUnitListID }) => ({
      ...document,
      ItemID,
      ItemUnitListID,
      FixtureRequestQty,
    })),
  );
}

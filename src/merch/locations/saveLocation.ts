/** Saves a shelf with its goods and questionnaires: for the company, and at once for the other screens. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { ItemSettings } from './LocationController.ts';
import type { LocationValues } from './locationFields.ts';

/** The next of the numbers that the company has reserved. */
export const FREE_NUMBER = sql<{
  LocationID: number;
}>`SELECT LocationID FROM bfrdAllocatedLocationID ORDER BY LocationID LIMIT 1`;
const MADE_HERE = sql<{ LocationCreationDate: string; IsNewLocation: number }, [locationId: number]>`
  SELECT LocationCreationDate, IsNewLocation FROM bfruLocation WHERE LocationID = ?`;

interface NewShelf {
  values: LocationValues;
  /** Nothing for a new one. */
  LocationID: number | undefined;
  startedAt: Date | undefined;
  items: ReadonlyMap<number, ItemSettings>;
  groups: ReadonlySet<number>;
  whenSaved: (tx: Transaction) => void;
}

export function saveLocation(
  app: App,
  approvals: Approvals,
  { groups, items, LocationID: known, startedAt, values, whenSaved }: NewShelf,
): Promise<number | undefined> {
  const { action, core, customer, tolka } = app;
  const CustomerID = core.getIntSetting('VisitCustomerID', 0);
  return tolka.saveDocument(async (tx, save) => {
    const LocationID = known ?? (await tx.getRecord(FREE_NUMBER))?.LocationID;
    if (LocationID === undefined) return save.refuse('NoFreeLocation');
    // Texts of fields for numbers become numbers.
    const shelf = Object.fromEntries(
      Object.entries(values).map(([name, value]) => [
        name,
        IS_NUMBER.test(name) && value !== null ? Number(value) : value,
      ]),
    ) as unknown as LocationValues;
    const { ItemDefaultStatus, ...told } = shelf;
    const before = await tx.getRecord(MADE_HERE, LocationID);
    await tx.deleteData({
      bfruLocation: { LocationID },
      bfruLocationItem: { LocationID },
      bfruMSGroupLocation: { LocationID },
    });
    await save.insertData({
      bfruLocation: [
        {
          LocationID,
          CustomerID,
          ...told,
          LocationLastUpdateTime: save.date,
          LocationCreationDate: before?.LocationCreationDate ?? save.date,
          IsNewLocation: known ? (before?.IsNewLocation ?? 0) : 1,
        },
      ],
      bfruLocationItem: [...items].map(([ItemID, settings]) => ({ LocationID, ItemID, ...settings })),
      bfruMSGroupLocation: [...groups].map((MSGroupID) => ({ LocationID, MSGroupID })),
    });
    await customer.putOwnLocations(tx);
    // The company is not told of it.
    await tx.updateData({ bfrdLocation: [{ pk: { LocationID }, dt: { ItemDefaultStatus } }] });
    if (!known) await save.demand(action.onLocationNew(tx, LocationID, startedAt ?? save.date, save.date));
    await approvals.save(tx);
    whenSaved(tx);
    return LocationID;
  });
}

const IS_NUMBER = /Width|Height|Depth|NumberOf|PeriodInDays/;

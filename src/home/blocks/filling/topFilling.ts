/** What was put on the shelves of a customer this month. */
import type { App } from '../../../app.ts';
import { readObject } from '../../../base/encodings.ts';
import { totalSmallestUnit, totalTrackingUnit, type UnitItem } from '../../../core/utils/units.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import type { Item, ItemCategory } from '../../../data/tables/items.ts';
import type { CustomerItemFilling } from '../../../data/tables/shelfFilling.ts';

/** With how much was filled of it: in its smallest unit, until it is counted as the company does. */
type Filled = Item & Pick<CustomerItemFilling, 'FilledQty'>;
/** With the names of its category. */
export type FilledItem = Filled & Pick<ItemCategory, `CategoryDescLan${1 | 2 | 3 | 4}`>;

const MOST_FILLED = sql<Filled, [customerId: number]>`
  SELECT i.*, f.FilledQty FROM bfrdCustomerItemFilling f JOIN bfrdItem i ON i.ItemID = f.ItemID
  WHERE f.CustomerID = ? ORDER BY f.FilledQty DESC, f.Id LIMIT 5`;
const ALL_FILLED = sql<FilledItem, [customerId: number]>`
  SELECT i.*, f.FilledQty, c.CategoryDescLan1, c.CategoryDescLan2, c.CategoryDescLan3, c.CategoryDescLan4
  FROM bfrdCustomerItemFilling f JOIN bfrdItem i ON i.ItemID = f.ItemID
    LEFT JOIN bfrdAllItemCategory c ON c.CategoryID = i.CategoryID
  WHERE f.CustomerID = ? ORDER BY i.CategoryID, f.FilledQty DESC, f.Id`;

export const readMostFilled = async (app: App, tx: Transaction, customerId: number): Promise<Filled[]> =>
  countFilled(await tx.getData(MOST_FILLED, customerId), isInTrackingUnits(app));

export const readAllFilled = (app: App, customerId: number): Promise<FilledItem[]> =>
  app.data.transaction(async (tx) =>
    countFilled(await tx.getData(ALL_FILLED, customerId), isInTrackingUnits(app)),
  );

/** The company may count in the units in which shelves are checked. */
const isInTrackingUnits = ({ tolka }: App): boolean =>
  Number(readObject(tolka.getSmartKpiDetails(SmartKpiNumber.TopFilling)?.ParamJson).CalculationUnits) === 2;

/** The most first. */
export const countFilled = <One extends UnitItem & { FilledQty: number }>(
  items: readonly One[],
  isTracked: boolean,
): One[] =>
  items
    .map((item) => ({
      ...item,
      FilledQty: (isTracked ? totalTrackingUnit : totalSmallestUnit)(item, item.FilledQty),
    }))
    .sort((one, other) => other.FilledQty - one.FilledQty);

/** The name of the unit in which it is counted. */
export function unitOfFilled(app: App, item: Filled): string {
  const id = isInTrackingUnits(app) ? item.ItemDefaultLocationTrackingUnitID : item.ItemUnitID1;
  const unit = app.tolka.itemUnits.get(Number(id));
  return unit ? app.core.lan(unit, 'ItemUnitDesc') : '';
}

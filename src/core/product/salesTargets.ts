/**
 * The targets of this month, by items and by their categories: what should be sold, and what was. The salesman has his own, and so has each of
 * his customers.
 *
 * The company sends what it knows to be sold, and which documents that counts. Those that it did not have are added here, and those that were
 * cancelled since are taken off.
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { type InLanguages, namesFrom } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { SmartKpiNumber } from '../../data/tables/dashboard.ts';
import type { ItemCategory } from '../../data/tables/items.ts';
import type { CategoryTarget } from '../../data/tables/salesTargets.ts';
import { round } from '../utils/numbers.ts';
import { ARE_GOODS_BACK, IS_SOLD } from './countedSales.ts';
import { targetPlanParams } from './targetPlan.ts';

/** Goods are counted by their value, or in whole units: those in which they are loaded or sold, as in other totals. */
export type Measure = 'Value' | 'Qty';

/** Nothing as a target where none is set. */
export interface TargetFigures {
  TargetValue: number | null;
  TargetQty: number | null;
  SalesValue: number;
  SalesQty: number;
  ReturnValue: number;
  ReturnQty: number;
}

export interface TargetRow extends TargetFigures, InLanguages<'Name'> {
  /** Of a category it is 0. */
  ItemID: number;
  CategoryID: number;
  /** In which an item is counted. */
  UnitID: number | null;
}

// How the company counts ------------------------------------------------------------------------------------------------

export interface TargetRules {
  /** The working days of the month, those that have begun, and those on which there is still something to sell: today is both. */
  days: number;
  daysGone: number;
  daysLeft: number;
  /** What came back counts against these. */
  lessReturns: Readonly<Record<Measure, boolean>>;
  /** Who sells more than his target has reached all of it, and no more. */
  endsAtTarget: boolean;
  withTax: boolean;
  decimals: number;
  /** Amounts are shown in thousands and millions. */
  isShort: boolean;
}

const LESS_RETURNS = 1;
const AT_MOST_ALL = 2;

export function targetRules(app: App): TargetRules {
  const { tolka } = app;
  const params = targetPlanParams(app, SmartKpiNumber.SalesmanTarget);
  const isLess = (measure: Measure): boolean =>
    tolka.getSetting(`Target${measure}TrackMode`, params.TargetCalculationMode) === LESS_RETURNS;
  const [days, daysGone] = [tolka.GetWorkingDaysInMonth(), tolka.GetWorkingDaysTillToday()];
  return {
    days,
    daysGone,
    daysLeft: days - daysGone + (tolka.isHoliday() ? 0 : 1),
    lessReturns: { Value: isLess('Value'), Qty: isLess('Qty') },
    endsAtTarget: params.AchievementCalculationMode === AT_MOST_ALL,
    withTax: params.IncludeTax !== 0,
    decimals: params.NumberOfFractionDigits,
    isShort: params.ShowNumbersInKMB === 1,
  };
}

// What was reached ------------------------------------------------------------------------------------------------------

/** A target as `targetGauge` takes it, and what else one may want to know of it. */
export interface ReachedTarget {
  target: number;
  reached: number;
  percent: number;
  /** Quantities are shown in whole units. */
  decimals: number;
  /** What should be reached by today. */
  due: number;
  /** What is still to be sold on each working day that is left, today among them. */
  daily: number;
  sales: number;
  returns: number;
  /** Of what was sold, in percent. */
  returnRate: number;
}

const FINE = 6;
const share = (part: number, whole: number): number => (whole === 0 ? 0 : (100 * part) / whole);

export function reachedTarget(
  rows: readonly TargetFigures[],
  measure: Measure,
  { days, daysGone, daysLeft, decimals, endsAtTarget, lessReturns }: TargetRules,
): ReachedTarget {
  const sum = (of: 'Target' | 'Sales' | 'Return') =>
    round(
      sumOf(rows, (row) => row[`${of}${measure}`] ?? 0),
      FINE,
    );
  const [target, sales, returns] = [sum('Target'), sum('Sales'), sum('Return')];
  const reached = round(sales - (lessReturns[measure] ? returns : 0), FINE);
  const percent = share(reached, target);
  return {
    target,
    reached,
    sales,
    returns,
    returnRate: share(returns, sales),
    percent: endsAtTarget ? Math.min(100, percent) : percent,
    decimals: measure === 'Qty' ? 0 : decimals,
    due: days === 0 ? 0 : round((target * daysGone) / days, FINE),
    daily: Math.max(0, round((target - reached) / Math.max(1, daysLeft), FINE)),
  };
}

export const hasTarget = (row: TargetFigures, measure: Measure): boolean =>
  Number(row[`Target${measure}`]) > 0;

/** All rows together. What has no target does not help to reach that of others; where nothing has one, it tells what was sold. */
export function wholeTarget(rows: readonly TargetFigures[], measure: Measure, rules: TargetRules) {
  const wanted = rows.filter((row) => hasTarget(row, measure));
  return reachedTarget(wanted.length > 0 ? wanted : rows, measure, rules);
}

// Reading them ----------------------------------------------------------------------------------------------------------

const FREE_INVOICE = 9;

/** The lines of documents that the company's sums lack, and with a minus of those that they count in vain. */
const unknownLines = (start: 'Invoice' | 'Return', isSale: string, columns: (line: Lines) => string) => `
  SELECT d.ItemID, ${columns({
    qty: `h.Sign * iif(i.IsCWItem = 1, d.${start}ItemCWQty, d.${start}ItemQty)`,
    value: `h.Sign * (d.${start}ItemTotalVal - iif(?3, 0, d.${start}ItemTaxVal))`,
  })}
  FROM (SELECT h.*, (h.${start}StatusID = 'A') - EXISTS (SELECT 1 FROM bfrdMonthVoucher v
      WHERE v.VouNumber = h.${start}Number AND v.VouTypeID = h.${start}Type AND v.SalesMonth = ?1) AS Sign
    FROM bfru${start}Header h
    WHERE substr(h.${start}FiscDate, 1, 6) = CAST(?1 AS TEXT) AND ?2 IN (0, h.CustomerID) AND ${isOwn('h.')}) h
  JOIN bfru${start}Detail d ON d.${start}Type = h.${start}Type AND d.${start}Number = h.${start}Number
  LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE h.Sign <> 0 AND ${isSale}`;
interface Lines {
  qty: string;
  value: string;
}

type Of = [month: number, customerId: number, withTax: number, inLoadUnits: number];

const packOf = (unit: string, item: 'Item' | 'ItemCW'): string => `CASE ${unit}
  WHEN i.${item}UnitID4 THEN i.${item}PackSize12 * i.${item}PackSize23 * i.${item}PackSize34
  WHEN i.${item}UnitID3 THEN i.${item}PackSize12 * i.${item}PackSize23 WHEN i.${item}UnitID2 THEN i.${item}PackSize12 END`;
const UNIT = 'iif(?4 = 1, i.DefaultLoadUnitID, i.DefaultSalesUnit)';
const UNIT_BY_WEIGHT = 'iif(?4 = 1, i.ItemCWDefaultLoadUnitID, i.ItemCWDefaultSellUnitID)';

/** Each item that is wanted or was sold, in whole units. */
const ITEM_FIGURES = `
  Sold AS (SELECT ItemID, TOTAL(SalesQty) AS SalesQty, TOTAL(SalesValue) AS SalesValue, TOTAL(ReturnQty) AS ReturnQty,
      TOTAL(ReturnValue) AS ReturnValue FROM (
    SELECT ItemID, SalesQty, SalesValue - iif(?3, 0, SalesTaxValue) AS SalesValue, ReturnQty,
      ReturnValue - iif(?3, 0, ReturnTaxValue) AS ReturnValue
    FROM bfrdMonthSales WHERE SalesMonth = ?1 AND ?2 IN (0, CustomerID)
    UNION ALL ${unknownLines('Invoice', `h.InvoiceType <> ${FREE_INVOICE} AND ${IS_SOLD}`, ({ qty, value }) => `${qty}, ${value}, 0, 0`)}
    UNION ALL ${unknownLines(
      'Return',
      `d.InvoiceType IS NOT ${FREE_INVOICE} AND ${ARE_GOODS_BACK}`,
      ({ qty, value }) => `0, 0, ${qty}, ${value}`,
    )}
  ) GROUP BY ItemID),
  Wanted AS (SELECT ItemID, SUM(TargetQty) AS TargetQty, SUM(TargetValue) AS TargetValue FROM bfrdItemTarget
    WHERE TargetMonth = ?1 AND coalesce(CustomerID, 0) = ?2 GROUP BY ItemID),
  Item AS (SELECT i.*, iif(i.IsCWItem = 1, ${UNIT_BY_WEIGHT}, ${UNIT}) AS UnitID,
      1.0 * coalesce(nullif(iif(i.IsCWItem = 1, ${packOf(UNIT_BY_WEIGHT, 'ItemCW')}, ${packOf(UNIT, 'Item')}), 0), 1) AS Pack
    FROM bfrdItem i),
  Figures AS (SELECT k.ItemID, i.CategoryID, i.UnitID, t.TargetValue, t.TargetQty / coalesce(i.Pack, 1.0) AS TargetQty,
      coalesce(s.SalesValue, 0) AS SalesValue, coalesce(s.SalesQty, 0) / coalesce(i.Pack, 1.0) AS SalesQty,
      coalesce(s.ReturnValue, 0) AS ReturnValue, coalesce(s.ReturnQty, 0) / coalesce(i.Pack, 1.0) AS ReturnQty
    FROM (SELECT ItemID FROM Sold UNION SELECT ItemID FROM Wanted) k
    LEFT JOIN Sold s ON s.ItemID = k.ItemID LEFT JOIN Wanted t ON t.ItemID = k.ItemID LEFT JOIN Item i ON i.ItemID = k.ItemID)`;

/** The company may have taken an item from its list since: it was sold all the same. */
const ITEMS = sql<TargetRow, Of>`WITH ${ITEM_FIGURES}
  SELECT f.*, coalesce(f.CategoryID, 0) AS CategoryID, coalesce(i.ItemNameLan1, CAST(f.ItemID AS TEXT)) AS NameLan1,
    i.ItemNameLan2 AS NameLan2, i.ItemNameLan3 AS NameLan3, i.ItemNameLan4 AS NameLan4
  FROM Figures f LEFT JOIN bfrdItem i ON i.ItemID = f.ItemID`;

type CategoryFigures = TargetFigures & { CategoryID: number };
const CATEGORIES = sql<CategoryFigures, Of>`WITH ${ITEM_FIGURES}
  SELECT coalesce(CategoryID, 0) AS CategoryID, SUM(TargetValue) AS TargetValue, SUM(TargetQty) AS TargetQty, SUM(SalesValue) AS SalesValue,
    SUM(SalesQty) AS SalesQty, SUM(ReturnValue) AS ReturnValue, SUM(ReturnQty) AS ReturnQty FROM Figures GROUP BY 1`;

type OwnTarget = Pick<CategoryTarget, 'CategoryID' | 'TargetQty' | 'TargetValue'>;
const OWN_TARGETS = sql<OwnTarget, [month: number, customerId: number]>`
  SELECT CategoryID, TargetQty, TargetValue FROM bfrdCategoryTarget WHERE TargetMonth = ? AND coalesce(CustomerID, 0) = ?`;
const TREE = sql<ItemCategory>`SELECT * FROM bfrdAllItemCategory WHERE CategoryItemTypeID = 0`;

/** The value of `ItemUnitUsedInTotalQTYCalculation` with which goods are counted as they are loaded. */
const IN_LOAD_UNITS = 1;

function parametersOf({ core, tolka }: App, customerId: number, withTax: boolean) {
  const month = Number(toDateTolkaString(core.getDate()).slice(0, 6));
  const unit = tolka.getSetting('ItemUnitUsedInTotalQTYCalculation', IN_LOAD_UNITS);
  return [month, customerId, withTax ? 1 : 0, unit] as const satisfies Of;
}

/** Without a customer they are the salesman's own. */
export async function readItemTargets(app: App, tx: Transaction, customerId = 0): Promise<TargetRow[]> {
  return tx.getData(ITEMS, ...parametersOf(app, customerId, targetRules(app).withTax));
}

export async function readCategoryTargets(app: App, tx: Transaction, customerId = 0): Promise<TargetRow[]> {
  const parameters = parametersOf(app, customerId, targetRules(app).withTax);
  // Home reads them again and again.
  const figures = await tx.getKept(CATEGORIES, ...parameters);
  const own = await tx.getData(OWN_TARGETS, parameters[0], customerId);
  return categoryTargets(figures, own, await tx.getKept(TREE), app.tolka.getSetting('UseItemCategory', 0));
}

const NOTHING: TargetFigures = {
  TargetValue: null,
  TargetQty: null,
  SalesValue: 0,
  SalesQty: 0,
  ReturnValue: 0,
  ReturnQty: 0,
};

/** A category without a target of its own has those of its items. All are shown under the categories of one level, unless that is 0. */
export function categoryTargets(
  figures: readonly CategoryFigures[],
  own: readonly OwnTarget[],
  tree: readonly ItemCategory[],
  level: number,
): TargetRow[] {
  const categories = new Map(tree.map((category) => [category.CategoryID, category]));
  const all = new Map(figures.map((of) => [of.CategoryID, { ...of }]));
  for (const { CategoryID, TargetQty, TargetValue } of own) {
    const of = all.get(CategoryID) ?? { ...NOTHING, CategoryID };
    all.set(CategoryID, {
      ...of,
      TargetQty: TargetQty ?? of.TargetQty,
      TargetValue: TargetValue ?? of.TargetValue,
    });
  }
  const shown = grouped(all.values(), ({ CategoryID }) => above(categories, CategoryID, level));
  return [...shown].map(([CategoryID, together]) => {
    const category = categories.get(CategoryID);
    const sum = (column: keyof TargetFigures) => sumOf(together, (of) => of[column] ?? 0);
    const target = (column: 'TargetQty' | 'TargetValue') =>
      together.some((of) => of[column] !== null) ? sum(column) : null;
    return {
      ItemID: 0,
      CategoryID,
      UnitID: null,
      ...namesFrom(category, 'CategoryDesc', 'Name'),
      TargetValue: target('TargetValue'),
      TargetQty: target('TargetQty'),
      SalesValue: sum('SalesValue'),
      SalesQty: sum('SalesQty'),
      ReturnValue: sum('ReturnValue'),
      ReturnQty: sum('ReturnQty'),
    };
  });
}

/** The category of this level above another one; where there is none, the highest below it. */
function above(categories: ReadonlyMap<number, ItemCategory>, id: number, level: number): number {
  let category = categories.get(id);
  while (category && level > 0 && category.CategoryLevelNo > level) {
    const parent = categories.get(category.CategoryParentID);
    if (!parent || parent.CategoryLevelNo >= category.CategoryLevelNo) break;
    category = parent;
  }
  return category?.CategoryID ?? id;
}

// In short --------------------------------------------------------------------------------------------------------------

/** The month as home shows it, of the salesman or of a customer; nothing where there is no target. */
export async function readMonthTarget(
  app: App,
  tx: Transaction,
  customerId = 0,
): Promise<Partial<Record<Measure, ReachedTarget>> | undefined> {
  const rules = targetRules(app);
  const rows = await readCategoryTargets(app, tx, customerId);
  const found = (['Value', 'Qty'] as const).filter((measure) => rows.some((row) => hasTarget(row, measure)));
  if (found.length === 0) return undefined;
  return Object.fromEntries(found.map((measure) => [measure, wholeTarget(rows, measure, rules)]));
}

/**
 * What a salesman should sell in each month of the year, and has sold. Only the company knows that. Its last answer is kept, together with
 * the sales that it had not received by then.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { readObject } from '../../base/encodings.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { RequestOptions } from '../../data/sync/companyService.ts';
import { IS_KNOWN_AS_IT_WAS, IS_ONLY_HERE, isOwn } from '../../data/sync/upload/queries.ts';
import { SmartKpiNumber } from '../../data/tables/dashboard.ts';
import { decimal, int } from '../../data/tables/table.ts';
import { exact, toInt } from '../utils/numbers.ts';
import { ARE_GOODS_BACK, IS_SOLD } from './countedSales.ts';
import { askFigures, keptFigures } from './keptFigures.ts';

/** "Net" is with tax, "total" less what came back. */
export interface TargetMonth {
  /** 1 to 12. */
  MonthID: number;
  MonthTarget: number;
  MonthAchievement: number;
  MonthNetAchievement: number;
  MonthTotalAchievement: number;
  MonthTotalNetAchievement: number;
}

const told = {
  columns: {
    MonthID: int,
    MonthlyTargetVal: decimal,
    AchievementVal: decimal,
    NetAchievementVal: decimal,
    AchievementTotalVal: decimal,
    NetAchievementTotalVal: decimal,
  },
};

// What the company has not received ---------------------------------------------------------------------------------------

/** What was paid or cancelled since it was sent is counted already, as it was. */
const notCounted = (start: 'Invoice' | 'Return', value: string): string =>
  `SUM((${value}) * ((${start}StatusID = 'A') - ${IS_KNOWN_AS_IT_WAS}))`;

const UNSENT_INVOICES = sql<
  { InvoiceMonth: number; InvoiceVal: number; InvoiceNetVal: number },
  [year: string]
>`
  SELECT CAST(substr(InvoiceFiscDate, 5, 2) AS INTEGER) AS InvoiceMonth,
    ${notCounted('Invoice', 'InvoiceTotalVal - InvoiceTaxVal')} AS InvoiceVal, ${notCounted('Invoice', 'InvoiceTotalVal')} AS InvoiceNetVal
  FROM bfruInvoiceHeader h
  WHERE ${IS_ONLY_HERE} AND substr(InvoiceFiscDate, 1, 4) = ?1 AND ${isOwn()} AND ${IS_SOLD}
  GROUP BY 1`;
const UNSENT_RETURNS = sql<{ ReturnMonth: number; ReturnVal: number; ReturnNetVal: number }, [year: string]>`
  SELECT CAST(substr(ReturnFiscDate, 5, 2) AS INTEGER) AS ReturnMonth,
    ${notCounted('Return', 'ReturnTotalVal - ReturnTaxVal')} AS ReturnVal, ${notCounted('Return', 'ReturnTotalVal')} AS ReturnNetVal
  FROM bfruReturnHeader h
  WHERE ${IS_ONLY_HERE} AND substr(ReturnFiscDate, 1, 4) = ?1 AND ${isOwn()} AND ${ARE_GOODS_BACK}
  GROUP BY 1`;

async function unsentOf(tx: Transaction, year: string) {
  return {
    invoices: await tx.getData(UNSENT_INVOICES, year),
    returns: await tx.getData(UNSENT_RETURNS, year),
  };
}
type Unsent = Awaited<ReturnType<typeof unsentOf>>;

// The plan ----------------------------------------------------------------------------------------------------------------

const PLAN = 'YearlyTargetPlan';
type Answer = { data: unknown };

const yearOf = ({ core }: App): string => String(core.getDate().getFullYear());

/** Asks the company. No sale may count twice, or not at all. */
export const refreshYTDTargetPlan = (app: App, options: RequestOptions = {}): Promise<Outcome<Answer>> =>
  app.sync.askAboutWork(async () => {
    const unsent = await app.data.transaction((tx) => unsentOf(tx, yearOf(app)));
    const question = { kpiName: PLAN, operation: 'GetYTDTargetPlan', along: { unsent } };
    return askFigures<Answer>(app, question, { standard: ['dbVersion', 'CompanyID', 'OwnerID'], ...options });
  });

export interface TargetPlan {
  toldAt: string;
  months: TargetMonth[];
}

/** The plan as it was told last; none when that was last year. */
export async function keptTargetPlan(app: App): Promise<TargetPlan | undefined> {
  const kept = await keptFigures<Answer & { unsent: Unsent }>(app, PLAN);
  if (!kept?.toldAt.startsWith(yearOf(app))) return undefined;
  const { invoices, returns } = kept.unsent;
  const months = asRows(told, kept.data, ['MonthID']).map((row): TargetMonth => {
    const { MonthID } = row;
    const sold = invoices.find(({ InvoiceMonth }) => InvoiceMonth === MonthID);
    const back = returns.find(({ ReturnMonth }) => ReturnMonth === MonthID);
    const [value, netValue] = [sold?.InvoiceVal ?? 0, sold?.InvoiceNetVal ?? 0];
    return {
      MonthID,
      MonthTarget: row.MonthlyTargetVal,
      MonthAchievement: exact(row.AchievementVal + value),
      MonthNetAchievement: exact(row.NetAchievementVal + netValue),
      MonthTotalAchievement: exact(row.AchievementTotalVal + value - (back?.ReturnVal ?? 0)),
      MonthTotalNetAchievement: exact(row.NetAchievementTotalVal + netValue - (back?.ReturnNetVal ?? 0)),
    };
  });
  return { toldAt: kept.toldAt, months: months.sort((a, b) => a.MonthID - b.MonthID) };
}

// How the company counts --------------------------------------------------------------------------------------------------

export interface TargetPlanParams {
  /** 1: more than the target counts as well. 2: nobody achieves more than 100 %. */
  AchievementCalculationMode: number;
  /** 1: less what came back. */
  TargetCalculationMode: number;
  IncludeTax: number;
  /** 1: in thousands, millions or billions. */
  ShowNumbersInKMB: number;
  NumberOfFractionDigits: number;
}

export function targetPlanParams(
  { tolka, utils }: App,
  indicator: number = SmartKpiNumber.YearlyTarget,
): TargetPlanParams {
  const params = readObject(tolka.getSmartKpiDetails(indicator)?.ParamJson);
  const number = (name: keyof TargetPlanParams, otherwise: number): number =>
    toInt((params[name] as string | number | undefined) ?? otherwise);
  const decimals = number('NumberOfFractionDigits', utils.moneyRound);
  return {
    AchievementCalculationMode: number('AchievementCalculationMode', 1),
    TargetCalculationMode: number('TargetCalculationMode', 0),
    IncludeTax: number('IncludeTax', 0),
    ShowNumbersInKMB: number('ShowNumbersInKMB', 0),
    NumberOfFractionDigits: decimals >= 0 && decimals <= 15 ? decimals : utils.moneyRound,
  };
}

/** What was achieved of a target, and how much of it in percent. A mode that is not known here counts nothing. */
export function achievedOf(
  month: Omit<TargetMonth, 'MonthID'>,
  { AchievementCalculationMode: mode, IncludeTax, TargetCalculationMode }: TargetPlanParams,
): { value: number; percent: number } {
  if (mode !== 1 && mode !== 2) return { value: 0, percent: 0 };
  const [plain, withTax] =
    TargetCalculationMode === 1
      ? [month.MonthTotalAchievement, month.MonthTotalNetAchievement]
      : [month.MonthAchievement, month.MonthNetAchievement];
  const value = IncludeTax === 0 ? plain : withTax;
  const { MonthTarget } = month;
  // Who has no target has reached it, unless more came back than he has sold.
  const percent = MonthTarget === 0 ? (value < 0 ? 0 : 100) : (100 * value) / MonthTarget;
  return { value, percent: mode === 2 ? Math.min(100, percent) : percent };
}

export interface YearSoFar {
  target: number;
  reached: number;
  /** Of the whole target. */
  percent: number;
  /** What should be reached by today, and by the end of this month. */
  due: number;
  dueThisMonth: number;
}

/** All months together. `month` is the present one, from 1 to 12, of which this share of the working days is gone. */
export function yearSoFar(
  months: readonly TargetMonth[],
  params: TargetPlanParams,
  month: number,
  shareGone: number,
): YearSoFar {
  const sum = (column: keyof TargetMonth) => exact(sumOf(months, (one) => one[column]));
  const MonthTarget = sum('MonthTarget');
  const { percent, value } = achievedOf(
    {
      MonthTarget,
      MonthAchievement: sum('MonthAchievement'),
      MonthNetAchievement: sum('MonthNetAchievement'),
      MonthTotalAchievement: sum('MonthTotalAchievement'),
      MonthTotalNetAchievement: sum('MonthTotalNetAchievement'),
    },
    params,
  );
  const monthly = MonthTarget / 12;
  return {
    target: MonthTarget,
    reached: value,
    percent,
    due: exact(monthly * (month - 1 + shareGone)),
    dueThisMonth: exact(monthly * month),
  };
}

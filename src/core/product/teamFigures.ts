/**
 * What a supervisor can ask the company about her salesmen: their day, their month, their year. Each question stands here once, with how its
 * answer is read, for home and for the screens that show the same in depth. `askTeam.ts` asks them.
 */
import { grouped, sumOf } from '../../base/arrays.ts';
import { getDateMonth } from '../../base/dates.ts';
import { asRows } from '../../data/sync/asRows.ts';
import {
  bit,
  type Columns,
  dateTime,
  decimal,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';
import type { Pace } from '../../ui/figures/targetGauge.ts';
import { cutDecimals, exact, round } from '../utils/numbers.ts';
import { type Lists, type Salesman, salesman, type TeamQuestion } from './askTeam.ts';

const first = <C extends Columns>(columns: C, rows: unknown): Row<Table<C>> | undefined =>
  asRows({ columns }, rows, [])[0];

// The day of each -----------------------------------------------------------------------------------------------------

const salesmanDay = {
  ...salesman,
  NoOfAppearedSalesman: int,
  NumberOfFractionDigits: int,
  InvoiceTotalVal: decimal,
  ReturnTotalVal: decimal,
  ReturnPercent: decimal,
  ReturnColore: text.null,
  PlannedCustomerCount: int,
  ActualPlannedCustomersCount: int,
  CoveragePercent: decimal,
  NumberOfProductiveCustomer: int,
  Productivity: decimal,
  VisitedCustomerCount: int,
  AccessCardRequestCount: int,
  AutoLoadRequestCount: int,
  FirstVisitDate: dateTime.null,
  LastVisitDate: dateTime.null,
};
export type SalesmanDay = Row<Table<typeof salesmanDay>>;

/** What a day comes to, of one or of several. How productive it was the company tells of each alone. */
export type DayFigures = Pick<
  SalesmanDay,
  | 'InvoiceTotalVal'
  | 'ReturnTotalVal'
  | 'ReturnPercent'
  | 'ReturnColore'
  | 'PlannedCustomerCount'
  | 'ActualPlannedCustomersCount'
  | 'CoveragePercent'
  | 'NumberOfProductiveCustomer'
  | 'NumberOfFractionDigits'
> & { Productivity?: number };

/** Which figures the company wants to be seen. */
const shownFigures = {
  ShowSales: bit,
  ShowReturn: bit,
  ShowReturnRate: bit,
  ShowPlanned: bit,
  ShowActualPlanned: bit,
  ShowProductiveCalls: bit,
  /** Of visits: when he came, when he left, and how long that was. */
  ShowEntry: bit,
  ShowExit: bit,
  ShowDuration: bit,
};
export type ShownFigures = Row<Table<typeof shownFigures>>;

export interface SalesmenStatus {
  /** As many as the company wants to be seen at home. */
  salesmen: SalesmanDay[];
  /** All of them together, seen or not. */
  team: DayFigures;
  shows: ShownFigures;
}

/** All of them, and what is to be seen. */
export const readSalesmen = ({ data, data2 }: Lists, team: readonly Salesman[] = []) => ({
  all: asRows({ columns: salesmanDay }, withIds(data, team), ['OwnerID']),
  shows: first(shownFigures, data2),
});

/** Some companies name a salesman here without his id. Whoever is not known by his name either gets a number that nobody else has. */
function withIds(rows: unknown, team: readonly Salesman[]): unknown[] {
  const told = (Array.isArray(rows) ? rows : []) as Partial<Salesman>[];
  const known = grouped(team, ({ OwnerDescLan1 }) => OwnerDescLan1);
  // Of two with the same name each is one of them.
  const idOf = (name: string | null) => known.get(name)?.shift()?.OwnerID;
  return told.map((row, place) => ({
    ...row,
    OwnerID: row.OwnerID ?? idOf(row.OwnerDescLan1 ?? null) ?? -1 - place,
  }));
}

export const salesmenStatus: TeamQuestion<SalesmenStatus> = {
  kpiName: 'DSS',
  operation: 'GetSupervisorDashboadData',
  fields: () => ({ DashboardType: 0 }),
  team: 'data1',
  read(answer, team) {
    const { all, shows } = readSalesmen(answer, team);
    const salesmen = all.slice(0, Math.max(0, all[0]?.NoOfAppearedSalesman ?? 0));
    return salesmen.length > 0 && shows ? { salesmen, shows, team: teamDay(all) } : undefined;
  },
};

export interface Tile {
  /** Which figure it is, in the order of `tileNames`. */
  fieldID: number;
  value: number;
  /** A second figure, or what the first one is itself. */
  percent?: number;
  /** Chosen by the company. */
  colour?: string | null;
}

/** The figures of a salesman, in one row or in two of the same length. */
export function tilesOf(day: DayFigures, shows: ShownFigures): [Tile[], Tile[]] {
  const cut = (value: number) => cutDecimals(value, day.NumberOfFractionDigits);
  const rate = cut(day.ReturnPercent);
  const all: [isShown: number, Omit<Tile, 'fieldID'>][] = [
    [shows.ShowSales, { value: cut(day.InvoiceTotalVal) }],
    [shows.ShowReturn, { value: cut(day.ReturnTotalVal) }],
    [shows.ShowReturnRate, { value: rate, percent: rate, colour: day.ReturnColore }],
    [shows.ShowPlanned, { value: day.PlannedCustomerCount }],
    [shows.ShowActualPlanned, { value: day.ActualPlannedCustomersCount, percent: cut(day.CoveragePercent) }],
    [
      shows.ShowProductiveCalls,
      {
        value: day.NumberOfProductiveCustomer,
        ...(day.Productivity !== undefined && { percent: cut(day.Productivity) }),
      },
    ],
  ];
  const tiles = all.flatMap(([isShown, tile], fieldID) => (isShown ? [{ fieldID, ...tile }] : []));
  const inFirst = tiles.length > 3 ? Math.ceil(tiles.length / 2) : tiles.length;
  return [tiles.slice(0, inFirst), tiles.slice(inFirst)];
}

/** What they have done together. Rates are as fine as those that the company tells of each: the same one on another screen is the same. */
export function teamDay(salesmen: readonly SalesmanDay[]): DayFigures {
  const sum = (value: (day: SalesmanDay) => number) => exact(sumOf(salesmen, value));
  const percent = (part: number, whole: number) => (whole === 0 ? 0 : round((100 * part) / whole, 2));
  const [sold, back] = [sum((day) => day.InvoiceTotalVal), sum((day) => day.ReturnTotalVal)];
  const planned = sum((day) => day.PlannedCustomerCount);
  const visited = sum((day) => day.ActualPlannedCustomersCount);
  return {
    InvoiceTotalVal: sold,
    ReturnTotalVal: back,
    ReturnPercent: percent(back, sold),
    ReturnColore: null,
    PlannedCustomerCount: planned,
    ActualPlannedCustomersCount: visited,
    CoveragePercent: percent(visited, planned),
    NumberOfProductiveCustomer: sum((day) => day.NumberOfProductiveCustomer),
    NumberOfFractionDigits: salesmen[0]?.NumberOfFractionDigits ?? 0,
  };
}

// What all of them have done ------------------------------------------------------------------------------------------

export const summary = {
  InvoiceValueWithoutTax: decimal,
  InvoiceCount: int,
  ReturnValueWithoutTax: decimal,
  ReturnCount: int,
  ReturnRate: decimal,
  ReceiptValue: decimal,
  ReceiptCount: int,
  NetSalesValueWithoutTax: decimal,
  NetSalesVoucherCount: int,
  SalesDropSizeValue: decimal,
  ReturnDropSizeValue: decimal,
  NoCustomersHaveInvoices: int,
  NoCustomersHaveReturns: int,
  ShowSalesDropSize: bit,
  ShowReturnDropSize: bit,
  ShowReturnRate: bit,
  ShowReceiptPart: bit,
  ShowNetSales: bit,
  CurrencySymbol: text.null,
  NumberOfFractionDigits: int,
};
export type WorkSummary = Row<Table<typeof summary>>;

export const workSummary: TeamQuestion<WorkSummary> = {
  kpiName: 'DWS',
  operation: 'GetSupervisorDashboadWorkSummary',
  fields: ({ from, selectedOwners, to }) => ({ selectedOwners, salesFromDate: from, salesToDate: to }),
  team: 'data2',
  read: ({ data }) => first(summary, data),
};

const promotionsKpi = {
  AllCustomersCount: int,
  VisitedCustomersCount: int,
  PromotedCustomersCount: int,
  TodayPromotionsTotalSales: decimal,
  TodayTotalSales: decimal,
  VisitedCustomersPercentage: decimal,
  PromotedCustomersPercentage: decimal,
  ShowCustomerBasePromoContribution: bit,
  NumberOfFractionDigits: int,
};
export interface PromotionsActivity extends Row<Table<typeof promotionsKpi>> {
  /** What was sold in promotions, in percent of all sales. */
  SoldPromotionsPercentage: number;
}

export const promotionsActivity: TeamQuestion<PromotionsActivity> = {
  kpiName: 'KPI',
  operation: 'GetSupervisorPromotionsActivity',
  fields: ({ from, selectedOwners, to }) => ({
    selectedOwners,
    promotionFromDate: from,
    promotionToDate: to,
  }),
  team: 'data',
  read({ data2 }) {
    const kpi = first(promotionsKpi, data2);
    if (!kpi) return undefined;
    const { NumberOfFractionDigits: decimals, TodayPromotionsTotalSales, TodayTotalSales } = kpi;
    const cut = (value: number) => cutDecimals(value, decimals);
    return {
      ...kpi,
      TodayPromotionsTotalSales: cut(TodayPromotionsTotalSales),
      TodayTotalSales: cut(TodayTotalSales),
      VisitedCustomersPercentage: cut(kpi.VisitedCustomersPercentage),
      PromotedCustomersPercentage: cut(kpi.PromotedCustomersPercentage),
      SoldPromotionsPercentage:
        TodayTotalSales === 0 ? 0 : cut((100 * TodayPromotionsTotalSales) / TodayTotalSales),
    };
  },
};

const category = {
  ItemCategoryID: int,
  ...inLanguages('ItemCategoryDesc'),
  InvoiceValWithoutTax: decimal,
  ValuePercentage: decimal,
  NumberOfFractionDigits: int,
};
/** What was sold of it, and its share of all sales in percent. */
export type CategorySales = Row<Table<typeof category>>;

/** Each category once, as often as the company names it. */
export const salesByCategory: TeamQuestion<CategorySales[]> = {
  kpiName: 'DSBC',
  operation: 'GetSupervisorDashboadSalesByCategory',
  fields: ({ from, hhUserId, to }) => ({
    categoryFromDate: from,
    categoryToDate: to,
    salesByCategoryPar: 1,
    hhUserId,
  }),
  read({ data }) {
    const rows = asRows({ columns: category }, data, ['ItemCategoryID']);
    const decimals = rows[0]?.NumberOfFractionDigits ?? 0;
    const sum = (of: readonly CategorySales[], column: 'InvoiceValWithoutTax' | 'ValuePercentage') =>
      cutDecimals(exact(sumOf(of, (row) => row[column])), decimals);
    const categories = [...grouped(rows, ({ ItemCategoryID }) => ItemCategoryID).values()].map((same) => ({
      ...same[0]!,
      InvoiceValWithoutTax: sum(same, 'InvoiceValWithoutTax'),
      ValuePercentage: sum(same, 'ValuePercentage'),
    }));
    return categories.length > 0 ? categories : undefined;
  },
};

// Its month and its year ----------------------------------------------------------------------------------------------

const month = {
  MTDAch: decimal,
  Target: decimal,
  MTDTarget: decimal,
  TimeGone: decimal,
  MonthCurrentlyWorkingDays: int,
  ShortfallValue: decimal.null,
  /** 0 when that is missing, 1 when it is more than enough. */
  ShortfallOrSurplus: bit.null,
  TotalReturnRate: decimal,
  TotalGrossReturn: decimal,
  NumberOfFractionDigits: int,
};
/** Of a salesman or a category. */
const partOfMonth = {
  MTDAch: decimal,
  TargetValue: decimal,
  MTDTarget: decimal,
  ShortfallValue: decimal.null,
  ShorOrSur: bit.null,
  ReturnRate: decimal,
  grossReturn: decimal,
};
const goods = { CategoryID: int, ...inLanguages('CategoryDesc') };
export type Goods = Row<Table<typeof goods>>;
const colourRange = { FromRate: decimal, ToRate: decimal.null, Color: text };

/** What was sold this month towards a target, as `targetGauge` takes it. */
export interface TargetSales {
  target: number;
  reached: number;
  /** What should be sold by today. */
  due: number;
  percent: number;
  /** By how much that is too little or more than enough, where the company says so. */
  pace?: Pace;
  /** What a salesman has sold of it on a working day. */
  daily: number;
  returns: number;
  returnRate: number;
  returnColour: string | undefined;
}

export interface SalesTarget extends TargetSales {
  decimals: number;
  /** In percent. */
  monthGone: number;
  salesmen: (Salesman & TargetSales)[];
  categories: (Goods & TargetSales)[];
  /** Of which she may choose some. */
  allCategories: Goods[];
}

/** Of this month. */
export const salesTarget: TeamQuestion<SalesTarget> = {
  kpiName: 'SupItemsCategoryData',
  operation: 'GetSupervisorSalesTargetAchievment',
  fields: ({ categories, from, selectedOwners, to }) => ({
    selectedOwners,
    selectedCategories: categories.join(','),
    supTargetFromDate: from,
    supTargetToDate: to,
  }),
  since: getDateMonth,
  team: 'data',
  read({ data1, data2, data3, data4, data5 }) {
    const whole = first(month, data3);
    if (!whole) return undefined;
    const { NumberOfFractionDigits: decimals, Target, TimeGone, TotalGrossReturn, TotalReturnRate } = whole;
    const salesmen = asRows({ columns: { ...salesman, ...partOfMonth } }, data4, ['OwnerID']);
    const categories = asRows({ columns: { ...goods, ...partOfMonth } }, data2, ['CategoryID']);
    const days = TimeGone === 0 ? 0 : whole.MonthCurrentlyWorkingDays;
    const cut = (value: number) => cutDecimals(value, decimals);
    /** Rates are counted before the amounts lose their decimals. */
    const towards = (sales: Row<Table<typeof partOfMonth>>, sellers: number): TargetSales => ({
      target: cut(sales.TargetValue),
      reached: cut(sales.MTDAch),
      due: cut(sales.MTDTarget),
      percent: sales.TargetValue === 0 ? 0 : exact((100 * sales.MTDAch) / sales.TargetValue),
      ...toldPace(sales, cut),
      daily: sellers * days === 0 ? 0 : cut(sales.MTDAch / sellers / days),
      returns: cut(sales.grossReturn),
      returnRate: cut(sales.ReturnRate),
      returnColour: returnRateColour(sales.ReturnRate, data5),
    });
    const ofTeam = {
      ...whole,
      TargetValue: Target,
      ShorOrSur: whole.ShortfallOrSurplus,
      ReturnRate: TotalReturnRate,
      grossReturn: TotalGrossReturn,
    };
    return {
      ...towards(ofTeam, salesmen.length),
      decimals,
      monthGone: round(100 * TimeGone, 0),
      salesmen: salesmen.map((row) => ({ ...row, ...towards(row, 1) })),
      categories: categories.map((row) => ({ ...row, ...towards(row, salesmen.length) })),
      allCategories: asRows({ columns: goods }, data1, ['CategoryID']),
    };
  },
};

function toldPace(
  { ShorOrSur, ShortfallValue }: Row<Table<typeof partOfMonth>>,
  cut: (value: number) => number,
): { pace?: Pace } {
  if (ShorOrSur === null || ShortfallValue === null) return {};
  const by = cut(Math.abs(ShortfallValue));
  return { pace: { is: by === 0 ? 'onTime' : ShorOrSur ? 'ahead' : 'behind', by } };
}

/** The company says from which rate of returns on which colour warns. */
export const returnRateColour = (rate: number, ranges: unknown): string | undefined =>
  asRows({ columns: colourRange }, ranges, ['Color']).find(
    ({ FromRate, ToRate }) => rate >= FromRate && (ToRate === null || rate < ToRate),
  )?.Color;

const monthSales = { SalesDate: int, NetSalesVal: decimal, NumberOfFractionDigits: int };

export interface YearSales {
  year: number;
  /** Of each month from 1 to 12 that was told. */
  months: { month: number; value: number }[];
  decimals: number;
}

export const yearSales: TeamQuestion<YearSales> = {
  kpiName: 'DYTD',
  operation: 'GetSupervisorDashboadYTD',
  fields: ({ selectedOwners }) => ({ selectedOwners }),
  team: 'data1',
  read({ data }) {
    // It may be a month or a day, a number or a text: 202603, "20260301".
    const told = (Array.isArray(data) ? data : []) as { SalesDate?: unknown }[];
    const dated = told.map((row) => ({ ...row, SalesDate: Number(String(row.SalesDate).slice(0, 6)) }));
    const rows = asRows({ columns: monthSales }, dated, ['SalesDate']);
    if (!rows[0]) return undefined;
    return {
      year: Math.trunc(rows[0].SalesDate / 100),
      months: rows.map((row) => ({ month: row.SalesDate % 100, value: row.NetSalesVal })),
      decimals: rows[0].NumberOfFractionDigits,
    };
  },
};

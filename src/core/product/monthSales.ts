/**
 * What was sold today, and since the month began. The month is told by the company, for the salesman or for one of his customers. Its last answer is
 * kept; what has happened on this device since, or had not reached the company by then, is added to it:
 *
 *   const { today, month } = await readSales(app);           // `month` is missing until the company has told it
 *   const asked = await askMonthSales(app);                   // has it told anew
 *   netSales(month)?.ValueWithTax;
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { IS_KNOWN_AS_IT_WAS, IS_ONLY_HERE, isOwn } from '../../data/sync/upload/queries.ts';
import { decimal, int } from '../../data/tables/table.ts';
import { round } from '../utils/numbers.ts';
import { ARE_GOODS_BACK, IS_SOLD } from './countedSales.ts';
import { askFigures, type Kept, keptFigures } from './keptFigures.ts';

/** The values of `VoucherType` here: all kinds of invoices are one, whether they are paid in cash or later. */
export const Voucher = { order: 1, invoice: 5, return: 10, receipt: 92 } as const;

/** The vouchers of one type together. */
export interface VoucherSum {
  VoucherType: number;
  VoucherCount: number;
  ValueWithoutTax: number;
  ValueWithTax: number;
}

// The vouchers of this device -----------------------------------------------------------------------------------------

/** Those that came to the device's database on one day. The company has had all of them for a while when they leave it, together. */
interface DaySum extends VoucherSum {
  Day: number;
}

/** What the company has got already, and changed here since, it counts as it was. */
const IS_COUNTED = `CASE WHEN ${IS_ONLY_HERE} THEN ${IS_KNOWN_AS_IT_WAS} ELSE IsValid END`;

const of = (kind: 'Invoice' | 'Return' | 'Order' | 'Receipt', type: number, condition: string): string => `
  SELECT _InsertDate, _IsUploaded, _OwnerID, ${type} AS VoucherType, h.${kind}StatusID <> 'C' AS IsValid,
    h.${kind}TotalVal AS WithTax, h.${kind}TotalVal - ${kind === 'Receipt' ? 0 : `h.${kind}TaxVal`} AS WithoutTax
  FROM bfru${kind}Header h
  WHERE h.${kind}FiscDate LIKE ?1 || '%' AND ${isOwn()} AND ?2 IN (0, CustomerID) AND ${condition}`;

/** Quotations are stored as orders. */
const VOUCHERS = [
  of('Invoice', Voucher.invoice, IS_SOLD),
  of('Return', Voucher.return, ARE_GOODS_BACK),
  of('Order', Voucher.order, `h.OrderType = ${Voucher.order}`),
  of('Receipt', Voucher.receipt, 'TRUE'),
].join(' UNION ALL ');

const sumsOf = (condition: string): string => `
  SELECT _InsertDate AS Day, VoucherType, COUNT(*) FILTER (WHERE ${condition}) AS VoucherCount,
    TOTAL(WithoutTax) FILTER (WHERE ${condition}) AS ValueWithoutTax, TOTAL(WithTax) FILTER (WHERE ${condition}) AS ValueWithTax
  FROM (${VOUCHERS}) GROUP BY _InsertDate, VoucherType ORDER BY VoucherType`;

type Params = [dayOrMonth: string, customerId: number];
const MADE = sql<DaySum, Params>`${sumsOf('IsValid')}`;
const COUNTED = sql<DaySum, Params>`${sumsOf(IS_COUNTED)}`;

// The month -----------------------------------------------------------------------------------------------------------

interface Known {
  /** The month that the company has told, as yyyyMM. */
  month: string;
  /** What it has counted of this device's vouchers. */
  counted: DaySum[];
  /** All of them, as they were then. */
  made: DaySum[];
}
type Told = { data: unknown } & Known;

const SUMS = {
  columns: { VoucherType: int, VoucherCount: int, ValueWithoutTax: decimal, ValueWithTax: decimal },
};

/** Each customer has an answer of his own. */
const nameOf = (customerId: number): string =>
  customerId ? `CUSSalesSummary_${customerId}` : 'SalesSummary';

const today = ({ core, utils }: App): string => toDateTolkaString(utils.toFiscDate(core.getDate()));
const thisMonth = (app: App): string => today(app).slice(0, 6);

/** Asks the company. What it has counted of the work of this device is noted with its answer. */
export const askMonthSales = (app: App, customerId = 0): Promise<Outcome<object>> =>
  app.sync.askAboutWork(async () => {
    const month = thisMonth(app);
    const along = await app.data.transaction(async (tx): Promise<Known> => {
      const params: Params = [month, customerId];
      return {
        month,
        counted: await tx.getData(COUNTED, ...params),
        made: await tx.getData(MADE, ...params),
      };
    });
    const operation = customerId ? 'GetCustomerMTDSalesSummaryKPI' : 'GetMTDSalesSummaryKPI';
    const fields = customerId ? { CustomerID: customerId } : {};
    return askFigures(
      app,
      { kpiName: nameOf(customerId), operation, fields, along },
      { silent: true, standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
    );
  });

/** Days that are on the device hold as they are there, the others as they were. */
export const withEarlierDays = (now: readonly DaySum[], before: readonly DaySum[]): DaySum[] => {
  const present = new Set(now.map(({ Day }) => Day));
  return [...before.filter(({ Day }) => !present.has(Day)), ...now];
};

/** Amounts as fine as any company has them: a difference that is a trace too small must not lose a whole cent when it is cut. */
const fine = (value: number): number => round(value, 6);

/** The company's sums, less what it has counted of this device's vouchers, and with all of these as they are now. */
export function monthSums(
  told: readonly VoucherSum[],
  counted: readonly VoucherSum[],
  made: readonly VoucherSum[],
): VoucherSum[] {
  const byType = grouped(
    [
      ...told.map((sum) => ({ sum, sign: 1 })),
      ...counted.map((sum) => ({ sum, sign: -1 })),
      ...made.map((sum) => ({ sum, sign: 1 })),
    ],
    ({ sum }) => sum.VoucherType,
  );
  return [...byType].flatMap(([VoucherType, all]) => {
    const total = (column: keyof VoucherSum) => fine(sumOf(all, ({ sign, sum }) => sign * sum[column]));
    const VoucherCount = total('VoucherCount');
    if (VoucherCount === 0) return [];
    return {
      VoucherType,
      VoucherCount,
      ValueWithoutTax: total('ValueWithoutTax'),
      ValueWithTax: total('ValueWithTax'),
    };
  });
}

export interface Sales {
  today: VoucherSum[];
  /** Nothing until the company has told of this month. */
  month?: VoucherSum[];
  toldAt?: string;
}

/** Of the salesman, or of one customer. No transaction may wait for it. */
export async function readSales(app: App, customerId = 0): Promise<Sales> {
  const [day, month] = [today(app), thisMonth(app)];
  const [ofDay, ofMonth] = await app.data.transaction(
    async (tx) =>
      [await tx.getData(MADE, day, customerId), await tx.getData(MADE, month, customerId)] as const,
  );
  const sales = { today: monthSums([], [], ofDay) };
  const kept = await keptFigures<Told>(app, nameOf(customerId));
  if (kept?.month !== month) return sales;
  const made = await withLeft(app, nameOf(customerId), kept, ofMonth);
  return {
    ...sales,
    month: monthSums(asRows(SUMS, kept.data, ['VoucherType', 'VoucherCount']), kept.counted, made),
    toldAt: kept.toldAt,
  };
}

/** Adds the vouchers that have left the device since the company was asked, which are noted here as long as they are on it. */
async function withLeft(app: App, name: string, kept: Kept<Told>, ofMonth: DaySum[]): Promise<DaySum[]> {
  const kpiName = `${name}Made`;
  const noted = await keptFigures<{ made: DaySum[] }>(app, kpiName);
  const before = noted?.toldAt === kept.toldAt ? noted.made : kept.made;
  const made = withEarlierDays(ofMonth, before);
  if (JSON.stringify(made) !== JSON.stringify(before)) {
    const { ownerId, toldAt } = kept;
    await app.data.objects.put('KpiStore', { kpiName, ownerId, toldAt, made });
  }
  return made;
}

/** Invoices less returns, as a row of its own with the type 0; nothing where there was neither. */
export function netSales(sums: readonly VoucherSum[]): VoucherSum | undefined {
  const [sold, back] = [Voucher.invoice, Voucher.return].map((type) =>
    sums.find(({ VoucherType }) => VoucherType === type),
  );
  if (!sold && !back) return undefined;
  const net = (column: 'ValueWithTax' | 'ValueWithoutTax') =>
    fine((sold?.[column] ?? 0) - (back?.[column] ?? 0));
  return {
    VoucherType: 0,
    VoucherCount: 0,
    ValueWithoutTax: net('ValueWithoutTax'),
    ValueWithTax: net('ValueWithTax'),
  };
}

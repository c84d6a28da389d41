/**
 * What was last done at a customer, as his card lists it. The company tells it in two forms: as values of his dashboard, such
 * as `LastInvoiceNumber`, and to merchandisers as a list of vouchers.
 */
import { toTolkaDate } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { toFloat, toInt } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Dashboard } from '../../data/tables/dashboard.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { CustomerLastVoucher } from '../../data/tables/visits.ts';
import texts from './texts.ts';

export interface LastDocument {
  kind: keyof typeof texts;
  number: string;
  date: Date | string | undefined;
  value?: number | undefined;
  /** Who made it. */
  by?: string;
}

// The dashboard of a customer -----------------------------------------------------------------------------------------

const VISIT = { owner: 'LastVisitOwner', date: 'LastVisitDateTime', userName: 'LastVisitUserName' } as const;

/** Under which keys the dashboard tells of the last document of each kind. Names of users have one for each language. */
const DOCUMENTS = [
  {
    kind: 'Invoice',
    number: 'LastInvoiceNumber',
    date: 'LastInvoiceDate',
    value: 'LastInvoiceValue',
    owner: 'LastInvoiceOwner',
    userName: 'LastInvoiceUserName',
  },
  {
    kind: 'Order',
    number: 'LastOrderNumber',
    date: 'LastOrderDate',
    value: 'LastOrderValue',
    owner: 'LastOrderOwner',
    userName: 'LastOrderUserName',
  },
  {
    kind: 'Collection',
    number: 'LastCollectionNumber',
    date: 'LastCollectionDate',
    value: 'LastCollectionValue',
    owner: 'LastCollectionOwner',
    userName: 'LastCollectionUserName',
  },
  {
    kind: 'Distribution',
    number: 'LastDistributionNumber',
    date: 'LastDistributionDate',
    value: 'LastDistributionValue',
    owner: 'LastDistributionOwner',
    userName: 'LastDistributionUserName',
  },
  {
    kind: 'Return',
    number: 'LastReturnNumber',
    date: 'LastReturnDate',
    value: 'LastReturnValue',
    owner: 'LastReturnOwner',
    userName: 'LastReturnUserName',
  },
] as const;

const TYPES = { number: 'string', date: 'date', value: 'float', owner: 'int', userName: 'string' };

/** All keys with the types of their values. */
const KEYS = [VISIT, ...DOCUMENTS].flatMap(({ userName, ...keys }) => [
  ...Object.entries(keys).flatMap(([part, key]) =>
    part === 'kind' ? [] : [[key, TYPES[part as keyof typeof TYPES]] as const],
  ),
  ...['Lan1', 'Lan2', 'Lan3', 'Lan4'].map((language) => [userName + language, TYPES.userName] as const),
]);

type Value = Pick<Dashboard, 'DashboardKey' | 'DashboardValue' | 'DashboardValueType'>;
const VALUES = sql<Value, [customerId: number, keys: string]>`
  SELECT DashboardKey, DashboardValue, DashboardValueType FROM bfrdDashboard
  WHERE CustomerID = ? AND DashboardKey IN (SELECT value FROM json_each(?))`;

/** A value for each of the keys. */
type CustomerDashboard = Readonly<Record<string, unknown>>;

export async function getCustomerDashboardValue(
  tx: Transaction,
  customerId: number,
): Promise<CustomerDashboard> {
  const values = await tx.getData(VALUES, customerId, JSON.stringify(KEYS.map(([key]) => key)));
  return Object.fromEntries(values.map((value) => [value.DashboardKey, typedValue(value)]));
}

/** A value of a type that this app does not know stays as it came. */
function typedValue(value: Value): unknown {
  const { DashboardValue, DashboardValueType } = value;
  switch (DashboardValueType.toLowerCase()) {
    case 'int':
      return toInt(DashboardValue);
    case 'float':
      return toFloat(DashboardValue);
    case 'string':
      return DashboardValue;
    case 'date':
      return toTolkaDate(DashboardValue) ?? '';
    default:
      return value;
  }
}

/** The dashboard of a new customer, for whom nothing has been done yet: what is done fills it in. */
export const emptyDashboard = (CustomerID: number): Dashboard[] =>
  KEYS.map(([DashboardKey, DashboardValueType]) => ({
    CustomerID,
    DashboardKey,
    DashboardValue: null,
    DashboardValueType,
  }));

export function lastVisit(screen: ScreenController, values: CustomerDashboard, owner: Owner | undefined) {
  if (!values[VISIT.owner]) return undefined;
  return { date: values[VISIT.date] as Date, by: personOf(screen, values, VISIT, owner) };
}

export const lastDocuments = (
  screen: ScreenController,
  values: CustomerDashboard,
  owner: Owner | undefined,
): LastDocument[] =>
  DOCUMENTS.filter(({ number }) => values[number]).map((keys) => ({
    kind: keys.kind,
    number: String(values[keys.number]),
    date: values[keys.date] as Date,
    value: values[keys.value] as number | undefined,
    by: personOf(screen, values, keys, owner),
  }));

/** The name of him who did it; of the user's own work, that it was he. */
function personOf(
  screen: ScreenController,
  values: CustomerDashboard,
  keys: { owner: string; userName: string },
  owner: Owner | undefined,
): string {
  const isOwn = owner !== undefined && values[keys.owner] === owner.OwnerID;
  return isOwn ? screen.text(texts.you) : screen.lan(values, keys.userName);
}

// The vouchers of merchandisers ---------------------------------------------------------------------------------------

/** What merchandisers leave at a customer, by the types of their vouchers. */
const VOUCHERS: Record<number, keyof typeof texts> = {
  1: 'Order',
  16: 'Distribution',
  43: 'Expiry',
  18: 'Pricing',
  42: 'Rotation',
};

/** The last voucher of each type. They are given in the order of their dates, so of two of one type the later one counts. */
export function lastVouchers(rows: readonly CustomerLastVoucher[]): LastDocument[] {
  const last = new Map(rows.map((row) => [row.VouType, row]));
  return Object.entries(VOUCHERS).flatMap(([type, kind]) => {
    const row = last.get(Number(type));
    return row
      ? [{ kind, number: row.VouNumber, date: row.VouDate, value: row.VouTotalVal ?? undefined }]
      : [];
  });
}

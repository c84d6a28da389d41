/** What was last done at a customer, as values of his dashboard: `LastInvoiceNumber`, `LastInvoiceDate` … */
import { toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Dashboard } from '../../data/tables/dashboard.ts';
import { toFloat, toInt } from '../utils/numbers.ts';

export const LAST_VISIT = {
  owner: 'LastVisitOwner',
  date: 'LastVisitDateTime',
  userName: 'LastVisitUserName',
} as const;

/** Under which keys the dashboard tells of the last document of each kind. Names of users have one for each language. */
export const LAST_DOCUMENTS = [
  {
    kind: 'Invoice',
    id: 'LastInvoiceID',
    number: 'LastInvoiceNumber',
    date: 'LastInvoiceDate',
    value: 'LastInvoiceValue',
    owner: 'LastInvoiceOwner',
    userName: 'LastInvoiceUserName',
  },
  {
    kind: 'Order',
    id: 'LastOrderID',
    number: 'LastOrderNumber',
    date: 'LastOrderDate',
    value: 'LastOrderValue',
    owner: 'LastOrderOwner',
    userName: 'LastOrderUserName',
  },
  {
    kind: 'Distribution',
    id: 'LastDistributionID',
    number: 'LastDistributionNumber',
    date: 'LastDistributionDate',
    value: 'LastDistributionValue',
    owner: 'LastDistributionOwner',
    userName: 'LastDistributionUserName',
  },
  {
    kind: 'Return',
    id: 'LastReturnID',
    number: 'LastReturnNumber',
    date: 'LastReturnDate',
    value: 'LastReturnValue',
    owner: 'LastReturnOwner',
    userName: 'LastReturnUserName',
  },
  {
    kind: 'Collection',
    id: 'LastCollectionID',
    number: 'LastCollectionNumber',
    date: 'LastCollectionDate',
    value: 'LastCollectionValue',
    owner: 'LastCollectionOwner',
    userName: 'LastCollectionUserName',
  },
] as const;

const TYPES = { id: 'int', number: 'string', date: 'date', value: 'float', owner: 'int', userName: 'string' };

/** All keys with the types of their values. */
const KEYS = [LAST_VISIT, ...LAST_DOCUMENTS].flatMap(({ userName, ...keys }) => [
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
export type CustomerDashboard = Readonly<Record<string, unknown>>;

export async function getCustomerDashboardValue(
  tx: Transaction,
  customerId: number,
): Promise<CustomerDashboard> {
  const values = await tx.getData(VALUES, customerId, JSON.stringify(KEYS.map(([key]) => key)));
  return Object.fromEntries(values.map((value) => [value.DashboardKey, typedValue(value)]));
}

/** The same of a customer whom the device does not know, as the company tells it: a value under each key. */
export const readDashboard = (told: object): CustomerDashboard =>
  Object.fromEntries(
    KEYS.flatMap(([DashboardKey, DashboardValueType]) => {
      const value = (told as Record<string, unknown>)[DashboardKey];
      if (typeof value !== 'string' && typeof value !== 'number') return [];
      return [
        [DashboardKey, typedValue({ DashboardKey, DashboardValue: String(value), DashboardValueType })],
      ];
    }),
  );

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

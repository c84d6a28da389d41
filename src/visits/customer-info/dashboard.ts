/** What was last done at a customer, by whom and for how much: a value for each key, such as `LastInvoiceNumber`. */
import { toTolkaDate } from '../../base/dates.ts';
import { toFloat, toInt } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Dashboard } from '../../data/tables/dashboard.ts';

export const DOCUMENTS = ['Invoice', 'Order', 'Collection', 'Distribution', 'Return'] as const;

const LANGUAGES = ['Lan1', 'Lan2', 'Lan3', 'Lan4'] as const;
const keysOf = (start: string, endings: readonly string[]): string[] => [
  ...endings.map((ending) => start + ending),
  ...LANGUAGES.map((language) => `${start}UserName${language}`),
];

const KEYS = [
  ...keysOf('LastVisit', ['Owner', 'DateTime']),
  ...DOCUMENTS.flatMap((kind) => keysOf(`Last${kind}`, ['Number', 'Date', 'Value', 'Owner'])),
];

type Value = Pick<Dashboard, 'DashboardKey' | 'DashboardValue' | 'DashboardValueType'>;
const VALUES = sql<Value, [customerId: number, keys: string]>`
  SELECT DashboardKey, DashboardValue, DashboardValueType FROM bfrdDashboard
  WHERE CustomerID = ? AND DashboardKey IN (SELECT value FROM json_each(?))`;

export type CustomerDashboard = Readonly<Record<string, unknown>>;

export async function getCustomerDashboardValue(
  tx: Transaction,
  customerId: number,
): Promise<CustomerDashboard> {
  const values = await tx.getData(VALUES, customerId, JSON.stringify(KEYS));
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

const TYPES: readonly (readonly [ending: RegExp, type: string])[] = [
  [/Owner$/, 'int'],
  [/Date(Time)?$/, 'date'],
  [/Value$/, 'float'],
  [/./, 'string'],
];

/** The same of a new customer, for whom nothing has been done yet: what is done fills it in. */
export const emptyDashboard = (CustomerID: number): Dashboard[] =>
  KEYS.map((DashboardKey) => ({
    CustomerID,
    DashboardKey,
    DashboardValue: null,
    DashboardValueType: TYPES.find(([ending]) => ending.test(DashboardKey))![1],
  }));

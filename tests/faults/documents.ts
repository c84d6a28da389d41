/** Documents as the device and the company have them, in a form that can be compared, and what users do to them. */
import type { Company } from '../../sandbox/company.ts';
import { owners, type Role } from '../../sandbox/demo/owners.ts';
import type { App } from '../../src/app.ts';
import { grouped } from '../../src/base/arrays.ts';
import type { SqlValue } from '../../src/data/sql.ts';
import {
  type DeviceRow,
  keyColumnsOf,
  nameOfDocument,
  type TableRow,
  withoutEffect,
} from '../../src/data/sync/upload/deviceRows.ts';
import { bfruZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import { tableByName, tables } from '../../src/data/tables/index.ts';
import { isDeviceMade, isNumeric } from '../../src/data/tables/table.ts';
import type { Random } from './random.ts';

export const PEOPLE = ['salesman', 'merchandiser'] as const;

/** Failures note themselves on the device, whatever else happens there. */
const made = tables.filter(({ name }) => isDeviceMade(name) && name !== 'bfruhhExceptionLog');

/** By their names, each with its rows. */
export type Documents = Map<string, TableRow[]>;

/** Those of one of its people, if `isMeant` says so: two salesmen give their documents the same numbers. */
export async function documentsOnDevice(
  { data }: App,
  isMeant: (row: TableRow) => boolean = () => true,
): Promise<Documents> {
  const rows = await data.transaction(async (tx) => {
    const all: TableRow[] = [];
    for (const { name: table } of made)
      for (const row of await tx.getData<DeviceRow, []>({ text: `SELECT * FROM ${table}` }))
        all.push({ table, row });
    return all;
  });
  return grouped(rows.filter(isMeant), nameOfDocument);
}

/** Whose row it is, on a device that has the data of this owner. */
export const isOf =
  (person: Role, owner: Role = person) =>
  ({ row }: TableRow): boolean =>
    (row._OwnerID ?? owners[owner].OwnerID) === owners[person].OwnerID;

/** From all its people. `_OwnerID` tells from whom. */
export async function documentsAtCompany(
  company: Company,
  people: readonly Role[] = PEOPLE,
): Promise<Documents> {
  const rows: TableRow[] = [];
  for (const { name: table } of made)
    for (const role of people)
      for (const row of await company.uploaded(table, role))
        rows.push({ table, row: { ...(row as DeviceRow), _OwnerID: owners[role].OwnerID } });
  return grouped(rows, nameOfDocument);
}

/** Everything that a document says, as one text. A row without effect says nothing; a deleted document is empty. */
export function stateOf(rows: readonly TableRow[] = []): string {
  const isVoid = rows.some(isCancelledInvoice);
  const said = rows
    .filter((row) => hasEffect(row) && !(isVoid && isDelivery(row)))
    .map(({ table, row }) => {
      // Some companies take work as a stream of texts, in which an empty one and none look alike.
      const values = Object.entries(row)
        .filter(([column]) => column !== 'Id' && !column.startsWith('_'))
        .map(([column, value]) => [column, value || value === 0 ? value : null]);
      return `${table} ${JSON.stringify(values.sort())}`;
    });
  return said.sort().join('\n');
}

const isCancelledInvoice = ({ row }: TableRow): boolean => row.InvoiceStatusID === 'C';
/** Once its invoice is cancelled an order may be delivered anew, and the company hears of that with the next one. */
const isDelivery = ({ table }: TableRow): boolean => table === 'bfruDeliveryStatus';

/** Rows of some tables, such as positions, have neither amounts nor a status that could be taken from them. */
const canLoseEffect = new Map(
  made.map(({ name: table, columns }) => {
    const row = Object.fromEntries(Object.keys(columns).map((column) => [column, 1])) as DeviceRow;
    return [table, !isSame(withoutEffect({ table, row }), row)];
  }),
);

export const hasEffect = ({ table, row }: TableRow): boolean =>
  !canLoseEffect.get(table) || !isSame(withoutEffect({ table, row }), row);

function isSame(a: DeviceRow, b: DeviceRow): boolean {
  for (const column in a) if (a[column] !== b[column]) return false;
  return true;
}

// What users do ----------------------------------------------------------------------------------------------------

/** What the tax authority hears of. A voucher may have several, and nobody changes one. */
export const isEInvoice = ({ table }: TableRow) => table === bfruZatcaVoucher.name;
/** What a document names once and for all, such as the invoice that has settled a count, is no line: nobody takes it back alone. */
const isLine = (row: TableRow) =>
  !isEInvoice(row) &&
  canLoseEffect.get(row.table) === true &&
  keyColumnsOf(row.table).length > tableByName(row.table)!.document.length;

const valuesOf = (row: DeviceRow): Record<string, SqlValue> =>
  Object.fromEntries(Object.entries(row).filter(([column]) => column !== 'Id' && !column.startsWith('_')));

const keyIn = ({ table, row }: TableRow): Record<string, SqlValue> =>
  Object.fromEntries(keyColumnsOf(table).map((column) => [column, row[column] ?? null]));

/** Another amount, a line less, or all lines anew: in the way that screens do it. */
export async function changeDocument(
  { data }: App,
  rows: readonly TableRow[],
  random: Random,
): Promise<void> {
  const changed = random.pick(rows);
  const lines = rows.filter((row) => isLine(row) && row.table === changed.table);
  const amount = amountOf(changed.table);
  await data.transaction(async (tx) => {
    if (lines.length > 0 && random.isOnceIn(3)) {
      await tx.deleteData({ [changed.table]: keyIn(changed) });
    } else if (lines.length > 0 && random.isOnceIn(2)) {
      for (const line of lines) await tx.deleteData({ [line.table]: keyIn(line) });
      const kept = lines.filter(() => !random.isOnceIn(3));
      const renewed = kept.map(({ row }) => ({
        ...valuesOf(row),
        ...(amount ? { [amount]: random.below(99) } : {}),
      }));
      await tx.insertData({ [changed.table]: renewed });
    } else if (amount) {
      const dt = { [amount]: random.below(99) };
      await tx.updateData({ [changed.table]: [{ pk: keyIn(changed), dt }] });
    }
  });
}

const amountOf = (table: string): string | undefined =>
  Object.entries(tableByName(table)!.columns).find(
    ([column, { ColumnType }]) => isNumeric(ColumnType) && /(Qty|Val)$/.test(column),
  )?.[0];

/** Nobody takes back what has happened, such as a step in the log of the day, nor what the tax authority hears of. */
export async function deleteDocument({ data }: App, rows: readonly TableRow[]): Promise<void> {
  const isKept = (row: TableRow) => isEInvoice(row) || !canLoseEffect.get(row.table);
  if (rows.some(isKept)) return;
  await data.transaction(async (tx) => {
    for (const row of rows) await tx.deleteData({ [row.table]: keyIn(row) });
  });
}

/**
 * What was saved together travels together: an invoice with its receipt, the return beside it and the goods that have left the van. The company takes
 * such a parcel whole or not at all. What names a document that it has refused waits with it, also what was made later: so no payment arrives
 * for an invoice that is not there, or for another one with its number.
 *
 * The log of the day stays apart. It tells what was done, whatever has become of it, and the company looks for gaps in it.
 */
import { grouped } from '../../../base/arrays.ts';
import { bfruHHUserLog } from '../../tables/activityLog.ts';
import { tableByName } from '../../tables/index.ts';
import type { Maker, SyncUpdate } from '../../tables/sync.ts';
import { typeBeside } from '../../tables/table.ts';
import {
  type BatchContent,
  contentOf,
  documentsIn,
  nameOfDocument,
  rowsIn,
  type StoredRow,
  type TableRow,
} from './deviceRows.ts';

const isLog = ({ table }: TableRow): boolean => table.toLowerCase() === bfruHHUserLog.name.toLowerCase();

/** The rows put together to parcels, those that name others after them. Each holds the work of one salesman. */
export function parcelsOf(rows: readonly StoredRow[], present: Maker): StoredRow[][] {
  const ownerOf = ({ row }: TableRow) => row._OwnerID ?? present.OwnerID;
  const links = new Links();
  for (const row of rows) {
    const saves = isLog(row) ? [] : String(row.row._Saves ?? '').split(' ');
    for (const save of saves) if (save) links.join(nameOf(row, ownerOf(row)), `${ownerOf(row)} ${save}`);
  }
  const parcels = grouped(rows, (row) => links.rootOf(nameOf(row, ownerOf(row))));
  return inOrder([...parcels.values()], ([row]) => ownerOf(row!));
}

/** Names that belong together, whichever way they are joined. */
class Links {
  #next = new Map<string, string>();

  join(one: string, other: string): void {
    const [root, another] = [this.rootOf(one), this.rootOf(other)];
    if (root !== another) this.#next.set(another, root);
  }

  rootOf(name: string): string {
    let root = name;
    for (let next = this.#next.get(root); next !== undefined; next = this.#next.get(root)) root = next;
    if (root !== name) this.#next.set(name, root);
    return root;
  }
}

function inOrder(
  parcels: readonly StoredRow[][],
  ownerOf: (parcel: readonly StoredRow[]) => unknown,
): StoredRow[][] {
  const holding = new Map(
    parcels.flatMap((parcel) => namesOf(parcel, ownerOf(parcel)).map((name) => [name, parcel] as const)),
  );
  const ordered = new Set<StoredRow[]>();
  const begun = new Set<StoredRow[]>();
  const place = (parcel: StoredRow[]): void => {
    if (begun.has(parcel)) return;
    begun.add(parcel);
    for (const name of namedBy(parcel, ownerOf(parcel))) {
      const named = holding.get(name);
      if (named) place(named);
    }
    ordered.add(parcel);
  };
  for (const parcel of parcels) place(parcel);
  return [...ordered];
}

/** What its documents are known by. Two salesmen may use the same numbers. */
export const namesOf = (parcel: readonly TableRow[], ownerId: unknown): string[] => [
  ...new Set(parcel.map((row) => nameOf(row, ownerId))),
];

/** The other documents of the salesman that it tells of: the invoices that a receipt pays, the payments that are handed on. */
export function namedBy(parcel: readonly TableRow[], ownerId: unknown): string[] {
  const own = new Set(namesOf(parcel, ownerId));
  const names = parcel
    .filter((row) => !isLog(row))
    .flatMap(({ row, table }) =>
      placesOfNames(table).flatMap(([type, number]) =>
        row[type] && row[number] ? [`${ownerId} ${JSON.stringify([row[type], row[number]])}`] : [],
      ),
    );
  return [...new Set(names)].filter((name) => !own.has(name));
}

const nameOf = (row: TableRow, ownerId: unknown): string => `${ownerId} ${nameOfDocument(row)}`;

const known = new Map<string, (readonly [type: string, number: string])[]>();

/** Where the rows of a table name documents. */
function placesOfNames(table: string): (readonly [type: string, number: string])[] {
  let places = known.get(table);
  if (!places) {
    const { columns = {} } = tableByName(table) ?? {};
    places = Object.keys(columns).flatMap((number) => {
      const type = number.startsWith('_') ? undefined : typeBeside(number, columns);
      return type ? [[type, number] as const] : [];
    });
    known.set(table, places);
  }
  return places;
}

// On their way --------------------------------------------------------------------------------------------------------

/** For each table of a batch, which of its parcels each row belongs to. */
type Numbers = Record<string, number[]>;

/** The parcels as a batch keeps them. */
export function packed(
  parcels: readonly (readonly TableRow[])[],
): Pick<SyncUpdate, 'SyncUpdateData' | 'Parcels'> {
  const numbered = parcels.flatMap((parcel, number) => parcel.map((row) => ({ number, row })));
  const tables = grouped(numbered, ({ row }) => row.table);
  const numbers: Numbers = Object.fromEntries(
    [...tables].map(([table, rows]) => [table, rows.map(({ number }) => number)]),
  );
  return {
    SyncUpdateData: JSON.stringify(contentOf(parcels.flat())),
    Parcels: JSON.stringify(numbers),
  };
}

/** The parcels of a batch, or of a part of its tables. Earlier versions of the app have noted none: there each document stands alone. */
export function unpacked(content: BatchContent, Parcels: string | null): TableRow[][] {
  if (Parcels === null) return documentsIn(content);
  const numbers = JSON.parse(Parcels) as Numbers;
  const order = Object.keys(content).flatMap((table) => numbers[table] ?? []);
  const rows = rowsIn(content).map((row, index) => ({ row, number: order[index]! }));
  const parcels = [...grouped(rows, ({ number }) => number)].sort(([one], [other]) => one - other);
  return parcels.map(([, parcel]) => parcel.map(({ row }) => row));
}

export const parcelsIn = ({ Parcels, SyncUpdateData }: Pick<SyncUpdate, 'SyncUpdateData' | 'Parcels'>) =>
  unpacked(JSON.parse(SyncUpdateData) as BatchContent, Parcels);

// Refused -------------------------------------------------------------------------------------------------------------

/** A row that the company does not want, and why, as a message key. */
export interface RefusedRow {
  TableName: string;
  Id: number;
  messageCode: string;
}

/** Why a document stays here that the company has nothing against. */
export const WAITS_FOR_REFUSED = 'waitsForRefused';

/** The refused document first: it stands for the parcel. Where the company has not said which one that is, what somebody has entered does. */
export function blamedFirst(parcel: readonly TableRow[], refused: readonly RefusedRow[]): TableRow[] {
  const blamed = new Set(refused.map(({ Id, TableName }) => `${TableName.toLowerCase()} ${Id}`));
  const isBlamed = ({ row, table }: TableRow) => blamed.has(`${table.toLowerCase()} ${row.Id}`);
  const documents = [...grouped(parcel, nameOfDocument).values()];
  const first =
    documents.find((rows) => rows.some(isBlamed)) ?? documents.find((rows) => rows.some(isHeader)) ?? [];
  return [...first, ...parcel.filter((row) => !first.includes(row))];
}

/** Whether a row stands for a document that somebody has made. */
export function isHeader({ table }: TableRow): boolean {
  const { document = [], isEntered = false, key = [] } = tableByName(table) ?? {};
  return isEntered && key.join() === document.join();
}

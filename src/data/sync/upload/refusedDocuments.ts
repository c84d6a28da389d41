/** Documents that the company has refused. They stay on the device with the company's reason, and hold up nothing else. */
import type { App } from '../../../app.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { sql } from '../../sql.ts';
import { tableByName } from '../../tables/index.ts';
import { bfrdRefusedDocument, type Maker, type RefusedWork } from '../../tables/sync.ts';
import {
  type BatchContent,
  changeFlags,
  contentOf,
  type DeviceRow,
  documentsIn,
  NOBODY,
  nameOfDocument,
  ownerOfData,
  ROW_REFUSED,
  ROW_WAITING,
  rowsIn,
  settleRows,
  type TableRow,
} from './deviceRows.ts';
import { blamedFirst, isHeader, namesOf, packed, type RefusedRow, WAITS_FOR_REFUSED } from './parcels.ts';
import {
  batchesWith,
  finishBatches,
  getBatch,
  lastBatchIndex,
  REFUSED_DOCUMENT,
  SENT,
  setBatchStatus,
} from './queries.ts';

export interface RefusedDocument extends TableRow {
  /** Why, as a message key. Empty when the company has not said. */
  reason: string;
  /** When it was last made ready for the company, as 17 digits. */
  date: string;
  /** Another device of the salesman has it, or a colleague who had this one has made it. */
  place: 'here' | 'elsewhere' | 'ofColleague';
}

/**
 * The refused documents, each with the row that stands for it: its header, or what there is. What waits with one of them is told as well: the company
 * has none of it. Those of the salesman that lie on other devices the company tells with its data.
 */
export const refusedDocuments = ({ data, device }: App): Promise<RefusedDocument[]> =>
  data.transaction(async (tx) => {
    const present = await ownerOfData(tx);
    const documents: RefusedDocument[] = [];
    for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
      const batch = (await getBatch(tx, id))!;
      const { OwnerID, SyncUpdateDate: date, RefusalCode } = batch;
      const place = (OwnerID ?? present) === present ? 'here' : 'ofColleague';
      for (const [index, row] of standingFor(batch).entries())
        documents.push({ ...row, reason: index > 0 ? WAITS_FOR_REFUSED : (RefusalCode ?? ''), date, place });
    }
    const here = new Set(documents.filter(({ place }) => place === 'here').map(nameAndDate));
    for (const row of await tx.getData(ELSEWHERE, device.getDeviceId())) {
      const told = { table: bfrdRefusedDocument.name, row };
      // This device may have had another name.
      if (!here.has(nameAndDate(told)))
        documents.push({ ...told, reason: row.RefusalCode, date: row.VouDate ?? '', place: 'elsewhere' });
    }
    return documents;
  });

/** Two devices may have used one number for different documents. */
function nameAndDate(document: TableRow): string {
  const number = tableByName(document.table)?.document.at(-1) ?? '';
  return `${nameOfDocument(document)} ${document.row[number.replace(/Number$/, 'Date')]}`;
}

const ELSEWHERE = sql<RefusedWork & DeviceRow, [deviceId: string]>`
  SELECT * FROM bfrdRefusedDocument WHERE DeviceID <> ? ORDER BY Id`;

/** For each document of a refused batch a row: first that which was refused, then those that wait with it. */
function standingFor({ SyncUpdateData }: { SyncUpdateData: string }): TableRow[] {
  const [first, ...others] = documentsIn(JSON.parse(SyncUpdateData) as BatchContent);
  if (!first) return [];
  return [first.find(isHeader) ?? first[0]!, ...others.flatMap((rows) => rows.find(isNumbered) ?? [])];
}

/** What else was saved with it is no document of its own. */
const isNumbered = (row: TableRow): boolean => isHeader(row) && numberOf(row.row) !== undefined;

export async function countDocuments(tx: Transaction, batches: readonly string[]): Promise<number> {
  let count = 0;
  for (const id of batches) count += standingFor((await getBatch(tx, id))!).length;
  return count;
}

/** Keeps a parcel that was not taken, with the reason. The document that stands for it comes first. */
export async function layAside(
  { core }: App,
  tx: Transaction,
  parcel: readonly TableRow[],
  { maker, reason, refused = [] }: { maker: Maker; reason: string; refused?: readonly RefusedRow[] },
): Promise<void> {
  const ordered = blamedFirst(parcel, refused);
  await tx.insertData({
    sysSyncUpdate: [
      {
        SyncUpdateID: crypto.randomUUID(),
        ...packed([ordered]),
        SyncUpdateStatusID: REFUSED_DOCUMENT,
        SyncUpdateDate: toTolkaString(core.getDate()),
        SyncUpdateIndex: (await lastBatchIndex(tx)) + 1,
        ...maker,
        RefusalCode: reason,
        LastPosting: null,
        Part: null,
      },
    ],
  });
  // What was never sent the company cannot have stored.
  await settleRows(tx, contentOf(ordered), ROW_REFUSED, reason === WAITS_FOR_REFUSED ? NOBODY : maker);
}

/** A parcel that was laid aside. */
interface Refusal {
  id: string;
  /** Of its documents. */
  names: string[];
  /** The company has nothing against it, but against what it names. */
  waits: boolean;
  /** It was made before the database was lost, and exists nowhere else. */
  isLost: boolean;
}

export async function readRefusals(tx: Transaction): Promise<Refusal[]> {
  const refusals: Refusal[] = [];
  for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
    const { OwnerID, RefusalCode, SyncUpdateData, SyncUpdateIndex } = (await getBatch(tx, id))!;
    refusals.push({
      id,
      names: namesOf(rowsIn(JSON.parse(SyncUpdateData) as BatchContent), OwnerID),
      waits: RefusalCode === WAITS_FOR_REFUSED,
      isLost: SyncUpdateIndex <= 0,
    });
  }
  return refusals;
}

/** Lets the next upload send the refused documents again, as they are now. */
export async function releaseRefused(tx: Transaction): Promise<void> {
  for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
    const { SyncUpdateIndex } = (await getBatch(tx, id))!;
    // What a lost database held exists nowhere else.
    if (SyncUpdateIndex <= 0) await setBatchStatus(tx, id, SENT);
    else await finishBatches(tx, [id]);
  }
  await changeFlags(tx, ROW_REFUSED, ROW_WAITING);
}

const EARLIER_WORK = sql<{ SyncUpdateData: string }>`
  SELECT SyncUpdateData FROM sysSyncUpdate WHERE SyncUpdateIndex <= 0 AND SyncUpdateStatusID <> 3`;
const KIND = sql<{ VouTypeCode: string }, [type: number]>`
  SELECT VouTypeCode FROM bfrdOwnerVou WHERE VouTypeID = ?`;

/**
 * Called after a download. A document that the company refused before the database was lost exists here alone: the company does
 * not count its number as taken. It must not be given out again, or the two would take each other's place.
 */
export async function keepNumbers({ tolka }: App, tx: Transaction): Promise<void> {
  for (const { SyncUpdateData } of await tx.getData(EARLIER_WORK)) {
    for (const { row } of rowsIn(JSON.parse(SyncUpdateData) as BatchContent)) {
      const { type = 0, serial = 0 } = numberOf(row) ?? {};
      const kind = await tx.getRecord(KIND, type);
      const numbered = kind ? await tolka.getOwnerVou(tx, kind.VouTypeCode) : undefined;
      if (numbered?.ok && numbered.vou.CurrentSerial <= serial)
        await tolka.incOwnerVou(tx, { ...numbered.vou, CurrentSerial: serial });
    }
  }
}

/** A numbered document names its kind and its serial alike: `InvoiceType` and `InvoiceSerial`. */
function numberOf(row: DeviceRow): { type: number; serial: number } | undefined {
  for (const column of Object.keys(row)) {
    const type = row[column.replace(/Serial$/, 'Type')];
    if (column.endsWith('Serial') && type) return { type: Number(type), serial: Number(row[column]) };
  }
  return undefined;
}

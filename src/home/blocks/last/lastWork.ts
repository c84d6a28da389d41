/** What was last done with a customer: as the company told it, or as it was done on this device since. */
import { toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { readObject } from '../../../base/encodings.ts';
import { ARE_GOODS_BACK } from '../../../core/product/countedSales.ts';
import {
  type CustomerDashboard,
  LAST_DOCUMENTS,
  LAST_VISIT,
} from '../../../core/product/customerDashboard.ts';
import { sql } from '../../../data/sql.ts';

export type DocumentKind = (typeof LAST_DOCUMENTS)[number]['kind'];

/** A document of this device. */
export interface MadeDocument {
  kind: DocumentKind;
  type: number;
  number: string;
  date: string;
}

export interface LastDocument {
  /** That of its row: `lastInvoice`. */
  key: `last${DocumentKind}`;
  kind: DocumentKind;
  number: string;
  date: string;
  /** By which the company finds it. */
  id?: number;
  /** Its type, where this device has it. */
  type?: number;
}

/** The newest one of each kind. Quotations are stored as orders. */
const NEWEST = (
  [
    ['Invoice', 'Invoice', 'Invoice', 'TRUE'],
    ['Order', 'Order', 'Order', 'OrderType = 1'],
    ['Collection', 'Receipt', 'Receipt', 'TRUE'],
    ['Distribution', 'Distribution', 'Dist', 'DistType = 16'],
    ['Return', 'Return', 'Return', ARE_GOODS_BACK],
  ] as const
).map(
  ([
    kind,
    table,
    start,
    condition,
  ]) => `SELECT '${kind}' AS kind, ${start}Type AS type, ${start}Number AS number, MAX(${start}Date) AS date
    FROM bfru${table}Header h WHERE CustomerID = ?1 AND ${start}StatusID <> 'C' AND ${condition} HAVING COUNT(*) > 0`,
);
export const MADE = sql<MadeDocument, [customerId: number]>`${NEWEST.join(' UNION ALL ')}`;

/** With the parameters of its indicator the company chooses what is shown; without any, all of it. */
function isShown(params: Record<string, unknown>, kind: string): boolean {
  return Object.keys(params).length === 0 || Number(params[`Last${kind}`]) === 1;
}

export interface LastWork {
  visit?: { date: string; ownerId: number };
  documents: LastDocument[];
}

export function lastWork(
  told: CustomerDashboard,
  made: readonly MadeDocument[],
  ParamJson: string | null | undefined,
): LastWork {
  const params = readObject(ParamJson);
  const dateOf = (key: string): string => {
    const date = toTolkaDate(told[key] as string | Date | undefined);
    return date ? toTolkaString(date) : '';
  };
  const visit = isShown(params, 'Visit') && dateOf(LAST_VISIT.date);
  const documents = LAST_DOCUMENTS.flatMap((keys): LastDocument[] => {
    const { kind } = keys;
    const newest = made.find((one) => one.kind === kind);
    const date = dateOf(keys.date);
    if (!isShown(params, kind) || !(newest || date)) return [];
    const head = { key: `last${kind}`, kind } as const;
    // What the company has got of this device is still on it, and opens without a network.
    if (newest && newest.date >= date) return [{ ...head, ...newest }];
    const id = Number(told[keys.id]);
    return [{ ...head, number: String(told[keys.number] ?? ''), date, ...(id > 0 && { id }) }];
  });
  return { documents, ...(visit && { visit: { date: visit, ownerId: Number(told[LAST_VISIT.owner]) } }) };
}

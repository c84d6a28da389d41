/** Which pictures belong to saved documents. All others may still be given up. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { tables } from '../../data/tables/index.ts';

/** How tables of documents name their pictures. */
const COLUMNS = ['PictureID', 'ImageGuid'];
const QUERIES = tables.flatMap(({ columns, name }) =>
  COLUMNS.filter((column) => name.startsWith('bfru') && column in columns).map(
    (column) => `SELECT ${column} AS id FROM ${name} WHERE ${column} = ?1`,
  ),
);
const SHOWN = sql<{ id: string }, [pictureId: string]>`${QUERIES.join(' UNION ALL ')} LIMIT 1`;

export const isShown = async (tx: Transaction, pictureId: string): Promise<boolean> =>
  (await tx.getRecord(SHOWN, pictureId)) !== undefined;

/** Documents that the company has refused. They stay on the device with the company's reason, and hold up nothing else. */
import type { App } from '../../../app.ts';
import type { Transaction } from '../../database/types.ts';
import { tableByName } from '../../tables/index.ts';
import { changeFlags, REFUSED, WAITING } from './deviceRows.ts';
import { type BatchContent, rowsIn, type TableRow } from './documents.ts';
import { batchesWith, finishBatches, getBatch, REFUSED_DOCUMENT, SENT, setBatchStatus } from './queries.ts';

export interface RefusedDocument extends TableRow {
  /** Why, as a message key. Empty when the company has not said. */
  reason: string;
  /** When it was last made ready for the company, as 17 digits. */
  date: string;
}

/** Each with the row that stands for it: its header, or what there is. */
export const refusedDocuments = ({ data }: App): Promise<RefusedDocument[]> =>
  data.transaction(async (tx) => {
    const documents: RefusedDocument[] = [];
    for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
      const { SyncUpdateData, SyncUpdateDate, RefusalCode } = (await getBatch(tx, id))!;
      const rows = rowsIn(JSON.parse(SyncUpdateData) as BatchContent);
      const row = rows.find(isHeader) ?? rows[0];
      if (row) documents.push({ ...row, reason: RefusalCode ?? '', date: SyncUpdateDate });
    }
    return documents;
  });

function isHeader({ table }: TableRow): boolean {
  const { key = [], document = [] } = tableByName(table) ?? {};
  return key.join() === document.join();
}

/** The next upload sends them again, as they are now. */
export async function releaseRefused(tx: Transaction): Promise<void> {
  for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
    const { SyncUpdateIndex } = (await getBatch(tx, id))!;
    // What a lost database held exists nowhere else.
    if (SyncUpdateIndex <= 0) await setBatchStatus(tx, id, SENT);
    else await finishBatches(tx, [id]);
  }
  await changeFlags(tx, REFUSED, WAITING);
}

/** Documents that the company has refused. They stay on the device with the company's reason, and hold up nothing else. */
import type { App } from '../../../app.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { tableByName } from '../../tables/index.ts';
import type { Maker } from '../../tables/sync.ts';
import { changeFlags, REFUSED, settleRows, WAITING } from './deviceRows.ts';
import { type BatchContent, contentOf, rowsIn, type TableRow } from './documents.ts';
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

/** Keeps a document that was not taken, with the company's reason. */
export async function layAside(
  { core }: App,
  tx: Transaction,
  document: readonly TableRow[],
  { maker, reason }: { maker: Maker; reason: string },
): Promise<void> {
  const content = contentOf(document);
  await tx.insertData({
    sysSyncUpdate: [
      {
        SyncUpdateID: crypto.randomUUID(),
        SyncUpdateData: JSON.stringify(content),
        SyncUpdateStatusID: REFUSED_DOCUMENT,
        SyncUpdateDate: toTolkaString(core.getDate()),
        SyncUpdateIndex: (await lastBatchIndex(tx)) + 1,
        ...maker,
        RefusalCode: reason,
      },
    ],
  });
  await settleRows(tx, content, REFUSED, maker);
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

/**
 * One group of the company's data is taken anew in the middle of the day, such as what is offered between two vans. The
 * company decides which tables a group has. What was done on the device goes out first.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../database/Transaction.ts';
import { type Done, done, endedBy, failed, showStep } from '../outcomes.ts';
import type { SqlValue } from '../sql.ts';
import { Scope } from '../tables/sync.ts';
import { fetchBytes, parseReply, postRequest, refused } from './companyService.ts';
import { textOf } from './compressed.ts';
import { emptied, keepingDates } from './dataStream.ts';
import { failedBy } from './failures.ts';
import { readRules } from './masterData.ts';
import { nameOwners, refuseFaultyData } from './queries.ts';
import { runScope } from './runScope.ts';

export interface PartialDownload {
  /** 2 for exceptions, 4 for the stock that goes from van to van or is loaded automatically. */
  SynchBatchID: number;
  /** 1 refreshes pictures and files as well. */
  IncludeMedia?: number;
  /** 1 sends the pictures that wait, before. */
  uploadImage?: number;
}

/** The setting that says that the van's stock has to be taken anew. A whole download brings it as well. */
export const STOCK_IS_OLD = 'IsStockTransfareSyncFinished';

/** Table → the names of its columns, and its rows as bare values. */
type Tables = Record<string, { fields: string[]; data: SqlValue[][] }>;

const FIELDS = { standard: ['dbVersion', 'CompanyID', 'OwnerID'] } as const;

/**
 * Takes a group of tables anew. Nothing else may be sent before its end: the company would have it, and the data that come would
 * not.
 */
export async function startPartialDownload(app: App, options: PartialDownload): Promise<Done> {
  const { core, sales, sync } = app;
  const sent = await runScope(app, Scope.Upload, { uploadImage: options.uploadImage ?? 0 });
  if (!sent.ok) return sent;
  return showStep(app, 'Downloading', async () => {
    const settled = await sales.settleCancellations();
    if (!settled.ok) return settled;
    const fetched = await fetchTables(app, options.SynchBatchID);
    if (!fetched.ok) return fetched;
    const replaced = await insertPartialDownloadData(app, fetched.tables);
    if (!replaced.ok || options.IncludeMedia !== 1) return replaced;
    core.setSetting('SyncIncludeMedia', 1);
    return sync.downloadMedia();
  });
}

async function fetchTables(
  app: App,
  BatchID: number,
): Promise<{ ok: true; tables: Tables } | (Done & { ok: false })> {
  const connected = await app.sync.connect();
  if (!connected.ok) return endedBy(connected);
  const fields = { BatchID, syncGuid: crypto.randomUUID() };
  const prepared = await postRequest(app, 'StartPartialDownload', fields, FIELDS);
  if (!prepared.ok) {
    app.sync.insertSyncException({
      HHExceptionFunction: 'startPartialDownload',
      HHExceptionMessage: '/TolkaService.svc/StartPartialDownload',
      HHExceptionTrack: 'InvalidConnection',
    });
    return failed('InvalidConnection');
  }
  const refusal = parseReply(prepared.text);
  if (refusal) return failed(refused(refusal).message);

  const ZipFilePath = prepared.text.trim().replaceAll('\\', '/');
  const answer = await fetchBytes(app, 'GetPartialDownloadData', { ZipFilePath }, FIELDS);
  const reply = answer.ok ? parseReply<{ m_StringValue: string }>(textOf(answer.bytes)) : undefined;
  if (reply?.success === false) return failed(refused(reply).message);
  const tables = parseReply<Tables>(reply?.m_StringValue ?? '');
  return tables ? { ok: true, tables } : failed('InvalidConnection');
}

/** Puts the tables in the place of those in use, all or nothing. */
async function insertPartialDownloadData(app: App, tables: Tables): Promise<Done> {
  try {
    await app.data.transaction(async (tx) => {
      // A part fits into data of the same salesman and company only. It may bring the rows that tell whose they are.
      await refuseFaultyData(app, tx);
      await keepingDates(tx, async () => {
        for (const [table, { fields, data }] of Object.entries(tables)) {
          const insert = await emptied(tx, table, fields);
          if (data.length > 0) await tx.executeEach(insert, data);
        }
      });
      await refuseFaultyData(app, tx);
      await nameOwners(app, tx);
      await adopt(app, tx, Object.keys(tables));
    });
    await app.data.sealSecrets();
    app.core.onPanelChange('download', { backName: 'partialDownload' });
    return done;
  } catch (error) {
    return failedBy(app, 'insertPartialDownloadData', error, 'InvalidDownload');
  }
}

/** What the app derives from these tables, or keeps in memory. */
async function adopt(app: App, tx: Transaction, tables: readonly string[]): Promise<void> {
  const { core, tolka } = app;
  await readRules(app, tx);
  await tolka.countWaitingWork(tx, tables);
  const isVisiting = core.getIntSetting('VisitCustomerID', 0) !== 0;
  if (tables.includes('bfrdCustomer') && !isVisiting) await tolka.updateCustomerRouteAfterSync(tx);
}

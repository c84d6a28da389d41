/**
 * The older way to the company, chosen by its setting `MobileSynchMechanism`: everything that waits goes out at once, and
 * then the company takes it over in procedures, which the device asks for one after another. What a procedure has taken is
 * uploaded, and documents that it names as refused are laid aside; the rest waits for the next run.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { toTolkaDate } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { type Done, done, endedBy, failed, percentOf } from '../../outcomes.ts';
import type { UserLog } from '../../tables/activityLog.ts';
import type { Maker } from '../../tables/sync.ts';
import { parseReply, postRequest, refused, STREAM_TIMEOUT, SYNC_FIELDS } from '../companyService.ts';
import { waitForJob } from '../jobs.ts';
import {
  type BatchContent,
  contentOf,
  documentsIn,
  lastPosting,
  makerOf,
  markRows,
  presentMaker,
  ROW_UPLOADED,
  ROW_WAITING,
  rowsIn,
  settlePostings,
  settleRows,
  type TableRow,
} from './deviceRows.ts';
import { layAside } from './refusedDocuments.ts';
import {
  countRefused,
  releaseBatches,
  settleSentBatches,
  type UploadEnd,
  waitingDocuments,
} from './uploadBatches.ts';
import { sendPackage } from './uploadPackages.ts';

/** A procedure as the company writes it: its name, and the tables that it takes. */
type Procedure = readonly [name: string, ...tables: string[]];

export const uploadByProcedures = (app: App): Promise<UploadEnd> =>
  countRefused(app, async () => {
    const { data, platform, sync } = app;
    // The company may have chosen this way only now.
    const settled = await settleSentBatches(app);
    if (!settled.ok) return settled;
    const packages = await data.transaction((tx) => packWaiting(app, tx));
    await sync.batchCopies.align();
    if (packages.length === 0) return done;
    const connected = await sync.connect({ silent: true });
    if (!connected.ok) return endedBy(connected);

    for (const work of packages) {
      const sent = await (platform.storage.hasFiles ? asPackage : asStream)(app, work);
      if (!sent.ok) return sent;
      const finished = await finishUpload(app, work, sent.procedures);
      await sync.batchCopies.align();
      if (!finished.ok) return finished;
    }
    return done;
  });

/** The work of one salesman on one device. */
interface Work {
  maker: Maker;
  content: BatchContent;
  /** The last posting when it was packed. */
  posted: number;
}

const namesOf = ({ OwnerID, DeviceID }: Maker) => ({ ownerId: OwnerID, deviceId: DeviceID });

/** What the company does not have. */
async function packWaiting(app: App, tx: Transaction): Promise<Work[]> {
  await releaseBatches(tx);
  const present = await presentMaker(app, tx);
  const documents = await waitingDocuments(tx, present);
  const packages: Work[] = [];
  for (const own of grouped(documents, (one) => JSON.stringify(makerOf(one, present))).values()) {
    const maker = makerOf(own[0]!, present);
    const rows = own.flat();
    // From here on the company may have them, whatever becomes of this run: so what is deleted now has to be told.
    await markRows(tx, rows, ROW_WAITING, maker);
    packages.push({ maker, content: contentOf(rows), posted: await lastPosting(tx) });
  }
  return packages;
}

// Sending -------------------------------------------------------------------------------------------------------------

type Sent = { ok: true; procedures: Procedure[] } | (Done & { ok: false });

async function asPackage(app: App, { maker, content }: Work): Promise<Sent> {
  const taken = await sendPackage(app, content, namesOf(maker));
  return taken.ok ? { ok: true, procedures: proceduresIn(taken.reply.UploadedTables ?? []) } : taken;
}

/** A browser without private file storage sends the same as text. */
async function asStream(app: App, { maker, content }: Work): Promise<Sent> {
  const fields = { ...namesOf(maker), uploadData: streamOf(content) };
  const answer = await postRequest(app, 'FullUploadJS', fields, {
    timeout: STREAM_TIMEOUT,
    standard: SYNC_FIELDS,
  });
  if (!answer.ok) return failed('ServerNotAvailable');
  const reply = parseReply(answer.text);
  return reply
    ? failed(refused(reply).message)
    : { ok: true, procedures: proceduresIn(answer.text.split(',')) };
}

const proceduresIn = (entries: readonly string[]): Procedure[] =>
  entries.filter((entry) => entry.trim()).map((entry) => entry.trim().split(/\s+/) as [string, ...string[]]);

const SEPARATOR = '~';
/** Looks the same, and separates nothing. */
const TILDE = '∼';

/** The work as text: each table as its name, its columns, how many rows and columns there are, and the values row by row. */
export const streamOf = (content: BatchContent): string =>
  Object.entries(content)
    .flatMap(([table, { f, d }]) => [table, f.join(','), d.length, f.length, ...d.flat()])
    .map((field) => String(field ?? '').replaceAll(SEPARATOR, TILDE))
    .join(SEPARATOR);

// Taking over ---------------------------------------------------------------------------------------------------------

/** A row of a document that a procedure has left out, and why, as a message key. */
interface RefusedRow {
  TableName: string;
  Id: number;
  messageCode: string;
}

async function finishUpload(app: App, work: Work, procedures: readonly Procedure[]): Promise<Done> {
  const { core, data, sync } = app;
  for (const [index, [spName, ...tables]] of procedures.entries()) {
    if (sync.isStopped) return { ok: false };
    core.setMask('syncUploadFinish', [percentOf(index, procedures.length)]);
    const isLastSP = index === procedures.length - 1 ? 1 : 0;
    const fields = { ...namesOf(work.maker), spName, syncGuid: crypto.randomUUID(), isLastSP };
    const taken = await waitForJob<{ RefusedRows?: RefusedRow[] }>(app, {
      operation: 'SyncUploadFinish',
      fields,
      every: 1_000,
      mask: 'syncUploadFinish',
    });
    if (!taken.ok) return taken;
    const names = tables.map((table) => table.toLowerCase());
    const content = Object.fromEntries(
      Object.entries(work.content).filter(([table]) => names.includes(table.toLowerCase())),
    );
    if (!(await hasWholeLog(app, content, work.maker))) return failed('missingSyncData');
    const refused = taken.reply.RefusedRows ?? [];
    await data.transaction((tx) => settleProcedure(app, tx, { ...work, content }, refused));
  }
  return done;
}

async function settleProcedure(
  app: App,
  tx: Transaction,
  { maker, content, posted }: Work,
  refused: readonly RefusedRow[],
): Promise<void> {
  const nameOf = (table: string, id: number) => `${table.toLowerCase()} ${id}`;
  const reasons = new Map(
    refused.map(({ TableName, Id, messageCode }) => [nameOf(TableName, Id), messageCode]),
  );
  const taken: TableRow[] = [];
  for (const document of documentsIn(content)) {
    const [reason] = document.flatMap(({ table, row }) => reasons.get(nameOf(table, row.Id)) ?? []);
    if (reason === undefined) taken.push(...document);
    else await layAside(app, tx, document, { maker, reason });
  }
  await settleRows(tx, contentOf(taken), ROW_UPLOADED, maker);
  await settlePostings(tx, contentOf(taken), posted, maker);
}

/** The company may want its copy of the activity log compared: it tells the date of the last step that it has. */
async function hasWholeLog(app: App, taken: BatchContent, { OwnerID: ownerId }: Maker): Promise<boolean> {
  const log = rowsIn(taken).filter(({ table }) => table.toLowerCase() === 'bfruhhuserlog');
  if (log.length === 0 || app.tolka.getSetting('CheckSyncData', 0) !== 1) return true;
  const options = { timeout: STREAM_TIMEOUT, standard: SYNC_FIELDS };
  const answer = await postRequest(app, 'GetLastDateAfterEachSync', { ownerId }, options);
  const known = answer.ok ? answer.text.trim() : '';
  const dates = log.map(({ row }) => String((row as Partial<UserLog>).HHLogDate));
  return toTolkaDate(known) !== undefined && dates.every((date) => date <= known);
}

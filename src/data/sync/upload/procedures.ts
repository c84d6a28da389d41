/**
 * The older way to the company, chosen by its setting `MobileSynchMechanism`: everything that waits goes out at once, and
 * then the company takes it over in procedures, which the device asks for one after another. What a procedure has taken is
 * uploaded; the rest waits for the next run.
 */
import type { App } from '../../../app.ts';
import { toTolkaDate } from '../../../base/dates.ts';
import type { Transaction } from '../../database/types.ts';
import type { UserLog } from '../../tables/activityLog.ts';
import { parseReply, post, refused, STREAM_TIMEOUT, SYNC_FIELDS } from '../companyService.ts';
import { waitForJob } from '../jobs.ts';
import { type Done, done, endedBy, failed } from '../outcomes.ts';
import { percentOf } from '../progress.ts';
import { releaseBatches } from './batches.ts';
import {
  markRows,
  openRows,
  ownerOfData,
  replaceDeletedRows,
  settleRows,
  UPLOADED,
  WAITING,
} from './deviceRows.ts';
import { type BatchContent, contentOf, grouped, nameOfDocument, ownerOf, rowsIn } from './documents.ts';
import { sendPackage } from './packages.ts';
import { releaseRefused } from './refused.ts';
import { settleSentBatches, type UploadEnd } from './upload.ts';

/** As the company writes it: its name, and the tables that it takes. */
type Procedure = readonly [name: string, ...tables: string[]];

export async function uploadByProcedures(app: App): Promise<UploadEnd> {
  const { data, platform, sync } = app;
  // The company may have chosen this way only now.
  const settled = await settleSentBatches(app);
  if (!settled.ok) return settled;
  const packed = await data.transaction(packWaiting);
  await sync.batchCopies.align();
  if (packed.size === 0) return allTaken;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return endedBy(connected);

  for (const [ownerId, content] of packed) {
    const sent = await (platform.storage.hasFiles ? asPackage : asStream)(app, content, ownerId);
    if (!sent.ok) return sent;
    const finished = await finishUpload(app, content, ownerId, sent.procedures);
    if (!finished.ok) return finished;
  }
  return allTaken;
}

/** A procedure takes all or nothing. */
const allTaken: UploadEnd = { ok: true, refused: 0 };

/** What the company does not have, by the salesman whose work it is. */
async function packWaiting(tx: Transaction): Promise<Map<number, BatchContent>> {
  await releaseBatches(tx);
  await releaseRefused(tx);
  await replaceDeletedRows(tx);
  const present = await ownerOfData(tx);
  const documents = [...grouped(await openRows(tx), nameOfDocument).values()];
  const packed = new Map<number, BatchContent>();
  for (const own of grouped(documents, (document) => String(ownerOf(document) ?? present)).values()) {
    const ownerId = ownerOf(own[0]!) ?? present;
    const rows = own.flat();
    // From here on the company may have them, whatever becomes of this run: so what is deleted now has to be told.
    await markRows(tx, rows, WAITING, ownerId);
    packed.set(ownerId, contentOf(rows));
  }
  return packed;
}

// Sending -------------------------------------------------------------------------------------------------------------

type Sent = { ok: true; procedures: Procedure[] } | (Done & { ok: false });

async function asPackage(app: App, content: BatchContent, ownerId: number): Promise<Sent> {
  const taken = await sendPackage(app, content, ownerId);
  return taken.ok ? { ok: true, procedures: proceduresIn(taken.reply.UploadedTables ?? []) } : taken;
}

/** A browser without private file storage sends the same as text. */
async function asStream(app: App, content: BatchContent, ownerId: number): Promise<Sent> {
  const fields = { ownerId, uploadData: streamOf(content) };
  const answer = await post(app, 'FullUploadJS', fields, { timeout: STREAM_TIMEOUT, standard: SYNC_FIELDS });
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

/** Each table as its name, its columns, how many rows and columns there are, and the values row by row. */
export const streamOf = (content: BatchContent): string =>
  Object.entries(content)
    .flatMap(([table, { f, d }]) => [table, f.join(','), d.length, f.length, ...d.flat()])
    .map((field) => String(field ?? '').replaceAll(SEPARATOR, TILDE))
    .join(SEPARATOR);

// Taking over ---------------------------------------------------------------------------------------------------------

async function finishUpload(
  app: App,
  content: BatchContent,
  ownerId: number,
  procedures: readonly Procedure[],
): Promise<Done> {
  const { core, data, sync } = app;
  for (const [index, [spName, ...tables]] of procedures.entries()) {
    if (sync.isStopped) return { ok: false };
    core.setMask('syncUploadFinish', [percentOf(index, procedures.length)]);
    const isLastSP = index === procedures.length - 1 ? 1 : 0;
    const fields = { ownerId, spName, syncGuid: crypto.randomUUID(), isLastSP };
    const taken = await waitForJob(app, {
      operation: 'SyncUploadFinish',
      fields,
      every: 1_000,
      mask: 'syncUploadFinish',
    });
    if (!taken.ok) return taken;
    const names = tables.map((table) => table.toLowerCase());
    const own = Object.entries(content).filter(([table]) => names.includes(table.toLowerCase()));
    if (!(await hasWholeLog(app, Object.fromEntries(own), ownerId))) return failed('missingSyncData');
    await data.transaction((tx) => settleRows(tx, Object.fromEntries(own), UPLOADED, ownerId));
  }
  return done;
}

/** The company may want its copy of the activity log compared: it tells the date of the last step that it has. */
async function hasWholeLog(app: App, taken: BatchContent, ownerId: number): Promise<boolean> {
  const log = rowsIn(taken).filter(({ table }) => table.toLowerCase() === 'bfruhhuserlog');
  if (log.length === 0 || app.tolka.getSetting('CheckSyncData', 0) !== 1) return true;
  const options = { timeout: STREAM_TIMEOUT, standard: SYNC_FIELDS };
  const answer = await post(app, 'GetLastDateAfterEachSync', { ownerId }, options);
  const known = answer.ok ? answer.text.trim() : '';
  const dates = log.map(({ row }) => String((row as Partial<UserLog>).HHLogDate));
  return toTolkaDate(known) !== undefined && dates.every((date) => date <= known);
}

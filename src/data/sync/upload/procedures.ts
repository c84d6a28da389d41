/**
 * The older way to the company, chosen by its setting `MobileSynchMechanism`: everything that waits goes out at once, and
 * then the company takes it over in procedures, which the device asks for one after another. What a procedure has taken is
 * uploaded, and parcels that it names as refused are laid aside; the rest waits for the next run. The company hears which rows belong
 * together, since it takes them together or not at all.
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
import { namedBy, namesOf, packed, type RefusedRow, unpacked } from './parcels.ts';
import { layAside } from './refusedDocuments.ts';
import {
  countRefused,
  releaseBatches,
  settleSentBatches,
  type UploadEnd,
  waitingParcels,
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
    // What names something that waits itself comes after it, once that is settled.
    for (let before = Number.POSITIVE_INFINITY; ; ) {
      const { later, packages } = await data.transaction((tx) => packWaiting(app, tx));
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
      if (later === 0 || later >= before) return done;
      before = later;
    }
  });

/** The work of one salesman on one device. */
interface Work {
  maker: Maker;
  content: BatchContent;
  /** Which of its rows belong together, as `unpacked` reads it. */
  parcels: string;
  /** The last posting when it was packed. */
  posted: number;
}

const fieldsOf = ({ OwnerID, DeviceID }: Maker) => ({ ownerId: OwnerID, deviceId: DeviceID });

/** What the company does not have, and how many parcels have to wait for others. */
async function packWaiting(app: App, tx: Transaction): Promise<{ packages: Work[]; later: number }> {
  await releaseBatches(tx);
  const present = await presentMaker(app, tx);
  const waiting = await waitingParcels(app, tx, present);
  const names = new Set(waiting.flatMap((parcel) => namesOf(parcel, makerOf(parcel, present).OwnerID)));
  const free = waiting.filter(
    (parcel) => !namedBy(parcel, makerOf(parcel, present).OwnerID).some((name) => names.has(name)),
  );
  // Those that name each other would wait for ever.
  const ready = free.length > 0 ? free : waiting;
  const packages: Work[] = [];
  for (const own of grouped(ready, (one) => JSON.stringify(makerOf(one, present))).values()) {
    const maker = makerOf(own[0]!, present);
    // From here on the company may have them, whatever becomes of this run: so what is deleted now has to be told.
    await markRows(tx, own.flat(), ROW_WAITING, maker);
    const { Parcels, SyncUpdateData } = packed(own);
    packages.push({
      maker,
      content: JSON.parse(SyncUpdateData),
      parcels: Parcels!,
      posted: await lastPosting(tx),
    });
  }
  return { packages, later: waiting.length - ready.length };
}

// Sending -------------------------------------------------------------------------------------------------------------

type Sent = { ok: true; procedures: Procedure[] } | (Done & { ok: false });

async function asPackage(app: App, { maker, content, parcels }: Work): Promise<Sent> {
  const taken = await sendPackage(app, content, { ...fieldsOf(maker), parcels });
  return taken.ok ? { ok: true, procedures: proceduresIn(taken.reply.UploadedTables ?? []) } : taken;
}

/** A browser without private file storage sends the same as text. */
async function asStream(app: App, { maker, content, parcels }: Work): Promise<Sent> {
  const fields = { ...fieldsOf(maker), parcels, uploadData: streamOf(content) };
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

async function finishUpload(app: App, work: Work, procedures: readonly Procedure[]): Promise<Done> {
  const { core, data, sync } = app;
  for (const [index, [spName, ...tables]] of procedures.entries()) {
    if (sync.isStopped) return { ok: false };
    core.setMask('syncUploadFinish', [percentOf(index, procedures.length)]);
    const isLastSP = index === procedures.length - 1 ? 1 : 0;
    const fields = { ...fieldsOf(work.maker), spName, syncGuid: crypto.randomUUID(), isLastSP };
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
  { maker, content, parcels, posted }: Work,
  refused: readonly RefusedRow[],
): Promise<void> {
  const nameOf = (table: string, id: number) => `${table.toLowerCase()} ${id}`;
  const reasons = new Map(
    refused.map(({ TableName, Id, messageCode }) => [nameOf(TableName, Id), messageCode]),
  );
  const taken: TableRow[] = [];
  for (const parcel of unpacked(content, parcels)) {
    const [reason] = parcel.flatMap(({ table, row }) => reasons.get(nameOf(table, row.Id)) ?? []);
    if (reason === undefined) taken.push(...parcel);
    else await layAside(app, tx, parcel, { maker, reason, refused });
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

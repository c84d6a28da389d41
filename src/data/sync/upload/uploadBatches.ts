/**
 * Work made on the device travels in batches, one after another, each until the company has confirmed it.
 *
 * Whether a batch arrived is never guessed: one that was on its way when the connection or the app ended is asked for
 * before it is sent again, and nothing newer leaves the device before it is settled. So the company always ends with the
 * last state of a document, in whatever order answers are lost or late.
 *
 * A batch is the JSON text of `{ table: { f: columns, d: rows } }`, bounded so that a bad connection can carry it; what was saved
 * together is never cut in two (`parcels.ts`). It is stored and its rows are marked in one transaction: whenever the app is stopped, a row either still
 * waits or lies in a stored batch. As long as a batch has not been sent it is only a second copy of work that may go on
 * changing: the next upload makes it anew. From the moment it is sent it stays as it is until the company has confirmed it.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { timeToSend } from '../../device/files.ts';
import { type Done, done, endedBy, failed, percentOf, type Reply, showStep } from '../../outcomes.ts';
import type { Maker, SyncUpdate } from '../../tables/sync.ts';
import { outcomeOf, parseReply, postRequest, type ServiceAnswer } from '../companyService.ts';
import { failedBy } from '../failures.ts';
import {
  changeFlags,
  forgetUnknownRows,
  lastPosting,
  makerOf,
  markRows,
  NOBODY,
  nameOfRow,
  openRows,
  presentMaker,
  ROW_IN_BATCH,
  ROW_REFUSED,
  ROW_UPLOADED,
  ROW_WAITING,
  replaceDeletedRows,
  type StoredRow,
  settleBatch,
  type TableRow,
  withoutGone,
} from './deviceRows.ts';
import {
  blamedFirst,
  namedBy,
  namesOf,
  packed,
  parcelsIn,
  parcelsOf,
  type RefusedRow,
  WAITS_FOR_REFUSED,
} from './parcels.ts';
import {
  batchesWith,
  CREATED,
  EMPTY,
  finishBatches,
  getBatch,
  lastBatchIndex,
  REFUSED_DOCUMENT,
  SENT,
  sentBatches,
  setBatchStatus,
} from './queries.ts';
import { countDocuments, layAside, readRefusals } from './refusedDocuments.ts';

/**
 * How many documents the company has refused in this upload, if nothing else went wrong. What it refused before and was not offered
 * again does not count.
 */
export type UploadEnd = { ok: true; refused: number } | (Done & { ok: false });

export const uploadBatches = (app: App): Promise<UploadEnd> =>
  countRefused(app, () => app.sync.InsertUploadRecords());

export async function countRefused({ data }: App, send: () => Promise<Done>): Promise<UploadEnd> {
  const refusedBefore = new Set(await data.transaction((tx) => batchesWith(tx, REFUSED_DOCUMENT)));
  const sent = await send();
  if (!sent.ok) return sent;
  const refused = await data.transaction(async (tx) => {
    const all = await batchesWith(tx, REFUSED_DOCUMENT);
    return countDocuments(
      tx,
      all.filter((id) => !refusedBefore.has(id)),
    );
  });
  return { ok: true, refused };
}

/** Sends everything that the company does not have. */
export function insertUploadRecords(app: App): Promise<Done> {
  const { data, sync } = app;
  return showStep(app, 'InsertingUploadRecords', async () => {
    try {
      const settled = await settleSentBatches(app);
      if (!settled.ok) return settled;
      await data.transaction((tx) => renewBatches(app, tx));
      await sync.batchCopies.align();
      return await sendBatches(app, [SENT, CREATED]);
    } catch (error) {
      return failedBy(app, 'InsertUploadRecords', error);
    } finally {
      await sync.batchCopies.align();
    }
  });
}

/** Makes sure of everything that was sent before, also by an earlier installation whose database was lost. */
export async function settleSentBatches(app: App): Promise<Done> {
  const { data, sync } = app;
  await sync.batchCopies.align();
  if ((await data.transaction(sentBatches)).length === 0) return done;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return endedBy(connected);
  const checked = await sync.checkUploadRecord();
  const settled = checked.ok ? await sendBatches(app, [SENT]) : checked;
  await sync.batchCopies.align();
  return settled;
}

/** Sends the batches in these states, a state after the other, until there are none. */
async function sendBatches(app: App, states: readonly number[]): Promise<Done> {
  const { core, data, sync } = app;
  for (let sentCount = 0; ; sentCount++) {
    const left = await data.transaction(async (tx) => {
      const all = [];
      for (const state of states) all.push(...(await batchesWith(tx, state)));
      return all;
    });
    const [id] = left;
    if (!id) return done;
    // Of a single batch nobody can say how far it is.
    if (sentCount + left.length > 1)
      core.setMask('InsertingUploadRecords', [percentOf(sentCount, sentCount + left.length)]);
    const sent = await send(app, id);
    if (!sent.ok) return sent;
    if (sync.isStopped) return { ok: false };
  }
}

/** Sends one batch. Afterwards the company has it, or has refused it for certain; or else the answer says why that cannot be known. */
async function send(app: App, id: string): Promise<Done> {
  const { data, device, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok)
    return connected.reason === 'noConnection' ? failed('ServerNotAvailable') : endedBy(connected);
  // From here on the company may have it, whatever becomes of the answer.
  const { OwnerID, DeviceID, RefusalCode, LastPosting, Parcels, Part, ...batch } = await data.transaction(
    async (tx) => {
      await setBatchStatus(tx, id, SENT);
      return (await getBatch(tx, id))!;
    },
  );
  const dataJson = JSON.stringify([batch]);
  const options = { timeout: timeToSend(app, dataJson.length) };
  // The company keeps the numbers apart that two devices of one salesman have given out.
  const fields = { ...under(OwnerID), deviceId: DeviceID ?? device.getDeviceId(), dataJson };
  const answer = await postRequest(app, 'InsertUploadRecords', fields, options);
  if (!answer.ok && !answer.isRefused) return failed('ServerNotAvailable');

  const checked = await sync.checkUploadRecord();
  if (!checked.ok) return checked;
  return data.transaction(async (tx) => {
    const left = (await getBatch(tx, id))!;
    if (left.SyncUpdateStatusID !== SENT) return done;
    // It is not the content that the company dislikes: it takes nothing at all.
    if (left.SyncUpdateData === EMPTY) return failed('uploadNotTaken');
    const { messageCode, RefusedRows } = refusalIn(answer);
    await divideBatch(tx, left, messageCode || '', RefusedRows);
    return done;
  });
}

/** The field that names whose work it is: that of the salesman who had the device before goes out under his name. */
const under = (ownerId: number | null) => (ownerId ? { ownerId } : {});

/** Why the company has not taken a batch, and which of its rows it does not want, as far as it says. */
const refusalIn = (answer: ServiceAnswer): Partial<Reply & { RefusedRows: RefusedRow[] }> =>
  (answer.ok && parseReply<Reply & { RefusedRows?: RefusedRow[] }>(answer.text)) || {};

/** Asks the company which of the sent batches it has. Those are finished; the others are sent again by the next run. */
export async function checkUploadRecord(app: App): Promise<Done> {
  const { data } = app;
  try {
    const sent = await data.transaction(sentBatches);
    for (const batches of grouped(sent, ({ OwnerID }) => String(OwnerID)).values()) {
      const syncUpdateIds = JSON.stringify(batches.map(({ SyncUpdateID }) => SyncUpdateID));
      const fields = { ...under(batches[0]!.OwnerID), syncUpdateIds };
      const outcome = outcomeOf<{ data: string[] }>(await postRequest(app, 'CheckUploadRecords', fields));
      if (!outcome.ok) return endedBy(outcome);
      // Databases write the letters of such ids as they like.
      const confirmed = new Set((outcome.reply.data ?? []).map((id) => String(id).toLowerCase()));
      for (const { SyncUpdateID: id } of batches) {
        if (!confirmed.has(id.toLowerCase())) continue;
        await data.transaction(async (tx) => {
          await settleBatch(tx, (await getBatch(tx, id))!, ROW_UPLOADED);
          await finishBatches(tx, [id]);
        });
      }
    }
    return done;
  } catch (error) {
    return failedBy(app, 'checkUploadRecord', error);
  }
}

// The batches ---------------------------------------------------------------------------------------------------------

/** A batch is closed by the document that takes its text beyond so many characters. */
const BATCH_LIMIT = 500_000;

/** Puts everything that waits into batches. */
export function getUploadData(app: App): Promise<Done> {
  return showStep(app, 'PreparingUploadData', async () => {
    try {
      await app.data.transaction((tx) => storeBatches(app, tx));
      await app.sync.batchCopies.align();
      return done;
    } catch (error) {
      return failedBy(app, 'getUploadData', error);
    }
  });
}

/**
 * Makes the batches anew right before the upload: what was put into batches and never sent goes out as it is now, without what has
 * been deleted since, and in as few batches as it needs. Nothing may be under way.
 */
export async function renewBatches(app: App, tx: Transaction): Promise<void> {
  await releaseBatches(tx);
  await storeBatches(app, tx);
}

/** Lets what was put into batches and never sent wait again. Nothing may be under way. */
export async function releaseBatches(tx: Transaction): Promise<void> {
  await changeFlags(tx, ROW_IN_BATCH, ROW_WAITING);
  await forgetUnknownRows(tx);
  await finishBatches(tx, await batchesWith(tx, CREATED));
}

/** What the company should get now, parcel by parcel. What names a refused document is laid aside with it. */
export async function waitingParcels(app: App, tx: Transaction, present: Maker): Promise<StoredRow[][]> {
  await replaceDeletedRows(tx, present);
  const refusals = await readRefusals(tx);
  const ownWaits = new Set(refusals.filter(({ waits }) => waits).flatMap(({ names }) => names));
  /** The refused documents, and what waits with them. */
  const kept = new Set(refusals.filter(({ isLost }) => isLost).flatMap(({ names }) => names));
  const unchanged = new Set<string>();
  const held: StoredRow[][] = [];
  const waiting: StoredRow[][] = [];
  for (const parcel of parcelsOf(await openRows(tx), present)) {
    const { OwnerID } = makerOf(parcel, present);
    const names = namesOf(parcel, OwnerID);
    // It waits for the user. As soon as he changes anything, all of it goes out again.
    const isUnchanged = parcel.every(({ isGone, row }) => row._IsUploaded === ROW_REFUSED && !isGone);
    const isRefused = isUnchanged && !names.every((name) => ownWaits.has(name));
    const waits = !isRefused && namedBy(parcel, OwnerID).some((name) => kept.has(name));
    if (!isRefused && !waits) {
      waiting.push(await withoutGone(tx, parcel));
      continue;
    }
    for (const name of names) {
      kept.add(name);
      if (isUnchanged) unchanged.add(name);
    }
    if (!isUnchanged) held.push(await withoutGone(tx, parcel));
  }
  // Nobody can change a document of a lost database any more.
  const outdated = refusals.filter(
    ({ isLost, names }) => !isLost && !names.every((name) => unchanged.has(name)),
  );
  await finishBatches(
    tx,
    outdated.map(({ id }) => id),
  );
  for (const parcel of held)
    await layAside(app, tx, parcel, { maker: makerOf(parcel, present), reason: WAITS_FOR_REFUSED });
  return waiting.filter(({ length }) => length > 0);
}

async function storeBatches(app: App, tx: Transaction): Promise<void> {
  const batches = new Batches();
  const present = await presentMaker(app, tx);
  for (const parcel of await waitingParcels(app, tx, present)) batches.add(parcel, makerOf(parcel, present));

  const first = (await lastBatchIndex(tx)) + 1;
  const date = toTolkaString(app.core.getDate());
  const LastPosting = await lastPosting(tx);
  const stored = batches.all.map(
    ({ maker, parcels }, index): SyncUpdate => ({
      SyncUpdateID: crypto.randomUUID(),
      ...packed(parcels),
      SyncUpdateStatusID: CREATED,
      SyncUpdateDate: date,
      SyncUpdateIndex: first + index,
      ...maker,
      RefusalCode: null,
      LastPosting,
      Part: null,
    }),
  );
  await tx.insertData({ sysSyncUpdate: stored });
  for (const { parcels } of batches.all) await markRows(tx, parcels.flat(), ROW_IN_BATCH);
  await markRows(tx, batches.outdated, ROW_UPLOADED);
}

interface Packing {
  maker: Maker;
  parcels: StoredRow[][];
  /** How long its text is. */
  length: number;
}

/** Parcels put together to batches, each with the work of one salesman on one device. */
class Batches {
  all: Packing[] = [];
  /** Rows that others with the same key have followed. The company has room for one of them, and gets the newest. */
  outdated: StoredRow[] = [];
  /** The batches that have room, by their makers. */
  #open = new Map<string, Packing>();
  /** By the names of documents: which batch brings them. */
  #places = new Map<string, number>();

  add(parcel: StoredRow[], maker: Maker): void {
    const newest = [...new Map(parcel.map((row) => [nameOfRow(row), row])).values()];
    if (newest.length < parcel.length) {
      const kept = new Set(newest);
      this.outdated.push(...parcel.filter((row) => !kept.has(row)));
    }
    const batch = this.#roomFor(newest, maker);
    batch.parcels.push(newest);
    for (const { row } of newest) batch.length += JSON.stringify(Object.values(row)).length;
    for (const name of namesOf(newest, maker.OwnerID)) this.#places.set(name, this.all.indexOf(batch));
    if (batch.length > BATCH_LIMIT) this.#open.delete(JSON.stringify(maker));
  }

  /** What it names comes before it, or along with it. */
  #roomFor(parcel: StoredRow[], maker: Maker): Packing {
    const name = JSON.stringify(maker);
    const open = this.#open.get(name);
    const named = namedBy(parcel, maker.OwnerID).map((one) => this.#places.get(one) ?? 0);
    if (open && this.all.indexOf(open) >= Math.max(0, ...named)) return open;
    const batch: Packing = { maker, parcels: [], length: 0 };
    this.#open.set(name, batch);
    this.all.push(batch);
    return batch;
  }
}

// Refusals ------------------------------------------------------------------------------------------------------------

/**
 * Divides a batch that the company has not taken. Its parcels go on in two halves, until the one that is to blame stands alone.
 * When that is refused once more, it is laid aside with the company's reason, and what names its documents with it.
 */
export async function divideBatch(
  tx: Transaction,
  batch: SyncUpdate,
  reason: string,
  refused: readonly RefusedRow[] = [],
): Promise<void> {
  const parcels = parcelsIn(batch);
  const middle = Math.ceil(parcels.length / 2);
  if (parcels.length > 1 || batch.RefusalCode === null) {
    const halves = [parcels.slice(0, middle), parcels.slice(middle)].filter(({ length }) => length > 0);
    await replaceBatch(
      tx,
      batch,
      halves.map((half) => ({ parcels: half, RefusalCode: reason })),
    );
    return;
  }
  const parcel = blamedFirst(parcels[0]!, refused);
  await replaceBatch(tx, batch, [
    { parcels: [parcel], SyncUpdateStatusID: REFUSED_DOCUMENT, RefusalCode: reason },
  ]);
  await settleBatch(tx, batch, ROW_REFUSED);
  await holdBack(tx, batch, new Set(namesOf(parcel, batch.OwnerID)));
}

/** What names these documents leaves the batches that are still to be sent. */
async function holdBack(tx: Transaction, { OwnerID }: Maker, kept: Set<string>): Promise<void> {
  for (const id of [...(await batchesWith(tx, SENT)), ...(await batchesWith(tx, CREATED))]) {
    const batch = (await getBatch(tx, id))!;
    if (batch.OwnerID !== OwnerID) continue;
    const held: TableRow[][] = [];
    const others: TableRow[][] = [];
    for (const parcel of parcelsIn(batch)) {
      const waits = namedBy(parcel, OwnerID).some((name) => kept.has(name));
      (waits ? held : others).push(parcel);
      if (waits) for (const name of namesOf(parcel, OwnerID)) kept.add(name);
    }
    if (held.length === 0) continue;
    const aside = { SyncUpdateStatusID: REFUSED_DOCUMENT, RefusalCode: WAITS_FOR_REFUSED };
    await replaceBatch(tx, batch, [
      ...held.map((parcel) => ({ parcels: [blamedFirst(parcel, [])], ...aside })),
      ...(others.length > 0 ? [{ parcels: others }] : []),
    ]);
    const maker = batch.SyncUpdateStatusID === CREATED ? NOBODY : {};
    await settleBatch(tx, { ...batch, ...maker, ...packed(held) }, ROW_REFUSED);
  }
}

type Part = Partial<SyncUpdate> & { parcels: readonly (readonly TableRow[])[] };

/**
 * Puts others in the place of a batch. It stays itself, empty: once the company has taken it as such, it can no longer take what was in it, however
 * late that may arrive. It takes each batch once.
 */
async function replaceBatch(tx: Transaction, batch: SyncUpdate, parts: readonly Part[]): Promise<void> {
  await tx.insertData({
    sysSyncUpdate: parts.map(
      ({ parcels, ...changes }, index): SyncUpdate => ({
        ...batch,
        ...changes,
        ...packed(parcels),
        SyncUpdateID: crypto.randomUUID(),
        Part: `${batch.Part ?? ''}${index}`,
      }),
    ),
  });
  await tx.updateData({
    sysSyncUpdate: [
      { pk: { SyncUpdateID: batch.SyncUpdateID }, dt: { SyncUpdateData: EMPTY, Parcels: null } },
    ],
  });
}

/**
 * Sends the batches, one after another, each until the company has confirmed it.
 *
 * Whether a batch arrived is never guessed: one that was on its way when the connection or the app ended is asked for
 * before it is sent again, and nothing newer leaves the device before it is settled. So the company always ends with the
 * last state of a document, in whatever order answers are lost or late.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { timeToSend } from '../../device/files.ts';
import { type Answer, parseReply, post, readAnswer } from '../companyService.ts';
import { failedBy } from '../exceptions.ts';
import { type Done, done, endedBy, failed, type Reply } from '../outcomes.ts';
import { percentOf, showStep } from '../progress.ts';
import { divideBatch, renewBatches } from './batches.ts';
import { settleBatch, UPLOADED } from './deviceRows.ts';
import {
  batchesWith,
  CREATED,
  EMPTY,
  finishBatches,
  getBatch,
  REFUSED_DOCUMENT,
  SENT,
  sentBatches,
  setBatchStatus,
} from './queries.ts';

/**
 * How much the company has refused in this upload, if nothing else went wrong. What it refused before and was not offered
 * again does not count.
 */
export type UploadEnd = { ok: true; refused: number } | (Done & { ok: false });

export const uploadBatches = (app: App): Promise<UploadEnd> =>
  countRefused(app, () => app.sync.InsertUploadRecords());

export async function countRefused({ data }: App, send: () => Promise<Done>): Promise<UploadEnd> {
  const refusedBefore = new Set(await data.transaction((tx) => batchesWith(tx, REFUSED_DOCUMENT)));
  const sent = await send();
  if (!sent.ok) return sent;
  const refused = await data.transaction((tx) => batchesWith(tx, REFUSED_DOCUMENT));
  return { ok: true, refused: refused.filter((id) => !refusedBefore.has(id)).length };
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

/** Afterwards the company has it, or has refused it for certain; or else the answer says why that cannot be known. */
async function send(app: App, id: string): Promise<Done> {
  const { data, device, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok)
    return connected.reason === 'noConnection' ? failed('ServerNotAvailable') : endedBy(connected);
  // From here on the company may have it, whatever becomes of the answer.
  const { OwnerID, DeviceID, RefusalCode, ...batch } = await data.transaction(async (tx) => {
    await setBatchStatus(tx, id, SENT);
    return (await getBatch(tx, id))!;
  });
  const dataJson = JSON.stringify([batch]);
  const options = { timeout: timeToSend(app, dataJson.length) };
  // The company keeps the numbers apart that two devices of one salesman have given out.
  const fields = { ...under(OwnerID), deviceId: DeviceID ?? device.getDeviceId(), dataJson };
  const answer = await post(app, 'InsertUploadRecords', fields, options);
  if (!answer.ok && !answer.isRefused) return failed('ServerNotAvailable');

  const checked = await sync.checkUploadRecord();
  if (!checked.ok) return checked;
  return data.transaction(async (tx) => {
    const left = (await getBatch(tx, id))!;
    if (left.SyncUpdateStatusID !== SENT) return done;
    // It is not the content that the company dislikes: it takes nothing at all.
    if (left.SyncUpdateData === EMPTY) return failed('uploadNotTaken');
    await divideBatch(tx, left, reasonIn(answer));
    return done;
  });
}

/** The work of the salesman who had the device before goes out under his name. */
const under = (ownerId: number | null) => (ownerId ? { ownerId } : {});

const reasonIn = (answer: Answer): string => (answer.ok && parseReply<Reply>(answer.text)?.messageCode) || '';

/** Asks the company which of the sent batches it has. Those are finished; the others are sent again by the next run. */
export async function checkUploadRecord(app: App): Promise<Done> {
  const { data } = app;
  try {
    const sent = await data.transaction(sentBatches);
    for (const batches of grouped(sent, ({ OwnerID }) => String(OwnerID)).values()) {
      const syncUpdateIds = JSON.stringify(batches.map(({ SyncUpdateID }) => SyncUpdateID));
      const fields = { ...under(batches[0]!.OwnerID), syncUpdateIds };
      const outcome = readAnswer<{ data: string[] }>(await post(app, 'CheckUploadRecords', fields));
      if (!outcome.ok) return endedBy(outcome);
      // Databases write the letters of such ids as they like.
      const confirmed = new Set((outcome.reply.data ?? []).map((id) => String(id).toLowerCase()));
      for (const { SyncUpdateID: id } of batches) {
        if (!confirmed.has(id.toLowerCase())) continue;
        await data.transaction(async (tx) => {
          await settleBatch(tx, (await getBatch(tx, id))!, UPLOADED);
          await finishBatches(tx, [id]);
        });
      }
    }
    return done;
  } catch (error) {
    return failedBy(app, 'checkUploadRecord', error);
  }
}

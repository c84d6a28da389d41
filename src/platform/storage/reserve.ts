/**
 * Some room that is kept for the day on which the device is full. Without it the app could neither start nor sign
 * anybody in, and the documents that wait could not be sent, since all of that writes a little.
 */
import { privateFiles } from './privateFiles.ts';

const NAME = 'reserve';
const SIZE = 4 << 20;
/** What a start and a few documents write. */
const NEEDED = SIZE / 8;

/** After a download, which has just shown that there is room. */
export async function keepReserve(): Promise<void> {
  if (await privateFiles.open(NAME)) return;
  const reserve = await privateFiles.create(NAME);
  try {
    reserve.write(new Uint8Array(SIZE));
    await reserve.finish();
  } catch {
    await reserve.cancel();
  }
}

/** At the start, before anything has to be written. */
export async function checkRoom(): Promise<void> {
  try {
    const probe = await privateFiles.create(NAME);
    try {
      probe.write(new Uint8Array(NEEDED));
    } finally {
      await probe.cancel();
    }
  } catch {
    await freeReserve();
  }
}

/** When something could not be written: the next try finds room. */
export async function freeReserve(): Promise<void> {
  await privateFiles.delete(NAME).catch(() => {});
}

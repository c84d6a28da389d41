/**
 * Some room that is kept for the day on which the device is full. Without it the app could neither start nor sign
 * anybody in, and the documents that wait could not be sent, since all of that writes a little.
 */
import { privateFiles } from './privateFiles.ts';

const NAME = 'reserve';
const SIZE = 4 << 20;
/** It is made while there is so many times its room. */
const PLENTY = 20;

/** Once the app has started. */
export async function keepReserve(): Promise<void> {
  try {
    const { quota = 0, usage = 0 } = await navigator.storage.estimate();
    if (quota - usage < PLENTY * SIZE || (await privateFiles.open(NAME))) return;
    const writer = await privateFiles.create(NAME);
    writer.write(new Uint8Array(SIZE));
    await writer.finish();
  } catch {
    // The app works without it.
  }
}

/** When something could not be written: the next try finds room. */
export async function freeReserve(): Promise<void> {
  await privateFiles.delete(NAME).catch(() => {});
}

/** Some answers come compressed, short ones at times as they are. */
import { decompressSync } from 'fflate';

export function textOf(bytes: Uint8Array): string {
  let plain = bytes;
  try {
    plain = decompressSync(bytes);
  } catch {}
  return new TextDecoder().decode(plain);
}

/** Long texts are kept and sent compressed, written as Base64. */
import { decompressSync, gzipSync, strFromU8, strToU8 } from 'fflate';
import { base64Of, bytesOfBase64 } from '../base/encodings.ts';

export const pack = (text: string): string => base64Of(gzipSync(strToU8(text)));

/** The text again. Some companies send short ones as they are. */
export function unpack(packed: string): string {
  try {
    return strFromU8(decompressSync(bytesOfBase64(packed)));
  } catch {
    return packed;
  }
}

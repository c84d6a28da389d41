/** Long texts are sent compressed, written as Base64. */
import { gunzipSync, gzipSync } from 'node:zlib';

export const packed = (text: string): string => gzipSync(text).toString('base64');

/** Nothing when it is not packed. */
export function unpacked(text: string): string | undefined {
  try {
    return gunzipSync(Buffer.from(text, 'base64')).toString();
  } catch {
    return undefined;
  }
}

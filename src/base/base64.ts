/** Bytes and texts that travel as Base64. */
export const bytesOfBase64 = (packed: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(packed), (character) => character.charCodeAt(0));

/** The company packs texts of several lines in Base64, written in UTF-8. */
export const textOfBase64 = (packed: string): string => new TextDecoder().decode(bytesOfBase64(packed));

/** So many bytes at once: a call takes no more arguments. */
const CHUNK = 0x8000;

export function base64Of(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += CHUNK) {
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  }
  return btoa(text);
}

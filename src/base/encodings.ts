/** Forms in which others send or want texts and bytes: JSON, Base64 and SHA-256. */

/** An object that others have written as JSON. Whatever else there is, such as a list or an error page, is none. */
export function objectIn<Read extends object>(text: string): Read | undefined {
  try {
    const read: unknown = JSON.parse(text);
    return typeof read === 'object' && read !== null && !Array.isArray(read) ? (read as Read) : undefined;
  } catch {
    return undefined;
  }
}

/** Like `objectIn`, for parameters of devices and the like: an empty object where there is none. */
export const readObject = (text: string | null | undefined): Record<string, unknown> => ({
  ...objectIn(text || '{}'),
});

/** The bytes that a Base64 text stands for. */
export function bytesOfBase64(packed: string): Uint8Array<ArrayBuffer> {
  const characters = atob(packed);
  const bytes = new Uint8Array(characters.length);
  // Pictures are long, and this is many times faster than `Uint8Array.from`.
  for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}

/** The company packs texts of several lines in Base64, written in UTF-8. */
export const textOfBase64 = (packed: string): string => new TextDecoder().decode(bytesOfBase64(packed));

/** Such a text for people to read. One that was never packed is read as it stands, also where its letters would pass for Base64. */
export function unpackedText(text: string): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytesOfBase64(text));
  } catch {
    return text;
  }
}

/** How many bytes are turned at once: a call takes no more arguments. */
const CHUNK = 0x8000;

/** Bytes as Base64. */
export function base64Of(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += CHUNK) {
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  }
  return btoa(text);
}

type Content = string | Uint8Array<ArrayBuffer>;

/** SHA-256 of bytes, or of a text's UTF-8 bytes: as Base64 (form 1), in lowercase hexadecimal digits (form 2), or as it is. */
export async function hash256(content: Content, form: 1 | 2): Promise<string>;
export async function hash256(content: Content): Promise<Uint8Array>;
export async function hash256(content: Content, form?: 1 | 2): Promise<string | Uint8Array> {
  const given = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', given));
  if (form === 1) return btoa(String.fromCharCode(...bytes));
  if (form === 2) return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return bytes;
}

/** A short text by which a changed one is told from the one before it: 32 bits are plenty for that (FNV-1a). */
export function fingerprint(text: string): string {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return (hash >>> 0).toString(16).padStart(8, '0');
}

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

/** Turns a password into the form in which it is kept and compared: the company never sends or stores what was typed. */
export async function storedPassword(typed: string, dbVersion: string): Promise<string> {
  const utf8 = new TextEncoder();
  const key = await crypto.subtle.importKey('raw', utf8.encode(typed), 'PBKDF2', false, ['deriveBits']);
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', salt: utf8.encode(dbVersion), iterations: 100_000 };
  const bits = await crypto.subtle.deriveBits(derivation, key, 256);
  return btoa(String.fromCharCode(...new Uint8Array(bits)));
}

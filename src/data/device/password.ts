/**
 * The stored form of a password. It cannot be turned back, and each deployment has its own. Its digits are the same on
 * every keyboard.
 */
import { plainDigits } from '../../base/fold.ts';

const ITERATIONS = 100_000;

export async function storedPassword(typed: string, dbVersion: string): Promise<string> {
  const encoder = new TextEncoder();
  const key = await crypto.subtle.importKey('raw', encoder.encode(plainDigits(typed)), 'PBKDF2', false, [
    'deriveBits',
  ]);
  const salt = encoder.encode(dbVersion);
  const bits = await crypto.subtle.deriveBits(
    { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: ITERATIONS },
    key,
    256,
  );
  return btoa(String.fromCharCode(...new Uint8Array(bits)));
}

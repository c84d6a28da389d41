/**
 * The stored form of passwords, the same at the company and on its devices. It cannot be turned back, and each user has
 * his own: it does not show who has chosen the same password, and trying them all has to be done for everybody anew.
 */
import { plainDigits } from '../../base/fold.ts';

/** Whose password it is. */
export interface Account {
  /** The database key of the deployment. */
  dbVersion: string;
  CompanyID: number;
  HHUserID: number;
}

interface Form {
  salt(account: Account): string;
  iterations: number;
}

const CURRENT = '2:';

/** The forms of stored passwords, by the mark with which they begin. */
const FORMS: Readonly<Record<string, Form>> = {
  [CURRENT]: {
    salt: ({ dbVersion, CompanyID, HHUserID }) => [dbVersion, CompanyID, HHUserID].join('/'),
    // What a cheap phone does in about half a second.
    iterations: 200_000,
  },
  // The first form had no mark. It lasts until the company sends the password anew or the user changes it.
  '': { salt: ({ dbVersion }) => dbVersion, iterations: 100_000 },
};

export const storedPassword = (typed: string, account: Account): Promise<string> =>
  inForm(CURRENT, typed, account);

/** Whether this was stored for the same password, in whichever form. */
export async function isPassword(typed: string, stored: string, account: Account): Promise<boolean> {
  const mark = stored.startsWith(CURRENT) ? CURRENT : '';
  return stored === (await inForm(mark, typed, account));
}

async function inForm(mark: string, typed: string, account: Account): Promise<string> {
  const { salt, iterations } = FORMS[mark]!;
  const encoder = new TextEncoder();
  // Arabic keyboards have other digits.
  const secret = encoder.encode(plainDigits(typed));
  const key = await crypto.subtle.importKey('raw', secret, 'PBKDF2', false, ['deriveBits']);
  const bits = await crypto.subtle.deriveBits(
    { name: 'PBKDF2', hash: 'SHA-256', salt: encoder.encode(salt(account)), iterations },
    key,
    256,
  );
  return mark + btoa(String.fromCharCode(...new Uint8Array(bits)));
}

/**
 * The vouchers that were saved last, by their ids, and the numbers of their documents. What a killed app has kept may be a document
 * already: it was killed right after the save. Several may be open then.
 */
import type { Transaction } from '../../../data/database/types.ts';

const SAVED = 'SavedVoucher';
const REMEMBERED = 5;

type Settings = Pick<Transaction, 'getSetting'>;

const savedBefore = (settings: Settings): string[] => (settings.getSetting(SAVED) ?? '').split(' ');

/** The number of the document that a voucher has become; nothing as long as it is none. */
export function savedAs(settings: Settings, id: string): string | undefined {
  const entry = savedBefore(settings).find((one) => one.split('=', 1)[0] === id);
  return entry && decodeURIComponent(entry.slice(id.length + 1));
}

export function rememberSaved(tx: Transaction, id: string, number = ''): void {
  const entry = `${id}=${encodeURIComponent(number)}`;
  tx.setSetting(SAVED, [entry, ...savedBefore(tx)].slice(0, REMEMBERED).join(' ').trim());
}

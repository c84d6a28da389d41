/**
 * The vouchers that were saved last, by their ids, and the numbers of their documents. What a killed app has kept may be a document
 * already: it was killed right after the save. Several may be open then, and what could not come back at once may do so much later.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Runtime } from '../screens/Runtime.ts';

const SAVED = 'SavedVoucher';
const REMEMBERED = 5;

type Settings = Pick<Transaction, 'getSetting'>;

const savedBefore = (settings: Settings): string[] => (settings.getSetting(SAVED) ?? '').split(' ');

const idOf = (entry: string): string => entry.split('=', 1)[0]!;

/** The number of the document that a voucher has become; nothing as long as it is none. */
export function savedAs(settings: Settings, id: string): string | undefined {
  const entry = savedBefore(settings).find((one) => idOf(one) === id);
  return entry && decodeURIComponent(entry.slice(id.length + 1));
}

export function rememberSaved(tx: Transaction, runtime: Runtime, id: string, number = ''): void {
  const entries = [`${id}=${encodeURIComponent(number)}`, ...savedBefore(tx)];
  const wanted = runtime.remembered(entries.slice(REMEMBERED).map(idOf));
  const kept = entries.filter((one, index) => index < REMEMBERED || wanted.includes(idOf(one)));
  tx.setSetting(SAVED, kept.join(' ').trim());
}

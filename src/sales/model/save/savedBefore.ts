/**
 * The vouchers that were saved last, by their ids. What a killed app has kept may be a document already: it was killed right after the
 * save. Several may be open then.
 */
import type { Transaction } from '../../../data/database/types.ts';

const SAVED = 'SavedVoucher';
const REMEMBERED = 5;

type Settings = Pick<Transaction, 'getSetting'>;

const savedBefore = (settings: Settings): string[] => (settings.getSetting(SAVED) ?? '').split(' ');

export const wasSaved = (settings: Settings, id: string): boolean => savedBefore(settings).includes(id);

export function rememberSaved(tx: Transaction, id: string): void {
  tx.setSetting(SAVED, [id, ...savedBefore(tx)].slice(0, REMEMBERED).join(' ').trim());
}

/** How much of an item comes back: typed for the line, or for one state, batch or serial of it. */
import { type Asker, agree, type Check } from '../asking.ts';
import { trackingOf } from '../places.ts';
import { isNotTooMuch } from './lineChecks.ts';
import { takeAt } from './placedQuantity.ts';
import {
  isInBatch,
  isNotAgreed,
  isNotBlocked,
  isOfBatch,
  isOnInvoice,
  isReturnable,
  isWholePack,
  mayReturn,
  type ReturnEntry,
} from './returnChecks.ts';
import './returnMessages.ts';

const always = [isWholePack, isNotTooMuch, isNotAgreed] as const;
const ofPlace = [mayReturn, isNotBlocked, isReturnable, isOnInvoice, ...always] as const;

/** By what the quantity is entered for. */
const checks = {
  line: [mayReturn, isNotBlocked, isOnInvoice, isReturnable, ...always],
  state: ofPlace,
  batch: [mayReturn, isNotBlocked, isReturnable, isOfBatch, isOnInvoice, ...always, isInBatch],
} as const satisfies Record<string, readonly Check<ReturnEntry>[]>;

export async function enterReturnedQuantity(entry: ReturnEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const { line, place, use, value, voucher } = entry;
  const kind = !place ? 'line' : trackingOf(line) === 'Batch' ? 'batch' : 'state';
  if (!(await agree<ReturnEntry>(checks[kind], entry, asker))) return false;
  if (place) takeAt({ ...entry, part: 'Return', place });
  else voucher.enter(line, 'Return', { [use]: value });
  return true;
}

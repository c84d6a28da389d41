/** What may keep work at a customer from beginning: sales as well as checks of his shop. */
import { type CustomerRestriction, HELD_BACK } from '../core/product/restrictions.ts';
import type { TolkaController } from '../core/product/TolkaController.ts';
import type { Objection } from '../ui/asking/agree.ts';

/** How a kind of work is held back until a supervisor allows it. */
export interface HeldBack {
  /** Where his record, and the notes about him, say so. */
  by: readonly Exclude<keyof CustomerRestriction, 'IsNote'>[];
  /** The operation with which she allows it all the same. Its name is the message, too. */
  approval: string;
  /** The setting whose 0 holds it back at all customers. */
  everywhere?: string;
  /** Where the user is told by whom: a note, the company, or the customer's record. */
  messages?: { note: string; company: string; customer: string };
}

export function objectionTo(
  { approval, by, everywhere, messages }: HeldBack,
  restrictions: readonly CustomerRestriction[],
  tolka: TolkaController,
): Objection | undefined {
  const found = restrictions.filter((one) => by.some((name) => one[name] === HELD_BACK));
  const isNote = found.some((one) => one.IsNote === 1);
  const isEverywhere = everywhere !== undefined && tolka.getSetting(everywhere, 1) === 0;
  if (found.length === 0 && !isEverywhere) return undefined;
  const message = messages?.[isNote ? 'note' : isEverywhere ? 'company' : 'customer'] ?? approval;
  return { message, approval };
}

/** Some companies want nothing but collections from customers who are not on the route of today. */
export const isOutOfRoute = (
  tolka: TolkaController,
  customer: { InTodayRoute: number } | undefined,
  /** What holds where the company has not said. */
  otherwise = 0,
): Objection | undefined =>
  customer?.InTodayRoute === 0 && tolka.getSetting('OnlyCollectionForOutRoute', otherwise) !== 0
    ? { message: 'NoPrivilegeOutOfRoute' }
    : undefined;

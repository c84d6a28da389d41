/** What notes about a customer hold back, as long as they are in force. */
import { sql } from '../../../data/sql.ts';
import type { Note } from '../../../data/tables/notes.ts';
import type { SaleType } from '../saleTypes.ts';

export type Restriction = Pick<
  Note,
  'RestrictionSales' | 'RestrictionReturns' | 'RestrictionOrderTaking' | 'RestrictionDistribution'
>;

export const RESTRICTIONS = sql<Restriction, [customerId: number, now: string]>`
  SELECT RestrictionSales, RestrictionReturns, RestrictionOrderTaking, RestrictionDistribution FROM bfrdNote
  WHERE CustomerID = ?1 AND HHNoteIsActive = 1 AND HHNoteStartDate <= ?2 AND HHNoteEndDate >= ?2`;

/** The work needs an approval before it begins. */
export const HELD_BACK = 1;

/** The sale needs one before it is saved: for cash, on credit, or either. */
const atSave: Readonly<Record<number, readonly SaleType[]>> = {
  5: ['cashInvoice'],
  6: ['creditInvoice'],
  7: ['cashInvoice', 'creditInvoice'],
};

export const isSaleRestricted = (restrictions: readonly Restriction[], type: SaleType): boolean =>
  restrictions.some(({ RestrictionSales }) => atSave[RestrictionSales]?.includes(type));

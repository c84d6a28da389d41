/** What a customer is cut off from: by his own record, or by a note about him as long as it is in force. */
import { sql } from '../../../data/sql.ts';
import type { SaleType } from '../saleTypes.ts';

const COLUMNS = [
  'RestrictionSales',
  'RestrictionReturns',
  'RestrictionOrderTaking',
  'RestrictionOrderDelivery',
  'RestrictionDistribution',
] as const;
/** A customer's record may leave some of it open. */
export type Restriction = Readonly<Record<(typeof COLUMNS)[number], number | null>>;

export const RESTRICTIONS = sql<Restriction, [customerId: number, now: string]>`
  SELECT RestrictionsSales AS RestrictionSales, RestrictionsReturns AS RestrictionReturns,
    RestrictionOrderTaking, RestrictionOrderDelivery, RestrictionDistribution
  FROM bfrdCustomer WHERE CustomerID = ?1
  UNION ALL SELECT ${COLUMNS.join(', ')} FROM bfrdNote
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
  restrictions.some(({ RestrictionSales }) => atSave[RestrictionSales ?? 0]?.includes(type));

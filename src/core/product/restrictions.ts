/** What a customer is cut off from, by his own record, or by a note about him as long as it is in force. */
import { sql } from '../../data/sql.ts';

const COLUMNS = [
  'RestrictionOrderTaking',
  'RestrictionOrderDelivery',
  'RestrictionDistribution',
  'RestrictionShelving',
  'RestrictionPricing',
  'RestrictionFixtureCheck',
] as const;
/** A customer's record may leave some of it open. */
export type CustomerRestriction = Readonly<
  Record<'RestrictionSales' | 'RestrictionReturns' | (typeof COLUMNS)[number], number | null>
> & {
  /** 1: a note says so, not his record. */
  readonly IsNote?: number;
};

export const RESTRICTIONS = sql<CustomerRestriction, [customerId: number, now: string]>`
  SELECT 0 AS IsNote, RestrictionsSales AS RestrictionSales, RestrictionsReturns AS RestrictionReturns, ${COLUMNS.join(', ')}
  FROM bfrdCustomer WHERE CustomerID = ?1
  UNION ALL SELECT 1, RestrictionSales, RestrictionReturns, ${COLUMNS.join(', ')} FROM bfrdNote
  WHERE CustomerID = ?1 AND HHNoteIsActive = 1 AND HHNoteStartDate <= ?2 AND HHNoteEndDate >= ?2`;

/** The work needs an approval before it begins. */
export const HELD_BACK = 1;

/** What a customer can pay with his points: those that were earned first to expire go first. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';

export interface SpendablePoints extends PointTransaction {
  /** What they are still worth. */
  ValueLeft: number;
}

/** Of running programmes that he is a member of, once he has as many points as his tier wants before any are spent. */
const SPENDABLE = sql<SpendablePoints, [customerId: number, now: string]>`
  SELECT e.*, round(e.PointValue + coalesce((
      SELECT sum(u.PointValue) FROM bfrdLoyaltyProgramCustomerPointBalance u
      WHERE u.RefPointTransactionID = e.PointTransactionID), 0), 6) AS ValueLeft
  FROM bfrdLoyaltyProgramCustomerPointBalance e
  JOIN bfrdLoyaltyProgramCustomer c ON c.CustomerID = e.CustomerID AND c.LoyaltyProgramID = e.LoyaltyProgramID
    AND c.LoyaltyProgramCustomerIsActive = 1
  JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = e.LoyaltyProgramID AND p.LoyaltyProgramIsActive = 1
    AND p.LoyaltyProgramFromDate <= ?2 AND (coalesce(p.LoyaltyProgramToDate, '') = '' OR p.LoyaltyProgramToDate > ?2)
  LEFT JOIN bfrdLoyaltyProgramTier t ON t.LoyaltyProgramTierID = c.LoyaltyProgramTierID
  WHERE e.CustomerID = ?1 AND e.RefPointTransactionID IS NULL AND e.PointQty > 0
    AND (coalesce(e.PointExpiryDate, '') = '' OR e.PointExpiryDate > ?2)
    AND (SELECT sum(a.PointQty) FROM bfrdLoyaltyProgramCustomerPointBalance a
      WHERE a.CustomerID = ?1 AND a.LoyaltyProgramID = e.LoyaltyProgramID)
      >= coalesce(t.LoyaltyProgramTierMinPointThresholdValue, 0)
  ORDER BY coalesce(nullif(e.PointExpiryDate, ''), '9'), e.PointTransactionDate, e.Id`;

export async function getSpendablePoints(
  { core }: App,
  tx: Transaction,
  customerId: number,
): Promise<SpendablePoints[]> {
  const points = await tx.getData(SPENDABLE, customerId, toTolkaString(core.getDate()));
  return points.filter(({ ValueLeft }) => ValueLeft > 0);
}

/** The points with which a customer has paid for an invoice. When its goods come back, so do the points. */
import type { App } from '../../app.ts';
import { toToday, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';

/** Points that were earned once, and what of them is used up: a value below 0. */
export type UsedPoints = Pick<
  PointTransaction,
  | 'PointTransactionID'
  | 'PointTransactionDate'
  | 'LoyaltyProgramID'
  | 'LoyaltyProgramTierID'
  | 'LoyaltyProgramTierPointValue'
  | 'PointExpiryDate'
> & { RemPointValue: number };

export interface PointBalance {
  TransactionRecord: PointTransaction[];
  TransactionRefRecord: UsedPoints[];
}

/** Only while the programme runs, and the customer is in it. */
const USED = sql<
  { RefPointTransactionID: string },
  [customerId: number, invoiceNumber: string, today: string]
>`
  SELECT DISTINCT b.RefPointTransactionID FROM bfrdLoyaltyProgramCustomerPointBalance b
  JOIN bfrdLoyaltyProgramCustomer c ON c.CustomerID = b.CustomerID AND c.LoyaltyProgramID = b.LoyaltyProgramID
    AND c.LoyaltyProgramCustomerIsActive = 1
  JOIN bfrdLoyaltyProgramTier t
    ON t.LoyaltyProgramTierID = c.LoyaltyProgramTierID AND t.LoyaltyProgramID = c.LoyaltyProgramID
  JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = b.LoyaltyProgramID AND p.LoyaltyProgramIsActive = 1
    AND p.LoyaltyProgramFromDate < ?3 AND (COALESCE(p.LoyaltyProgramToDate, '') = '' OR p.LoyaltyProgramToDate > ?3)
  WHERE b.CustomerID = ?1 AND b.DocumentNumber = ?2 AND b.RefPointTransactionID IS NOT NULL`;

const EARNED = sql<PointTransaction, [ids: string]>`
  SELECT * FROM bfrdLoyaltyProgramCustomerPointBalance
  WHERE PointTransactionID IN (SELECT value FROM json_each(?)) ORDER BY PointTransactionDate, Id`;

const USES = sql<{ RefPointTransactionID: string; PointValue: number }, [ids: string]>`
  SELECT RefPointTransactionID, SUM(PointValue) AS PointValue FROM bfrdLoyaltyProgramCustomerPointBalance
  WHERE RefPointTransactionID IN (SELECT value FROM json_each(?)) GROUP BY RefPointTransactionID`;

export async function getCustomerloyaltyPointTransactionBalance(
  { core }: App,
  tx: Transaction,
  customerId: number,
  invoiceNumber: string,
): Promise<PointBalance> {
  const today = toTolkaString(toToday(core.getDate()));
  const used = await tx.getData(USED, customerId, invoiceNumber, today);
  const ids = JSON.stringify(used.map(({ RefPointTransactionID }) => RefPointTransactionID));
  const TransactionRecord = await tx.getData(EARNED, ids);
  const uses = await tx.getHash('RefPointTransactionID', USES, ids);
  const TransactionRefRecord = TransactionRecord.map((earned) => ({
    PointTransactionID: earned.PointTransactionID,
    PointTransactionDate: earned.PointTransactionDate,
    LoyaltyProgramID: earned.LoyaltyProgramID,
    LoyaltyProgramTierID: earned.LoyaltyProgramTierID,
    LoyaltyProgramTierPointValue: earned.LoyaltyProgramTierPointValue,
    PointExpiryDate: earned.PointExpiryDate,
    RemPointValue: uses.get(earned.PointTransactionID)?.PointValue ?? 0,
  }));
  return { TransactionRecord, TransactionRefRecord };
}

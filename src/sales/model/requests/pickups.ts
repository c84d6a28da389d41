/** Customers' requests to have goods fetched. The device only knows how many wait, and which of them it has fulfilled. */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';

const FETCHED = sql<{ DocumentNumber: string }, [customerId: number, type: number]>`
  SELECT DocumentNumber FROM bfruReturnHeader WHERE CustomerID = ? AND DocumentType = ? AND ReturnStatusID = 'A'`;

/** The numbers of those that returns of this device have brought; one that was fetched twice stands there twice. */
export const fetchedRequests = async (tx: Transaction, customerId: number, type: number): Promise<string[]> =>
  (await tx.getData(FETCHED, customerId, type)).map(({ DocumentNumber }) => DocumentNumber);

const LOWER = sql<never, [customerId: number]>`
  UPDATE bfrdCustomer SET PendingReturnRequestCount = MAX(0, PendingReturnRequestCount - 1) WHERE CustomerID = ?`;

/** One less waits at the customer. */
export const endPickup = (tx: Transaction, customerId: number): Promise<number> =>
  tx.executeSql(LOWER.text, [customerId]);

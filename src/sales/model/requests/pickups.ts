/** Customers' requests to have goods fetched. The device only knows how many wait, and which of them it has fulfilled. */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';

const FETCHED = sql<{ DocumentNumber: string }, [customerId: number, type: number]>`
  SELECT DocumentNumber FROM bfruReturnHeader WHERE CustomerID = ? AND DocumentType = ? AND ReturnStatusID = 'A'`;

/** The numbers of those that returns of this device have brought; one that was fetched twice stands there twice. */
export const fetchedRequests = async (tx: Transaction, customerId: number, type: number): Promise<string[]> =>
  (await tx.getData(FETCHED, customerId, type)).map(({ DocumentNumber }) => DocumentNumber);

/** The company has heard that a request is rejected: one less waits at the customer. */
export const endPickup = (tx: Transaction, customerId: number): Promise<number> =>
  tx.executeSql(
    'UPDATE bfrdCustomer SET PendingReturnRequestCount = PendingReturnRequestCount - 1 WHERE CustomerID = ?',
    [customerId],
  );

import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

const OWNER_OF = sql<{ ToOwnerID: number }, [user: number]>`
  SELECT ToOwnerID FROM bfrdExceptionToOwner WHERE ToUserID = ?`;

/** The salesman whom a task is about. */
export const ownerOfUser = async (tx: Transaction, user: number | null): Promise<number | null> =>
  (user && (await tx.getRecord(OWNER_OF, user))?.ToOwnerID) || null;

import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

const VISITED = sql<{ VisitedCustomers: number }>`
  SELECT COUNT(*) AS VisitedCustomers FROM bfrdCustomer WHERE IsVisited = 1`;

export const getVisitedCustomer = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(VISITED))?.VisitedCustomers ?? 0;

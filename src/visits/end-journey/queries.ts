import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';

const VISITED = sql<{ VisitedCustomers: number }>`
  SELECT COUNT(*) AS VisitedCustomers FROM bfrdCustomer WHERE IsVisited = 1`;
const REASONS_SINCE = sql<{ HaveAcReason: number }, [operation: number, from: string]>`
  SELECT COUNT(*) AS HaveAcReason FROM bfruACReason WHERE ACTransID = ? AND ACReasonDate >= ?`;

export const getVisitedCustomer = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(VISITED))?.VisitedCustomers ?? 0;

/** How many reasons were given for customers who were not visited, from the beginning of a day on. */
export const getACTransDetails = async (tx: Transaction, operation: number, day: Date): Promise<number> =>
  (await tx.getRecord(REASONS_SINCE, operation, toDateTolkaString(day)))?.HaveAcReason ?? 0;

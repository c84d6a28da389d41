/*
 * Reads the supervisor's salesmen ordered by Id, which is also the order of the rows on the
 * screen.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SupervisorOwner } from '../../data/tables/accessCards.ts';

const SALESMEN = sql<SupervisorOwner>`SELECT * FROM bfrdSupervisorOwners ORDER BY Id`;

/** Whom the supervisor leads. */
export const readSalesmen = (tx: Transaction): Promise<SupervisorOwner[]> => tx.getData(SALESMEN);

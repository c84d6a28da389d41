/*
 * Reads the printers that the settings screen offers, in the order of their `Id`.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';

const PRINTERS = sql<OwnerPrinter>`SELECT * FROM bfrdOwnerPrinter ORDER BY Id`;

export const getPrinters = (tx: Transaction) => tx.getData(PRINTERS);

/** What a document of this device has given by promotions. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { StoredOutput, StoredPoints } from './engine/promotion.ts';

type Document = [type: number, number: string];

const OUTPUTS = sql<StoredOutput, Document>`
  SELECT * FROM bfruProOutput WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`;
const POINTS = sql<StoredPoints, Document>`
  SELECT * FROM bfruPromotionLoyaltyProgramPointOutput WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`;

export const readGiven = async (tx: Transaction, ...document: Document) => ({
  outputs: await tx.getData(OUTPUTS, ...document),
  points: await tx.getData(POINTS, ...document),
});

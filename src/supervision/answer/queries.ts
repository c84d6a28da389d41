import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type {
  ACParameter,
  ACTransaction,
  DynamicACPrivilege,
  SupervisorOwner,
} from '../../data/tables/accessCards.ts';

const OPERATION = sql<ACTransaction, [key: number]>`SELECT * FROM bfrdACTransaction WHERE TransACKey = ?`;
const REFUSED_PRIVILEGE = sql<DynamicACPrivilege, [operation: number]>`
  SELECT * FROM bfrdDynamicACPrivileges WHERE ACTransID = ? AND AllowTransaction = 0`;
const SALESMAN = sql<SupervisorOwner, [key: number]>`
  SELECT * FROM bfrdSupervisorOwners WHERE SupervisorOwnerACKey = ?`;
const PARAMETERS = sql<ACParameter, [operation: number]>`
  SELECT * FROM bfrdACParameter WHERE ACTransID = ? ORDER BY Id`;

export const getOperation = (tx: Transaction, key: number) => tx.getRecord(OPERATION, key);
export const getSalesman = (tx: Transaction, key: number) => tx.getRecord(SALESMAN, key);
export const getParameters = (tx: Transaction, operation: number) => tx.getData(PARAMETERS, operation);
/** Whether the supervisor may allow an operation: she may allow all that she has not been refused. */
export const mayAllow = async (tx: Transaction, operation: number): Promise<boolean> =>
  (await tx.getRecord(REFUSED_PRIVILEGE, operation)) === undefined;

const HIGHEST_DISCOUNT = sql<{ MaxValue: number | null }, [item: number]>`
  SELECT max(PListOtherDiscountPer * PListSellPrice1) AS MaxValue FROM bfrdPriceList WHERE ItemID = ?`;
/**
 * What may be taken off one smallest unit of an item, in its dearest price class. The salesman's own device holds him to that
 * of his customer.
 */
export const getAcItemDiscount = async (tx: Transaction, item: number): Promise<number> =>
  (await tx.getRecord(HIGHEST_DISCOUNT, item))?.MaxValue ?? 0;

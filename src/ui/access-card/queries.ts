import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ACTransaction, AccessCard, ReasonUseAC } from '../../data/tables/accessCards.ts';
import type { Customer } from '../../data/tables/customers.ts';

const AC_TRANSACTION = sql<ACTransaction, [code: string]>`
  SELECT * FROM bfrdACTransaction WHERE ACTransCode = ?`;
const REASONS = sql<ReasonUseAC, [operation: number]>`
  SELECT * FROM bfrdReasonUseAC WHERE ACTransID = ? ORDER BY Id`;
const ACCESS_CARD = sql<AccessCard, [barcode: string]>`SELECT * FROM bfrdAccessCard WHERE ACBarcode = ?`;
const PRIVILEGE = sql<{ ACID: number }, [card: number, operation: number]>`
  SELECT ACID FROM bfrdACPrivileges WHERE ACID = ? AND ACTransID = ?`;

export const getACTransaction = (tx: Transaction, code: string) => tx.getRecord(AC_TRANSACTION, code);
/** The reasons that an operation offers. */
export const getReasonUseAC = (tx: Transaction, operation: number) => tx.getData(REASONS, operation);
export const getAccessCard = (tx: Transaction, barcode: string) => tx.getRecord(ACCESS_CARD, barcode);
export const getACPrivileges = async (tx: Transaction, card: number, operation: number): Promise<boolean> =>
  (await tx.getRecord(PRIVILEGE, card, operation)) !== undefined;

type Names = Pick<Customer, `CustomerDescLan${1 | 2 | 3 | 4}`>;
const CUSTOMER_NAMES = sql<Names, [customerId: number]>`
  SELECT CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4 FROM bfrdCustomer WHERE CustomerID = ?`;
export const getNamesOfCustomer = (tx: Transaction, customerId: number) =>
  tx.getRecord(CUSTOMER_NAMES, customerId);

const LETTER_CARD = sql<{
  ACID: number;
}>`SELECT ACID FROM bfrdAccessCard WHERE ACBarcode GLOB '*[^0-9]*' LIMIT 1`;
/** Whether some cards cannot be typed with digits alone. */
export const hasLetterCards = async (tx: Transaction): Promise<boolean> =>
  (await tx.getRecord(LETTER_CARD)) !== undefined;

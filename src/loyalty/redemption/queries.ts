import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Item } from '../../data/tables/items.ts';

const TECHNICIANS = sql<{ ReferenceUserID: string }, [customerId: number]>`
  SELECT ReferenceUserID FROM bfrdCustomerUser
  WHERE ReferenceUserID <> '' AND (?1 = 0 OR CustomerID = ?1) ORDER BY Id`;
/** Those of a customer, or of all. Whom the loyalty service does not know asks for nothing. */
export const technicianIds = async (tx: Transaction, customerId = 0): Promise<string[]> =>
  (await tx.getData(TECHNICIANS, customerId)).map(({ ReferenceUserID }) => ReferenceUserID);

export type NamedCustomer = Pick<
  Customer,
  | 'CustomerID'
  | 'CustomerNumber'
  | 'CustomerDescLan1'
  | 'CustomerDescLan2'
  | 'CustomerDescLan3'
  | 'CustomerDescLan4'
>;
const CUSTOMERS = sql<NamedCustomer, [ids: string]>`
  SELECT CustomerID, CustomerNumber, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4
  FROM bfrdCustomer WHERE CustomerID IN (SELECT value FROM json_each(?))`;
export const customersOf = (tx: Transaction, ids: readonly number[]) =>
  tx.getData(CUSTOMERS, JSON.stringify(ids));

export type NamedGift = Pick<
  Item,
  'ItemID' | 'ItemNameLan1' | 'ItemNameLan2' | 'ItemNameLan3' | 'ItemNameLan4'
>;
const GIFTS = sql<NamedGift, [ids: string]>`
  SELECT ItemID, ItemNameLan1, ItemNameLan2, ItemNameLan3, ItemNameLan4
  FROM bfrdItem WHERE ItemID IN (SELECT value FROM json_each(?))`;
export const giftsOf = (tx: Transaction, ids: readonly number[]) => tx.getData(GIFTS, JSON.stringify(ids));

interface PaidDocument {
  VoucherCode: 'FREDEEM' | 'FUNLOAD';
  VoucherType: number;
  VoucherNumber: string;
}
const PAID = sql<{ RequestID: string }>`
  SELECT RequestID FROM bfruOwnerFoilCashBox UNION ALL SELECT RequestID FROM bfruOwnerFoilStockHeader`;
/** The requests that documents of this device tell of. */
export const paidHere = async (tx: Transaction) => (await tx.getData(PAID)).map(({ RequestID }) => RequestID);

const DOCUMENT = sql<PaidDocument, [requestId: string]>`
  SELECT 'FREDEEM' AS VoucherCode, VouType AS VoucherType, VouNumber AS VoucherNumber
  FROM bfruOwnerFoilCashBox WHERE RequestID = ?1 UNION ALL
  SELECT 'FUNLOAD', VouType, VouNumber FROM bfruOwnerFoilStockHeader WHERE RequestID = ?1`;
/** What tells the company of a reward. One that somebody else has paid has none here. */
export const documentOf = (tx: Transaction, requestId: string) => tx.getRecord(DOCUMENT, requestId);

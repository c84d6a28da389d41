import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';

const KIND = sql<OwnerVou, [type: number]>`SELECT * FROM bfrdOwnerVou WHERE VouTypeID = ?`;
const CUSTOMER = sql<Customer, [id: number]>`SELECT * FROM bfrdCustomer WHERE CustomerID = ?`;

export const kindOf = (tx: Transaction, type: number) => tx.getRecord(KIND, type);
export const customerOf = (tx: Transaction, id: number) => tx.getRecord(CUSTOMER, id);

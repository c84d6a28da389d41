/** The counterpart of `save.stampCustomer`: work that had stamped a customer is cancelled. */
import type { Transaction } from '../../data/database/Transaction.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';

interface StampingWork {
  table: string;
  /** What the columns of its type, state and date begin with. */
  prefix: string;
  stamp: keyof typeof customerStamps;
}

/** These are no work that is asked for at a customer. */
const UNSTAMPED =
  "SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN ('PRICEQUOTATION', 'SALESOUTCHK', 'DISCOUNTCN')";

/** What was done last with a customer is now the one before, as far as this device knows. */
export const renewStamp = (
  tx: Transaction,
  { prefix, stamp, table }: StampingWork,
  { CustomerID, DocumentDate }: { CustomerID: number | null; DocumentDate: string },
): Promise<unknown> =>
  tx.executeSql(
    `UPDATE bfrdCustomer SET ${stamp} = (SELECT max(${prefix}Date) FROM ${table}
       WHERE CustomerID = ?1 AND ${prefix}StatusID <> 'C' AND ${prefix}Type NOT IN (${UNSTAMPED}))
     WHERE CustomerID = ?1 AND ${stamp} = ?2`,
    [CustomerID, DocumentDate],
  );

/**
 * After a download: what was delivered, sent back or rejected here waits no more, although the company has not heard of it yet.
 * It must not come back to the list once the company has.
 */
import type { Transaction } from '../../data/database/types.ts';

const TABLES = ['bfrdDeliveryHeader', 'bfrdDeliveryDetail'] as const;

const REQUEST = `FROM bfruReturnToVendorStatus s
  WHERE s.ReturnToVendorID = bfrdReturnToVendorHeader.ReturnToVendorID AND s._IsUploaded IS NOT 1`;

export async function closeOrdersAfterSync(tx: Transaction): Promise<void> {
  for (const table of TABLES) {
    const status = `FROM bfruDeliveryStatus s WHERE s.OrderType = ${table}.OrderType
      AND s.OrderNumber = ${table}.OrderNumber AND s._IsUploaded IS NOT 1`;
    await tx.executeSql(
      `UPDATE ${table} SET OrderStatusID = (SELECT s.OrderStatusID ${status}) WHERE EXISTS (SELECT 1 ${status})`,
    );
  }
  await tx.executeSql(`UPDATE bfrdReturnToVendorHeader
    SET ReturnToVendorStatusID = (SELECT s.ReturnToVendorStatusID ${REQUEST}) WHERE EXISTS (SELECT 1 ${REQUEST})`);
}

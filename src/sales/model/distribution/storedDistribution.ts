/** What was found in a customer's shop and is still on the device, made ready to be corrected. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { DistributionDetail, DistributionHeader } from '../../../data/tables/distributions.ts';
import type { OwnerVou } from '../../../data/tables/vouchers.ts';
import { byItem } from '../../../documents/places.ts';
import type { VoucherKind } from '../kinds.ts';
import type { DistributionEntries, FoundCount } from '../partFields.ts';
import type { KeptVoucher } from '../Voucher.ts';
import '../save/messages.ts';

type Stored = DistributionHeader & Pick<OwnerVou, 'VouTypeCode'>;

/** It waits for its upload, or the company has refused it. */
const UNSENT = `SELECT h.*, v.VouTypeCode FROM bfruDistributionHeader h JOIN bfrdOwnerVou v ON v.VouTypeID = h.DistType
  WHERE h.CustomerID = ?1 AND v.VouTypeCode = ?2 AND h.DistStatusID = 'A' AND h._IsUploaded IN (0, 3)`;
const LAST = sql<Stored, [customerId: number, code: string]>`${UNSENT} ORDER BY h.Id DESC LIMIT 1`;
const BY_NUMBER = sql<
  Stored,
  [customerId: number, code: string, number: string]
>`${UNSENT} AND h.DistNumber = ?3`;

const LINES = sql<DistributionDetail, [type: number, number: string]>`
  SELECT * FROM bfruDistributionDetail WHERE DistType = ? AND DistNumber = ? ORDER BY Id`;

const codeOf = ({ isSalesOut }: VoucherKind): string => (isSalesOut ? 'SALESOUTCHK' : 'DISTRIBUTION');

/** The number of the customer's last one, as long as the company has not got it. */
export const readLastNumber = async (
  tx: Transaction,
  customerId: number,
  kind: VoucherKind,
): Promise<string | undefined> => (await tx.getRecord(LAST, customerId, codeOf(kind)))?.DistNumber;

export function readStoredDistribution(
  app: App,
  customerId: number,
  kind: VoucherKind,
  number: string,
): Promise<KeptVoucher | undefined> {
  return app.data.transaction(async (tx) => {
    const header = await tx.getRecord(BY_NUMBER, customerId, codeOf(kind), number);
    const numbered = header && (await app.tolka.getOwnerVou(tx, header.VouTypeCode));
    if (!header || !numbered?.ok) return undefined;
    const { DistNumber, DistributionIsDateBatched, DistNote, DistSerial, DistType } = header;
    const edited = {
      ...numbered.vou,
      ...{ VouNumber: DistNumber, CurrentSerial: DistSerial, VouSerial: String(DistSerial) },
    };
    const lines = byItem(await tx.getData(LINES, DistType, DistNumber));
    const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
    return {
      header: { edited, Notes: DistNote, DistItemIsBatch: DistributionIsDateBatched },
      lines: [...lines].map(([ItemID, rows]) => [
        ItemID,
        { Distribution: foundIn(rows, noBatch, DistributionIsDateBatched === 1) },
      ]),
    };
  });
}

/** What was not told by serial or date has a row of its own. */
function foundIn(
  rows: readonly DistributionDetail[],
  noBatch: string,
  isDated: boolean,
): Partial<DistributionEntries> {
  const sum = (column: 'DistShelfQty' | 'DistStoreQty') => sumOf(rows, (row) => row[column]);
  const counts = rows
    .filter(({ ItemBatch }) => ItemBatch !== noBatch)
    .map(
      ({ DistShelfQty, DistStoreQty, ItemBatch }): FoundCount => ({
        ...{ ItemBatch, isDated, ShelfQty: DistShelfQty, StoreQty: DistStoreQty },
      }),
    );
  const { PictureID = null } = rows[0] ?? {};
  const pictures = PictureID === null ? [] : [PictureID];
  return { ShelfQty: sum('DistShelfQty'), StoreQty: sum('DistStoreQty'), IsExist: 1, counts, pictures };
}

/** What the customer still has he need not order: his suggested order shrinks by what was found. */
import type { Transaction } from '../../../../data/database/Transaction.ts';
import { sql } from '../../../../data/sql.ts';
import type { DistributionDetail } from '../../../../data/tables/distributions.ts';
import type { CommitStep } from '../draft.ts';

export type FoundGoods = Pick<DistributionDetail, 'ItemID' | 'DistShelfQty' | 'DistStoreQty'>;

/** Below 0 he has more than he needs. It is kept, since what was found may be corrected. */
const CHANGE = sql<never, [customerId: number, itemId: number, quantity: number]>`
  UPDATE bfrdCustomerSuggestedOrder SET SuggestedQuantity = SuggestedQuantity + ?3 WHERE CustomerID = ?1 AND ItemID = ?2`;

const lowerSuggestions: CommitStep = async (tx, _, { rows, voucher }) => {
  if (!voucher.kind.isDistribution) return;
  await changeSuggestions(
    tx,
    voucher.terms.CustomerID,
    (rows.bfruDistributionDetail ?? []) as FoundGoods[],
    -1,
  );
};
export default lowerSuggestions;

export async function changeSuggestions(
  tx: Transaction,
  customerId: number,
  found: readonly FoundGoods[],
  sign: 1 | -1,
): Promise<void> {
  await tx.executeEach(
    CHANGE.text,
    found.map(({ ItemID, DistShelfQty, DistStoreQty }) => [
      customerId,
      ItemID,
      sign * (DistShelfQty + DistStoreQty),
    ]),
  );
}

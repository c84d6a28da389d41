/** What the customer still has he need not order: his suggested order shrinks by what was found. */
import { sql } from '../../../../data/sql.ts';
import type { DistributionDetail } from '../../../../data/tables/distributions.ts';
import type { CommitStep } from '../saveVoucher.ts';

const LOWER = sql<never, [customerId: number, itemId: number, found: number]>`
  UPDATE bfrdCustomerSuggestedOrder SET SuggestedQuantity = MAX(0, SuggestedQuantity - ?3)
  WHERE CustomerID = ?1 AND ItemID = ?2`;

const lowerSuggestions: CommitStep = async (tx, _, { rows, stamp, voucher }) => {
  // What is only corrected has lowered it already.
  if (!voucher.kind.isDistribution || stamp.edited) return;
  const found = (rows.bfruDistributionDetail ?? []) as DistributionDetail[];
  await tx.executeEach(
    LOWER.text,
    found.map(({ ItemID, DistShelfQty, DistStoreQty }) => [
      voucher.terms.CustomerID,
      ItemID,
      DistShelfQty + DistStoreQty,
    ]),
  );
};
export default lowerSuggestions;

/** What documents count in tables of the company, besides money: postings for the ledger, which change nothing themselves. */
import type { DistributionDetail } from '../../data/tables/distributions.ts';
import { type DocumentName, type Posting, sourceIn } from './posting.ts';

const distributionSource = sourceIn('bfruDistributionHeader');
const returnSource = sourceIn('bfruReturnHeader');
const couponSource = sourceIn('bfruCouponRedeemHeader');
const requestSource = sourceIn('bfruSRHeader');

export type FoundGoods = Pick<DistributionDetail, 'ItemID' | 'DistShelfQty' | 'DistStoreQty'>;

/** What a shop still has it need not order. Below 0 it has more than it needs. */
export const foundInShop = (
  distribution: DocumentName,
  CustomerID: number,
  found: readonly FoundGoods[],
): Posting[] =>
  found.map(({ DistShelfQty, DistStoreQty, ItemID }) => ({
    source: distributionSource(distribution),
    table: 'bfrdCustomerSuggestedOrder',
    key: { CustomerID, ItemID },
    add: { SuggestedQuantity: -(DistShelfQty + DistStoreQty) },
  }));

/** Goods that a customer has asked to be fetched wait there no more. */
export const fetchedAtRequest = (returned: DocumentName, CustomerID: number): Posting => ({
  source: returnSource(returned),
  table: 'bfrdCustomer',
  key: { CustomerID },
  add: { PendingReturnRequestCount: -1 },
});

/** A technician has the goods for so many of his coupons. */
export const redeemedCoupons = (
  redemption: DocumentName,
  CustomerUserID: number,
  coupons: number,
): Posting => ({
  source: couponSource(redemption),
  table: 'bfrdCustomerUser',
  key: { CustomerUserID },
  add: { NoOfRedeemedCoupons: -coupons },
});

/** A special discount is taken out of a budget. */
export const grantedDiscount = (
  SpecialDiscountGuid: string,
  SpecialDiscountInvoiceBudgetID: number,
  IssuedDiscount: number,
): Posting => ({
  source: { table: 'bfruSpecialDiscount', type: 0, number: SpecialDiscountGuid },
  table: 'bfrdSpecialDiscountInvoiceBudgetDef',
  key: { SpecialDiscountInvoiceBudgetID },
  add: { IssuedDiscount },
});

/** Goods that the salesman waits for, by their value, or requests to take some back, by their number. */
export const pendingRequest = (
  request: DocumentName,
  OwnerID: number,
  add: { OwnerPendingSRVal: number } | { PendingUnloadSRCount: number },
): Posting => ({ source: requestSource(request), table: 'bfrdOwner', key: { OwnerID }, add });

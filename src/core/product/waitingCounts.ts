/** Counts of the company that documents change by what they hold. After a download one statement for each puts them right. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';

type Count = (app: App, tx: Transaction) => Promise<number>;

/** What was fetched from customers at their request waits there no more. */
export const countPickupsAfterSync: Count = (_, tx) =>
  tx.executeSql(`UPDATE bfrdCustomer SET PendingReturnRequestCount = MAX(0, PendingReturnRequestCount - fetched.Count)
    FROM (SELECT CustomerID, COUNT(*) AS Count FROM bfruReturnHeader
      WHERE DocumentNumber IS NOT NULL AND ReturnStatusID = 'A' AND _IsUploaded IS NOT 1 GROUP BY CustomerID) fetched
    WHERE fetched.CustomerID = bfrdCustomer.CustomerID`);

/** What a shop still has it need not order. */
export const lowerSuggestionsAfterSync: Count = (_, tx) =>
  tx.executeSql(`UPDATE bfrdCustomerSuggestedOrder SET SuggestedQuantity = SuggestedQuantity - found.Qty
    FROM (SELECT h.CustomerID, d.ItemID, SUM(d.DistShelfQty + d.DistStoreQty) AS Qty FROM bfruDistributionHeader h
      JOIN bfruDistributionDetail d ON d.DistType = h.DistType AND d.DistNumber = h.DistNumber
      WHERE h.DistStatusID = 'A' AND h._IsUploaded IS NOT 1
        AND h.DistType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'DISTRIBUTION')
      GROUP BY h.CustomerID, d.ItemID) found
    WHERE found.CustomerID = bfrdCustomerSuggestedOrder.CustomerID AND found.ItemID = bfrdCustomerSuggestedOrder.ItemID`);

/** Technicians have the goods for these coupons. */
export const countCouponsAfterSync: Count = (_, tx) =>
  tx.executeSql(`UPDATE bfrdCustomerUser SET NoOfRedeemedCoupons = MAX(0, NoOfRedeemedCoupons - redeemed.Count)
    FROM (SELECT CustomerUserID, SUM(NoOfCoupons) AS Count FROM bfruCouponRedeemHeader
      WHERE CouponRedeemStatusID = 'A' AND _IsUploaded IS NOT 1 GROUP BY CustomerUserID) redeemed
    WHERE redeemed.CustomerUserID = bfrdCustomerUser.CustomerUserID`);

/** The customer's orders that wait for their upload, or that the company has refused, as far as the salesman may change them. */
import type { App } from '../../../app.ts';
import { sql } from '../../../data/sql.ts';
import { IS_ONLY_HERE } from '../../../data/sync/upload/queries.ts';
import type { FeatureCode, VoucherKind } from '../../model/voucherKinds.ts';

export interface EarlierOne {
  type: number;
  number: string;
  date: string;
  total: number;
}

/** The codes come as a JSON list. An order from a quotation stays as it was offered. */
const ORDERS = sql<EarlierOne & { hasOwnTaxes: 0 | 1 }, [customerId: number, codes: string]>`
  SELECT OrderType AS type, OrderNumber AS number, OrderDate AS date, OrderTotalVal AS total,
    OrderTaxExciseTotalVal <> 0 OR OrderDiscountVal <> 0 AS hasOwnTaxes FROM bfruOrderHeader
  WHERE CustomerID = ?1 AND OrderStatusID = 'A' AND ${IS_ONLY_HERE} AND coalesce(DocumentNumber, OrderNumber) = OrderNumber
    AND OrderType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN (SELECT value FROM json_each(?2)))
  ORDER BY Id DESC`;

const codes: Partial<Record<FeatureCode, readonly string[]>> = {
  O: ['ORDER', 'FREEORDER'],
  CO: ['CUSSTOCKREQ'],
  QO: ['ORDER', 'FREEORDER'],
};

export async function readEarlierOnes(
  { data, tolka }: App,
  { featureCode, hasPlainTaxes }: VoucherKind,
  customerId: number,
): Promise<EarlierOne[]> {
  const ofKind = codes[featureCode];
  if (!ofKind) return [];
  const orders = await data.transaction(async (tx) => {
    const editable: string[] = [];
    for (const code of ofKind)
      if (await tolka.havePrivilegeVou(tx, code, tolka.VouPrivilegEdit)) editable.push(code);
    return tx.getData(ORDERS, customerId, JSON.stringify(editable));
  });
  // The order screen would calculate some of them otherwise: these are left to the voucher screen.
  return hasPlainTaxes ? orders.filter(({ hasOwnTaxes }) => !hasOwnTaxes) : orders;
}

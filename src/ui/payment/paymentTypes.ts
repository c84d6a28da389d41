/** The kinds of payments that a customer is offered for a voucher. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentType } from '../../data/tables/payments.ts';
import { CASH, SPAN } from './paymentKinds.ts';

export interface OfferedPaymentType extends PaymentType {
  /** The vouchers that are not paid in this way. */
  VouTypeCodes: readonly string[];
}

const TYPES = sql<PaymentType>`SELECT * FROM bfrdPaymentType ORDER BY Id`;

/** The customer's rows go before the salesman's, and count only where he has one as well. */
const HIDDEN = sql<{ PaymentType: number; VouTypeCode: string }, [customerId: number]>`
  SELECT o.PaymentType, COALESCE(c.VouTypeCode, o.VouTypeCode) AS VouTypeCode
  FROM bfrdOwnerPaymentVouMatrix o LEFT JOIN bfrdCustomerPaymentVouMatrix c
    ON c.PaymentType = o.PaymentType AND c.VouTypeID = o.VouTypeID AND c.CustomerID = ?
  WHERE COALESCE(c.IsShow, o.IsShow) = 0`;

/** The vouchers that this customer does not pay in cash. */
export async function paidWithoutCash(tx: Transaction, customerId: number): Promise<string[]> {
  const hidden = await tx.getData(HIDDEN, customerId);
  return hidden.filter(({ PaymentType }) => PaymentType === CASH).map(({ VouTypeCode }) => VouTypeCode);
}

export async function getPaymentTypes(
  { core }: App,
  tx: Transaction,
  customerId: number,
): Promise<OfferedPaymentType[]> {
  const types = await tx.getData(TYPES);
  const hidden = await tx.getData(HIDDEN, customerId);
  return types
    .filter(({ PaymentType }) => PaymentType !== SPAN || core.deviceType === 'Desktop')
    .map((type) => ({
      ...type,
      VouTypeCodes: hidden
        .filter(({ PaymentType }) => PaymentType === type.PaymentType)
        .map(({ VouTypeCode }) => VouTypeCode),
    }));
}

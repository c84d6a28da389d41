/**
 * E-invoices that the tax authority has not taken. The company may have cancelled such a voucher in the meantime, of
 * which the device learns here.
 */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import { isNewestEInvoice } from '../data/tables/einvoice.ts';

export interface RejectedVoucher {
  VoucherType: 'Invoice' | 'Return';
  VoucherTypeID: number;
  VoucherNumber: string;
  CustomerID: number;
}

/** Refused ones only: those that still wait for an answer may yet be taken. Records that the company has sent may not name the customer. */
const rejected = (kind: RejectedVoucher['VoucherType']) => `
  SELECT '${kind}' AS VoucherType, v.VoucherType AS VoucherTypeID, v.VoucherNumber, h.CustomerID
  FROM bfruZatcaVoucher v JOIN bfru${kind}Header h
    ON h.${kind}Type = v.VoucherType AND h.${kind}Number = v.VoucherNumber AND h.${kind}StatusID <> 'C'
  WHERE ?1 IN (0, h.CustomerID) AND v.IsCompleted = 0 AND coalesce(v.ZatcaStatusID, 3) = 3
    AND ${isNewestEInvoice('v')} AND ${isOwn('v.')}`;
const REJECTED = sql<
  RejectedVoucher,
  [customerId: number]
>`${rejected('Invoice')} UNION ALL ${rejected('Return')}`;

/** The refused e-invoices of a customer that are not cancelled; with 0, those of all customers. */
export const rejectedVouchers = (tx: Transaction, customerId: number) => tx.getData(REJECTED, customerId);

/** The states of vouchers that the company has cancelled or deleted. */
const CANCELLED = ['C', 'D'];

/** Whether the company has cancelled a voucher, or deleted it. Nothing when it does not answer. */
export async function isCancelledThere(
  { sync }: App,
  kind: RejectedVoucher['VoucherType'],
  voucherNumber: string,
): Promise<boolean | undefined> {
  const outcome = await sync.request<{ data: { VoucherStatusID: string }[] }>(
    'GetVoucherStatus',
    { voucherNumber, voucherType: kind === 'Invoice' ? 1 : 2 },
    { standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  if (!outcome.ok) return outcome.reason === 'refused' ? false : undefined;
  return CANCELLED.includes(outcome.reply.data?.[0]?.VoucherStatusID ?? '');
}

/**
 * Asks the company about each of them. Ends early when it cannot be reached: the vouchers left stay as they are.
 */
export async function checkVoucherStatus(app: App, vouchers: readonly RejectedVoucher[]): Promise<void> {
  for (const voucher of vouchers) {
    const isCancelled = await isCancelledThere(app, voucher.VoucherType, voucher.VoucherNumber);
    if (isCancelled === undefined) return;
    if (isCancelled) await followCompany(app, voucher);
  }
}

async function followCompany(app: App, voucher: RejectedVoucher): Promise<void> {
  const { VoucherNumber, VoucherTypeID: VoucherType } = voucher;
  const { takeBack } = await import('./cancelVoucher.ts');
  await takeBack(
    app,
    { VouTypeID: VoucherType, VouNumber: VoucherNumber },
    {
      isCancelledThere: true,
      isAlone: true,
      // Nobody has to correct it any more.
      end: (tx) =>
        tx.updateData({
          bfruZatcaVoucher: [{ pk: { VoucherType, VoucherNumber }, dt: { IsCompleted: 1 } }],
        }),
    },
  );
}

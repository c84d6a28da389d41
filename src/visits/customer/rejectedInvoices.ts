/** E-invoices that the tax authority has rejected are put in order with the company before the salesman leaves. */
import type { App } from '../../app.ts';

/** However it ends, the customer can be left: what is still open comes up again at the next visit. */
export async function settleRejectedInvoices(app: App, customerId: number): Promise<void> {
  const { data, sales, sync } = app;
  const vouchers = await data.transaction((tx) => sales.getPendingZatcaRejectedVouchers(tx, customerId));
  if (vouchers.length === 0) return;
  await sales.checkVoucherStatus(vouchers);
  const synced = await sync.fullSync();
  if (!synced.ok) await sync.explain(synced, { name: 'EODSync' });
}

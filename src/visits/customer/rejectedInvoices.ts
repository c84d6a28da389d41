/** E-invoices that the tax authority has rejected are put in order with the company before the salesman leaves. */
import type { App } from '../../app.ts';

const NO_CONNECTION = 'The connection is not available';
/** Failures that the user is told by their names, and what the company's engineers read of them. */
const FAILURES: Readonly<Record<string, string>> = {
  InvalidConnection: NO_CONNECTION,
  missingSyncData: 'missing Sync Data',
  OwnerNotAssigned: 'Owner Not Assigned',
};

/** However it ends, the customer can be left: what is still open comes up again at the next visit. */
export async function settleRejectedInvoices(app: App, customerId: number): Promise<void> {
  const { core, data, sales, sync } = app;
  const vouchers = await data.transaction((tx) => sales.getPendingZatcaRejectedVouchers(tx, customerId));
  if (vouchers.length === 0) return;
  await sales.checkVoucherStatus(vouchers);
  const synced = await sync.fullSync({ syncDownloadGuid: crypto.randomUUID() });
  if (synced.ok) return;

  const { message, params } = synced;
  sync.insertSyncException({
    HHExceptionFunction: 'EODSync',
    HHExceptionMessage: 'EODSync',
    HHExceptionTrack: FAILURES[message ?? ''] ?? NO_CONNECTION,
  });
  // Without a message he has stopped it himself.
  if (message) await core.showMessage(message in FAILURES ? message : 'SyncExeption', params);
}

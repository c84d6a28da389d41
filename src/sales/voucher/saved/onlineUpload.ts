/** Who sells from the warehouse tells it at once what is gone. The screen waits for it, the words come after it has closed. */
import { type Done, failed } from '../../../data/outcomes.ts';
import type { SyncController } from '../../../data/sync/SyncController.ts';
import { Scope } from '../../../data/tables/sync.ts';
import type { Follow } from '../save.ts';

/** The value of `SynchBehaviourForOnlineVouchers` with which the company's data are renewed as well. */
const SYNCHRONISES = 1;

const tellWarehouse: Follow = async ({ core, sync, tolka, voucher }) => {
  const { terms, totals } = voucher;
  if (!terms.AllowOnlineInvoice || totals.InvoiceTotalQty === 0) return undefined;
  const isSync = tolka.getSetting('SynchBehaviourForOnlineVouchers', 0) === SYNCHRONISES;
  const ended = await (isSync ? synchronise(sync) : sync.fullUpload());
  return () =>
    ended.ok
      ? core.showMessage(isSync ? 'InvoiceUploadedSuccessfully' : 'finishUpload')
      : sync.explain(ended, { name: 'onlineInvoice' });
};
export default tellWarehouse;

/** New data come also where the company does not want the invoice, and then nothing is gone from its warehouse. */
async function synchronise(sync: SyncController): Promise<Done> {
  const ended = await sync.runScope(Scope.Sync, { IncludeMedia: 0, uploadImage: 0 });
  return ended.ok && ended.refused > 0 ? failed('missingSyncData') : ended;
}

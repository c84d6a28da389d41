/** Who sells from the warehouse tells it at once what is gone. The screen waits for it, the words come after it has closed. */
import type { Follow } from '../save.ts';

/** The value of `SynchBehaviourForOnlineVouchers` with which the company's data are renewed as well. */
const SYNCHRONISES = 1;

const tellWarehouse: Follow = async ({ core, sync, tolka, voucher }) => {
  const { terms, totals } = voucher;
  if (!terms.AllowOnlineInvoice || totals.InvoiceTotalQty === 0) return undefined;
  const isSync = tolka.getSetting('SynchBehaviourForOnlineVouchers', 0) === SYNCHRONISES;
  const ended = await (isSync ? sync.fullSync({ IncludeMedia: 0, uploadImage: 0 }) : sync.fullUpload());
  return () =>
    ended.ok
      ? core.showMessage(isSync ? 'InvoiceUploadedSuccessfully' : 'finishUpload')
      : sync.explain(ended, { name: 'onlineInvoice' });
};
export default tellWarehouse;

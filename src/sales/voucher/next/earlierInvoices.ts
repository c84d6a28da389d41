/**
 * The company may want to know with which invoices all returned goods were sold. What the device does not know of them, the company
 * is asked for.
 */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../../model/lines.ts';
import { returnableQty } from '../../model/returns/earlierInvoice.ts';
import { quantityOf } from '../../model/returns/earlierSales.ts';
import type { Totals } from '../../model/totals.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { getReturnFromMultiInvoiceOnline } from '../returns/companySales.ts';

messages({
  ReturnOverInvoices: [
    "The customer's invoices have less\n{0}",
    'المتوفر في فواتير العميل أقل\n{0}',
    'Les factures du client en comptent moins\n{0}',
  ],
  'ReturnOverInvoices.offline': [
    'The invoices of these goods are not known here\n{0}',
    'فواتير هذه البضاعة غير معروفة هنا\n{0}',
    'Les factures de ces articles ne sont pas connues ici\n{0}',
  ],
});

/** Once for what is on the voucher. */
const asked = new WeakSet<Totals>();

/** How much may still come back. A download may have brought other returns since it was entered. */
const leftOf = ({ rfi, rfmi }: Line): number | undefined =>
  rfi ? returnableQty(rfi) : rfmi && quantityOf(rfmi);

const haveInvoices: Check<InvoiceController> = (screen) => {
  const { core, utils, voucher } = screen;
  const short = voucher.filled.filter((line) => line.ReturnItemQty > (leftOf(line) ?? line.ReturnItemQty));
  if (short.length === 0) return undefined;
  // Of the one that was picked all is known.
  if (!voucher.rfi && !asked.has(voucher.totals)) {
    const fetch = async () => {
      await getReturnFromMultiInvoiceOnline(screen);
      asked.add(voucher.totals);
      return true;
    };
    return { message: 'Loading', fetch };
  }
  const names = short.map(
    (line) => `${core.lan(line, 'ItemName')}: ${utils.unitText(line, leftOf(line)!) || '0'}`,
  );
  return { message: 'ReturnOverInvoices', params: [names.join('\n')] };
};
export default haveInvoices;

/**
 * The company may want to know with which invoices all returned goods were sold. What the device does not know of them, the company
 * is asked for.
 */
import { messages } from '../../../base/texts.ts';
import type { Check } from '../../model/asking.ts';
import { quantityOf } from '../../model/earlierSales.ts';
import type { Totals } from '../../model/totals.ts';
import { getReturnFromMultiInvoiceOnline } from '../companySales.ts';
import type { InvoiceController } from '../InvoiceController.ts';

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

const haveInvoices: Check<InvoiceController> = (screen) => {
  const { core, utils, voucher } = screen;
  const short = voucher.filled.filter(({ ReturnItemQty, rfmi }) => rfmi && ReturnItemQty > quantityOf(rfmi));
  if (short.length === 0) return undefined;
  if (!asked.has(voucher.totals)) {
    const fetch = async () => {
      await getReturnFromMultiInvoiceOnline(screen);
      asked.add(voucher.totals);
      return true;
    };
    return { message: 'Loading', fetch };
  }
  const names = short.map(
    (line) => `${core.lan(line, 'ItemName')}: ${utils.unitText(line, quantityOf(line.rfmi!)) || '0'}`,
  );
  return { message: 'ReturnOverInvoices', params: [names.join('\n')] };
};
export default haveInvoices;

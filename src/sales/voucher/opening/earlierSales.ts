/** Where goods come back from the customer's invoices and the device knows none but its own, the company does. */
import type { Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../../model/lines.ts';
import type { Terms } from '../../model/terms.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { getAvailableItemForReturn } from '../returns/companySales.ts';

/** Once, and again after each download. */
const asked = new WeakSet<Terms>();

const knowsSales: Check<InvoiceController> = (screen) => {
  const { itemList, voucher } = screen;
  const isTold = ({ rfmi }: Line): boolean => rfmi?.some(({ InvoiceID }) => InvoiceID > 0) ?? false;
  const isKnown = !voucher.kind.isMultiInvoiceReturn || [...voucher.lines].some(isTold);
  if (isKnown || asked.has(voucher.terms)) return undefined;
  asked.add(voucher.terms);
  const fetch = async () => {
    // Without an answer the list says that there is nothing.
    await getAvailableItemForReturn(screen);
    itemList.filter();
    return true;
  };
  return { message: 'Loading', fetch };
};
export default knowsSales;

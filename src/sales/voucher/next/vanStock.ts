/** The van may hold less than when a quantity was entered: after a download, or a restart. */
import { messages } from '../../../base/texts.ts';
import type { Check } from '../../model/asking.ts';
import { sellsOnline } from '../../model/onlineStock.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ItemOverVan: [
    '{0}: the van holds only {1}',
    '{0}: في الشاحنة {1} فقط',
    '{0} : seulement {1} dans le véhicule',
  ],
});

const isInVan: Check<InvoiceController> = ({ core, utils, voucher }) => {
  // The warehouse is asked before the voucher leaves its summary.
  if (sellsOnline(voucher)) return undefined;
  const line = voucher.filled.find(
    ({ ItemIsService, InvoiceTotalQty, VanQty }) => !ItemIsService && InvoiceTotalQty > VanQty,
  );
  if (!line) return undefined;
  return { message: 'ItemOverVan', params: [core.lan(line, 'ItemName'), utils.unitText(line, line.VanQty)] };
};
export default isInVan;

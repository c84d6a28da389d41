/** The van may hold less than when a quantity was entered: after a download, or a restart. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../../model/lines.ts';
import { sellsOnline } from '../../model/onlineStock.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ItemOverVan: [
    '{0}: the van holds only {1}',
    '{0}: في الشاحنة {1} فقط',
    '{0} : seulement {1} dans le véhicule',
  ],
});

export const isOverVan = ({ InvoiceTotalQty, ItemIsService, VanQty }: Line): boolean =>
  !ItemIsService && InvoiceTotalQty > VanQty;

const told = ({ core, utils }: InvoiceController, line: Line): [name: string, there: string] => [
  core.lan(line, 'ItemName'),
  utils.unitText(line, line.VanQty),
];
export const vanText = (screen: InvoiceController, line: Line): string =>
  screen.text('ItemOverVan', ...told(screen, line));

const isInVan: Check<InvoiceController> = (screen) => {
  // The warehouse is asked before the voucher leaves its summary.
  if (sellsOnline(screen.voucher)) return undefined;
  const line = screen.voucher.filled.find(isOverVan);
  return line && { message: 'ItemOverVan', params: told(screen, line) };
};
export default isInVan;

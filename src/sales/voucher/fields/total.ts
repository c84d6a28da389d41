/** The customer says how much money he has for an item. */
import { enterSoldQuantity } from '../../model/entries/soldQuantity.ts';
import { quantityFor } from '../../model/entries/totalValue.ts';
import { field } from '../fields.ts';

export default field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemTotalVal',
  fieldType: 'money',
  title: ['Line total', 'إجمالي السطر', 'Total de la ligne'],
  isOffered: (line) => quantityFor(line, 1) !== undefined,
  confirm: (line, value) =>
    enterSoldQuantity({ ...screen.entry(line, quantityFor(line, value) ?? 0), use: 'ItemQty' }, screen.asker),
}));

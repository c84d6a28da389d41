import { enterSoldQuantity } from '../../model/entries/soldQuantity.ts';
import { field } from '../fields.ts';
import texts from '../texts.ts';

export default field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemQty',
  fieldType: 'unitQty',
  title: texts.sold,
  focusUnitFieldName: 'DefaultSalesUnit',
  available: ({ ItemIsService, VanQty, InvoiceBonusQty }) =>
    ItemIsService ? null : VanQty - InvoiceBonusQty,
  confirm: (line, value) => enterSoldQuantity(screen.entry(line, value), screen.asker),
}));

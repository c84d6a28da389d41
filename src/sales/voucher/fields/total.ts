/** The customer says how much money he has for an item. */
import { enterSoldQuantity, quantityFor } from '../../model/entries/soldQuantity.ts';
import { field } from '../fields.ts';

export default field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemTotalVal',
  fieldType: 'money',
  title: ['Line total', 'إجمالي السطر', 'Total de la ligne'],
  // Discounts are fractions of 1. With 0.5 and 0.5 nothing is left to pay, and no quantity could
  // make up the sum.
  isOffered: ({ Invoice: { CashDiscountPer, ItemDiscountPer, ItemPriceUnit1 } }) =>
    ItemPriceUnit1 > 0 &&
    CashDiscountPer + ItemDiscountPer < 1 &&
    screen.voucher.header.invoiceType !== 'freeInvoice',
  confirm: (line, value) => {
    // The money is only a way to a quantity, which then passes the same checks as one typed
    // directly.
    const quantity = quantityFor(screen.voucher, line, value);
    if (quantity === undefined) return false;
    return enterSoldQuantity({ ...screen.entry(line, quantity), use: 'ItemQty' }, screen.asker);
  },
}));

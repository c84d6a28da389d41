/** What a customer has bought on credit stands among his open invoices from the next download on. */
import { bfrdInvoiceAging, type InvoiceAging } from '../../src/data/tables/customers.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  tableOf<InvoiceAging>(data, 'bfrdInvoiceAging').push(
    ...uploaded('bfruInvoiceAging').map((debt) =>
      withColumns<InvoiceAging>(bfrdInvoiceAging, { ...debt, NewPaymentVal: 0 }),
    ),
  );
});

/** For tests without a screen: a customer pays all that he owes, in cash. What is more than that he has in advance. */
import type { App } from '../app.ts';
import type { DocumentName } from '../core/product/posting.ts';
import { Approvals } from '../ui/access-card/Approvals.ts';
import { CASH } from '../ui/payment/paymentKinds.ts';
import { Collection, nameOf } from './collection/Collection.ts';
import { readOpenInvoices } from './collection/queries.ts';
import { writeCollection } from './collection/saveCollection.ts';

/** Its receipt. */
export async function collectAll(app: App, customerId: number, Value: number): Promise<DocumentName> {
  // The customer, his open invoices, the number and the receipt all go through one `tx`, so the
  // receipt is written from what that transaction has read.
  const saved = await app.tolka.saveDocument(async (tx, save) => {
    const customer = (await app.customer.getCustomer(tx, customerId))!;
    const approvals = new Approvals(app);
    const collection = new Collection(app, {
      customer,
      invoices: await readOpenInvoices(app, tx, customer),
      LOBID: null,
      isFromCollectionPlan: 0,
      withoutCash: false,
      approvals: () => approvals,
    });
    // Ticks every open invoice before the money is entered. With 11.50 owed and a `Value` of 20,
    // the invoice is settled and 8.50 is left in advance.
    collection.change({ ticked: collection.invoices.map(nameOf) });
    collection.pay([{ PaymentTypeID: CASH, CurrencyID: 1, Checked: 1, Value }]);
    // Taken before writing, because `writeCollection` needs the number and the caller gets it as
    // his answer.
    const vou = await save.takeNumber('RECEIPT');
    await writeCollection(tx, save, collection, { vou, signed: {} }, { of: '[]', documents: undefined });
    return vou;
  });
  return saved!;
}

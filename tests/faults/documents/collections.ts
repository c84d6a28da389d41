import { Collection, nameOf } from '../../../src/payments/collection/Collection.ts';
import { readOpenInvoices } from '../../../src/payments/collection/queries.ts';
import { writeCollection } from '../../../src/payments/collection/saveCollection.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { CASH, CHEQUE } from '../../../src/ui/payment/paymentKinds.ts';
import { documentKind } from '../documentKind.ts';
import { CustomerID } from '../smallCompany.ts';

/** The customer pays some of what he owes, in part or too much of it; some of it is forgiven. */
export default documentKind(async (app, random) => {
  const { customer, invoices } = await app.data.transaction(async (tx) => {
    const customer = (await app.customer.getCustomer(tx, CustomerID))!;
    return { customer, invoices: await readOpenInvoices(app, tx, customer) };
  });
  const ticked = invoices
    .filter(() => random.isOnceIn(2))
    .map((one) => ({ ...one, disc: random.pick([0, 0.02]) }));
  if (ticked.length === 0) return;
  const approvals = new Approvals(app);
  const collection = new Collection(app, {
    ...{ customer, invoices: ticked, LOBID: null, isFromCollectionPlan: 0, withoutCash: false },
    approvals: () => approvals,
  });
  collection.change({ ticked: ticked.map(nameOf), InvoiceCustomAllowance: random.pick([0, 0, 1]) });
  const { CurrencyID, InvoiceTotalVal, toMoney } = collection.terms;
  const pay = (PaymentTypeID: number, part: number) => ({
    ...({ PaymentTypeID, CurrencyID, Checked: 1 } as const),
    Number: String(random.below(1e6)),
    Value: toMoney(InvoiceTotalVal * part),
  });
  collection.pay([pay(CASH, random.pick([0.1, 0.5, 1.1])), pay(CHEQUE, random.pick([0, 0.5]))]);
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('RECEIPT');
    await writeCollection(tx, save, collection, { vou, signed: {} });
    return vou;
  });
});

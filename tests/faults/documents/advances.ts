/*
 * Saves one advance of a customer, paid partly in cash and partly by cheque. The customer is read
 * first, since the advance is built on it and its terms give the currency of both payments. The
 * payments are entered before the save, which then takes a number and writes the advance under it.
 */
import { AdvancePayment } from '../../../src/payments/advance-payment/AdvancePayment.ts';
import { writeAdvance } from '../../../src/payments/advance-payment/saveAdvance.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { CASH, CHEQUE } from '../../../src/ui/payment/paymentKinds.ts';
import { documentKind } from '../documentKind.ts';
import { CustomerID } from '../smallCompany.ts';

/** Money that the customer pays before there is an invoice. Later sales are paid from it. */
export default documentKind(async (app, random) => {
  const customer = (await app.data.transaction((tx) => app.customer.getCustomer(tx, CustomerID)))!;
  const approvals = new Approvals(app);
  const advance = new AdvancePayment(app, customer, () => approvals);
  const { CurrencyID } = advance.terms;
  // Each value is at least 1, even when `below(200)` gives 0.
  advance.pay(
    [CASH, CHEQUE].map((PaymentTypeID) => ({
      ...({ PaymentTypeID, CurrencyID, Checked: 1 } as const),
      Number: String(random.below(1e6)),
      Value: 1 + random.below(200),
    })),
  );
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('ADVANCENOTE');
    await writeAdvance(tx, save, advance, vou);
    return vou;
  });
});

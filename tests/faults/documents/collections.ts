import { sql } from '../../../src/data/sql.ts';
import { Collection, nameOf, type OpenInvoice } from '../../../src/payments/collection/Collection.ts';
import type { BonusItem, BonusOption, Offer } from '../../../src/payments/collection/promotions/offers.ts';
import { readOpenInvoices } from '../../../src/payments/collection/queries.ts';
import { makeEarned, writeCollection } from '../../../src/payments/collection/saveCollection.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { CASH, CHEQUE } from '../../../src/ui/payment/paymentKinds.ts';
import { documentKind } from '../documentKind.ts';
import { CustomerID, EARNED_ITEM } from '../smallCompany.ts';

/** Cash invoices that were unpaid until now say so no more. */
export const PAID_TOGETHER = 20;

/** What paying an invoice may earn: a free piece, money off, or both. */
const offerOn = (invoice: OpenInvoice, discount: number, isGood: boolean): Offer => ({
  ProDescLan1: null,
  ProDescLan2: null,
  ProDescLan3: null,
  ProDescLan4: null,
  InvoiceType: invoice.InvoiceType,
  InvoiceNumber: invoice.InvoiceNumber,
  ProID: 1,
  BonusSchemID: 1,
  PayPeriod: null,
  CheckedBonus: 1,
  CheckedDiscount: 1,
  sold: [],
  discount,
  name: nameOf(invoice),
  bonusTypes: isGood ? [{ BonusSchemOptionGroup: 'A', options: [option] }] : [],
});
const option: BonusOption = {
  BonusSchemOptionID: 1,
  BonusSchemOptionLabel: null,
  CanMixItems: 0,
  OptionQty: 1,
  items: [{ ItemID: EARNED_ITEM } as BonusItem],
};

const UNCLEARED = sql<{
  VoucherNumber: string;
}>`SELECT VoucherNumber FROM bfruZatcaVoucher WHERE ZatcaStatusID <> 2`;

/**
 * The customer pays some of what he owes, in part or too much of it; some of it is forgiven. He gets what he has earned by that, from the van
 * or by an order.
 */
export default documentKind(
  async (app, random) => {
    const { customer, invoices, uncleared } = await app.data.transaction(async (tx) => {
      const customer = (await app.customer.getCustomer(tx, CustomerID))!;
      const uncleared = (await tx.getData(UNCLEARED)).map(({ VoucherNumber }) => VoucherNumber);
      return { customer, uncleared, invoices: await readOpenInvoices(app, tx, customer) };
    });
    const ticked = invoices
      .filter(() => random.isOnceIn(2))
      .map((one) => ({ ...one, disc: random.pick([0, 0.02]) }));
    if (ticked.length === 0) return;
    const approvals = new Approvals(app);
    const collection = new Collection(app, {
      customer,
      invoices: ticked,
      LOBID: null,
      isFromCollectionPlan: 0,
      withoutCash: false,
      approvals: () => approvals,
    });
    collection.change({ ticked: ticked.map(nameOf) });
    const InvoiceCustomAllowance = Math.min(random.pick([0, 0, 1]), collection.terms.InvoiceTotalVal);
    collection.change({ InvoiceCustomAllowance });
    collection.offers = ticked
      .filter(({ InvoiceNumber }) => random.isOnceIn(2) && !uncleared.includes(InvoiceNumber))
      .map((one) =>
        offerOn(one, random.pick([0, collection.toMoney(one.RemainingVal / 10)]), random.isOnceIn(2)),
      );
    for (const offer of collection.offers) collection.choose(offer, { isOrdered: random.isOnceIn(2) });
    const { CurrencyID, InvoiceTotalVal, toMoney } = collection.terms;
    const pay = (PaymentTypeID: number, part: number) => ({
      ...({ PaymentTypeID, CurrencyID, Checked: 1 } as const),
      Number: String(random.below(1e6)),
      Value: toMoney(InvoiceTotalVal * part),
    });
    collection.pay([pay(CASH, random.pick([0.1, 0.5, 1.1])), pay(CHEQUE, random.pick([0, 0.5]))]);
    const at = app.core.getDate();
    const earned = await makeEarned(collection, at);
    await app.tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('RECEIPT');
      await writeCollection(tx, save, collection, { vou, signed: {} }, earned);
      return vou;
    }, at);
  },
  undefined,
  { changesEarlier: PAID_TOGETHER },
);

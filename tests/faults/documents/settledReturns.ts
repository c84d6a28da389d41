import type { InvoiceAging } from '../../../src/data/tables/customers.ts';
import { saveVoucher } from '../../../src/sales/model/save/saveVoucher.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';

/** Goods of which the value pays what the customer owes, is kept for him, or is paid out. At times he buys others with them. */
export default documentKind(async (app, random) => {
  const featureCode = random.pick(['R', 'IR']);
  const { voucher, lines } = testVoucher(app, [{}, {}], { featureCode });
  const { CustomerID, toMoney } = voucher.terms;
  const open = await app.data.transaction((tx) =>
    tx.getData<InvoiceAging, [number]>(
      { text: 'SELECT * FROM bfrdInvoiceAging WHERE CustomerID = ?' },
      CustomerID,
    ),
  );
  voucher.settlesBy = {
    mode: random.pick([5, 6, 8, 10]),
    PaymentMethodID: random.pick([1, 3]),
    open: open.map((invoice) => ({
      ...invoice,
      InvoiceRemainingVal: toMoney(invoice.InvoiceTotalVal - invoice.InvoicePaidVal - invoice.NewPaymentVal),
      InvoiceDueDiscount: 0,
    })),
  };
  voucher.enter(lines[0]!, 'Return', { ItemQty: 1 + random.below(30) });
  if (featureCode === 'IR') voucher.enter(lines[1]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveVoucher(app, voucher, { approvals: new Approvals(app), settle: async () => true });
});

/** How a salesman settles goods that come back: their value pays what the customer owes, is kept for him, or is paid out. */
import type { App } from '../../src/app.ts';
import type { InvoiceAging } from '../../src/data/tables/customers.ts';
import type { Voucher } from '../../src/sales/model/Voucher.ts';
import type { Random } from './random.ts';

export async function settle(app: App, voucher: Voucher, random: Random): Promise<void> {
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
      InvoiceDueDiscount: random.pick([0, 0.02, 0.05]),
    })),
  };
}

/** A wallet takes the money at once, not while the voucher is saved. */
import { paidBy, takeMoney } from '../../../documents/charge.ts';
import { WALLET } from '../../../ui/payment/paymentKinds.ts';
import { isAsked } from '../../../ui/payment/paymentOf.ts';
import type { WaysToPay } from '../../../ui/payment/WaysToPay.ts';
import { chargedVoucher } from '../../model/save/checks/customerChecks.ts';
import { readStamp } from '../../model/save/stamp.ts';
import type { InvoiceController } from '../InvoiceController.ts';

export async function payByWallet({ app, core, voucher }: InvoiceController, ways: WaysToPay): Promise<void> {
  const payment = ways.payments.find(isAsked);
  if (!payment?.Value) return;
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  const { date, numbers } = stamped.stamp;
  const invoice = numbers.invoice!;
  // There is no receipt before something is paid.
  const documents = { transactionDate: date, invoice, receipt: numbers.receipt ?? invoice };
  const charged = chargedVoucher(app, voucher, stamped.stamp);
  const taken = await takeMoney(app, charged, payment, documents);
  // What nobody knows yet stays in sight: the save looks for it again.
  if (taken !== 'unknown') ways.enter(WALLET, taken ? [paidBy(payment, taken)] : []);
}

import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { dueOf } from '../../../src/sales/model/voucherPayment.ts';
import { GEIDEA } from '../../../src/ui/payment/paymentKinds.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { told } from '../terminal.ts';

/** An invoice that is paid by card. At times the salesman gives it up when the payment was interrupted. */
export default documentKind(async (app, random) => {
  const { voucher, lines } = testVoucher(app, [{}]);
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  const { CurrencyID, CustomerID } = voucher.terms;
  const card = { PaymentTypeID: GEIDEA, CurrencyID, Checked: 1, Value: dueOf(voucher) } as const;
  voucher.change({ payments: [card] });
  for (let tries = 1 + random.below(4); tries > 0; tries--) {
    const saved = await told(() => saveAgreed(app, voucher));
    // He was charged for it once: what is left to tell of came late, for an earlier one.
    if (saved) return told(() => app.sales.settlePayments(CustomerID));
  }
  return random.isOnceIn(2) ? told(() => app.sales.settlePayments(CustomerID)) : undefined;
});

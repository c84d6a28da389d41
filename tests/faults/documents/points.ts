import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { dueOf } from '../../../src/sales/model/voucherPayment.ts';
import { getSpendablePoints } from '../../../src/ui/payment/customerStanding.ts';
import { CASH, LOYALTY_POINTS } from '../../../src/ui/payment/paymentKinds.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** A device may go to another salesman while an invoice is saved: his customers have no points. */
const HAS_NONE = 'PaymentExceedsCustomerPointBalance 0.00';

/** An invoice that is paid with points, as far as they reach, and the rest in cash. */
export default documentKind(async (app, random) => {
  const { voucher, lines } = testVoucher(app, [{}, {}]);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  const { CurrencyID, CustomerID, toMoney } = voucher.terms;
  const points = await app.data.transaction((tx) => getSpendablePoints(app, tx, CustomerID));
  const worth = points.reduce((sum, { ValueLeft }) => sum + ValueLeft, 0);
  const due = dueOf(voucher);
  const Value = toMoney(Math.min(worth, due * random.pick([0.25, 0.5, 1])));
  const kind = { CurrencyID, Checked: 1 } as const;
  voucher.change({
    payments: [
      { ...kind, PaymentTypeID: LOYALTY_POINTS, Value },
      { ...kind, PaymentTypeID: CASH, Value: toMoney(due - Value) },
    ],
  });
  return saveAgreed(app, voucher).catch((error) => {
    if (!String(error).includes(HAS_NONE)) throw error;
  });
});

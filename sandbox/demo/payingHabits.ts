/** A few customers of today's route pay, or are paid, in ways of their own. All others pay as the company's settings say. */
import { bfrdCustomerPaymentVouMatrix } from '../../src/data/tables/payments.ts';
import { bfrdCustomerSetting, bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { COUNTER_ACCOUNT } from './owners.ts';
import { chequesForCash } from './payments.ts';

/** By their places on the route. */
export const payingAt = { cheque: 3, refund: 5, code: 10, paper: 14 } as const;

/** Goods that come back pay what he owes; the rest he gets in cash. */
const PAID_OUT = 5;
/** Sales and returns alike he confirms with a code that is sent to his phone: it is 1234. */
const WITH_CODE = 5;
const ON_PAPER = 2;

export default demo(({ days }) => {
  const ofCustomer = (CustomerID: number, SettingCode: string, value: number) => ({
    CustomerID,
    SettingCode,
    Value: String(value),
    ValueType: 'int',
  });
  return [
    // Whoever wants to pay for a cash invoice later needs a supervisor who agrees.
    rows(bfrdSetting, [
      setting('AllowPaymentDelayForCashInvoices', 3),
      // Whose customers owe more than that has to collect it before he may let others wait.
      setting('MaxUnpaidPaymentsValue', 50),
    ]),
    rows(bfrdCustomerPaymentVouMatrix, [
      { CustomerID: customerOnRoute(days, payingAt.cheque), ...chequesForCash, IsShow: 1 },
    ]),
    rows(bfrdCustomerSetting, [
      // Who brings something back to the counter gets his money out of the till.
      ofCustomer(COUNTER_ACCOUNT, 'ReturnSettlementMode', PAID_OUT),
      ofCustomer(customerOnRoute(days, payingAt.refund), 'ReturnSettlementMode', PAID_OUT),
      ofCustomer(customerOnRoute(days, payingAt.code), 'RequireOTPForMobileOperations', WITH_CODE),
      ofCustomer(customerOnRoute(days, payingAt.paper), 'PaperReceiptNumberInSmart', ON_PAPER),
    ]),
  ];
});

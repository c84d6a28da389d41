/** What is not paid at once the customer owes from now on, and has to pay by the terms agreed with him. */
import { addDays, toTolkaDate, toTolkaString } from '../../../../base/dates.ts';
import { owe } from '../../../../core/product/money.ts';
import { sql } from '../../../../data/sql.ts';
import type { PaymentTerm } from '../../../../data/tables/customers.ts';
import { debtOf } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

const TERM = sql<PaymentTerm, [customerId: number]>`
  SELECT t.* FROM bfrdCustomer c JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID WHERE c.CustomerID = ?`;

const leaveDebt: CommitStep = async (tx, save, { voucher, stamp }) => {
  const { invoice } = stamp.numbers;
  const InvoiceTotalVal = voucher.totals.InvoiceItemTotalVal;
  const owed = debtOf(voucher);
  if (!invoice || owed <= 0) return;
  const { CustomerID } = voucher.terms;
  const term = await tx.getRecord(TERM, CustomerID);
  const until = addDays(toTolkaDate(stamp.date)!, term?.PaymentTermDueDays ?? 0);
  const debt = {
    InvoiceType: invoice.VouTypeID,
    InvoiceNumber: invoice.VouNumber,
    CustomerID,
    InvoiceDate: stamp.date,
    InvoiceDueDate: toTolkaString(until),
    InvoiceTotalVal,
    InvoicePaidVal: voucher.terms.toMoney(InvoiceTotalVal - owed),
    PaymentStatusID: 'N',
  };
  const InvoiceNearDueDate = toTolkaString(addDays(until, -(term?.PaymentTermNearDueDays ?? 0)));
  await save.insertData({
    bfruInvoiceAging: [debt],
    bfrdInvoiceAging: [{ ...debt, InvoiceNearDueDate, NewPaymentVal: 0 }],
  });
  await owe(tx, [debt]);
};
export default leaveDebt;

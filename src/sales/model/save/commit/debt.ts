/** What is not paid at once the customer owes from now on, and has to pay by the terms agreed with him. */
import { owe } from '../../../../core/product/money.ts';
import { debtOf } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

const leaveDebt: CommitStep = async (tx, save, { voucher, stamp }) => {
  const { invoice } = stamp.numbers;
  const InvoiceTotalVal = voucher.totals.InvoiceItemTotalVal;
  const owed = debtOf(voucher);
  if (!invoice || owed <= 0) return;
  const { CustomerID } = voucher.terms;
  const { InvoiceDueDate, InvoiceNearDueDate } = stamp.standing;
  const debt = {
    InvoiceType: invoice.VouTypeID,
    InvoiceNumber: invoice.VouNumber,
    CustomerID,
    InvoiceDate: stamp.date,
    InvoiceDueDate,
    InvoiceTotalVal,
    InvoicePaidVal: voucher.terms.toMoney(InvoiceTotalVal - owed),
    PaymentStatusID: 'N',
  };
  await save.insertData({
    bfruInvoiceAging: [debt],
    bfrdInvoiceAging: [{ ...debt, InvoiceNearDueDate, NewPaymentVal: 0 }],
  });
  await owe(tx, [debt]);
};
export default leaveDebt;

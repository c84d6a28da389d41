/** What a voucher changes in debts, in the salesman's hand, in what the customer has with the company, and in the figures of the day. */
import { messages } from '../../../../base/translations.ts';
import { dayWork } from '../../../../core/product/dayCounters.ts';
import {
  advanceNoteRows,
  moneyInHand,
  overspent,
  owed,
  paid,
  spentNotes,
} from '../../../../core/product/money.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import '../../../../ui/payment/texts.ts';
import { debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep } from '../draft.ts';

messages({
  PaymentIsSpent: [
    'This payment belongs to another document already',
    'هذه الدفعة مسجلة في مستند آخر',
    'Ce paiement appartient déjà à un autre document',
  ],
  'PaymentIsSpent.more': [
    'Tap it on the payment page to take it off there. What the customer has paid in advance he can pay with.',
    'اضغط عليها في صفحة الدفع لإزالتها. ويمكن للعميل الدفع مما دفعه مقدمًا.',
    "Touchez-le sur la page de paiement pour l'enlever. Le client peut payer avec ses acomptes.",
  ],
});

/** What is not paid at once the customer owes from now on, and has to pay by the terms agreed with him. */
export const leaveDebt: CommitStep = async (_, save, { voucher, stamp }) => {
  const { invoice } = stamp.numbers;
  const InvoiceTotalVal = voucher.totals.InvoiceItemTotalVal;
  const left = debtOf(voucher);
  if (!invoice || left <= 0) return;
  const { InvoiceDueDate, InvoiceNearDueDate } = stamp.standing;
  const debt = {
    InvoiceType: invoice.VouTypeID,
    InvoiceNumber: invoice.VouNumber,
    CustomerID: voucher.terms.CustomerID,
    InvoiceDate: stamp.date,
    InvoiceDueDate,
    InvoiceTotalVal,
    InvoicePaidVal: voucher.terms.toMoney(InvoiceTotalVal - left),
    PaymentStatusID: 'N',
  };
  await save.insertData({ bfruInvoiceAging: [debt] });
  await save.post(owed({ ...debt, InvoiceNearDueDate }));
};

/** What a return has paid of the customer's open invoices he owes no longer, and what is left of it he can pay with. */
export const settleReturn: CommitStep = async (_, save, { stamp, voucher }) => {
  const settlement = settlementOf(voucher);
  const { receipt, return: document } = stamp.numbers;
  if (!settlement || !document) return;
  const { CustomerID } = voucher.terms;
  const invoices = settlement.invoices.map(({ allowance, InvoiceSettleVal, ...invoice }) => ({
    ...invoice,
    InvoiceTotalPaidVal: InvoiceSettleVal + allowance,
  }));
  if (receipt) await save.post(paid(receipt, CustomerID, invoices));
  if (settlement.kept === 0) return;
  const vou = await save.takeNumberAlong('ADVANCENOTE');
  const { note, rows } = advanceNoteRows(stamp, vou, { CustomerID, value: settlement.kept, document });
  await save.insertData(rows);
  await save.post([note]);
};

/** What the salesman has received he holds until he hands it over. What was paid in advance may have been spent meanwhile. */
export const holdMoney: CommitStep = async (tx, save, { rows, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  if (!receipt) return;
  const payments = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  const spent = spentNotes(receipt, voucher.terms.CustomerID, payments);
  await save.post([...moneyInHand(receipt, payments), ...spent]);
  if (await overspent(tx, spent)) save.refuse('ExceedCustomerBalance');
};

/** The receipt tells of the money that a terminal has taken: from now on nobody looks for it. */
export const spendPayments: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  for (const { attempt } of voucherPayment(voucher).lines) {
    if (!receipt || !attempt) continue;
    if (!(await app.sales.spendPayment(tx, attempt, receipt))) save.refuse('PaymentIsSpent');
  }
};

/** What was sold, taken back and collected today, for home and the reports of the day. */
export const countDay: CommitStep = async (_, save, { rows, stamp, voucher: { kind, totals } }) => {
  const counted = dayWork(stamp.date, stamp.numbers, {
    sold: kind.isGiftDelivery ? 0 : totals.InvoiceItemTotalVal,
    returned: kind.isReturnRequest ? 0 : totals.ReturnItemTotalVal,
    payments: (rows.bfruReceiptDetail ?? []) as ReceiptDetail[],
  });
  await save.post(counted);
};

/** What a voucher changes in debts, in the salesman's hand, in what the customer has with the company, and in the figures of the day. */
import { dayWork } from '../../../../core/product/dayCounters.ts';
import { advanceNoteRows, owed } from '../../../../core/product/money.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import { payDebts } from '../../../../documents/payDebts.ts';
import { receivePayments } from '../../../../documents/receivePayments.ts';
import { debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep, PlainStep } from '../draft.ts';

/** What is not paid at once the customer owes from now on, and has to pay by the terms agreed with him. */
export const leaveDebt: PlainStep = async (_, save, { app, stamp, voucher }) => {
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
  await save.post(owed(app, { ...debt, InvoiceNearDueDate, LineOfBusinessID: voucher.header.LOBID }));
};

/** What a return has paid of the customer's open invoices he owes no longer, and what is left of it he can pay with. */
export const settleReturn: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const settlement = settlementOf(voucher);
  const { receipt, return: document } = stamp.numbers;
  if (!settlement || !document) return;
  const { CustomerID } = voucher.terms;
  const invoices = settlement.invoices.map(({ allowance, InvoiceSettleVal, ...invoice }) => ({
    ...invoice,
    InvoiceTotalPaidVal: InvoiceSettleVal + allowance,
  }));
  if (receipt) await payDebts(app, tx, save, { receipt, CustomerID, invoices });
  if (settlement.kept === 0) return;
  const vou = await save.takeNumberAlong('ADVANCENOTE');
  const advance = { CustomerID, value: settlement.kept, document };
  const { note, rows } = await advanceNoteRows(app, tx, stamp, vou, advance);
  await save.insertData(rows);
  await save.post([note]);
};

/** The receipt tells of the money: what the salesman holds, what was paid in advance, what a terminal has taken. */
export const takePayments: CommitStep = async (tx, save, { app, rows, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  if (!receipt) return;
  await receivePayments(app, tx, save, {
    receipt,
    CustomerID: voucher.terms.CustomerID,
    rows: (rows.bfruReceiptDetail ?? []) as ReceiptDetail[],
    payment: voucherPayment(voucher),
  });
};

/** What was sold, taken back and collected today, for home and the reports of the day. */
export const countDay: PlainStep = async (_, save, { rows, stamp, voucher: { kind, totals } }) => {
  // Gifts are not sold.
  const { invoice, ...others } = stamp.numbers;
  const sale = invoice && !kind.isGiftDelivery ? { invoice } : {};
  const counted = dayWork(
    stamp.date,
    { ...others, ...sale },
    {
      sold: totals.InvoiceItemTotalVal,
      returned: kind.isReturnRequest ? 0 : totals.ReturnItemTotalVal,
      payments: (rows.bfruReceiptDetail ?? []) as ReceiptDetail[],
    },
  );
  await save.post(counted);
};

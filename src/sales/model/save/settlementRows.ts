/**
 * The receipt of a return: it sets the value of the goods off against the invoices that it pays, and names what was paid out. Money
 * that leaves the salesman's hand stands below 0, as it does in his cash.
 */
import type { SaveObject } from '../../../data/database/Transaction.ts';
import { receiptLines } from '../../../ui/payment/receiptLines.ts';
import type { Settlement } from '../../../ui/payment/settlement.ts';
import type { Voucher } from '../Voucher.ts';
import { voucherPayment } from '../voucherPayment.ts';
import { receiptHeader, receiptKey } from './receiptHeader.ts';
import type { Stamp } from './stamp.ts';

/**
 * Builds the receipt of a return: a header, the payment lines, and one row for each settled
 * invoice followed by one for the return itself. Both the receipt and the return must have a
 * number in the stamp, since they are used without a check.
 */
export function settlementRows(voucher: Voucher, stamp: Stamp, settlement: Settlement): SaveObject {
  const { receipt, return: returned } = stamp.numbers;
  const { toMoney, CurrencyID } = voucher.terms;
  const payment = voucherPayment(voucher);
  const paidOut = payment.InvoicePaymentVal;
  const key = receiptKey(stamp);
  // The allowance counts as paid in the total but not in the payment. With 100 remaining, 60
  // settled and an allowance of 5, InvoiceTotalPaidVal is 65 and _InvoiceRemainingVal 35.
  const settled = settlement.invoices.map(({ allowance, InvoiceSettleVal, ...invoice }) => ({
    ...key,
    InvoiceType: invoice.InvoiceType,
    InvoiceNumber: invoice.InvoiceNumber,
    InvoiceTotalVal: invoice.InvoiceTotalVal,
    InvoicePaidVal: InvoiceSettleVal,
    ReceiptPaymentVal: InvoiceSettleVal,
    InvoicePaymentAllowance: allowance,
    InvoiceCustomAllowance: 0,
    InvoiceTotalPaidVal: toMoney(InvoiceSettleVal + allowance),
    _InvoiceDate: invoice.InvoiceDate,
    _InvoiceDueDate: invoice.InvoiceDueDate,
    _InvoiceRemainingVal: toMoney(invoice.InvoiceRemainingVal - InvoiceSettleVal - allowance),
  }));
  // What the return has given away, below 0. With 60 settled on one invoice and 40 paid out this
  // is -100; the payment values of both invoice rows then add up to -40, the same as
  // ReceiptTotalVal in the header.
  const used = -toMoney(settlement.InvoiceSettleVal + paidOut);
  // In the payment lines PaymentVal stands after the spread, so that the turned sign replaces the
  // value from receiptLines.
  return {
    bfruReceiptHeader: [
      receiptHeader(voucher, stamp, {
        ...{ document: returned!, payment },
        ReceiptTotalVal: -paidOut,
        ReceiptTotalAllowance: 0,
      }),
    ],
    bfruReceiptDetail: receiptLines(payment, receipt!.VouNumber, CurrencyID).map((line) => ({
      ...key,
      ...line,
      PaymentVal: -line.PaymentVal,
    })),
    bfruReceiptInvoice: [
      ...settled,
      {
        ...key,
        InvoiceType: returned!.VouTypeID,
        InvoiceNumber: returned!.VouNumber,
        InvoiceTotalVal: -settlement.refund,
        InvoicePaidVal: used,
        ReceiptPaymentVal: used,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: 0,
        InvoiceTotalPaidVal: used,
        _InvoiceDate: stamp.date,
        _InvoiceDueDate: stamp.date,
        _InvoiceRemainingVal: 0,
      },
    ],
  };
}

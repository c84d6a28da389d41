/** An invoice that is paid as it is made, if only in part, has its receipt at once. */
import { receiptLines } from '../../../../ui/payment/receiptLines.ts';
import { allowanceOf, debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import { receiptHeader, receiptKey } from '../receiptHeader.ts';
import type { RowsOf } from '../rows.ts';
import { settlementRows } from '../settlementRows.ts';

/**
 * Gives the rows of the receipt that goes with a voucher, or undefined when there is none to
 * write. A settlement is handed to settlementRows; otherwise the payment of the invoice becomes a
 * header, its payment lines and one row that sets the invoice total against what was paid, allowed
 * and still owed.
 */
const receiptRows: RowsOf = (voucher, stamp) => {
  const { invoice, receipt } = stamp.numbers;
  const settlement = settlementOf(voucher);
  // Comes before the check for an invoice, because a settlement is written even when the stamp has
  // no invoice number.
  if (receipt && settlement) return settlementRows(voucher, stamp, settlement);
  if (!invoice || !receipt) return undefined;
  const { terms, totals } = voucher;
  const payment = voucherPayment(voucher);
  const { InvoicePaymentVal: paid } = payment;
  const allowance = allowanceOf(voucher);
  const key = receiptKey(stamp);
  // What is still owed decides the rest: with a total of 100, 30 owed and an allowance of 5,
  // settled is 70 and InvoicePaidVal 65. With nothing owed, the due date is the day of the voucher
  // itself.
  const owed = debtOf(voucher);
  // Goods that came back have paid a part of it.
  const settled = terms.toMoney(totals.InvoiceItemTotalVal - owed);
  return {
    bfruReceiptHeader: [
      receiptHeader(voucher, stamp, {
        ...{ document: invoice, payment },
        ReceiptTotalVal: paid,
        ReceiptTotalAllowance: allowance,
      }),
    ],
    bfruReceiptDetail: receiptLines(payment, receipt.VouNumber, terms.CurrencyID).map((line) => ({
      ...key,
      ...line,
    })),
    bfruReceiptInvoice: [
      {
        ...key,
        InvoiceType: invoice.VouTypeID,
        InvoiceNumber: invoice.VouNumber,
        InvoiceTotalVal: totals.InvoiceItemTotalVal,
        InvoicePaidVal: terms.toMoney(settled - allowance),
        ReceiptPaymentVal: paid,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: allowance,
        InvoiceTotalPaidVal: settled,
        _InvoiceDate: stamp.date,
        _InvoiceDueDate: owed > 0 ? stamp.standing.InvoiceDueDate : stamp.date,
        _InvoiceRemainingVal: owed,
      },
    ],
  };
};
export default receiptRows;

/** An invoice that is paid as it is made has its receipt at once. */
import { type Payment, paymentOf } from '../../../payment/payment.ts';
import { CASH } from '../../../payment/paymentKinds.ts';
import { receiptLines } from '../../../payment/receiptLines.ts';
import type { Voucher } from '../../Voucher.ts';
import { dueOf } from '../documents.ts';
import type { RowsOf } from '../rows.ts';

/** All in cash. */
const paymentFor = (voucher: Voucher): Payment => {
  const { CurrencyID, toMoney } = voucher.terms;
  return paymentOf([{ PaymentTypeID: CASH, CurrencyID, Checked: 1 }], {
    InvoiceTotalVal: dueOf(voucher),
    InvoiceCustomAllowance: 0,
    CurrencyID,
    cash: { isTaken: true, isFilled: true, givesWay: true },
    pointsSpent: 0,
    toMoney,
  });
};

const receiptRows: RowsOf = (voucher, stamp) => {
  const { invoice, receipt } = stamp.numbers;
  if (!invoice || !receipt) return undefined;
  const total = dueOf(voucher);
  const { InvoiceItemTotalVal: InvoiceTotalVal } = voucher.totals;
  const key = {
    YearID: stamp.madeBy.YearID,
    ReceiptType: receipt.VouTypeID,
    ReceiptNumber: receipt.VouNumber,
  };
  const paid = { InvoiceType: invoice.VouTypeID, InvoiceNumber: invoice.VouNumber };
  return {
    bfruReceiptHeader: [
      {
        ...stamp.madeBy,
        ...key,
        ReceiptSerial: receipt.CurrentSerial,
        ReceiptBarcode: receipt.VouBarcode,
        CustomerID: voucher.terms.CustomerID,
        ReceiptStatusID: 'A',
        ReceiptDate: stamp.date,
        ReceiptFiscDate: stamp.fiscDate,
        ReceiptTotalVal: total,
        ReceiptTotalAllowance: 0,
        DocumentType: invoice.VouTypeID,
        DocumentNumber: invoice.VouNumber,
        isFromCollectionPlan: 0,
      },
    ],
    bfruReceiptDetail: receiptLines(paymentFor(voucher), receipt.VouNumber, voucher.terms.CurrencyID).map(
      (line) => ({ ...key, ...line }),
    ),
    bfruReceiptInvoice: [
      {
        ...key,
        ...paid,
        InvoiceTotalVal,
        InvoicePaidVal: 0,
        ReceiptPaymentVal: total,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: 0,
        InvoiceTotalPaidVal: total,
        _InvoiceDate: stamp.date,
        _InvoiceDueDate: stamp.date,
        // The goods that came back settle the rest.
        _InvoiceRemainingVal: 0,
      },
    ],
  };
};
export default receiptRows;

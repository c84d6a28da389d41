/** An invoice that is paid as it is made, if only in part, has its receipt at once. */
import { receiptLines } from '../../../../ui/payment/receiptLines.ts';
import { debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { RowsOf } from '../rows.ts';
import { settlementRows } from '../settlementRows.ts';

const receiptRows: RowsOf = (voucher, stamp) => {
  const { invoice, receipt } = stamp.numbers;
  const settlement = settlementOf(voucher);
  if (receipt && settlement) return settlementRows(voucher, stamp, settlement);
  if (!invoice || !receipt) return undefined;
  const { header, terms, totals } = voucher;
  const payment = voucherPayment(voucher);
  const { InvoicePaymentVal: paid } = payment;
  const { InvoiceCustomAllowance: allowance } = header;
  const key = {
    YearID: stamp.madeBy.YearID,
    ReceiptType: receipt.VouTypeID,
    ReceiptNumber: receipt.VouNumber,
  };
  return {
    bfruReceiptHeader: [
      {
        ...stamp.madeBy,
        ...key,
        ReceiptSerial: receipt.CurrentSerial,
        ReceiptBarcode: receipt.VouBarcode,
        CustomerID: terms.CustomerID,
        LineOfBusinessID: header.LOBID,
        ReceiptStatusID: 'A',
        ReceiptDate: stamp.date,
        ReceiptFiscDate: stamp.fiscDate,
        ReceiptTotalVal: paid,
        ReceiptTotalAllowance: allowance,
        ReceiptRefNumber: header.ReceiptRefNo,
        ReceiptNote: header.ReceiptNote,
        DocumentType: invoice.VouTypeID,
        DocumentNumber: invoice.VouNumber,
        isFromCollectionPlan: 0,
      },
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
        InvoicePaidVal: 0,
        ReceiptPaymentVal: paid,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: allowance,
        InvoiceTotalPaidVal: terms.toMoney(paid + allowance),
        _InvoiceDate: stamp.date,
        _InvoiceDueDate: stamp.date,
        // The goods that came back settle the rest.
        _InvoiceRemainingVal: debtOf(voucher),
      },
    ],
  };
};
export default receiptRows;

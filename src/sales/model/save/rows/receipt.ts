/** An invoice that is paid as it is made has its receipt at once. */
import type { RowsOf } from '../rows.ts';

const CASH = 1;

const receiptRows: RowsOf = (voucher, stamp) => {
  const { invoice, receipt } = stamp.numbers;
  if (!invoice || !receipt) return undefined;
  const total = voucher.totals.InvoiceItemTotalVal;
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
    bfruReceiptDetail: [
      {
        ...key,
        PaymentType: CASH,
        PaymentNumber: receipt.VouNumber,
        PaymentVal: total,
        CurrencyID: voucher.terms.CurrencyID,
        CurrConvRate: 1,
        CommissionRatio: 0,
        CommissionValue: 0,
      },
    ],
    bfruReceiptInvoice: [
      {
        ...key,
        ...paid,
        InvoiceTotalVal: total,
        InvoicePaidVal: 0,
        ReceiptPaymentVal: total,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: 0,
        InvoiceTotalPaidVal: total,
        _InvoiceDate: stamp.date,
        _InvoiceDueDate: stamp.date,
        _InvoiceRemainingVal: 0,
      },
    ],
  };
};
export default receiptRows;

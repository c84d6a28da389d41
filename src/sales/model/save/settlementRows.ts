/**
 * The receipt of a return: it sets the value of the goods off against the invoices that it pays, and names what was paid out. Money
 * that leaves the salesman's hand stands below 0, as it does in his cash.
 */
import type { SaveObject } from '../../../data/database/types.ts';
import { receiptLines } from '../../../ui/payment/receiptLines.ts';
import type { Settlement } from '../../../ui/payment/settlement.ts';
import type { Voucher } from '../Voucher.ts';
import { voucherPayment } from '../voucherPayment.ts';
import type { Stamp } from './stamp.ts';

export function settlementRows(voucher: Voucher, stamp: Stamp, settlement: Settlement): SaveObject {
  const { receipt, return: returned } = stamp.numbers;
  const { header, terms } = voucher;
  const payment = voucherPayment(voucher);
  const paidOut = payment.InvoicePaymentVal;
  const key = {
    YearID: stamp.madeBy.YearID,
    ReceiptType: receipt!.VouTypeID,
    ReceiptNumber: receipt!.VouNumber,
  };
  const settled = settlement.invoices.map((invoice) => ({
    ...key,
    InvoiceType: invoice.InvoiceType,
    InvoiceNumber: invoice.InvoiceNumber,
    InvoiceTotalVal: invoice.InvoiceRemainingVal,
    InvoicePaidVal: 0,
    ReceiptPaymentVal: invoice.InvoiceSettleVal,
    InvoicePaymentAllowance: invoice.allowance,
    InvoiceCustomAllowance: 0,
    InvoiceTotalPaidVal: terms.toMoney(invoice.InvoiceSettleVal + invoice.allowance),
    _InvoiceDate: null,
    _InvoiceDueDate: invoice.InvoiceDueDate,
    _InvoiceRemainingVal: null,
  }));
  const used = -terms.toMoney(settlement.InvoiceSettleVal + paidOut);
  return {
    bfruReceiptHeader: [
      {
        ...stamp.madeBy,
        ...key,
        ReceiptSerial: receipt!.CurrentSerial,
        ReceiptBarcode: receipt!.VouBarcode,
        CustomerID: terms.CustomerID,
        LineOfBusinessID: header.LOBID,
        ReceiptStatusID: 'A',
        ReceiptDate: stamp.date,
        ReceiptFiscDate: stamp.fiscDate,
        ReceiptTotalVal: -paidOut,
        ReceiptTotalAllowance: 0,
        ReceiptRefNumber: header.ReceiptRefNo,
        ReceiptNote: header.ReceiptNote,
        DocumentType: returned!.VouTypeID,
        DocumentNumber: returned!.VouNumber,
        isFromCollectionPlan: 0,
      },
    ],
    bfruReceiptDetail: receiptLines(payment, receipt!.VouNumber, terms.CurrencyID).map((line) => ({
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
        InvoicePaidVal: 0,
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

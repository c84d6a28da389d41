/**
 * The receipt of a voucher. An invoice that is paid as it is made, if only in part, has one at once; that of a return tells what the
 * value of the goods has settled.
 */
import type { NumberedVoucher } from '../../../../core/numbering/numbering.ts';
import type { SaveObject } from '../../../../data/database/Transaction.ts';
import { type Payment, receiptLines } from '../../../../ui/payment/paymentOf.ts';
import type { Settlement } from '../../../../ui/payment/settlement.ts';
import type { Voucher } from '../../Voucher.ts';
import { allowanceOf, debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { RowsOf } from '../draft.ts';
import type { Stamp } from '../stamp.ts';

export const receiptRows: RowsOf = (voucher, stamp) => {
  const { invoice, receipt } = stamp.numbers;
  const settlement = settlementOf(voucher);
  if (receipt && settlement) return settlementRows(voucher, stamp, settlement);
  if (!invoice || !receipt) return undefined;
  const { terms, totals } = voucher;
  const payment = voucherPayment(voucher);
  const { InvoicePaymentVal: paid } = payment;
  const allowance = allowanceOf(voucher);
  const key = receiptKey(stamp);
  const owed = debtOf(voucher);
  // Goods that came back have paid a part of it.
  const settled = terms.toMoney(totals.InvoiceItemTotalVal - owed);
  return {
    bfruReceiptHeader: [
      receiptHeader(voucher, stamp, {
        document: invoice,
        payment,
        ReceiptTotalVal: paid,
        ReceiptTotalAllowance: allowance,
      }),
    ],
    bfruReceiptDetail: receiptLines(payment, cashNumber(voucher, receipt), terms.CurrencyID).map((line) => ({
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

/**
 * The receipt of a return: it sets the value of the goods off against the invoices that it pays, and names what was paid out. Money
 * that leaves the salesman's hand stands below 0, as it does in his cash.
 */
function settlementRows(voucher: Voucher, stamp: Stamp, settlement: Settlement): SaveObject {
  const { receipt, return: returned } = stamp.numbers;
  const { toMoney, CurrencyID } = voucher.terms;
  const payment = voucherPayment(voucher);
  const paidOut = payment.InvoicePaymentVal;
  const key = receiptKey(stamp);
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
  const used = -toMoney(settlement.InvoiceSettleVal + paidOut);
  return {
    bfruReceiptHeader: [
      receiptHeader(voucher, stamp, {
        document: returned!,
        payment,
        ReceiptTotalVal: -paidOut,
        ReceiptTotalAllowance: 0,
      }),
    ],
    bfruReceiptDetail: receiptLines(payment, cashNumber(voucher, receipt!), CurrencyID).map((line) => ({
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

/** Cash has no number of its own. */
const cashNumber = ({ terms }: Voucher, { VouNumber }: NumberedVoucher): string =>
  terms.counter?.cashNumber || VouNumber;

interface Receipt {
  /** What it is about: an invoice, or a return. */
  document: NumberedVoucher;
  payment: Payment;
  ReceiptTotalVal: number;
  ReceiptTotalAllowance: number;
}

/** The columns by which all rows of a receipt belong together. */
function receiptKey({ madeBy, numbers: { receipt } }: Stamp) {
  return { YearID: madeBy.YearID, ReceiptType: receipt!.VouTypeID, ReceiptNumber: receipt!.VouNumber };
}

/** The header is the same whether the customer has paid or was paid. */
function receiptHeader(
  { header, terms }: Voucher,
  stamp: Stamp,
  { document, payment, ...totals }: Receipt,
): object {
  const { standing } = stamp;
  const { CurrentSerial, VouBarcode } = stamp.numbers.receipt!;
  const isPending = standing.pendingTypes.some((type) => payment.totalOf(type) > 0);
  return {
    ...stamp.madeBy,
    ...receiptKey(stamp),
    ...totals,
    ReceiptSerial: CurrentSerial,
    ReceiptBarcode: VouBarcode,
    CustomerID: terms.CustomerID,
    LineOfBusinessID: header.LOBID,
    // Pending as long as a part of the money has not arrived.
    ReceiptStatusID: isPending ? 'P' : 'A',
    ReceiptDate: stamp.date,
    ReceiptFiscDate: stamp.fiscDate,
    ReceiptRefNumber: header.ReceiptRefNo,
    ReceiptNote: header.ReceiptNote,
    DocumentType: document.VouTypeID,
    DocumentNumber: document.VouNumber,
    isFromCollectionPlan: 0,
    _OutstandingInvoices: standing.OutstandingInvoices,
    _CustomerCreditLimit: standing.CustomerCreditLimit,
  };
}

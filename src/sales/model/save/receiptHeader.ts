/** The head of a voucher's receipt, whether the customer has paid or was paid. */
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { Payment } from '../../../ui/payment/payment.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

interface Receipt {
  /** What it is about: an invoice, or a return. */
  document: NumberedVoucher;
  payment: Payment;
  ReceiptTotalVal: number;
  ReceiptTotalAllowance: number;
}

/** The columns by which its other rows belong to it. */
export function receiptKey({ madeBy, numbers: { receipt } }: Stamp) {
  return { YearID: madeBy.YearID, ReceiptType: receipt!.VouTypeID, ReceiptNumber: receipt!.VouNumber };
}

export function receiptHeader(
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

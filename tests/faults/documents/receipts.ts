/*
 * Saves a receipt with one or two payments that settles a single invoice in full. Its number is
 * taken first, because the three key fields made from it are repeated in every row. Payments,
 * invoice and header are then inserted by one call.
 */
import { documentKind } from '../documentKind.ts';

export default documentKind((app, random) =>
  app.tolka.saveDocument(async (_, save) => {
    const { VouNumber, VouTypeID, CurrentSerial } = await save.takeNumber('RECEIPT');
    const { YearID } = save.madeBy;
    // This key ties the rows of the three tables together, so it is built once and spread into
    // each of them.
    const receipt = { YearID, ReceiptType: VouTypeID, ReceiptNumber: VouNumber };
    // PaymentType follows the position, so two payments of a receipt are never of the same type.
    const payments = Array.from({ length: 1 + random.below(2) }, (_, index) => ({
      ...receipt,
      PaymentType: index + 1,
      PaymentNumber: '',
      PaymentVal: 1 + random.below(500),
      CurrencyID: 1,
      CurrConvRate: 1,
      CommissionRatio: 0,
      CommissionValue: 0,
    }));
    // The header and the invoice row must agree with the payments. Payments of 120 and 30 give
    // 150, which stands as the total of the receipt and as each of the amounts paid on the
    // invoice.
    const ReceiptTotalVal = payments.reduce((sum, { PaymentVal }) => sum + PaymentVal, 0);
    await save.insertData({
      bfruReceiptDetail: payments,
      bfruReceiptInvoice: [
        {
          ...receipt,
          InvoiceType: 5,
          InvoiceNumber: 'CRD00001',
          InvoiceTotalVal: ReceiptTotalVal,
          InvoicePaidVal: ReceiptTotalVal,
          ReceiptPaymentVal: ReceiptTotalVal,
          InvoiceTotalPaidVal: ReceiptTotalVal,
          InvoicePaymentAllowance: 0,
          InvoiceCustomAllowance: 0,
        },
      ],
      bfruReceiptHeader: [
        {
          ...receipt,
          ReceiptSerial: CurrentSerial,
          ...save.madeBy,
          CustomerID: 101,
          ReceiptStatusID: 'A',
          ReceiptDate: save.date,
          ReceiptFiscDate: save.fiscDate,
          ReceiptTotalVal,
          ReceiptTotalAllowance: 0,
          isFromCollectionPlan: 0,
          // Long enough at times that the work of a day needs several batches.
          ReceiptNote: random.isOnceIn(10) ? 'x'.repeat(200_000) : null,
        },
      ],
    });
    return true;
  }),
);

/** Advance notes: money that a customer has paid before there was an invoice. Their layouts know them by the names of receipts. */
import { sql } from '../../data/sql.ts';
import { printedDocument } from '../printedDocument.ts';
import { cashAndCheques, type PaidHeader, paidHeader, paymentLine, payments } from '../receipts.ts';

/** Nothing is settled yet, and nobody is let off anything. */
const HEADER = sql<PaidHeader, [type: number, number: string]>`
  SELECT h.AdvanceNoteType AS ReceiptTypeID, h.AdvanceNoteNumber AS ReceiptNumber, h.AdvanceNoteDate AS ReceiptDate,
    h.CustomerID, h.HHLogJourneyNo, h.HHLogVisitNo, h.AdvanceNoteStatusID AS ReceiptStatusID, h.Note AS ReceiptNote,
    h.AdvanceNoteRefNo AS ReceiptRefNo,
    h.AdvanceNotePaymentVal AS ReceiptTotalValue, ${cashAndCheques('AdvanceNote')},
    0 AS TotalAllowance, 0 AS OutstandingInvoices, 0 AS CustomerCreditLimit, 0 AS RTotalDiscountValue
  FROM bfruAdvanceNoteHeader h WHERE h.AdvanceNoteType = ? AND h.AdvanceNoteNumber = ?`;

const PAYMENTS = payments('AdvanceNote');

export default printedDocument({
  codes: ['ADVANCENOTE'],
  layout: 40,
  needs: ['ReceiptHeader', 'ReceiptDetail'],
  async read(reader) {
    const { tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    return {
      ReceiptHeader: header ? [await paidHeader(reader, header)] : [],
      ReceiptDetail: (await tx.getData(PAYMENTS, VoucherType, VoucherNumber)).map((line) =>
        paymentLine(reader, line),
      ),
    };
  },
  isDirect: true,
  isCounted: true,
  log: {
    saved: 'advanceNote',
    draft: 'advanceNoteDraft',
    value: 'ReceiptTotalValue',
    type: 'ReceiptTypeID',
    number: 'ReceiptNumber',
  },
});

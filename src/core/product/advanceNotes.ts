/** What a customer has with the company: a document of its own, and what it posts, with which he can pay. */
import type { SaveObject } from '../../data/database/Transaction.ts';
import type { AdvanceNoteDetail } from '../../data/tables/onlinePayments.ts';
import type { NumberedVoucher } from '../numbering/numbering.ts';
import { paidInAdvance } from './money.ts';
import type { Posting } from './posting.ts';
import type { DocumentSave } from './saveDocument.ts';

interface Advance {
  CustomerID: number;
  value: number;
  /** Where it comes from: a return, or a document that was not made after all. */
  document: { VouTypeID: number; VouNumber: string };
  /** How it was paid; nothing where goods came back. */
  payment?: Pick<AdvanceNoteDetail, 'PaymentType' | 'CurrencyID' | 'MomknPaymentInfo'>;
}

export function advanceNoteRows(
  save: Pick<DocumentSave, 'date' | 'fiscDate' | 'madeBy'>,
  vou: NumberedVoucher,
  { CustomerID, document, payment, value }: Advance,
): { rows: SaveObject; note: Posting } {
  const number = { AdvanceNoteType: vou.VouTypeID, AdvanceNoteNumber: vou.VouNumber, CustomerID };
  const note = { ...save.madeBy, ...number, DepartmentID: null };
  const rows = {
    bfruAdvanceNoteHeader: [
      {
        ...note,
        AdvanceNoteSerial: vou.CurrentSerial,
        AdvanceNotePaymentVal: value,
        AdvanceNoteRoundDiff: 0,
        AdvanceNoteStatusID: 'A',
        AdvanceNoteDate: save.date,
        AdvanceNoteFiscDate: save.fiscDate,
        DocumentType: document.VouTypeID,
        DocumentNumber: document.VouNumber,
      },
    ],
    bfruAdvanceNoteDetail: payment
      ? [
          {
            ...note,
            ...payment,
            PaymentNumber: String(CustomerID),
            CurrConvRate: 1,
            PaymentVal: value,
            CommissionRatio: 0,
            CommissionValue: 0,
          },
        ]
      : [],
  };
  return {
    rows,
    note: paidInAdvance({
      ...number,
      AdvanceNotePaymentVal: value,
      AdvanceNoteRemainingVal: value,
      AdvanceNoteDate: save.date,
      WithPendingPayment: 0,
    }),
  };
}

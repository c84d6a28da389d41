/**
 * Credit notes that the company has issued against an invoice. The device does not keep them: whoever prints one hands over what the company says.
 * Only who the two parties are is read here.
 */
import { readParties } from '../headers.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';
import { qrRecord } from '../qrRecord.ts';

/** What QR codes are made of goes by the names that documents of this device have. */
const codeHeader = (note: PrintRow): PrintRow => ({
  ...note,
  CreditNoteNetValue: note.CreditNoteValueWithVAT,
  CreditNoteTotalTax: note.CreditNoteVATValue,
  CreditNoteTotalValueWithoutBonus: note.CreditNoteValueWithVAT,
  CreditNoteTypeID: note.VouType,
  CreditNoteTypeLan1: note.VoucherName,
});

export default printedDocument({
  codes: ['CREDITNOTE'],
  layout: 211,
  needs: ['CreditNoteHeader'],
  read: async ({ app, tx, isDraft: _, endCustomers: __, ...told }) => {
    const parties = await readParties(app, tx, Number(told.CustomerID ?? 0), null);
    const { CustomerAddress: CustAddress, CustomerVatNumber: CustomerVATNumber } = parties;
    const note = { ...parties, CustAddress, CustomerVATNumber, ...told };
    return {
      CreditNoteHeader: [note],
      ECNQRCode: [qrRecord(app, codeHeader(note), 'CreditNote')],
    };
  },
  isDirect: true,
  log: {
    saved: 'creditNote',
    value: 'CreditNoteValueWithVAT',
    type: 'VoucherType',
    number: 'VoucherNumber',
    date: 'VouDate',
  },
});

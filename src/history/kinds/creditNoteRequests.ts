/** What customers have asked back of their invoices, or without one. The company decides on it: there is no paper yet. */
import { unpost } from '../../core/product/ledger.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PaperLook, PaperPart } from '../../documents/saved/paperLook.ts';
import { CANCELLED, nameOfSaved, type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';
import texts from '../credit-note-request/texts.ts';
import { itemOrders } from '../itemOrders.ts';

type OfRequest = [type: number, number: string];
const OF_REQUEST = 'r.CreditNoteRequestTypeID = ? AND r.CreditNoteRequestNumber = ?';
const HEADER = sql<PrintRow, OfRequest>`
  SELECT r.*, h.InvoiceNumber FROM bfruCreditNoteRequest r LEFT JOIN bfrdInvoiceHistory h ON h.InvoiceID = r.InvoiceID
  WHERE ${OF_REQUEST}`;
const ITEMS = sql<PrintRow, OfRequest>`
  SELECT i.*, r.InvoiceItemTotalValue, r.ItemCreditNoteRequestVal
  FROM bfruCreditNoteRequestItems r JOIN bfrdItem i ON i.ItemID = r.ItemID WHERE ${OF_REQUEST} ORDER BY r.Id`;
const REASONS = sql<PrintRow, OfRequest>`
  SELECT a.* FROM bfruCreditNoteRequestReasons r JOIN bfrdReasonUseAC a ON a.ReasonUseACID = r.ReasonUseACID
  WHERE ${OF_REQUEST} ORDER BY r.Id`;

async function readRequest(tx: Transaction, document: SavedDocument): Promise<PrintData> {
  const { VouNumber, VouTypeID } = nameOfSaved(document);
  const header = await tx.getData(HEADER, VouTypeID, VouNumber);
  const ownWords = header[0]?.CreditNoteRequestCustomReason;
  return {
    CreditNoteRequest: header,
    CreditNoteRequestItems: await tx.getData(ITEMS, VouTypeID, VouNumber),
    CreditNoteRequestReasons: [
      ...(await tx.getData(REASONS, VouTypeID, VouNumber)),
      ...(ownWords ? [{ ReasonUseACDescLan1: ownWords }] : []),
    ],
  };
}

const items: PaperPart = {
  list: 'CreditNoteRequestItems',
  line: (screen, row) => ({
    name: screen.lan(row, 'ItemName'),
    end: screen.utils.money(Number(row.ItemCreditNoteRequestVal)),
    meta: [screen.text(texts.paid, screen.utils.moneyText(Number(row.InvoiceItemTotalValue)))],
  }),
  orders: itemOrders,
};

const reasons: PaperPart = {
  list: 'CreditNoteRequestReasons',
  line: (screen, row) => ({ name: screen.lan(row, 'ReasonUseACDesc'), end: '' }),
};

/** Without an invoice there is nothing to tell but why. */
const look = (document: SavedDocument): PaperLook => ({
  header: 'CreditNoteRequest',
  complete: (_, tx) => readRequest(tx, document),
  total: (_, header) => [texts.toCredit, Number(header.CreditNoteRequestTotalValue)],
  ...(document.DocumentNumber === null
    ? { parts: [reasons] }
    : {
        parts: [items],
        facts: (screen, header, { CreditNoteRequestReasons: why = [] }) => [
          [screen.text(texts.invoice), header.InvoiceNumber as string | null],
          [
            screen.text(texts.reason),
            screen.utils.series(why.map((row) => screen.lan(row, 'ReasonUseACDesc'))),
          ],
        ],
      }),
});

export default savedKind({
  lists: ['sales'],
  codes: ['CREDITNOTEREQ'],
  rows: `
    SELECT CreditNoteRequestTypeID AS VoucherType, CreditNoteRequestNumber AS VoucherNumber, CreditNoteRequestSerial AS VoucherSerial,
      NULL AS VoucherBarcode, CreditNoteRequestCreationDate AS VoucherDate, CreditNoteRequestStatusID AS StatusID, _IsUploaded,
      CustomerID AS PartyID, CreditNoteRequestTotalValue AS VoucherValue, InvoiceID AS DocumentNumber
    FROM bfruCreditNoteRequest`,
  tells: ['VoucherValue', 'DocumentNumber'],
  party: 'customer',
  hasNoPaper: true,
  look,
  view: ({ core }, { VoucherNumber, VoucherType }): unknown =>
    core.addPanel('sales-viewcreditnoterequest', { CNRType: VoucherType, CNRNumber: VoucherNumber }),
  cancel: {
    operation: 'CREDITNOTEREQ',
    isApproved: true,
    isAfterUpload: true,
    async write(app, tx, save, document) {
      const { CustomerID, VoucherNumber, VoucherType, VoucherValue } = document;
      const pk = { CreditNoteRequestTypeID: VoucherType, CreditNoteRequestNumber: VoucherNumber };
      await tx.updateData({ bfruCreditNoteRequest: [{ pk, dt: { CreditNoteRequestStatusID: CANCELLED } }] });
      // He can ask for it again.
      await unpost(app, tx, [nameOfSaved(document)]);
      const { action } = app;
      await save.demand(
        action.onCancelVoucher(tx, CustomerID, VoucherValue ?? 0, VoucherType, VoucherNumber, save.date),
      );
    },
  },
});

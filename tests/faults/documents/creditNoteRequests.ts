/*
 * Either withdraws an earlier credit note request or asks for credit on one item of a fixed
 * earlier invoice. Both ways end in a save of their own, and a run does only one of them. The
 * check afterwards adds up what the requests still standing ask back for each item and compares it
 * with what the item has cost.
 */
import { sumOf } from '../../../src/base/arrays.ts';
import { type SavedDocument, savedDocuments } from '../../../src/documents/saved/savedKind.ts';
import { CreditNote } from '../../../src/history/credit-note-request/CreditNote.ts';
import { readInvoiceLeft } from '../../../src/history/credit-note-request/readInvoice.ts';
import { writeCreditNoteRequest } from '../../../src/history/credit-note-request/writeCreditNoteRequest.ts';
import kind from '../../../src/history/kinds/creditNoteRequests.ts';
import { documentKind } from '../documentKind.ts';
import { CustomerID, EARLIER_INVOICE } from '../smallCompany.ts';

const REQUESTS = savedDocuments([kind]);
/** What the device does not know of an invoice only the company can tell. */
const UNANSWERED = /Refused: (ServerNotAvailable|SyncExeption|InvalidConnection)/;
const reasons = { ReasonList: [], CustomReason: 'Too dear' };

/** A part of an item is asked back, or all of it. Now and then a request is taken back, whatever the company has heard of it. */
export default documentKind(
  async (app, random) => {
    const { data, tolka } = app;
    const requests = await data.transaction((tx) => tx.getData(REQUESTS));
    // A request with status 'C' is already withdrawn, so it cannot be picked for that again.
    const earlier = random.pick(requests.filter(({ StatusID }) => StatusID !== 'C'));
    // One time in three the earlier request is withdrawn; otherwise, or when there is none, a new
    // one is made below.
    if (earlier && random.below(3) === 0) {
      await tolka.saveDocument(async (tx, save) => {
        await kind.cancel!.write!(app, tx, save, earlier as SavedDocument);
        return true;
      });
      return;
    }
    const invoice = {
      InvoiceID: EARLIER_INVOICE,
      InvoiceNumber: 'EARLIER',
      InvoiceType: 4,
      InvoiceTotalVal: 460,
    };
    // For the refusals named in UNANSWERED the handler returns nothing, so left is undefined and
    // the run ends without a request. Other errors still fail it.
    const left = await readInvoiceLeft(app, CustomerID, invoice).catch((error) => {
      if (!UNANSWERED.test(String(error))) throw error;
    });
    if (!left) return;
    const credit = new CreditNote(app, invoice, left, 2);
    const item = random.pick(credit.items);
    if (!item) return;
    credit.share = random.pick([0, 0.1, 0.5]);
    credit.tick(item);
    await tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('CREDITNOTEREQ');
      const draft = { CustomerID, credit, total: credit.total };
      await writeCreditNoteRequest(app, tx, save, draft, reasons, { vou, signed: {} });
      return vou;
    });
  },
  (rowsOf) => {
    // Withdrawn requests are left out, as what they asked for may be asked back anew.
    const valid = new Set(
      rowsOf('bfruCreditNoteRequest')
        .filter(({ CreditNoteRequestStatusID }) => CreditNoteRequestStatusID !== 'C')
        .map(({ CreditNoteRequestNumber }) => CreditNoteRequestNumber),
    );
    const items = rowsOf('bfruCreditNoteRequestItems').filter((row) =>
      valid.has(row.CreditNoteRequestNumber),
    );
    // The invoice total of 460 is 230 for each of the two items. Requests of 115 and 115 just
    // pass, a further 23 makes 253 and fails; the 0.001 leaves room for rounding when fractions
    // are added.
    for (const ItemID of [1, 2]) {
      const back = sumOf(items, (row) => (row.ItemID === ItemID ? Number(row.ItemCreditNoteRequestVal) : 0));
      if (back > 230.001) throw new Error(`${back} was asked back for item ${ItemID}, which has cost 230`);
    }
  },
  { changesEarlier: 1 },
);

/** How much customers have asked back of their earlier invoices, and what is left of them. */
import { bfrdInvoiceCreditNoteRequestHistory } from '../../src/data/tables/creditNoteRequests.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { earlierInvoices } from './earlierInvoices.ts';

/** Some older invoices were too dear: of every second one of these all came back, of the others the first item. */
const EVERY = 10;
const FIRST = 5;
const cameBack = (invoice: number, line: number): boolean =>
  invoice % EVERY === FIRST && (invoice % (2 * EVERY) === FIRST || line === 0);

export default demo(({ days }) => [
  rows(
    bfrdInvoiceCreditNoteRequestHistory,
    earlierInvoices(days).flatMap(({ lines }, invoice) =>
      lines.map(({ InvoiceID, InvoiceItemTotalVal, ItemID }, line) => {
        const ItemCreditNoteRequestVal = cameBack(invoice, line) ? InvoiceItemTotalVal : 0;
        const ItemCreditNoteRequestRemainVal = InvoiceItemTotalVal - ItemCreditNoteRequestVal;
        return { InvoiceID, ItemID, ItemCreditNoteRequestVal, ItemCreditNoteRequestRemainVal };
      }),
    ),
  ),
]);

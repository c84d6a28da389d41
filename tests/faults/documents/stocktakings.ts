/*
 * Counts the stock of one item, settles what is short where the mode asks for it, and saves the
 * count under a number of its own. The count and its owner are read in one transaction. The
 * invoice is made before the document is saved, and is handed to the same write as the count. The
 * check afterwards looks for a count whose invoice number has no header.
 */
import { settlingMode } from '../../../src/stock/count/modes.ts';
import { readAddress, readCount } from '../../../src/stock/count/queries.ts';
import {
  type CountDraft,
  type MadeInvoice,
  shortagesOf,
  writeCount,
} from '../../../src/stock/count/writeCount.ts';
import { documentKind } from '../documentKind.ts';
import { CustomerID, EARNED_ITEM } from '../smallCompany.ts';

/** A few pieces are missing or over. Whoever pays for them has an invoice with the count, or neither. */
export default documentKind(
  async (app, random) => {
    const mode = settlingMode(random.pick([1, 3, 7, 8]));
    const { count, owner } = await app.data.transaction(async (tx) => ({
      count: await readCount(app, tx, mode),
      owner: (await readAddress(app, tx)).owner,
    }));
    const line = count.line(EARNED_ITEM);
    const place = line?.mainPlace;
    if (!line || !place || place.ExistQty < 10) return;
    // At least 10 pieces exist here, so the entry stays above zero: 10 becomes 8, 10 or 11.
    count.enterAt(line, place, { ItemQty: place.ExistQty + random.pick([-2, 0, 1]) });
    const header = { ToOwnerID: null, ReasonUseACID: null, CardName: 'Huda' };
    const draft: CountDraft = { app, count, header, mode, notes: new Map(), owner };
    // Without a mode the list stays empty, so no voucher is settled and the count is written
    // without an invoice.
    const short = mode ? shortagesOf(count) : [];
    // One moment is taken for both, so that the settlement and the count are saved with the same
    // time.
    const at = app.core.getDate();
    let invoice: MadeInvoice;
    if (short.length > 0) {
      const made = await app.vouchers.settle({ CustomerID, short, at });
      if (!made.ok) return;
      invoice = made.documents;
    }
    await app.tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('STOCKTAKING');
      await writeCount(tx, save, draft, { signed: {}, vou }, invoice);
      return vou;
    }, at);
  },
  (rowsOf) => {
    const invoices = new Set(rowsOf('bfruInvoiceHeader').map(({ InvoiceNumber }) => InvoiceNumber));
    const lost = rowsOf('bfruStockTakingDocuments').find(
      ({ DocumentNumber, DocumentType }) => DocumentType === 4 && !invoices.has(DocumentNumber),
    );
    if (lost) throw new Error(`The invoice ${lost.DocumentNumber} of a count is lost`);
  },
);

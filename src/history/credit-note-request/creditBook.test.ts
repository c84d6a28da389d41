/**
 * An account book of what can be asked back of a customer's invoices: whatever was sold, brought back, asked for and cancelled, and whatever the
 * company has heard of it, each item has left what was paid for it, less the goods that came back and the money that was asked for.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import cancellations from '../../../tests/faults/documents/cancellations.ts';
import creditSales from '../../../tests/faults/documents/creditSales.ts';
import invoiceReturns from '../../../tests/faults/documents/invoiceReturns.ts';
import { MortalDevice } from '../../../tests/faults/MortalDevice.ts';
import { Random } from '../../../tests/faults/random.ts';
import { CustomerID, smallCompany } from '../../../tests/faults/smallCompany.ts';
import type { App } from '../../app.ts';
import { type SavedDocument, savedDocuments } from '../../documents/saved/savedKind.ts';
import kind from '../kinds/creditNoteRequests.ts';
import { CreditNote } from './CreditNote.ts';
import { readInvoiceLeft, readInvoices } from './readInvoice.ts';
import { writeCreditNoteRequest } from './writeCreditNoteRequest.ts';

// To search for longer: ROUNDS=200 npx vitest run creditBook. To repeat a failure: SEED=… with its number.
const { ROUNDS = '5', SEED = '1' } = process.env;
/**
 * Each seed takes this many steps, so the default of 5 rounds makes 60.
 */
const STEPS = 12;

const invoicesOf = ({ data }: App) => data.transaction((tx) => readInvoices(tx, CustomerID));

/** What stands in the way of a request whose invoice has changed since it was opened. */
const GONE = /Refused: (requestedMeanwhile|CanceldVouchre|CancellationUnanswered)/;

/**
 * Does what the screen does, without the screen: opens an invoice, ticks some items, and writes
 * the request only after other work may have come between. That work can be another `ask`, even
 * for the same invoice, so what was read at the start may be out of date when it is saved.
 */
async function ask(app: App, random: Random): Promise<void> {
  const invoice = random.pick(await invoicesOf(app));
  const left = invoice && (await readInvoiceLeft(app, CustomerID, invoice));
  if (!left) return;
  const credit = new CreditNote(app, invoice, left, 2);
  // Two of the four choices are 0, so about half of the requests carry no share.
  credit.share = random.pick([0, 0, 0.5, 0.33]);
  for (const item of credit.items) if (random.isOnceIn(2)) credit.tick(item);
  if (credit.total === 0) return;
  // Other screens are worked on while it is open.
  if (random.isOnceIn(2)) await random.pick([invoiceReturns, cancel, takeBack, ask])(app, random);
  // Read after the interruption and before the saving, so it shows what is left without this
  // request. Read later, it would already have the request deducted.
  const book = await readBook(app);
  const saved = await app.tolka
    .saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('CREDITNOTEREQ');
      const draft = { CustomerID, credit, total: credit.total };
      const reasons = { ReasonList: [], CustomReason: '' };
      await writeCreditNoteRequest(app, tx, save, draft, reasons, { vou, signed: {} });
      return vou;
    })
    .catch((error) => {
      // A refusal for one of the known reasons is a right outcome: `saved` becomes undefined and
      // the loop below has nothing to check. Any other error ends the test.
      if (!GONE.test(String(error))) throw error;
    });
  for (const item of saved ? credit.chosen : []) {
    const { left } = book.find((one) => one.InvoiceID === invoice.InvoiceID && one.ItemID === item.ItemID)!;
    // Allows for rounding by less than 0.025: with 4.00 left, a request for 4.02 passes and one
    // for 4.03 fails.
    expect(credit.valueOf(item), 'more than is left').toBeLessThan(left + 0.025);
  }
}

const REQUESTS = savedDocuments([kind]);

async function takeBack(app: App, random: Random): Promise<void> {
  const requests = await app.data.transaction((tx) => tx.getData(REQUESTS));
  // Requests with the status C are passed over, so none is taken back twice.
  const request = random.pick(requests.filter(({ StatusID }) => StatusID !== 'C'));
  if (!request) return;
  await app.tolka.saveDocument(async (tx, save) => {
    await kind.cancel!.write!(app, tx, save, request as SavedDocument);
    return true;
  });
}

/** The list of vouchers does the same. */
async function cancel(app: App, random: Random): Promise<void> {
  await cancellations(app, random);
  // This step always syncs, whereas after the others the loop does so only now and then.
  await app.sync.fullSync();
}

/**
 * A step listed twice is drawn twice as often: sales and requests have a chance of 2 in 7, the
 * others of 1 in 7.
 */
const steps = [creditSales, creditSales, invoiceReturns, cancel, ask, ask, takeBack];

/** By what the documents say. */
const BOOK = `
  WITH sold AS (SELECT d.InvoiceNumber, d.ItemID, SUM(d.InvoiceItemQty) AS qty, SUM(d.InvoiceItemTotalVal) AS paid FROM bfruInvoiceDetail d
      JOIN bfruInvoiceHeader h ON h.InvoiceNumber = d.InvoiceNumber AND h.InvoiceStatusID = 'A' GROUP BY 1, 2),
    back AS (SELECT d.InvoiceNumber, d.ItemID, SUM(d.ReturnItemQty) AS qty FROM bfruReturnDetail d
      JOIN bfruReturnHeader h ON h.ReturnNumber = d.ReturnNumber AND h.ReturnStatusID = 'A' GROUP BY 1, 2),
    asked AS (SELECT k.InvoiceNumber, d.ItemID, SUM(d.ItemCreditNoteRequestVal) AS value FROM bfruCreditNoteRequestItems d
      JOIN bfruCreditNoteRequest h ON h.CreditNoteRequestNumber = d.CreditNoteRequestNumber AND h.CreditNoteRequestStatusID = 'N'
      JOIN bfrdInvoiceHistory k ON k.InvoiceID = d.InvoiceID GROUP BY 1, 2)
  SELECT i.InvoiceID, s.InvoiceNumber, s.ItemID, max(0, s.paid * (1 - coalesce(b.qty, 0) * 1.0 / s.qty) - coalesce(a.value, 0)) AS left FROM sold s
  LEFT JOIN bfrdInvoiceHistory i ON i.InvoiceNumber = s.InvoiceNumber
  LEFT JOIN back b ON b.InvoiceNumber = s.InvoiceNumber AND b.ItemID = s.ItemID
  LEFT JOIN asked a ON a.InvoiceNumber = s.InvoiceNumber AND a.ItemID = s.ItemID`;

interface Entry {
  /**
   * Null as long as `bfrdInvoiceHistory` has no row for the invoice. That is why `compare` matches
   * by `InvoiceNumber`.
   */
  InvoiceID: number | null;
  InvoiceNumber: string;
  ItemID: number;
  /**
   * Worked through: 4 pieces were sold for 12.00, 1 came back and 3.00 was asked for, so 12.00 *
   * (1 - 1/4) - 3.00 = 6.00 is left. It never falls below 0.
   */
  left: number;
}
/**
 * The factor 1.0 in the query matters: SQLite divides whole numbers without a fraction, and 1 of 4
 * pieces brought back would count as 0.
 */
const readBook = ({ data }: App) => data.transaction((tx) => tx.getData<Entry, []>({ text: BOOK }));

/**
 * Finds requests that still have the status N although their invoice has gone from the history.
 */
const OF_CANCELLED = `SELECT CreditNoteRequestNumber FROM bfruCreditNoteRequest WHERE CreditNoteRequestStatusID = 'N'
  AND InvoiceID NOT IN (SELECT InvoiceID FROM bfrdInvoiceHistory)`;

/**
 * Sets the figures the screen would show against the book, which is worked out from the documents
 * alone.
 */
async function compare(app: App, step: string): Promise<void> {
  const ofCancelled = await app.data.transaction((tx) => tx.getData({ text: OF_CANCELLED }));
  expect(ofCancelled, `${step}: money back for a sale that was cancelled`).toEqual([]);
  const book = await readBook(app);
  for (const invoice of await invoicesOf(app)) {
    const { items } = (await readInvoiceLeft(app, CustomerID, invoice))!;
    const own = book.filter(({ InvoiceNumber }) => InvoiceNumber === invoice.InvoiceNumber);
    for (const { ItemID, left } of own) {
      // Each item in the book must be among those read, even with nothing left. A missing one
      // makes this line throw, which fails the test too.
      const { remaining } = items.find((one) => one.ItemID === ItemID)!;
      // Goods that came back in parts may have taken a cent more or less along.
      if (Math.abs(remaining - left) > 0.025)
        expect({ step, invoice: invoice.InvoiceNumber, ItemID, remaining }).toEqual({ remaining: left });
    }
  }
}

test('nobody can ask back more of an invoice than he has left of it, nor less', async () => {
  let compared = 0;
  // Both settings are text and are turned into numbers before they are added: SEED=3 with ROUNDS=5
  // runs the seeds 3 to 7.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    // All choices of a round come from this one source, which is what lets a seed repeat its
    // failure.
    const random = new Random(seed);
    // It tells of earlier invoices.
    const company = createCompany({
      // The book starts from the sales documents, so an invoice known only from the history would
      // have no entry to compare with.
      data: async (...of) => (await smallCompany!(...of)).set('bfrdInvoiceHistory', []),
    });
    if (random.isOnceIn(2)) company.change(eInvoicing(1));
    const device = new MortalDevice({ company });
    await device.start();
    const { app } = device;
    await app.sync.firstDownload();
    for (let step = 0; step < STEPS; step++) {
      const work = random.pick(steps);
      try {
        await work(app, random);
        // About two times in three nothing is synced, so the figures must also hold while
        // documents wait on the device. A third of the syncs only upload.
        if (random.isOnceIn(3)) await (random.isOnceIn(3) ? app.sync.fullUpload() : app.sync.fullSync());
        await compare(app, `${step}: ${steps.indexOf(work)}`);
      } catch (error) {
        // Puts the seed in front of the message, as it is needed to repeat the run, and keeps the
        // first error as the cause.
        throw new Error(`Seed ${seed}: ${(error as Error).message}`, { cause: error });
      }
    }
    // Counts the invoices at the end of each round, so that the test cannot pass merely because
    // there was nothing to compare.
    compared += (await invoicesOf(app)).length;
    await app.data.close();
    (await company.records).close();
  }
  expect(compared).toBeGreaterThan(0);
}, 3_600_000);

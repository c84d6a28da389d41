/**
 * Sales on credit, payments for them, and whatever is cancelled of both, while the company receives, refuses and sends new data at any time.
 * The books have to be at every moment as if the cancelled documents had never been.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import {
  contentOf,
  lastPosting,
  nameOfDocument,
  openRows,
  ROW_REFUSED,
  ROW_UPLOADED,
  settlePostings,
  settleRows,
  type TableRow,
} from '../../data/sync/upload/deviceRows.ts';
import { moneyInHand } from './heldMoney.ts';
import { post, postAgain, unpost } from './ledger.ts';
import { owed, paid } from './money.ts';
import { type DocumentName, POSTED } from './posting.ts';
import { download, startRules } from './testRules.ts';

// To search for longer: ROUNDS=100000 npx vitest run cancellations. To repeat a failure: SEED=… with its number.
const { ROUNDS = '400', SEED = '1' } = process.env;
const ROUNDS_OF_A_LIFE = 40;

const CustomerID = 7;
const DATE = '20260302080000000';

/**
 * An invoice has no `sale`, and a payment points to the invoice that it is for. Documents are
 * compared by identity, so the sets and `===` need the very object that #numbered() made.
 */
interface Sale {
  vou: DocumentName;
  value: number;
  /** Of a payment: what it is for. */
  sale?: Sale;
}

/**
 * Plays one device and its company against each other. #valid is what the books here must show,
 * #known what the company has accepted, and #sent a batch on its way between the two. The actions
 * change the app's data and these sets alike, and live() then compares the books with #valid.
 */
class Life {
  #app: App;
  #random: Random;
  /**
   * Cancelled documents stay in this list: its length gives the next number, and receive() also
   * looks up rows of documents that are no longer in force.
   */
  #saved: Sale[] = [];
  /** What is in force here, and what is for the company. */
  #valid = new Set<Sale>();
  #known = new Set<Sale>();
  /** Nothing newer goes before it. */
  #sent: { rows: readonly TableRow[]; last: number; valid: ReadonlySet<Sale> } | undefined;

  constructor(app: App, random: Random) {
    this.#app = app;
    this.#random = random;
  }

  async live(): Promise<void> {
    // The keys are names of methods that the next line calls, so an action that is renamed has to
    // be renamed here too.
    const actions = { sell: 3, pay: 4, cancel: 4, send: 3, receive: 4, renew: 3 };
    await this[this.#random.pickBy(actions)]();
    // Compared after each action and not just at the end of a life, so that a failure names the
    // round in which the books went wrong.
    expect(await this.#books()).toEqual(this.#sums(this.#valid));
  }

  async sell(): Promise<void> {
    const sale: Sale = this.#numbered(5, 10 + this.#random.below(90));
    const { VouNumber: InvoiceNumber, VouTypeID: InvoiceType } = sale.vou;
    const debt = {
      InvoiceType,
      InvoiceNumber,
      CustomerID,
      InvoiceDate: DATE,
      InvoiceDueDate: DATE,
      InvoiceTotalVal: sale.value,
      InvoicePaidVal: 0,
      PaymentStatusID: 'N',
    };
    await this.#app.data.transaction(async (tx) => {
      await tx.insertData({ bfruInvoiceAging: [debt] });
      await post(tx, owed(this.#app, { ...debt, InvoiceNearDueDate: null }));
    });
  }

  async pay(): Promise<void> {
    // Only an invoice that is still in force gets a payment. There may be none, and then the round
    // passes without a change.
    const sale = this.#random.pick([...this.#valid].filter((one) => !one.sale));
    if (!sale) return;
    const payment = this.#numbered(2, 1 + this.#random.below(5), sale);
    const { vou, value } = payment;
    const { VouNumber: InvoiceNumber, VouTypeID: InvoiceType } = sale.vou;
    await this.#app.data.transaction(async (tx) => {
      const header = { ReceiptType: vou.VouTypeID, ReceiptNumber: vou.VouNumber, ReceiptStatusID: 'A' };
      await tx.insertData({ bfruReceiptHeader: [header] });
      await post(tx, [
        ...paid(this.#app, vou, CustomerID, [{ InvoiceType, InvoiceNumber, InvoiceTotalPaidVal: value }]),
        ...moneyInHand(DATE, vou, [{ PaymentType: 1, PaymentVal: value, PaymentNumber: '', CurrencyID: 1 }]),
      ]);
    });
  }

  async cancel(): Promise<void> {
    const document = this.#random.pick([...this.#valid]);
    if (!document) return;
    const { VouNumber, VouTypeID } = document.vou;
    // The postings are taken back and the status is set in one transaction. Where unpost() answers
    // false, the status stays as it was.
    const isDone = await this.#app.data.transaction(async (tx) => {
      if (!(await unpost(this.#app, tx, [document.vou]))) return false;
      await tx.updateData(
        document.sale
          ? {
              bfruReceiptHeader: [
                { pk: { ReceiptType: VouTypeID, ReceiptNumber: VouNumber }, dt: { ReceiptStatusID: 'C' } },
              ],
            }
          : {
              bfruInvoiceAging: [
                { pk: { InvoiceType: VouTypeID, InvoiceNumber: VouNumber }, dt: { PaymentStatusID: 'C' } },
              ],
            },
      );
      return true;
    });
    // An invoice must refuse to be cancelled as long as a payment for it is in force. No document
    // has a payment as its `sale`, so cancelling a payment must succeed.
    expect(isDone).toBe(![...this.#valid].some(({ sale }) => sale === document));
    if (isDone) this.#valid.delete(document);
  }

  async send(): Promise<void> {
    // Rows, last posting and set are of the same moment. The set is a copy, since #valid goes on
    // changing while the batch is under way. Until receive() has cleared the batch, sending again
    // changes nothing.
    this.#sent ??= await this.#app.data.transaction(async (tx) => ({
      rows: await openRows(tx),
      last: await lastPosting(tx),
      valid: new Set(this.#valid),
    }));
  }

  async receive(): Promise<void> {
    const sent = this.#sent;
    if (!sent) return;
    const names = new Set(sent.rows.map(nameOfDocument));
    // Drawn by document and not by row, so that all rows of a document are taken or refused
    // together.
    const refused = new Set([...names].filter(() => this.#random.isOnceIn(3)));
    const isRefused = (row: TableRow) => refused.has(nameOfDocument(row));
    for (const { row, table } of sent.rows.filter((one) => !isRefused(one))) {
      const number = row[table === 'bfruReceiptHeader' ? 'ReceiptNumber' : 'InvoiceNumber'];
      // The number alone finds the document, since invoices and payments are counted together.
      const document = this.#saved.find(({ vou }) => vou.VouNumber === number)!;
      // The state at sending decides, not that of now. If N0 is sent and then cancelled here
      // before the answer, the company still holds it as in force until it accepts a later batch.
      if (sent.valid.has(document)) this.#known.add(document);
      else this.#known.delete(document);
    }
    const maker = { OwnerID: null, DeviceID: null };
    const taken = contentOf(sent.rows.filter((row) => !isRefused(row)));
    await this.#app.data.transaction(async (tx) => {
      await settleRows(tx, taken, ROW_UPLOADED, maker);
      // Given the last posting as noted at sending, since more may have been posted while the
      // batch was under way.
      await settlePostings(tx, taken, sent.last);
      await settleRows(tx, contentOf(sent.rows.filter(isRefused)), ROW_REFUSED, maker);
    });
    this.#sent = undefined;
  }

  /** The company counts no payment for an invoice that it does not have, though it has the money. */
  async renew(): Promise<void> {
    const sales = [...this.#known].filter(({ sale }) => !sale);
    const paidFor = (sale: Sale) => sumOf([...this.#known], (one) => (one.sale === sale ? one.value : 0));
    // If N0, an invoice of 50, was refused and N1, its payment of 3, was taken, balance and cash
    // are both 0 here, and the 3 come back into the cash as `inVain`.
    const { balance, cash } = this.#sums(
      new Set([...this.#known].filter(({ sale }) => !sale || this.#known.has(sale))),
    );
    const inVain = sumOf([...this.#known], ({ sale, value }) => (sale && !this.#known.has(sale) ? value : 0));
    await download(this.#app, {
      bfrdCustomer: [{ CustomerID, CustomerBalance: balance }],
      bfrdRemainingCashSettlement: [{ CurrencyID: 1, TotalCashValue: cash + inVain, TotalChecksValue: 0 }],
      bfrdInvoiceAging: sales.map((sale) => ({
        InvoiceType: 5,
        InvoiceNumber: sale.vou.VouNumber,
        CustomerID,
        InvoiceTotalVal: sale.value,
        InvoicePaidVal: paidFor(sale),
        NewPaymentVal: 0,
      })),
    });
    // The downloaded figures hold only what the company knows. What it has not taken yet must be
    // posted on top of them, or the check in live() fails.
    await this.#app.data.transaction((tx) => postAgain(this.#app, tx, POSTED));
  }

  /**
   * Puts the document in force before anything is written, so the caller has to write and post it
   * within the same action.
   */
  #numbered(VouTypeID: number, value: number, sale?: Sale): Sale {
    const document = {
      vou: { VouTypeID, VouNumber: `N${this.#saved.length}` },
      value,
      ...(sale && { sale }),
    };
    this.#saved.push(document);
    this.#valid.add(document);
    return document;
  }

  /**
   * An invoice of 50 and a payment of 3 for it give a balance of 47, cash of 3 and 47 owed.
   * Balance and debt are equal because there is one customer, who buys on credit only.
   */
  #sums(documents: ReadonlySet<Sale>) {
    const cash = sumOf([...documents], ({ sale, value }) => (sale ? value : 0));
    const balance = sumOf([...documents], ({ sale, value }) => (sale ? 0 : value)) - cash;
    return { balance, cash, owed: balance };
  }

  /**
   * TOTAL gives 0 for an empty table, where SUM would give NULL, so books without documents match
   * as well. The columns must be named like the sums of #sums().
   */
  async #books() {
    const [books] = await this.#app.data.transaction((tx) =>
      tx.getData({
        text: `SELECT (SELECT TOTAL(CustomerBalance) FROM bfrdCustomer) AS balance,
          (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS cash,
          (SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging) AS owed`,
      }),
    );
    return books;
  }
}

test('whatever happens, a cancelled document leaves no trace in the books', async () => {
  // With 400 rounds and 40 to a life, seeds 1 to 10 are played. Other numbers are rounded up to
  // whole lives: 50 rounds make 2.
  for (let seed = Number(SEED); (seed - Number(SEED)) * ROUNDS_OF_A_LIFE < Number(ROUNDS); seed++) {
    const app = await startRules({ bfrdCustomer: [{ CustomerID, CustomerBalance: 0 }] });
    const life = new Life(app, new Random(seed));
    for (let round = 0; round < ROUNDS_OF_A_LIFE; round++)
      await life.live().catch((error) => {
        throw new Error(`Seed ${seed}, round ${round}`, { cause: error });
      });
    await app.data.close();
  }
}, 3_600_000);

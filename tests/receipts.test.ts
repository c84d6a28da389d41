/**
 * Customers pay what they owe, in every way and in any order, pay in advance, pay after all, and have it taken back. What each of these changes
 * stands in an account book beside the app, which knows nothing but the rules: whole hundredths, and what was handed over for what.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type Company, createCompany } from '../sandbox/company.ts';
import { tableOf } from '../sandbox/data.ts';
import type { DocumentName } from '../src/core/product/posting.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import { AdvancePayment } from '../src/payments/advance-payment/AdvancePayment.ts';
import { writeAdvance } from '../src/payments/advance-payment/saveAdvance.ts';
import { writeDelay } from '../src/payments/cash-invoices/delayPayment.ts';
import { Collection, nameOf } from '../src/payments/collection/Collection.ts';
import { readOpenInvoices } from '../src/payments/collection/queries.ts';
import { makeEarned, writeCollection } from '../src/payments/collection/saveCollection.ts';
import { askedToCancel } from '../src/payments/openCancellations.ts';
import { testVoucher } from '../src/sales/model/testVoucher.ts';
import { Approvals } from '../src/ui/access-card/Approvals.ts';
import {
  ADVANCE_NOTE,
  CASH,
  CHEQUE,
  CREDIT_CARD,
  CUSTOMER_BALANCE,
  LOYALTY_POINTS,
} from '../src/ui/payment/paymentKinds.ts';
import type { PaymentLine } from '../src/ui/payment/paymentOf.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { saveAgreed } from './faults/saveAgreed.ts';
import { CustomerID, START, smallCompany } from './faults/smallCompany.ts';
import { AccountBook, type Entries, settle } from './receipts/AccountBook.ts';

// To search for longer: ROUNDS=10000 npx vitest run tests/receipts. To repeat a failure: SEED=… with its number.
const { ROUNDS = '160', SEED = '1' } = process.env;
/**
 * A life is one seed's run of this many rounds, all on the same device and company, so later
 * actions meet the documents of earlier ones.
 */
const ROUNDS_OF_A_LIFE = 40;

/**
 * The book finds unpaid cash invoices by the prefix "owed 4 ", so this number and that prefix have
 * to stay the same.
 */
const CASH_INVOICE = 4;
const INVOICES = [CASH_INVOICE, 5];
/** What the customer has on the company's books, and what his points are worth. */
const BALANCE = 1000;
const POINTS = START.points / 10;

/** The documents of money, each named by the columns of its header. The first of those that are saved together leads them. */
const KINDS = ['Invoice', 'Receipt', 'AdvanceNote'] as const;
type Kind = (typeof KINDS)[number];

/**
 * These names are the keys by which the book and the device are compared. The SQL in `#accounts`
 * builds the same text, and the book looks for the prefixes "owed " and "note ", so a change in
 * one place needs the others too.
 */
const owedFor = ({ VouNumber, VouTypeID }: DocumentName): string => `owed ${VouTypeID} ${VouNumber}`;
const noteOf = ({ VouNumber }: DocumentName): string => `note ${VouNumber}`;

/**
 * Rounds instead of cutting off, because 0.29 * 100 gives 28.999999999999996 in floating point and
 * has to count as 29.
 */
const cents = (value: number): number => Math.round(value * 100);

const OPERATIONS = ['Connect', 'InsertUploadRecords', 'CheckUploadRecords', 'CanclelVoucher', 'SyncDownload'];
const FAULTS = ['drop', 'lose', 'cut', 'refuse:Busy'] as const;

/**
 * The keys are names of members of `Life`, which `live` calls as `this[action]()`. A new key needs
 * a member of the same name.
 */
const ACTIONS = {
  sell: 6,
  collect: 8,
  payInAdvance: 3,
  delay: 4,
  cancel: 6,
  upload: 3,
  synchronise: 2,
  restart: 1,
  setClock: 2,
};

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
afterEach(() => void vi.useRealTimers());

/**
 * Plays one random life and keeps the book beside it. An action first plans what its documents
 * would change, then lets the app save them. After the round `#compare` writes the documents that
 * really appeared into the book, with the planned entries, and holds the sums against the device's
 * tables.
 */
class Life {
  readonly story: string[] = [];
  readonly #random: Random;
  readonly #company: Company;
  readonly #device: MortalDevice;
  readonly #book = new AccountBook();
  /** What the documents that are being made will change, by their kind. A killed app may have saved them all the same. */
  #planned: Partial<Record<Kind, (document: DocumentName, main: DocumentName) => Entries>> = {};
  /** Nothing goes wrong while this is done, so that it has to succeed or to be refused as the book says. */
  #isCalm = true;

  constructor(seed: number) {
    this.#random = new Random(seed);
    this.#company = createCompany({
      data: async (...of) => {
        const data = await smallCompany!(...of);
        // Everybody starts with the same known balance, which `#accounts` subtracts again, so that
        // the book can start from nothing.
        for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) customer.CustomerPLBalance = BALANCE;
        return data;
      },
    });
    this.#device = new MortalDevice({ company: this.#company });
  }

  get #app() {
    return this.#device.app;
  }

  async live(): Promise<void> {
    const random = this.#random;
    // `setClock` goes forward by up to two days at once, so with a short time documents can leave
    // the device within a life, and with 30 days they tend to stay.
    this.#company.setSetting('KeepVoucherOnMobileForDays', random.pick([1, 3, 30]));
    await this.#device.start();
    expect(await this.#app.sync.firstDownload()).toMatchObject({ ok: true });
    for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
      const action = random.pickBy(ACTIONS);
      // The faked date stands still by itself, so time passes only here and in `setClock`.
      vi.setSystemTime(Date.now() + MINUTE);
      // In a calm round no fault, kill or full device is planned, and only then does `#isDone`
      // insist on the outcome that the book foresees.
      this.#isCalm = random.isOnceIn(2);
      this.#company.start();
      for (const operation of OPERATIONS)
        if (!this.#isCalm && random.isOnceIn(3))
          this.#company.fail(operation, random.pick(FAULTS), { after: random.below(2) });
      // At least 1, since the line below takes 0 for no kill at all.
      const dieAfter = !this.#isCalm && random.isOnceIn(3) ? 1 + random.below(12) : undefined;
      this.story.push(`${action}${dieAfter ? `, killed after ${dieAfter}` : ''}`);
      this.#device.isFull = !this.#isCalm && random.isOnceIn(8);
      // The action may break off anywhere in here. What counts is what `#compare` then finds
      // saved, and not whether the action came to its end.
      await this.#device.attempt(() => this[action](), dieAfter);
      this.#device.isFull = false;
      await this.#compare();
    }
    this.#company.start();
    await this.#app.sync.fullSync();
    // Only this second synchronisation has to report success; the answer of the one before is not
    // looked at. The sums must still agree after both.
    expect(await this.#app.sync.fullSync()).toMatchObject({ ok: true });
    await this.#compare();
  }

  async end(): Promise<void> {
    await this.#app.data.close();
    (await this.#company.records).close();
  }

  // What is done ----------------------------------------------------------------------------------------------------------

  /** Answers whether it was done; what was refused has to be what the book expects. */
  async #isDone(work: () => Promise<unknown>, refusal?: string): Promise<boolean> {
    try {
      const done = await work();
      // Being done although the book expected a refusal is an error as well, not only the
      // opposite.
      if (this.#isCalm) expect(refusal, 'what should have been refused').toBeUndefined();
      return Boolean(done);
    } catch (error) {
      // Only refusals are an expected outcome. Other errors go on to whoever called the action.
      if (!String(error).includes('Refused: ')) throw error;
      this.story.push(`  ${String(error)}`);
      // Whatever the book says, nothing is made of what the company was asked to cancel.
      const isOpen =
        askedToCancel(this.#app.core).length > 0 && String(error).includes('CancellationUnanswered');
      // Without an expected refusal this looks for "Refused: undefined", which a real reason does
      // not contain, so an unforeseen refusal fails the test.
      if (this.#isCalm && !isOpen) expect(String(error)).toContain(`Refused: ${refusal}`);
      return false;
    }
  }

  /** Ways to pay so much: whole payments, and the book's view of them. */
  async #payments(due: number): Promise<{ lines: PaymentLine[]; entries: Entries }> {
    const random = this.#random;
    const own = { CurrencyID: 1, Checked: 1 } as const;
    const lines: PaymentLine[] = [];
    const entries: Entries = {};
    // What is still to be paid. The ways below take from it in turn, and cash covers the rest, so
    // that the lines add up to `due` exactly.
    let left = due;
    const pay = (
      account: string,
      most: number,
      line: Partial<PaymentLine> & { PaymentTypeID: number },
      sign = 1,
    ) => {
      // Two of the four choices are 0, which leaves this way out. The rest is capped by what is
      // still due: with 500 due and a note of 300, the choice `most` pays 300 and leaves 200.
      const value = Math.min(left, random.pick([0, 0, most, random.below(most + 1)]));
      if (value <= 0) return;
      left -= value;
      lines.push({ ...own, ...line, Value: value / 100 });
      // Money that comes in raises its account, while notes and points are used up and therefore
      // get the sign -1.
      entries[account] = (entries[account] ?? 0) + sign * value;
    };
    for (const [number, rest] of this.#book.notes())
      pay(`note ${number}`, rest, { PaymentTypeID: ADVANCE_NOTE, Number: number }, -1);
    // The book holds only the change since the start, so the starting worth is added: points worth
    // 5000 hundredths with -1200 in the book leave 3800 to spend.
    pay('points', this.#book.sumOf('points') + cents(POINTS), { PaymentTypeID: LOYALTY_POINTS }, -1);
    pay('cheques 1', left, { PaymentTypeID: CHEQUE, Number: String(random.below(1e9)), BankID: 1 });
    pay('card', left, { PaymentTypeID: CREDIT_CARD, Number: String(random.below(1e9)) });
    pay('cash 2', left, { PaymentTypeID: CASH, CurrencyID: 2, ExchangeRate: 0.2667 });
    if (left > 0) {
      lines.push({ ...own, PaymentTypeID: CASH, Value: left / 100 });
      // Can be set without adding, because none of the ways above writes to "cash 1".
      entries['cash 1'] = left;
    }
    return { lines, entries };
  }

  async sell(): Promise<unknown> {
    const random = this.#random;
    const { voucher, lines } = testVoucher(this.#app, [{}, {}]);
    for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
    const total = cents(voucher.totals.InvoiceItemTotalVal);
    const way = random.pick(['paid', 'unpaid', 'credit', 'part'] as const);
    // A part is always less than the total, so something stays owed on that credit invoice.
    const paid = { paid: total, unpaid: 0, credit: 0, part: random.below(total) }[way];
    const { entries, lines: payments } = await this.#payments(paid);
    voucher.change({
      invoiceType: way === 'paid' || way === 'unpaid' ? 'cashInvoice' : 'creditInvoice',
      payments,
      ...(way === 'unpaid' && { UnpaidInvoice: 1 }),
    });
    // With a total of 1500 and 600 paid, the invoice enters 1500 and its receipt -600 under the
    // same account, so 900 stay owed. If the receipt is cancelled alone, its entries stop counting
    // and 1500 are owed again.
    this.#planned = {
      Invoice: (invoice) => ({ [owedFor(invoice)]: total }),
      Receipt: (_, invoice) => ({ ...entries, [owedFor(invoice)]: -paid }),
    };
    return this.#isDone(() => saveAgreed(this.#app, voucher));
  }

  async collect(): Promise<unknown> {
    const random = this.#random;
    const app = this.#app;
    const { customer, invoices } = await app.data.transaction(async (tx) => {
      const customer = (await app.customer.getCustomer(tx, CustomerID))!;
      return { customer, invoices: await readOpenInvoices(app, tx, customer) };
    });
    const chosen = invoices
      .filter(() => random.isOnceIn(2))
      .map((one) => ({ ...one, disc: random.pick([0, 0, 0.02, 0.05]) }));
    if (chosen.length === 0) return;
    const approvals = new Approvals(app);
    const collection = new Collection(app, {
      customer,
      invoices: chosen,
      LOBID: null,
      isFromCollectionPlan: 0,
      withoutCash: false,
      approvals: () => approvals,
    });
    const owed = chosen.map((one) => ({
      account: `owed ${nameOf(one)}`,
      left: cents(one.RemainingVal),
      rate: one.disc * 100,
    }));
    const all = owed.reduce((sum, { left }) => sum + left, 0);
    // At most 200 hundredths and at most half of the debts: for debts of 100 it is 50 or less.
    const allowance = random.pick([0, 0, random.below(Math.min(200, Math.floor(all / 2)) + 1)]);
    // Exactly the debts, a part of them, or up to 499 too much, which leaves something over for an
    // advance note.
    const paid = random.pick([all, 1 + random.below(all), all + random.below(500)]);
    const { entries, lines } = await this.#payments(paid);
    collection.change({ ticked: chosen.map(nameOf), InvoiceCustomAllowance: allowance / 100 });
    collection.pay(lines);
    // The allowance settles debts like money, though nobody hands it over. For 1000 owed at 5
    // percent, 950 settle all of it, since 50 are forgiven; 500 settle 525, the money and 5
    // percent of it.
    const settled = settle(owed, paid + allowance);
    // The receipt holds both sides, what was handed over and which debts it settled. What is left
    // over belongs to the note, so that it can be spent later.
    this.#planned = {
      Receipt: () => ({ ...entries, ...settled.entries }),
      AdvanceNote: (note) => ({ [noteOf(note)]: settled.left }),
    };
    const earned = await makeEarned(collection, app.core.getDate());
    return this.#isDone(() =>
      app.tolka.saveDocument(async (tx, save) => {
        const vou = await save.takeNumber('RECEIPT');
        await writeCollection(tx, save, collection, { vou, signed: {} }, earned);
        return vou;
      }),
    );
  }

  async payInAdvance(): Promise<unknown> {
    const random = this.#random;
    const app = this.#app;
    const customer = (await app.data.transaction((tx) => app.customer.getCustomer(tx, CustomerID)))!;
    const approvals = new Approvals(app);
    const advance = new AdvancePayment(app, customer, () => approvals);
    const value = 1 + random.below(20_000);
    // Never more than the advance itself or than what the book says is left of the balance.
    const fromBalance = random.pick([0, Math.min(value, this.#book.sumOf('balance') + cents(BALANCE))]);
    const money = { CurrencyID: 1, Checked: 1 } as const;
    advance.pay([
      { ...money, PaymentTypeID: CUSTOMER_BALANCE, Value: fromBalance / 100 },
      { ...money, PaymentTypeID: CASH, Value: (value - fromBalance) / 100 },
    ]);
    this.#planned = {
      AdvanceNote: (note) => ({
        [noteOf(note)]: value,
        balance: -fromBalance,
        'cash 1': value - fromBalance,
      }),
    };
    return this.#isDone(() =>
      app.tolka.saveDocument(async (tx, save) => {
        const vou = await save.takeNumber('ADVANCENOTE');
        await writeAdvance(tx, save, advance, vou);
        return vou;
      }),
    );
  }

  async delay(): Promise<unknown> {
    const app = this.#app;
    const invoices = this.#book
      .valid()
      .filter(({ isHere, VouTypeID }) => isHere && VouTypeID === CASH_INVOICE);
    // Only an invoice with nothing owed qualifies. No entries are planned here: the book learns of
    // the change through the status that `#compare` reads.
    const invoice = this.#random.pick(invoices.filter((one) => this.#book.sumOf(owedFor(one)) === 0));
    if (!invoice) return;
    const { VouNumber: InvoiceNumber, VouTypeID: InvoiceType } = invoice;
    return this.#isDone(
      () =>
        app.tolka.saveDocument(async (tx, save) => {
          await writeDelay(app, tx, save, { InvoiceType, InvoiceNumber });
          return true;
        }),
      this.#book.whyPaid(owedFor(invoice)),
    );
  }

  async cancel(): Promise<unknown> {
    // With a credit invoice alone its receipt need not go.
    const isAlone = ({ along, name }: { along: string | undefined; name: string }) =>
      !along || (along.startsWith('5 ') && name.startsWith('3 '));
    // A document that was saved along with another goes with that one, so it is not chosen by
    // itself, except for the receipt of a credit invoice.
    const document = this.#random.pick(this.#book.valid().filter((one) => one.isHere && isAlone(one)));
    if (!document) return;
    const isInvoice = INVOICES.includes(document.VouTypeID);
    const builtOn = isInvoice ? 'NotNewVoucher' : 'CancelVoucherNotAllowed';
    // A refusal is expected when later documents rest on this one, for example when a receipt left
    // a note and that note has since paid for something else.
    return this.#isDone(
      () => this.#app.sales.cancelVoucher(document),
      this.#book.isBuiltOn(document) ? builtOn : undefined,
    );
  }

  upload = () => this.#app.sync.fullUpload();
  synchronise = () => this.#app.sync.fullSync();
  restart = () => this.#device.restart();
  /** Days go by, after which documents leave the device; or somebody has noticed that the clock was wrong. */
  async setClock(): Promise<void> {
    vi.setSystemTime(Date.now() + this.#random.pick([-2, 1, 24, 48]) * HOUR);
  }

  // What must hold --------------------------------------------------------------------------------------------------------

  async #compare(): Promise<void> {
    const rows = await this.#device.rows<DocumentName & { kind: Kind; Status: string }>(
      KINDS.map(
        (
          kind,
        ) => `SELECT '${kind}' AS kind, ${kind}Type AS VouTypeID, ${kind}Number AS VouNumber, ${kind}StatusID AS Status
          FROM bfru${kind}Header`,
      ).join(' UNION ALL '),
    );
    // Includes what a killed app had saved before it died. This has to happen in the same round,
    // because the next action replaces the plan.
    const made = rows.filter((row) => !this.#book.knows(row));
    for (const { kind, ...document } of made) {
      // The rows come in the order of `KINDS`, so an invoice leads its receipt, and a receipt
      // leads the note of what was left over.
      const main = made[0]!;
      this.#book.write(document, this.#planned[kind]!(document, main), main);
    }
    // Has to follow the writing above, since `note` looks up each row in the book and fails on one
    // that it does not know.
    this.#book.note(
      rows.map((row) => ({ ...row, isValid: row.Status !== 'C' })),
      await this.#cancelledThere(),
    );
    // Both sides leave out accounts that stand at zero, so an account that only one of them has is
    // a difference too.
    expect(await this.#accounts()).toEqual(this.#book.sums());
  }

  /** What was cancelled may have left the device at once. */
  async #cancelledThere(): Promise<string[]> {
    const numbers = await Promise.all(
      KINDS.map(async (kind) => {
        const rows = (await this.#company.uploaded(`bfru${kind}Header`)) as Record<string, unknown>[];
        return rows
          .filter((row) => row[`${kind}StatusID`] === 'C')
          .map((row) => String(row[`${kind}Number`]));
      }),
    );
    return numbers.flat();
  }

  /**
   * Reads the app's own tables under the book's account names. Starting points and balance are
   * subtracted, and amounts are rounded before zeros are dropped, so that tiny floating-point
   * remainders do not count as accounts.
   */
  async #accounts(): Promise<Record<string, number>> {
    const rows = await this.#device.rows<{ name: string; value: number }>(`
      SELECT 'owed ' || InvoiceType || ' ' || InvoiceNumber AS name, InvoiceTotalVal - InvoicePaidVal - NewPaymentVal AS value FROM bfrdInvoiceAging
      UNION ALL SELECT 'note ' || AdvanceNoteNumber, AdvanceNoteRemainingVal FROM bfrdAdvanceNote
      UNION ALL SELECT 'cash ' || CurrencyID, TotalCashValue FROM bfrdRemainingCashSettlement
      UNION ALL SELECT 'cheques ' || CurrencyID, TotalChecksValue FROM bfrdRemainingCashSettlement
      UNION ALL SELECT 'card', TOTAL(TotalCurrencyValue) FROM bfrdCashSettlementVouchers WHERE PaymentType = 3
      UNION ALL SELECT 'points', TOTAL(PointValue) - ${POINTS} FROM bfrdLoyaltyProgramCustomerPointBalance
      UNION ALL SELECT 'balance', CustomerPLBalance - ${BALANCE} FROM bfrdCustomer
      UNION ALL SELECT 'all debts', CustomerBalance FROM bfrdCustomer
      UNION ALL SELECT 'unpaid in cash', TOTAL(OwnerUnpaidInvoicesValue) FROM bfrdOwner`);
    return Object.fromEntries(
      rows
        .map(({ name, value }) => [name, cents(value)] as const)
        .filter(([, value]) => value !== 0)
        .sort(),
    );
  }
}

test('whatever customers pay, and whatever of it is taken back, changes what it has to change and nothing else', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Takes as many seeds as the rounds need: 160 rounds at 40 a life are the seeds 1 to 4, and 50
  // rounds would still take two whole lives.
  for (let seed = Number(SEED); (seed - Number(SEED)) * ROUNDS_OF_A_LIFE < Number(ROUNDS); seed++) {
    const life = new Life(seed);
    await life
      .live()
      .catch((error) => {
        throw new Error(`Seed ${seed}, after:\n  ${life.story.join('\n  ')}\n${error.message}`, {
          cause: error,
        });
      })
      .finally(() => life.end());
  }
}, 3_600_000);

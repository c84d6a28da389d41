/**
 * Two salesmen collect money in several currencies, pay some of it out, take sales back, and hand it to each other, to the bank and to the
 * company. Meanwhile their apps are killed, their clocks are wrong, their phones are full or lent to somebody else, and new data come. An account
 * book beside the app knows what they have done, not what the app has written: at every moment each phone has to say the same.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import { owners, type Role } from '../sandbox/demo/owners.ts';
import type { App } from '../src/app.ts';
import { CASH, CHEQUE, type HandedOn, heldLines } from '../src/core/product/heldMoney.ts';
import { type CashOffer, HandInKind } from '../src/data/tables/cashTransfers.ts';
import type { InvoiceHeader } from '../src/data/tables/invoices.ts';
import { moneyLedger, noteOffer, unfinishedWith } from '../src/dayclose/cash-transfer/moneyLedger.ts';
import { type HandedPayment, moneyMailbox, sentPayments } from '../src/dayclose/cash-transfer/transfer.ts';
import { writeHandIn } from '../src/dayclose/hand-in/handIn.ts';
import { companyMailbox } from '../src/documents/handshake/companyMailbox.ts';
import { Handshake, PATIENCE } from '../src/documents/handshake/Handshake.ts';
import { AdvancePayment } from '../src/payments/advance-payment/AdvancePayment.ts';
import { writeAdvance } from '../src/payments/advance-payment/saveAdvance.ts';
import { testVoucher } from '../src/sales/model/testVoucher.ts';
import { dueOf } from '../src/sales/model/voucherPayment.ts';
import { Approvals } from '../src/ui/access-card/Approvals.ts';
import type { PaymentLine } from '../src/ui/payment/paymentOf.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { type BookedPayment, booked, MoneyBook, RATES, readMoney, riyals } from './faults/moneyBook.ts';
import { Random } from './faults/random.ts';
import { saveAgreed } from './faults/saveAgreed.ts';
import { CustomerID, smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=200 npx vitest run tests/heldMoney. To repeat a failure: SEED=… with its number.
const { ROUNDS = '4', SEED = '1', STEPS = '60' } = process.env;

/**
 * Where a fault step can make the company fail. It picks one of these and one of the ways drop,
 * lose and cut.
 */
const OPERATIONS = [
  'Connect',
  'InsertUploadRecords',
  'CheckUploadRecords',
  'SyncDownload',
  'SendExchangeData',
  'ReceiveExchangeData',
  'CancelExchangeData',
];
/**
 * With either standing the giver has his money again. An offer that his phone does not know has no
 * standing, and counts as not his.
 */
const isHisAgain = (standing?: string): boolean => standing === 'back' || standing === 'released';

/**
 * Keeps the payments as they were booked, so that a cancellation takes out of the book exactly
 * what the sale had put in.
 */
interface Sale {
  invoice: InvoiceHeader;
  payments: BookedPayment[];
}

/**
 * One of the two, with his phone and the account book that says what the phone should hold. While
 * something is being saved there are two books, the old one and the planned one, and #step decides
 * which of them counts. This relies on plus and minus answering a new book and leaving the old one
 * as it was.
 */
class Salesman {
  readonly role: Role;
  readonly phone: MortalDevice;
  book = new MoneyBook();
  /** How his book stands as soon as what he does is saved. */
  planned = this.book;
  /**
   * Lives in memory only. It is dropped when the app is killed or the phone is lent, and #meet
   * then makes another one from what the phone has stored.
   */
  handshake: Handshake<HandedPayment> | undefined;
  /**
   * Sales that #cancel may choose from. A sale gets here at the very end of #sell, after its
   * invoice has been read back.
   */
  sales: Sale[] = [];

  constructor(role: Role, company: MortalDevice['company']) {
    this.role = role;
    this.phone = new MortalDevice({ company, identifier: `${role}-phone` });
    company.assign(`${role}-phone`, role);
  }
  /**
   * Asked of the phone at each use, so that no app from before a restart is kept here.
   */
  get app(): App {
    return this.phone.app;
  }
  get person() {
    return { OwnerID: owners[this.role].OwnerID, HHUserID: 1, RouteID: 1 };
  }
  /** Of what has gone from one to the other, by its id. */
  async standings(): Promise<Map<string, string>> {
    const rows = await this.phone.rows<CashOffer>('SELECT * FROM sysCashOffer');
    return new Map(rows.map(({ OfferID, Standing }) => [OfferID, Standing]));
  }
}

/**
 * One simulated life of both salesmen, made from a seed. After the first download, run takes
 * random steps and compares both phones with both books after each of them; #settle then ends what
 * is still open. The steps that save go through #step, which moves the book on, while #talk books
 * for itself by what the phone says about each offer.
 */
class Life {
  readonly story: string[] = [];
  /**
   * What happens is drawn from this one generator, so that a seed brings the same choices again.
   * An additional draw anywhere shifts those that follow, and an old seed then tells another
   * story.
   */
  readonly #random: Random;
  readonly #company = createCompany({ data: smallCompany });
  readonly #both: readonly [Salesman, Salesman];
  /**
   * The payments of each offer by its id, for both salesmen: the one who takes them needs them for
   * his book as much as the one who gave them.
   */
  readonly #offered = new Map<string, BookedPayment[]>();

  constructor(seed: number) {
    this.#random = new Random(seed);
    // Some currencies have three decimals.
    this.#company.setSetting('MoneyRound', this.#random.pick([2, 3]));
    this.#both = [new Salesman('salesman', this.#company), new Salesman('colleague', this.#company)];
  }

  /** Answers how often money has changed hands between the two. */
  async run(steps: number): Promise<number> {
    for (const { phone } of this.#both) {
      await phone.start();
      expect(await phone.app.sync.firstDownload()).toEqual({ ok: true });
    }
    for (let step = 0; step < steps; step++) {
      // One of them acts, but both are compared below: what the one does must not touch the
      // other's money, unless a transfer has been taken or given back.
      await this.#step(this.#random.pick(this.#both));
      for (const { app, book, role } of this.#both) expect(`${await readMoney(app)}`, role).toBe(`${book}`);
    }
    return this.#settle();
  }

  async end(): Promise<void> {
    for (const { app } of this.#both) await app.data.close();
    (await this.#company.records).close();
  }

  // What happens --------------------------------------------------------------------------------------------------------

  readonly #saves: Partial<Record<string, (one: Salesman) => Promise<boolean>>> = {
    // Steps that save a document. Each sets one.planned before it saves and answers whether it has
    // saved; the book itself is left to #step.
    collect: (one: Salesman) => this.#collect(one),
    sell: (one: Salesman) => this.#sell(one),
    refund: (one: Salesman) => this.#refund(one),
    handIn: (one: Salesman) => this.#handIn(one),
    offer: (one: Salesman) => this.#offer(one),
    // Of which the answer is lost, a cancellation ends later, by itself.
    cancel: (one: Salesman) => this.#cancel(one),
  };
  /**
   * Steps after which #step leaves the book alone. Synchronising, lending, faults and a wrong
   * clock must not change what he holds, and the comparison in run would show it if they did.
   */
  readonly #others: Partial<Record<string, (one: Salesman) => unknown>> = {
    talk: (one: Salesman) => this.#talk(one),
    synchronise: ({ app }: Salesman) => app.sync.fullSync(),
    upload: ({ app }: Salesman) => app.sync.fullUpload(),
    lend: (one: Salesman) => this.#lend(one),
    fault: () =>
      this.#company.fail(this.#random.pick(OPERATIONS), this.#random.pick(['drop', 'lose', 'cut'])),
    setClock: ({ app }: Salesman) => {
      // Counted from the true time, not from the clock as it was set before, so that 0 puts it
      // right again and shifts do not add up.
      const days = this.#random.pick([-400, -1, 0, 1, 400]);
      app.core.getDate = () => new Date(Date.now() + days * 86_400_000);
    },
  };

  async #step(one: Salesman): Promise<unknown> {
    // Weights, which add up to 50: a talk comes in about 20 of 50 steps, an offer in 8. Talks are
    // so frequent because a transfer takes several of them to come to its end.
    const does = this.#random.pickBy({
      collect: 5,
      sell: 2,
      refund: 1,
      handIn: 2,
      offer: 8,
      cancel: 2,
      talk: 20,
      synchronise: 3,
      upload: 2,
      lend: 1,
      fault: 3,
      setClock: 1,
    });
    // Noted before it is done, so that a failing step is the last one told.
    this.story.push(`${one.role}: ${does}`);
    const saves = this.#saves[does];
    if (!saves) return this.#others[does]!(one);
    let isSaved = false;
    // A step may end before it has planned anything, such as a cancellation without a sale. The
    // plan is then the present book, not that of an earlier step.
    one.planned = one.book;
    const save = async () => {
      isSaved = await saves(one);
    };
    // A cancellation gets no limit and so is not killed. The others may die after 1 to 6.
    const isKilled = await this.#attempt(one, save, does === 'cancel' ? undefined : 6);
    // What was under way is saved as a whole, or not at all.
    const isThere = isKilled ? `${await readMoney(one.app)}` !== `${one.book}` : isSaved;
    // After a kill there is no answer, so the phone is asked: if it differs from the old book, the
    // whole plan is taken to be saved. Say the book was 100 and the plan 70. A phone that says 100
    // leaves the book alone, and one that says 70 moves it on. One that says 85 moves it to 70
    // too, and run then finds the difference.
    if (isThere) one.book = one.planned;
    return undefined;
  }

  /** At times the phone is full, or the app is killed over it. */
  async #attempt(one: Salesman, work: () => Promise<unknown>, most?: number): Promise<boolean> {
    const { phone } = one;
    phone.isFull = this.#random.isOnceIn(12);
    // Without a limit nothing is drawn and the app lives on. Otherwise it is killed about once in
    // six times, after 1 up to most.
    const dieAfter = most && this.#random.isOnceIn(6) ? 1 + this.#random.below(most) : undefined;
    // He goes on working while new data come.
    const isSynchronised = this.#random.isOnceIn(4);
    if (isSynchronised) this.story.push('  while he synchronises');
    const meanwhile = isSynchronised ? () => phone.app.sync.fullSync() : () => undefined;
    // Both are begun before either is waited for, so that they really overlap, and the attempt
    // ends when both have ended.
    const isKilled = await phone.attempt(() => allEnded([meanwhile(), work()]), dieAfter);
    if (phone.isFull) this.story.push('  the phone is full');
    if (isKilled) this.story.push('  the app is killed');
    // There is room again before the phone is next read or written to.
    phone.isFull = false;
    if (isKilled) one.handshake = undefined;
    return isKilled;
  }

  /** Somebody else works with his phone for a while. */
  async #lend(one: Salesman): Promise<void> {
    // An earlier step may have left the company failing, while the two synchronisations below have
    // to succeed.
    this.#company.start();
    one.handshake = undefined;
    // First the other person, then himself again. On the second pass his own data have to come
    // back as they were, which run compares with his book afterwards.
    for (const person of ['merchandiser', one.role] as const) {
      this.#company.assign(`${one.role}-phone`, person);
      expect(await one.app.sync.fullSync()).toEqual({ ok: true });
      if (person !== one.role) expect(`${await readMoney(one.app)}`, person).toBe('');
      if (this.#random.isOnceIn(2)) await one.phone.restart();
    }
  }

  // What he gets --------------------------------------------------------------------------------------------------------

  async #collect(one: Salesman): Promise<boolean> {
    const { app, book } = one;
    const random = this.#random;
    // On one document no two of a kind have the same number, and each currency stands once.
    const payments = new Map<string, BookedPayment>();
    // One to three payments are drawn, but fewer may remain: a second cheque 1001 replaces the
    // first under the same key.
    for (let left = 1 + random.below(3); left > 0; left--) {
      const type = random.pick([CASH, CASH, CHEQUE, CHEQUE, 3, 5]);
      const currency = type === CASH ? random.pick([1, 1, 2, 3]) : 1;
      const number = type === CASH ? '' : random.pick(['1001', '1002', '1003']);
      // Between 0.001 and 300 before rounding. With two decimals 0.004 becomes 0, and such a
      // payment is left out below.
      const value = app.utils.toMoney((1 + random.below(300_000)) / 1000);
      const bank = type === CHEQUE ? random.pick([1, 2]) : 0;
      if (value > 0) payments.set(`${type} ${currency} ${number}`, { type, currency, number, value, bank });
    }
    // Taken from the Map and not from the draws, so that replaced payments are not booked.
    one.planned = book.plus([...payments.values()]);
    const customer = (await app.data.transaction((tx) => app.customer.getCustomer(tx, CustomerID)))!;
    const advance = new AdvancePayment(app, customer, () => new Approvals(app));
    advance.pay([...payments.values()].map(paymentLine));
    // The number is taken in the same transaction that writes the document, so a failure leaves
    // neither of them behind. No answer means that nothing was saved.
    const saved = await app.tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('ADVANCENOTE');
      await writeAdvance(tx, save, advance, vou);
      return vou;
    });
    return saved !== undefined;
  }

  async #sell(one: Salesman): Promise<boolean> {
    const { app, book, phone, sales } = one;
    const { voucher, lines } = testVoucher(app, [{}]);
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 1 + this.#random.below(20) });
    const cash = app.utils.toMoney(dueOf(voucher) * this.#random.pick([0.5, 1]));
    // The rest and not a second half: whatever rounding did to the cash, both together make the
    // sum due. If all is paid in cash the cheque is 0, and is filtered out below.
    const cheque = app.utils.toMoney(dueOf(voucher) - cash);
    const payments = [riyals(cash), { type: CHEQUE, currency: 1, value: cheque, number: '1001', bank: 1 }];
    const paid = payments.filter(({ value }) => value > 0);
    one.planned = book.plus(paid);
    voucher.change({ invoiceType: 'creditInvoice', payments: paid.map(paymentLine) });
    if (!(await saveAgreed(app, voucher))) return false;
    // The sale just saved is the one with the highest Id. Its number and type are needed for a
    // later cancellation.
    const [invoice] = await phone.rows<InvoiceHeader>(
      'SELECT * FROM bfruInvoiceHeader ORDER BY Id DESC LIMIT 1',
    );
    sales.push({ invoice: invoice!, payments: paid });
    return true;
  }

  // What he gives -------------------------------------------------------------------------------------------------------

  async #refund(one: Salesman): Promise<boolean> {
    const { app, book } = one;
    const { voucher, lines } = testVoucher(app, [{}], { featureCode: 'R' });
    voucher.settlesBy = { mode: 5, PaymentMethodID: 1, open: [] };
    voucher.enter(lines[0]!, 'Return', { ItemQty: 1 + this.#random.below(10) });
    // The totals of a return are negative, so the sign is turned before the sum is taken out of
    // the book. The item must have been entered by then, since the total comes from it.
    one.planned = book.minus([riyals(-voucher.totals.TotaLValue)]);
    return (await saveAgreed(app, voucher)) !== undefined;
  }

  async #cancel(one: Salesman): Promise<boolean> {
    const { app, book, sales } = one;
    const sale = this.#random.pick(sales);
    // Nothing sold yet, or all of it cancelled: the step ends without a plan.
    if (!sale) return false;
    one.planned = book.minus(sale.payments);
    const { InvoiceNumber: VouNumber, InvoiceType: VouTypeID } = sale.invoice;
    // A refusal is a fair answer and counts as not saved. Other errors go on and end the round.
    const isCancelled = await app.sales.cancelVoucher({ VouTypeID, VouNumber }).catch((error) => {
      // Such as for a cheque that he does not hold any more.
      if (!String(error).includes('Refused: ')) throw error;
      return false;
    });
    // A sale whose cancellation was refused stays in the list and may be tried again.
    if (isCancelled) one.sales = sales.filter((other) => other !== sale);
    return isCancelled;
  }

  async #choose({ app }: Salesman): Promise<HandedOn[]> {
    const payments = await app.data.transaction((tx) => app.tolka.getSettlementVouchersData(tx));
    const held = heldLines(payments).filter(({ TotalCurrencyValue }) => TotalCurrencyValue > 0);
    // This line is taken in any case and the others about every second time, so something is
    // chosen as long as he holds anything.
    const first = this.#random.below(held.length);
    return held
      .filter((_, index) => index === first || this.#random.isOnceIn(2))
      .map((line) => {
        // Cash can be divided, anything else goes as a whole. Of 100 in cash he hands on 30, 77.7
        // or everything. A share that rounds to 0, such as 0.3 of 0.01 with two decimals, is
        // dropped at the end.
        const part = line.PaymentType === CASH ? this.#random.pick([0.3, 0.777, 1]) : 1;
        return { line, value: app.utils.toMoney(line.TotalCurrencyValue * part) };
      })
      .filter(({ value }) => value > 0);
  }

  async #handIn(one: Salesman): Promise<boolean> {
    const { app, book } = one;
    const handed = await this.#choose(one);
    // Planned from the very lines that are written below, with the shares already rounded.
    one.planned = book.minus(handed.map(booked));
    const saved = await app.tolka.saveDocument(async (tx, save) => {
      await writeHandIn(app, tx, save, {
        CashHandInID: crypto.randomUUID(),
        kind: this.#random.pick(Object.values(HandInKind)),
        header: { DepositBankID: 1, BankBranchID: 10, DateValue: save.date, Note: null },
        handed,
      });
      return true;
    });
    return saved ?? false;
  }

  // From one to the other -----------------------------------------------------------------------------------------------

  #partnerOf = (one: Salesman): Salesman => this.#both.find((other) => other !== one)!;

  async #meet(one: Salesman): Promise<Handshake<HandedPayment>> {
    // The running conversation goes on over many steps; a new one is made only after it was
    // dropped.
    if (one.handshake) return one.handshake;
    const { app } = one;
    const { person } = this.#partnerOf(one);
    const ledger = moneyLedger(app, {
      partner: () => person,
      remarks: () => ({ Note: null, RefNo: null }),
      approvals: () => new Approvals(app),
    });
    const mailbox = companyMailbox(app, moneyMailbox, {
      own: one.person.OwnerID,
      partner: person.OwnerID,
      storeID: -1,
      giver: () => ({ Lan1: 'Sami, the first', Lan2: null, Lan3: null, Lan4: null }),
    });
    // Read from the phone, so that an offer noted before the app was killed is taken up again and
    // not forgotten.
    const unfinished = await app.data.transaction((tx) => unfinishedWith(app, tx, person.OwnerID));
    one.handshake = new Handshake({ ledger, mailbox }, unfinished);
    return one.handshake;
  }

  async #offer(one: Salesman): Promise<boolean> {
    const { app, book } = one;
    const handshake = await this.#meet(one);
    const handed = await this.#choose(one);
    // One transfer at a time: while an offer of his or of the other is open, he makes none.
    if (handshake.own || handshake.theirs || handed.length === 0) return false;
    const id = `offer ${this.#random.next()}`;
    one.planned = book.minus(handed.map(booked));
    // Kept before the offer is saved: if the app is killed in between, the phone may know the
    // offer all the same, and #talk then needs its payments.
    this.#offered.set(id, handed.map(booked));
    const partner = this.#partnerOf(one).person;
    // First noted on his own phone, which takes the money out of what he holds, and only then told
    // to the other. In the other order a kill in between could leave an offer that his own phone
    // knows nothing of.
    if (!(await noteOffer(app, id, { Note: null, RefNo: null, handed, partner }))) return false;
    handshake.offer({ id, lines: sentPayments(handed) });
    return true;
  }

  /** He waits a while, answers, or wants back what he has offered. */
  async #talk(one: Salesman): Promise<void> {
    // The standings before and after the talk show what has happened, whether or not the app was
    // killed over it. No plan is needed here, as the phone itself says how far each offer has got.
    const before = await one.standings();
    await this.#attempt(
      one,
      async () => {
        const handshake = await this.#meet(one);
        const does = this.#random.pickBy({ wait: 4, accept: 8, refuse: 1, withdraw: 1 });
        this.story.push(`  ${does}`);
        if (does !== 'wait') await handshake[does]();
        for (let turn = 0; turn < PATIENCE; turn++) await handshake.turn();
      },
      20,
    );
    // The money left the giver's book when he made the offer, so an ordinary "given" changes
    // nothing. Say he had 100 and offered 30: his book says 70. If the offer comes back it says
    // 100, and if it turns out later that the other has taken it after all, 70 again. For the
    // other, "taken" adds the 30.
    for (const [id, standing] of await one.standings()) {
      const [was, payments] = [before.get(id), this.#offered.get(id)!];
      if (was === standing) continue;
      this.story.push(`  ${id}: ${standing}`);
      // From "back" to "released" or the other way round he gets nothing more, because he has had
      // it since the first of them.
      if (standing === 'taken' || (isHisAgain(standing) && !isHisAgain(was)))
        one.book = one.book.plus(payments);
      if (standing === 'given' && isHisAgain(was)) one.book = one.book.minus(payments);
    }
  }

  /** All is well again, and they stand together: both know the same of each transfer, and the company of each coin. */
  async #settle(): Promise<number> {
    // Faults are ended first, since what follows needs a company that answers.
    this.#company.start();
    for (const one of this.#both) {
      one.handshake = undefined;
      // From here on only what the phones have stored counts.
      await one.phone.restart();
    }
    // They take turns several times, because what one answers is seen by the other at his next
    // turn. Refusing at the end of a turn closes what would otherwise stay open.
    for (let round = 0; round < 6; round++)
      for (const one of this.#both) {
        const handshake = await this.#meet(one);
        for (let turn = 0; turn < PATIENCE; turn++) await handshake.turn();
        await handshake.refuse();
      }
    const [his, others] = await Promise.all(this.#both.map((one) => one.standings()));
    const standings = [...this.#offered.keys()].map((id) => [his!.get(id), others!.get(id)]);
    // Given by the one exactly if taken by the other. An offer that was not saved is on neither
    // phone, and passes with two missing standings.
    for (const both of standings) expect(both.includes('given'), `${both}`).toBe(both.includes('taken'));
    for (const { app } of this.#both) {
      const before = `${await readMoney(app)}`;
      // Once everything has been uploaded and fetched again, a phone must still say the same. The
      // second time starts from what the first one has brought.
      expect(await app.sync.fullSync()).toEqual({ ok: true });
      expect(await app.sync.fullSync()).toEqual({ ok: true });
      expect(`${await readMoney(app)}`).toBe(before);
    }
    return standings.filter((both) => both.includes('taken')).length;
  }
}

/** What fails does not end what goes on beside it. */
async function allEnded(works: readonly unknown[]): Promise<void> {
  // Waits for both even if one fails, so that nothing still writes when the phone is compared with
  // the book. The second line then throws the error, if there was one.
  await Promise.allSettled(works);
  await Promise.all(works);
}

/**
 * Turns a booked payment into a line as the payment dialog has it. Number and bank are left out
 * where there is none, as with cash: spreading an empty value adds no column.
 */
const paymentLine = ({ bank, currency, number, type, value }: BookedPayment): PaymentLine => ({
  PaymentTypeID: type,
  CurrencyID: currency,
  Checked: 1,
  Value: value,
  ExchangeRate: RATES[currency]!,
  ...(number && { Number: number }),
  ...(bank && { BankID: bank }),
});

test('each salesman holds to the coin what he has received and not handed on', async () => {
  let changedHands = 0;
  // One life for each seed, from SEED on: without settings the seeds 1 to 4, with 60 steps each.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const life = new Life(seed);
    // The message names the seed, with which the round can be repeated, and the last thirty lines
    // of the story. The error itself stays attached as the cause.
    changedHands += await life.run(Number(STEPS)).catch((error) => {
      throw new Error(`Seed ${seed}, after:\n  ${life.story.slice(-30).join('\n  ')}`, { cause: error });
    });
    await life.end();
  }
  // Over the rounds together at least one transfer must have gone through; otherwise the
  // comparisons would have said nothing about money that changes hands.
  expect(changedHands).toBeGreaterThan(0);
}, 3_600_000);

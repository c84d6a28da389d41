/**
 * Sami and Omar at work, on three phones that go from hand to hand. Screens lie open below others on which documents are saved, cancelled and
 * downloaded; then somebody goes back to one, and saves it as well.
 */
import { type Company, createCompany } from '../../sandbox/company.ts';
import { AGING } from '../../sandbox/demo/menuEntries.ts';
import type { Role } from '../../sandbox/demo/owners.ts';
import { users } from '../../sandbox/demo/users.ts';
import { JourneyLevel } from '../../src/core/menu/menuEntries.ts';
import { SAVED } from '../../src/payments/savedSale.ts';
import { startTestApp, type TestApp } from '../app.ts';
import { watchDefects } from '../defects.ts';
import { type Books, checkBooks, checkEach, type Each, readBooks, readEach } from '../faults/books.ts';
import cancellations from '../faults/documents/cancellations.ts';
import invoiceReturns from '../faults/documents/invoiceReturns.ts';
import { documentsAtCompany, documentsOnDevice, hasEffect, isOf, stateOf } from '../faults/documents.ts';
import { Random } from '../faults/random.ts';
import { Hand } from './Hand.ts';

/** All on which a salesman makes documents, with the keys by which something is entered there. */
const SCREENS: Readonly<Record<string, readonly string[]>> = {
  'sales-invoice': ['item'],
  "sales-invoice.{featureCode:'I',isOther:1}": ['SaleType', 'UnpaidInvoice', 'item', 'item'],
  "sales-invoice.{featureCode:'O'}": ['item'],
  "sales-invoice.{featureCode:'CO'}": ['item'],
  "sales-invoice.{featureCode:'R'}": ['item'],
  "sales-invoice.{featureCode:'F'}": ['invoice', 'item'],
  "sales-invoice.{featureCode:'IR'}": ['item', 'item'],
  "sales-invoice.{featureCode:'IF'}": ['invoice', 'item'],
  "sales-invoice.{featureCode:'MULR'}": ['item', 'ReturnMIItemQtyAdd', 'done'],
  "sales-invoice.{featureCode:'Y'}": ['OrderGiftDeliveryItem'],
  "sales-invoice.{featureCode:'GT'}": ['item'],
  'sales-creditnoterequest': ['invoice', 'Checked'],
  'sales-advancedpayment': ['PaymentType', 'Value'],
  'sales-collection': ['SelectInvoice'],
  'sales-cashpaymentmanagement': ['MarkasPaid', 'Paid', 'MarkasUnpaid'],
  'sales-bankdeposit': ['BankBranch', 'Deposited'],
  'sales-cashcollection': ['Deposited'],
  'store-manualload': ['item'],
  'store-manualunload': ['item'],
  'store-stockrequest': ['item'],
  'store-stockunloadrequest': ['item'],
  'store-confirmautoload': ['order'],
  'store-preparedorder': ['ItemQtyAdd'],
  'store-loadrequest': ['AcceptAll'],
  'store-newstockadjustment': ['item'],
};
/** Only from the list of those that wait. */
const PREPARED = 'store-preparedorder';
/**
 * The prepared order keeps its keys in SCREENS all the same, because goBack looks them up when
 * such a screen lies open.
 */
const OPENED = Object.keys(SCREENS).filter((code) => code !== PREPARED);

/** On which he only looks. */
const LOOKED_AT = [
  'store-mystock',
  'store-viewstockvou',
  'sales-viewsales',
  'sales-outstandinginvoice',
  'sales-customercredittransaction',
  'sales-dailysalesreport',
  'sales-cashtransfers',
  'tolka-customerinfo',
  'tolka-customerlist',
  'tolka-myroute',
  AGING,
];

/** Who owes, has paid in advance or waits for an order: the places on today's route. */
const CUSTOMERS = [2, 3, 5, 6];

/**
 * The keys are the cases of #act. A new key needs a case there, or its step would do nothing but
 * be told in the story.
 */
const ACTIONS = {
  open: 12,
  goBack: 12,
  look: 8,
  cancel: 3,
  upload: 2,
  synchronise: 2,
  leaveCustomer: 1,
  takeOther: 2,
  handOver: 1,
  restart: 1,
  network: 1,
};

/** Sums that know its prices and its gifts. */
const OF_THE_SMALL_COMPANY = ['gifts', 'askedBack', 'requested', 'toFetch'] as const;

const CANCELLED = `SELECT TableName || ' ' || VouNumber AS name FROM (${SAVED}) WHERE StatusID = 'C'`;

/**
 * The two people of a life. The company, the books and the checks go by person and not by phone,
 * since a phone can change its owner.
 */
type Salesman = 'salesman' | 'colleague';

/**
 * #phone and #phones hold the same objects, so a new owner or a changed isBehind is seen through
 * both.
 */
interface Phone {
  t: TestApp;
  hand: Hand;
  owner: Salesman;
  /** Something was made on another phone of his since it has heard from the company. */
  isBehind: boolean;
}

/**
 * Plays one life and returns the number of documents saved by screen. A failure is thrown again
 * with its seed and the last 80 steps of the story, the first error as its cause, and the phones
 * are stopped either way.
 */
export async function live(seed: number, steps: number): Promise<Map<string, number>> {
  const life = new Life(seed);
  try {
    await life.run(steps);
    return life.saved;
  } catch (error) {
    throw new Error(`Seed ${seed}, after:\n  ${life.story.slice(-80).join('\n  ')}`, { cause: error });
  } finally {
    await life.end();
  }
}

/**
 * One company, three phones and a single source of chance. run sets the phones up, then lets #act
 * do a step and #check compare the books after it; #settle brings all phones level at the end.
 * #phone is the one in hand, and nearly every method works on it.
 */
class Life {
  readonly story: string[] = [];
  /** How many documents came of each screen. */
  readonly saved = new Map<string, number>();
  /**
   * Shared with each Hand and with the cancellations, so the order of the draws is part of what a
   * seed means. One draw more or less changes all that follows in that life.
   */
  readonly #random: Random;
  readonly #company: Company = createCompany();

  readonly #phones: Phone[] = [];
  /** A few in each life, so that one is often opened again. */
  readonly #screens: readonly string[];
  readonly #looks: readonly string[];
  /**
   * What each person had at the start, read once from his first phone before any step. Later
   * checks measure against it on whatever phone he holds.
   */
  readonly #before = new Map<Salesman, { books: Books; each: Each }>();
  readonly #defects = watchDefects(() => undefined);
  /** With whom he was as he opened it. */
  readonly #lookedAt = new WeakMap<object, string | undefined>();
  /**
   * Unset until run has started the first phone; nothing may act or check before that.
   */
  #phone!: Phone;

  constructor(seed: number) {
    this.#random = new Random(seed);
    this.#screens = Array.from({ length: 8 }, () => this.#random.pick(OPENED));
    this.#looks = Array.from({ length: 3 }, () => this.#random.pick(LOOKED_AT));
    // The salesman settles what comes back: it pays debts, or is paid out.
    this.#company.setSetting('ReturnSettlementMode', this.#random.pick([5, 6, 8, 10]));
    this.#company.setSetting('SalesOwnerConfirmationMode', 6);
    this.#company.setSetting('LOExpectedAsActual', 1);
  }

  async run(steps: number): Promise<void> {
    for (const [identifier, owner] of [
      ['first', 'salesman'],
      ['second', 'salesman'],
      ['third', 'colleague'],
    ] as const) {
      this.#company.assign(identifier, owner);
      const t = await startTestApp({ company: this.#company, device: { identifier } });
      await t.signIn(nameOf(owner));
      this.#phone = {
        t,
        owner,
        isBehind: false,
        hand: new Hand(t, this.#random, (step) => this.#tell(step)),
      };
      this.#phones.push(this.#phone);
      if (!this.#before.has(owner))
        this.#before.set(owner, { books: await readBooks(t.app), each: await readEach(t.app) });
    }
    // The setup leaves the third phone in hand, so a life begins with the colleague.
    for (let step = 0; step < steps; step++) {
      await this.#act(this.#random.pickBy(ACTIONS));
      // Checking after each single step keeps a failure next to the step that caused it, which is
      // then the last in the story.
      await this.#check();
    }
    await this.#settle();
  }

  async end(): Promise<void> {
    this.#defects.end();
    for (const { t } of this.#phones) await t.stop();
  }

  #tell(step: string): void {
    this.story.push(step);
    if (process.env.STORY) console.log(step);
  }

  // What happens --------------------------------------------------------------------------------------------------------

  async #act(action: keyof typeof ACTIONS): Promise<void> {
    // These stay those of the phone with which the step began. takeOther changes #phone halfway,
    // and its second synchronisation therefore serves the new one.
    const { hand, t } = this.#phone;
    const random = this.#random;
    const { core, customer, menu, sync } = t.app;
    this.#tell(`${this.#phones.indexOf(this.#phone) + 1} ${this.#phone.owner}: ${action}`);
    switch (action) {
      case 'open': {
        if (menu.menuLevel === JourneyLevel.Company) {
          // Nothing may lie open then.
          while (core.panels.length > 1) core.removePanel();
          await t.run(() => core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'test' }));
          await hand.agree();
        }
        // A screen is opened at a customer's. The level is read again here, since the journey may
        // just have been started above.
        if (menu.menuLevel !== JourneyLevel.Customer) {
          await t.visitCustomer(random.pick(CUSTOMERS));
          await hand.answer();
        }
        const code = random.pick(this.#screens);
        this.#tell(`opens ${code}`);
        await this.#count(code, async () => {
          await t.open(code as 'sales-invoice');
          await hand.agree();
          // Another screen may be in front, or none, if this one was refused. Its keys would then
          // be pressed in the wrong place.
          if (core.activePanel?.panelCode !== code) return;
          await hand.enter(SCREENS[code]!);
          for (let more = random.below(3); more > 0; more--) await hand.goOn();
          // finish carries the screen through to its end. answer only gives up the open questions,
          // which leaves the screen lying there for a later goBack.
          if (random.isOnceIn(3)) await hand.finish();
          else await hand.answer();
        });
        return;
      }
      case 'goBack': {
        const open = core.panels.filter(({ type }) => type !== 'home');
        // With nothing but the home screen there is nothing to go back to, so the step opens a
        // screen instead.
        if (open.length === 0) return this.#act('open');
        const screen = random.pick(open);
        this.#tell(`goes back to ${screen.panelCode}`);
        await this.#count(screen.panelCode, async () => {
          await t.open(screen.panelCode as 'sales-invoice', screen.config as object);
          // Any panel but home can be drawn, also one that is only looked at. Those have no keys
          // in SCREENS, hence the empty list.
          if (random.isOnceIn(3)) await hand.enter(SCREENS[screen.panelCode] ?? []);
          await hand.finish();
        });
        return;
      }
      case 'look':
        return this.#look(random.pick(this.#looks));
      case 'cancel':
        await t.run(() => cancellations(t.app, random));
        await hand.agree();
        return this.#tell(`cancelled by now: ${(await t.rows(CANCELLED)).map(({ name }) => name)}`);
      case 'upload':
        await t.run(() => sync.fullUpload());
        return hand.agree();
      case 'synchronise':
        return this.#synchronise();
      case 'leaveCustomer':
        if (menu.menuLevel !== JourneyLevel.Customer) return;
        await t.run(() => customer.exitCustomer());
        return hand.agree();
      case 'restart':
        return this.#restart();
      case 'network':
        // Offline lasts until the next switch or the next #synchronise, which puts the phone
        // online by itself.
        t.isOnline = !t.isOnline;
        return this.#tell(t.isOnline ? 'online' : 'offline');
      case 'handOver':
        // The order matters: customer and journey are closed and everything is sent while the
        // phone still belongs to the old owner. Only then is it assigned anew, synchronised for
        // the new owner and restarted, where #restart signs in whoever owner names by now.
        await this.#act('leaveCustomer');
        if (menu.menuLevel === JourneyLevel.Travelling)
          await t.run(() => core.addPanelModal('tolka-endjourney', { EndJourneyBarcode: 'JOURNEY-END' }));
        await hand.agree();
        await this.#synchronise();
        this.#phone.owner = this.#phone.owner === 'salesman' ? 'colleague' : 'salesman';
        this.#company.assign(t.app.device.getDeviceId(), this.#phone.owner);
        await this.#synchronise();
        return this.#restart();
      case 'takeOther':
        await this.#synchronise();
        // The same phone may be drawn again and then synchronises twice. Otherwise the old one has
        // sent its documents before the new one asks the company for them.
        this.#phone = random.pick(this.#phones);
        return this.#synchronise();
    }
  }

  async #count(code: string, work: () => Promise<unknown>): Promise<void> {
    const { app } = this.#phone.t;
    const before = (await documentsOnDevice(app)).size;
    await work();
    // The growth in documents on the phone is credited to the screen: 4 before and 5 after add 1.
    // A screen that saved nothing still gets its entry, with 0.
    const made = (await documentsOnDevice(app)).size - before;
    this.saved.set(code, (this.saved.get(code) ?? 0) + made);
    if (made > 0) {
      this.#tell(`  ${made} saved`);
      // His other phones do not know of the new document yet, so #check leaves them out until they
      // have synchronised.
      for (const phone of this.#phones)
        if (phone !== this.#phone && phone.owner === this.#phone.owner) phone.isBehind = true;
    }
  }

  /** One that has lain open says what it would say if it were opened now. */
  async #look(code: string): Promise<void> {
    const { hand, t } = this.#phone;
    const { core } = t.app;
    const open = () => t.open(code as 'store-mystock');
    const find = () => core.panels.find(({ panelCode }) => panelCode === code);
    const visited = core.getSetting('VisitCustomerID');
    const before = find();
    // Where he stands with another customer by now it still tells of the former.
    if (before && this.#lookedAt.get(before) !== visited) core.removePanel(before);
    // Asked only after the removal above, so a screen that told of a former customer counts as
    // newly opened and is not compared.
    const wasOpen = find() !== undefined;
    this.#tell(`${wasOpen ? 'looks again' : 'looks'} at ${code}`);
    await open();
    await hand.answer();
    const screen = find();
    if (screen) this.#lookedAt.set(screen, visited);
    if (!wasOpen || !screen) return;
    // The foot is about the row that is chosen.
    const shown = (): string => t.shown().replace(/( Cancel [a-z ]+)?( Print)?( Open .*)?$/, '');
    // The old text has to be read before its panel is removed, for the next look at the screen
    // finds the new one.
    const seen = shown();
    core.removePanel(screen);
    await open();
    await hand.answer();
    const anew = find();
    if (anew) this.#lookedAt.set(anew, visited);
    if (anew && shown() !== seen)
      throw new Error(`${code} says\n${seen}\nand after it was opened anew\n${shown()}`);
  }

  async #restart(): Promise<void> {
    const { hand, owner, t } = this.#phone;
    await t.restart();
    await t.signIn(nameOf(owner));
    return hand.agree();
  }

  async #synchronise(): Promise<void> {
    const { hand, t } = this.#phone;
    t.isOnline = true;
    const sent = await t.run(() => t.app.sync.fullSync());
    await hand.agree();
    // The mark is cleared only after a good answer. A synchronisation that fails ends the life
    // here, so no later check runs on a phone that has not heard from the company.
    if (!sent.answer?.ok) throw new Error(`It ended with ${JSON.stringify(sent)}: ${t.shown()}`);
    this.#phone.isBehind = false;
  }

  // What must hold ------------------------------------------------------------------------------------------------------

  async #check(): Promise<void> {
    // Comes before the question whether the phone is behind, because a defect counts on any phone
    // while the books can be compared only on one that is up to date.
    if (this.#defects.found.length > 0) throw this.#defects.found[0];
    const { isBehind, owner, t } = this.#phone;
    if (isBehind) return;
    // Looked up by the present owner, so after a handover the phone is measured against the start
    // of the person who now holds it.
    const { books, each } = this.#before.get(owner)!;
    await checkBooks(t.app, this.#company, books, owner, OF_THE_SMALL_COMPANY);
    await checkEach(t.app, this.#company, each, owner);
    const missing = await t.rows('SELECT * FROM bfrdOwnerItemQty WHERE OwnerItemQty < 0');
    if (missing.length > 0) throw new Error(`The van holds less than nothing: ${JSON.stringify(missing)}`);
  }

  /** What one phone has sent the others know from their next synchronisation on. */
  async #settle(): Promise<void> {
    // Two rounds are needed: in the first, the first phone synchronises before the third has sent
    // anything, and it learns of that only in the second. Only then are the books checked.
    for (const isLast of [false, true])
      for (const phone of this.#phones) {
        this.#phone = phone;
        await this.#synchronise();
        if (isLast) await this.#check();
      }
    for (const person of ['salesman', 'colleague'] as const) await this.#checkCompany(person);
  }

  /** It has each document as the phones have it. No more comes back than was sold, and no order is delivered twice. */
  async #checkCompany(person: Salesman): Promise<void> {
    const taken = await documentsAtCompany(this.#company, [person]);
    // Goes through the phones' documents and looks each up at the company by its name; a person's
    // documents may lie on several phones, and each copy is compared.
    for (const { owner, t } of this.#phones)
      for (const [name, rows] of await documentsOnDevice(t.app, isOf(person, owner))) {
        // Each phone counts its steps by itself.
        if (rows.some(({ table }) => table === 'bfruHHUserLog')) continue;
        const [here, there] = [stateOf(rows), stateOf(taken.get(name))];
        if (here !== there) throw new Error(`${name} is\n${here}\nbut the company has\n${there}`);
      }
    // From here on only rows with an effect count, over all of this person's documents together,
    // since returns and deliveries can be judged only across documents.
    const rows = [...taken.values()].flat().filter(hasEffect);
    const rowsOf = (name: string) => rows.filter(({ table }) => table === name).map(({ row }) => row);
    invoiceReturns.check!(rowsOf);
    // Invoices without an order are left out, or two of them would look like one order delivered
    // twice. Orders 7, 8 and 7 make a set of 2 out of 3 and fail.
    const delivered = rowsOf('bfruInvoiceHeader')
      .filter(({ InvoiceStatusID, OrderNumber }) => InvoiceStatusID === 'A' && OrderNumber)
      .map(({ OrderNumber }) => OrderNumber);
    if (new Set(delivered).size < delivered.length) throw new Error(`Delivered twice: ${delivered}`);
  }
}

/**
 * Each role used here must have a user in the sandbox; for a role without one, reading the name
 * throws.
 */
const nameOf = (role: Role): string => users.find((one) => one.role === role)!.name;

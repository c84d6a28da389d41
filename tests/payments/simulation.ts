/**
 * Customers pay in every way, through the dialogs that salesmen see, while answers are lost or come late, apps are killed, clocks are set
 * and corrected, devices are full, and data are downloaded under the open voucher.
 *
 * In the end each sum that was taken stands on one document of him who has paid it, or has gone back to him, and no document tells of any other.
 */
import { expect, vi } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { type CompanyData, tableOf } from '../../sandbox/data.ts';
import { eInvoicing } from '../../sandbox/eInvoicing.ts';
import type { Fault } from '../../sandbox/faults.ts';
import { TERMINAL_COMMANDS } from '../../sandbox/operations/terminals.ts';
import { storeHeldInvoices } from '../../src/core/product/heldInvoices.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { HHUserPrivilegeVou } from '../../src/data/tables/users.ts';
import { watchDefects } from '../defects.ts';
import { type Books, checkBooks, readBooks } from '../faults/books.ts';
import { Random } from '../faults/random.ts';
import { sumsDocumented, sumsTaken } from './ledger.ts';
import { MINUTE, PEOPLE, Phones, SECOND } from './Phones.ts';
import { Salesman } from './Salesman.ts';
import { Wallet } from './Wallet.ts';

/** What happens besides his work, and how often. */
const EVENTS = {
  nothing: 90,
  fault: 10,
  end: 4,
  wait: 5,
  clock: 3,
  kill: 1,
  back: 3,
  full: 2,
  network: 2,
  download: 3,
  otherPhone: 2,
  handOver: 1,
};
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'stop', 'refuse:Busy', 'delay:45000'] as const;
/** These take money, at times later than anybody waits for. */
const CHARGING = ['purchase', 'nearpayPurchase', 'ConfirmPayment'];
const OTHERS = [
  ...TERMINAL_COMMANDS.filter((one) => !CHARGING.includes(one)),
  'RequestPayment',
  'RefundPayment',
  'VoidPayment',
  'CanclelVoucher',
  'GetNearpayToken',
  'Connect',
  'PaymentTypeLogInsert',
  'PostInvoiceXml',
];

export interface Tally {
  sales: number;
  kills: number;
  /** How often somebody was charged. */
  charged: number;
}

export async function simulatePayments(seed: number, sales: number): Promise<Tally> {
  const life = new Simulation(new Random(seed));
  try {
    return await life.run(sales);
  } catch (error) {
    throw new Error(`Seed ${seed}, after:\n  ${life.story.slice(-60).join('\n  ')}`, { cause: error });
  } finally {
    await life.end();
  }
}

class Simulation {
  #random: Random;
  #phones: Phones;
  #company = createCompany({ now: () => new Date(this.#phones.now()) });
  #salesman: Salesman;
  #defects = watchDefects(() => this.#phones.app);
  /** Before the first sale. */
  #books!: Books;

  constructor(random: Random) {
    this.#random = random;
    this.#phones = new Phones(random);
    this.#salesman = new Salesman(this.#phones, random);
    this.#phones.company = this.#company;
    this.#company.change(offerAll(random.below(2)));
    this.#company.setSetting('DeviationFromServerTimeInMinute', random.pick([0, 0, 5]));
    this.#company.setSetting('AllowPaymentDelayForCashInvoices', 2);
    this.#company.setSetting('MaxUnpaidPaymentsValue', 1000);
    const integration = random.pick([0, 0, 1, 2]);
    if (integration) this.#company.change(eInvoicing(integration));
  }

  get story(): readonly string[] {
    return this.#salesman.story;
  }

  async run(sales: number): Promise<Tally> {
    const phones = this.#phones;
    const salesman = this.#salesman;
    await phones.add('salesman', this.#wallet());
    this.#books = await readBooks(phones.t.app);
    await phones.add('merchandiser', this.#wallet(), this.#random.pick(['Phone', 'Desktop']));
    for (let steps = 0; salesman.sales < sales || salesman.screen; steps++) {
      if (steps > 100 * sales) throw new Error(`He does not get on: ${phones.t.shown()}`);
      await this.#happen();
      await salesman.goOn();
      await this.#check();
    }
    await this.#settle();
    return { sales: salesman.sales, kills: phones.kills, charged: await this.#compareSums() };
  }

  async end(): Promise<void> {
    this.#defects.end();
    await this.#phones.end();
    (await this.#company.records).close();
    // The next life begins on the same day.
    vi.clearAllTimers();
  }

  #wallet(): Wallet {
    const error = this.#random.pick([-3 * MINUTE, -20 * SECOND, 0, 20 * SECOND, 3 * MINUTE]);
    return new Wallet(
      this.#random,
      () => this.#phones.now() + error,
      () => ({
        CustomerID: this.#salesman.CustomerID,
        seller: this.#phones.phone.person,
      }),
    );
  }

  async #happen(): Promise<unknown> {
    const phones = this.#phones;
    const random = this.#random;
    const { t } = phones;
    const event = random.pickBy(EVENTS);
    if (event !== 'nothing') this.#salesman.tell(`(${event})`);
    switch (event) {
      case 'nothing':
        return undefined;
      case 'fault':
        return this.#planFault();
      case 'end':
        return this.#company.start();
      case 'wait':
        return t.wait(random.pick([5 * SECOND, MINUTE, 5 * MINUTE, 20 * MINUTE]));
      case 'clock':
        return phones.setClock(random.pick([0, 0, -15, 15, 90]) * MINUTE);
      case 'kill':
        return phones.kill();
      case 'back':
        return phones.pressBack();
      case 'full':
        return phones.fill(random.below(4));
      case 'network':
        t.isOnline = !t.isOnline;
        return undefined;
      case 'download':
        return t.app.core.getActiveModal() ? undefined : t.run(() => t.app.sync.fullSync());
      case 'otherPhone':
        return phones.use(random.pick(phones.all));
      case 'handOver':
        return phones.handOver(PEOPLE.find((one) => phones.all.every(({ person }) => person !== one))!);
    }
  }

  #planFault(): void {
    const random = this.#random;
    const isCharging = random.isOnceIn(2);
    const operation = random.pick(isCharging ? CHARGING : OTHERS);
    const isLate = isCharging && random.isOnceIn(3);
    const fault: Fault = isLate ? `late:${random.below(60)}` : random.pick(FAULTS);
    this.#company.fail(operation, fault, { times: 1 + random.below(2) });
    this.#salesman.tell(`${operation} ${fault}`);
  }

  // What must hold --------------------------------------------------------------------------------------------------------

  async #check(): Promise<void> {
    const { phone, t } = this.#phones;
    if (this.#defects.found.length > 0) throw this.#defects.found[0];
    if (!this.#salesman.screen) await checkBooks(t.app, this.#company, this.#books, phone.person);
  }

  /** All is well again, and what was late arrives. Then each phone goes back to everybody who has had it, one after another. */
  async #settle(): Promise<void> {
    const phones = this.#phones;
    for (const phone of phones.all) {
      await phones.use(phone);
      phones.makeWell();
      phones.setClock(0);
      for (let i = 0; i < 40; i++) await phones.t.run(() => phones.t.app.sync.connect());
    }
    for (const phone of phones.all) {
      await phones.use(phone);
      for (const { identifier } of phones.all) this.#company.assign(identifier, null);
      this.#company.assign(phone.identifier, phone.person);
      for (const person of [phone.person, ...phone.people]) {
        if (person !== phone.person) await phones.handOver(person);
        await this.#giveUp();
        await phones.synchronise();
        await this.#check();
      }
    }
  }

  /** What he has begun. Whatever was paid for it is the customer's, and codes have to be worth nothing before that is sure. */
  async #giveUp(): Promise<void> {
    const { t } = this.#phones;
    for (let times = 0; times < 2; times++) {
      const { screen } = this.#salesman;
      // The closing of the day leaves no invoice on hold.
      t.app.tolka.inProcessInvoices.Invoices = [];
      await storeHeldInvoices(t.app);
      await t.run(() => (screen ? t.app.core.removePanel(screen) : t.app.sales.settlePayments(0)));
      await this.#phones.readAll();
      await t.wait(20 * MINUTE);
    }
    await t.run(() => t.app.sales.settlePayments(0));
    await this.#phones.readAll();
  }

  async #compareSums(): Promise<number> {
    const { length: invoices } = await this.#company.uploaded('bfruInvoiceHeader');
    expect(invoices, 'invoices').toBeLessThanOrEqual(this.#salesman.sales);
    const customers = await this.#phones.t.rows<Customer>('SELECT * FROM bfrdCustomer');
    const byWallets = this.#phones.all.flatMap(({ wallet }) => wallet.payments);
    const taken = await sumsTaken(this.#company, byWallets, this.#phones.cardMachine.payments, customers);
    const documented = await sumsDocumented(this.#company, PEOPLE);
    const missing = without(taken, documented);
    const invented = without(documented, taken);
    if (missing.length + invented.length > 0)
      throw new Error(`Documents lack\n${missing.join('\n')}\nand have too much\n${invented.join('\n')}`);
    return taken.length;
  }
}

/** Each of the others takes one away. */
function without(sums: readonly string[], others: readonly string[]): string[] {
  const left = [...others];
  return sums.filter((sum) => {
    const place = left.indexOf(sum);
    if (place >= 0) left.splice(place, 1);
    return place < 0;
  });
}

/** Whoever has a phone may sell a few goods, and may be paid in every way. */
const offerAll =
  (ConfirmVoucherAfterTrials: number) =>
  (data: CompanyData): void => {
    for (const one of tableOf<HHUserPrivilegeVou>(data, 'bfrdHHUserPrivilegeVou')) one.Privilege = 63;
    data.set('bfrdItem', tableOf(data, 'bfrdItem').slice(0, 8));
    data.set('bfrdOwnerPaymentVouMatrix', []);
    data.set('bfrdSpanMachine', [
      { SpanMachineID: 'M1', SpanMachineDescription: 'Counter', SpanMachineIsActive: 1 },
    ]);
    for (const one of tableOf<{ PaymentTypeParamJsonValue: string }>(data, 'bfrdPaymentTypeConfig')) {
      const parameters = JSON.parse(one.PaymentTypeParamJsonValue) as object;
      one.PaymentTypeParamJsonValue = JSON.stringify({ ...parameters, ConfirmVoucherAfterTrials });
    }
  };

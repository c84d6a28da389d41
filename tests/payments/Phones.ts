/**
 * Two phones of one company, of which one is in use at a time. They are killed, get other clocks, are full, and go from one salesman to
 * another.
 */
import { vi } from 'vitest';
import type { Company } from '../../sandbox/company.ts';
import { users } from '../../sandbox/demo/users.ts';
import type { App } from '../../src/app.ts';
import type { MenuListConfig } from '../../src/core/messages/Messages.ts';
import { sql } from '../../src/data/sql.ts';
import type { PaymentAttempt } from '../../src/data/tables/onlinePayments.ts';
import type { DeviceInfo, PaymentDevices } from '../../src/platform/device/DeviceInfo.ts';
import { startTestApp, type TestApp } from '../app.ts';
import type { Random } from '../faults/random.ts';
import { quiet } from '../quiet.ts';
import { CardMachine } from './CardMachine.ts';
import type { Wallet } from './Wallet.ts';

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;

export const PEOPLE = ['salesman', 'merchandiser', 'supervisor'] as const;
export type Person = (typeof PEOPLE)[number];

const BY_MACHINE = sql<PaymentAttempt>`
  SELECT * FROM bfruVoucherPaymentTransaction WHERE PaymentType = 35 AND _IsSettled = 0 ORDER BY Id`;

export interface Phone {
  t: TestApp;
  identifier: string;
  person: Person;
  /** Whose it has been. */
  people: Set<Person>;
  wallet: Wallet;
  /** In milliseconds, until somebody sets it right. */
  clockError: number;
  pressBack(): void;
}

export class Phones {
  readonly all: Phone[] = [];
  company!: Company;
  /** That in use. */
  phone!: Phone;
  kills = 0;
  readonly cardMachine: CardMachine;

  constructor(random: Random) {
    this.cardMachine = new CardMachine(random);
  }

  get t(): TestApp {
    return this.phone.t;
  }
  get app(): App | undefined {
    return this.phone?.t.app;
  }
  /** The right time, whatever the phone has. */
  now(): number {
    return Date.now() - (this.phone?.clockError ?? 0);
  }

  /** A desktop stands on a counter, where cards are paid with the machine beside it. */
  async add(person: Person, wallet: Wallet, deviceType: DeviceInfo['deviceType'] = 'Phone'): Promise<void> {
    if (this.phone) await this.#switchOff();
    const identifier = `phone-${this.all.length + 1}`;
    this.company.assign(identifier, person);
    const phone = {
      identifier,
      person,
      people: new Set([person]),
      wallet,
      clockError: 0,
      pressBack: () => {},
    };
    const onBackKey = (listener: () => void): void => {
      phone.pressBack = listener;
    };
    const paymentDevices: Partial<PaymentDevices> = {
      momkinPay: (amount) => wallet.momkinPay(amount),
      momkinGetTransactions: (from, to) => wallet.momkinGetTransactions(from, to),
      spanPayment: (request) => this.cardMachine.spanPayment(request),
    };
    const device = { deviceType, identifier, onBackKey, paymentDevices: paymentDevices as PaymentDevices };
    const t = await startTestApp({ company: this.company, device });
    this.phone = Object.assign(phone, { t });
    this.all.push(this.phone);
    await this.#signIn();
  }

  async #signIn(): Promise<void> {
    await this.readAll();
    await this.t.signIn(users.find(({ role }) => role === this.phone.person)!.name);
    if (this.t.app.core.activePanel?.panelCode === 'core-login')
      throw new Error(`Nobody can sign in: ${this.t.shown()}`);
  }

  /** Reads all notices, and agrees. A wrong clock is put right by the company. */
  async readAll(): Promise<void> {
    for (let message = this.t.message(); message || this.isAskedOfMachine; message = this.t.message()) {
      if (message === 'InvalidDeviceDate') this.makeWell();
      if (this.isAskedOfMachine) {
        await this.lookAtMachine();
        continue;
      }
      const keys = this.t.keyed.map((one) => one.getAttribute('key')!);
      await this.t.tap(['getServerTime', 'yes', 'ok'].find((key) => keys.includes(key))!);
    }
  }

  get isAskedOfMachine(): boolean {
    const { valueField } = (this.t.app.core.getActiveModal()?.config ?? {}) as Partial<MenuListConfig>;
    return valueField === 'isTaken';
  }

  /** Ends there what still waits for a card, and tells the app what the machine has taken, which it answers. */
  async lookAtMachine(documentId?: string): Promise<string | undefined> {
    const { t } = this;
    const { core, data, utils } = t.app;
    const { title = '' } = core.getActiveModal()!.config as MenuListConfig;
    const attempts = await data.transaction((tx) => tx.getData(BY_MACHINE));
    const alike = attempts.filter(({ PaymentVal, VoucherNumber }) =>
      [utils.moneyText(PaymentVal), VoucherNumber].every((one) => title.includes(one)),
    );
    const asked = alike.find(({ _DocumentID }) => _DocumentID === documentId) ?? alike[0]!;
    const paid = this.cardMachine.look(asked.PaymentUniqueID);
    await t.pick(paid ? 'Yes, it has' : 'No, nothing');
    if (paid) await t.type('inputValue', paid.id);
    if (paid) await t.tap('OK');
    return paid?.id;
  }

  async kill(): Promise<void> {
    this.kills++;
    const dead = this.t.app;
    await this.t.restart();
    void dead.data.close();
    await this.#signIn();
  }

  async #switchOff(): Promise<void> {
    const { app } = this.t;
    await this.t.stop();
    void app.data.close();
  }

  async use(phone: Phone): Promise<void> {
    if (phone === this.phone) return;
    const now = this.now();
    await this.#switchOff();
    this.phone = phone;
    vi.setSystemTime(now + phone.clockError);
    await phone.t.start();
    await this.#signIn();
  }

  setClock(error: number): void {
    const now = this.now();
    this.phone.clockError = error;
    this.t.setClock(new Date(now + error));
  }

  /** It takes so many writes before it is full. */
  fill(room: number): void {
    const { disk } = this.t;
    this.makeRoom();
    const save = disk.save.bind(disk);
    let left = room;
    disk.save = async (...given) => {
      if (left-- > 0) return save(...given);
      throw new DOMException('No room', 'QuotaExceededError');
    };
  }
  makeRoom(): void {
    Reflect.deleteProperty(this.t.disk, 'save');
  }

  makeWell(): void {
    this.company.start();
    this.t.isOnline = true;
    this.makeRoom();
  }

  async synchronise(): Promise<void> {
    const { t } = this;
    this.makeWell();
    // A cancellation ends when its notice is read, and a synchronisation waits for it.
    await this.readAll();
    const sent = await t.run(async () => {
      await t.app.sync.fullSync();
      return t.app.sync.fullSync();
    });
    await t.wait(MINUTE);
    if (!sent.answer?.ok) throw new Error(`It ended with ${JSON.stringify(sent.answer)}: ${t.shown()}`);
  }

  /** The company has all that was done on the phone before somebody else gets it. */
  async handOver(person: Person): Promise<void> {
    const { phone } = this;
    await this.synchronise();
    this.company.assign(phone.identifier, person);
    await this.synchronise();
    Object.assign(phone, { person, people: phone.people.add(person) });
    await this.kill();
  }

  pressBack(): Promise<void> {
    this.phone.pressBack();
    return quiet();
  }

  async end(): Promise<void> {
    if (this.phone) await this.#switchOff();
  }
}

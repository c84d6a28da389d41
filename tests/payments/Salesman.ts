/**
 * Sells a few goods, collects what is owed, and takes money in advance: all of it paid in any way. He answers what he is asked, changes his
 * mind, types wrong codes, and stops where he likes.
 */
import { sql } from '../../src/data/sql.ts';
import { ownerOfData } from '../../src/data/sync/upload/deviceRows.ts';
import type { AdvancedPaymentController } from '../../src/payments/advance-payment/AdvancedPaymentController.ts';
import { delayPayment } from '../../src/payments/cash-invoices/delayPayment.ts';
import { getInvoicesStore } from '../../src/payments/cash-invoices/queries.ts';
import type { CollectionController } from '../../src/payments/collection/CollectionController.ts';
import { services } from '../../src/payments/online/services.ts';
import { STORAGE_FULL } from '../../src/platform/storage/Storage.ts';
import type { InvoiceController } from '../../src/sales/voucher/InvoiceController.ts';
import type { OfferedPaymentType } from '../../src/ui/payment/paymentFacts.ts';
import {
  CASH,
  GEIDEA,
  GEIDEA_NEARPAY,
  HALA,
  SPAN,
  TAMARA,
  WALLET,
} from '../../src/ui/payment/paymentKinds.ts';
import type { WaysToPay } from '../../src/ui/payment/WaysToPay.ts';
import type { TestApp } from '../app.ts';
import type { Random } from '../faults/random.ts';
import { quiet } from '../quiet.ts';
import { type Phones, SECOND } from './Phones.ts';

/** One buys on credit, one has points and has paid in advance. */
const CUSTOMERS = [101, 102, 103];

/** Where customers pay, and how often he opens each. */
const SCREENS = {
  'sales-invoice': 6,
  'sales-posinvoice': 4,
  'sales-collection': 3,
  'sales-advancedpayment': 2,
} as const;
type PaidScreen = InvoiceController | CollectionController | AdvancedPaymentController;

const isSale = (screen: PaidScreen): screen is InvoiceController => 'voucher' in screen;
const waysOf = (screen: PaidScreen): WaysToPay =>
  isSale(screen) ? screen.pages.payment.ways : (screen as CollectionController).ways;

const VOUCHERS = sql<{ VouTypeID: number; VouNumber: string }, [ownerId: number]>`
  SELECT InvoiceType AS VouTypeID, InvoiceNumber AS VouNumber FROM bfruInvoiceHeader
  WHERE InvoiceStatusID = 'A' AND (_OwnerID IS NULL OR _OwnerID = ?)`;

/** Keys after which somebody is charged. */
const CHARGING = new Set(['yes', 'Pay', 'request', 'resend', 'paymentVerify']);

const isOnline = ({ PaymentType }: OfferedPaymentType): boolean => services[PaymentType] !== undefined;

export class Salesman {
  /** How often he has begun a document. */
  sales = 0;
  readonly story: string[] = [];
  #phones: Phones;
  #random: Random;
  /** How most of his customers pay. */
  #usual: number;

  constructor(phones: Phones, random: Random) {
    this.#phones = phones;
    this.#random = random;
    this.#usual = random.pick([WALLET, HALA, TAMARA, GEIDEA, GEIDEA_NEARPAY, SPAN]);
  }

  get #t(): TestApp {
    return this.#phones.t;
  }
  get screen(): PaidScreen | undefined {
    const { core } = this.#t.app;
    const open = Object.keys(SCREENS).flatMap((code) => core.getViewController(code) ?? []);
    return open[0] as PaidScreen | undefined;
  }
  /** Who pays now. */
  get CustomerID(): number {
    const screen = this.screen!;
    return isSale(screen) ? screen.voucher.terms.CustomerID : waysOf(screen).document.customer.CustomerID;
  }

  tell(what: string): void {
    const { core } = this.#t.app;
    const { page, panelCode } = core.getActiveModal() ?? core.activePanel ?? {};
    this.story.push(`${this.#phones.phone.person}, ${panelCode} ${page?.name ?? ''}: ${what}`);
    if (process.env.STORY) console.log(this.story.at(-1));
  }

  /** The next step, whatever is before him. */
  goOn(): Promise<unknown> {
    const { screen } = this;
    const dialog = this.#t.app.core.getActiveModal();
    if (dialog) return this.#answer(dialog.type);
    if (!screen) return this.#random.isOnceIn(3) ? this.#regret() : this.#begin();
    const pages = {
      items: () => this.#takeGoods(screen as InvoiceController),
      invoices: () => this.#tickInvoices(screen as CollectionController),
      payment: () => this.#pay(screen),
      paymentsOfKind: () => this.#fillIn(),
      paymentLines: () => this.#fillIn(),
    };
    const page = pages[screen.page?.name as keyof typeof pages];
    return page ? page() : this.#goOn();
  }

  #begin(): Promise<void> {
    const CustomerID = this.#random.pick(CUSTOMERS);
    const code = this.#random.pickBy(SCREENS);
    this.sales++;
    this.tell(`opens ${code} for ${CustomerID}`);
    // Money in advance is taken in shops alone.
    this.#t.app.core.setSetting('VisitCustomerID', code === 'sales-advancedpayment' ? CustomerID : 0);
    return this.#t.open(code, { CustomerID, InvoiceData: { CustomerID, InvoiceID: 0 } });
  }

  async #tickInvoices(screen: CollectionController): Promise<void> {
    const { invoices, ticked } = screen.collection;
    if (invoices.length === 0) return this.#phones.pressBack();
    if (ticked.length === 0 || this.#random.isOnceIn(8)) {
      const record = this.#random.pick([...invoices]);
      this.tell(`ticks ${record.InvoiceNumber}`);
      await this.#t.run(() => screen.onInvoiceListTap({ key: 'SelectInvoice', record } as never));
    }
    await this.#tap('Next');
  }

  /** Few and cheap: many customers pay the same sum. */
  async #takeGoods({ itemStore, voucher }: InvoiceController): Promise<void> {
    const random = this.#random;
    if (voucher.filled.length === 0 || random.isOnceIn(8)) {
      const line = random.pick(itemStore.rows.filter(({ VanQty }) => VanQty > 5).slice(0, 8));
      const price = { ItemPriceUnit1: 10, ItemPriceUnit2: 120, ItemDiscountPer: 0, CashDiscountPer: 0 };
      const ItemQty = 1 + random.below(2);
      this.tell(`${ItemQty} of ${line.ItemNameLan1}`);
      await this.#t.run(() => voucher.enter(line, 'Invoice', { ItemQty, ...price }));
    }
    await this.#goOn();
  }

  #goOn(): Promise<void> {
    const atCounter = ['ConfirmPayment', 'AdvancePayment'];
    if (this.#random.isOnceIn(2)) atCounter.reverse();
    return this.#tapOneOf('Payment', 'Next', 'ConfirmFullCredit', ...atCounter);
  }

  /** He has second thoughts about something that was saved: a document is cancelled, or an invoice is not paid after all. */
  async #regret(): Promise<void> {
    const { app } = this.#t;
    const saved = await app.data.transaction(async (tx) => ({
      vouchers: await tx.getData(VOUCHERS, await ownerOfData(tx)),
      invoices: await getInvoicesStore(tx, 0),
    }));
    if (this.#random.isOnceIn(2)) {
      const voucher = this.#random.pick(saved.vouchers);
      if (!voucher) return;
      this.tell(`cancels ${voucher.VouNumber}`);
      await this.#t.run(() => app.sales.cancelVoucher(voucher));
    } else {
      const invoice = this.#random.pick(saved.invoices.filter(({ InvoiceIsUnpaid }) => !InvoiceIsUnpaid));
      if (!invoice) return;
      this.tell(`delays the payment of ${invoice.InvoiceNumber}`);
      await this.#t.run(() => delayPayment(app, invoice));
    }
  }

  // How it is paid --------------------------------------------------------------------------------------------------------

  async #pay(screen: PaidScreen): Promise<unknown> {
    const { core } = screen;
    const random = this.#random;
    const ways = waysOf(screen);
    const { payment, terms } = ways.document;
    const isTooMuch = payment.InvoicePaymentVal > terms.InvoiceTotalVal;
    if (isTooMuch && random.isOnceIn(4)) {
      this.tell('gives it up');
      return this.#t.run(() => core.removePanel(core.activePanel!));
    }
    const entered = ways.types.filter(({ PaymentType }) => payment.totalOf(PaymentType) > 0);
    const isCharged = ways.payments.some(({ attempt }) => attempt);
    if (isTooMuch || (entered.length > 0 && random.isOnceIn(isCharged ? 3 : 10)))
      return this.#takeOff(random.pick(entered));
    const isEnough = Number.isFinite(terms.InvoiceTotalVal)
      ? payment.RemainingPayValue === 0
      : entered.length > 0;
    if (isEnough || random.isOnceIn(8)) return this.#tap('Confirm');
    const others = ways.types.filter((one) => !entered.includes(one) || one.PaymentType === CASH);
    const isOffline = entered.some(isOnline) || random.isOnceIn(3);
    const offered = others.filter((one) => isOnline(one) !== isOffline);
    const usual = offered.find(({ PaymentType }) => PaymentType === this.#usual);
    // A counter offers fewer ways.
    return this.#choose((random.isOnceIn(2) && usual) || random.pick(offered) || random.pick(ways.types));
  }

  #choose({ PaymentTypeLan1 }: OfferedPaymentType): Promise<void> {
    this.tell(`chooses ${PaymentTypeLan1}`);
    return this.#tap('PaymentType', PaymentTypeLan1!);
  }

  async #takeOff(type: OfferedPaymentType): Promise<void> {
    await this.#choose(type);
    // He is asked what becomes of money that was taken.
    if (this.#t.app.core.getActiveModal()?.type === 'menulist') return;
    if (this.#isLive('RemoveAll')) return this.#tap('RemoveAll');
    if (this.#isLive('C')) return this.#tap('C');
    if (this.#isLive('rest')) await this.#tap('0');
    return this.#tapOneOf('ok', 'OK', 'yes');
  }

  /** Of a cheque, a card or a transfer. */
  async #fillIn(): Promise<void> {
    const { core } = this.#t.app;
    for (const key of ['Number', 'CheckDate', 'BankBranchID', 'BankAccountID']) {
      await this.#tap(key);
      for (
        let dialog = core.getActiveModal();
        dialog && this.#t.app.core === core;
        dialog = core.getActiveModal()
      )
        await this.#answer(dialog.type);
    }
    await this.#tap('OK');
    if (!this.#t.message()) return;
    for (const key of ['ok', 'backButton', 'yes']) await this.#tap(key);
  }

  // What he is asked ------------------------------------------------------------------------------------------------------

  async #answer(type: string): Promise<unknown> {
    const random = this.#random;
    const t = this.#t;
    switch (type) {
      case 'messagebox':
        return this.#read();
      case 'menulist': {
        if (this.#phones.isAskedOfMachine) return this.#lookAtMachine();
        const options = t.keyed.filter((one) => one.getAttribute('role') === 'option');
        const keys = options.map((one) => one.getAttribute('key')!);
        return this.#tapOneOf(...(random.isOnceIn(3) ? keys.reverse() : keys), 'cancel');
      }
      case 'momkinpayment':
        return this.#tap(random.pickBy({ Pay: 12, AmountValue: 2, cancel: 3 }));
      case 'halapaymentgateway':
        return this.#typeCode();
      case 'tamarapaymentgateway':
        return this.#waitForCustomer();
      case 'geideapaymentgateway':
      case 'geideanearpaypaymentgateway':
        await t.wait(random.pick([5, 21, 46]) * SECOND);
        return this.#tap('paymentVerify');
      default:
        if (this.#isLive('rest') && !random.isOnceIn(8)) await this.#tap('rest');
        else if (this.#isLive('7')) await this.#tap(String(1 + random.below(9)));
        return this.#tapOneOf('ok', 'OK', 'Ok', 'button1', 'close', 'cancel');
    }
  }

  #read(): Promise<void> {
    const message = this.#t.message();
    this.tell(`reads ${message}`);
    if (message === STORAGE_FULL && this.#random.isOnceIn(2)) this.#phones.makeRoom();
    return this.#random.isOnceIn(12)
      ? this.#tapOneOf('no', 'ok', 'yes')
      : this.#tapOneOf('getServerTime', 'yes', 'ok', 'no');
  }

  /** He says what he has seen there, or will look later. */
  async #lookAtMachine(): Promise<void> {
    if (this.#random.isOnceIn(8)) return void (await this.#phones.pressBack());
    const { screen } = this;
    const taken = await this.#phones.lookAtMachine(screen && isSale(screen) ? screen.voucher.id : undefined);
    this.tell(`has seen that the machine has taken ${taken ?? 'nothing'}`);
  }

  /** It was sent to the customer's phone. */
  async #typeCode(): Promise<void> {
    const random = this.#random;
    if (random.isOnceIn(8)) return this.#tap('cancel');
    if (this.#isLive('request')) return this.#tap('request');
    if (random.isOnceIn(4)) await this.#t.wait(130 * SECOND);
    if (this.#isLive('resend') && !random.isOnceIn(3)) return this.#tap('resend');
    if (!this.#isLive('verificationField')) return;
    this.tell('types the code');
    // The money is taken, and the document finds no room.
    if (random.isOnceIn(3)) this.#phones.fill(1 + random.below(3));
    await this.#t.type('verificationField', random.isOnceIn(6) ? '9999' : '1234');
  }

  /** He says yes on his phone, in his time. */
  async #waitForCustomer(): Promise<void> {
    const random = this.#random;
    if (this.#isLive('request')) return this.#tap(random.isOnceIn(8) ? 'cancel' : 'request');
    await this.#t.wait(random.pick([1, 4, 12]) * SECOND);
    if (this.#isLive('continue') && random.isOnceIn(3)) this.#phones.fill(random.below(3));
    return this.#tapOneOf('continue', random.isOnceIn(3) ? 'resend' : 'cancel');
  }

  // Taps ------------------------------------------------------------------------------------------------------------------

  #isLive(key: string): boolean {
    return this.#t.keyed.some(
      (one) => one.getAttribute('key') === key && !one.closest(':disabled, [aria-disabled=true]'),
    );
  }

  #tapOneOf(...keys: string[]): Promise<void> {
    const key = keys.find((one) => this.#isLive(one));
    return key ? this.#tap(key) : this.#phones.pressBack();
  }

  /** Where there is such a key. At times the app is killed right after it, mostly while somebody is charged. */
  async #tap(key: string, beside?: string): Promise<void> {
    if (!this.#isLive(key)) return;
    this.tell(`taps ${key}`);
    const t = this.#t;
    const isKilled = this.#random.isOnceIn(CHARGING.has(key) ? 8 : 200);
    if (beside && !isKilled) return t.tap(key, beside);
    await t.wait(3 * SECOND);
    // It may have gone: the customer has just said yes on his phone.
    t.keyed.find((one) => one.getAttribute('key') === key)?.click();
    if (!isKilled) return quiet();
    const turns = this.#random.below(40);
    this.tell(`is killed after ${turns} turns`);
    for (let turn = 0; turn < turns; turn++) await new Promise((resolve) => setImmediate(resolve));
    await this.#phones.kill();
  }
}

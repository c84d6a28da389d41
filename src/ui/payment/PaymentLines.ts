/** The page with the payments of one kind: cheques, cards, transfers, or cash in several currencies. */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Currency } from '../../data/tables/settings.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { Approvals } from '../access-card/Approvals.ts';
import { agree } from '../asking/agree.ts';
import { UserAsker } from '../asking/UserAsker.ts';
import { UnitQuantity } from '../unit-quantity/UnitQuantity.ts';
import { showCustomerInfo } from './customerStanding.ts';
import { EditedPayment, exchangeText, type PaymentField, paymentFields } from './EditedPayment.ts';
import { turned } from './exchangeRates.ts';
import {
  isPaymentComplete,
  OTHER_RATE,
  type PaymentLimits,
  type PaymentPage,
  pageFault,
  paymentLimitsOf,
  type RateChange,
  rateChecks,
} from './paymentChecks.ts';
import type { OfferedPaymentType, PaidDocument, PaymentFacts, PaymentLookups } from './paymentFacts.ts';
import { ATM, CASH, CHEQUE, CREDIT_CARD } from './paymentKinds.ts';
import { isFilledIn, ownCash, type PaymentLine, type PaymentTerms, paymentOf } from './paymentOf.ts';
import { waitsForMoney } from './paymentRules.ts';
import texts from './texts.ts';

/** What the page knows of the document, and of the payments of all kinds. */
interface PaymentsOfDocument {
  readonly screen: ScreenController;
  readonly document: PaidDocument;
  readonly facts: PaymentFacts;
  readonly payments: readonly PaymentLine[];
  restWithout(type: number): number;
  enter(type: number, lines: readonly PaymentLine[]): void;
}

export class PaymentLines {
  readonly ways: PaymentsOfDocument;
  type!: OfferedPaymentType;
  rules!: PaymentLimits;
  /** Copies of the payments: they pay for something once "Done" has found them in order. */
  lines: EditedPayment[] = [];
  keypad!: UnitQuantity<EditedPayment>;
  /** The payments as they were taken over last. */
  #taken: readonly PaymentLine[] = [];
  #refused: { line: PaymentLine; field: keyof PaymentLine; text: string } | undefined;

  constructor(ways: PaymentsOfDocument) {
    this.ways = ways;
  }

  titlebar(): Titlebar {
    const { PaymentTypeLan1, PaymentTypeLan2, PaymentTypeLan3 } = this.type;
    const english = PaymentTypeLan1 ?? '';
    return { title: [english, PaymentTypeLan2 || english, PaymentTypeLan3 || english] };
  }
  text(text: Text, ...params: unknown[]): string {
    return this.screen.text(text, ...params);
  }

  get screen(): ScreenController {
    return this.ways.screen;
  }
  get lookups(): PaymentLookups {
    return this.ways.facts.lookups;
  }
  get terms(): PaymentTerms {
    return this.ways.document.terms;
  }
  get isCash(): boolean {
    return this.type.PaymentType === CASH;
  }

  /** Takes up the payments of this kind. */
  open(type: OfferedPaymentType): void {
    const { document, facts, screen } = this.ways;
    const { card, types } = facts;
    this.type = type;
    const cheque = types.find(({ PaymentType }) => PaymentType === CHEQUE);
    const standing = { ...card, CurrentCreditLimit: card.CurrentLimitVal };
    this.rules = paymentLimitsOf(screen.app, document.customer, standing, document, cheque?.IsDirect !== 0);
    this.lines = this.isCash ? this.#cashLines() : this.#entered().map((line) => this.#edited(line));
    if (this.lines.length === 0) this.#add();
    this.#countOnlyOne();
    this.#taken = this.#now;
    this.#refused = undefined;
    this.keypad = paymentKeypad(this);
  }

  #entered(): PaymentLine[] {
    return this.ways.payments.filter(({ PaymentTypeID }) => PaymentTypeID === this.type.PaymentType);
  }
  #edited(line: PaymentLine, filledIn?: () => number): EditedPayment {
    const isOwnCash = filledIn !== undefined;
    const givesChange = isOwnCash && this.ways.document.givesChange === true;
    return new EditedPayment(line, this.terms.toMoney, filledIn, givesChange);
  }

  /** One for each currency. */
  #cashLines(): EditedPayment[] {
    const entered = this.#entered();
    const own = ownCash(this.terms);
    return this.lookups.currencies.map(({ CurrencyID, CurrencyLastConvRate: ExchangeRate }) => {
      const known = entered.find((line) => line.CurrencyID === CurrencyID);
      if (CurrencyID !== own.CurrencyID)
        return this.#edited(known ?? { ...own, CurrencyID, ExchangeRate, Checked: 0, Value: 0 });
      const isEntered = known && (!isFilledIn(known) || this.terms.cash.isFilled);
      return this.#edited(isEntered ? known : { ...own, Checked: 0, Value: 0 }, () => this.#filledIn);
    });
  }

  /** The cash that the app fills in gives way to what is entered here. */
  get #filledIn(): number {
    const others = this.ways.payments.filter(({ PaymentTypeID }) => PaymentTypeID !== CASH);
    const { lines } = paymentOf([...this.lines.map(({ line }) => line), ...others], this.terms);
    return lines[this.lines.findIndex((edited) => this.isOwn(edited))]?.Value ?? 0;
  }

  /** What is left to pay of what nobody has typed yet. */
  get #rest(): number {
    const typed = sumOf(this.lines, ({ isTyped, line, Value }) => (isTyped ? line.Checked * Value : 0));
    const rest = this.ways.restWithout(this.type.PaymentType) - typed;
    return Number.isFinite(rest) ? Math.max(0, this.terms.toMoney(rest)) : 0;
  }

  /** Adds a payment with what is known of it: mostly all that is still to be paid, into the only account. */
  #add(): EditedPayment {
    const { PaymentType } = this.type;
    const [account, ...others] = this.lookups.accounts.get(PaymentType) ?? [];
    const line: PaymentLine = {
      ...ownCash(this.terms),
      PaymentTypeID: PaymentType,
      Value: this.#rest,
      ...(account && others.length === 0 && { BankAccountID: account.BankAccountID }),
      ...(hasExpiry(PaymentType) &&
        this.rules.hasCardDetails && { ExpiryDate: toTolkaString(this.screen.now()) }),
    };
    const edited = this.#edited(line);
    this.lines = [...this.lines, edited];
    return edited;
  }

  /** Where the customer pays as much as he likes, the amount is typed first. */
  async begin(): Promise<void> {
    const first = this.lines.find((edited) => !this.isCash || this.isOwn(edited));
    if (first && this.total === 0 && this.unpaid === Infinity) await this.keypad.show(first, 'Value');
  }

  get #now(): PaymentLine[] {
    return this.lines.map(({ line }) => line);
  }
  /** Whether he has paid in this way already. */
  get isPaid(): boolean {
    return this.#entered().length > 0;
  }
  get total(): number {
    return this.terms.toMoney(sumOf(this.lines, ({ line, Value }) => line.Checked * Value));
  }
  /** What is missing with these payments; Infinity where he pays as much as he likes. */
  get unpaid(): number {
    return Math.max(0, this.terms.toMoney(this.ways.restWithout(this.type.PaymentType) - this.total));
  }
  /** What the customer gets back of the cash that he has handed over. */
  get change(): number {
    const received = this.lines.filter(({ line }) => line.Checked === 1 && line.Received !== undefined);
    return this.terms.toMoney(sumOf(received, ({ line, Value }) => line.Received! - Value));
  }
  get page(): PaymentPage {
    const { core, utils } = this.screen;
    return {
      PaymentTypeID: this.type.PaymentType,
      lines: this.#now,
      rules: this.rules,
      today: core.getDate(),
      moneyText: (value) => utils.moneyText(value),
    };
  }
  /** A kind that brings the money later may be limited to one payment. */
  get isSingle(): boolean {
    return this.type.IsDirect === 0 && waitsForMoney(this.screen.app);
  }
  get mayAdd(): boolean {
    return (
      !this.isCash && !this.isSingle && this.lines.every(({ line }) => isPaymentComplete(line, this.page))
    );
  }

  /** Something was filled in. A payment that lacks nothing counts, without a tick of its own. */
  changed(edited: EditedPayment): void {
    const isReady = this.isCash ? edited.isTyped : isPaymentComplete(edited.line, this.page);
    if (isReady) edited.change({ Checked: 1 });
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onPaymentDetailsListTap = async ({
    key,
    element,
    record: edited,
  }: RecordTap<EditedPayment>): Promise<void> => {
    if (key === 'SelectCash' || key === 'Select') return this.#tick(edited);
    if (key === 'Remove') return this.#remove(edited);
    const field = paymentFields.find((one) => one.key === key);
    if (field && field.ask.by !== 'keypad') await this.#ask(field, edited, element);
    else if (this.isCash) await this.keypad.show(edited, this.isOwn(edited) ? 'Value' : 'ValueInSelected');
    else if (field) await this.keypad.show(edited, field.key as 'Value');
  };

  #remove(edited: EditedPayment): void {
    this.keypad.close();
    this.lines = this.lines.filter((one) => one !== edited);
    this.#countOnlyOne();
  }

  /** One alone has no box to tick. */
  #countOnlyOne(): void {
    const [only, another] = this.lines;
    if (only?.line.Checked === 0 && !another) only.change({ Checked: 1 });
  }

  isOwn({ line }: EditedPayment): boolean {
    return line.CurrencyID === this.terms.CurrencyID;
  }

  async #tick(edited: EditedPayment): Promise<void> {
    const isOn = edited.line.Checked === 1;
    const others = this.lines.filter(({ line }) => line.Checked === 1 && line !== edited.line);
    if (!isOn && this.isSingle && others.length > 0)
      return this.screen.core.showMessage('MixInDirectPaymentNotAllowed');
    if (!isOn && edited.ExchangeRate === 0) return this.screen.core.showMessage('ZeroExchangeRate');
    edited.change({ Checked: isOn ? 0 : 1 });
    if (!this.isCash) return;
    // A tick takes what is left to pay. Without it nothing of the company's own currency is remembered.
    if (isOn && this.isOwn(edited)) edited.forgetValue();
    else if (!isOn && edited.Value === 0) edited.Value = this.#rest;
  }

  async #ask(
    { ask, key, name }: PaymentField,
    edited: EditedPayment,
    dom: Element | undefined,
  ): Promise<void> {
    if (!(await this.keypad.leave())) return;
    this.keypad.close();
    const { core, tolka } = this.screen;
    const title = this.text(name);
    if (ask.by === 'date') {
      const dateValue = toTolkaDate(edited.line[key as 'CheckDate']) ?? core.getDate();
      const date = await tolka.showDatePicker({ dateValue, title, dom });
      if (date) edited.change({ [key]: toTolkaString(date) });
    } else if (ask.by === 'note') {
      const answer = await tolka.showMoreInfo({
        labelTitle: name,
        PaymentNote: edited.line.PaymentNote ?? null,
      });
      if (answer) edited.change({ PaymentNote: answer.PaymentNote ?? '' });
      // Words are no money.
      return;
    } else if (ask.by === 'text') {
      const value = edited.line[key as 'CheckOwner'] ?? '';
      const typed = await core.showInput(key, { inputLabelText: title, inputMaxLength: 100, value });
      if (typed !== undefined) edited.change({ [key]: typed });
    } else if (ask.by === 'list') {
      const { displayField, rows, take, valueField } = ask;
      const value = (edited.line as unknown as Record<string, unknown>)[key];
      const config = {
        rows: rows(this, edited),
        value,
        valueField,
        displayField,
        title,
        dom,
        hideOnTap: true,
      };
      const chosen = await core.addPanelModal('core-menulist', config);
      if (chosen) edited.change(take(chosen as never, edited, this));
    }
    this.changed(edited);
  }

  onPaymentDetailsLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'CustomerInfo') return showCustomerInfo(this.screen.app, this.ways.document.customer);
    if (key === 'RemoveAll') return this.#removeAll();
    if (!(await this.keypad.leave())) return;
    if (key === 'OK') return this.#finish();
    if (key === 'SelectAll') await this.#tickAll();
    if (key === 'Add') await this.keypad.show(this.#add(), 'Value');
  };

  /** Takes the payments as they are shown, and leaves the page. What is missing or wrong is marked. */
  async #finish(): Promise<void> {
    // One that was only added holds nothing yet.
    const begun = this.lines.filter(({ isTouched, Value }) => this.isCash || isTouched || Value > 0);
    if (begun.length > 0) this.lines = begun;
    const found = pageFault(this.page);
    if (!found) {
      this.#take();
      await this.screen.closePage();
      return;
    }
    const { fault, line } = found;
    const { field, message, params } = fault;
    if (!line || !field) return this.screen.core.showMessage(message, params);
    this.#refused = { line, field, text: this.screen.text(message, ...(params ?? [])) };
    await this.screen.refuseField(field, message, params);
  }

  /** What is wrong with this field of a payment, until something in the payment changes. */
  faultOf({ line }: EditedPayment, field: string): string | undefined {
    return this.#refused?.line === line && this.#refused.field === field ? this.#refused.text : undefined;
  }

  /** Nothing is paid in this way any more, whatever is wrong on the page. */
  async #removeAll(): Promise<void> {
    this.lines = [];
    this.#take();
    await this.screen.closePage();
  }

  async #tickAll(): Promise<void> {
    if (this.isSingle && this.lines.length > 1)
      return this.screen.core.showMessage('MixInDirectPaymentNotAllowed');
    const Checked = this.lines.every(({ line }) => line.Checked === 1) ? 0 : 1;
    for (const edited of this.lines) edited.change({ Checked });
  }

  /** The payments pay from now on. One that is not ticked pays for nothing, and is forgotten when nothing else was filled in. */
  #take(): void {
    const kept = this.lines.filter(
      // Cash that was taken off is not filled in again.
      (edited) => edited.line.Checked === 1 || edited.line.Number || (this.isCash && this.isOwn(edited)),
    );
    this.ways.enter(
      this.type.PaymentType,
      kept.map(({ line }) => line),
    );
    this.#taken = this.#now;
  }

  /** The back key leaves all payments as they were. Only cash counts as soon as it is typed. */
  async confirmLeave(): Promise<boolean> {
    if (!(await this.keypad.leave())) return false;
    this.keypad.close();
    if (this.isCash) this.#take();
    const now = this.#now;
    const isSame =
      now.length === this.#taken.length && now.every((line, index) => line === this.#taken[index]);
    return isSame || (await this.screen.core.showConfirmMessage('cancelInvoice')) === true;
  }
}

const hasExpiry = (type: number): boolean => type === CREDIT_CARD || type === ATM;

/** What the number of a payment is called: that of the cheque, the card or the transfer. */
const numberName = (type: number) =>
  paymentFields.find(({ key, kinds }) => key === 'Number' && kinds.includes(type))?.name ??
  texts.paymentNumber;

/** The keypad over the payments of a page: number, amount, and for other currencies the amount in them and their rate. */
function paymentKeypad(page: PaymentLines): UnitQuantity<EditedPayment> {
  const { screen, type, ways } = page;
  const isForeign = ({ line }: EditedPayment) => line.CurrencyID !== page.terms.CurrencyID;
  const currencyOf = ({ line }: EditedPayment) =>
    page.lookups.currencies.find(({ CurrencyID }) => CurrencyID === line.CurrencyID);
  /** Of two amounts each is named after its currency. */
  const amountIn = (currency: Currency | undefined): Text | string =>
    keypad.itemRecord && isForeign(keypad.itemRecord)
      ? screen.text(texts.inCurrency, currency?.CurrencySymbol)
      : texts.amount;
  // One approval is enough for as long as the keypad is open.
  let allowed = new Approvals(screen.app);
  let opened: Promise<boolean> | undefined;
  const keypad: UnitQuantity<EditedPayment> = new UnitQuantity(screen, {
    itemStore: {
      get rows() {
        return page.lines;
      },
    },
    title: (edited) =>
      page.isCash ? screen.lan(currencyOf(edited)!, 'CurrencyName') : screen.lan(type, 'PaymentType'),
    about: (edited) => (isForeign(edited) ? code(exchangeText(page, edited)) : ''),
    fieldList: [
      {
        fieldName: 'Value',
        fieldType: 'money',
        get title() {
          return amountIn(page.lookups.currencies[0]);
        },
        confirm(edited, value) {
          if (edited.ExchangeRate === 0) return screen.refuse('ZeroExchangeRate');
          edited.Value = value;
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'ValueInSelected',
        fieldType: 'float',
        get title() {
          return amountIn(currencyOf(keypad.itemRecord!));
        },
        isOffered: isForeign,
        confirm(edited, value) {
          if (edited.ExchangeRate === 0) return screen.refuse('ZeroExchangeRate');
          edited.ValueInSelected = value;
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'toldRate',
        fieldType: 'float',
        title: texts.rate,
        isOffered: isForeign,
        async confirm(edited, typed) {
          const { document } = ways;
          const rate = turned(typed, edited.ExchangeRate);
          const { customer } = document;
          const change = {
            app: screen.app,
            customer,
            document,
            payment: edited,
            currency: currencyOf(edited),
            rate,
          };
          if (opened !== keypad.closed) allowed = new Approvals(screen.app);
          opened = keypad.closed;
          if (!(await agree<RateChange>(rateChecks, change, new UserAsker(screen.app, allowed))))
            return false;
          const approval = allowed.get(OTHER_RATE);
          if (approval) document.approvals.add(approval);
          edited.exchangeAt(rate);
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'Number',
        fieldType: 'string',
        title: numberName(type.PaymentType),
        isOffered: () => !page.isCash,
        confirm(edited, typed) {
          const { lettersOfCardNumber: most } = page.rules;
          if (type.PaymentType === CREDIT_CARD && typed.length > most)
            return screen.refuse('InvalidCCNumber', most);
          edited.change({ Number: typed });
          page.changed(edited);
          return true;
        },
      },
    ],
  });
  return keypad;
}

/**
 * How a document is paid: the kinds of payments that the customer is offered, what each takes, and how it is entered. A screen that takes money
 * holds
 *
 *   readonly ways = new WaysToPay(this, document);
 *
 * reads them with `await this.ways.start()`, shows `this.ways.view(…)`, and on its page `paymentLines`
 * `paymentLinesView(this.ways.lines)`. A screen with pages of its own kind opens that one itself.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { AdvanceNote } from '../../data/tables/payments.ts';
import { icon } from '../../kit/icon.ts';
import { type ListSeek, list, type RecordTap } from '../../kit/list.ts';
import type { Objection } from '../asking/agree.ts';
import { UnitQuantity } from '../unit-quantity/UnitQuantity.ts';
import { PaymentLines } from './PaymentLines.ts';
import {
  type OfferedPaymentType,
  type PaidDocument,
  type PaymentFacts,
  readPaymentFacts,
  takenTypes,
} from './paymentFacts.ts';
import {
  ADVANCE_NOTE,
  CASH,
  CUSTOMER_BALANCE,
  LOYALTY_POINTS,
  paymentForms,
  REFUNDABLE,
} from './paymentKinds.ts';
import { changePayments, isAsked, isFilledIn, ownCash, type PaymentLine } from './paymentOf.ts';
import {
  creditAfter,
  creditRulesOf,
  hasPaperReceipt,
  isAlone,
  MIXES_ALWAYS,
  mixingFault,
  type NextLimits,
} from './paymentRules.ts';
import texts from './texts.ts';

/** What is told of kinds that spend what the customer has already. */
const balances: Readonly<Record<number, Text>> = {
  [ADVANCE_NOTE]: texts.balance,
  [CUSTOMER_BALANCE]: texts.onBooks,
  [LOYALTY_POINTS]: texts.points,
};

export class WaysToPay {
  readonly screen: ScreenController;
  readonly document: PaidDocument;
  /** Read before anything is shown. */
  facts!: PaymentFacts;
  /** The payments of the kind that was tapped last, on a page of their own. */
  readonly lines = new PaymentLines(this);
  #showLines: () => void;
  /** The kind whose amount was typed last, or is now. It stays in sight. */
  #asked: ListSeek<OfferedPaymentType> = {};
  /** The kind whose amount is being typed: nobody has been asked for so much. */
  #typed: number | undefined;

  constructor(screen: ScreenController, document: PaidDocument, showLines?: () => void) {
    this.screen = screen;
    this.document = document;
    this.#showLines = showLines ?? (() => this.#openLines());
  }

  #openLines(): void {
    const { lines } = this;
    this.screen.openPage({
      name: 'paymentLines',
      titlebar: lines.titlebar(),
      confirmContainer: () => lines.confirmLeave(),
    });
  }

  /** Reads what the customer can pay with, which may have changed. */
  async read(): Promise<void> {
    this.facts = await readPaymentFacts(this.screen.app, this.document);
  }

  /** Makes them ready to be shown. */
  async start(): Promise<void> {
    await this.read();
    if (!this.document.payments) this.document.pay(this.#cash ? [this.#cash] : []);
    for (const type of this.#outdated()) this.enter(type, []);
  }

  /** What was entered for another direction: a sale may have become a refund. Money that a terminal has taken stays in sight. */
  #outdated(): number[] {
    const { isPaidOut, payment, terms } = this.document;
    const isTooMuch = isPaidOut && payment.InvoicePaymentVal > terms.InvoiceTotalVal;
    const entered = this.payments.filter(({ attempt }) => !attempt).map(({ PaymentTypeID }) => PaymentTypeID);
    return entered.filter((type) => isTooMuch || !this.facts.types.some((one) => one.PaymentType === type));
  }

  /** Some companies want the number of the receipt on paper before anything is saved. True where it is missing, which he is told. */
  async lacksPaperReceipt(number: string | null | undefined): Promise<boolean> {
    const { app, core } = this.screen;
    if (number || !hasPaperReceipt(app, this.document.customer)) return false;
    await core.showMessage('PleasefilltheReceiptReference');
    return true;
  }

  // What is paid ----------------------------------------------------------------------------------------------------

  get payments(): readonly PaymentLine[] {
    return this.document.payments ?? [];
  }
  get types(): OfferedPaymentType[] {
    const { isPaidOut, terms } = this.document;
    const taken = takenTypes(this.document);
    const isOffered = (type: number): boolean =>
      isPaidOut
        ? terms.InvoiceTotalVal > 0
        : this.available(type) > 0 && (type !== CASH || terms.cash.isTaken);
    return this.facts.types.filter(
      ({ PaymentType }) =>
        paymentForms[PaymentType] && (taken.includes(PaymentType) || isOffered(PaymentType)),
    );
  }
  /** How much can be paid in this way at most. Some points may have been spent on a discount already. */
  available(type: number): number {
    const { pointsSpent } = this.document.terms;
    if (type === LOYALTY_POINTS) return exact(this.facts.points - pointsSpent);
    if (type === CUSTOMER_BALANCE) return this.facts.onBooks;
    return type === ADVANCE_NOTE ? this.#inAdvance : Number.POSITIVE_INFINITY;
  }
  get #inAdvance(): number {
    const sum = sumOf(this.facts.notes, (note) => Math.max(0, note.AdvanceNoteRemainingVal));
    return this.document.terms.toMoney(sum);
  }
  /**
   * What is still to be paid when this kind pays nothing. Cash that only the app has filled in may be paid otherwise, and so may what was
   * handed over for all of it.
   */
  restWithout(type: number): number {
    const { InvoiceCustomAllowance, InvoiceTotalVal, toMoney } = this.document.terms;
    const others = this.#besides(type);
    const paid = sumOf(others, ({ Value = 0 }) => Value);
    const rest = Math.max(0, toMoney(InvoiceTotalVal - InvoiceCustomAllowance - paid));
    const received = sumOf(others, ({ Received = 0 }) => Received);
    return received < rest ? toMoney(rest - received) : rest;
  }

  /** What was entered in other ways, and counts. */
  #besides(type: number): PaymentLine[] {
    return this.payments.filter(
      (line) =>
        line.PaymentTypeID !== type &&
        line.Checked === 1 &&
        (line.Value ?? line.Received) !== 0 &&
        !isFilledIn(line) &&
        !isAsked(line),
    );
  }

  /** What the customer has handed over in cash; nothing where nobody has counted it. */
  get received(): number | undefined {
    return this.payments.find(({ Received }) => Received !== undefined)?.Received;
  }

  /** What a wallet was asked for, while nobody knows whether it was paid. */
  askedOf(type: number): PaymentLine | undefined {
    return this.payments.find((line) => line.PaymentTypeID === type && isAsked(line));
  }

  /** Takes the payments of one kind, in place of those that it had. */
  enter(type: number, lines: readonly PaymentLine[]): void {
    this.document.pay(
      changePayments(this.payments, {
        type,
        lines,
        cash: this.#cash,
        isAlone: (one) => isAlone(this.#mix, one),
      }),
    );
  }

  get #cash(): PaymentLine | undefined {
    const isOffered = this.facts.types.some(({ PaymentType }) => PaymentType === CASH);
    return isOffered ? ownCash(this.document.terms) : undefined;
  }
  get #mix(): number {
    return this.screen.tolka.getSetting('AllowMixPaymentType', MIXES_ALWAYS);
  }
  /** What is left of the customer's credit, and of the salesman's. */
  get limits(): NextLimits {
    const { customer, payment, paysDebts, terms } = this.document;
    const { card, salesmanCredit, types } = this.facts;
    return creditAfter(payment, {
      ...terms,
      ...(paysDebts && { InvoiceTotalVal: 0 }),
      ...creditRulesOf(this.screen.app, types),
      CurrentCreditLimit: card.CurrentLimitVal,
      CurrentCheckLimit: card.CurrentCheckLimit,
      CurrentOwnerCreditLimitValue: salesmanCredit,
      ConsiderInSalesmanCreditLimit: customer.ConsiderInSalesmanCreditLimit ?? 0,
    });
  }

  // How it is entered -----------------------------------------------------------------------------------------------

  /** Answers true once an amount was typed. Payments with numbers of their own are filled in on their page. */
  async ask(type: OfferedPaymentType): Promise<boolean> {
    const { tolka } = this.screen;
    const { PaymentType } = type;
    const charged = this.payments.find((line) => line.PaymentTypeID === PaymentType && line.attempt);
    if (charged) {
      await this.#giveUp(charged);
      return false;
    }
    if (!(await this.goesWithOthers(type))) return false;
    const hasCurrencies =
      PaymentType === CASH &&
      tolka.getSetting('MultiCurrencyMode', 0) === 1 &&
      this.facts.lookups.currencies.length > 1;
    if (!hasCurrencies && !paymentForms[PaymentType]!.hasLines) {
      this.#asked = { record: type };
      this.#typed = PaymentType;
      const isEntered = await askAmount(this, type);
      this.#typed = undefined;
      // Without the keypad the list may have had room for everything, and have lost its place.
      this.#asked = { record: type };
      return isEntered;
    }
    this.lines.open(type);
    this.#showLines();
    await this.lines.begin();
    return false;
  }

  /** Whether it may be paid beside what was entered already. If not, the user is told why. */
  async goesWithOthers(type: OfferedPaymentType): Promise<boolean> {
    const others = this.#besides(type.PaymentType).map(({ PaymentTypeID }) => PaymentTypeID);
    const besides = this.facts.types.filter(({ PaymentType }) => others.includes(PaymentType));
    const fault = mixingFault(this.#mix, type.PaymentType, others) ?? this.document.refuses?.(type, besides);
    if (fault) await this.screen.core.showMessage(fault);
    return !fault;
  }

  /** Money that was taken already stays the customer's, as an advance payment, or goes back to him where that can be. */
  async #giveUp(taken: PaymentLine): Promise<void> {
    const { attempt = '', PaymentTypeID } = taken;
    const { sales } = this.screen.app;
    const end = await this.#endOf(taken);
    if (!end || (end === 'giveBack' && !(await sales.refundPayment(attempt)))) return;
    this.enter(PaymentTypeID, []);
    if (end === 'keepIt') await sales.giveUpPayment(attempt);
    await this.read();
  }

  async #endOf({ PaymentTypeID, Value = 0 }: PaymentLine): Promise<'giveBack' | 'keepIt' | undefined> {
    const { core, utils } = this.screen;
    const amount = utils.moneyText(Value);
    if (!REFUNDABLE.includes(PaymentTypeID))
      return (await core.showConfirmMessage('PaymentIsTaken', [amount])) ? 'keepIt' : undefined;
    const chosen = await core.showMenuList({
      rows: (['giveBack', 'keepIt'] as const).map((end) => ({ end, name: this.screen.text(texts[end]) })),
      valueField: 'end',
      displayField: 'name',
      title: this.screen.text(texts.isTaken, amount),
    });
    return chosen?.end;
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(tap: (tapped: RecordTap<OfferedPaymentType>) => unknown, blank: TemplateResult): unknown {
    const key = ({ PaymentType }: OfferedPaymentType) => PaymentType;
    return list({ rows: this.types, row: this.#row, key, seek: this.#asked, tap, blank });
  }

  #row = (type: OfferedPaymentType): TemplateResult => {
    const { screen } = this;
    const value = this.document.payment.totalOf(type.PaymentType);
    const about = this.about(type);
    return html`<button class="row ${type === this.#asked.record && screen.dialogInFoot ? 'on' : ''}" key="PaymentType">
      ${icon(paymentForms[type.PaymentType]!.icon, 'lead')}
      <span class="name">${screen.lan(type, 'PaymentType')}</span>
      ${value > 0 ? html`<span class="end entered">${screen.utils.money(value)}</span>` : nothing}
      ${about ? html`<span class="meta">${about}</span>` : nothing}
    </button>`;
  };

  /** What else there is to say of a kind: how many, in which currency, how much there is to spend. */
  about({ PaymentType }: OfferedPaymentType): string {
    const { currencies } = this.facts.lookups;
    const { screen } = this;
    const { utils } = screen;
    const counted = this.document.payment.lines.filter(
      (line) => line.PaymentTypeID === PaymentType && line.Checked === 1 && line.Value > 0,
    );
    const asked = PaymentType === this.#typed ? undefined : this.askedOf(PaymentType);
    if (asked) return screen.text(texts.isAsked, utils.moneyText(asked.Value ?? 0));
    const available = this.available(PaymentType);
    const text = balances[PaymentType];
    const left = available - this.document.payment.totalOf(PaymentType);
    if (text && Number.isFinite(available))
      return left < available
        ? screen.text(texts.left, utils.moneyText(left))
        : screen.text(text, utils.moneyText(available));
    if (PaymentType !== CASH) return utils.series(counted.flatMap(({ Number: number }) => number ?? []));
    const foreign = counted.filter(({ CurrencyID }) => CurrencyID !== currencies[0]?.CurrencyID);
    return utils.series(
      foreign.map(({ CurrencyID, ExchangeRate = 1, Value, ValueInSelected = Value * ExchangeRate }) => {
        const symbol = currencies.find((one) => one.CurrencyID === CurrencyID)?.CurrencySymbol ?? '';
        return `${utils.moneyText(ValueInSelected)} ${symbol}`;
      }),
    );
  }
}

// Kinds that are one amount, such as cash or what was paid in advance --------------------------------------------------

/** A kind of payment with what is paid in it. */
interface Amount {
  type: OfferedPaymentType;
  readonly Value: number;
}

/** Asks for the amount on the keypad. */
function askAmount(ways: WaysToPay, type: OfferedPaymentType): Promise<boolean> {
  const { screen } = ways;
  const { utils } = screen;
  const rest = ways.restWithout(type.PaymentType);
  const most = Math.min(rest, ways.available(type.PaymentType));
  const isOffered = most > 0 && Number.isFinite(most);
  const entered = () =>
    ways.askedOf(type.PaymentType)?.Value ??
    (type.PaymentType === CASH ? ways.received : undefined) ??
    ways.document.payment.totalOf(type.PaymentType);
  const keypad = new UnitQuantity<Amount>(screen, {
    title: () => screen.lan(type, 'PaymentType'),
    about: () => ways.about(type),
    // What is proposed only has to be confirmed.
    confirmsUnchanged: () => isOffered && entered() === 0,
    keys: () => {
      const name = most === rest ? texts.theRest : texts.allOfIt;
      return isOffered ? [{ key: 'rest', text: screen.text(name, utils.moneyText(most)), value: most }] : [];
    },
    fieldList: [
      {
        fieldName: 'Value',
        fieldType: 'money',
        title: texts.amount,
        confirm: async (_, value) => {
          const fault = faultOf(ways, type, value, rest);
          if (fault) return screen.refuse(fault.message, ...(fault.params ?? []));
          ways.enter(type.PaymentType, linesOf(ways, type, value));
          return true;
        },
      },
    ],
  });
  const amount: Amount = {
    type,
    get Value() {
      return entered() || (isOffered ? most : 0);
    },
  };
  return keypad.ask(amount);
}

/** Why the amount cannot be paid so. More cash than is due may have been counted; everything else is taken of something. */
function faultOf(
  ways: WaysToPay,
  { PaymentType }: OfferedPaymentType,
  value: number,
  rest: number,
): Objection | undefined {
  const { utils } = ways.screen;
  if (PaymentType === CASH) return undefined;
  const available = ways.available(PaymentType);
  const message =
    PaymentType === LOYALTY_POINTS ? 'PaymentExceedsCustomerPointBalance' : 'ExceedCustomerBalance';
  if (value > available) return { message, params: [utils.moneyText(available)] };
  return value > rest
    ? { message: 'ExceedTotalSelectedInvoices', params: [utils.moneyText(rest)] }
    : undefined;
}

/** The payments that the amount becomes. */
function linesOf(
  { document: { givesChange, terms }, facts }: WaysToPay,
  { PaymentType }: OfferedPaymentType,
  value: number,
): PaymentLine[] {
  const line: PaymentLine = { ...ownCash(terms), PaymentTypeID: PaymentType };
  if (PaymentType === ADVANCE_NOTE) return paidFromNotes(facts.notes, value, line, terms.toMoney);
  if (PaymentType === CASH && givesChange) return [{ ...line, Received: value }];
  return value > 0 || PaymentType === CASH ? [{ ...line, Value: value }] : [];
}

/** An amount taken from what was paid in advance, the oldest first. */
function paidFromNotes(
  notes: readonly AdvanceNote[],
  value: number,
  line: PaymentLine,
  toMoney: (value: number) => number,
): PaymentLine[] {
  let left = value;
  const spent: PaymentLine[] = [];
  for (const { AdvanceNoteNumber, AdvanceNoteRemainingVal } of notes) {
    const Value = toMoney(Math.min(left, AdvanceNoteRemainingVal));
    if (Value <= 0) continue;
    spent.push({ ...line, Number: AdvanceNoteNumber, Value });
    left = toMoney(left - Value);
  }
  return spent;
}

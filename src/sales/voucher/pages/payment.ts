/** How the customer pays: the kinds of payments he is offered, what each takes, and what is left of the total. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/texts.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { blank } from '../../../kit/parts.ts';
import { agree } from '../../model/asking.ts';
import isSettled from '../../model/save/checks/payment.ts';
import {
  debtOf,
  dueOf,
  ownCash,
  paymentTerms,
  settlementOf,
  voucherPayment,
} from '../../model/voucherPayment.ts';
import { changePayments, isFilledIn } from '../../payment/changePayments.ts';
import { creditAfter, type NextLimits } from '../../payment/credit.ts';
import { isAlone, MIXES_ALWAYS, mixingFault } from '../../payment/mixing.ts';
import { askAmount } from '../../payment/pages/amounts.ts';
import { type PaymentFacts, readPaymentFacts, takenTypes } from '../../payment/pages/facts.ts';
import { paymentEntries } from '../../payment/pages/kinds.ts';
import type { Payment, PaymentLine } from '../../payment/payment.ts';
import { ADVANCE_NOTE, CASH, LOYALTY_POINTS } from '../../payment/paymentKinds.ts';
import { creditRulesOf } from '../../payment/paymentRules.ts';
import type { OfferedPaymentType } from '../../payment/paymentTypes.ts';
import { actionTiles, moreKey } from '../actionsView.ts';
import { mayLeave } from '../leaving.ts';
import { askReceiptDetails, paymentActionsOf } from '../payment/actions.ts';
import texts from '../payment/texts.ts';
import { payByWallet } from '../payment/wallet.ts';
import { save } from '../save.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    payment: PaymentPage;
  }
}

/** The value of `PaperReceiptNumberInSmart` with which each payment has a receipt on paper. */
const HAS_PAPER_RECEIPT = 2;

/**
 * The third member lets a figure be built unconditionally and dropped later, when the foot filters
 * on it.
 */
type Figure = readonly [name: Text, value: number, isShown: boolean];

/**
 * The payments live on the voucher and not here: the getters derive everything from its header at
 * each read, and this page writes them only through `#pay`. `facts` is a snapshot that must be
 * read before `types`, `available`, `#cash` or `#limits` are used, and read again after anything
 * that changes what the customer can pay with.
 */
export default class PaymentPage extends VoucherPage {
  /** Read before the page is shown. */
  facts!: PaymentFacts;
  /** Whether the foot of a phone shows the rarer keys. */
  showsMore = false;

  titlebar(): Titlebar {
    return { title: texts.payment };
  }

  async showPayment(): Promise<void> {
    // This comes first because `#cash`, `#outdated` and `enter` below all look into `facts.types`.
    this.facts = await readPaymentFacts(this.screen);
    // Only a voucher whose payments were never set starts with its own cash. An empty list is
    // truthy, so once the payments have been set, coming back here does not fill the cash in
    // again.
    if (!this.screen.voucher.header.payments) this.#pay(this.#cash ? [this.#cash] : []);
    // The list of kinds is complete before the first `enter`, so replacing the payments inside the
    // loop cannot skip one. A kind with two lines is simply emptied twice.
    for (const type of this.#outdated()) this.enter(type, []);
    this.screen.show('payment');
  }

  /** What was entered for another direction: a sale may have become a refund. Money that a terminal has taken stays in sight. */
  #outdated(): number[] {
    const settlement = settlementOf(this.screen.voucher);
    // With 80 to pay out and 100 entered, every line without an attempt is dropped. With 50
    // entered, only kinds that are no longer offered go. Without a settlement this is false, and
    // again only those kinds go.
    const isTooMuch = settlement !== undefined && this.payment.InvoicePaymentVal > settlement.toPayOut;
    const entered = this.payments.filter(({ attempt }) => !attempt).map(({ PaymentTypeID }) => PaymentTypeID);
    return entered.filter((type) => isTooMuch || !this.facts.types.some((one) => one.PaymentType === type));
  }

  /** What the customer can pay with may have changed. */
  reload = async (): Promise<void> => {
    this.facts = await readPaymentFacts(this.screen);
  };

  // What is paid ----------------------------------------------------------------------------------------------------

  get payment(): Payment {
    return voucherPayment(this.screen.voucher);
  }
  get payments(): readonly PaymentLine[] {
    return this.screen.voucher.header.payments ?? [];
  }
  /**
   * A kind that is already taken stays in the list even when it would no longer be offered, so
   * that it can still be opened and changed. Kinds without an entry in `paymentEntries` are left
   * out, and the non-null assertions in `#row` and in the tap handler rely on that.
   */
  get types(): OfferedPaymentType[] {
    const { voucher } = this.screen;
    const settlement = settlementOf(voucher);
    const taken = takenTypes(voucher);
    // When money goes back to the customer, all kinds stand or fall together with the amount to
    // pay out; the available amount and the cash rule count only when he pays.
    const isOffered = (type: number): boolean =>
      settlement
        ? settlement.toPayOut > 0
        : this.available(type) > 0 && (type !== CASH || voucher.terms.cashRuleOf(voucher.header).isTaken);
    return this.facts.types.filter(
      ({ PaymentType }) =>
        paymentEntries[PaymentType] && (taken.includes(PaymentType) || isOffered(PaymentType)),
    );
  }
  /** So much can be paid in this way at most. */
  available(type: number): number {
    if (type === LOYALTY_POINTS) return this.facts.points;
    // Infinity stands for no limit, and `about` tells the two cases apart with `Number.isFinite`.
    return type === ADVANCE_NOTE ? this.#inAdvance : Number.POSITIVE_INFINITY;
  }
  get #inAdvance(): number {
    // An overdrawn note counts as zero and does not eat into the others: remainders of 50, -20 and
    // 30 give 80, not 60.
    const sum = this.facts.notes.reduce(
      (total, note) => total + Math.max(0, note.AdvanceNoteRemainingVal),
      0,
    );
    return this.screen.voucher.terms.toMoney(sum);
  }
  /** What is still to be paid when this kind pays nothing. Cash that only the app has filled in may be paid otherwise. */
  restWithout(type: number): number {
    const { terms } = this.screen.voucher;
    const others = this.payments.filter((line) => line.PaymentTypeID !== type && !isFilledIn(line));
    // Multiplying by `Checked` makes an unchecked line count as nothing. With a total of 100, an
    // allowance of 5 and a checked cheque of 40, cash may still take 55. If the others already
    // cover the total, the result is 0 and never negative.
    const paid = others.reduce((sum, { Checked, Value = 0 }) => sum + Checked * Value, 0);
    const { InvoiceCustomAllowance, InvoiceTotalVal } = paymentTerms(this.screen.voucher);
    return Math.max(0, terms.toMoney(InvoiceTotalVal - InvoiceCustomAllowance - paid));
  }

  /** Takes the payments of one kind, in place of those that it had. */
  enter(type: number, lines: readonly PaymentLine[]): void {
    this.#pay(
      changePayments(this.payments, {
        type,
        lines,
        cash: this.#cash,
        isAlone: (one) => isAlone(this.#mix, one),
      }),
    );
  }
  /**
   * Goes through `voucher.change` with a whole new list; the current one is readonly and is not
   * edited in place.
   */
  #pay(payments: readonly PaymentLine[]): void {
    this.screen.voucher.change({ payments });
  }

  /**
   * Undefined when cash is not among the offered kinds, in which case `showPayment` starts with an
   * empty list.
   */
  get #cash(): PaymentLine | undefined {
    const isOffered = this.facts.types.some(({ PaymentType }) => PaymentType === CASH);
    return isOffered ? ownCash(this.screen.voucher.terms) : undefined;
  }
  get #mix(): number {
    return this.screen.tolka.getSetting('AllowMixPaymentType', MIXES_ALWAYS);
  }
  get #limits(): NextLimits {
    const { app, customerData, voucher } = this.screen;
    const { card, salesmanCredit, types } = this.facts;
    // The named fields follow the two spreads, so they win wherever a name occurs in both.
    return creditAfter(this.payment, {
      ...paymentTerms(voucher),
      ...creditRulesOf(app, types),
      CurrentCreditLimit: card.CurrentLimitVal,
      CurrentCheckLimit: card.CurrentCheckLimit,
      CurrentOwnerCreditLimitValue: salesmanCredit,
      ConsiderInSalesmanCreditLimit: customerData.ConsiderInSalesmanCreditLimit ?? 0,
    });
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onPaymentListItemTap = async ({ record: type }: RecordTap<OfferedPaymentType>): Promise<void> => {
    const { app, core, customerData, pages, tolka } = this.screen;
    // A line with an attempt holds money that was really taken, so a tap on it offers only to undo
    // it. Refusing leaves everything as it was. Agreeing removes the lines, settles, and reads the
    // facts last so that they reflect the settlement; entering a new amount then takes another
    // tap.
    const charged = this.payments.find((line) => line.PaymentTypeID === type.PaymentType && line.attempt);
    if (charged) {
      const params = [this.screen.utils.moneyText(charged.Value ?? 0)];
      if (!(await core.showConfirmMessage('PaymentIsTaken', params))) return;
      this.enter(type.PaymentType, []);
      await app.sales.settlePayments(customerData.CustomerID);
      this.facts = await readPaymentFacts(this.screen);
      return;
    }
    // Cash that was merely filled in is no choice of the user and must not block another kind. If
    // the voucher holds only such cash, a tap on cheques finds no others to clash with. The tapped
    // kind itself is left out too, since its lines are about to be replaced.
    const others = this.payments
      .filter((line) => line.PaymentTypeID !== type.PaymentType && line.Checked === 1 && !isFilledIn(line))
      .map(({ PaymentTypeID }) => PaymentTypeID);
    const fault = mixingFault(this.#mix, type.PaymentType, others);
    if (fault) return core.showMessage(fault);
    // Cash needs the page with separate lines only when the setting is on and there is a second
    // currency to choose; otherwise one amount is enough.
    const hasCurrencies =
      type.PaymentType === CASH &&
      tolka.getSetting('MultiCurrencyMode', 0) === 1 &&
      this.facts.lookups.currencies.length > 1;
    const { entry } = paymentEntries[type.PaymentType]!;
    if (hasCurrencies || entry === 'lines') return pages.paymentsOfKind.edit(type);
    // The wallet is charged only after an amount was entered, so giving up the question starts no
    // charge.
    const isEntered = await askAmount(this, type);
    if (isEntered && entry === 'wallet') await payByWallet(this, type.PaymentType);
  };

  onPaymentLabelTap = async ({ element, key }: KeyTap): Promise<void> => {
    const { screen } = this;
    if (key === 'more') this.showsMore = !this.showsMore;
    else if (key === 'Confirm') await this.#confirm();
    else
      await paymentActionsOf(screen)
        .find((action) => action.key === key)
        ?.tap(screen, element);
  };

  /**
   * Each step can stop the save, and `save` runs only when all have passed. Nothing resumes by
   * itself: after a refusal, or after the receipt details were asked for, the user has to press
   * the key again.
   */
  async #confirm(): Promise<void> {
    const { asker, core, customerData, tolka, voucher } = this.screen;
    const paper = tolka.getCustomerSetting('PaperReceiptNumberInSmart', customerData.CustomerID, 1);
    // The fallback of the setting is 1, so a missing setting asks for no reference. Nor is one
    // needed when nothing is paid.
    if (paper === HAS_PAPER_RECEIPT && this.payment.InvoicePaymentVal > 0 && !voucher.header.ReceiptRefNo) {
      await core.showMessage('PleasefilltheReceiptReference');
      return askReceiptDetails(this.screen);
    }
    // While he was paying, others may have sold from the warehouse, and a download may have come.
    if (!(await mayLeave(this.screen))) return;
    if (!(await agree([isSettled], this.screen, asker))) return;
    if (!(await this.#holdsEnough())) return;
    await save(this.screen);
  }

  /** Money that is paid out he has to hold. */
  async #holdsEnough(): Promise<boolean> {
    const { context, core, tolka, voucher } = this.screen;
    const isChecked = settlementOf(voucher) && tolka.getSetting('CheckSalemanCash', 0) === 1;
    // Only the cash lines are compared, since other kinds do not come out of his hands. Exactly
    // enough passes: with 100 in hand he may pay out 100, but not 120.
    if (!isChecked || this.payment.totalOf(CASH) <= this.facts.cashInHand) return true;
    const { LOBID } = voucher.header;
    const line = context.linesOfBusiness.find((one) => one.LOBID === LOBID);
    // The message names the line of business when it is known, and falls back to the general one
    // otherwise.
    await (line
      ? core.showMessage('NotEnoughLOBCash', [this.screen.lan(line, 'LOBDesc')])
      : core.showMessage('NotEnoughCash'));
    return false;
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    return html`
      <div class="body">
        ${list({
          rows: this.types,
          row: (type) => this.#row(type),
          key: ({ PaymentType }) => PaymentType,
          tap: this.onPaymentListItemTap,
          blank: this.#blank(),
        })}
      </div>
      ${this.#foot()}`;
  }

  #blank(): TemplateResult {
    // Without a settlement the comparison is with undefined and fails, so an empty list then means
    // that no kind is offered.
    return settlementOf(this.screen.voucher)?.toPayOut === 0
      ? blank('cash', this.text(texts.nothingToPay), this.text(texts.nothingToPayHint))
      : blank('cash', this.text(texts.none), this.text(texts.noneHint));
  }

  #row(type: OfferedPaymentType): TemplateResult {
    const { screen } = this;
    const value = this.payment.totalOf(type.PaymentType);
    const about = this.about(type);
    return html`<button class="row" key="PaymentType">
      ${icon(paymentEntries[type.PaymentType]!.icon, 'lead')}
      <span class="name">${screen.lan(type, 'PaymentType')}</span>
      ${value > 0 ? html`<span class="end entered">${screen.utils.money(value)}</span>` : nothing}
      ${about ? html`<span class="meta">${about}</span>` : nothing}
    </button>`;
  }

  /** What else there is to say of a kind: how many, in which currency, how much there is to spend. */
  about({ PaymentType }: OfferedPaymentType): string {
    const { currencies } = this.facts.lookups;
    const { utils } = this.screen;
    // Unchecked lines and lines without a value stay on the voucher but are not described here.
    const counted = this.payment.lines.filter(
      (line) => line.PaymentTypeID === PaymentType && line.Checked === 1 && line.Value > 0,
    );
    const available = this.available(PaymentType);
    // A kind with a limit shows what there is to spend, even before any of it is entered.
    if (Number.isFinite(available))
      return this.text(
        PaymentType === ADVANCE_NOTE ? texts.balance : texts.points,
        utils.moneyText(available),
      );
    // A line without a number adds nothing, because `flatMap` flattens the empty list away.
    if (PaymentType !== CASH) return utils.series(counted.flatMap(({ Number: number }) => number ?? []));
    // The first currency of the lookups is taken as the customary one, and cash in it needs no
    // remark.
    const foreign = counted.filter(({ CurrencyID }) => CurrencyID !== currencies[0]?.CurrencyID);
    // `ValueInSelected` must stand last in the pattern, as its default uses the two names before
    // it. A value of 10 at a rate of 4 shows as 40; without a rate the value shows unchanged.
    return utils.series(
      foreign.map(({ CurrencyID, ExchangeRate = 1, Value, ValueInSelected = Value * ExchangeRate }) => {
        const symbol = currencies.find((one) => one.CurrencyID === CurrencyID)?.CurrencySymbol ?? '';
        return `${utils.moneyText(ValueInSelected)} ${symbol}`;
      }),
    );
  }

  /** The figures of the foot, and what is left at the end of them. */
  #figures(): { facts: readonly Figure[]; rest: readonly [Text, number] } {
    const { customerData, tolka, voucher } = this.screen;
    const { header, terms } = voucher;
    const { InvoicePaymentVal: paid } = this.payment;
    const settlement = settlementOf(voucher);
    // A settlement has its own figures and returns early, so the credit limits are not worked out
    // for it. With 80 to pay out and 50 entered, the rest is 30.
    if (settlement) {
      const { InvoiceSettleVal, kept, refund, toPayOut } = settlement;
      const facts: Figure[] = [
        [texts.returned, refund, true],
        [texts.settled, InvoiceSettleVal, InvoiceSettleVal > 0],
        [texts.kept, kept, kept > 0],
        [texts.paidOut, paid, toPayOut > 0],
      ];
      return { facts, rest: [texts.toPayOut, terms.toMoney(toPayOut - paid)] };
    }
    const { InvoiceCustomAllowance: allowance } = header;
    const owed = debtOf(voucher);
    // With 100 due, an allowance of 5 and 98 paid, 3 is too much. Any excess takes the place of
    // the debt as the last figure, so the foot shows one or the other.
    const excess = Math.max(0, terms.toMoney(paid + allowance - dueOf(voucher)));
    const { NextCreditLimit, NextOwnerCreditLimitValue } = this.#limits;
    const isOnCredit = header.invoiceType === 'creditInvoice';
    const counts = tolka.getSetting('AllowExceedSalesmanCreditLimit', 0) > 0;
    const facts: Figure[] = [
      [texts.toPay, dueOf(voucher), true],
      [texts.allowance, -allowance, allowance > 0],
      [texts.paid, paid, true],
      [texts.creditAfter, NextCreditLimit, isOnCredit || customerData.CustomerCreditLimit > 0],
      [texts.salesmanCreditAfter, NextOwnerCreditLimitValue, isOnCredit && counts],
    ];
    const name = isOnCredit ? texts.onCredit : texts.stillToPay;
    return { facts, rest: excess > 0 ? [texts.tooMuch, excess] : [name, owed] };
  }

  #foot(): TemplateResult {
    const { utils } = this.screen;
    const { facts, rest } = this.#figures();
    const [name, left] = rest;
    // One handler on the footer serves the tiles as well as the buttons, told apart by their
    // `key`.
    return html`<footer class="foot" ${label({ tap: this.onPaymentLabelTap })}>
      <dl class="facts">
        ${facts
          .filter(([, , isShown]) => isShown)
          .map(([fact, value]) => html`<div><dt>${this.text(fact)}</dt><dd>${utils.money(value)}</dd></div>`)}
      </dl>
      <div class="figure hero"><span>${this.text(name)}</span>${utils.money(left)}</div>
      ${actionTiles(this.screen, paymentActionsOf(this.screen), this.showsMore)}
      <div class="acts">
        ${moreKey(this.screen, this.showsMore)}
        <button class="btn main" key="Confirm">${this.text(texts.save)}</button>
      </div>
    </footer>`;
  }
}

/**
 * The till: what there is to pay, what the customer has handed over, and the change, which follows every digit. It fills the screen, since the
 * customer reads it too. Cash is typed here at once; whatever else he pays with is one of the kinds beside it.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { padBoxes, padKeys } from '../../ui/pad/PadView.ts';
import { createPad, type Pad, type PadKey, padValue, press, tillKeypad, typedKey } from '../../ui/pad/pad.ts';
import type { OfferedPaymentType } from '../../ui/payment/paymentFacts.ts';
import { CASH, paymentForms, SPAN } from '../../ui/payment/paymentKinds.ts';
import { isFilledIn, ownCash } from '../../ui/payment/paymentOf.ts';
import texts from '../../ui/payment/texts.ts';
import type { Line } from '../model/lines.ts';
import PaymentPage from '../voucher/pages/PaymentPage.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

export class TillPage extends PaymentPage {
  /** The way to pay that is entered now. Cash stays so as long as no other one is. */
  #chosen: number | undefined;
  #typed: Pad<'money'> | undefined;
  #isConfirming = false;

  /** Begins with the rest in cash, to be overtyped; or with the ways to pay, where he has said that it is not all cash. */
  override async showPayment(isDirect = true): Promise<void> {
    await this.ways.start();
    const { document } = this.ways;
    this.#chosen = undefined;
    if (isDirect && this.#cash) this.#proposeCash();
    else if (!document.isPaidOut) document.pay(this.ways.payments.filter((payment) => !isFilledIn(payment)));
    this.screen.show('payment');
  }

  /** Cash, where the customer pays with it. */
  get #cash(): OfferedPaymentType | undefined {
    const { document, types } = this.ways;
    return document.isPaidOut ? undefined : types.find(({ PaymentType }) => PaymentType === CASH);
  }

  /** The rest, until the cashier types what he gets. */
  #proposeCash(): void {
    const { terms } = this.ways.document;
    const cash = ownCash(terms);
    const rest = this.ways.restWithout(CASH);
    this.ways.enter(CASH, [terms.cash.isFilled ? cash : { ...cash, Received: rest }]);
    this.#typed = undefined;
    this.#chosen = CASH;
  }

  /** The keys count cash. Else the cashier begins with another way to pay. */
  get isCounting(): boolean {
    return this.#chosen === CASH;
  }

  /** What is typed; until something is, what is to be paid in cash. */
  get pad(): Pad<'money'> {
    const { received } = this.ways;
    if (this.#typed && padValue(this.#typed) === received) return this.#typed;
    const decimals = this.screen.utils.moneyRound;
    return createPad(tillKeypad, 'money', received ?? this.payment.totalOf(CASH), { decimals });
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  protected override async choose(type: OfferedPaymentType): Promise<void> {
    if (type === this.#cash) return (await this.ways.goesWithOthers(type)) ? this.#proposeCash() : undefined;
    if (type.PaymentType === SPAN && !(await this.screen.app.sales.hasCardMachine())) return;
    const before = this.#chosen;
    this.#chosen = type.PaymentType;
    try {
      await super.choose(type);
    } finally {
      this.#chosen = before;
    }
  }

  /** However often Enter is pressed, it is paid once. What has just been scanned is on the invoice by then, and not paid yet. */
  protected override async confirm(): Promise<void> {
    if (this.#isConfirming) return;
    this.#isConfirming = true;
    try {
      const counter = this.screen as POSInvoiceController;
      const { page } = counter;
      await counter.settled();
      // The day may have been closed while the till lay open.
      if (counter.page === page && (await counter.goesOn())) await super.confirm();
    } finally {
      this.#isConfirming = false;
    }
  }

  onNumbersLabelTap = ({ key }: KeyTap): Promise<void> => this.#type(key as PadKey);
  onNumbersLabelTapHold = ({ key }: KeyTap): Promise<void> => this.#type(key as PadKey, true);

  async #type(key: PadKey, isHeld = false): Promise<void> {
    // No cash is counted yet, and it may not go with what was entered meanwhile.
    if (!this.ways.received && !(await this.ways.goesWithOthers(this.#cash!))) return;
    const pad = press(this.pad, key, isHeld);
    if (!pad.isTyped) return;
    this.#typed = pad;
    const Received = padValue(pad) ?? 0;
    this.ways.enter(CASH, [{ ...ownCash(this.ways.document.terms), Received }]);
  }

  /** A key of the keyboard. Enter goes on from what was typed alone: some scanners end a code twice, and that must not pay. */
  press(keyCode: number): unknown {
    const [key, isHeld] = typedKey(keyCode, this.screen.core.LangDir) ?? [];
    // Below a question nothing is typed.
    if (!this.isCounting || !key || this.#isConfirming || this.screen.core.getActiveModal()) return undefined;
    if (key === 'ok') return this.ways.received === undefined ? undefined : this.confirm();
    return this.#type(key as PadKey, isHeld);
  }

  // View ------------------------------------------------------------------------------------------------------------

  override view(): TemplateResult {
    const isPhone = this.screen.core.deviceType === 'Phone';
    return html`
      <section class="stock till ${isPhone ? 'body' : ''}">${this.#change()}${this.#kinds()}</section>
      ${isPhone ? nothing : html`<div class="body">${this.#goods()}</div>`}
      <footer class="foot">${this.isCounting ? this.#keys() : this.#save()}</footer>`;
  }

  /** What counts most just now: what he has to pay or will owe, or what he gets back. */
  get #figure(): readonly [name: Text, value: number] {
    const { change, toPay, unpaid } = this.payment;
    if (this.ways.document.isPaidOut) return [texts.toPayOut, toPay];
    if (this.screen.voucher.header.invoiceType === 'creditInvoice' && unpaid > 0)
      return [texts.onCredit, unpaid];
    if (this.ways.received === undefined) return [texts.toPay, this.ways.restWithout(CASH) || toPay];
    return unpaid > 0 ? [texts.stillToPay, unpaid] : [texts.change, change];
  }

  #change(): TemplateResult {
    const { utils } = this.screen;
    const { toPay } = this.payment;
    const { document, received } = this.ways;
    const inCash = this.ways.restWithout(CASH);
    const isCounted = received !== undefined;
    const [name, value] = this.#figure;
    // Something is paid otherwise.
    const isPart = !document.isPaidOut && inCash !== toPay && (isCounted || inCash > 0);
    return html`<div class="change" role="status">
      <div class="figure hero"><span>${this.text(name)}</span>${utils.money(value)}</div>
      ${
        isCounted || isPart
          ? html`<div class="cells">
              <div class="figure">
                <span>${isPart ? this.text(texts.leftOf, utils.moneyText(toPay)) : this.text(texts.toPay)}</span>${utils.money(inCash)}
              </div>
              ${isCounted ? html`<div class="figure"><span>${this.text(texts.received)}</span>${utils.money(received)}</div>` : nothing}
            </div>`
          : nothing
      }
    </div>`;
  }

  #kinds(): TemplateResult {
    const { utils } = this.screen;
    return html`<div class="tiles kinds" role="group" aria-label=${this.text(texts.waysToPay)}>
      ${this.ways.types.map((record) => {
        const { PaymentType } = record;
        const value = this.payment.totalOf(PaymentType);
        const isChosen = PaymentType === this.#chosen;
        return html`<div ${label({ tap: () => this.onPaymentListItemTap({ record }) })}>
          <button class="key" key="PaymentType" aria-pressed=${isChosen}>
            ${icon(paymentForms[PaymentType]!.icon)}${this.screen.lan(record, 'PaymentType')}
            ${value > 0 && !(isChosen && this.isCounting) ? html`<span class="entered">${utils.money(value)}</span>` : nothing}
          </button>
        </div>`;
      })}
    </div>`;
  }

  /** What he pays for. */
  #goods(): unknown {
    const { utils, voucher } = this.screen;
    const part = voucher.kind.parts[0] === 'Return' ? 'Return' : 'Invoice';
    const row = (line: Line): TemplateResult => {
      const { ItemTotalVal, TotalQty } = line[part];
      return html`<div class="row">
        <span class="name">${this.screen.lan(line, 'ItemName')}</span>
        <span class="end">${utils.money(ItemTotalVal)}</span>
        <span class="meta"><span>${utils.unitCounts(line, TotalQty)}</span></span>
      </div>`;
    };
    return list({ rows: voucher.filled.toReversed(), row, key: ({ ItemID }) => ItemID });
  }

  #keys(): TemplateResult {
    const { pad, screen } = this;
    const note = screen.core.getSetting('CurrencySymbol', '');
    const box = { key: 'PaymentTypeValue', name: this.text(texts.receivedInCash), note };
    return html`<form class="pad" ${label({ touch: this.onNumbersLabelTap, touchhold: this.onNumbersLabelTapHold })}>
      ${padBoxes(screen, pad, [box])}${padKeys(screen, pad)}${this.#save()}
    </form>`;
  }

  #save(): TemplateResult {
    return html`<div class="acts" ${label({ tap: this.onPaymentLabelTap })}>
      <button type="button" class="btn main" key="Confirm">${icon('check')}${this.text(texts.save)}</button>
    </div>`;
  }
}

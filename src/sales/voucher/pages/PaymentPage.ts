/** How the customer pays: the kinds of payments he is offered, what each takes, and what is left of the total. */
import { html, type TemplateResult } from 'lit';
import type { Text } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { MoreKeys } from '../../../documents/MoreKeys.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import type { RecordTap } from '../../../kit/list.ts';
import { blank } from '../../../kit/parts.ts';
import { agree } from '../../../ui/asking/agree.ts';
import { type Figure, paymentFigures } from '../../../ui/payment/figures.ts';
import type { OfferedPaymentType } from '../../../ui/payment/paymentFacts.ts';
import { CASH, WALLET } from '../../../ui/payment/paymentKinds.ts';
import type { Payment } from '../../../ui/payment/paymentOf.ts';
import texts from '../../../ui/payment/texts.ts';
import { WaysToPay } from '../../../ui/payment/WaysToPay.ts';
import { isSettled } from '../../model/save/checks/moneyChecks.ts';
import { allowanceOf, dueOf, settlementOf } from '../../model/voucherPayment.ts';
import { mayBeSaved } from '../beforeSave.ts';
import { askReceiptDetails, paymentActions } from '../payment/paymentActions.ts';
import { payVoucherByWallet, VoucherToPay } from '../payment/VoucherToPay.ts';
import { save } from '../save.ts';
import { VoucherPage } from '../VoucherPage.ts';

/**
 * Takes the customer's payments for a voucher, or pays money out to him where the voucher is
 * settled as a refund, and then saves it. `WaysToPay` holds the payment, the limits and the cash
 * facts; this page draws them and passes taps on. `showPayment` has to start it before the page
 * appears. Confirming runs a row of checks, each of which can stop the save, and reads the ways to
 * pay again if the screen is still open afterwards.
 */
declare global {
  interface VoucherPages {
    payment: PaymentPage;
  }
}

export default class PaymentPage extends VoucherPage {
  /**
   * Built while the page is constructed, so `screen` has to be set by the base class before. The
   * callback opens the page with the single payments of one kind, which works on this same object.
   */
  readonly ways = new WaysToPay(this.screen, new VoucherToPay(this.screen), () =>
    this.screen.show('paymentsOfKind'),
  );
  readonly #more = new MoreKeys(this.screen, paymentActions);

  /** What happens here, for the key that leads here as well. */
  get name(): Text {
    // A voucher with a settlement is one where money may go back to the customer, and the title
    // follows that.
    return settlementOf(this.screen.voucher) ? texts.refund : texts.payment;
  }

  titlebar(): Titlebar {
    return { title: this.name };
  }

  async showPayment(_isDirect?: boolean): Promise<void> {
    // Awaited before the page is shown, so the first drawing finds the ways to pay ready.
    await this.ways.start();
    this.screen.show('payment');
  }

  /** What the customer can pay with may have changed. */
  reload = (): Promise<void> => this.ways.read();

  get payment(): Payment {
    return this.ways.document.payment;
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onPaymentListItemTap = ({ record }: Pick<RecordTap<OfferedPaymentType>, 'record'>): Promise<unknown> =>
    this.choose(record);

  protected async choose(type: OfferedPaymentType): Promise<void> {
    // The wallet is charged only after an entry was really made; a cancelled one ends here.
    const isEntered = await this.ways.ask(type);
    if (isEntered && type.PaymentType === WALLET) await payVoucherByWallet(this.screen, this.ways);
  }

  onPaymentLabelTap = async (tap: KeyTap): Promise<void> => {
    // Any key other than the save button belongs to the further actions in `#more`.
    if (tap.key === 'Confirm') await this.confirm();
    else await this.#more.tap(tap);
  };

  protected async confirm(): Promise<void> {
    const { asker, core, voucher } = this.screen;
    // The paper receipt matters when something is paid on the invoice; with 0 the question is
    // skipped.
    const isPaid = this.payment.InvoicePaymentVal > 0;
    // Asking for the receipt's details ends this attempt. The user has to confirm again
    // afterwards.
    if (isPaid && (await this.ways.lacksPaperReceipt(voucher.header.ReceiptRefNo)))
      return askReceiptDetails(this.screen);
    // While he was paying, others may have sold from the warehouse, and a download may have come.
    if (!(await mayBeSaved(this.screen))) return;
    // Comes after the voucher was found fit to be saved, since that check may wait, and before the
    // cash check, which needs the payment in its final shape.
    if (!(await agree([isSettled], this.screen, asker))) return;
    if (!(await this.#holdsEnough())) return;
    await save(this.screen);
    // Where it was not saved, money that a terminal has taken may be there to be spent now.
    if (core.activePanel === this.screen) await this.reload();
  }

  /** Whether the salesman holds the money that is paid out. */
  async #holdsEnough(): Promise<boolean> {
    const { context, core, tolka, voucher } = this.screen;
    // The check applies to settlements alone, and only where the setting is exactly 1; it is 0
    // unless set.
    const isChecked = settlementOf(voucher) && tolka.getSetting('CheckSalemanCash', 0) === 1;
    // Equal amounts pass: with 100 in hand, paying out 100 is allowed and 101 is not. Other kinds
    // of payment are not counted.
    if (!isChecked || this.payment.totalOf(CASH) <= this.ways.facts.cashInHand) return true;
    const { LOBID } = voucher.header;
    // Where the voucher's line of business is among the known ones, the message names it;
    // otherwise the general one is used.
    const line = context.linesOfBusiness.find((one) => one.LOBID === LOBID);
    await (line
      ? core.showMessage('NotEnoughLOBCash', [this.screen.lan(line, 'LOBDesc')])
      : core.showMessage('NotEnoughCash'));
    return false;
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    return html`
      <div class="body">
        ${this.ways.view(this.onPaymentListItemTap, this.#blank())}
      </div>
      ${this.#foot()}`;
  }

  #blank(): TemplateResult {
    // Without a settlement the optional access gives undefined, which is not 0, so the general
    // text appears. The other one needs a settlement that pays out exactly nothing.
    return settlementOf(this.screen.voucher)?.toPayOut === 0
      ? blank('cash', this.text(texts.nothingToPay), this.text(texts.nothingToPayHint))
      : blank('cash', this.text(texts.none), this.text(texts.noneHint));
  }

  #figures(): TemplateResult {
    const { customerData, tolka, voucher } = this.screen;
    const { document } = this.ways;
    const settlement = settlementOf(voucher);
    if (settlement) {
      const { InvoiceSettleVal, kept, refund, toPayOut } = settlement;
      // The third value of each figure is its condition. For a refund of 80 with 50 to pay out it
      // is true, as the two differ; for 50 and 50 the returned amount would say nothing new.
      // Settled and kept amounts need to be above zero.
      const before: Figure[] = [
        [texts.returned, refund, refund !== toPayOut],
        [texts.settled, InvoiceSettleVal, InvoiceSettleVal > 0],
        [texts.kept, kept, kept > 0],
      ];
      return paymentFigures(this.screen, document, { before });
    }
    const allowance = allowanceOf(voucher);
    const { NextCreditLimit: left, NextOwnerCreditLimitValue: ownLeft } = this.ways.limits;
    const isOnCredit = voucher.header.invoiceType === 'creditInvoice';
    const counts = tolka.getSetting('AllowExceedSalesmanCreditLimit', 0) > 0;
    // The allowance is given as a negative figure, since it lowers the total, and the total has a
    // line of its own only when there is such an allowance. The last value in the credit lines is
    // true once the limit would be overdrawn, as with -20. The salesman's own credit matters just
    // for credit invoices, and only if the setting is above 0.
    return paymentFigures(this.screen, document, {
      before: [
        [texts.total, dueOf(voucher), allowance > 0],
        [texts.allowance, -allowance, allowance > 0],
      ],
      words: isOnCredit ? { unpaid: texts.onCredit } : {},
      // The company may let a customer have more credit than it has set.
      after: [
        [texts.creditAfter, left, isOnCredit || customerData.CustomerCreditLimit > 0, left < 0],
        [texts.salesmanCreditAfter, ownLeft, isOnCredit && counts, ownLeft < 0],
      ],
    });
  }

  #foot(): TemplateResult {
    // One tap handler covers the whole foot: the tiles, the key for more actions and the save
    // button.
    return html`<footer class="foot" ${label({ tap: this.onPaymentLabelTap })}>
      ${this.#figures()}
      ${this.#more.tiles()}
      <div class="acts">
        ${this.#more.moreKey()}
        <button class="btn main" key="Confirm">${this.text(texts.save)}</button>
      </div>
    </footer>`;
  }
}

/**
 * The customer is asked for the money on his own phone and says yes there, without a code. Meanwhile the gateway is asked whether he has.
 * As long as the request is not withdrawn he may still do so, whoever has closed this dialog or killed the app.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { messages, texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import {
  findConfirmed,
  type OpenRequest,
  requestPayment,
  withdrawRequest,
} from '../online/paymentGateway.ts';
import type { PaymentOutcome, ServiceEnd } from '../online/services.ts';
import '../online/terminalMessages.ts';
import { GatewayPaymentController, gatewayAmountView, gatewayRequestView } from './GatewayPayment.ts';

declare global {
  interface Screens {
    'tolka-tamarapaymentgateway': TamaraPaymentController;
  }
}

const own = texts({
  title: ['Payment with Tamara', 'الدفع عبر تمارا', 'Paiement avec Tamara'],
  toWhom: [
    'The customer confirms on his phone. Which number?',
    'يؤكد العميل الدفع على هاتفه. على أي رقم؟',
    'Le client confirme sur son téléphone. À quel numéro ?',
  ],
  send: ['Send the request', 'إرسال الطلب', 'Envoyer'],
  resend: ['Send it again', 'إعادة الإرسال', 'Renvoyer'],
  waiting: [
    'Waiting until the customer confirms',
    'بانتظار تأكيد العميل',
    'En attente de la confirmation du client',
  ],
  silent: [
    'No connection. It goes on by itself.',
    'لا يوجد اتصال. سيستمر تلقائيًا.',
    'Pas de connexion. La suite se fera toute seule.',
  ],
  verified: ['Paid', 'تم الدفع', 'Payé'],
  verifiedSuccess: [
    'The customer has confirmed the payment.',
    'أكد العميل عملية الدفع.',
    'Le client a confirmé le paiement.',
  ],
  continue: ['Continue', 'متابعة', 'Continuer'],
});

messages({
  PaymentRequestHolds: [
    'The customer can still confirm the last request',
    'لا يزال بإمكان العميل تأكيد الطلب السابق',
    'Le client peut encore confirmer la dernière demande',
  ],
  'PaymentRequestHolds.more': [
    'So he is not asked twice for the same money.',
    'لذلك لا يُطلب منه المبلغ نفسه مرتين.',
    'Il ne reçoit donc pas deux demandes pour la même somme.',
  ],
});

/** In milliseconds, from one answer of the gateway to the next question. */
const PAUSE = 3000;

/**
 * `open` and `approved` carry the state. `send` opens a request, #watch and #look ask about it in
 * turns, and #withdraw settles it before another one is sent or the dialog is left. Once
 * `approved` is set it is not cleared here, and the view then offers only the continue key.
 */
class TamaraPaymentController extends GatewayPaymentController {
  /** What the customer was asked for last, unless it was withdrawn. */
  open: OpenRequest | undefined;
  /** Whether the last question was answered. */
  isHeard = true;
  /**
   * Kept instead of closing at once, so that the salesman sees that it was paid. The dialog closes
   * with it on continue or on leaving.
   */
  approved: Extract<ServiceEnd, { status: 'approved' }> | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  protected async send(): Promise<void> {
    const connected = await this.sync.connect();
    if (!connected.ok) return this.core.showMessage('InvalidConnection');
    // The last request has to be known as failed before another goes out. If the withdrawal finds
    // it paid, the view shows that instead; with any other outcome, or none, the old request still
    // holds and nothing is sent.
    if (this.open) {
      const found = await this.#withdraw(this.open);
      if (this.approved) return undefined;
      if (found?.status !== 'Failed') return this.core.showMessage('PaymentRequestHolds');
    }
    const { token, ...asked } = { ...this.request, mobileNumber: this.mobileNumber };
    // He may have it although nobody hears so, and pay.
    const open = { ...asked, paymentResponse: '', paymentRequestID: '' };
    // Remembered without the token, and before the request goes out: if the app ends in between,
    // there is still something to ask about. The second `remember` below adds what the gateway
    // answered.
    await this.config.remember(open);
    const answer = await requestPayment(this.app, { ...asked, token });
    if (answer.ok) {
      this.open = { ...open, paymentResponse: answer.result, paymentRequestID: answer.paymentRequestID };
      try {
        await this.config.remember(this.open);
      } catch (error) {
        // After a restart nobody could ask about it: he is not to pay it.
        await this.#withdraw(this.open);
        throw error;
      }
      return this.#watch();
    }
    // A known refusal leaves nothing to withdraw. Without an answer the request counts as open, so
    // that the next `send` or `leave` withdraws it first.
    this.open = answer.isKnown ? undefined : open;
    return this.core.showMessage(answer.message);
  }

  #watch(): void {
    // There is one timer at most. If a withdrawal ends without a result while a #look is still
    // under way, both call this, and the later call replaces the timer of the earlier one.
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      // Nobody awaits the timer's callback, so a failure has to be reported from here.
      this.#look().catch((error) => this.core.messages.reportDefect(error));
    }, PAUSE);
  }

  async #look(): Promise<void> {
    const { open } = this;
    // Asking ends by not setting the timer again, once nothing is open or the dialog is no longer
    // among the panels.
    if (!open || !this.core.modalPanels.includes(this)) return;
    const found = await findConfirmed(this.app, open, this.request.token);
    // While the answer was on its way, the request may have been withdrawn, replaced or found
    // paid. An answer about the old object must not change the state of the new one.
    if (this.open !== open || this.approved) return;
    // Undefined means that no answer came, which shows the line about the connection. Any outcome,
    // even one that is not an approval, counts as heard.
    this.isHeard = found !== undefined;
    if (found?.status === 'Approved') this.approved = { status: 'approved', reply: found.reply };
    else this.#watch();
    this.core.redraw();
  }

  /** He may have confirmed it at the last moment. */
  async #withdraw(open: OpenRequest): Promise<PaymentOutcome> {
    // No new question starts during the withdrawal. Approved and Failed leave the timer off; after
    // any other result #watch starts it again, because the customer may still pay.
    clearTimeout(this.#timer);
    const found = await this.core.busy('Loading', () => withdrawRequest(this.app, open, this.request.token));
    if (found?.status === 'Approved') this.approved = { status: 'approved', reply: found.reply };
    else if (found?.status === 'Failed') this.open = undefined;
    else this.#watch();
    return found;
  }

  protected async leave(): Promise<void> {
    if (this.approved) return this.close(this.approved);
    // With nothing open there is nothing to withdraw, and the payment counts as failed, which
    // closes as refused.
    const found = this.open ? await this.#withdraw(this.open) : ({ status: 'Failed' } as const);
    // The withdrawal came too late and the customer has paid: the dialog stays, now showing the
    // payment, until it is continued.
    if (this.approved) return undefined;
    if (!found) {
      await this.core.showMessage('PaymentIsUnknown', [this.utils.moneyText(this.request.paymentAmount)]);
      // Closed without an outcome, because neither paid nor refused would be known to be true.
      return this.close();
    }
    this.close(
      found.status === 'NotExist' ? { status: 'notFound', reply: found.reply } : { status: 'refused' },
    );
  }

  onContinueButtonClick(): void {
    this.close(this.approved);
  }
}

function tamaraPaymentView(dialog: TamaraPaymentController): TemplateResult {
  const { approved, isHeard, mobileNumber, open } = dialog;
  // An approval is looked at first, since a withdrawal can find one for a request that never got
  // an ID. Without either, the number form stays.
  if (!approved && !open?.paymentRequestID)
    return gatewayRequestView(dialog, { question: dialog.text(own.toWhom), send: dialog.text(own.send) });
  // One status, so that its change is heard.
  return html`<div class="body"><div class="blank">
        ${icon(approved ? 'check' : 'phone')}${gatewayAmountView(dialog)}
        <div role="status">
          <h2>${dialog.text(approved ? own.verified : own.waiting)}</h2>
          <p>${approved ? dialog.text(own.verifiedSuccess) : code(mobileNumber)}</p>
          ${approved || isHeard ? nothing : html`<p>${dialog.text(own.silent)}</p>`}
        </div>
      </div></div>
    <footer class="foot">${approved ? continueKey(dialog) : waitingKeys(dialog)}</footer>`;
}

const continueKey = (dialog: TamaraPaymentController): TemplateResult =>
  html`<div class="acts" ${label({ tap: dialog.onContinueButtonClick })}>
    <button class="btn main" key="continue" submitButton>${dialog.text(own.continue)}</button>
  </div>`;

/**
 * Resend is not locked here as nothing expires: `send` withdraws the open request itself before it
 * asks again.
 */
const waitingKeys = (dialog: TamaraPaymentController): TemplateResult =>
  html`<div class="acts" ${label({ tap: dialog.onConfirmPaymentLabelTap })}>
    <button class="btn" key="cancel">${dialog.text('cancel')}</button>
    <button class="btn" key="resend">${dialog.text(own.resend)}</button>
  </div>`;

export default screen({
  type: 'tamarapaymentgateway',
  controller: TamaraPaymentController,
  view: tamaraPaymentView,
  titlebar: { title: own.title },
  coversApp: true,
});

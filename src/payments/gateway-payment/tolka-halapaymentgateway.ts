/** The customer is sent a code, and the salesman types it here. Then Hala takes the money. */
import { html, type TemplateResult } from 'lit';
import { messages, texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { VerificationField, verificationFieldView } from '../../ui/verification-field/VerificationField.ts';
import {
  type Confirmation,
  confirmPayment,
  type GatewayAnswer,
  requestPayment,
} from '../online/paymentGateway.ts';
import '../online/terminalMessages.ts';
import { GatewayPaymentController, gatewayAmountView, gatewayRequestView } from './GatewayPayment.ts';

declare global {
  interface Screens {
    'tolka-halapaymentgateway': HalaPaymentController;
  }
}

// Each entry gives English, Arabic and French in this order. The `.more` of
// PaymentCodeNotConfirmed is nothing but {0}, because #confirm puts the gateway's own reason
// there.
messages({
  PaymentCodeNotConfirmed: [
    'The payment was not confirmed',
    'لم تُؤكد عملية الدفع',
    "Le paiement n'a pas été confirmé",
  ],
  'PaymentCodeNotConfirmed.more': ['{0}', '{0}', '{0}'],
  PaymentCodeUnanswered: [
    'Nobody knows yet whether {0} was paid',
    'لم يتأكد بعد دفع مبلغ {0}',
    'On ne sait pas encore si {0} a été payé',
  ],
  'PaymentCodeUnanswered.more': [
    'Type the same code again. The customer is not charged twice.',
    'أدخل الرمز نفسه مرة أخرى. لن يُخصم المبلغ من العميل مرتين.',
    'Saisissez de nouveau le même code. Le client ne sera pas débité deux fois.',
  ],
});

const own = texts({
  title: ['Payment by phone', 'الدفع عبر الهاتف', 'Paiement par téléphone'],
  toWhom: [
    'The customer is sent a code. Which number?',
    'سيصل رمز إلى العميل. على أي رقم؟',
    'Le client reçoit un code. À quel numéro ?',
  ],
  send: ['Send the code', 'إرسال الرمز', 'Envoyer le code'],
  again: ['Send a new code', 'إرسال رمز جديد', 'Envoyer un autre code'],
  typeIt: [
    'Which code did the customer get?',
    'ما الرمز الذي وصل إلى العميل؟',
    'Quel code le client a-t-il reçu ?',
  ],
});

/**
 * Two steps share one dialog: `send` asks for a code, then `field` hands the complete code to
 * #confirm, which takes the money through #take. A code whose fate is open stays in #unanswered,
 * and it must be settled by #isAnswered before a different code or a new request may go out.
 */
class HalaPaymentController extends GatewayPaymentController {
  /** Takes the code, once one was sent. */
  field: VerificationField | undefined;
  /**
   * Set by the field's timeout and cleared by `send`. The view unlocks the resend key only while
   * it is true.
   */
  isExpired = false;

  /**
   * The last request that succeeded. #confirm reads it with `!`, which holds because `send` sets
   * it before it makes the field.
   */
  #requested: Extract<GatewayAnswer, { ok: true }> | undefined;
  /** What the gateway was asked to take the money with, while nobody has heard whether it did. */
  #unanswered: Confirmation | undefined;

  protected async send(): Promise<void> {
    // An unanswered code is tried again before a new one is asked for. If that ends the payment,
    // or brings silence once more, no new request goes out.
    if (!(await this.#isAnswered())) return;
    const asked = await requestPayment(this.app, { ...this.request, mobileNumber: this.mobileNumber });
    if (!asked.ok) return this.core.showMessage(asked.message);
    this.#requested = asked;
    this.isExpired = false;
    // A resend keeps the field and its callbacks. Only the first successful request makes one, and
    // with it the view moves on from the number form.
    if (this.field) return this.field.reset(true);
    this.field = new VerificationField(this, {
      complete: (code) => this.#confirm(code),
      timeout: () => {
        this.isExpired = true;
      },
    });
  }

  async #confirm(paymentOtp: string): Promise<void> {
    // The same code may be sent once more.
    if (this.#unanswered?.paymentOtp !== paymentOtp && !(await this.#isAnswered()))
      return this.field!.reset(false);
    const { paymentAmount, paymentGatewayID, paymentUrl } = this.request;
    const confirmation = {
      paymentUrl,
      paymentGatewayID,
      paymentAmount,
      paymentOtp,
      mobileNumber: this.mobileNumber,
      paymentResponse: this.#requested!.result,
      paymentRequestID: this.#requested!.paymentRequestID,
    };
    const { token: _, ...asked } = this.request;
    // The token is left out of what is remembered. This is awaited before the code goes out: if
    // remembering fails, no money is taken, and askGateway counts an attempt without a stored
    // confirmation as failed.
    await this.config.remember({ ...asked, ...confirmation });
    const answer = await this.#take(confirmation);
    // #take has already told of silence, and success has closed the dialog, so only a known
    // refusal is left to tell.
    if (!answer.ok && answer.isKnown)
      await this.core.showMessage('PaymentCodeNotConfirmed', [this.text(answer.message)]);
  }

  /** Ends the payment when the money was taken. Without an answer the code may be right: it is to be typed once more. */
  async #take(confirmation: Confirmation): Promise<GatewayAnswer> {
    // Set before the call, so that it still stands if confirmPayment throws or the salesman leaves
    // while it runs.
    this.#unanswered = confirmation;
    const answer = await confirmPayment(this.app, confirmation, this.request.token);
    if (!answer.ok && !answer.isKnown) {
      this.field!.reset(false);
      await this.core.showMessage('PaymentCodeUnanswered', [
        this.utils.moneyText(this.request.paymentAmount),
      ]);
      return answer;
    }
    this.#unanswered = undefined;
    this.field!.setVerified(answer.ok);
    if (answer.ok) this.close({ status: 'approved', reply: answer.result });
    return answer;
  }

  /** Another code is another payment: none is asked for before it is known that the last one took no money. */
  async #isAnswered(): Promise<boolean> {
    if (!this.#unanswered) return true;
    // Say 1234 went unanswered and 5678 is typed now: 1234 is sent again first. If it is refused,
    // this gives true and 5678 may go. If it is approved, #take has closed the dialog, and false
    // keeps 5678 from being sent.
    const answer = await this.#take(this.#unanswered);
    return !answer.ok && answer.isKnown;
  }

  protected leave(): void {
    this.field?.clearTimer();
    // Refused is reported only while no code is open. Otherwise the dialog closes without an
    // outcome, since the money may have been taken.
    this.close(this.#unanswered ? undefined : { status: 'refused' });
  }
}

function halaPaymentView(dialog: HalaPaymentController): TemplateResult {
  const { field, isExpired, mobileNumber } = dialog;
  if (!field)
    return gatewayRequestView(dialog, { question: dialog.text(own.toWhom), send: dialog.text(own.send) });
  return html`<div class="body"><div class="pack">
        ${gatewayAmountView(dialog)}<h2>${dialog.text(own.typeIt)}</h2><p class="quiet">${code(mobileNumber)}</p>
        ${verificationFieldView(field)}
      </div></div>
    <footer class="foot" ${label({ tap: dialog.onConfirmPaymentLabelTap })}><div class="acts">
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn" key="resend" ?disabled=${!isExpired}>${dialog.text(own.again)}</button>
    </div></footer>`;
}

export default screen({
  type: 'halapaymentgateway',
  controller: HalaPaymentController,
  view: halaPaymentView,
  titlebar: { title: own.title },
  coversApp: true,
});

/** The customer is sent a code, which tells him what it is for. Whoever types it here has him beside him. */
import { html, type TemplateResult } from 'lit';
import { messages, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { VerificationField, verificationFieldView } from '../../ui/verification-field/VerificationField.ts';

const own = texts({
  title: ['The customer confirms', 'تأكيد العميل', 'Le client confirme'],
  sentTo: [
    'He was sent a code. What does it say?',
    'أُرسل رمز إلى العميل. ما هو؟',
    'Un code lui a été envoyé. Quel est-il ?',
  ],
  again: ['Send a new code', 'إرسال رمز جديد', 'Envoyer un autre code'],
  without: ['Without a code', 'بدون رمز', 'Sans code'],
});

// The name CustomerCodeNotSent is what #send passes to showMessage, so the two must change
// together.
messages({
  CustomerCodeNotSent: ['The code could not be sent', 'تعذّر إرسال الرمز', "Le code n'a pas pu être envoyé"],
  'CustomerCodeNotSent.more': [
    'Try again, or ask a supervisor to allow it without a code.',
    'حاول مرة أخرى أو اطلب موافقة المشرف للمتابعة بدون رمز.',
    "Réessayez, ou demandez à un superviseur de l'autoriser sans code.",
  ],
});

interface CustomerCodeConfig {
  mobileNumber: string;
  CustomerID: number;
  /** What the customer reads with his code. */
  NotificationMessageBody: string;
  operation: string;
  voucherNumber: string;
  voucherValue: number;
  loyaltyPaymentValue: number;
}

/** "skipped": a supervisor is asked instead. */
type Answer = 'confirmed' | 'skipped';

/**
 * Sends a code to the customer's number and closes with "confirmed" once the typed code is
 * accepted. "skipped" and a close without an answer are different results: the first goes on
 * without a code, the second is a cancel.
 */
export class CustomerCodeController extends ScreenController<CustomerCodeConfig, Answer> {
  /**
   * Set in initPanel, before the first request is made; the view and the other methods rely on it.
   */
  field!: VerificationField;
  /** A new code can be sent. */
  isExpired = false;

  async initPanel(): Promise<void> {
    this.field = new VerificationField(this, {
      complete: (code) => this.#verify(code),
      timeout: () => {
        this.isExpired = true;
      },
    });
    // If the first sending fails, the button for a new code is enabled at once rather than after
    // the timeout, as there is no code to wait for.
    this.isExpired = !(await this.#send());
  }

  async #send(): Promise<boolean> {
    // The mobile number goes out as Username here and in #verify. Both take it from the config, so
    // a code is checked against the number it was sent to.
    const { mobileNumber: Username, NotificationMessageBody } = this.config;
    const sent = await this.sync.request('OtpRequest', { Username, NotificationMessageBody });
    // Not awaited, so the caller learns of the failure without waiting for the message to be dealt
    // with.
    if (!sent.ok) void this.core.showMessage('CustomerCodeNotSent');
    return sent.ok;
  }

  /**
   * There are three outcomes. An accepted code marks the field and closes the dialog; a refused
   * one marks the field and leaves the dialog open; any other failure says nothing about the code,
   * so the field is reset and the reason is shown.
   */
  async #verify(Password: string): Promise<void> {
    const { mobileNumber: Username } = this.config;
    const verified = await this.sync.request('OtpRequestVerification', { Username, Password });
    // Nobody has looked at the code: it is typed once more.
    if (!verified.ok && verified.reason !== 'refused') {
      // The code sent before still stands, hence false; true is passed only after a new one has
      // gone out.
      this.field.reset(false);
      return this.core.showMessage(verified.message, verified.params);
    }
    this.field.setVerified(verified.ok);
    if (verified.ok) this.close('confirmed');
  }

  async onResendLabelTap({ key }: KeyTap): Promise<void> {
    // The state changes only when the sending succeeded. After a failure isExpired stays true, and
    // the button can be tapped again.
    if (key === 'tryAgain' && (await this.#send())) {
      this.isExpired = false;
      this.field.reset(true);
    }
    if (key === 'skip') this.#leave('skipped');
    if (key === 'cancel') this.#leave();
  }

  #leave(answer?: Answer): void {
    // Stopped before closing, so that the timeout does not fire for a dialog that has been left.
    this.field.clearTimer();
    this.close(answer);
  }
}

const customerCodeView = (dialog: CustomerCodeController): TemplateResult => html`
  <div class="fields">
    <p>${dialog.text(own.sentTo)}</p>
    <p class="quiet">${code(dialog.config.mobileNumber)}<br /><bdi>${dialog.config.NotificationMessageBody}</bdi></p>
    ${verificationFieldView(dialog.field)}
  </div>
  <div class="acts" ${label({ tap: dialog.onResendLabelTap })}>
    <button class="btn" key="skip">${dialog.text(own.without)}</button>
    <button class="btn" key="tryAgain" ?disabled=${!dialog.isExpired}>${dialog.text(own.again)}</button>
  </div>`;

declare global {
  interface Screens {
    'sales-salesVoucherRequestVerificationOTP': CustomerCodeController;
  }
}

export default screen({
  type: 'salesVoucherRequestVerificationOTP',
  controller: CustomerCodeController,
  view: customerCodeView,
  titlebar: { title: own.title },
});

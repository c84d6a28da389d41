/** A technician who works elsewhere agrees to come to this customer: he reads a code to the salesman, who then moves him. */
import { html, nothing, type TemplateResult } from 'lit';
import { objectIn } from '../../base/encodings.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { VerificationField, verificationFieldView } from '../../ui/verification-field/VerificationField.ts';
import texts from './texts.ts';

/** As the loyalty service tells of him. */
export interface KnownTechnician {
  SystemUserID: string;
  SystemUserName: string | null;
  /**
   * Serves as the user name both when a code is sent and when it is checked, so the two requests
   * must use the same value.
   */
  MobileNumber: string;
  /** His customer as JSON. */
  ReferenceCustomerInfo: string | null;
}

/**
 * The token goes with each request of the dialog. It is handed in by whoever opens it and is not
 * renewed here.
 */
interface Config {
  technician: KnownTechnician;
  token: string;
}

/** The setting of the service with the message that carries a code. */
const MESSAGE = 13;

/**
 * Gives `true` to its opener only after the tap on `ok`, which is drawn once he has agreed. The
 * dialog moves nobody itself.
 */
class TransferFoilTechnicianController extends ScreenController<Config, true> {
  /**
   * Set at the end of `initPanel`, so it is still missing where the dialog refuses to open.
   */
  field!: VerificationField;
  /** A new code can be sent: this one has ended, or the service may have ended it after wrong ones. */
  mayAskAgain = false;
  /** He has read the right code. */
  hasAgreed = false;
  /**
   * Read once and kept, as each new code is sent with the same message.
   */
  #message: unknown;

  /**
   * The message is fetched first because `#send` puts it into its request. If either step fails
   * the dialog does not open, and the field for the code is made only once a code is on its way.
   */
  async initPanel(): Promise<unknown> {
    const { token } = this.config;
    const asked = { operation: 'Sync/GetSetting', params: [MESSAGE], token };
    const told = await this.core.busy('CheckMobileNumber', () => this.sync.eFoilRequest(asked));
    this.#message = told.ok ? (told.body as Record<string, unknown>)[MESSAGE] : undefined;
    if (!told.ok || !(await this.#send())) return this.refuse('invalidOperation');
    this.field = new VerificationField(this, {
      complete: (typed) => this.#verify(typed),
      timeout: () => {
        this.mayAskAgain = true;
      },
    });
    return undefined;
  }

  /**
   * Tells only whether it went well. At the start a failure refuses the dialog, while a failed
   * repetition shows a message and leaves it open.
   */
  async #send(): Promise<boolean> {
    const { technician, token } = this.config;
    const params = { Username: technician.MobileNumber, NotificationMessageBody: this.#message };
    return (await this.sync.eFoilRequest({ operation: 'Security/OtpRequest', params, token })).ok;
  }

  /**
   * Tells three outcomes apart: no answer at all, a refused code and the right one.
   */
  async #verify(Password: string): Promise<void> {
    const { technician, token } = this.config;
    const answer = await this.sync.eFoilRequest({
      operation: 'Security/OtpRequestVerification',
      params: { Username: technician.MobileNumber, Password },
      token,
    });
    // Nobody has looked at the code: it is typed once more.
    if (!answer.ok && answer.status === undefined) {
      // Empties the field for the same code. `mayAskAgain` stays as it was, since no code has been
      // refused.
      this.field.reset(false);
      return this.refuseField('verificationField', 'rewardUntold');
    }
    this.field.setVerified(answer.ok);
    this.hasAgreed = answer.ok;
    // Once allowed, a new code stays allowed: a time that ran out earlier is not forgotten by a
    // later answer.
    this.mayAskAgain ||= !answer.ok;
  }

  async onResendLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'cancel') this.close();
    if (key === 'ok') this.close(true);
    if (key !== 'tryAgain') return;
    if (!(await this.#send())) return this.core.showMessage('invalidOperation');
    // Comes after sending, so that the button remains usable when no new code went out.
    this.mayAskAgain = false;
    this.field.reset(true);
    this.focusField('verificationField');
  }

  onRemovePanel(): void {
    // Also runs where `initPanel` refused and there is no field, hence the `?.`.
    this.field?.clearTimer();
  }
}

function view(dialog: TransferFoilTechnicianController): TemplateResult {
  const { MobileNumber, ReferenceCustomerInfo, SystemUserName } = dialog.config.technician;
  // Without customer data the name is looked for in an empty object, and the line about where he
  // works is left out.
  const customer = dialog.lan(objectIn(ReferenceCustomerInfo ?? '') ?? {}, 'CustomerDesc');
  const { hasAgreed, mayAskAgain } = dialog;
  return html`<div class="fields">
      <p role="status">${dialog.text(hasAgreed ? texts.hasAgreed : texts.codeAsked, SystemUserName ?? '')}</p>
      <p class="quiet">${code(MobileNumber)}${customer ? html`<br />${dialog.text(texts.confirms, customer)}` : ''}</p>
      ${hasAgreed ? nothing : verificationFieldView(dialog.field)}
    </div>
    <div class="acts" ${label({ tap: dialog.onResendLabelTap })}>
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      ${
        hasAgreed
          ? html`<button class="btn main" key="ok" autofocus>${dialog.text(texts.move)}</button>`
          : html`<button class="btn" key="tryAgain" ?disabled=${!mayAskAgain}>${dialog.text(texts.again)}</button>`
      }
    </div>`;
}

declare global {
  interface Screens {
    'tolka-transferfoiltechnician': TransferFoilTechnicianController;
  }
}

export default screen({
  type: 'transferfoiltechnician',
  controller: TransferFoilTechnicianController,
  view,
  titlebar: { title: texts.transfer },
});

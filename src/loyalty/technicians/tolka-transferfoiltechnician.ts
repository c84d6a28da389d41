/** A technician who works elsewhere agrees to come to this customer: he reads a code to the salesman. */
import { html, type TemplateResult } from 'lit';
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
  MobileNumber: string;
  /** His customer as JSON. */
  ReferenceCustomerInfo: string | null;
}

interface Config {
  technician: KnownTechnician;
  token: string;
}

/** The setting of the service with the message that carries a code. */
const MESSAGE = 13;

class TransferFoilTechnicianController extends ScreenController<Config, true> {
  field!: VerificationField;
  isExpired = false;
  #message: unknown;

  async initPanel(): Promise<unknown> {
    const { token } = this.config;
    const asked = { operation: 'Sync/GetSetting', params: [MESSAGE], token };
    const told = await this.core.busy('CheckMobileNumber', () => this.sync.eFoilRequest(asked));
    this.#message = told.ok ? (told.body as Record<string, unknown>)[MESSAGE] : undefined;
    if (!told.ok || !(await this.#send())) return this.refuse('invalidOperation');
    this.field = new VerificationField(this, {
      complete: (typed) => this.#verify(typed),
      timeout: () => {
        this.isExpired = true;
      },
    });
    return undefined;
  }

  async #send(): Promise<boolean> {
    const { technician, token } = this.config;
    const params = { Username: technician.MobileNumber, NotificationMessageBody: this.#message };
    return (await this.sync.eFoilRequest({ operation: 'Security/OtpRequest', params, token })).ok;
  }

  /** The service ends a code after a few wrong ones. */
  async #verify(Password: string): Promise<void> {
    const { technician, token } = this.config;
    const params = { Username: technician.MobileNumber, Password };
    const { ok } = await this.sync.eFoilRequest({
      operation: 'Security/OtpRequestVerification',
      params,
      token,
    });
    this.field.setVerified(ok);
    if (ok) this.close(true);
  }

  async onResendLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'cancel') this.close();
    if (key !== 'tryAgain') return;
    if (!(await this.#send())) return this.core.showMessage('invalidOperation');
    this.isExpired = false;
    this.field.reset(true);
  }

  onRemovePanel(): void {
    this.field?.clearTimer();
  }
}

function view(dialog: TransferFoilTechnicianController): TemplateResult {
  const { MobileNumber, ReferenceCustomerInfo, SystemUserName } = dialog.config.technician;
  const customer = dialog.lan(objectIn(ReferenceCustomerInfo ?? '') ?? {}, 'CustomerDesc');
  return html`<div class="fields">
      <p>${dialog.text(texts.codeAsked, SystemUserName ?? '')}</p>
      <p class="quiet">${code(MobileNumber)}${customer ? html`<br />${dialog.text(texts.confirms, customer)}` : ''}</p>
      ${verificationFieldView(dialog.field)}
    </div>
    <div class="acts" ${label({ tap: dialog.onResendLabelTap })}>
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn" key="tryAgain">${dialog.text(texts.again)}</button>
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

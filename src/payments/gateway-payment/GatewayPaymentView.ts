/** First the customer's phone number is asked for, then the code that was sent there. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { tick } from '../../kit/parts.ts';
import { verificationFieldView } from '../../ui/verification-field/VerificationField.ts';
import { GatewayPaymentController } from './GatewayPaymentController.ts';

/**
 * The first three texts below the title belong to the step that asks for the number, the last two
 * to the step that asks for the code.
 */
const own = texts({
  title: ['Payment by phone', 'الدفع عبر الهاتف', 'Paiement par téléphone'],
  toWhom: [
    'The customer is sent a code. Which number?',
    'سيصل رمز إلى العميل. على أي رقم؟',
    'Le client reçoit un code. À quel numéro ?',
  ],
  mobileNumber: ['Mobile number', 'رقم الجوال', 'Numéro de mobile'],
  send: ['Send the code', 'إرسال الرمز', 'Envoyer le code'],
  again: ['Send a new code', 'إرسال رمز جديد', 'Envoyer un autre code'],
  typeIt: [
    'Which code did the customer get?',
    'ما الرمز الذي وصل إلى العميل؟',
    'Quel code le client a-t-il reçu ?',
  ],
});

/**
 * The controller's field decides the step: it is undefined until a first request has succeeded,
 * and is kept from then on. So a failed first request leaves the number on screen to be corrected,
 * while a later resend stays with the code.
 */
function gatewayPaymentView(dialog: GatewayPaymentController): TemplateResult {
  const { core, field, mobileNumber, mobiles, request, utils } = dialog;
  const amount = html`<div class="figure hero"><span></span>${num(utils.moneyText(request.paymentAmount), core.getSetting('CurrencySymbol', ''))}</div>`;
  // Used in both steps. The tap ends in the controller's #leave, which reports a refusal only if
  // no confirmation is still without an answer.
  const leave = html`<button class="btn" key="cancel">${dialog.text('cancel')}</button>`;
  // No input handler is bound here, as the number can no longer be changed. The resend button runs
  // the same request as the first sending and is enabled once the code has timed out.
  if (field)
    return html`<div class="body"><div class="pack">
          ${amount}<h2>${dialog.text(own.typeIt)}</h2><p class="quiet">${code(mobileNumber)}</p>
          ${verificationFieldView(field)}
        </div></div>
      <footer class="foot" ${label({ tap: dialog.onConfirmPaymentLabelTap })}><div class="acts">
        ${leave}<button class="btn" key="resend" ?disabled=${!dialog.isExpired}>${dialog.text(own.again)}</button>
      </div></footer>`;
  // The list and the input share mobileNumber. Tapping a row fills the input, and typing a number
  // that equals a listed one marks its row. The first known number is chosen at the start; without
  // any, the list and the input are empty and the number has to be typed.
  return html`<div class="body">
      <div class="pack">${amount}<h2>${dialog.text(own.toWhom)}</h2></div>
      ${list({
        rows: mobiles,
        row: ({ number }) => html`<button class="row" key="mobile" aria-pressed=${number === mobileNumber}>
          ${tick(number === mobileNumber)}<span class="name">${code(number)}</span>
        </button>`,
        tap: dialog.onPaymentListItemTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: dialog.onConfirmPaymentLabelTap, input: dialog.onConfirmPaymentLabelChange })}>
      <label class="field">${dialog.text(own.mobileNumber)}
        <span class="entry"><input key="mobileNumber" type="tel" inputmode="tel" autocomplete="off" .value=${mobileNumber} /></span>
      </label>
      <div class="acts">${leave}<button class="btn main" key="request" submitButton>${dialog.text(own.send)}</button></div>
    </footer>`;
}

/** Declares the screen of a gateway. All look alike. */
export const gatewayPaymentScreen = (type: string) =>
  screen({
    type,
    controller: GatewayPaymentController,
    view: gatewayPaymentView,
    titlebar: { title: own.title },
    coversApp: true,
  });

/** The device's own right to make e-invoices: a code from the tax authority makes it one of its terminals. */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { ZatcaCertificateRequestController } from './CertificateRequestController.ts';
import texts from './texts.ts';

type Screen = ZatcaCertificateRequestController;

/**
 * Without a form, which is the case until a line of business is chosen, only the choice of a line
 * and a hint are drawn, and no button to register.
 */
function certificateRequestView(screen: Screen): TemplateResult {
  const { form, isRegistered, lines } = screen;
  // The same handlers go on the form and on the foot, because the main button stands outside the
  // form element. Input is listened to only once there is a form to take it.
  const on = label({ tap: screen.onCertificateRequestLabelTap, ...(form && { input: form.onChange }) });
  const state = isRegistered
    ? html`<p class="state">${icon('check')}${screen.text(texts.isRegistered)}</p>`
    : html`<p class="state warn">${icon('warn')}${screen.text(texts.isNotRegistered)}</p>`;
  // The key decides the request: 'Renew' asks for a new certificate for the same terminal, 'Ok'
  // adds a terminal.
  return html`<form class="body pack" ${on}>
      ${lines.length > 0 ? lineField(screen) : nothing}
      ${
        form
          ? html`${state}<p class="quiet">${screen.text(isRegistered ? texts.whenRenewed : texts.whence)}</p>${formFields(form)}`
          : blank('list', screen.text(texts.eachLine))
      }
    </form>
    ${
      form
        ? html`<div class="foot" ${on}><button class="btn main" key=${isRegistered ? 'Renew' : 'Ok'}>
            ${screen.text(isRegistered ? texts.renew : texts.register)}
          </button></div>`
        : nothing
    }`;
}

/**
 * Drawn only where the controller has loaded lines. The button has type="button" because it stands
 * inside the form, where a plain one would submit it; its key 'LOB' opens the list.
 */
const lineField = (screen: Screen): TemplateResult => {
  const { line } = screen;
  return html`<div class="fields"><div class="field">${screen.text(texts.lineOfBusiness)}
    <button type="button" class="entry" key="LOB" aria-haspopup="dialog">
      ${line ? screen.lan(line, 'LOBDesc') : screen.text(texts.chooseLine)}
    </button>
  </div></div>`;
};

declare global {
  interface Screens {
    'tolka-zatcacertificaterequest': ZatcaCertificateRequestController;
  }
}

export default screen({
  type: 'zatcacertificaterequest',
  controller: ZatcaCertificateRequestController,
  view: certificateRequestView,
  titlebar: { title: texts.title },
});

/**
 * The dialog in which a supervisor approves a restricted operation. So far it says what is demanded and that nothing goes
 * on without him: no approval can be given here yet.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import type { Approval, ApprovalDetails } from './approval.ts';
import texts from './texts.ts';

export class AccessCardController extends ScreenController<
  ApprovalDetails & { ACTransCode: string },
  Approval
> {
  onAccessCardLabelTap(): void {
    this.close();
  }
}

function accessCardView(dialog: AccessCardController): TemplateResult {
  const { ACTransCode, messageCode = ACTransCode, messageParams = [] } = dialog.config;
  const more = dialog.core.locale.getMore(messageCode, messageParams);
  return html`<h2><span role="alert">${dialog.text(messageCode, ...messageParams)}</span></h2>
    ${more ? html`<p class="lines">${more}</p>` : nothing}
    <p class="lines">${icon('lock')} ${dialog.text(texts.needsApproval)}</p>
    <div class="acts" ${label({ tap: dialog.onAccessCardLabelTap })}>
      <button class="btn main" key="cancel">${dialog.text('OK')}</button>
    </div>`;
}

declare global {
  interface Screens {
    'tolka-accesscard': AccessCardController;
  }
}

export default screen({ type: 'accesscard', controller: AccessCardController, view: accessCardView });

import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { Form } from '../../ui/form/Form.ts';
import { formActs, formFields } from '../../ui/form/formFields.ts';
import { localNumber } from './mobileNumbers.ts';
import { TechnicianRegistrationController as Screen } from './TechnicianRegistrationController.ts';
import type { TechnicianValues } from './technicians.ts';
import texts from './texts.ts';

const view = (screen: Screen): TemplateResult =>
  screen.editor.form ? technicianPage(screen, screen.editor.form) : listPage(screen);

function listPage(screen: Screen): TemplateResult {
  return html`<div class="body">
      ${list({
        store: screen.customerUser,
        key: ({ ReferenceUserID }) => ReferenceUserID,
        tap: screen.onStaffManagementListItemTap,
        row: (technician) => row(screen, technician),
        blank: screen.searchtext
          ? blank('search', screen.text('nothingFound'))
          : blank('user', screen.text(texts.none), screen.text(texts.noneHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onStaffManagementBottomLabelTap })}>
      <button class="btn main" key="New">${icon('addUser')}${screen.text(texts.newOne)}</button>
    </footer>`;
}

function row(screen: Screen, technician: CustomerUser): TemplateResult {
  const standing = screen.verifications?.get(technician.ReferenceUserID);
  const isDone = standing === 'verified' || standing === 'pending';
  return html`<button class="row ${technician.UserIsHold ? 'past' : ''}" key="technician">
      ${icon('user', 'lead')}
      <span class="name">${marked(screen.lan(technician, 'UserName'), screen.searchtext)}</span>
      <span class="meta">
        <span>${code(localNumber(technician.UserMobileNumber, screen.format))}</span>
        ${standing ? html`<span class="state ${standing === 'verified' ? '' : 'warn'}">${screen.text(texts[standing])}</span>` : nothing}
      </span>
    </button>
    ${
      standing
        ? html`<div class="chips under">
            <button class="chip" key=${isDone ? 'Withdraw' : 'Verify'}>${screen.text(isDone ? texts.withdraw : texts.verify)}</button>
          </div>`
        : nothing
    }`;
}

function technicianPage(screen: Screen, form: Form<TechnicianValues>): TemplateResult {
  const { editor } = screen;
  const hasPicture = form.values.CustomerUserPictureId !== null;
  const tap = screen.onStaffInfoLabelTap;
  return html`<div class="body" ${label({ tap, input: editor.onChange, change: editor.onChange })}>
      <div class="pack">${formFields(form)}</div>
      <div class="chips">
        <button type="button" class="chip" key="TakePicture">${icon('camera')}${screen.text(hasPicture ? texts.newPicture : texts.takePicture)}</button>
        ${hasPicture ? html`<button type="button" class="chip" key="dropPicture">${screen.text(texts.dropPicture)}</button>` : nothing}
      </div>
    </div>
    <footer class="foot" ${label({ tap })}>${formActs(screen, screen.text(texts.save), { ok: 'save' })}</footer>`;
}

declare global {
  interface Screens {
    'foil-technicianregistration': Screen;
  }
}

export default screen({
  type: 'technicianregistration',
  controller: Screen,
  view,
  enableRuntime: true,
  titlebar: { title: texts.title, option2: 'titlebarSearch', isForVisit: true },
});

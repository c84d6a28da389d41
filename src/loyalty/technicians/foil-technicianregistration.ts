/*
 * Draws the technicians as a list, or the form of one of them in its place while the controller's
 * editor holds a form. The functions keep nothing themselves: they read the controller, and taps
 * return to its handlers by the `key` of the tapped element. A row combines the stored technician
 * with his picture and his standing at the loyalty service, which decides the button below it. The
 * default export ties view, controller and title bar together as a screen.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, initials, offlineStrip } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { Form } from '../../ui/form/Form.ts';
import { formActs, formFields } from '../../ui/form/formFields.ts';
import { localNumber } from './mobileNumbers.ts';
import { TechnicianRegistrationController as Screen } from './TechnicianRegistrationController.ts';
import type { TechnicianValues } from './technicians.ts';
import texts from './texts.ts';

/**
 * The form itself is the switch. There is no separate flag for the page, so the list returns as
 * soon as the editor has no form.
 */
const view = (screen: Screen): TemplateResult =>
  screen.editor.form ? technicianPage(screen, screen.editor.form) : listPage(screen);

/**
 * Without the service the strip stands above the list and does not replace it, so technicians can
 * still be opened. An empty list says "nothing found" during a search and invites to register
 * somebody otherwise.
 */
function listPage(screen: Screen): TemplateResult {
  return html`<div class="body" ${label({ tap: screen.onStaffManagementHeaderLabelTap })}>
      ${
        screen.isOffline
          ? offlineStrip(
              screen.text(texts.offline),
              screen.text(texts.offlineHint),
              html`<button class="btn" key="Refresh">${screen.text(texts.tryAgain)}</button>`,
            )
          : nothing
      }
      ${list({
        store: screen.customerUser,
        key: ({ CustomerUserID }) => CustomerUserID,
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

/**
 * The button for verification follows the row instead of standing in it, as HTML allows no button
 * inside another. Where `verificationOf` gives nothing, both the standing and this button are left
 * out.
 */
function row(screen: Screen, technician: CustomerUser): TemplateResult {
  const standing = screen.verificationOf(technician);
  // A pending request can be withdrawn just like a verification. `isOld` and `unverified` offer
  // Verify instead.
  const isDone = standing === 'verified' || standing === 'pending';
  const name = screen.lan(technician, 'UserName');
  const picture = screen.pictures.addressOf(technician.CustomerUserPictureId);
  const isHold = technician.UserIsHold === 1;
  return html`<button class="row ${isHold ? 'past' : ''}" key="technician">
      <span class="lead thumb" aria-hidden="true">${face(picture, initials(name))}</span>
      <span class="name">${marked(name, screen.searchtext)}</span>
      <span class="meta">
        <span>${code(localNumber(technician.UserMobileNumber, screen.format))}${isHold ? html` · ${screen.text(texts.isHold)}` : nothing}</span>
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

/** His picture, or what stands for it. */
const face = (picture: string | undefined, instead: unknown): TemplateResult =>
  picture ? html`<img class="photo" alt="" src=${picture} />` : html`<b>${instead}</b>`;

function technicianPage(screen: Screen, form: Form<TechnicianValues>): TemplateResult {
  const { editor } = screen;
  // Taken from the form and not from the stored technician, so a new or removed picture shows
  // before it is saved. The words beside it go by the id, and the camera stands in while that id
  // has no address yet.
  const { CustomerUserPictureId } = form.values;
  const picture = screen.pictures.addressOf(CustomerUserPictureId);
  const tap = screen.onStaffInfoLabelTap;
  // Both events lead to the same handler, so the form follows typing as well as fields that report
  // only a finished change.
  return html`<div class="body" ${label({ tap, input: editor.onChange, change: editor.onChange })}>
      <div class="pack">${formFields(form)}</div>
      <button type="button" class="row" key="TakePicture" aria-haspopup="listbox">
        <span class="lead thumb" aria-hidden="true">${face(picture, icon('camera'))}</span>
        <span class="name">${screen.text(CustomerUserPictureId ? texts.picture : texts.addPicture)}</span>
        ${CustomerUserPictureId ? html`<span class="meta">${screen.text(texts.pictureHint)}</span>` : nothing}
      </button>
    </div>
    <footer class="foot" ${label({ tap })}>${formActs(screen, screen.text(texts.save), { ok: 'save' })}</footer>`;
}

/**
 * Adds the name under which the screen is opened to the shared `Screens` type, together with its
 * controller.
 */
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

/** What is installed, for whom, and whose it is. */
import { html, type TemplateResult } from 'lit';
import type { Company, Owner } from '../../data/tables/owner.ts';
import { code } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import { companyLogo } from '../login/face.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import { newVersionStrip } from '../update/newVersionStrip.ts';
import texts from './texts.ts';

export class AboutController extends ScreenController {
  /**
   * Undefined until the transaction has read it, and for good if that fails, so the view has to
   * draw without it.
   */
  company: Company | undefined;
  owner: Owner | undefined;

  /** Shows at once. What cannot be read is left out. */
  initPanel(): void {
    this.run(() =>
      this.data.transaction(async (tx) => {
        // Assigned before the owner is read: if that second read fails, the name and logo of the
        // company still show.
        this.company = await this.tolka.getCompany(tx);
        this.owner = await this.tolka.getOwner(tx);
      }),
    );
  }
}

/** Draws on a phone the face of the company, as at the sign-in; beside a wide screen the same in a few lines. */
function aboutView(about: AboutController): TemplateResult {
  const { company, core, owner } = about;
  // Until the company is known, the type of the app stands in for its name.
  const name = company ? about.lan(company, 'CompanyDesc') : core.hhType;
  const logo = companyLogo(company?.CompanyLogo);
  // Stays undefined without an owner, and lit draws nothing for that.
  const forWhom = owner && html`<p>${about.lan(owner, 'OwnerDesc')} · ${code(owner.OwnerRefNo)}</p>`;
  const rights = html`<p class="quiet">© ${core.getDate().getFullYear()} ${name}</p>`;
  // The same controller serves as screen and as dialog; only its place among the open dialogs
  // tells which it is now.
  if (core.modalPanels.includes(about))
    return html`${newVersionStrip(about)}${logo}<h2>${name}</h2>${forWhom}${facts(about)}${rights}`;
  return html`<div class="body face">${logo}<div><h1>${name}</h1>${forWhom}</div></div>
    <footer class="foot">${newVersionStrip(about)}${facts(about)}${rights}</footer>`;
}

function facts(about: AboutController): TemplateResult {
  const { core } = about;
  // The const assertion keeps each row a pair of text and value. As plain arrays, both halves
  // would have the mixed type of the two, and neither would fit its call below.
  const all = [
    [texts.app, core.hhType],
    [texts.version, core.hhVersion],
    [texts.build, core.hhBuild],
    [texts.package, core.AppPackageVersionNumber],
  ] as const;
  return html`<dl class="facts">${all.map(([name, value]) => fact(about.text(name), code(value)))}</dl>`;
}

declare global {
  interface Screens {
    'core-about': AboutController;
  }
}

export default screen({
  type: 'about',
  controller: AboutController,
  view: aboutView,
  titlebar: { title: texts.title },
});

/** Draws the login: the company's face, and below it, in the thumb's reach, the language, the user and his password. */
import { html, nothing, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { companyLogo, languageTabs, scenesBehind } from './face.ts';
import type { LoginController } from './LoginController.ts';
import texts from './texts.ts';

/** The letters from which on a name takes more than two lines in the size of the others. */
const LONG_NAME = 30;

/**
 * The `key` of a button is the name others know it by: the help in core-login.ts goes by
 * `userName` and `Refresh`, and the tests tap by it. The focus is led by `autofocus`: on the name
 * button until a user is chosen, then on the password. `keyed` makes a new input whenever HHUserID
 * changes. Focus serves an element only once, so with the same input a second choice of user would
 * not bring the focus back to the password.
 */
export function loginView(screen: LoginController): TemplateResult {
  // While nobody is chosen `userRecord` has to be undefined, not null: with null the name button
  // and the password would both ask for the focus.
  const { core, owner, company, userRecord, utils } = screen;
  const lastSync = core.getSetting('lastSync');
  // Without a company the heading shows `core.hhType`. The length decides the class: a name of 30
  // characters keeps the usual size, one of 31 gets `long`.
  const name = company ? screen.lan(company, 'CompanyDesc') : core.hhType;
  return html`
    <div class="body face" ${label({ tap: screen.onLoginLabelTap, swipe: screen.onLoginBackgroundLabelSwipe })}>
      ${screen.hasPictures ? scenesBehind(screen.defaultImg) : nothing}
      ${companyLogo(company?.CompanyLogo)}
      <button class="tool" key="help" aria-label=${screen.text(texts.help)}>${icon('help')}</button>
      <div>
        <h1 class=${name.length > LONG_NAME ? 'long' : ''}>${name}</h1>
        ${owner ? html`<p class="if-room">${screen.lan(owner, 'OwnerDesc')} · <bdi>${owner.OwnerRefNo}</bdi></p>` : nothing}
        ${lastSync ? html`<p class="if-room">${screen.text('lastSync', utils.getTimeStamp(lastSync))}</p>` : nothing}
        <p class="if-room">${screen.text(texts.version, core.hhBuild)} · © ${core.getDate().getFullYear()}</p>
      </div>
    </div>
    <form class="foot" ${label({ tap: screen.onLoginLabelTap, input: screen.onLoginLabelChange })}>
      ${languageTabs(screen)}
      <div class="field">
        <span id="login-user">${screen.text(texts.user)}</span>
        <span class="entry">
          <button type="button" class=${userRecord ? '' : 'none'} key="userName" id="login-name" ?autofocus=${!userRecord}
            aria-labelledby="login-user login-name" aria-haspopup="listbox">
            ${userRecord ? screen.lan(userRecord, 'HHUserDesc') : screen.text(texts.chooseUser)}
          </button>
          <button type="button" class="tool" key="Refresh" aria-label=${screen.text(texts.refreshUsers)}
            title=${screen.text(texts.refreshUsers)}>${icon('sync')}</button>
        </span>
      </div>
      <label class="field">
        ${screen.text(texts.password)}
        <span class="entry">
          ${keyed(
            userRecord?.HHUserID, // who has just said who he is goes on here
            html`<input key="password" type=${screen.isPasswordShown ? 'text' : 'password'} autocomplete="current-password"
              autocapitalize="none" spellcheck="false" ?autofocus=${userRecord !== undefined} .value=${screen.hhUserPassword} />`,
          )}
          <button type="button" class="tool" key="showPassword" aria-label=${screen.text(texts.showPassword)}
            aria-pressed=${screen.isPasswordShown}>${icon('eye')}</button>
        </span>
      </label>
      <button class="btn main" key="login" submitButton>${screen.text(texts.login)}</button>
    </form>`;
}

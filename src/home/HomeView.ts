/** Draws the home screen: what was sent, where the day stands, and below it what can be done now. */
import { html, nothing, type TemplateResult } from 'lit';
import { menuIcon } from '../core/menu/menuIcons.ts';
import { icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import type { HomeController } from './HomeController.ts';
import texts from './texts.ts';

const LEVELS = [
  ['home', texts.atCompany],
  ['truck', texts.onTheRoad],
  ['store', texts.atCustomer],
] as const;

export function homeView(home: HomeController): TemplateResult {
  const { menu, nextStep } = home;
  return html`
    ${syncStrip(home)}
    <div class="body">
      ${
        menu.HHUser
          ? html`<div class="pack">
              <div class="figure"><span>${home.text(texts.signedIn)}</span><b style="font: 700 var(--t-figure)">${home.lan(menu.HHUser, 'HHUserDesc')}</b></div>
            </div>`
          : nothing
      }
      <ol>
        ${LEVELS.map(([name, text], index) => {
          const isHere = index + 1 === menu.menuLevel;
          return html`<li class="row ${isHere ? 'on' : 'past'}" aria-current=${isHere ? 'step' : nothing}>
            ${icon(name, 'lead')}<span class="name">${home.text(text)}</span>
          </li>`;
        })}
      </ol>
    </div>
    <footer class="foot" ${label({ tap: home.onHomeLabelTap })}>
      <div class="tiles">
        ${home.entries
          .filter((entry) => entry !== nextStep)
          .map(
            (entry) =>
              html`<button class="key" key=${entry.MenuCode}>${icon(menuIcon(entry))}${home.lan(entry, 'Menu')}</button>`,
          )}
      </div>
      ${nextStep ? html`<button class="btn main" key=${nextStep.MenuCode}>${home.lan(nextStep, 'Menu')}</button>` : nothing}
    </footer>`;
}

function syncStrip(home: HomeController): TemplateResult {
  const { core, utils, waiting } = home;
  const lastSync = core.getSetting('lastSync');
  return html`<div class="strip ${waiting > 0 ? 'warn' : ''}">
    ${icon(waiting > 0 ? 'up' : 'check')}
    <span>
      <b>${waiting > 0 ? home.text(texts.waiting, waiting) : home.text(texts.allSent)}</b>
      ${lastSync ? html`<small>${home.text(texts.lastSync, utils.getTimeStamp(lastSync))}</small>` : nothing}
    </span>
  </div>`;
}

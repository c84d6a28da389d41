/** The title bar at the head of a screen: where you are and how you go back, then the rare options, the menu last. */
import { html, nothing, type TemplateResult } from 'lit';
import { until } from 'lit/directives/until.js';
import { type IconName, icon } from '../../kit/icon.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { Search, TitlebarButton } from '../screens/TitlebarState.ts';
import type { findings } from './findings.ts';

/** The icons of the keys that many screens have. A screen names those of its own in its title bar. */
const ICONS: Record<string, IconName> = {
  options: 'menu',
  titlebarSearch: 'search',
  search: 'search',
  barcode: 'scan',
  filter: 'search',
  smartFilter: 'filter',
  print: 'print',
  refresh: 'sync',
  attachment: 'attach',
};

/**
 * A hidden title bar wins over everything, even a running search. The search field replaces the
 * bar only on the screen that the search belongs to; other screens drawn at the same time keep
 * their title.
 */
export function titlebarView(screen: ScreenController): TemplateResult | typeof nothing {
  const { titlebar } = screen.core.screens;
  if (screen.titlebar?.hideTitlebar) return nothing;
  if (titlebar.search?.screen === screen) return searchView(screen, titlebar.search);
  const title = titlebar.title(screen);
  // The customer's name is only the default: a screen for a visit that sets its own subtitle, even
  // an empty one, does not get it.
  const { hideBackCls, isForVisit, subtitle = isForVisit && visitedCustomer(screen) } = screen.titlebar ?? {};
  const lines = html`${title} ${subtitle ? html`<small>${subtitle}</small>` : nothing}`;
  // Missing parts are dropped before joining, so a screen without a subtitle is read out as 'Back,
  // Orders', with no comma left at the end.
  const name = [screen.text('back'), title, subtitle].filter(Boolean).join(', ');
  const back = (): void => screen.run(() => titlebar.onBackButtonTap(screen));
  // A total takes the place of the buttons. When this is undefined or null, the `??` below falls
  // back to the buttons.
  const total = screen.dialogInFoot && screen.titlebarTotal?.();
  return html`<header class="bar">
    ${
      titlebar.hasBack(screen)
        ? html`<h1><button class="where" key="backButton" aria-label=${name} @click=${back}>
            ${hideBackCls ? nothing : icon('back')}<span class="title">${lines}</span>
          </button></h1>`
        : html`<h1 class="title">${lines}</h1>`
    }
    ${total ?? titlebar.buttons(screen).map((button) => buttonView(screen, button))}
  </header>`;
}

/**
 * Reads the names rather than `CustomerRecord`, because they are there even for a customer who is
 * out of use. Between visits the empty string makes the caller leave out the second line.
 */
function visitedCustomer(screen: ScreenController): string {
  const { VisitedCustomer } = screen.menu;
  return VisitedCustomer ? screen.lan(VisitedCustomer, 'CustomerDesc') : '';
}

function buttonView(screen: ScreenController, { key, label, badge }: TitlebarButton): TemplateResult {
  const tap = (): void => screen.run(() => screen.core.screens.titlebar.onButtonTap(screen, key));
  // The screen's own icon comes before the shared one. A key with neither shows its label as text.
  const name = screen.titlebar?.icons?.[key] ?? ICONS[key];
  // Only undefined means no badge, so a count of 0 is still drawn and spoken. A label 'Messages'
  // with badge 3 is read as 'Messages 3'.
  const spoken = badge === undefined ? label : `${label} ${badge}`;
  return html`<button class="tool" key=${key} aria-label=${spoken} title=${label} @click=${tap}>
    ${name ? icon(name) : label}${badge === undefined ? nothing : html`<b>${badge}</b>`}
  </button>`;
}

function searchView(screen: ScreenController, { text, hits }: Search): TemplateResult {
  const { titlebar } = screen.core.screens;
  const type = (event: Event): void =>
    screen.run(() => titlebar.onSearchChange((event.target as HTMLInputElement).value));
  // The text is bound as a property, because the attribute no longer changes what a field shows
  // once the user has typed in it. `until` has no placeholder here, so the findings stay empty
  // until their promise resolves.
  return html`<h1 class="spoken">${titlebar.title(screen)}</h1>
    <search class="bar entry on">
      ${icon('search')}
      <input type="search" key="searchField" autofocus .value=${text} placeholder=${screen.text('titlebarSearch')}
        aria-label=${screen.text('titlebarSearch')} @input=${type} />
      <button key="searchCancelButton" @click=${() => titlebar.endSearch()}>${screen.text('cancel')}</button>
    </search>
    ${hits ? html`<div class="findings">${until(found(screen, text, hits))}</div>` : nothing}`;
}

/**
 * The module is loaded only when there are hits to show, and later calls get the same loaded
 * module. The import at the top is of types alone and loads nothing.
 */
const found = async (...search: Parameters<typeof findings>): Promise<unknown> =>
  (await import('./findings.ts')).findings(...search);

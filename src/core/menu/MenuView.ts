/** Draws the side menu: who works here, the entries with what is done and what is locked, and the tabs in the thumb's reach. */
import { html, nothing, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import { live } from 'lit/directives/live.js';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { tabs } from '../../kit/parts.ts';
import type { MenuController } from './MenuController.ts';
import { childrenOf, isFolder, type MenuEntry, MenuState, requiredEntry } from './menuEntries.ts';
import { menuIcon } from './menuIcons.ts';
import texts from './texts.ts';

/** The keys of the tabs, by their `MenuType`. */
const TABS = ['menu', 'extra', 'setting'] as const;

/**
 * Takes its rows from the menu store at two widths: menuStore.rows decides what is drawn, while
 * folder counts and the names of required entries come from menuStore.allRows, which does not
 * depend on what is drawn.
 */
export function menuView(menu: MenuController): TemplateResult {
  const { HHUser, CompanyData, VisitedCustomer } = menu;
  const company = CompanyData ? menu.lan(CompanyData, 'CompanyDesc') : '';
  const user = HHUser ? menu.lan(HHUser, 'HHUserDesc') : '';
  // Without a visited customer the small line names the company, but only beneath a user's name.
  // When there is no user the company is itself the title, and the empty user text keeps it from
  // standing there twice.
  const place = VisitedCustomer ? menu.lan(VisitedCustomer, 'CustomerDesc') : user && company;
  // Only the top of the tree is picked here; folderView finds the rest by parent id. A row whose
  // folder is not among the rows is therefore drawn nowhere.
  const entries = menu.menuStore.rows.filter(({ ParentMenuId }) => ParentMenuId === 0);
  return html`<nav class="menu" aria-label=${menu.text(texts.operations)} tabindex="-1">
    <header class="bar">
      <b class="title">${user || company}${place ? html`<small>${place}</small>` : nothing}</b>
      <button class="tool" key="closeMenu" aria-label=${menu.text(texts.closeMenu)} @click=${() => menu.setMenuWidth(0)}>
        ${icon('close')}
      </button>
    </header>
    ${keyed(
      `${menu.menuLevel} ${menu.MenuType}`, // another list begins at its top
      html`<div class="body">
        ${entries.map((entry) => entryView(menu, entry))}
        ${entries.length === 0 ? html`<p class="row past"><span class="name">${menu.text(texts.nothingHere)}</span></p>` : nothing}
      </div>`,
    )}
    <footer class="foot" ${label({ tap: menu.onMenuLabelTap })}>
      <div class="acts">
        <button class="btn" key="BreakTime">${menu.text(texts.BreakTime)}</button>
        <button class="btn" key="logoutButton">${menu.text(texts.logoutButton)}</button>
      </div>
      ${tabs(
        menu.text(texts.operations),
        TABS[menu.MenuType] ?? '',
        TABS.map((key) => ({ key, text: menu.text(texts[key]) })),
      )}
    </footer>
  </nav>`;
}

/**
 * Calls folderView, which calls back for its children, so folders nest as deep as the rows do.
 */
const entryView = (menu: MenuController, entry: MenuEntry): TemplateResult =>
  isFolder(entry) ? folderView(menu, entry) : operationView(menu, entry);

const tapOn = (menu: MenuController, entry: MenuEntry) => (): void =>
  menu.run(() => menu.onMenuListItemTap(entry));

/**
 * The children among the shown rows decide whether the folder stands open. The count uses
 * childrenOf on all rows instead, so a closed folder still tells how much it holds.
 */
function folderView(menu: MenuController, folder: MenuEntry): TemplateResult {
  const shown = menu.menuStore.rows.filter(({ ParentMenuId }) => ParentMenuId === folder.MenuId);
  const all = childrenOf(folder, menu.menuStore.allRows);
  // The browser opens and closes a details element by itself on a tap. live compares with the
  // element's real state, not with the value last rendered, so an unchanged value is still written
  // when the two have drifted apart.
  return html`<details ?open=${live(shown.length > 0)} @toggle=${showOpened}>
    <summary class="row" key=${folder.MenuCode || folder.MenuId} @click=${tapOn(menu, folder)}>
      ${icon('next', 'lead')}<b class="name">${menu.lan(folder, 'Menu')}</b>
      <span class="end quiet">${progress(menu, all)}</span>
    </summary>
    ${shown.map((entry) => entryView(menu, entry))}
  </details>`;
}

/** What lies in the last folder would open out of sight. */
function showOpened({ currentTarget: folder }: Event): void {
  // The toggle event comes on closing too, hence the test for open. With 'nearest' the list moves
  // no further than needed, and not at all when the folder is already in sight.
  if (folder instanceof HTMLDetailsElement && folder.open) folder.scrollIntoView({ block: 'nearest' });
}

/** How far the work in a folder is, once some of it is done; until then how much there is. */
function progress(menu: MenuController, entries: MenuEntry[]): string {
  if (entries.length === 0) return menu.text(texts.emptyFolder);
  // Only Finished counts, so begun work does not, and a folder inside counts as one entry by its
  // own state. Two finished of five gives doneOf with 2 and 5; none finished gives just "5".
  const done = entries.filter(({ MenuOperationState }) => MenuOperationState === MenuState.Finished).length;
  return done > 0 ? menu.text(texts.doneOf, done, entries.length) : String(entries.length);
}

/**
 * The button is never disabled: a tap on a locked or switched off entry still reaches
 * onMenuListItemTap.
 */
function operationView(menu: MenuController, entry: MenuEntry): TemplateResult {
  const { Finished, NotCompleted, Locked, Disabled } = MenuState;
  const state = entry.MenuOperationState;
  const isPast = state === Finished || state === Locked || state === Disabled;
  // Only the value 1 marks the row as the current page; any other value but zero merely earns the
  // text for open further down.
  const isCurrent = entry.MenuOpenState === 1;

  // Searched in all rows, because the required entry may stand on another tab or in a closed
  // folder. If none is found, the row gets no line with a reason.
  const required = state === Locked ? requiredEntry(entry, menu.menuStore.allRows) : undefined;
  const why =
    state === Disabled
      ? menu.text(texts.switchedOff)
      : required && menu.text(texts.opensAfter, menu.lan(required, 'Menu'));
  // The first match wins: a finished entry that is also open reads as done. An entry that is
  // enabled, locked or disabled and not open gets no text here.
  const end =
    state === Finished
      ? texts.done
      : state === NotCompleted
        ? texts.notCompleted
        : entry.MenuOpenState
          ? texts.open
          : undefined;
  // A count above zero takes the place of the state text, since the row has room for one of them
  // at its end.
  const count = menu.newIn(entry);

  return html`<button class="row ${isPast ? 'past' : ''} ${isCurrent ? 'on' : ''}" key=${entry.MenuCode}
    aria-current=${isCurrent ? 'page' : nothing} @click=${tapOn(menu, entry)}>
    ${icon(menuIcon(entry), 'lead')}
    <span class="name">${menu.lan(entry, 'Menu')}</span>
    ${
      count > 0
        ? html`<b class="end">${menu.text(texts.countNew, count)}</b>`
        : end
          ? html`<span class="end quiet">${menu.text(end)}</span>`
          : nothing
    }
    ${why ? html`<span class="meta">${why}</span>` : nothing}
  </button>`;
}

/** Draws the home screen: what was sent, where the day stands, and below it what can be done now. */
import { html, nothing, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import { repeat } from 'lit/directives/repeat.js';
import type { Text } from '../base/translations.ts';
import { DELIVERIES, JourneyLevel, type MenuEntry, MenuState } from '../core/menu/menuEntries.ts';
import { menuIcon } from '../core/menu/menuIcons.ts';
import { newVersionStrip } from '../core/update/newVersionStrip.ts';
import { type IconName, icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import { blank } from '../kit/parts.ts';
import type { HomeLine, ShownBlock } from './blocks/HomeBlock.ts';
import type { HomeController } from './HomeController.ts';
import type { NextStep } from './nextStep.ts';
import texts from './texts.ts';

const LEVELS = {
  [JourneyLevel.Company]: ['home', texts.atCompany],
  [JourneyLevel.Travelling]: ['truck', texts.onTheRoad],
  [JourneyLevel.Customer]: ['store', texts.atCustomer],
} as const;

/** The most tiles that are shown: two rows on a phone. Whatever else there is stands in the menu. */
const MOST_TILES = 6;

export function homeView(home: HomeController): TemplateResult {
  if (home.innerPage) return home.innerPage.view();
  return html`
    ${syncStrip(home)}
    <div class="body">
      ${home.opensOffline ? newVersionStrip(home) : incompleteStrip(home)}
      ${home.mayLoseData ? unsafeStrip(home) : nothing}
      ${home.levels.length > 1 ? stages(home) : nothing}
      ${blocksView(home)}
      ${home.entries.length === 0 ? blank('truck', home.text(texts.nothingHere), home.text(texts.journeyIsOpen)) : nothing}
    </div>
    <footer class="foot" ${label({ tap: home.onHomeLabelTap })}>
      ${tiles(home)}
      ${home.next ? nextView(home, home.next) : nothing}
      ${
        home.entries.length === 0 && home.level === JourneyLevel.Travelling
          ? html`<button class="btn main" key="endJourney">${home.text(texts.endJourney)}</button>`
          : nothing
      }
    </footer>`;
}

// The foot ------------------------------------------------------------------------------------------------------------

/** As all keys here an element of its own: one that comes under a finger which is down already is not pressed. */
function nextView(home: HomeController, { because, entry, folder, found }: NextStep): TemplateResult {
  const reason = folder && entry ? home.lan(entry, 'Menu') : because && home.text(because, found);
  return entry
    ? html`${keyed(
        entry.MenuCode,
        html`<button class="btn main" key=${entry.MenuCode} help="next">
          <span>${home.lan(folder ?? entry, 'Menu')}${reason ? html`<small>${reason}</small>` : nothing}</span>
        </button>`,
      )}`
    : html`<p class="rest">${icon('check')}${reason}</p>`;
}

/**
 * All other keys, each at its place whatever comes next: only the first one of the menu moves, to where the next step would stand.
 */
function tiles(home: HomeController): TemplateResult {
  const [first, ...others] = home.entries;
  const hasMore = others.length > MOST_TILES;
  const shown = hasMore ? others.slice(0, MOST_TILES - 1) : others;
  // Every visit ends with it: nobody should look for it among the others.
  const leaving = others.find(({ MenuCode }) => MenuCode === 'exitCustomer');
  if (leaving && !shown.includes(leaving)) shown[shown.length - 1] = leaving;
  const next = (home.next?.folder ?? home.next?.entry)?.MenuCode;
  if (first && next !== first.MenuCode) {
    const place = shown.findIndex(({ MenuCode }) => MenuCode === next);
    if (place !== -1) shown[place] = first;
    // Where there is more than fits, the menu has it.
    else if (!hasMore) shown.push(first);
  }
  return html`<div class="tiles">
    ${repeat(
      shown,
      ({ MenuCode }) => MenuCode,
      (entry) => tile(entry.MenuCode, menuIcon(entry), home.lan(entry, 'Menu'), markOf(home, entry)),
    )}
    ${hasMore ? tile('allEntries', 'menu', home.text(texts.allEntries)) : nothing}
  </div>`;
}

const tile = (key: string, picture: IconName, name: string, mark: unknown = nothing): TemplateResult =>
  html`<button class="key" key=${key}>${icon(picture)}${name}${mark}</button>`;

/** The mark on a tile: a tick for what is done, and a call to look where an order waits for the customer. */
function markOf(home: HomeController, entry: MenuEntry): TemplateResult | typeof nothing {
  const mark = (sign: unknown, text: Text) =>
    html`<span class="badge" role="img" aria-label=${home.text(text)}>${sign}</span>`;
  if (entry.MenuCode === DELIVERIES && home.visited?.IsOrderDelivery) return mark('!', texts.orderWaiting);
  return entry.MenuOperationState === MenuState.Finished && !entry.MenuIsFolder
    ? mark(icon('check'), texts.done)
    : nothing;
}

// The day -------------------------------------------------------------------------------------------------------------

/** Where the user is in his day. */
const stages = (home: HomeController): TemplateResult =>
  html`<ol class="stages" help="steps">${home.levels.map((level) => {
    const [name, caption] = LEVELS[level];
    return html`<li aria-current=${level === home.level ? 'step' : nothing}>${icon(name)}${home.text(caption)}</li>`;
  })}</ol>`;

/** Side by side where there is room. */
const blocksView = (home: HomeController): TemplateResult | typeof nothing =>
  home.blocks.list.length === 0
    ? nothing
    : html`<div class="blocks tight">${repeat(
        home.blocks.list,
        ({ block }) => block.name,
        (shown) =>
          html`<div class=${shown.block.isWide ? 'wide' : ''} ${label({ tap: (tap) => home.onBlockTap(shown, tap) })}>${blockView(home, shown)}</div>`,
      )}</div>`;

const blockView = (home: HomeController, { block, data, isOpen, line }: ShownBlock) => [
  line ? lineView(line, isOpen) : nothing,
  data ? block.view(home, data) : nothing,
];

/** Stands for a closed block, or above what is seen of an open one. It is the same key, so that the keyboard stays on it. */
const lineView = (line: HomeLine, isOpen: boolean): TemplateResult =>
  html`<button class=${isOpen ? 'figure' : 'row'} key="Expand" aria-expanded=${isOpen}>
    ${isOpen ? openLine(line) : closedLine(line)}
  </button>`;

const closedLine = ({ closed, lead, more, name, value }: HomeLine): TemplateResult =>
  html`${lead ? icon(lead, 'lead') : nothing}<span class="name">${name}</span><b class="end">${value}</b>
    ${more || closed ? html`<span class="meta">${more}${closed}</span>` : nothing}`;

const openLine = ({ more, name, value }: HomeLine): TemplateResult =>
  html`<span>${name}</span>${value}${more ?? nothing}`;

// Strips --------------------------------------------------------------------------------------------------------------

/** A part of the app is not on the device: it can be fetched now, or the app must stay open until there is a network. */
function incompleteStrip(home: HomeController): TemplateResult {
  const { core, device } = home;
  return html`<div class="strip warn" role="status" ${label({ tap: home.onIncompleteStripTap })}>
    ${icon('down')}
    <span>
      <b>${home.text(texts.incomplete)}</b>
      <small>${home.text(device.isOnline ? texts.opensOnline : texts.keepOpen)}</small>
    </span>
    ${device.isOnline && core.update.isLookedFor ? html`<button class="btn" key="complete">${home.text(texts.complete)}</button>` : nothing}
  </div>`;
}

/** The browser may delete the app's data. It stays until the user has asked why. */
const unsafeStrip = (home: HomeController): TemplateResult =>
  html`<div class="strip" role="status" ${label({ tap: home.onUnsafeStripTap })}>
    ${icon('info')}<span><b>${home.text(texts.keepData)}</b><small>${home.text(texts.mayBeDeleted)}</small></span>
    <button class="btn" key="howToKeep">${home.text(texts.howTo)}</button>
  </div>`;

/** Whether the company has all that was done here, and if not, what keeps it. A tap sends it. */
function syncStrip(home: HomeController): TemplateResult {
  const { core, device, refused, uncleared, utils, waiting } = home;
  const { isOnline } = device;
  const lastSync = core.getSetting('lastSync');
  const isDone = waiting.documents === 0;
  const hasAll = isDone && waiting.others + refused + uncleared.waiting === 0;
  const state = hasAll ? texts.allSent : isDone ? texts.noDocuments : texts.waiting;
  const small = (text: string) => html`<small>${text}</small>`;
  const strip = (key: string, text: string, more: string) =>
    html`<button class="strip warn" key=${key}>${icon('warn')}<span><b>${text}</b>${more && small(more)}</span></button>`;
  return html`<div role="status" help="sent" ${label({ tap: home.onSyncStripTap })}>
    <button class="strip ${isDone && isOnline ? '' : 'warn'}" key="synchronise">
      ${icon(isOnline ? (isDone ? 'check' : 'up') : 'offline')}
      <span>
        <b>${home.text(state, waiting.documents)}</b>
        ${isOnline ? nothing : small(home.text(texts.offline))}
        ${lastSync ? small(home.text('lastSync', utils.getTimeStamp(lastSync))) : nothing}
      </span>
    </button>
    ${refused > 0 ? strip('refused', home.text(texts.refused, refused), home.text(texts.why)) : nothing}
    ${uncleared.rejected > 0 ? strip('rejected', home.text(texts.rejected, uncleared.rejected), home.text(texts.why)) : nothing}
    ${uncleared.waiting > 0 ? strip('uncleared', home.text(texts.uncleared, uncleared.waiting), isOnline ? home.text(texts.sendNow) : '') : nothing}
  </div>`;
}

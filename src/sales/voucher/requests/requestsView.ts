/** The requests that wait, each with its box to tick, over what can be done with those that are ticked. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/translations.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import { label } from '../../../kit/label.ts';
import { list } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank, tick } from '../../../kit/parts.ts';
import { marked } from '../../../kit/search.ts';
import type { RequestsPage } from './RequestsPage.ts';
import texts from './texts.ts';

/**
 * Draws everything from the state of the page and keeps none itself. Taps go back to
 * `onListItemTap` and `onLabelTap`, and the latter tells the buttons apart by their `key`, so
 * these names must match those the page compares with.
 */
export function requestsView<Request extends { items: readonly object[] }>(
  page: RequestsPage<Request>,
): TemplateResult {
  // `chosen` holds only ticked requests that are listed at the moment. With three ticked and a
  // search that leaves one of them, the main button counts 1, and that one alone is taken in.
  const { chosen, rules, store } = page;
  // Tells a customer without requests from a search or filter that leaves none; the two get
  // different blank texts.
  const isEmpty = store.totalCount === 0;
  // Without `isOn` the attribute `aria-pressed` is left out altogether, so only the filter button
  // is announced as a toggle.
  const key = (name: string, image: IconName, text: Text, isOn?: boolean) =>
    html`<button class="key" key=${name} aria-pressed=${isOn ?? nothing}>${icon(image)}${page.text(text)}</button>`;
  return html`
    <div class="body">
      ${store.totalCount > 1 ? allRow(page) : nothing}
      ${list({
        store,
        row: (request) => requestRow(page, request),
        key: (request) => page.shown(request).number,
        tap: page.onListItemTap,
        blank: isEmpty
          ? blank('box', page.text(texts.none), page.text(texts.noneMore))
          : blank('search', page.text(texts.notFound)),
      })}
    </div>
    <footer class="foot" ${label({ tap: page.onLabelTap })}>
      <div class="tiles">
        ${
          isEmpty
            ? nothing
            : html`${key('ItemToggle', 'filter', texts.onlyTicked, page.showAllRequest === 0)}
              ${key(rules.reject.key, 'ban', texts.reject)}`
        }
        ${key(rules.refreshKey, 'sync', texts.refresh)}
      </div>
      <div class="acts">
        <button class="btn main" key="ok">
          ${chosen.length > 0 ? page.text(texts.goOn, chosen.length) : page.text(texts.without)}
        </button>
      </div>
    </footer>`;
}

/**
 * It stands outside the footer and therefore needs its own tap handler.
 */
const allRow = <Request extends { items: readonly object[] }>(page: RequestsPage<Request>): TemplateResult =>
  html`<div ${label({ tap: page.onLabelTap })}>
    <button class="row" key="SelectAll" role="checkbox" aria-checked=${page.areAllTicked}>
      ${tick(page.areAllTicked)}<b class="name">${page.text(texts.all)}</b>
    </button>
  </div>`;

/**
 * A value of 0 shows no amount, and the dot before `about` appears only where there is such a
 * text.
 */
function requestRow<Request extends { items: readonly object[] }>(
  page: RequestsPage<Request>,
  request: Request,
): TemplateResult {
  const { utils } = page.screen;
  const { about, date, number, value } = page.shown(request);
  const isTicked = page.isTicked(request);
  return html`<button class="row" key="request" role="checkbox" aria-checked=${isTicked}>
    ${tick(isTicked)}<span class="name">${code(number)}</span>
    <span class="end">${value > 0 ? utils.money(value) : nothing}</span>
    <span class="meta">
      <span>${utils.getTimeStamp(date)}${about ? html` · ${marked(about, page.searchtext)}` : nothing}</span>
      <span>${page.text('itemCount', request.items.length)}</span>
    </span>
  </button>`;
}

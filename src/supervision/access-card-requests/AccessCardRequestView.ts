/** Draws the screen of the approvals: its three tabs, and above them the open request with its list. */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, ghosts, offlineStrip, tabs } from '../../kit/parts.ts';
import { typedCode } from '../answer/answerParts.ts';
import {
  type AccessCardRequestController,
  filters,
  type RequestFilter,
  type Tab,
} from './AccessCardRequestController.ts';
import { detailsView, mainFigure, requestKeys, requestMatter, requestPage, stateOf } from './RequestView.ts';
import { type AccessCardRequest, isWaiting } from './readRequests.ts';
import { statisticsView } from './StatisticsView.ts';
import texts from './texts.ts';

type Screen = AccessCardRequestController;

/**
 * The order in which the tabs stand on the screen.
 */
const TABS: readonly Tab[] = ['requestsButton', 'generatorButton', 'statisticsButton'];

/**
 * The open page decides first, then the tab. A page 'request' without a record falls through to
 * the tabs, so requestPage always has a request to draw.
 */
export function accessCardRequestView(screen: Screen): TemplateResult {
  const { acRecord, generator, page, tab } = screen;
  if (page?.name === 'details') return detailsView(screen);
  if (page?.name === 'request' && acRecord) return requestPage(screen, acRecord);
  const choices = TABS.map((key) => ({ key, text: screen.text(texts[key]) }));
  // The notice about the network is left out beside the generator, where codes are answered by
  // hand anyway.
  return html`<div>
      <div ${label({ tap: screen.onSegmentedButtonTap })}>${tabs(screen.text(texts.tabs), tab, choices)}</div>
      ${tab === 'generatorButton' ? nothing : offline(screen)}
      ${tab === 'requestsButton' ? requestFilters(screen) : nothing}
    </div>
    ${
      tab === 'generatorButton'
        ? typedCode(screen, generator)
        : tab === 'statisticsButton'
          ? statisticsView(screen)
          : requestList(screen)
    }`;
}

/** Says that the company cannot be reached. The list stays, and codes can be answered all the same. */
function offline(screen: Screen): TemplateResult | typeof nothing {
  const { failure, refreshedAt, utils } = screen;
  if (!failure) return nothing;
  // Before the first answer of the company there is no time to name, and the notice goes without
  // it.
  const age = refreshedAt && screen.text(texts.outdated, utils.toLocalizationString(refreshedAt, true));
  // The key 'refresh' must stay as it is: onRefreshLabelTap serves the filters too and reads any
  // other key as the number of a filter.
  const again = html`<button class="btn" key="refresh">${screen.text(texts.again)}</button>`;
  return html`<div ${label({ tap: screen.onRefreshLabelTap })}>
    ${offlineStrip(screen.text(failure.message, ...(failure.params ?? [])), age, again)}
  </div>`;
}

// The list ------------------------------------------------------------------------------------------------------------

const FILTERS: readonly RequestFilter[] = [3, 1, 2, 0];

/**
 * The counts are held back while loading, as they would all read 0. The number in each key comes
 * back to the controller as text and is turned into a number there.
 */
const requestFilters = (screen: Screen): TemplateResult =>
  html`<div class="chips" role="group" aria-label=${screen.text(texts.tabs)} ${label({ tap: screen.onRefreshLabelTap })}>
    ${FILTERS.map(
      (filter) => html`<button class="chip" key=${filter} aria-pressed=${filter === screen.RequestStatus}>
        ${screen.text(texts[`filter${filter}`])} ${screen.isLoading ? nothing : html`<b>${countOf(screen, filter)}</b>`}
      </button>`,
    )}
  </div>`;

/**
 * A failure replaces the list only until the first requests have been read. After that isLoading
 * is false, so the last known list stays, with the notice above it.
 */
const requestList = (screen: Screen): TemplateResult =>
  html`<div class="body">${
    screen.isLoading
      ? screen.failure
        ? blank('phone', screen.text(texts.byPhone), screen.text(texts.byPhoneHint))
        : ghosts(screen.text(texts.loading))
      : list({
          store: screen.requestStore,
          key: ({ ACRequestID }) => ACRequestID,
          row: (request) => requestRow(screen, request),
          tap: screen.onRequestListItemTap,
          blank: noRequests(screen),
        })
  }</div>
  ${screen.opensBeside ? besideList(screen) : nothing}`;

/** The open request below the list, as on a wide screen: the list stays while the supervisor decides. */
const besideList = (screen: Screen): TemplateResult =>
  html`<footer class="foot" ${label({ tap: screen.onRejectButtonTap })}>${
    screen.acRecord
      ? html`<div class="pack">${requestMatter(screen, screen.acRecord)}</div>${requestKeys(screen, screen.acRecord)}`
      : html`<p class="quiet">${screen.text(texts.choose)}</p>`
  }</footer>`;

/**
 * Counts in allRows, so neither the chosen filter nor a search changes the figures. With the
 * states N, A, N and D, filter 3 gives 2, filter 2 gives 1, and filter 0, which has no states,
 * gives 4.
 */
const countOf = ({ requestStore }: Screen, filter: RequestFilter): number => {
  const states: readonly string[] | undefined = filters[filter];
  return requestStore.allRows.filter(({ ACRequestStatusID }) => !states || states.includes(ACRequestStatusID))
    .length;
};

/**
 * A search is looked at first: finding nothing then does not mean that nobody is waiting. Only
 * filter 3 may say that all is done.
 */
function noRequests(screen: Screen): TemplateResult {
  if (screen.core.searchIsActive) return blank('search', screen.text(texts.noneFound));
  return screen.RequestStatus === 3
    ? blank('check', screen.text(texts.noneWaiting), screen.text(texts.noneWaitingHint))
    : blank('list', screen.text(texts.none));
}

/** A request in the list: what, and how much; who, and where. Often that is enough to decide. */
function requestRow(screen: Screen, request: AccessCardRequest): TemplateResult {
  // The mark is for the wide screen alone, where the open request stands beside its row. It
  // compares ids, because reading the list again may replace the record.
  const { acRecord, opensBeside } = screen;
  const { ACRequestID, place } = request;
  const isCurrent = opensBeside && acRecord?.ACRequestID === ACRequestID;
  // A request without a place shows the owner alone; with one it reads like 'Sami Haddad · New
  // Kiosk'.
  const who = [screen.lan(request, 'OwnerDesc'), ...(place ? [screen.lan(place, 'CustomerDesc')] : [])];
  // A decided request is drawn as past but can still be tapped. For rows that are not current,
  // nothing removes aria-current altogether instead of leaving it empty.
  return html`<button class="row ${isCurrent ? 'on' : ''} ${isWaiting(request) ? '' : 'past'}" key="request"
    aria-current=${isCurrent || nothing}>
    <span class="name">${screen.lan(request, 'ACTransDesc')}</span>
    <span class="end">${mainFigure(screen, request)?.value ?? nothing}</span>
    <span class="meta">
      <span>${who.join(' · ')}</span>
      ${stateOf(screen, request)}
    </span>
  </button>`;
}

/** Above, whom there is to visit; below, under the thumb, what comes next. */
import { html, nothing, type TemplateResult } from 'lit';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import { customerRow } from '../customers/customerRow.ts';
import { type CustomerFilter, customerFilters, hasDelivery } from '../customers/filters.ts';
import type { ListedCustomer } from '../customers/queries.ts';
import { actTexts, orderTexts } from '../customers/texts.ts';
import { mainKey, visitKey } from '../customers/visitKey.ts';
import { positionView } from '../position/positionView.ts';
import type { CustomerListController } from './CustomerListController.ts';
import { routeMap } from './routeMap.ts';
import texts from './texts.ts';

type Screen = CustomerListController;

export function customerListView(screen: Screen): TemplateResult {
  if (screen.isLoading) return html`<div class="body">${ghosts(screen.text('LoadingCustomer'))}</div>`;
  const { core, current, customerStore, position, seek } = screen;
  if (position && screen.page?.name === position.name) return positionView(screen, position);
  const chips = core.searchIsActive ? nothing : filters(screen);
  if (!screen.isList) return html`${chips}${routeMap(screen)}`;
  return html`
    ${chips}
    <div class="body">
      ${list({
        store: customerStore,
        row: customerRow(screen, { current, typed: screen.CustomerListSearchValue }),
        key: ({ CustomerID }) => CustomerID,
        seek,
        tap: screen.onCustomerListItemTap,
        taphold: screen.showCustomerListItemTapHold,
        blank: nobody(screen),
      })}
      ${found(screen)}
    </div>
    ${foot(screen, current)}`;
}

function filters(screen: Screen): TemplateResult {
  const { isByDistance } = screen;
  const order = isByDistance
    ? screen.text(orderTexts.distance)
    : screen.lan(screen.orders[screen.OrderID]!, 'OrderDesc');
  const sortBy = `${screen.text(texts.sortBy)}: ${order}`;
  // Without a position nobody knows who is nearby.
  const isCounted = (key: CustomerFilter) =>
    key !== 'NearbyCustomers' || screen.currentLocation !== undefined;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.filters)}
    ${label({ tap: screen.onCustomerLabelTap })}>
    <button class="chip" key="CustomerListOrder" ?disabled=${isByDistance} aria-label=${sortBy} title=${sortBy}>
      ${icon('sort')}<span class="if-wide">${order}</span>
    </button>
    ${customerFilters.map(
      (key) =>
        html`<button class="chip" key=${key} aria-pressed=${key === screen.CustomerListFilterValue}>
          ${screen.text(texts[key])} ${isCounted(key) ? html`<b>${screen.counts[key]}</b>` : nothing}
        </button>`,
    )}
  </div>`;
}

function found(screen: Screen): TemplateResult | typeof nothing {
  const { count, totalCount } = screen.customerStore;
  if (!screen.CustomerListSearchValue || count === 0) return nothing;
  return html`<p class="row quiet" role="status">${screen.text(texts.found, count, totalCount)}</p>`;
}

// Nobody to show ------------------------------------------------------------------------------------------------------

function nobody(screen: Screen): TemplateResult {
  const { CustomerListFilterValue: filter, customerStore, currentLocation } = screen;
  if (customerStore.totalCount === 0) {
    return blank('user', screen.text(texts.noCustomers), screen.text(texts.noCustomersHint));
  }
  if (screen.CustomerListSearchValue) {
    return blank('search', screen.text(texts.nobodyFound), screen.text(texts.searchHint));
  }
  if (filter === 'NearbyCustomers' && !currentLocation) {
    return blank('pin', screen.text(texts.noPosition), screen.text(texts.noPositionHint));
  }
  return blank('user', screen.text(texts.nobodyUnder, screen.text(texts[filter])));
}

// The foot: what comes next -------------------------------------------------------------------------------------------

function foot(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  return html`<footer class="foot" ${label({ tap: screen.onCustomerLabelTap, input: screen.onCustomerLabelChange })}>
    <label class="entry if-wide">
      ${icon('search')}<input type="search" key="customerSearch" .value=${screen.CustomerListSearchValue}
        placeholder=${screen.text(texts.search)} aria-label=${screen.text(texts.search)} />
    </label>
    ${screen.isPicker ? nothing : moreKeys(screen, current)}
    <div class="acts">${nextStep(screen, current)}</div>
  </footer>`;
}

function nextStep(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  if (screen.customerStore.totalCount === 0) {
    return mainKey('DataSynchronization', screen.text(texts.synchronise));
  }
  if (!current) return mainKey('AllCustomers', screen.text(texts.showAll));

  const name = screen.lan(current, 'CustomerDesc');
  if (screen.isPicker) return mainKey('SelectCustomer', screen.text(actTexts.choose), name);
  return html`
    <button class="btn if-narrow" key="more" aria-label=${screen.text(texts.more)} aria-expanded=${screen.showsMore}>
      ${icon(screen.showsMore ? 'down' : 'more')}
    </button>
    <button class="btn" key="gps" aria-label=${screen.text(texts.directions)}>${icon('go')}</button>
    ${visitKey(screen, name)}`;
}

/** First what can be done for the current customer, then with the list, then elsewhere. */
function moreKeys(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  const allowsStandby = screen.tolka.getSetting('AllowVisitStandbyCustomers', 0) > 0;
  const key = (name: string, iconName: IconName, text: keyof typeof texts) =>
    html`<button class="key" key=${name}>${icon(iconName)}${screen.text(texts[text])}</button>`;
  return html`<div class="tiles ${screen.showsMore ? '' : 'if-wide'}">
    ${current && hasDelivery(current) ? key('Delivery', 'box', 'orders') : nothing}
    ${current ? [key('StockRequest', 'truck', 'stockRequest'), key('location', 'pin', 'position')] : nothing}
    ${key('barcode', 'scan', 'scan')}
    ${key('Print', 'print', 'print')}
    ${key('Sync', 'sync', 'synchronise')}
    ${allowsStandby ? key('StandBy', 'user', 'standBy') : nothing}
    ${key('SideImage', 'camera', 'photos')}
    ${key('EndJourney', 'home', 'endJourney')}
  </div>`;
}

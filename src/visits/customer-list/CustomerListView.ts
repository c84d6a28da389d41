/** Draws the route list: above, whom there is to visit; below, under the thumb, what comes next. */
import { html, nothing, type TemplateResult } from 'lit';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { ghosts, searchEntry } from '../../kit/parts.ts';
import { placeOf } from '../../ui/place/PlaceChoice.ts';
import { customerMap, looks } from '../lists/customerMap.ts';
import { customerChips, customerRows, customerState, mainKey, visitKey } from '../lists/customerRows.ts';
import { type CustomerFilter, comparisons, customerFilters, hasDelivery } from '../lists/findCustomers.ts';
import type { ListedCustomer } from '../lists/queries.ts';
import { actTexts, listTexts } from '../lists/texts.ts';
import { positionView } from '../position/PositionView.ts';
import type { CustomerListController } from './CustomerListController.ts';
import texts from './texts.ts';

type Screen = CustomerListController;

/** What customers of others are filtered by: they are on no route here, and no work waits for them. */
const FOR_OTHERS = ['NearbyCustomers', 'AllCustomers'] as const satisfies CustomerFilter[];

/**
 * The cases are tried in a fixed order: loading, the open position page, the map, then the list.
 * Loading must come first, because until refreshCustomerList has run there are no rows to draw and
 * no current customer to offer.
 */
export function customerListView(screen: Screen): TemplateResult {
  if (screen.isLoading) return html`<div class="body">${ghosts(screen.text('LoadingCustomer'))}</div>`;
  const { core, current, position } = screen;
  // The position field alone does not prove that its page is open: refreshPanel opens the page
  // "list" again and leaves the field set. Only when the names agree is the position drawn.
  if (position && screen.page?.name === position.name) return positionView(screen, position);
  // The chips make way while the title bar searches. Each filter serves as key and as value, so a
  // tap reaches onCustomerLabelTap with a key that isCustomerFilter recognises.
  const chips = core.searchIsActive
    ? nothing
    : customerChips(
        screen,
        (screen.config.customers ? FOR_OTHERS : customerFilters).map((filter) => [filter, filter]),
        screen.onCustomerLabelTap,
      );
  // The map comes without the foot, so routeMap hands it the main key itself.
  if (!screen.isList) return html`${chips}${routeMap(screen)}`;
  return html`${chips}
    ${customerRows(screen, {
      current,
      tap: screen.onCustomerListItemTap,
      taphold: screen.showCustomerListItemTapHold,
    })}
    ${foot(screen, current)}`;
}

// The foot: what comes next -------------------------------------------------------------------------------------------

function foot(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  // One pair of handlers serves the whole foot. A tapped key is tried as a filter first, then as
  // something to do for the current customer, then for the screen. Typed text counts only under
  // the key "customerSearch", so that name must match the one in onCustomerLabelChange.
  return html`<footer class="foot" ${label({ tap: screen.onCustomerLabelTap, input: screen.onCustomerLabelChange })}>
    <div class="if-wide">
      ${searchEntry('customerSearch', screen.text(listTexts.search), screen.CustomerListSearchValue, screen.core.deviceType === 'Desktop')}
    </div>
    ${screen.isPicker ? nothing : moreKeys(screen, current)}
    <div class="acts">${nextStep(screen, current)}</div>
  </footer>`;
}

/**
 * Picks the main key from what is there: nothing in the store, nothing listed, or a customer to
 * act on.
 */
function nextStep(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  if (screen.customerStore.totalCount === 0) {
    return mainKey('DataSynchronization', screen.text(texts.synchronise));
  }
  // The current customer falls back to the first row, so he is missing only when no row is listed.
  // The key is itself a filter: its tap lists all customers and forgets who was chosen.
  if (!current) return mainKey('AllCustomers', screen.text(texts.showAll));

  const name = screen.lan(current, 'CustomerDesc');
  // A picker ends here, with no key for a visit: the tap closes the dialog with the current
  // customer as its answer.
  if (screen.isPicker) return mainKey('SelectCustomer', screen.text(actTexts.choose), name);
  return html`
    <button class="btn if-narrow" key="more" aria-label=${screen.text(texts.more)} aria-expanded=${screen.showsMore}>
      ${icon(screen.showsMore ? 'down' : 'more')}
    </button>
    <button class="btn" key="gps" aria-label=${screen.text(texts.directions)}>${icon('go')}</button>
    ${visitKey(screen, name)}`;
}

/** The rarer keys: first what can be done for the current customer, then with the list, then elsewhere. */
function moreKeys(screen: Screen, current: ListedCustomer | undefined): TemplateResult {
  // The setting counts as 0 where it is absent, so the key appears only for a value above 0.
  const allowsStandby = screen.tolka.getSetting('AllowVisitStandbyCustomers', 0) > 0;
  // The name has to be an entry of the controller's key tables. A tap on an unknown name does
  // nothing and reports nothing.
  const key = (name: string, iconName: IconName, text: keyof typeof texts) =>
    html`<button class="key" key=${name}>${icon(iconName)}${screen.text(texts[text])}</button>`;
  // While showsMore is false the tiles carry the class if-wide; the "more" key takes it away.
  // Orders, stock requests and the position need a current customer, so an empty list leaves these
  // keys out.
  return html`<div class="tiles ${screen.showsMore ? '' : 'if-wide'}">
    ${current && hasDelivery(current) ? key('PendingOrders', 'box', 'orders') : nothing}
    ${current ? [key('StockRequest', 'truck', 'stockRequest'), key('location', 'pin', 'position')] : nothing}
    ${screen.menu.offers('tolka-customernew') ? key('NewCustomer', 'addUser', 'newCustomer') : nothing}
    ${key('barcode', 'scan', 'scan')}
    ${key('Print', 'print', 'print')}
    ${key('Sync', 'sync', 'synchronise')}
    ${allowsStandby ? key('StandBy', 'user', 'standBy') : nothing}
    ${key('SideImage', 'camera', 'photos')}
    ${key('EndJourney', 'home', 'endJourney')}
  </div>`;
}

// The map -------------------------------------------------------------------------------------------------------------

/** The map shows who is done, who still waits, and who could be visited on the way. */
const routeMap = (screen: Screen): TemplateResult =>
  customerMap(screen, {
    customers: screen.customerStore.rows,
    me: screen.currentLocation,
    order: stillToVisit(screen.customerStore.rows),
    looks,
    state: (customer) => customerState(screen, customer),
    main: screen.isPicker ? mainKey('SelectCustomer', screen.text(actTexts.choose)) : visitKey(screen),
    tap: screen.onCustomerListItemTap,
  });

/** The places of today's route, as they follow each other. */
const stillToVisit = (customers: readonly ListedCustomer[]): GeoPoint[] =>
  customers
    .filter(({ InTodayRoute, IsVisited }) => InTodayRoute && !IsVisited)
    .toSorted(comparisons.visitSequence)
    .flatMap((customer) => placeOf(customer) ?? []);

/**
 * How lists of customers are drawn, in this order: chips that narrow and order a list, the rows of who is left, and the key that
 * starts the visit of one of them.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type LabelEvents, label } from '../../kit/label.ts';
import { type ListOptions, list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { marked } from '../../kit/search.ts';
import type { CustomerScreen } from './CustomerScreen.ts';
import { type CustomerFilter, hasTask } from './findCustomers.ts';
import type { ListedCustomer } from './queries.ts';
import { actTexts, distanceTexts, filterTexts, listTexts, orderTexts, stateTexts } from './texts.ts';

/** A chip for the order of the list, and one for each filter. The filters are named by the keys of their taps. */
export function customerChips(
  screen: CustomerScreen,
  filters: readonly (readonly [key: string, filter: CustomerFilter])[],
  tap: LabelEvents['tap'] & {},
): TemplateResult {
  const { isByDistance } = screen;
  const order = isByDistance
    ? screen.text(orderTexts.distance)
    : screen.lan(screen.orders[screen.OrderID]!, 'OrderDesc');
  const sortBy = `${screen.text(listTexts.sortBy)}: ${order}`;
  // Without a position nobody knows who is nearby.
  const isCounted = (filter: CustomerFilter) =>
    filter !== 'NearbyCustomers' || screen.currentLocation !== undefined;
  return html`<div class="chips" role="group" aria-label=${screen.text(listTexts.filters)} ${label({ tap })}>
    <button class="chip" key="CustomerListOrder" ?disabled=${isByDistance} aria-label=${sortBy} title=${sortBy}>
      ${icon('sort')}<span class="if-wide">${order}</span>
    </button>
    ${filters.map(
      ([key, filter]) =>
        html`<button class="chip" key=${key} aria-pressed=${filter === screen.CustomerListFilterValue}
          ${filter === screen.CustomerListFilterValue ? ref(bringIntoView) : nothing}>
          ${screen.text(filterTexts[filter])} ${isCounted(filter) ? html`<b>${screen.counts[filter]}</b>` : nothing}
        </button>`,
    )}
  </div>`;
}

type CustomerRowsOptions = Pick<ListOptions<ListedCustomer>, 'tap' | 'taphold'> &
  Pick<CustomerRowOptions, 'current' | 'state'>;

export function customerRows(
  screen: CustomerScreen,
  { tap, taphold, ...options }: CustomerRowsOptions,
): TemplateResult {
  const { CustomerListSearchValue: typed, customerStore, seek } = screen;
  const { count, totalCount } = customerStore;
  return html`<div class="body">
    ${list({
      store: customerStore,
      row: customerRow(screen, { typed, ...options }),
      key: ({ CustomerID }) => CustomerID,
      seek,
      blank: nobody(screen),
      ...(tap && { tap }),
      ...(taphold && { taphold }),
    })}
    ${
      typed && count > 0
        ? html`<p class="row quiet" role="status">${screen.text(listTexts.found, count, totalCount)}</p>`
        : nothing
    }
  </div>`;
}

/** Why the list is empty. */
function nobody(screen: CustomerScreen): TemplateResult {
  const { CustomerListFilterValue: filter, customerStore, currentLocation } = screen;
  if (customerStore.totalCount === 0) {
    return blank('user', screen.text(listTexts.noCustomers), screen.text(listTexts.noCustomersHint));
  }
  if (screen.CustomerListSearchValue) {
    return blank('search', screen.text(listTexts.nobodyFound), screen.text(listTexts.searchHint));
  }
  if (filter === 'NearbyCustomers' && !currentLocation) {
    return blank('pin', screen.text(listTexts.noPosition), screen.text(listTexts.noPositionHint));
  }
  return blank('user', screen.text(listTexts.nobodyUnder, screen.text(filterTexts[filter])));
}

// One customer --------------------------------------------------------------------------------------------------------

interface CustomerRowOptions {
  /** The customer on whom the keys of the screen act. */
  current?: ListedCustomer | undefined;
  /** What the list is searched for. */
  typed?: string;
  /** Draws something in place of what there is to know of a customer today. */
  state?: (customer: ListedCustomer) => unknown;
}

/** Who a customer is, how far away, and the one thing to know about him today. What is the same for all rows is found once. */
export function customerRow(screen: ScreenController, options: CustomerRowOptions = {}) {
  const today = dayNumber(screen.now());
  const { current, typed = '', state = (customer) => customerState(screen, customer, today) } = options;
  return (customer: ListedCustomer): TemplateResult => {
    const { CustomerNumber, CustomerSequence, Distance, InTodayRoute, IsVisited } = customer;
    const isCurrent = customer === current;
    const area = screen.lan(customer, 'GeoDesc');
    return html`<button class="row ${isCurrent ? 'on' : ''} ${IsVisited ? 'past' : ''}" key="customer"
      aria-current=${isCurrent || nothing}>
      <b class="lead">${InTodayRoute ? CustomerSequence : nothing}</b>
      <span class="name">${marked(screen.lan(customer, 'CustomerDesc'), typed)}</span>
      <span class="end">${Distance === null ? nothing : distance(screen.app, Distance)}</span>
      <span class="meta">
        <span>${marked(CustomerNumber, typed)}${area ? html` · ${marked(area, typed)}` : nothing}</span>
        ${state(customer)}
      </span>
    </button>`;
  };
}

/** The one thing to know of a customer today: what the van still holds for him, that he was visited, or what else waits. */
export function customerState(
  screen: ScreenController,
  customer: ListedCustomer,
  today = dayNumber(screen.now()),
): TemplateResult | typeof nothing {
  const show = (name: IconName, text: string, className = '') =>
    html`<span class="state ${className}">${icon(name)}${text}</span>`;
  if (customer.IsOrderDelivery) return show('box', screen.text(stateTexts.deliveryWaiting), 'warn');
  if (customer.IsGiftOrderDelivery) return show('gift', screen.text(stateTexts.giftWaiting), 'warn');
  if (customer.IsVisited) return show('check', visited(screen, customer, today));
  if (customer.PendingReturnRequestCount > 0)
    return show('box', screen.text(stateTexts.returnWaiting), 'warn');
  return hasTask(customer, today) ? show('list', screen.text(stateTexts.taskToday), 'warn') : nothing;
}

/** That he was visited; with the time, when it is known to have been today. */
function visited(screen: ScreenController, { _LastVisitDate: time }: ListedCustomer, today: number): string {
  if (!time || toInt(time.slice(0, 8)) !== today) return screen.text(stateTexts.visited);
  return screen.text(stateTexts.visitedAt, screen.utils.toLocalizationString(time, true));
}

/** A distance as "350 m" or "1.4 km": no position is exact to the metre. */
export const distance = ({ core, utils }: App, metres: number): TemplateResult =>
  metres < 995
    ? utils.number(10 * Math.round(metres / 10), 0, core.getText(distanceTexts.m))
    : utils.number(metres / 1000, 1, core.getText(distanceTexts.km));

// What can be done with him -------------------------------------------------------------------------------------------

/** The key that starts a visit. It says for whom, or why not now. */
export function visitKey(screen: ScreenController, name?: string): TemplateResult {
  const { menuLevel } = screen.menu;
  const isPossible = menuLevel === JourneyLevel.Travelling;
  const obstacle =
    menuLevel === JourneyLevel.Company ? actTexts.afterStartOfJourney : actTexts.afterOpenVisit;
  const about = isPossible ? name : screen.text(obstacle);
  return mainKey('VisitCustomer', screen.text(actTexts.startVisit), about, isPossible);
}

/** The main key of a list: the next step, with what it is about. */
export const mainKey = (key: string, text: string, about?: string, isPossible = true): TemplateResult =>
  html`<button class="btn main" key=${key} ?disabled=${!isPossible}>
    <span>${text}${about ? html`<small>${about}</small>` : ''}</span>
  </button>`;

/** The parts of a screen that lists customers: how they are narrowed and ordered, and who is left. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { icon } from '../../kit/icon.ts';
import { type LabelEvents, label } from '../../kit/label.ts';
import { type ListOptions, list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import type { CustomerScreen } from './CustomerScreen.ts';
import { type CustomerRowOptions, customerRow } from './customerRow.ts';
import type { CustomerFilter } from './filters.ts';
import type { ListedCustomer } from './queries.ts';
import { filterTexts, listTexts, orderTexts } from './texts.ts';

/** The order, and a chip for each filter, by the keys of their taps. */
export function customerChips(
  screen: CustomerScreen,
  filters: readonly (readonly [key: string, filter: CustomerFilter])[],
  tap: LabelEvents['tap'] & {},
): TemplateResult {
  const { isByDistance } = screen;
  // While the list goes by distance, that name replaces the chosen order and the chip below is
  // disabled. Otherwise OrderID serves as an index into orders, which holds because each option is
  // numbered by its place in the list.
  const order = isByDistance
    ? screen.text(orderTexts.distance)
    : screen.lan(screen.orders[screen.OrderID]!, 'OrderDesc');
  // Serves as label and tooltip of the order chip, whose visible text is marked for wide screens
  // only.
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

/**
 * The typed text goes to each row for marking, while tap and taphold go to the list and are left
 * out when not given. The line with the number found needs both a search and at least one hit;
 * with no hits, the blank from nobody speaks instead.
 */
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

/**
 * Picks the reason for an empty list, and the order of the checks decides which one wins: no
 * customers at all, then a search without hits, then a missing position, then the filter. A search
 * under NearbyCustomers without a position is thus reported as a search that found nobody.
 */
function nobody(screen: CustomerScreen): TemplateResult {
  const { CustomerListFilterValue: filter, customerStore, currentLocation } = screen;
  if (customerStore.totalCount === 0) {
    return blank('user', screen.text(listTexts.noCustomers), screen.text(listTexts.noCustomersHint));
  }
  if (screen.CustomerListSearchValue) {
    return blank('search', screen.text(listTexts.nobodyFound), screen.text(listTexts.searchHint));
  }
  // Without a position each Distance is null and the filter lets nobody through, so the text names
  // the position as the cause.
  if (filter === 'NearbyCustomers' && !currentLocation) {
    return blank('pin', screen.text(listTexts.noPosition), screen.text(listTexts.noPositionHint));
  }
  return blank('user', screen.text(listTexts.nobodyUnder, screen.text(filterTexts[filter])));
}

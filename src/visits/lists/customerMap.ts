/**
 * Customers on a map. A tap on one tells who he is and offers the keys "VisitCustomer", "about" and "navigate", which come
 * to the screen like those of a row.
 */
import { html, type TemplateResult } from 'lit';
import { isValidLocation } from '../../base/geoPoint.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { InactiveCustomer } from '../../data/tables/customers.ts';
import { icon } from '../../kit/icon.ts';
import { type MapOptions, map } from '../../kit/map/map.ts';
import { distance, visitKey } from './customerRows.ts';
import type { ListedCustomer } from './queries.ts';
import { actTexts, listTexts, mapTexts } from './texts.ts';

/**
 * What a map needs of a customer. Of those who are out of use the device knows no more; lists of others know the rest as well.
 */
type MappedCustomer = Pick<InactiveCustomer, keyof InactiveCustomer> &
  Partial<Pick<ListedCustomer, 'Distance' | `GeoDescLan${1 | 2 | 3 | 4}`>>;

interface CustomerMapOptions<Customer> extends Pick<MapOptions<Customer>, 'me' | 'order' | 'ownColor'> {
  customers: readonly Customer[];
  /** How a customer stands on the map: his colour, and where wanted a text in place of the shop. */
  looks: (customer: Customer) => { color: string; text?: string | number | undefined };
  tap: NonNullable<MapOptions<Customer>['tap']>;
  /** What the bubble of a customer tells besides his name, number and area. */
  state?: (customer: Customer) => unknown;
  /** The key for the next step with a customer; a visit, unless said otherwise. */
  main?: TemplateResult;
}

export const customerMap = <Customer extends MappedCustomer>(
  screen: ScreenController,
  { customers, looks, state, main = visitKey(screen), ...options }: CustomerMapOptions<Customer>,
): TemplateResult => {
  const unplaced = customers.filter(
    ({ Latitude, Longitude }) => !isValidLocation(Latitude, Longitude),
  ).length;
  const shown = map<Customer>({
    ...options,
    markers: customers.map((customer) => ({
      record: customer,
      key: customer.CustomerID,
      latitude: customer.Latitude,
      longitude: customer.Longitude,
      name: screen.lan(customer, 'CustomerDesc'),
      ...looks(customer),
    })),
    bubble: (customer) => {
      const { CustomerNumber, Distance } = customer;
      const area = screen.lan(customer, 'GeoDesc');
      const key = (name: 'about' | 'navigate', sign: 'info' | 'go') =>
        html`<button class="btn" key=${name} aria-label=${screen.text(actTexts[name])}>${icon(sign)}</button>`;
      return html`<h2>${screen.lan(customer, 'CustomerDesc')}</h2>
        <p class="sum quiet">
          <span>${[CustomerNumber, area].filter(Boolean).join(' · ')}</span>
          ${Distance ? distance(screen.app, Distance) : ''}
        </p>
        ${state?.(customer)}
        <div class="acts">${key('about', 'info')}${key('navigate', 'go')}${main}</div>`;
    },
  });
  const notice =
    customers.length === 0
      ? screen.text(listTexts.nobodyFound)
      : unplaced > 0 && screen.text(mapTexts.unplaced, unplaced);
  return html`${notice ? html`<p class="strip" role="status">${notice}</p>` : ''}
    <div class="body">${shown}</div>`;
};

/** Colours of customers beside today's route and on it, each still to be visited or done. */
const COLORS = [
  ['CACCCC', '7da7d9'],
  ['FB5240', '8bc34a'],
] as const;

/** How customers stand on a map of visits. The colour alone would not tell everybody who is done. */
export const looks = ({ CustomerSequence, InTodayRoute, IsVisited }: ListedCustomer) => ({
  color: COLORS[InTodayRoute ? 1 : 0][IsVisited ? 1 : 0],
  text: IsVisited ? '✓' : InTodayRoute && CustomerSequence ? CustomerSequence : undefined,
});

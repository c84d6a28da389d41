/** Where the visited customer is: his address, and a map of him and of the user. */
import { html, nothing } from 'lit';
import { isValidLocation } from '../../../base/geoPoint.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock } from '../HomeBlock.ts';
import { showCustomerLocation } from './customerMap.ts';

const words = texts({
  place: ['Where it is', 'الموقع', 'Où le trouver'],
  unknown: ['Not on the map yet', 'ليس على الخريطة بعد', 'Pas encore sur la carte'],
});

/**
 * The record of the visited customer is all that it needs, so `read` passes it on as it is, and
 * gives undefined without a visit.
 */
export default homeBlock<Customer>({
  name: 'place',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Customer],
  read: ({ visited }) => visited,
  view(home, { CustomerAddress, Latitude, Longitude }) {
    // Without a valid position the hint replaces the address, even where there is one. With a
    // valid position but no address, the second line is left out.
    const about = isValidLocation(Latitude, Longitude) ? CustomerAddress : home.text(words.unknown);
    return html`<button class="row" key="gps">
      ${icon('pin', 'lead')}<span class="name">${home.text(words.place)}</span>
      ${about ? html`<span class="meta">${about}</span>` : nothing}
    </button>`;
  },
  keys: { gps: showCustomerLocation },
});

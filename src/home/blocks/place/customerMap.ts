/** A map of the visited customer: where he is, where he was before his position was corrected, and where the user is. */
import { html, type TemplateResult } from 'lit';
import { type GeoPoint, isValidLocation } from '../../../base/geoPoint.ts';
import { texts } from '../../../base/translations.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { loadMap, type MapMarker, map } from '../../../kit/map/map.ts';
import type { HomeController } from '../../HomeController.ts';

const words = texts({
  merchCustomerMap: ['Where the customer is', 'موقع العميل', 'Où est le client'],
  before: ['Position before the correction', 'الموقع قبل التصحيح', 'Position avant la correction'],
  unplaced: [
    'Nobody has noted yet where this customer is.',
    'لم يُسجَّل موقع هذا العميل بعد.',
    "Personne n'a encore noté où est ce client.",
  ],
});

const [HERE, BEFORE, OWN] = ['3398dc', '959595', 'b03526'];

type Placed = Pick<Customer, 'CustomerID' | 'Latitude' | 'Longitude'>;

/** The log of the device tells it: longitude and latitude, with "_" between them. */
const LAST_CORRECTION = sql<{ from: string | null }, [customerId: string]>`
  SELECT HHLogCustomCharField2 AS "from" FROM bfruHHUserLog
  WHERE HHActionID = 331 AND HHLogCustomCharField1 = ? ORDER BY HHLogDate DESC, Id DESC LIMIT 1`;

/** Nothing where it was not corrected here, or the correction does not hold yet. */
export async function earlierPlace(
  tx: Transaction,
  { CustomerID, Latitude, Longitude }: Placed,
): Promise<GeoPoint | undefined> {
  const correction = await tx.getRecord(LAST_CORRECTION, String(CustomerID));
  const [longitude = 0, latitude = 0] = (correction?.from ?? '').split('_').map(Number);
  const isHere = latitude === Latitude && longitude === Longitude;
  return isValidLocation(latitude, longitude) && !isHere ? { latitude, longitude } : undefined;
}

export async function showCustomerLocation(home: HomeController): Promise<void> {
  const { core, data, device, visited } = home;
  if (!visited) return;
  if (!(await loadMap())) return core.showMessage('googleMapNotLoaded');
  const earlier = await data.transaction((tx) => earlierPlace(tx, visited));
  const { Latitude, Longitude } = visited;
  const seek = isValidLocation(Latitude, Longitude)
    ? { latitude: Latitude!, longitude: Longitude! }
    : undefined;
  home.openInnerPage({
    name: 'customerMap',
    titlebar: { title: words.merchCustomerMap, isForVisit: true },
    view: () => mapView(home, visited, earlier, seek),
  });
  // The map does not wait for it: it is drawn again when the device knows where it is.
  await device.getPosition({ silent: true });
}

function mapView(
  home: HomeController,
  customer: Customer,
  earlier: GeoPoint | undefined,
  seek: GeoPoint | undefined,
): TemplateResult {
  const { CustomerID, Latitude, Longitude } = customer;
  const { latitude, longitude } = home.device.lastPosition;
  const markers: MapMarker<string>[] = [
    {
      key: CustomerID,
      latitude: Latitude,
      longitude: Longitude,
      color: HERE!,
      name: home.lan(customer, 'CustomerDesc'),
      record: customer.CustomerAddress ?? '',
    },
  ];
  if (earlier)
    markers.unshift({ ...earlier, key: 'before', color: BEFORE!, name: home.text(words.before), record: '' });
  return html`${seek ? '' : html`<p class="strip" role="status">${home.text(words.unplaced)}</p>`}
    <div class="body">${map({
      markers,
      // Who is far away wants to see the shop, not the country between.
      ...(seek && { seek }),
      ownColor: OWN!,
      me: isValidLocation(latitude, longitude) ? { latitude, longitude } : undefined,
      bubble: (address) => html`<p>${address}</p>`,
    })}</div>`;
}

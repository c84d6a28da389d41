/**
 * Where the pictures of an album were taken: at a customer, or at another place, which is marked on a map and has a note.
 *
 *   const place = await askAlbumPlace(this, this.album.place);
 *   if (place) this.album = { ...this.album, place };
 */
import type { App } from '../../../app.ts';
import { getDistance } from '../../../base/geoPoint.ts';
import type { ScreenController } from '../../../core/screens/ScreenController.ts';
import { type Outcome, tellWhy } from '../../../data/outcomes.ts';
import { sql } from '../../../data/sql.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { bfrdCustomer, type Customer } from '../../../data/tables/customers.ts';
import { inLanguages } from '../../../data/tables/table.ts';
import texts from './texts.ts';

type CustomerNames = Pick<Customer, `CustomerDescLan${1 | 2 | 3 | 4}`>;

/** As the header of an album has it, with the customer's names and the address to show. */
export interface AlbumPlace extends CustomerNames {
  /** Null for another place. */
  CustomerID: number | null;
  /** What kind of place it is, or how to find it. Null for a customer. */
  SideImageLocationNote: string | null;
  SideImageSelectedLatitude: number | null;
  SideImageSelectedLongitude: number | null;
  /** Null where nobody knows the street, or nobody could be asked. */
  SideImageLocationAddress: string | null;
}

type Kind = 'here' | 'route' | 'online' | 'other';

/** Asks where an album belongs. Answers nothing when the user leaves it as it is. */
export async function askAlbumPlace(
  screen: ScreenController,
  current?: AlbumPlace,
): Promise<AlbumPlace | undefined> {
  const { core, tolka } = screen;
  const here = await customerHere(screen.app);
  const kinds: { kind: Kind; name: string; more: string }[] = [];
  const offer = (kind: Kind, name: string, more: string): unknown => kinds.push({ kind, name, more });
  if (here) offer('here', screen.lan(here, 'CustomerDesc'), screen.text(texts.here));
  offer('route', screen.text(texts.route), screen.text(texts.routeMore));
  if (tolka.getSetting('CustomerListInSideImage', 1)) {
    offer('online', screen.text(texts.online), screen.text(texts.onlineMore));
  }
  offer('other', screen.text(texts.other), screen.text(texts.otherMore));

  const chosen = await core.showMenuList({
    rows: kinds,
    value: kindOf(current, here?.CustomerID),
    valueField: 'kind',
    displayField: 'name',
    more: ({ more }) => more,
    title: screen.text('chooseLocationMessage'),
  });
  switch (chosen?.kind) {
    case 'here':
      return here && placeOfCustomer(here);
    case 'route':
      return pickCustomer(screen);
    case 'online': {
      const customers = await onlineCustomers(screen);
      return customers && pickCustomer(screen, customers);
    }
    case 'other':
      return core.addPanelModal('merch-albumplace', { current });
    default:
      return undefined;
  }
}

/** How the place was chosen that holds now. */
function kindOf(current: AlbumPlace | undefined, here: number | undefined): Kind | undefined {
  if (current?.CustomerID) return current.CustomerID === here ? 'here' : 'route';
  return current?.SideImageLocationNote ? 'other' : undefined;
}

type Picked = NonNullable<Screens['tolka-customerlist']['config']['customers']>;

async function pickCustomer({ core }: ScreenController, customers?: Picked): Promise<AlbumPlace | undefined> {
  const picked = await core.addPanelModal('tolka-customerlist', {
    isSideImage: 1,
    customers,
    width: '100%',
    height: '100%',
  });
  return picked && placeOfCustomer(picked);
}

/** The album of a customer. */
export const placeOfCustomer = ({
  CustomerID,
  CustomerDescLan1,
  CustomerDescLan2,
  CustomerDescLan3,
  CustomerDescLan4,
}: CustomerNames & Pick<Customer, 'CustomerID'>): AlbumPlace => ({
  CustomerID,
  CustomerDescLan1,
  CustomerDescLan2,
  CustomerDescLan3,
  CustomerDescLan4,
  SideImageLocationNote: null,
  SideImageSelectedLatitude: null,
  SideImageSelectedLongitude: null,
  SideImageLocationAddress: null,
});

// The customer where he stands ----------------------------------------------------------------------------------------

/** So many metres around him, the nearest shop is the one that he photographs. */
const AROUND = 100;
/** Where he was earlier, in milliseconds, says nothing of where he is. */
const FRESH = 3 * 60_000;
/** Degrees that are more than that distance, everywhere between the polar circles. */
const MARGIN = 0.003;

const CUSTOMERS_AROUND = sql<Customer, [south: number, north: number, west: number, east: number]>`
  SELECT * FROM bfrdCustomer WHERE Latitude BETWEEN ? AND ? AND Longitude BETWEEN ? AND ?`;

/** The customer who is visited; else the nearest one, if the device knows of one close by. */
function customerHere({ core, customer, data, device }: App): Promise<Customer | undefined> {
  const visited = core.getIntSetting('VisitCustomerID', 0);
  return data.transaction(async (tx) => {
    if (visited) return customer.getCustomer(tx, visited);
    const { lastPosition, lastPositionDate } = device;
    const { latitude, longitude } = lastPosition;
    if (!lastPositionDate || core.getDate().getTime() - lastPositionDate.getTime() > FRESH) return undefined;
    const south = latitude - MARGIN;
    const west = longitude - MARGIN;
    const around = await tx.getData(CUSTOMERS_AROUND, south, latitude + MARGIN, west, longitude + MARGIN);
    const [nearest] = around
      .map((one) => ({ one, metres: getDistance(latitude, longitude, one.Latitude!, one.Longitude!) }))
      .filter(({ metres }) => metres <= AROUND)
      .toSorted((a, b) => a.metres - b.metres);
    return nearest?.one;
  });
}

// Customers whom only the company knows -------------------------------------------------------------------------------

/** What the company tells of them: as lists show a customer. */
const ONLINE_CUSTOMER = {
  columns: {
    ...bfrdCustomer.columns,
    ...inLanguages('GeoDesc'),
    ...inLanguages('ParentGeoDesc'),
    ...inLanguages('PaymentMethod'),
  },
};

/** Those who may be photographed. Answers nothing where there are none or nobody answers, which the user has been told. */
async function onlineCustomers({ core, sync }: ScreenController): Promise<Picked | undefined> {
  const found: Outcome<{ data: unknown }> = await sync.request('GetSideImageOnlineCustomers');
  if (!found.ok) return tellWhy(core, found);
  const customers = asRows(ONLINE_CUSTOMER, found.reply.data, ['CustomerID', 'CustomerDescLan1']);
  // Other salesmen see to them: on this route they have neither a place nor work that waits.
  if (customers.length > 0) return customers.map((one) => ({ ...one, CustomerSequence: 0, Distance: null }));
  await core.showMessage('noCustomer');
  return undefined;
}

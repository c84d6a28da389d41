/** The shop of a customer: its locations on the way through it, and what belongs there. */
import { grouped } from '../../base/arrays.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Location, LocationItem, RentalArea } from '../../data/tables/locations.ts';
import { readLocations } from '../../documents/shop.ts';
import { searchBy } from '../../kit/search.ts';

/** The values of `LocationTrackModeID`. Locations of a further kind, 4, are looked at as well. */
export const TrackMode = { must: 1, optional: 2, none: 3 } as const;
/** The values of `LocationTrackStageID`: looked at before it was filled, and after. */
export const Stage = { open: 1, before: 2, done: 3 } as const;

export interface ShopLocation extends Location {
  readonly items: readonly PlacedItem[];
  readonly rentals: readonly RentalArea[];
  /** There are questionnaires about it. */
  readonly isAsked: boolean;
}

/** An item, and what the company expects of it at one location. */
export interface PlacedItem {
  readonly item: Item;
  readonly place: LocationItem;
}

const PLACES = sql<LocationItem, [customerId: number]>`
  SELECT p.* FROM bfrdLocationItem p JOIN bfrdLocation l ON l.LocationID = p.LocationID WHERE l.CustomerID = ?`;
const ITEMS = sql<Item, [customerId: number]>`
  SELECT * FROM bfrdItem WHERE ItemID IN (
    SELECT p.ItemID FROM bfrdLocationItem p JOIN bfrdLocation l ON l.LocationID = p.LocationID WHERE l.CustomerID = ?)
  ORDER BY ItemNumber`;
const RENTALS = sql<RentalArea, [customerId: number]>`
  SELECT r.* FROM bfrdLocationRentalAreaDetail r JOIN bfrdLocation l ON l.LocationID = r.LocationID
  WHERE l.CustomerID = ? ORDER BY r.RentalAreaID`;

const ASKED = sql<{ LocationID: number }, [customerId: number]>`
  SELECT a.LocationID FROM bfrdMSGroupLocation a JOIN bfrdLocation l ON l.LocationID = a.LocationID WHERE l.CustomerID = ?`;

/** Finds locations by the name that the screen shows. */
export const locationSearch = (screen: ScreenController) =>
  searchBy<Location>((location) => [screen.lan(location, 'LocationDesc')]);

/** The item as it is counted on shelves and in the storeroom: goods by weight by their pieces, and all in the unit that the keypad begins with. */
export function onShelf(item: Item): Item {
  if (item.IsCWItem !== 1) {
    const { DefaultSalesUnit, ItemDefaultLocationTrackingUnitID: unit } = item;
    return { ...item, ItemDefaultLocationTrackingUnitID: unit || DefaultSalesUnit };
  }
  const DefaultSalesUnit = item.ItemCWDefaultSellUnitID ?? item.ItemCWUnitID1 ?? item.ItemUnitID1;
  return {
    ...item,
    IsCWItem: 0,
    NumberOfUnits: item.CWNumberOfUnits ?? 1,
    ItemUnitID1: item.ItemCWUnitID1 ?? item.ItemUnitID1,
    ItemUnitID2: item.ItemCWUnitID2,
    ItemUnitID3: item.ItemCWUnitID3,
    ItemUnitID4: item.ItemCWUnitID4,
    ItemPackSize12: item.ItemCWPackSize12,
    ItemPackSize23: item.ItemCWPackSize23,
    ItemPackSize34: item.ItemCWPackSize34,
    DefaultSalesUnit,
    ItemDefaultLocationTrackingUnitID: item.ItemCWDefaultLocationTrackingUnitID || DefaultSalesUnit,
  };
}

/** Those in use, with their items; none where the customer has no shelves that the company knows. */
export async function readShop(tx: Transaction, customerId: number): Promise<readonly ShopLocation[]> {
  const locations = await readLocations(tx, customerId);
  const items = (await tx.getData(ITEMS, customerId)).map(onShelf);
  const placesOf = grouped(await tx.getData(PLACES, customerId), ({ LocationID }) => LocationID);
  const rentalsOf = grouped(await tx.getData(RENTALS, customerId), ({ LocationID }) => LocationID);
  const asked = new Set((await tx.getData(ASKED, customerId)).map(({ LocationID }) => LocationID));
  return locations.map((location) => {
    const places = new Map(placesOf.get(location.LocationID)?.map((place) => [place.ItemID, place]));
    return {
      ...location,
      rentals: rentalsOf.get(location.LocationID) ?? [],
      isAsked: asked.has(location.LocationID),
      items: items.flatMap((item) => {
        const place = places.get(item.ItemID);
        return place ? [{ item, place }] : [];
      }),
    };
  });
}

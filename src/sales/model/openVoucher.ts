/** Reads what a new voucher for a customer is made of. Everything after that happens in memory. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import type { VoucherKind } from './kinds.ts';
import type { OfferedItem } from './lines.ts';
import type { Place } from './places.ts';
import {
  FURTHER_CLASSES,
  ITEMS,
  type ItemPlace,
  PRICES,
  VAN_BATCHES,
  VAN_PLACES,
  VOUCHER_CUSTOMER,
} from './queries.ts';
import { termsOf } from './terms.ts';
import { Voucher } from './Voucher.ts';

export interface OpenedVoucher {
  voucher: Voucher;
  customer: Customer;
}

/** Nothing when the customer is not known. */
export function openVoucher(
  app: App,
  kind: VoucherKind,
  customerId: number,
): Promise<OpenedVoucher | undefined> {
  return app.data.transaction(async (tx) => {
    const customer = await tx.getRecord(VOUCHER_CUSTOMER, customerId);
    if (!customer) return undefined;
    const [rows, prices, places] = await Promise.all([
      tx.getData(ITEMS[kind.offers], customerId),
      readPrices(app, tx, customer),
      readPlaces(tx, customerId),
    ]);
    const voucher = new Voucher(kind, termsOf(app, customer), app.tolka.itemUnits);
    voucher.places.Invoice = places;
    const items = rows.map(
      (row): OfferedItem => ({
        ...row,
        ...stockOf(row, places),
        selling: prices.selling.get(row.ItemID),
        returning: prices.returning.get(row.ItemID),
      }),
    );
    voucher.offer(items);
    return { voucher, customer };
  });
}

interface Prices {
  selling: Map<number, PriceListEntry>;
  returning: Map<number, PriceListEntry>;
}

/** The value of `PriceListOverItem` with which further price classes of a customer go before his own. */
const HAS_FURTHER_CLASSES = 1;

async function readPrices(app: App, tx: Transaction, { ClassID, CustomerID }: Customer): Promise<Prices> {
  const own = new Map((await tx.getData(PRICES, ClassID)).map((price) => [price.ItemID, price]));
  const prices = { selling: own, returning: new Map(own) };
  if (app.tolka.getSetting('PriceListOverItem', 0) !== HAS_FURTHER_CLASSES) return prices;
  const further = await tx.getData(FURTHER_CLASSES, CustomerID, toTolkaString(app.core.getDate()));
  // The first class has the last word.
  for (const { ClassID: furtherClass } of further.reverse()) {
    for (const price of await tx.getData(PRICES, furtherClass)) {
      if (price.ClassID !== price.PriceClassID) continue;
      if (price.PListSellPrice1 >= 0) prices.selling.set(price.ItemID, price);
      if (price.PListReturnPrice1 >= 0) prices.returning.set(price.ItemID, price);
    }
  }
  return prices;
}

type PlacesOfItems = ReadonlyMap<number, readonly Place[]>;

async function readPlaces(tx: Transaction, customerId: number): Promise<PlacesOfItems> {
  const [places, batches] = await Promise.all([
    tx.getData(VAN_PLACES, customerId),
    tx.getData(VAN_BATCHES, customerId),
  ]);
  // Goods in batches are listed twice: as a whole, and batch by batch.
  return new Map([...byItem(places), ...byItem(batches)]);
}

function byItem(places: readonly ItemPlace[]): Map<number, Place[]> {
  const items = new Map<number, Place[]>();
  for (const place of places) {
    const known = items.get(place.ItemID);
    if (known) known.push(place);
    else items.set(place.ItemID, [place]);
  }
  return items;
}

function stockOf(
  { ItemID, ItemIsService }: Pick<OfferedItem, 'ItemID' | 'ItemIsService'>,
  all: PlacesOfItems,
) {
  if (ItemIsService) return { VanQty: -1, VanCWQty: -1 };
  const places = all.get(ItemID) ?? [];
  return {
    VanQty: places.reduce((sum, { ExistQty }) => sum + ExistQty, 0),
    VanCWQty: places.reduce((sum, { ExistCWQty }) => sum + ExistCWQty, 0),
  };
}

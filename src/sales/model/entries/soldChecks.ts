/** What goods that leave with an invoice have to meet, sold or given: for the whole line, or for one place that they come from. */
import type { Check } from '../../../ui/asking/agree.ts';
import { isDeliveredWith } from '../delivery/delivery.ts';
import type { VoucherKind } from '../kinds.ts';
import type { Line } from '../lines.ts';
import { sellsOnline } from '../onlineStock.ts';
import { piecesOf } from './catchWeight.ts';
import { type Entry, hasPrice, isForSale, isSoldOnCredit, notOnlyPromoted } from './lineChecks.ts';
import type { PickedEntry } from './serials.ts';

export type SoldUse = 'ItemQty' | 'BonusQty';

/** For a state, a batch or a serial. Without a place it is about the line. */
export interface SoldEntry extends PickedEntry {
  use: SoldUse;
  /** Another document says how much the customer wants: nobody has to enter that first. */
  isRequested?: true;
}
export type SoldCheck = Check<SoldEntry>;

/** Some goods are only exchanged on a replacement: what is sold of them follows what comes back. */
export const isReplaced = ({ isReplacement }: VoucherKind, line: Line): boolean =>
  isReplacement && line.DisableSoldQtyWhenReplacement === 1;

/** What is taken off a voucher needs no permission. */
export const ofGoods =
  (check: SoldCheck): SoldCheck =>
  (entry) =>
    entry.value > 0 ? check(entry) : undefined;

/** What customers have requested is brought as it is. */
export const isOpen: SoldCheck = ({ voucher }) =>
  voucher.header.SelectedInvoiceCSRArray.length > 0 ? { message: 'RequestedQtyFixed' } : undefined;

/** What was ordered is delivered, whatever the company says of the item today. */
const unlessOrdered =
  (check: SoldCheck): SoldCheck =>
  (entry) =>
    entry.voucher.delivered.has(entry.line.ItemID) ? undefined : check(entry);

export const isPromoted = ofGoods(unlessOrdered(notOnlyPromoted));
export const isOffered = ofGoods(unlessOrdered(isForSale));
export const isOnCredit = ofGoods(unlessOrdered(isSoldOnCredit));
export const isPriced = ofGoods(hasPrice('Invoice'));

/** How much leaves with the line in all, sold and given. A place adds to the others. */
function leaving({ line, use, place, value }: SoldEntry): number {
  const { BonusQty, ItemQty, [`Selected${use}` as const]: placed } = line.Invoice;
  const wanted = place ? placed + value - place[use] : value;
  return wanted + (use === 'ItemQty' ? BonusQty : ItemQty);
}

// Stock ---------------------------------------------------------------------------------------------------------------

/** The value of `ItemsAppearInTheOnlineInvoiceScreen` with which nothing is ordered beside what is sold. */
const ONLY_IN_STOCK = 2;

/** Whether the customer says first how much he wants, and gets what the warehouse has of it. */
export const isOrderedFirst = ({ app, voucher }: Pick<Entry, 'app' | 'voucher'>): boolean =>
  sellsOnline(voucher) && app.tolka.getSetting('ItemsAppearInTheOnlineInvoiceScreen', 0) !== ONLY_IN_STOCK;

export const isInStock: SoldCheck = (entry) => {
  const { app, line, place, use, value, voucher } = entry;
  if (value === 0) return undefined;
  if (isOrderedFirst(entry)) {
    const { ItemIsService, VanQty } = line;
    const ordered = entry.isRequested ? Number.POSITIVE_INFINITY : line.InvoiceItemOrderedQty;
    const there = ItemIsService ? Number.POSITIVE_INFINITY : VanQty;
    if (leaving(entry) > Math.min(ordered, there)) {
      return { message: ordered > there ? 'QtyOverOnlineWHQty' : 'QtyOverOrderedQty' };
    }
  }
  if (line.ItemIsService) return undefined;
  const isAtPlace = !place || value + place.TotalQty - place[use] <= place.ExistQty;
  const isOnVan = isDeliveredWith(app, voucher, 'loadedFor') || leaving(entry) <= line.VanQty;
  return isAtPlace && isOnVan ? undefined : { message: overStock(entry) };
};

/** How many pieces of goods by weight can leave like this, beside the others of the voucher. */
export function piecesLeft({ line, place, use }: Pick<SoldEntry, 'line' | 'place' | 'use'>): number {
  const other = piecesOf[use === 'ItemQty' ? 'BonusQty' : 'ItemQty'];
  const onVan = line.VanCWQty - line.Invoice[other];
  if (!place) return onVan;
  const elsewhere = line.Invoice.places.reduce((sum, one) => sum + one[piecesOf[use]], -place[piecesOf[use]]);
  return Math.min(place.ExistCWQty - place[other], onVan - elsewhere);
}

export const overStock = ({ voucher }: Pick<Entry, 'voucher'>): string =>
  sellsOnline(voucher) ? 'QtyOverOnlineWHQty' : 'QtyOverVan';

// Agreed before -------------------------------------------------------------------------------------------------------

const GIFT = 8;

/** Gifts have a limit for each customer and period; without one he gets none. */
export const isWithinGiftLimit: SoldCheck = (entry) => {
  const { app, line, value, voucher } = entry;
  const isLimited =
    voucher.kind.isGiftDelivery || app.tolka.getSetting('ShowGiftItemsInFreeVoucher', 0) !== 0;
  const isGift = line.ItemKindID === GIFT && isLimited;
  if (value === 0 || !(isGift || voucher.kind.isGiftIssue)) return undefined;
  const left = voucher.gifts.get(line.ItemID) ?? 0;
  return leaving(entry) > left ? { message: 'QtyExceedLimit' } : undefined;
};

export const isOrdered: SoldCheck = ({ app, line, place, use, value, voucher }) => {
  const order = voucher.delivered.get(line.ItemID);
  if (!order || !isDeliveredWith(app, voucher, 'noMore')) return undefined;
  const wanted = place ? line.Invoice[`Selected${use}`] + value - place[use] : value;
  return wanted > order.OrderItemQty ? { message: 'QtyExceedDeliveryOrderQty' } : undefined;
};

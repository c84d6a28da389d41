/**
 * How much of an item is sold, and how much is given with it: typed for the line, or for one state, batch or serial of it, which
 * the line follows. What is sold by weight is typed by its weight or in pieces, and each brings the other along.
 */
import type { App } from '../../../app.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { isNotTooMuch, isWholePack } from '../../../documents/itemChecks.ts';
import { type Pieces, type Taken, type Tracking, trackingOf } from '../../../documents/places.ts';
import { isSeen, mayPick } from '../../../documents/serials.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { sellsOnline } from '../onlineSales.ts';
import { isDeliveredWith } from '../sources/orderDelivery.ts';
import type { Voucher } from '../Voucher.ts';
import type { VoucherKind } from '../voucherKinds.ts';
import {
  followsPieces,
  guessedPieces,
  notByPieces,
  notByWeight,
  piecesOf,
  weightWith,
} from './catchWeight.ts';
import { type Entry, hasPrice } from './lineEntry.ts';
import { atUsualPlace, takeAt } from './placedQuantity.ts';
import {
  allowedBefore,
  isBonusApproved,
  isForSale,
  isSoldOnCredit,
  mayGiveBonus,
  notOnlyPromoted,
  overStock,
} from './quantityChecks.ts';
import { isPickApproved, type PickedEntry } from './serials.ts';

export type SoldUse = 'ItemQty' | 'BonusQty';

/** A quantity of a state, a batch or a serial. Without a place it is about the line. */
export interface SoldEntry extends PickedEntry {
  use: SoldUse;
  /** Another document says how much the customer wants: nobody has to enter that first. */
  isRequested?: true;
  /** Of what is sold by weight: it is another piece, not another weight of the same ones. */
  isCountedAnew?: true;
}
type SoldCheck = Check<SoldEntry>;

// What it has to meet -------------------------------------------------------------------------------------------------

/** Whether an item is only exchanged on a replacement: what is sold of it follows what comes back. */
export const isReplaced = ({ isReplacement }: VoucherKind, line: Line): boolean =>
  isReplacement && line.DisableSoldQtyWhenReplacement === 1;

/** What is taken off a voucher needs no permission. */
const ofGoods =
  (check: SoldCheck): SoldCheck =>
  (entry) =>
    entry.value > 0 ? check(entry) : undefined;

/** What customers have requested is brought as it is. */
const isOpen: SoldCheck = ({ voucher }) =>
  voucher.header.SelectedInvoiceCSRArray.length > 0 ? { message: 'RequestedQtyFixed' } : undefined;

/** What was ordered is delivered, whatever the company says of the item today. */
const unlessOrdered =
  (check: SoldCheck): SoldCheck =>
  (entry) =>
    entry.voucher.delivered.has(entry.line.ItemID) ? undefined : check(entry);

const isPromoted = ofGoods(unlessOrdered(notOnlyPromoted));
const isOffered = ofGoods(unlessOrdered(isForSale));
const isOnCredit = ofGoods(unlessOrdered(isSoldOnCredit));
const isPriced = ofGoods(hasPrice('Invoice'));

/** How much leaves with the line in all, sold and given. A place adds to the others. */
function leaving({ line, use, place, value }: SoldEntry): number {
  const { BonusQty, ItemQty, [`Selected${use}` as const]: placed } = line.Invoice;
  const wanted = place ? placed + value - place[use] : value;
  return wanted + (use === 'ItemQty' ? BonusQty : ItemQty);
}

/** The value of `ItemsAppearInTheOnlineInvoiceScreen` with which nothing is ordered beside what is sold. */
const ONLY_IN_STOCK = 2;

/** Whether the customer says first how much he wants, and gets what the warehouse has of it. */
export const isOrderedFirst = ({ app, voucher }: Pick<Entry, 'app' | 'voucher'>): boolean =>
  voucher.kind.isOrderedFirst &&
  sellsOnline(voucher) &&
  app.tolka.getSetting('ItemsAppearInTheOnlineInvoiceScreen', 0) !== ONLY_IN_STOCK;

const isInStock: SoldCheck = (entry) => {
  const { app, line, place, use, value, voucher } = entry;
  if (value === 0 || voucher.terms.counter?.sellsBelowZero) return undefined;
  if (isOrderedFirst(entry)) {
    const { ItemIsService, VanQty } = line;
    const ordered = entry.isRequested ? Number.POSITIVE_INFINITY : line.InvoiceItemOrderedQty;
    const there = ItemIsService ? Number.POSITIVE_INFINITY : VanQty;
    if (leaving(entry) > Math.min(ordered, there)) {
      return ordered > there ? overStock(entry, there) : { message: 'QtyOverOrderedQty' };
    }
  }
  if (line.ItemIsService) return undefined;
  const isAtPlace = !place || value + place.TotalQty - place[use] <= place.ExistQty;
  const isOnVan = isDeliveredWith(app, voucher, 'loadedFor') || leaving(entry) <= line.VanQty;
  if (!isAtPlace) return overStock(entry, place.ExistQty);
  return isOnVan ? undefined : overStock(entry, line.VanQty);
};

/** How many pieces of goods by weight can leave like this, beside the others of the voucher. */
function piecesLeft({ line, place, use, voucher }: SoldEntry): number {
  if (voucher.terms.counter?.sellsBelowZero) return Number.POSITIVE_INFINITY;
  const other = piecesOf[use === 'ItemQty' ? 'BonusQty' : 'ItemQty'];
  const onVan = line.VanCWQty - line.Invoice[other];
  if (!place) return onVan;
  const elsewhere = line.Invoice.places.reduce((sum, one) => sum + one[piecesOf[use]], -place[piecesOf[use]]);
  return Math.min(place.ExistCWQty - place[other], onVan - elsewhere);
}

const GIFT = 8;

/** Gifts have a limit for each customer and period; without one he gets none. */
const isWithinGiftLimit: SoldCheck = (entry) => {
  const { app, line, value, voucher } = entry;
  const isLimited =
    voucher.kind.isGiftDelivery || app.tolka.getSetting('ShowGiftItemsInFreeVoucher', 0) !== 0;
  const isGift = line.ItemKindID === GIFT && isLimited;
  if (value === 0 || !(isGift || voucher.kind.isGiftIssue)) return undefined;
  const left = voucher.gifts.get(line.ItemID) ?? 0;
  return leaving(entry) > left ? { message: 'QtyExceedLimit' } : undefined;
};

/** Some companies let a customer have no more than he has ordered. */
const isOrdered: SoldCheck = ({ app, line, place, use, value, voucher }) => {
  const order = voucher.delivered.get(line.ItemID);
  if (!order || !isDeliveredWith(app, voucher, 'noMore')) return undefined;
  const wanted = place ? line.Invoice[`Selected${use}`] + value - place[use] : value;
  return wanted > order.OrderItemQty ? { message: 'QtyExceedDeliveryOrderQty' } : undefined;
};

/** Pieces that were counted have to go with their weight. */
const weighsItsPieces: SoldCheck = (entry) => {
  const { isCountedAnew, line, place, use } = entry;
  return line.IsCWItem && !isCountedAnew
    ? notByWeight(entry, (place ?? line.Invoice)[piecesOf[use]])
    : undefined;
};

const size = [isWholePack, isNotTooMuch, weighsItsPieces] as const;
const picked = [isSeen, isPickApproved] as const;
const isApproved = isBonusApproved('Invoice');
const before = allowedBefore('Invoice');

/** The checks in the order in which the user hears of them, by what is entered and where. */
// biome-ignore format: to be read as a table
const checks: Record<SoldUse, Record<'line' | Tracking, readonly SoldCheck[]>> = {
  ItemQty: {
    line:    [isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, isWithinGiftLimit, isOrdered, ...before],
    Status:  [isPromoted, isOffered, isOnCredit, isPriced, isWithinGiftLimit, isInStock, ...size, isOrdered, ...before],
    Coupone: [isPromoted, isOffered, isOnCredit, isPriced, isWithinGiftLimit, isInStock, ...size, isOrdered, ...before],
    Batch:   [isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, ...before],
    Serial:  [isPromoted, isOffered, mayPick, isOnCredit, isPriced, isInStock, isWithinGiftLimit, isOrdered, ...size, ...picked, ...before],
  },
  BonusQty: {
    line:    [mayGiveBonus, isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, isWithinGiftLimit, isApproved],
    Status:  [mayGiveBonus, isPromoted, isPriced, isOffered, isOnCredit, isInStock, ...size, isWithinGiftLimit, isApproved],
    Coupone: [mayGiveBonus, isPromoted, isPriced, isOffered, isOnCredit, isInStock, ...size, isWithinGiftLimit, isApproved],
    Batch:   [isPromoted, isPriced, isOffered, mayGiveBonus, isOnCredit, isInStock, ...size, isApproved],
    Serial:  [isPromoted, mayGiveBonus, mayPick, isWithinGiftLimit, isPriced, isOffered, isOnCredit, isInStock, ...size, ...picked, isApproved],
  },
};

// For the line, or for a place ----------------------------------------------------------------------------------------

/** Answers whether it was taken. */
export async function enterSoldQuantity(typed: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  const entry = atUsualPlace(typed, 'Invoice', typed.use);
  const { line, place, use, value, voucher } = entry;
  const tracking = trackingOf(line);
  if (!(await agree([isOpen, ...checks[use][place ? tracking : 'line']], entry, asker))) return false;
  // A line with a state is what its states hold. Batches and serials first fill what has no place yet.
  const taken = { [use]: value, ...weighed(entry) };
  const isWanted = use === 'ItemQty' && sellsOnline(voucher) && (entry.isRequested || !isOrderedFirst(entry));
  if (!place) voucher.enter(line, 'Invoice', { ...taken, ...(isWanted && { ItemOrderedQty: value }) });
  else {
    takeAt({ ...entry, part: 'Invoice', place }, taken, tracking !== 'Status');
    if (isWanted) voucher.enter(line, 'Invoice', { ItemOrderedQty: line.InvoiceItemQty });
  }
  return true;
}

/** A weight without pieces is taken for as many as usually weigh so much, as far as there are so many. */
function weighed(entry: SoldEntry): Partial<Taken & Pieces> {
  const { isCountedAnew, line, place, use, value } = entry;
  const pieces = (place ?? line.Invoice)[piecesOf[use]];
  if (!line.IsCWItem || (pieces > 0 && value > 0 && !isCountedAnew)) return {};
  const most = Math.max(1, piecesLeft(entry));
  return { [piecesOf[use]]: Math.min(guessedPieces(line, value), most) };
}

// From a warehouse that is asked online -------------------------------------------------------------------------------

const wanted: readonly SoldCheck[] = [
  isOpen,
  isPromoted,
  isOffered,
  isOnCredit,
  isPriced,
  isWholePack,
  isNotTooMuch,
  ...before.map(
    (check): SoldCheck =>
      (entry) =>
        check({ ...entry, value: soldOf(entry.line, entry.value) }),
  ),
];

/** As much of what the customer wants as the warehouse has beside what he is given. */
export const soldOf = ({ InvoiceBonusQty, ItemIsService, VanQty }: Line, wanted: number): number =>
  ItemIsService ? wanted : Math.min(wanted, Math.max(0, VanQty - InvoiceBonusQty));

/** What the customer wants of a warehouse that is asked online. He gets as much of it as there is. */
export async function enterWantedQuantity(entry: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  if (!(await agree(wanted, entry, asker))) return false;
  const { line, value, voucher } = entry;
  const ItemQty = soldOf(line, value);
  // Nobody has counted them yet.
  const pieces = line.IsCWItem && { ItemCWQty: guessedPieces(line, ItemQty) };
  voucher.enter(line, 'Invoice', { ItemOrderedQty: value, ItemQty, ...pieces });
  return true;
}

// In pieces -----------------------------------------------------------------------------------------------------------

/** The `value` counts pieces here; `use` says whether they are sold or given. */
type PiecesCheck = SoldCheck;

const weightOf = ({ line, place, use }: SoldEntry): number => (place ?? line.Invoice)[use];

const isTakenOffByWeight: PiecesCheck = (entry) =>
  entry.value === 0 && weightOf(entry) > 0 && !followsPieces(entry)
    ? { message: 'CWQuantityCantBeZero' }
    : undefined;

const isCountedInStock: PiecesCheck = (entry) => {
  const { line, place, value } = entry;
  const isThere = line.ItemIsService || value <= piecesLeft(entry);
  return isThere ? undefined : overStock(entry, place?.ExistCWQty ?? line.VanCWQty, true);
};

/** Some orders are delivered to the piece. */
const isOrderedToThePiece: PiecesCheck = ({ app, line, use, value, voucher }) => {
  const order = voucher.delivered.get(line.ItemID);
  if (!order || use !== 'BonusQty' || !isDeliveredWith(app, voucher, 'toThePiece')) return undefined;
  return value > order.OrderItemBonusCustomCWQty ? { message: 'QtyExceedDeliveryOrderQty' } : undefined;
};

const isWeightApproved: PiecesCheck = (entry) => notByPieces(entry, weightOf(entry));

/** The weight that comes with them has to be there as well. */
const isWeightInStock: PiecesCheck = (entry) =>
  isInStock({ ...entry, value: weightWith(entry, weightOf(entry)) });

/** A price that was allowed holds for a weight. */
const piecesBefore = allowedBefore('Invoice').map(
  (check): PiecesCheck =>
    (entry) =>
      check({ ...entry, value: weightWith(entry, weightOf(entry)) }),
);

const sale = [isPromoted, isOffered, isOnCredit, isPriced] as const;
const counted = [
  isTakenOffByWeight,
  isCountedInStock,
  isOrderedToThePiece,
  isWeightApproved,
  isWeightInStock,
  isNotTooMuch,
];
const piecesChecks: Record<SoldUse, readonly PiecesCheck[]> = {
  ItemQty: [...sale, ...counted, ...piecesBefore],
  BonusQty: [mayGiveBonus, ...sale, ...counted, isBonusApproved('Invoice', 'ItemBonusCWQty')],
};

/** Pieces of what is sold by weight. They bring their usual weight, until somebody weighs them. */
export async function enterSoldPieces(typed: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  const entry = atUsualPlace(typed, 'Invoice', piecesOf[typed.use]);
  const { line, place, use, value, voucher } = entry;
  if (!(await agree([isOpen, ...piecesChecks[use]], entry, asker))) return false;
  const taken = { [piecesOf[use]]: value, [use]: weightWith(entry, weightOf(entry)) };
  if (place) takeAt({ ...entry, part: 'Invoice', place }, taken);
  else voucher.enter(line, 'Invoice', taken);
  return true;
}

// As much as he needs, or pays ----------------------------------------------------------------------------------------

/** Begins the invoice anew with what its customer usually needs, as far as there is of it. Goods that are entered may keep others out. */
export async function fillInvoiceItemsSuggestedQty(
  run: { app: App; voucher: Voucher },
  isOffered: (line: Line) => boolean,
  asker: Asker<SoldEntry>,
): Promise<void> {
  const { app, voucher } = run;
  voucher.clear();
  const enter = voucher.terms.AllowOnlineInvoice ? enterWantedQuantity : enterSoldQuantity;
  for (const line of voucher.lines) {
    const value = suggestedFor(app, line);
    if (value > 0 && isOffered(line)) await enter({ ...run, line, use: 'ItemQty', value }, asker);
  }
}

/**
 * How much of an item is filled in: whole packs where the company wants that, rather one more than was suggested, but none that is not
 * there.
 */
function suggestedFor({ tolka, utils }: App, line: Line): number {
  const {
    InvocieItemSuggestedQty: suggested,
    InvoiceItemPriceUnit1,
    ItemIsService,
    VanQty,
    ViewInSales,
  } = line;
  if (suggested <= 0 || InvoiceItemPriceUnit1 <= 0 || !ViewInSales) return 0;
  const most = tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY);
  const there = Math.min(ItemIsService ? Number.POSITIVE_INFINITY : VanQty, most);
  const quantity = Math.min(suggested, there);
  const up = utils.getEnforceMinUnitPolicy(line, quantity, 'Sell', suggested > there);
  return up <= there ? up : utils.getEnforceMinUnitPolicy(line, quantity, 'Sell', true);
}

/** Enough to see what a piece costs, however little that is. */
const MANY = 1000;
/** Packs may be cheaper than their pieces, and their number depends on the quantity. */
const STEPS = 4;

/** How much a customer gets for his money: the quantity that comes closest to a value of the line. Nothing where it costs nothing. */
export function quantityForTotal(voucher: Voucher, line: Line, total: number): number | undefined {
  const worth = (ItemQty: number) => voucher.totalsWith(line, 'Invoice', { ItemQty }).InvoiceItemTotalVal;
  const others = worth(0);
  let quantity = MANY;
  for (let step = 0; step < STEPS && quantity > 0; step++) {
    const value = worth(quantity) - others;
    if (value <= 0) return undefined;
    quantity = Math.round(exact((total / value) * quantity));
  }
  return quantity;
}

/**
 * How much of an item comes back, and how much of it as free goods: typed for the line, or for one state, batch or serial of it,
 * which the line follows. Against an invoice, the invoice says what and how much the customer may return. What promotions gave is
 * calculated, and only finds its places here.
 */
import { isInWholePacks, isNotTooMuch } from '../../../documents/itemChecks.ts';
import {
  isToldOneByOne,
  type Pieces,
  type PlacedQuantities,
  type Taken,
  type Tracking,
  trackingOf,
  untaken,
} from '../../../documents/places.ts';
import { isSeen, mayPick, mayType } from '../../../documents/serials.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { serialPlace, usualFirst } from '../returns/returnPlaces.ts';
import {
  type EarlierSale,
  invoiceKeyOf,
  quantityOf,
  returnableQty,
  type SoldLine,
} from '../returns/soldBefore.ts';
import type { Voucher } from '../Voucher.ts';
import { kindNames } from '../voucherKinds.ts';
import { guessedPieces, piecesOf, weightWith } from './catchWeight.ts';
import type { Entry } from './lineEntry.ts';
import { atUsualPlace, takeAt } from './placedQuantity.ts';
import {
  allowedBefore,
  isBonusApproved,
  isInBatch,
  isOfBatch,
  isOnce,
  mayGiveBonus,
} from './quantityChecks.ts';
import { isPickApproved, mayTakeAll } from './serials.ts';
import { enterSoldQuantity, isReplaced } from './soldQuantity.ts';
import './messages.ts';

/** What is entered of a return: paid goods, or such as were given free. What promotions gave is calculated. */
export type ReturnedUse = 'ItemQty' | 'BonusQty';

export interface ReturnEntry extends Entry {
  use: ReturnedUse;
  /** A state, a batch or a serial. Without one it is about the line. */
  place?: PlacedQuantities | undefined;
  /** Tapped in a list, not read from the goods. */
  isByHand?: boolean;
  /** Of what comes back by weight: it is another piece, not another weight of the same ones. */
  isCountedAnew?: true;
}
type ReturnCheck = Check<ReturnEntry>;

// What it has to meet -------------------------------------------------------------------------------------------------

/** How much the line will have of it. A place adds to what lies in the others. */
const wanted = ({ line, use, place, value }: ReturnEntry): number =>
  place ? line.Return[`Selected${use}`] + value - place[use] : value;

const mayReturn: ReturnCheck = ({ app, voucher }) =>
  voucher.terms.createReturnPriv
    ? undefined
    : { message: 'NoPrivilegeToCreate', params: [app.core.getText(kindNames.return)] };

/** What is taken off a voucher needs no price. */
const isNotBlocked: ReturnCheck = ({ app, line, value }) =>
  value > 0 && (line.rfi?.InvoiceItemPrice ?? line.ReturnItemPriceUnit1) < 0
    ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
    : undefined;

const isReturnable: ReturnCheck = ({ line }) =>
  line.ViewInReturn ? undefined : { message: 'CantReturnItem' };

/**
 * Where the invoice spread its prices over free goods, these come back as paid ones. Whoever returns them as a bonus cannot
 * return them twice.
 */
const isOnInvoice: ReturnCheck = (entry) => {
  const { app, line, use, voucher } = entry;
  const { rfi, rfmi } = line;
  if (rfmi && voucher.kind.isMultiInvoiceReturn && use === 'ItemQty' && wanted(entry) > quantityOf(rfmi)) {
    const left = app.utils.unitText(line, quantityOf(rfmi)) || '0';
    return { message: 'QtyOverInvoices', params: [left] };
  }
  if (!voucher.rfi) return undefined;
  if (!rfi) return { message: 'QtyOverInvoice' };
  const other = use === 'ItemQty' ? line.ReturnBonusQty : line.ReturnItemQty;
  const isTooMuch =
    wanted(entry) > (use === 'ItemQty' ? returnableQty(rfi) : rfi.InvoiceItemBonusCustomQty) ||
    (!rfi.isNetPrice && wanted(entry) + other > returnableQty(rfi));
  return isTooMuch ? { message: 'QtyOverInvoice' } : undefined;
};

const isWholePack: ReturnCheck = isInWholePacks('Return');

/** What a customer has asked to give back, and the company has agreed to, comes back as it is. */
const isOpen: ReturnCheck = ({ voucher }) =>
  voucher.header.fetchedRequest ? { message: 'RequestedQtyFixed' } : undefined;

/** What a return to the vendor asks for was agreed before. */
const isNotAgreed: ReturnCheck = ({ app, voucher }) => {
  const mode = app.tolka.getSetting('allowEditReturnWithRTV', RequestEdit.free);
  if (voucher.header.SelectedReturnRTVArray.length === 0 || mode === RequestEdit.free) return undefined;
  const message = 'NotAllowedEditRTV';
  return mode === RequestEdit.approved
    ? { message, approval: 'RETURNEDITRTV', covers: 'all', document: 'return' }
    : { message };
};
const RequestEdit = { free: 1, never: 2, approved: 3 };

/** Some checks are for goods from an invoice only. Without one any serial may come back, and every bonus is somebody's decision. */
const againstInvoice =
  (check: ReturnCheck): ReturnCheck =>
  (entry) =>
    entry.voucher.rfi ? check(entry) : undefined;
const withoutInvoice =
  (check: ReturnCheck): ReturnCheck =>
  (entry) =>
    entry.voucher.rfi ? undefined : check(entry);

const size = [isWholePack, isNotTooMuch] as const;
const item = [mayReturn, isNotBlocked, isReturnable] as const;
const picked = [againstInvoice(mayPick), isSeen, isPickApproved] as const;
const isApproved = isBonusApproved('Return');
const before = allowedBefore('Return');

/** The checks in the order in which the user hears of them, by what is entered and where. */
// biome-ignore format: to be read as a table
const checks: Record<ReturnedUse, Record<'line' | Tracking, readonly ReturnCheck[]>> = {
  ItemQty: {
    line:    [mayReturn, isNotBlocked, isOnInvoice, isReturnable, ...size, isNotAgreed, ...before],
    Status:  [...item, isOnInvoice, ...size, isNotAgreed, ...before],
    Batch:   [...item, isOfBatch, isOnInvoice, ...size, isInBatch, isNotAgreed, ...before],
    Serial:  [...item, isOnInvoice, ...size, isOnce, ...picked, isNotAgreed, ...before],
    Coupone: [...item, isOnInvoice, ...size, isOnce, isNotAgreed, ...before],
  },
  BonusQty: {
    line:    [mayGiveBonus, ...size, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
    Status:  [...item, ...size, isOnInvoice, mayGiveBonus, isApproved, isNotAgreed],
    Batch:   [mayReturn, isOfBatch, isNotBlocked, isReturnable, ...size, isOnInvoice, isInBatch, mayGiveBonus, isApproved, isNotAgreed],
    Serial:  [mayGiveBonus, isNotBlocked, isOnce, ...picked, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
    Coupone: [mayGiveBonus, isNotBlocked, isOnce, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
  },
};

// For the line, or for a place ----------------------------------------------------------------------------------------

/** Answers whether it was taken. */
export function enterReturnedQuantity(typed: ReturnEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const entry = atUsualPlace(typed, 'Return', typed.use);
  return enter(entry, { [entry.use]: entry.value, ...piecesBeside(entry) }, asker);
}

/** Pieces of what is sold by weight, which bring their usual weight. The `value` counts them. */
export function enterReturnedPieces(typed: ReturnEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const entry = atUsualPlace(typed, 'Return', piecesOf[typed.use]);
  const { line, place, use, value: pieces } = entry;
  const weight = pieces > 0 ? weightWith(entry, (place ?? line.Return)[use]) : 0;
  return enter({ ...entry, value: weight }, { [use]: weight, [piecesOf[use]]: pieces }, asker);
}

/** A weight that nobody has counted is taken for as many pieces as usually weigh so much. */
function piecesBeside({ isCountedAnew, line, place, use, value }: ReturnEntry): Partial<Taken & Pieces> {
  const pieces = (place ?? line.Return)[piecesOf[use]];
  if (!line.IsCWItem || (pieces > 0 && value > 0 && !isCountedAnew)) return {};
  return { [piecesOf[use]]: guessedPieces(line, value) };
}

async function enter(
  entry: ReturnEntry,
  taken: Partial<Taken & Pieces>,
  asker: Asker<ReturnEntry>,
): Promise<boolean> {
  const { line, place, use, voucher } = entry;
  const tracking = trackingOf(line);
  if (!(await agree([isOpen, ...checks[use][place ? tracking : 'line']], entry, asker))) return false;
  // As much of it is sold, or nothing comes back.
  if (use === 'ItemQty' && isReplaced(voucher.kind, line)) {
    const sale = { ...entry, place: undefined, value: wanted(entry), isRequested: true } as const;
    if (!(await enterSoldQuantity(sale, asker))) return false;
  }
  if (place) {
    // A line has what its states and batches hold. Serials first fill what has no place yet.
    takeAt({ ...entry, part: 'Return', place }, taken, isToldOneByOne(line));
    return true;
  }
  voucher.enter(line, 'Return', taken);
  const [usual] = line.Return.places;
  // Free goods are taken for such as usually come back.
  if (use === 'BonusQty' && tracking === 'Status' && usual && !voucher.rfi) {
    voucher.take(line, 'Return', usual, taken);
  }
  return true;
}

// Serials -------------------------------------------------------------------------------------------------------------

/** A serial that was read from goods that come back: typed, or scanned. Any may come back that is not on the van. */
export interface ReadReturn extends Pick<Entry, 'app'> {
  voucher: Voucher;
  line: Line;
  serial: string;
  /** By hand, which the company may not want. */
  isTyped?: boolean | undefined;
}

const isNew: Check<ReadReturn> = ({ line, serial, voucher }) =>
  voucher.vanSerials.get(line.ItemID)?.has(serial) || placeOf(line, serial)?.TotalQty
    ? { message: 'ItemBatchExists', params: [serial] }
    : undefined;

/** The place that a read serial is put to: the one that the invoice names, else a new one in the usual state. */
export async function findReturnedSerial(
  read: ReadReturn,
  asker: Asker<ReadReturn>,
): Promise<PlacedQuantities | undefined> {
  const { line, voucher } = read;
  const serial = read.serial.trim();
  const [state] = usualFirst(voucher.states, line.DefaultReturnStatusID);
  if (!serial || !state || !(await agree([mayType, isNew], { ...read, serial }, asker))) return undefined;
  return placeOf(line, serial) ?? untaken(serialPlace(state, serial));
}

const placeOf = (line: Line, serial: string): PlacedQuantities | undefined =>
  line.Return.places.find(({ ItemBatch }) => ItemBatch === serial);

// From any of the customer's invoices ---------------------------------------------------------------------------------

/** The value is what comes back of this sale. */
export interface SaleEntry extends Entry {
  sale: EarlierSale;
}
type SaleCheck = Check<ReturnEntry & SaleEntry>;

/** How much of it comes back so far. */
export const returnedOf = ({ Return }: Line, sale: EarlierSale): number =>
  Return.sales.find((part) => invoiceKeyOf(part) === invoiceKeyOf(sale))?.ItemQty ?? 0;

const isLeft: SaleCheck = ({ app, line, sale, value }) =>
  value > sale.ItemQty
    ? { message: 'ExceedRemainingValue', params: [app.utils.unitText(line, sale.ItemQty)] }
    : undefined;

/** What had no price is worth nothing when it comes back. */
const hadPrice: SaleCheck = ({ app, line, sale }) =>
  sale.ItemPrice === 0
    ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
    : undefined;

/** How much comes back from one of his invoices. The line is the sum of them, in the state that the salesman has chosen. */
export async function enterReturnedSale(entry: SaleEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const { line, sale, value, voucher } = entry;
  if (!(await agree([isLeft, hadPrice], { ...entry, use: 'ItemQty' }, asker))) return false;
  const before = Object.fromEntries(line.Return.sales.map((part) => [invoiceKeyOf(part), part.ItemQty]));
  const change = value - returnedOf(line, sale);
  const place = chosenState(voucher, line);
  const quantity = (place ?? line.Return).ItemQty + change;
  const returned: ReturnEntry = { ...entry, use: 'ItemQty', place, value: quantity };
  if (!(await enterReturnedQuantity(returned, asker))) return false;
  voucher.chooseSales(line, { ...before, [invoiceKeyOf(sale)]: value });
  return true;
}

/** Batches and serials are told later, each with its state. */
const chosenState = ({ header }: Voucher, line: Line): PlacedQuantities | undefined => {
  const { places } = line.Return;
  if (trackingOf(line) !== 'Status') return undefined;
  return places.find(({ ItemStatusID }) => ItemStatusID === header.ReturnStatusID) ?? places[0];
};

/** All that has come back from invoices is in another state. */
export function changeReturnedState(voucher: Voucher, ReturnStatusID: number): void {
  voucher.change({ ReturnStatusID });
  for (const line of voucher.filled.filter(({ rfmi }) => rfmi)) {
    const { ItemQty, places } = line.Return;
    const state = chosenState(voucher, line);
    if (!state) continue;
    for (const place of places) if (place.ItemQty > 0) voucher.take(line, 'Return', place, { ItemQty: 0 });
    voucher.take(line, 'Return', state, { ItemQty });
  }
}

// A whole invoice -----------------------------------------------------------------------------------------------------

type Run = Pick<Entry, 'app' | 'voucher'>;

/** Everything that an invoice still has comes back in one step: in its batches, with its serials, and in the usual state. */
export async function returnWholeInvoice(run: Run, asker: Asker<ReturnEntry>): Promise<void> {
  const { voucher } = run;
  for (const line of voucher.lines) {
    if (!line.rfi) continue;
    const whole = wholeOf(line.rfi);
    const entry: ReturnEntry = { ...run, line, use: 'ItemQty', value: whole.ItemQty };
    if (!(await agree([mayTakeAll], entry, asker))) continue;
    if (!(await enterReturnedQuantity(entry, asker))) continue;
    if (whole.BonusQty > 0) {
      await enterReturnedQuantity({ ...entry, use: 'BonusQty', value: whole.BonusQty }, asker);
    }
    findPlaces(voucher, line);
  }
}

/** All that an invoice has left of an item. Where it spread its prices over free goods, these come back as paid ones. */
const wholeOf = (sold: SoldLine): Goods => ({
  ItemQty: returnableQty(sold),
  BonusQty: sold.isNetPrice ? sold.InvoiceItemBonusCustomQty : 0,
});
type Goods = Pick<Taken, 'ItemQty' | 'BonusQty'>;

/** Puts all of it in the usual state, as much of each batch and serial as was sold. What finds no place so is asked for in the summary. */
function findPlaces(voucher: Voucher, line: Line): void {
  const { ItemQty, BonusQty, places } = line.Return;
  const left = { ItemQty, BonusQty };
  for (const place of places.filter(({ ItemStatusID }) => ItemStatusID === places[0]!.ItemStatusID)) {
    const taken = roomFor(left, place, line.rfi!);
    left.ItemQty -= taken.ItemQty;
    left.BonusQty -= taken.BonusQty;
    voucher.take(line, 'Return', place, taken);
  }
}

function roomFor(left: Goods, { ExistQty, sold }: PlacedQuantities, { isNetPrice }: SoldLine): Goods {
  const isLimited = sold && isNetPrice;
  const ItemQty = Math.min(left.ItemQty, isLimited ? sold.ItemQty : ExistQty);
  return { ItemQty, BonusQty: Math.min(left.BonusQty, isLimited ? sold.BonusQty : ExistQty - ItemQty) };
}

/** What goods that come back have to meet. Against an invoice, the invoice says what and how much the customer may return. */

import { type PlacedQuantities, takenWith, type Use } from '../../../documents/places.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import texts from '../kindTexts.ts';
import { returnableQty } from '../returns/earlierInvoice.ts';
import { quantityOf } from '../returns/earlierSales.ts';
import { type Entry, isWhole } from './lineChecks.ts';

/** What is entered of a return: paid goods, or such as were given free. What promotions gave is calculated. */
export type ReturnedUse = 'ItemQty' | 'BonusQty';

export interface ReturnEntry extends Entry {
  use: ReturnedUse;
  /** A state, a batch or a serial. Without one it is about the line. */
  place?: PlacedQuantities | undefined;
  /** Tapped in a list, not read from the goods. */
  isByHand?: boolean;
}
export type ReturnCheck = Check<ReturnEntry>;

/** How much the line will have of it. A place adds to what lies in the others. */
export const wanted = ({ line, use, place, value }: ReturnEntry): number =>
  place ? line.Return[`Selected${use}`] + value - place[use] : value;

export const mayReturn: ReturnCheck = ({ app, voucher }) =>
  voucher.terms.createReturnPriv
    ? undefined
    : { message: 'NoPrivilegeToCreate', params: [app.core.getText(texts.return)] };

/** What is taken off a voucher needs no price. */
export const isNotBlocked: ReturnCheck = ({ app, line, value }) =>
  value > 0 && (line.rfi?.InvoiceItemPrice ?? line.ReturnItemPriceUnit1) < 0
    ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
    : undefined;

export const isReturnable: ReturnCheck = ({ line }) =>
  line.ViewInReturn ? undefined : { message: 'CantReturnItem' };

/**
 * Where the invoice spread its prices over free goods, these come back as paid ones. Whoever returns them as a bonus cannot
 * return them twice.
 */
export const isOnInvoice: ReturnCheck = (entry) => {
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

export const isWholePack: ReturnCheck = isWhole('Return');

type PlacedReturn = Check<Omit<ReturnEntry, 'use'> & { use: Use }>;

/** Each batch comes back as far as it was sold, and as far as it was given. */
export const isOfBatch: PlacedReturn = ({ line, use, place, value }) =>
  place?.sold &&
  line.rfi?.isNetPrice &&
  takenWith(true, line.Return.places, place, use) + value - place[use] > place.sold[use]
    ? { message: 'SelectedQtyExceedInvoiceBatchQty' }
    : undefined;

/** A serial comes back once, paid or free. */
export const isOnce: PlacedReturn = ({ place, use, value }) =>
  place && value + place.TotalQty - place[use] > place.ExistQty
    ? { message: 'ItemBatchExists', params: [place.ItemBatch] }
    : undefined;

/** In whatever states it does. */
export const isInBatch: PlacedReturn = ({ app, line, use, place, value }) =>
  place && takenWith(true, line.Return.places, place, 'TotalQty') + value - place[use] > place.ExistQty
    ? { message: 'QtyOverBatchQty', params: [app.utils.toUnitQty(line, place.ExistQty)] }
    : undefined;

/** What a customer has asked to give back, and the company has agreed to, comes back as it is. */
export const isOpen: ReturnCheck = ({ voucher }) =>
  voucher.header.fetchedRequest ? { message: 'RequestedQtyFixed' } : undefined;

/** What a return to the vendor asks for was agreed before. */
export const isNotAgreed: ReturnCheck = ({ app, voucher }) => {
  const mode = app.tolka.getSetting('allowEditReturnWithRTV', RequestEdit.free);
  if (voucher.header.SelectedReturnRTVArray.length === 0 || mode === RequestEdit.free) return undefined;
  const message = 'NotAllowedEditRTV';
  return mode === RequestEdit.approved
    ? { message, approval: 'RETURNEDITRTV', covers: 'all', document: 'return' }
    : { message };
};
const RequestEdit = { free: 1, never: 2, approved: 3 };

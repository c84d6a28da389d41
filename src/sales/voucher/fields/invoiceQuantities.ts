/** What is sold, and what is given with it: on the line, or state by state, batch by batch and serial by serial. */

import { trackingOf } from '../../../documents/places.ts';
import type { EntryHandlers } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import { piecesOf } from '../../model/entries/catchWeight.ts';
import { canHaveBonus } from '../../model/entries/quantityChecks.ts';
import { findSerial } from '../../model/entries/serials.ts';
import {
  enterSoldPieces,
  enterSoldQuantity,
  enterWantedQuantity,
  isOrderedFirst,
  isReplaced,
  type SoldEntry,
  type SoldUse,
} from '../../model/entries/soldQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { answer, field, type VoucherField } from '../fields.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from '../texts.ts';

const titles = { ItemQty: texts.sold, BonusQty: texts.bonus };
/**
 * Sold and free goods leave from the same stock, so each has to know the other.
 */
const others = { ItemQty: 'BonusQty', BonusQty: 'ItemQty' } as const;

type Enter = typeof enterSoldQuantity;

/**
 * The function has() is defined further down as a constant. That works because field() only keeps
 * the function given to it, which runs when the screen opens.
 */
const quantity = (use: SoldUse): VoucherField =>
  field('Invoice', (screen) => ({
    fieldName: `Invoice${use}`,
    fieldType: 'unitQty',
    title: titles[use],
    isOffered: has(screen, use),
    focusUnitFieldName: 'DefaultSalesUnit',
    // What the other use has already taken is no longer available. With 10 in the van and 2 as
    // bonus, 8 can be sold; with 8 sold, 2 are left for the bonus. Services have no stock, and
    // null stands for no limit to show.
    available: ({ Invoice, ItemIsService, VanQty }) => (ItemIsService ? null : VanQty - Invoice[others[use]]),
    ...entered(screen, use, enterSoldQuantity),
  }));

/** Beside the weight of what is sold by weight. */
const pieces = (use: SoldUse): VoucherField =>
  field('Invoice', (screen) => ({
    fieldName: `Invoice${piecesOf[use]}`,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.pieces : texts.bonusPieces,
    isOffered: (line) => Boolean(line.IsCWItem) && has(screen, use)(line),
    focusUnitFieldName: 'ItemCWDefaultSellUnitID',
    UseItemCWUnitList: true,
    // Counts like the quantity above, but in pieces. Without a finite number of pieces in the van
    // there is nothing to subtract from, so null is given.
    available: ({ Invoice, VanCWQty }) =>
      Number.isFinite(VanCWQty) ? VanCWQty - Invoice[piecesOf[others[use]]] : null,
    ...entered(screen, use, enterSoldPieces),
  }));

/** Where the warehouse is asked online, the customer says first how much he wants. */
const wanted = field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemOrderedQty',
  fieldType: 'unitQty',
  title: texts.ordered,
  isOffered: (line) => isOrderedFirst(screen) && has(screen, 'ItemQty')(line),
  focusUnitFieldName: 'DefaultSalesUnit',
  // The wish is measured against the whole stock of the van, without taking off the bonus.
  available: ({ ItemIsService, VanQty }) => (ItemIsService ? null : VanQty),
  confirm: (line, value) =>
    enterWantedQuantity({ ...screen.entry(line, value), use: 'ItemQty' }, screen.asker),
}));

/** What is only exchanged leaves as it comes back. */
const has =
  (screen: InvoiceController, use: SoldUse) =>
  (line: Line): boolean =>
    !isReplaced(screen.voucher.kind, line) &&
    (use === 'ItemQty' || line.InvoiceBonusQty > 0 || canHaveBonus(screen.app, line));

/**
 * Gives the confirm and list handlers shared by quantities and pieces. The enter function passed
 * in is the only difference, so both must take the same kind of entry.
 */
function entered(screen: InvoiceController, use: SoldUse, enter: Enter) {
  // The extras come last in the entry, so a place or flag given by the list wins over what
  // screen.entry supplies.
  const take = (line: Line, value: number, more?: Partial<SoldEntry>) =>
    enter({ ...screen.entry(line, value), use, ...more }, screen.asker);
  const ofPlace: EntryHandlers<Line> = {
    confirm: async (line, index, value, isBulk) => {
      // The tracking of the line names the array that holds its places, and the index counts
      // within that array. The list must therefore show the places in the same order.
      const place = line[`invoiceItem${trackingOf(line)}`][index]!;
      // In a bulk run the value does not count as entered by hand, and the first refusal ends the
      // run.
      return answer(await take(line, value, { place, isByHand: !isBulk }), isBulk);
    },
  };
  const ofSerial: EntryHandlers<Line> = {
    ...ofPlace,
    // A serial is one piece, so the quantity is 1. If findSerial gives no place, the answer is
    // false and nothing is entered. A typed serial also counts as entered by hand.
    add: async (line, { ItemBatch: serial, isTyped = false }) => {
      const place = await findSerial({ line, serial }, screen.asker);
      return place !== undefined && take(line, 1, { place, isTyped, isByHand: isTyped });
    },
  };
  return {
    confirm: (line: Line, value: number) => take(line, value),
    list: { feature: 'invoice', Status: ofPlace, Batch: ofPlace, Serial: ofSerial, Coupone: ofPlace },
  };
}

/**
 * The wanted quantity stands first, then what is sold, then the bonus, each with its pieces behind
 * it.
 */
export default [wanted, quantity('ItemQty'), pieces('ItemQty'), quantity('BonusQty'), pieces('BonusQty')];

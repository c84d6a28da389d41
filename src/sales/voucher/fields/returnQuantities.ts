/** What comes back, paid and free: on the line, or state by state, batch by batch and serial by serial. */
import type { EntryHandlers } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import { piecesOf } from '../../model/entries/catchWeight.ts';
import { canHaveBonus } from '../../model/entries/quantityChecks.ts';
import type { ReturnEntry, ReturnedUse } from '../../model/entries/returnedQuantity.ts';
import { enterReturnedPieces, enterReturnedQuantity } from '../../model/entries/returnedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { field, type VoucherField } from '../fields.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { returnedSerials } from '../returns/returnedSerials.ts';
import texts from '../texts.ts';

/**
 * The paid quantity is always offered. The bonus is offered if the item can have one, or if some
 * is already on the line, which could not be taken off again without its field.
 */
const has = (screen: InvoiceController, use: ReturnedUse, line: Line): boolean =>
  use === 'ItemQty' || line.ReturnBonusQty > 0 || canHaveBonus(screen.app, line);

/**
 * Unlike the sold quantity it gives no available amount, since goods that come back are not
 * limited by the stock in the van.
 */
const quantity = (use: ReturnedUse): VoucherField =>
  field('Return', (screen) => ({
    fieldName: `Return${use}`,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.returned : texts.bonusReturned,
    isOffered: (line) => has(screen, use, line),
    focusUnitFieldName: 'DefaultReturnUnit',
    ...entered(screen, use, enterReturnedQuantity),
  }));

/** Beside the weight of what is sold by weight. */
const pieces = (use: ReturnedUse): VoucherField =>
  field('Return', (screen) => ({
    fieldName: `Return${piecesOf[use]}`,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.piecesReturned : texts.bonusPieces,
    // Only lines sold by weight have pieces to return, and the rule for the bonus holds for them
    // as well.
    isOffered: (line) => Boolean(line.IsCWItem) && has(screen, use, line),
    focusUnitFieldName: 'ItemCWDefaultReturnUnitID',
    UseItemCWUnitList: true,
    ...entered(screen, use, enterReturnedPieces),
  }));

/**
 * Builds the handlers for quantities and pieces alike. Whatever the way in, by line, by place or
 * by serial, it ends in take and so in the same enter function.
 */
function entered(screen: InvoiceController, use: ReturnedUse, enter: typeof enterReturnedQuantity) {
  const take = (line: Line, value: number, more?: Partial<ReturnEntry>) =>
    enter({ ...screen.entry(line, value), use, ...more }, screen.asker);
  const ofPlace: EntryHandlers<Line> = {
    confirm: async (line, index, value, isBulk) => {
      // All places of a return are in one array, whatever the tracking of the line. The index
      // comes from the list and must fit that array. Values set by a bulk run do not count as
      // entered by hand.
      const isTaken = await take(line, value, { place: line.Return.places[index]!, isByHand: !isBulk });
      // What refuses one of many refuses the rest as well, and is said once.
      return isTaken || !isBulk ? isTaken : 'endRun';
    },
  };
  // Serials get the place handlers to build on, and a function that takes back a single piece at a
  // given place, hence the 1.
  const ofSerial = returnedSerials(screen, ofPlace, (line, place) => take(line, 1, { place }));
  return {
    // Without a place: the quantity is for the line as a whole.
    confirm: (line: Line, value: number) => take(line, value),
    list: { feature: 'return', Status: ofPlace, Batch: ofPlace, Serial: ofSerial, Coupone: ofSerial },
  };
}

/**
 * Paid goods stand before free ones, and the pieces follow the quantity they belong to.
 */
export default [quantity('ItemQty'), pieces('ItemQty'), quantity('BonusQty'), pieces('BonusQty')];

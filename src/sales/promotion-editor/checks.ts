/** What the free quantity of an item has to meet. */
import { normalPack } from '../../core/utils/units.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { guessedPieces, keepsPieces } from '../model/entries/catchWeight.ts';
import { type Entry, hasPrice } from '../model/entries/lineChecks.ts';
import { overWarehouse } from '../model/entries/orderQuantity.ts';
import { overStock } from '../model/entries/soldChecks.ts';
import type { PricedPart } from '../model/kinds.ts';
import type { PromotionOutput } from '../promotions/engine/EarnedPromotion.ts';
import type { EditedItem } from './EditedItem.ts';
import './texts.ts';

/** Points have no line: the checks of lines are none of theirs. */
export interface GivenEntry extends Entry {
  part: PricedPart;
  output: PromotionOutput;
  edited: EditedItem;
  /** What the output gives of its other items. */
  ofOthers: number;
  /** All that the voucher would have of the item. */
  total: number;
}
type GivenCheck = Check<GivenEntry>;

export const isPriced: GivenCheck = (entry) => (entry.value > 0 ? hasPrice(entry.part)(entry) : undefined);

/** Less is always taken, also where too much was chosen before less was asked for. */
export const isLeftToChoose: GivenCheck = ({ edited, ofOthers, output, value }) =>
  value > edited.EditItemQty && value + ofOthers > output.RequiredProQty
    ? { message: 'InvalidItemQty' }
    : undefined;

export const isInShare: GivenCheck = ({ edited, value }) =>
  value > (edited.item.ProQty ?? 0) ? { message: 'QtyOverExpected' } : undefined;

/** What is taken back was given by the invoice. */
export const isOnInvoice: GivenCheck = ({ edited: { item }, output, part, value }) => {
  const given = part === 'Return' ? output.output[0]?.ExistItems : undefined;
  const ofItem = given?.find(
    ({ BatchID, ItemID }) => ItemID === item.ItemID && (BatchID ?? 0) === item.BatchID,
  );
  return ofItem && value > ofItem.TotalBonusQty ? { message: 'InvalidProQty' } : undefined;
};

/** Goods of an invoice are in the van, those of an order in the warehouse. */
export const hasStock: GivenCheck = ({ app, edited, line, part, total, value, voucher }) => {
  if (value <= edited.EditItemQty) return undefined;
  if (part === 'Order') {
    const objection = overWarehouse(app, voucher, line, total);
    // Where the customer may order it all the same, it is not given away.
    return objection?.isNotice ? { message: objection.message } : objection;
  }
  const stock = edited.stockFor(part);
  const isThere = stock === undefined || (value <= stock && total <= line.VanQty);
  return isThere ? undefined : { message: overStock({ voucher }) };
};

/** Some goods are only given in cartons, say, in whatever unit these are typed. */
export const isWholeUnit: Check<Pick<GivenEntry, 'app' | 'line' | 'output' | 'value'>> = (entry) => {
  const { app, line, output, value } = entry;
  const unit = output.output[0]?.OutputPackingUnit;
  if (!unit || value % normalPack(line, unit) === 0) return undefined;
  const name = app.utils.splitUnits(line).find(({ ItemUnitID }) => ItemUnitID === unit)?.name;
  return { message: 'InvalidEnteredPackingUnit', params: [name] };
};

/** `value` counts the pieces of what is given by weight. */
export const hasWeight: GivenCheck = ({ edited }) =>
  edited.EditItemQty === 0 ? { message: 'EnterBonusQty' } : undefined;
export const isCounted: GivenCheck = ({ value }) =>
  value === 0 ? { message: 'CWQuantityCantBeZero' } : undefined;
/** Where the weight is kept or followed, the pieces are those that usually weigh that much. */
export const isNearest: GivenCheck = ({ app, edited, line, value }) =>
  !keepsPieces(app) || value === guessedPieces(line, edited.EditItemQty)
    ? undefined
    : { message: 'NearestInt' };

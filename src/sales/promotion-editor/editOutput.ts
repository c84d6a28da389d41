/**
 * Asks what an output of a promotion gives: which of its items, and how much of each.
 *
 *   const promotionItemList = await editOutput(app, { asker, output, part: 'Invoice', voucher });
 *   if (promotionItemList) voucher.choose(output, { promotionItemList });
 *
 * The editors work on a copy: whoever leaves one has changed nothing.
 */
import { type Entry, hasPrice } from '../model/entries/lineEntry.ts';
import { overStock } from '../model/entries/quantityChecks.ts';
import './texts.ts';
import type { App } from '../../app.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import { guessedPieces, keepsPieces } from '../model/entries/catchWeight.ts';
import { asRefusal, overWarehouse } from '../model/entries/orderQuantity.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import { type OutputItem, type PromotionOutput, ProType } from '../promotions/engine/EarnedPromotion.ts';
import type { EditedItem } from './EditedItem.ts';
import type { OutputEditorConfig } from './OutputEditorController.ts';

export function editOutput(
  { core }: App,
  config: OutputEditorConfig,
): Promise<readonly OutputItem[] | undefined> {
  const { code } = editors[config.output.ProType];
  return core.addPanelModal(code, { ...config, width: '100%', height: '100%' });
}

// The three editors are one. This is all in which they differ --------------------------------------------------------

export interface Editor {
  code: 'sales-promotionoptional' | 'sales-promotionnormal' | 'sales-promotionloyaltypoint';
  /** What a quantity has to meet. */
  checks: readonly Check<GivenEntry>[];
  /** Goods are counted in their units, points one by one. */
  counts: 'unitQty' | 'int';
  /** Each item has its own share, which can only be changed once less is asked of the output. */
  hasShares: boolean;
}

const choice: Editor = {
  code: 'sales-promotionoptional',
  checks: [isPriced, isLeftToChoose, isOnInvoice, hasStock, isWholeUnit],
  counts: 'unitQty',
  hasShares: false,
};
const shares: Editor = {
  code: 'sales-promotionnormal',
  checks: [isInShare, hasStock, isWholeUnit],
  counts: 'unitQty',
  hasShares: true,
};
const points: Editor = {
  code: 'sales-promotionloyaltypoint',
  checks: [isInShare],
  counts: 'int',
  hasShares: true,
};

export const editors: Record<ProType, Editor> = {
  [ProType.Items]: shares,
  [ProType.ItemChoice]: choice,
  [ProType.Points]: points,
  [ProType.Batches]: shares,
  [ProType.BatchChoice]: choice,
};

// What a free quantity has to meet ----------------------------------------------------------------------------------

/** The quantity of an item that is about to be given. Points have no line: the checks of lines are none of theirs. */
export interface GivenEntry extends Entry {
  part: PricedPart;
  output: PromotionOutput;
  edited: EditedItem;
  /** What the output gives of its other items. */
  ofOthers: number;
  /** All that the voucher would have of the item. */
  total: number;
}

function isPriced(entry: GivenEntry): Objection | undefined {
  return entry.value > 0 ? hasPrice(entry.part)(entry) : undefined;
}

/** A choice gives no more than was earned. Less is always taken, also where too much was chosen before less was asked for. */
function isLeftToChoose({ edited, ofOthers, output, value }: GivenEntry): Objection | undefined {
  return value > edited.EditItemQty && value + ofOthers > output.RequiredProQty
    ? { message: 'InvalidItemQty' }
    : undefined;
}

function isInShare({ edited, value }: GivenEntry): Objection | undefined {
  return value > (edited.item.ProQty ?? 0) ? { message: 'QtyOverExpected' } : undefined;
}

/** A return takes back no more than the invoice gave. */
function isOnInvoice({ edited: { item }, output, part, value }: GivenEntry): Objection | undefined {
  const given = part === 'Return' ? output.output[0]?.ExistItems : undefined;
  const ofItem = given?.find(
    ({ BatchID, ItemID }) => ItemID === item.ItemID && (BatchID ?? 0) === item.BatchID,
  );
  return ofItem && value > ofItem.TotalBonusQty ? { message: 'InvalidProQty' } : undefined;
}

/** What is given has to be there: on an invoice in the van, on an order in the warehouse. */
function hasStock(entry: GivenEntry): Objection | undefined {
  const { app, edited, line, part, total, value, voucher } = entry;
  if (value <= edited.EditItemQty) return undefined;
  if (part === 'Order') {
    const objection = overWarehouse(app, voucher, line, total);
    // Where the customer may order it all the same, it is not given away.
    return objection && asRefusal(objection);
  }
  const stock = edited.stockFor(part);
  if (stock === undefined) return undefined;
  if (value > stock) return overStock(entry, stock);
  return total > line.VanQty ? overStock(entry, line.VanQty) : undefined;
}

/** Goods that are only given in cartons, say, have to fill them, in whatever unit they are typed. */
export function isWholeUnit({
  app,
  line,
  output,
  value,
}: Pick<GivenEntry, 'app' | 'line' | 'output' | 'value'>): Objection | undefined {
  const unit = output.output[0]?.OutputPackingUnit;
  if (!unit || value % normalPack(line, unit) === 0) return undefined;
  const name = app.utils.splitUnits(line).find(({ ItemUnitID }) => ItemUnitID === unit)?.name;
  return { message: 'InvalidEnteredPackingUnit', params: [name] };
}

/** What the pieces of an item have to meet that is given by weight; `value` counts them. */
export const pieceChecks: readonly Check<GivenEntry>[] = [hasWeight, isCounted, isNearest];

function hasWeight({ edited }: GivenEntry): Objection | undefined {
  return edited.EditItemQty === 0 ? { message: 'EnterBonusQty' } : undefined;
}

function isCounted({ value }: GivenEntry): Objection | undefined {
  return value === 0 ? { message: 'CWQuantityCantBeZero' } : undefined;
}

/** The pieces fit the weight. Where that is kept or followed, they are as many as usually weigh so much. */
function isNearest({ app, edited, line, value }: GivenEntry): Objection | undefined {
  return !keepsPieces(app) || value === guessedPieces(line, edited.EditItemQty)
    ? undefined
    : { message: 'NearestInt' };
}

/** What the voucher gets on each line by its promotions: added up from what they grant, never stored. */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { type EarnedPromotion, type OutputItem, outputsOf } from '../../promotions/engine/EarnedPromotion.ts';
import { guessedPieces } from '../entries/catchWeight.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { Promoted } from '../partFields.ts';

/** The promotions that each part has earned. */
export type Promotions = Readonly<Partial<Record<PricedPart, readonly EarnedPromotion[]>>>;

export interface PromotedLine extends Omit<Promoted, 'CNDiscountTax'> {
  /** How much of it comes from certain batches, by their ids. */
  batches: ReadonlyMap<number, number>;
}

export type PromotedLines = Readonly<Record<PricedPart, ReadonlyMap<Line, PromotedLine>>>;

/** One item of an output, and whether its discount comes as a credit note. */
type Grant = OutputItem & { isCredited: boolean };

/**
 * Nothing is kept between calls, so a change in the promotions shows only once this runs again. A
 * part without promotions gets an empty map.
 */
export function promotedLines(
  promotions: Promotions,
  lineOf: (ItemID: number) => Line | undefined,
): PromotedLines {
  const of = (part: PricedPart) => linesOf(part, promotions[part] ?? [], lineOf);
  return { Invoice: of('Invoice'), Return: of('Return'), Order: of('Order') };
}

function linesOf(
  part: PricedPart,
  promotions: readonly EarnedPromotion[],
  lineOf: (ItemID: number) => Line | undefined,
): Map<Line, PromotedLine> {
  const grants = new Map<Line, Grant[]>();
  for (const { promotionItemList, parentData } of outputsOf(promotions)) {
    // Only invoices split off credit notes; on a return or an order the same discount counts as an
    // ordinary one.
    const isCredited = part === 'Invoice' && Boolean(parentData.proData.ProApplyDiscountAsCreditNote);
    for (const item of promotionItemList) {
      // A discount may be borne by another line than its item's: of 10 on a returned item with
      // room for 6, `withinPrices` leaves 6 there and, at equal tax, puts 4 on another through
      // `PaidByItemID`. Items that give nothing, or whose line is not found, are dropped.
      const line = item.ItemQty || item.ItemDiscount ? lineOf(item.PaidByItemID ?? item.ItemID) : undefined;
      if (line) grants.set(line, [...(grants.get(line) ?? []), { ...item, isCredited }]);
    }
  }
  // Lines without a grant have no entry, so a lookup may give undefined.
  return new Map([...grants].map(([line, ofLine]) => [line, addedUp(line, ofLine)]));
}

function addedUp(line: Line, grants: readonly Grant[]): PromotedLine {
  const sum = (amount: (grant: Grant) => number): number => exact(sumOf(grants, amount));
  const batches = new Map<number, number>();
  for (const { BatchID, ItemQty } of grants) {
    // Goods without a batch id count in `ProQty` alone, so the batches may add up to less.
    if (BatchID) batches.set(BatchID, (batches.get(BatchID) ?? 0) + ItemQty);
  }
  // Pieces are guessed only where the grant states none; a stated 0 stands. Discounts of 3 plain
  // and 5 credited give `ProDiscount` 3 and `CNDiscount` 5, never 8 in either.
  return {
    ProQty: sum(({ ItemQty }) => ItemQty),
    ItemProCWQty: sum(
      ({ ItemQty, ItemCWProQty }) => ItemCWProQty ?? (line.IsCWItem ? guessedPieces(line, ItemQty) : 0),
    ),
    ProDiscount: sum(({ ItemDiscount, isCredited }) => (isCredited ? 0 : ItemDiscount)),
    CNDiscount: sum(({ ItemDiscount, isCredited }) => (isCredited ? ItemDiscount : 0)),
    batches,
  };
}

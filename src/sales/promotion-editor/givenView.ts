/** How much is given, as people read it: goods in their units, points, and what is taken off the price. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { num } from '../../kit/number.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { PromotionOutput } from '../promotions/engine/EarnedPromotion.ts';

const POINTS: UnitItem = { NumberOfUnits: 1 };

/**
 * The units in which an output is counted: the smallest ones, so that everybody sees how its items add up, 6 pieces and 4 of 10. Goods
 * that are only given in larger units are counted in these.
 */
export function unitsOf(
  voucher: Voucher,
  { output, promotionItemList }: PromotionOutput,
  { ItemID } = promotionItemList[0]!,
): UnitItem {
  const line = voucher.line(ItemID);
  if (!line) return POINTS;
  return output[0]?.OutputPackingUnit ? line : { NumberOfUnits: 1, ItemUnitID1: line.ItemUnitID1 };
}

/** A quantity in its units, and what is taken off the price. Points have no unit of the company's. */
export function givenView(
  { core, utils }: App,
  units: UnitItem,
  quantity: number,
  discount = 0,
): TemplateResult | typeof nothing {
  const off = discount === 0 ? nothing : utils.money(-discount);
  if (quantity === 0) return off;
  const goods = units.ItemUnitID1
    ? utils.unitCounts(units, quantity)
    : num(quantity, core.getText('pointUnit', [quantity]));
  return html`${goods}${discount === 0 ? nothing : ' '}${off}`;
}

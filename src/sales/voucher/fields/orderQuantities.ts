/** What is ordered, and what is given with it. Goods by weight are ordered in pieces. */
import { MinIntValue } from '../../../core/utils/units.ts';
import { enterOrderQuantity, type OrderedUse } from '../../model/entries/orderQuantity.ts';
import { canHaveBonus } from '../../model/entries/quantityChecks.ts';
import type { Line } from '../../model/lines.ts';
import { field, type VoucherField } from '../fields.ts';
import texts from '../texts.ts';

/**
 * The other use draws on the same warehouse stock, and must be of the same measure: pieces with
 * pieces, quantity with quantity.
 */
const quantity = (use: OrderedUse, other: OrderedUse): VoucherField =>
  field('Order', (screen) => {
    const isOfPieces = use.includes('CW');
    const isBonus = use.includes('Bonus');
    // Each line offers either the plain fields or those in pieces, never both. A bonus already
    // entered keeps its field even if no bonus is allowed any more, so it can still be changed.
    const has = (line: Line) =>
      Boolean(line.IsCWItem) === isOfPieces &&
      (!isBonus || line.Order[use] > 0 || canHaveBonus(screen.app, line));
    return {
      fieldName: `Order${use}`,
      fieldType: 'unitQty',
      title: isBonus ? texts.bonus : texts.ordered,
      isOffered: has,
      focusUnitFieldName: isOfPieces ? 'ItemCWDefaultSellUnitID' : 'DefaultSalesUnit',
      UseItemCWUnitList: isOfPieces,
      // MinIntValue marks an unknown stock, which must not be calculated with. Otherwise 20 in the
      // warehouse with 5 as bonus leaves 15 to order.
      available: ({ Order, WHQty }) => (WHQty === MinIntValue ? null : WHQty - Order[other]),
      confirm: (line, value) => enterOrderQuantity({ ...screen.entry(line, value), use }, screen.asker),
    };
  });

export default [
  quantity('ItemQty', 'BonusQty'),
  quantity('ItemCWQty', 'ItemBonusCWQty'),
  quantity('BonusQty', 'ItemQty'),
  quantity('ItemBonusCWQty', 'ItemCWQty'),
];

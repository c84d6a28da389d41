/** What can be typed on a line of the order screen. */
import { MinIntValue } from '../../core/utils/units.ts';
import type { Field } from '../../ui/unit-quantity/fields.ts';
import type { OrderedUse } from '../model/entries/orderQuantity.ts';
import { hasTiedPrices } from '../model/items/unitPrices.ts';
import type { Line } from '../model/lines.ts';
import { enterAmount, enterPrices, enterQuantity, enterRate, type Rate } from './entries.ts';
import type { OrderController } from './OrderController.ts';
import texts from './texts.ts';

type LineField = Field<Line>;

/**
 * A price below 0 means that the item has none; 0 is a price.
 */
const isPriced = ({ Order }: Line): boolean => Order.ItemPriceUnit1 >= 0;

/**
 * Bought and bonus share the same stock, so each field is given the name of the other one as well.
 */
function quantity(screen: OrderController, use: OrderedUse, other: OrderedUse): LineField {
  const isOfPieces = use.includes('CW');
  return {
    fieldName: `Order${use}`,
    fieldType: 'unitQty',
    title: use.includes('Bonus') ? texts.bonus : texts.ordered,
    // Pieces are offered for items sold by weight and plain quantities for the others, so a line
    // shows two of the four quantity fields.
    isOffered: ({ IsCWItem }) => Boolean(IsCWItem) === isOfPieces,
    focusUnitFieldName: isOfPieces ? 'ItemCWDefaultSellUnitID' : 'DefaultSalesUnit',
    UseItemCWUnitList: isOfPieces,
    // What the other field has taken is no longer available: of 100 in stock with 10 as bonus, 90
    // can be bought. MinIntValue is no real stock and gives null instead of a number.
    available: ({ Order, WHQty }) => (WHQty === MinIntValue ? null : WHQty - Order[other]),
    confirm: (line, value) => enterQuantity(use, screen.entry(line, value), screen.asker),
  };
}

const price = (screen: OrderController): LineField => ({
  fieldName: 'OrderItemPriceUnit',
  fieldType: 'unitPrice',
  title: texts.price,
  focusUnitFieldName: 'DefaultSalesUnit',
  // Hidden on a free order and for an item without a price, as there is nothing to change.
  isOffered: (line) => isPriced(line) && !screen.isFree,
  isTied: (line) => hasTiedPrices(line, 'Order'),
  // Receives one value for each unit, not a single number as the other fields do.
  confirm: (line, value) => enterPrices(screen.entry(line, value), screen.asker),
});

/** Nobody pays for a free order: it has neither discounts nor taxes. */
const rate = (screen: OrderController, of: Rate): LineField => ({
  fieldName: `Order${of}Per`,
  fieldType: 'percent',
  title: texts[`${of}Per`],
  isOffered: (line) => isPriced(line) && !screen.isFree,
  confirm: (line, value) => enterRate(of, screen.entry(line, value), screen.asker),
});

/** Without a quantity there is nothing that an amount could be a part of. */
const amount = (screen: OrderController, of: Exclude<Rate, 'Extracharge'>): LineField => ({
  fieldName: `Order${of}Val`,
  fieldType: 'money',
  title: texts[`${of}Val`],
  // Amounts are stored as rates of the line's value, so this field appears only once that value is
  // above 0. The rate fields can be filled in before.
  isOffered: ({ Order }) => Order.ItemQtyPriceVal > 0 && !screen.isFree,
  confirm: (line, value) => enterAmount(of, screen.entry(line, value), screen.asker),
});

/**
 * All fields are listed for every line, and isOffered decides which of them appear. The extra
 * charge can be entered only as a rate.
 */
export const lineFields = (screen: OrderController): LineField[] => [
  quantity(screen, 'ItemQty', 'BonusQty'),
  quantity(screen, 'ItemCWQty', 'ItemBonusCWQty'),
  quantity(screen, 'BonusQty', 'ItemQty'),
  quantity(screen, 'ItemBonusCWQty', 'ItemCWQty'),
  price(screen),
  rate(screen, 'ItemDiscount'),
  amount(screen, 'ItemDiscount'),
  rate(screen, 'CashDiscount'),
  amount(screen, 'CashDiscount'),
  rate(screen, 'Extracharge'),
  rate(screen, 'ItemTax'),
  amount(screen, 'ItemTax'),
];

/**
 * What can be typed on a line of the order screen, and what the company says to it. Its rules are simpler than on other vouchers: a
 * supervisor allows a thing once for each item, and then any amount of it.
 */
import { exact } from '../../core/utils/numbers.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import { isNotTooMuch, isWholePack } from '../../documents/itemChecks.ts';
import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import { type AnyCheck, type Asker, agree, type Check, type Objection } from '../../ui/asking/agree.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type Discount, discountDetails } from '../model/entries/discountRules.ts';
import { type Entry, hasPrice } from '../model/entries/lineEntry.ts';
import { priceDetails } from '../model/entries/linePrices.ts';
import { asRefusal, type OrderedUse, orderedEntries, overWarehouse } from '../model/entries/orderQuantity.ts';
import { notOnlyPromoted } from '../model/entries/quantityChecks.ts';
import type { Line, PartEntries } from '../model/lines.ts';
import { mayBeTaxed } from '../model/taxAuthority.ts';
import {
  hasTiedPrices,
  PRICES,
  pricesOfSmallest,
  startPrices,
  typedPrices,
  unitPrices,
} from '../model/unitPrices.ts';
import '../model/entries/messages.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { VoucherScreen } from '../voucher/VoucherScreen.ts';
import texts from './texts.ts';

type OrderField = KeypadField<Line>;

/** The fields of the keypad, in their order. */
export const orderFields = (screen: VoucherScreen): OrderField[] => [
  quantityField(screen, 'OrderItemQty', 'ItemQty', 'BonusQty'),
  quantityField(screen, 'OrderItemCWQty', 'ItemCWQty', 'ItemBonusCWQty'),
  quantityField(screen, 'OrderBonusQty', 'BonusQty', 'ItemQty'),
  quantityField(screen, 'OrderItemBonusCWQty', 'ItemBonusCWQty', 'ItemCWQty'),
  priceField(screen),
  rateField(screen, 'OrderItemDiscountPer', 'ItemDiscountPer'),
  amountField(screen, 'OrderItemDiscountVal', 'ItemDiscountVal'),
  rateField(screen, 'OrderCashDiscountPer', 'CashDiscountPer'),
  amountField(screen, 'OrderCashDiscountVal', 'CashDiscountVal'),
  rateField(screen, 'OrderExtrachargePer', 'ExtrachargePer'),
  rateField(screen, 'OrderItemTaxPer', 'ItemTaxPer'),
  amountField(screen, 'OrderItemTaxVal', 'ItemTaxVal'),
];

export const isFreeOrder = ({ header }: Voucher): boolean => header.orderType === 'freeOrder';

const isPriced = ({ Order }: Line): boolean => Order.ItemPriceUnit1 >= 0;

/** What is bought or given of an item. Goods that are sold by weight have fields of their own: they are ordered in pieces. */
function quantityField(
  screen: VoucherScreen,
  fieldName: `Order${OrderedUse}`,
  use: OrderedUse,
  other: OrderedUse,
): OrderField {
  const isOfPieces = use.includes('CW');
  return {
    fieldName,
    fieldType: 'unitQty',
    title: use.includes('Bonus') ? texts.bonus : texts.ordered,
    isOffered: ({ IsCWItem }) => Boolean(IsCWItem) === isOfPieces,
    focusUnitFieldName: isOfPieces ? 'ItemCWDefaultSellUnitID' : 'DefaultSalesUnit',
    UseItemCWUnitList: isOfPieces,
    available: ({ Order, WHQty }) => (WHQty === MinIntValue ? null : WHQty - Order[other]),
    confirm: (line, value) => takeQuantity(use, screen.entry(line, value), screen.asker),
  };
}

const priceField = (screen: VoucherScreen): OrderField => ({
  fieldName: 'OrderItemPriceUnit',
  fieldType: 'unitPrice',
  title: texts.price,
  focusUnitFieldName: 'DefaultSalesUnit',
  isOffered: (line) => isPriced(line) && !isFreeOrder(screen.voucher),
  isTied: (line) => hasTiedPrices(line, 'Order'),
  confirm: (line, value) => takePrices(screen.entry(line, value), screen.asker),
});

/** A discount, a charge or a tax as a rate. A free order has none of them: nobody pays for it. */
const rateField = (screen: VoucherScreen, fieldName: `Order${Rate}`, rate: Rate): OrderField => ({
  fieldName,
  fieldType: 'percent',
  title: texts[rate],
  isOffered: (line) => isPriced(line) && !isFreeOrder(screen.voucher),
  confirm: (line, value) => takeRate(rate, screen.entry(line, value), screen.asker),
});

/** The same as an amount. Without a quantity there is nothing that it could be a part of. */
const amountField = (screen: VoucherScreen, fieldName: `Order${Amount}`, amount: Amount): OrderField => ({
  fieldName,
  fieldType: 'money',
  title: texts[amount],
  isOffered: ({ Order }) => Order.ItemQtyPriceVal > 0 && !isFreeOrder(screen.voucher),
  confirm: (line, value) => takeAmount(amount, screen.entry(line, value), screen.asker),
});

// Entries -------------------------------------------------------------------------------------------------------------

/** Each amount with the rate that it is kept as, so that it follows the quantity. */
const rateOf = {
  ItemDiscountVal: 'ItemDiscountPer',
  CashDiscountVal: 'CashDiscountPer',
  ItemTaxVal: 'ItemTaxPer',
} as const;
type Amount = keyof typeof rateOf;
type Rate = (typeof rateOf)[Amount] | 'ExtrachargePer';

export function takeQuantity(use: OrderedUse, entry: Entry, asker: Asker<NewLine>): Promise<boolean> {
  return enter(use, { ...entry, entries: orderedEntries(entry.line, use, entry.value) }, asker);
}

export function takePrices(
  { value, ...entry }: Entry<readonly (number | null)[]>,
  asker: Asker<NewLine>,
): Promise<boolean> | boolean {
  const { line } = entry;
  if (unitPrices(line, 'Order').every((price, unit) => price === (value[unit] ?? -1))) return true;
  return enter('ItemPrice', { ...entry, value: 0, entries: typedPrices(line, 'Order', value) }, asker);
}

export function takeRate(rate: Rate, entry: Entry, asker: Asker<NewLine>): Promise<boolean> {
  return enter(rate, { ...entry, entries: { [rate]: entry.value } }, asker);
}

/** Keeps an amount as its rate. Of nothing there is no rate. */
export function takeAmount(amount: Amount, entry: Entry, asker: Asker<NewLine>): Promise<boolean> {
  const { ItemQtyPriceVal, CashDiscountVal, ExtrachargeVal, ItemDiscountVal } = entry.line.Order;
  const taxed = exact(ItemQtyPriceVal + ExtrachargeVal - ItemDiscountVal - CashDiscountVal);
  const whole = amount === 'ItemTaxVal' ? taxed : ItemQtyPriceVal;
  return takeRate(rateOf[amount], { ...entry, value: whole ? entry.value / whole : 0 }, asker);
}

async function enter(what: keyof typeof checks, entry: NewLine, asker: Asker<NewLine>): Promise<boolean> {
  if (!(await agree<NewLine>(checks[what], entry, asker))) return false;
  entry.voucher.enter(entry.line, 'Order', entry.entries);
  return true;
}

// Checks --------------------------------------------------------------------------------------------------------------

/** An entry with the values that the line will have by it. */
interface NewLine extends Entry {
  entries: Partial<PartEntries>;
}
type LineCheck = Check<NewLine>;

const quantityChecks = [
  notOnlyPromoted,
  hasPrice('Order'),
  isWholePack,
  isNotTooMuch,
  isInWarehouse,
  isInQuota,
].map(unlessTakenOff);

/** What each kind of entry has to meet, in this order. */
const checks = {
  ItemQty: quantityChecks,
  ItemCWQty: quantityChecks,
  BonusQty: [mayGiveBonus, ...quantityChecks],
  ItemBonusCWQty: [mayGiveBonus, ...quantityChecks],
  ItemPrice: [isNotTooLow, isNotTooHigh, mayChangePrice].map((check) => unlessListed(check, PRICES)),
  ItemDiscountPer: [areWithinValue, unlessListed(mayDiscountItem, ['ItemDiscountPer'])],
  CashDiscountPer: [areWithinValue, unlessListed(mayDiscountCash, ['CashDiscountPer'])],
  ExtrachargePer: [unlessListed(mayCharge, ['ExtrachargePer'])],
  ItemTaxPer: [mayBeTaxed, unlessListed(mayTax, ['ItemTaxPer'])],
} as const satisfies Record<string, readonly AnyCheck<NewLine>[]>;

/** A check that lets 0 pass: that takes off what was entered, whatever has become of the item. */
function unlessTakenOff(check: LineCheck): LineCheck {
  return (entry) => (entry.value === 0 ? undefined : check(entry));
}

/** A check that lets pass what the price list says. */
function unlessListed(check: LineCheck, fields: readonly (keyof PartEntries)[]): LineCheck {
  return (entry) => {
    const listed = startPrices(entry.line, 'Order', entry.voucher.terms);
    const entered = after(entry);
    return fields.every((field) => entered[field] === listed[field]) ? undefined : check(entry);
  };
}

function after({ entries, line }: NewLine) {
  return { ...line.Order, ...entries };
}

/** Which of an item's own permissions leaves a change to the salesman, where the setting beside it is 1. */
type Permission = 'AllowChangeBonus' | 'AllowChangePrice' | 'AllowChangeDiscount' | 'AllowChangeExtraCharge';

function isLeftToHim({ app, line }: NewLine, setting: string, permission?: Permission): boolean {
  return app.tolka.getSetting(setting, 0) === 1 && (!permission || line[permission] === 1);
}

function approval(operation: string, message = operation, details: ApprovalDetails = {}): Objection {
  return { message, approval: operation, covers: 'item', document: 'order', details };
}

/** How much of the item is ordered, bought and given. What is sold by weight is ordered in pieces. */
function orderedQty(entry: NewLine): number {
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemQty } = after(entry);
  return entry.line.IsCWItem ? ItemCWQty + ItemBonusCWQty : ItemQty + BonusQty;
}

function isInWarehouse(entry: NewLine): Objection | undefined {
  const objection = overWarehouse(entry.app, entry.voucher, entry.line, orderedQty(entry));
  return objection && asRefusal(objection);
}

function isInQuota(entry: NewLine): Objection | undefined {
  const quantity = orderedQty(entry);
  const { QuotaQty } = entry.line;
  return QuotaQty === MinIntValue || quantity <= QuotaQty || quantity === 0
    ? undefined
    : approval('EXDQUOTAQTY', 'QtyOverQuota', { ACCustomField8: quantity });
}

function mayGiveBonus(entry: NewLine): Objection | undefined {
  return entry.value === 0 || isLeftToHim(entry, 'EnableUserDefineBonus', 'AllowChangeBonus')
    ? undefined
    : approval('BONUSQTY', 'ReadACToChangeBonus', { ACCustomField8: entry.value });
}

function isNotTooLow(entry: NewLine): Objection | undefined {
  const least = entry.line.selling?.PListMinSellPrice1 ?? -1;
  const isBelow = least >= 0 && pricesOfSmallest(entry.line, after(entry)).some((price) => price < least);
  return isBelow ? { message: 'PriceLessThanMin' } : undefined;
}

function isNotTooHigh(entry: NewLine): Objection | undefined {
  const most = entry.line.selling?.PListMaxSellPrice1 ?? -1;
  const isAbove = most >= 0 && pricesOfSmallest(entry.line, after(entry)).some((price) => price > most);
  return isAbove ? { message: 'PriceOverThanMax' } : undefined;
}

function mayChangePrice(entry: NewLine): Objection | undefined {
  if (isLeftToHim(entry, 'EnableUserDefineItemPrice', 'AllowChangePrice')) return undefined;
  const readDetails = () => priceDetails({ ...entry, part: 'Order' }, after(entry));
  return { ...approval('CHNGITMPRICE', 'ReadACToChangePrice'), readDetails };
}

/** The two discounts of a line take off no more than it costs. */
function areWithinValue(entry: NewLine): Objection | undefined {
  const { CashDiscountPer, ItemDiscountPer } = after(entry);
  return exact(CashDiscountPer + ItemDiscountPer) > 1 ? { message: 'DiscPerOver100' } : undefined;
}

function mayDiscountItem(entry: NewLine): Objection | undefined {
  return isLeftToHim(entry, 'EnableUserDefineClassDiscount', 'AllowChangeDiscount')
    ? undefined
    : discountApproval('CHNGITMDISCOUNT', entry, 'ItemDiscount', after(entry).ItemDiscountPer);
}

function mayDiscountCash(entry: NewLine): Objection | undefined {
  return isLeftToHim(entry, 'EnableUserDefineCashDiscount', 'AllowChangeDiscount')
    ? undefined
    : discountApproval('CHNGCSHDISCOUNT', entry, 'CashDiscount', after(entry).CashDiscountPer);
}

function discountApproval(operation: string, entry: NewLine, discount: Discount, rate: number): Objection {
  const details = discountDetails({ ...entry, part: 'Order', discount, isAmount: false, rate });
  return approval(operation, operation, details);
}

function mayCharge(entry: NewLine): Objection | undefined {
  return isLeftToHim(entry, 'EnableUserDefineExtraCharge', 'AllowChangeExtraCharge')
    ? undefined
    : approval('CHNITMCHARGE');
}

function mayTax(entry: NewLine): Objection | undefined {
  return isLeftToHim(entry, 'EnableUserDefineItemTax') ? undefined : approval('CHNITMTAX');
}

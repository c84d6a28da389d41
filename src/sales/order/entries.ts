/**
 * What the salesman may enter on a line of the order screen. There the company's rules are simpler than on other vouchers: a supervisor
 * allows a thing once for each item, and then any amount of it.
 */
import { exact } from '../../core/utils/numbers.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import type { ApprovalDetails } from '../../ui/access-card/approval.ts';
import { type Asker, agree, type Check, type Objection } from '../../ui/asking/agree.ts';
import { discountDetails, priceDetails } from '../model/entries/approvalDetails.ts';
import {
  type Entry,
  hasPrice,
  isNotTooMuch,
  isWholePack,
  notOnlyPromoted,
} from '../model/entries/lineChecks.ts';
import type { Discount } from '../model/entries/lineDiscounts.ts';
import { type OrderedUse, orderedEntries, overWarehouse } from '../model/entries/orderQuantity.ts';
import { startPrices } from '../model/items/startPrices.ts';
import { PRICES, pricesOfSmallest, typedPrices, unitPrices } from '../model/items/unitPrices.ts';
import type { PartEntries } from '../model/partFields.ts';
import '../model/entries/priceMessages.ts';

/** The line as it will be. */
interface NewLine extends Entry {
  /**
   * Only the fields that change; all others keep the value they have on the line.
   */
  entries: Partial<PartEntries>;
}
/**
 * Returns undefined where there is nothing to object to. An objection with an approval can be
 * lifted by a supervisor; one with only a message offers no such way.
 */
type LineCheck = Check<NewLine>;

/**
 * The new entries are spread last, so they win over what the line has now.
 */
const after = ({ entries, line }: NewLine) => ({ ...line.Order, ...entries });
/**
 * What the price list gives for the line, regardless of what was entered since.
 */
const before = ({ line, voucher }: NewLine) => startPrices(line, 'Order', voucher.terms);

/** Which of an item's own permissions leaves a change to the salesman, where the setting beside it is 1. */
type Permission = 'AllowChangeBonus' | 'AllowChangePrice' | 'AllowChangeDiscount' | 'AllowChangeExtraCharge';

/**
 * Both have to be 1: the setting and, where one is named, the item's permission. A setting that is
 * absent counts as 0 and so leads to an approval.
 */
const isLeftToHim = ({ app, line }: NewLine, setting: string, permission?: Permission): boolean =>
  app.tolka.getSetting(setting, 0) === 1 && (!permission || line[permission] === 1);

const approval = (operation: string, message = operation, details: ApprovalDetails = {}): Objection => ({
  message,
  approval: operation,
  covers: 'item',
  document: 'order',
  details,
});

// How much ------------------------------------------------------------------------------------------------------------

/** Bought and given. What is sold by weight is ordered in pieces. */
function orderedQty(entry: NewLine): number {
  // Taken after the entry, so a bonus counts together with what is already bought: 10 bought and 2
  // now given are checked as 12.
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemQty } = after(entry);
  return entry.line.IsCWItem ? ItemCWQty + ItemBonusCWQty : ItemQty + BonusQty;
}

const isInWarehouse: LineCheck = (entry) => {
  const objection = overWarehouse(entry.app, entry.voucher, entry.line, orderedQty(entry));
  // A notice is cut down to its message, so that none of the objection's other fields, such as an
  // approval, go along with it.
  return objection?.isNotice ? { message: objection.message } : objection;
};

const isInQuota: LineCheck = (entry) => {
  const quantity = orderedQty(entry);
  const { QuotaQty } = entry.line;
  // MinIntValue stands for no quota. With a quota of 24, 20 bought and 4 given still pass, while 5
  // given make 25 and need an approval for that quantity.
  return QuotaQty === MinIntValue || quantity <= QuotaQty || quantity === 0
    ? undefined
    : approval('EXDQUOTAQTY', 'QtyOverQuota', { ACCustomField8: quantity });
};

/**
 * Taking a bonus back to 0 needs no permission.
 */
const mayGiveBonus: LineCheck = (entry) =>
  entry.value === 0 || isLeftToHim(entry, 'EnableUserDefineBonus', 'AllowChangeBonus')
    ? undefined
    : approval('BONUSQTY', 'ReadACToChangeBonus', { ACCustomField8: entry.value });

/** 0 takes off what was entered, whatever has become of the item. */
const unlessTakenOff =
  (check: LineCheck): LineCheck =>
  (entry) =>
    entry.value === 0 ? undefined : check(entry);

/**
 * Each check is wrapped on its own, so entering 0 passes them all, even for an item that has lost
 * its price or its stock.
 */
const quantity = [
  notOnlyPromoted,
  hasPrice('Order'),
  isWholePack,
  isNotTooMuch,
  isInWarehouse,
  isInQuota,
].map(unlessTakenOff);

// What it costs -------------------------------------------------------------------------------------------------------

const isNotTooLow: LineCheck = ({ entries, line }) => {
  // Without a least price in the list -1 is used, which switches the check off; 0 is a real limit.
  // One unit whose price falls below it is enough to refuse, and no approval helps.
  const least = line.selling?.PListMinSellPrice1 ?? -1;
  const isBelow =
    least >= 0 && pricesOfSmallest(line, { ...line.Order, ...entries }).some((one) => one < least);
  return isBelow ? { message: 'PriceLessThanMin' } : undefined;
};

const isNotTooHigh: LineCheck = ({ entries, line }) => {
  // As with the least price, -1 means no limit. A limit of 0 does count and refuses every price
  // above 0.
  const most = line.selling?.PListMaxSellPrice1 ?? -1;
  const isAbove =
    most >= 0 && pricesOfSmallest(line, { ...line.Order, ...entries }).some((one) => one > most);
  return isAbove ? { message: 'PriceOverThanMax' } : undefined;
};

const mayChangePrice: LineCheck = (entry) =>
  isLeftToHim(entry, 'EnableUserDefineItemPrice', 'AllowChangePrice')
    ? undefined
    : {
        ...approval('CHNGITMPRICE', 'ReadACToChangePrice'),
        // Passed as a function, so the details are not put together while the check runs.
        readDetails: () => priceDetails({ ...entry, part: 'Order' }, after(entry)),
      };

/** What the price list says is taken without a word. */
const unlessListed =
  (...fields: (keyof PartEntries)[]) =>
  (check: LineCheck): LineCheck =>
  (entry) => {
    // All the named fields have to match, so going back to the listed values needs neither
    // permission nor approval. One differing price among several is enough to run the check.
    const list = before(entry);
    return fields.every((field) => after(entry)[field] === list[field]) ? undefined : check(entry);
  };

const areWithinValue: LineCheck = (entry) => {
  // Rates are parts of 1: 0.6 and 0.4 just pass, 0.95 and 0.1 make 1.05 and are refused. It is
  // checked even for a listed rate, since the other discount may have been changed.
  const { CashDiscountPer, ItemDiscountPer } = after(entry);
  return exact(CashDiscountPer + ItemDiscountPer) > 1 ? { message: 'DiscPerOver100' } : undefined;
};

const mayDiscount =
  (discount: Discount, setting: string, operation: string): LineCheck =>
  (entry) => {
    if (isLeftToHim(entry, setting, 'AllowChangeDiscount')) return undefined;
    // The rate as it will be, so that the supervisor sees what he allows. Amounts have been turned
    // into rates before they get here, hence isAmount is false.
    const { [`${discount}Per` as const]: rate } = after(entry);
    return approval(
      operation,
      operation,
      discountDetails({ ...entry, part: 'Order', discount, isAmount: false, rate }),
    );
  };

const mayCharge: LineCheck = (entry) =>
  isLeftToHim(entry, 'EnableUserDefineExtraCharge', 'AllowChangeExtraCharge')
    ? undefined
    : approval('CHNITMCHARGE');

/**
 * Items have no permission of their own for the tax; the setting alone decides.
 */
const mayTax: LineCheck = (entry) =>
  isLeftToHim(entry, 'EnableUserDefineItemTax') ? undefined : approval('CHNITMTAX');

/** Of what is entered, and in this order. */
const checks = {
  ItemQty: quantity,
  ItemCWQty: quantity,
  BonusQty: [mayGiveBonus, ...quantity],
  ItemBonusCWQty: [mayGiveBonus, ...quantity],
  ItemPrice: [isNotTooLow, isNotTooHigh, mayChangePrice].map(unlessListed(...PRICES)),
  ItemDiscountPer: [
    areWithinValue,
    unlessListed('ItemDiscountPer')(
      mayDiscount('ItemDiscount', 'EnableUserDefineClassDiscount', 'CHNGITMDISCOUNT'),
    ),
  ],
  CashDiscountPer: [
    areWithinValue,
    unlessListed('CashDiscountPer')(
      mayDiscount('CashDiscount', 'EnableUserDefineCashDiscount', 'CHNGCSHDISCOUNT'),
    ),
  ],
  ExtrachargePer: [unlessListed('ExtrachargePer')(mayCharge)],
  ItemTaxPer: [unlessListed('ItemTaxPer')(mayTax)],
} as const satisfies Record<string, readonly LineCheck[]>;

/**
 * With Per added, each of these names both a field of the line and its entry in checks.
 */
export type Rate = 'ItemDiscount' | 'CashDiscount' | 'Extracharge' | 'ItemTax';

/**
 * The line is written only after all checks have been agreed to. False means that it is unchanged.
 */
async function enter(what: keyof typeof checks, entry: NewLine, asker: Asker<NewLine>): Promise<boolean> {
  if (!(await agree<NewLine>(checks[what], entry, asker))) return false;
  entry.voucher.enter(entry.line, 'Order', entry.entries);
  return true;
}

export function enterQuantity(use: OrderedUse, entry: Entry, asker: Asker<NewLine>): Promise<boolean> {
  return enter(use, { ...entry, entries: orderedEntries(entry.line, use, entry.value) }, asker);
}

export function enterPrices(
  { value, ...entry }: Entry<readonly (number | null)[]>,
  asker: Asker<NewLine>,
): Promise<boolean> | boolean {
  const { line } = entry;
  // A unit without a price arrives as null but is kept as -1, so the two have to be compared as
  // equal. Unchanged prices are accepted without any check.
  if (unitPrices(line, 'Order').every((price, unit) => price === (value[unit] ?? -1))) return true;
  // The price checks above compare the entries; a list of prices has no single value, so 0 is
  // passed.
  return enter('ItemPrice', { ...entry, value: 0, entries: typedPrices(line, 'Order', value) }, asker);
}

export const enterRate = (rate: Rate, entry: Entry, asker: Asker<NewLine>): Promise<boolean> =>
  enter(`${rate}Per`, { ...entry, entries: { [`${rate}Per`]: entry.value } }, asker);

/** An amount is kept as a rate, so that it follows the quantity. Of nothing there is no rate. */
export function enterAmount(rate: Rate, entry: Entry, asker: Asker<NewLine>): Promise<boolean> {
  const { ItemQtyPriceVal, CashDiscountVal, ExtrachargeVal, ItemDiscountVal } = entry.line.Order;
  // The tax is a part of what is left after charge and discounts: 200 + 10 - 20 - 10 = 180, so a
  // tax of 18 becomes 0.1. The other amounts are measured against the 200 alone, where 20 becomes
  // 0.1.
  const taxed = exact(ItemQtyPriceVal + ExtrachargeVal - ItemDiscountVal - CashDiscountVal);
  const base = rate === 'ItemTax' ? taxed : ItemQtyPriceVal;
  return enterRate(rate, { ...entry, value: base ? entry.value / base : 0 }, asker);
}

/**
 * How much of an item is ordered. The goods leave a warehouse later, so it is the warehouse that must have them, and the
 * customer's quota that must allow them. What is sold by weight is ordered in pieces, which the warehouse weighs.
 */
import type { App } from '../../../app.ts';
import { MinIntValue } from '../../../core/utils/units.ts';
import { isNotTooMuch, isWholePack } from '../../../documents/itemChecks.ts';
import { type Asker, agree, type Check, type Objection } from '../../../ui/asking/agree.ts';
import type { Line, PartEntries } from '../lines.ts';
import { isAsQuoted } from '../sources/quotedOrder.ts';
import type { Voucher } from '../Voucher.ts';
import { type Entry, hasPrice } from './lineEntry.ts';
import {
  allowedBefore,
  isBonusApproved,
  mayGiveBonus,
  notOnlyPromoted,
  stockText,
} from './quantityChecks.ts';

/** What is ordered and what is given with it, each with the other one. */
const beside = {
  ItemQty: 'BonusQty',
  BonusQty: 'ItemQty',
  ItemCWQty: 'ItemBonusCWQty',
  ItemBonusCWQty: 'ItemCWQty',
} as const;
export type OrderedUse = keyof typeof beside;

export interface OrderEntry extends Entry {
  use: OrderedUse;
}

/** All that the warehouse has to send of the item. */
const ordered = ({ line, use, value }: OrderEntry): number => value + line.Order[beside[use]];

const isWithin = (quantity: number, limit: number): boolean => limit === MinIntValue || quantity <= limit;

const isInQuota: Check<OrderEntry> = (entry) =>
  isWithin(ordered(entry), entry.line.QuotaQty)
    ? undefined
    : {
        message: 'QtyOverQuota',
        approval: 'EXDQUOTAQTY',
        covers: 'item',
        document: 'order',
        details: { ACCustomField8: ordered(entry) },
      };

/** What happens to an order over the downloaded stock, by `SalesOrderWHStockValidationMode`; else it is taken. */
const overStock: Readonly<Record<number, (quantity: number, there: string) => Objection>> = {
  2: (_, there) => ({ message: 'ExceedWHQty', params: [there], isNotice: true }),
  3: (quantity) => ({
    message: 'QtyOverWH',
    approval: 'EXDWHQTY',
    covers: 'item',
    document: 'order',
    details: { ACCustomField8: quantity },
  }),
  4: (_, there) => ({ message: 'ExceedWHQty', params: [there] }),
};

/** What the company says to so much of an item on an order, bought or given. */
export const overWarehouse = (
  app: App,
  { kind }: Voucher,
  line: Line,
  quantity: number,
): Objection | undefined =>
  kind.isPriceQuotation || isWithin(quantity, line.WHQty)
    ? undefined
    : overStock[app.tolka.getSetting('SalesOrderWHStockValidationMode', 0)]?.(
        quantity,
        stockText(app, line, line.WHQty, line.IsCWItem === 1),
      );

/** Where the user is only told, and may go on, he may not here. */
export const asRefusal = ({ isNotice, ...objection }: Objection): Objection => objection;

const isInWarehouse: Check<OrderEntry> = (entry) =>
  overWarehouse(entry.app, entry.voucher, entry.line, ordered(entry));

/** The customer gets what he was offered. */
const isOpen: Check<OrderEntry> = ({ voucher }) =>
  isAsQuoted(voucher) ? { message: 'QuotedQtyFixed' } : undefined;

const ofGoods =
  (check: Check<Entry>): Check<OrderEntry> =>
  (entry) =>
    entry.value > 0 ? check(entry) : undefined;
const isPromoted = ofGoods(notOnlyPromoted);
const isPriced = ofGoods(hasPrice('Order'));
const isThere = [isInQuota, isInWarehouse] as const;
const before = allowedBefore('Order').map(
  (check): Check<OrderEntry> =>
    (entry) =>
      check({ ...entry, value: orderedEntries(entry.line, entry.use, entry.value).ItemQty ?? 0 }),
);
const checks: Record<OrderedUse, readonly Check<OrderEntry>[]> = {
  ItemQty: [isPromoted, isPriced, isWholePack, isNotTooMuch, ...isThere, ...before],
  BonusQty: [
    isPromoted,
    isPriced,
    isWholePack,
    isNotTooMuch,
    mayGiveBonus,
    isBonusApproved('Order'),
    ...isThere,
  ],
  ItemCWQty: [isPromoted, isPriced, isNotTooMuch, ...isThere, ...before],
  ItemBonusCWQty: [
    isPromoted,
    isPriced,
    isNotTooMuch,
    mayGiveBonus,
    isBonusApproved('Order', 'ItemBonusCWQty'),
    ...isThere,
  ],
};

/** Pieces of what is sold by weight bring their weight along. */
export function orderedEntries(line: Line, use: OrderedUse, value: number): Partial<PartEntries> {
  const weight = value * (line.ItemCWNominalQty ?? 0);
  const entries = {
    ItemQty: { ItemQty: value },
    BonusQty: { BonusQty: value },
    ItemCWQty: { ItemCWQty: value, ItemQty: weight },
    ItemBonusCWQty: { ItemBonusCWQty: value, BonusQty: weight },
  };
  return entries[use];
}

export async function enterOrderQuantity(entry: OrderEntry, asker: Asker<OrderEntry>): Promise<boolean> {
  const { line, use, value, voucher } = entry;
  if (!(await agree([isOpen, ...checks[use]], entry, asker))) return false;
  voucher.enter(line, 'Order', orderedEntries(line, use, value));
  return true;
}

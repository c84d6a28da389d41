/**
 * What an item costs on this voucher. The price list says how far the salesman may go, and the company whether a supervisor has
 * to allow it.
 */
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import { pricesOfSmallest, typedPrices, type UnitPrices, unitPrices } from '../items/unitPrices.ts';
import type { PricedPart } from '../kinds.ts';
import { documentOf } from '../save/voucherDocuments.ts';
import { lineFigures, priceDetails } from './approvalDetails.ts';
import { isOnEInvoices } from './eInvoicePrices.ts';
import { type Entry, hasPrice } from './lineChecks.ts';
import './priceMessages.ts';

/** A price for each unit of the item, the smallest first; null for a unit without one. */
export interface PriceEntry extends Entry<readonly (number | null)[]> {
  part: PricedPart;
}

interface NewPrices extends PriceEntry {
  prices: UnitPrices;
  /** Of how much, where that changes. */
  quantity?: number;
}
type PriceCheck = Check<NewPrices>;

interface Policy {
  /** Also for items whose price may be changed. */
  isAlwaysApproved: boolean;
  beyondLimits: 'refused' | 'taken' | 'approved';
}

/** By `EnableUserDefineItemPrice`; the first holds for all other values. */
// biome-ignore format: to be read as a table
const policies: Readonly<Record<number, Policy>> = {
  1: { isAlwaysApproved: false, beyondLimits: 'refused' },
  2: { isAlwaysApproved: true,  beyondLimits: 'refused' },
  3: { isAlwaysApproved: false, beyondLimits: 'taken' },
  4: { isAlwaysApproved: false, beyondLimits: 'approved' },
  5: { isAlwaysApproved: true,  beyondLimits: 'taken' },
  6: { isAlwaysApproved: true,  beyondLimits: 'approved' },
};
const policyOf = ({ app }: Pick<Entry, 'app'>): Policy =>
  policies[app.tolka.getSetting('EnableUserDefineItemPrice', 1)] ?? policies[1]!;

const isPriced: PriceCheck = (entry) => hasPrice(entry.part)({ ...entry, value: 0 });

const isBelow = ({ line, prices }: NewPrices): boolean => {
  const least = line.selling?.PListMinSellPrice1 ?? -1;
  return least >= 0 && pricesOfSmallest(line, prices).some((price) => price < least);
};
const isAbove = ({ line, prices }: NewPrices): boolean => {
  const most = line.selling?.PListMaxSellPrice1 ?? -1;
  return most >= 0 && pricesOfSmallest(line, prices).some((price) => price > most);
};

const isNotTooLow: PriceCheck = (entry) =>
  isBelow(entry) && policyOf(entry).beyondLimits === 'refused' ? { message: 'PriceLessThanMin' } : undefined;

const isNotTooHigh: PriceCheck = (entry) =>
  isAbove(entry) && policyOf(entry).beyondLimits === 'refused' ? { message: 'PriceOverThanMax' } : undefined;

const isAllowed: PriceCheck = (entry) =>
  policyOf(entry).isAlwaysApproved || !entry.line.AllowChangePrice
    ? needed(entry, 'CHNGITMPRICE', 'ReadACToChangePrice')
    : undefined;

const isAllowedBeyond: PriceCheck = (entry) =>
  policyOf(entry).beyondLimits === 'approved' && (isBelow(entry) || isAbove(entry))
    ? needed(entry, 'EXDITMPRCMINMAX', 'EXDITMPRCMINMAX')
    : undefined;

const needed = (entry: NewPrices, approval: string, message: string) => ({
  approval,
  message,
  covers: lineFigures(entry, entry.prices, entry.quantity),
  document: documentOf[entry.part],
  readDetails: () => priceDetails(entry, entry.prices, entry.quantity),
});

/** What a supervisor may have to allow of a price. */
export const priceApprovals = [isAllowed, isAllowedBeyond] as const;

const checks = [isPriced, isNotTooLow, isNotTooHigh, ...priceApprovals, isOnEInvoices] as const;

/** Prices that are as they were are taken without a word. */
export async function enterPrices(entry: PriceEntry, asker: Asker<NewPrices>): Promise<boolean> {
  const { line, part, value, voucher } = entry;
  if (unitPrices(line, part).every((price, unit) => price === (value[unit] ?? -1))) return true;
  const prices = typedPrices(line, part, value);
  if (!(await agree(checks, { ...entry, prices }, asker))) return false;
  voucher.enter(line, part, prices);
  return true;
}

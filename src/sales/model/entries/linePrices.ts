/**
 * What an item costs on this voucher. The price list says how far the salesman may go, and the company whether a supervisor has
 * to allow it.
 */
import { LANGUAGES } from '../../../base/names.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { PriceClass } from '../../../data/tables/prices.ts';
import type { ApprovalDetails } from '../../../ui/access-card/Approvals.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import { codeOf, documentOf } from '../save/voucherDocuments.ts';
import { isOnEInvoices, mayBeTaxed } from '../taxAuthority.ts';
import { pricesOfSmallest, startPrices, typedPrices, type UnitPrices, unitPrices } from '../unitPrices.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { type AboutPart, byUnit, type Entry, hasPrice, lineFigures } from './lineEntry.ts';
import './messages.ts';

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

/** How prices are changed, by `EnableUserDefineItemPrice`; the first holds for all other values. */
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

// Extra charge and tax ------------------------------------------------------------------------------------------------

/** The extra charge for broken packs, or the tax of a line. Both are rates; their amounts follow. */
export interface RateEntry extends Entry {
  part: PricedPart;
  rate: 'ExtrachargePer' | 'ItemTaxPer';
}
type RateCheck = Check<RateEntry>;

/** The value of the settings that leaves it to the salesman: of extra charges where the item allows it. */
const FREE = 1;

/** What the price list says needs nobody's approval. */
const isChargeAllowed: RateCheck = ({ app, line, part, value, voucher }) => {
  const isListed = value === startPrices(line, part, voucher.terms).ExtrachargePer;
  const isFree =
    app.tolka.getSetting('EnableUserDefineExtraCharge', 0) === FREE && line.AllowChangeExtraCharge;
  return isListed || isFree
    ? undefined
    : { message: 'CHNITMCHARGE', approval: 'CHNITMCHARGE', covers: 'item', document: documentOf[part] };
};

/** An approval of a tax holds for however many of the item. */
const isTaxAllowed: RateCheck = (entry) =>
  entry.app.tolka.getSetting('EnableUserDefineItemTax', 0) === FREE
    ? undefined
    : {
        message: 'CHNITMTAX',
        approval: 'CHNITMTAX',
        covers: lineFigures(entry, { ItemTaxPer: entry.value }, 0),
        document: documentOf[entry.part],
      };

const rateChecks = { ExtrachargePer: [isChargeAllowed], ItemTaxPer: [mayBeTaxed, isTaxAllowed] } as const;

export async function enterRate(entry: RateEntry, asker: Asker<RateEntry>): Promise<boolean> {
  const { line, part, rate, value, voucher } = entry;
  if (value === line[part][rate]) return true;
  if (!(await agree(rateChecks[rate], entry, asker))) return false;
  voucher.enter(line, part, { [rate]: value });
  return true;
}

// What a supervisor sees of a price -----------------------------------------------------------------------------------

const PRICE_CLASS = sql<PriceClass, [classId: number]>`SELECT * FROM bfrdPriceClass WHERE ClassID = ?`;

const names = (name: string, from: object | undefined): object =>
  Object.fromEntries(
    LANGUAGES.map((language) => {
      const field = `${name}Lan${language}`;
      return [field, (from as Record<string, unknown> | undefined)?.[field] ?? null];
    }),
  );

/** The document and the price class by their names, as the database knows them. */
async function readNames(tx: Transaction, { app, line, part, voucher }: AboutPart): Promise<object> {
  const { returning, selling } = line;
  const classId = (part === 'Return' ? returning : selling)?.ClassID;
  const numbered = await app.tolka.getOwnerVou(tx, codeOf(voucher, documentOf[part]));
  return {
    ...names('VouTypeName', numbered.ok ? numbered.vou : undefined),
    ...names('ClassDesc', classId === undefined ? undefined : await tx.getRecord(PRICE_CLASS, classId)),
  };
}

/** How it was, how it will be, and of what. */
export async function priceDetails(
  about: AboutPart,
  prices: UnitPrices,
  quantity = about.line[about.part].ItemQty,
): Promise<ApprovalDetails> {
  const { app, line, part, voucher } = about;
  const { returning, selling } = line;
  const { BonusQty, ProQty } = line[part];
  const now = unitPrices(line, part);
  // On an invoice she also sees what the price list says.
  const listed = startPrices(line, part, voucher.terms);
  const figures = {
    ...byUnit('OldPriceUnit', line, (unit) =>
      part === 'Invoice' ? listed[`ItemPriceUnit${unit}`] : now[unit - 1],
    ),
    ...(part === 'Invoice' && byUnit('OldRecordPriceUnit', line, (unit) => now[unit - 1])),
    ...byUnit('NewPriceUnit', line, (unit) => prices[`ItemPriceUnit${unit}`]),
    ...byUnit('PListSellPrice', line, (unit) => selling?.[`PListSellPrice${unit}`]),
    ...byUnit('PListReturnPrice', line, (unit) => returning?.[`PListReturnPrice${unit}`]),
    Qty: app.utils.toUnitQty(line, quantity + BonusQty + ProQty),
    MinPrice: selling?.PListMinSellPrice1,
    MaxPrice: selling?.PListMaxSellPrice1,
    ItemNumber: line.ItemNumber,
    ...names('ItemName', line),
    ...(await app.data.transaction((tx) => readNames(tx, about))),
  };
  return { ACCustomField9: JSON.stringify(figures) };
}

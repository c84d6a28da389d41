/**
 * What a supervisor sees of a price or a discount before she allows it: how it was, how it will be, and of what. And what her approval
 * covers from then on.
 */

import type { App } from '../../../app.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { addItemUnitQty, type UnitTotals } from '../../../core/utils/units.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { PriceClass } from '../../../data/tables/prices.ts';
import type { ApprovalDetails, Figures } from '../../../ui/access-card/Approvals.ts';
import { type Line, type PartEntries, untouched } from '../lines.ts';
import { codeOf, documentOf } from '../save/voucherDocuments.ts';
import { startPrices, UNITS, type UnitPrices, unitPrices } from '../unitPrices.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import type { NewDiscount, VoucherDiscountEntry } from './discountRules.ts';
import type { Entry } from './quantityChecks.ts';

type AboutPart = Omit<Entry, 'value'> & { part: PricedPart };

const PRICE_CLASS = sql<PriceClass, [classId: number]>`SELECT * FROM bfrdPriceClass WHERE ClassID = ?`;

const LANGUAGES = [1, 2, 3, 4] as const;

/** A value for each unit that the item has, and nothing for the others: `NewPriceUnit1` to 4. */
const byUnit = (name: string, { NumberOfUnits }: Line, of: (unit: 1 | 2 | 3 | 4) => unknown): object =>
  Object.fromEntries(UNITS.map((unit) => [`${name}${unit}`, unit <= NumberOfUnits ? of(unit) : null]));

const names = (name: string, from: object | undefined): object =>
  Object.fromEntries(
    LANGUAGES.map((language) => {
      const field = `${name}Lan${language}`;
      return [field, (from as Record<string, unknown> | undefined)?.[field] ?? null];
    }),
  );

/**
 * How far these values are from where they began, and of how much. What was allowed may come nearer to that again, for as many or fewer.
 * Sold goods are another matter than those that come back.
 */
export function lineFigures(
  { line, part, voucher }: AboutPart,
  values: Partial<PartEntries>,
  quantity = line[part].ItemQty,
): Figures {
  const start = { ...untouched, ...startPrices(line, part, voucher.terms) };
  const distances = Object.entries(values).map(([name, value]) => {
    const more = exact(value - start[name as keyof PartEntries]);
    return [`${part}${name} ${more < 0 ? 'below' : 'above'}`, Math.abs(more)];
  });
  return { [`${part}ItemQty`]: quantity, ...Object.fromEntries(distances) };
}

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

/** Prices are shown as the customer pays them. */
export function discountDetails({
  app,
  discount,
  isAmount,
  line,
  part,
  quantity = line[part].ItemQty,
  rate,
}: NewDiscount): ApprovalDetails {
  const {
    [`${discount}Per` as const]: before,
    [`${discount}Val` as const]: OldDiscVal,
    ...values
  } = line[part];
  const { utils } = app;
  const now = unitPrices(line, part);
  const figures = {
    OldDiscVal,
    OldDiscPerc: utils.toPercentStr(before),
    NewDiscVal: utils.toMoney(values.ItemQtyPriceVal * rate),
    NewDiscPerc: utils.toPercentStr(rate),
    Qty: utils.toUnitQty(line, quantity),
    isPerc: !isAmount,
    ...byUnit('OldDiscountPriceUnit', line, (unit) => now[unit - 1]),
    ...byUnit('NewDiscountPriceUnit', line, (unit) => exact(now[unit - 1]! * (1 - rate))),
  };
  return { ACCustomField9: JSON.stringify(figures) };
}

/** The discount on a whole document, which is named in fields of its own. */
export async function voucherDiscountDetails(entry: VoucherDiscountEntry): Promise<ApprovalDetails> {
  const { app, isAmount, part, value, voucher } = entry;
  const code = codeOf(voucher, documentOf[part]);
  const numbered = await app.data.transaction((tx) => app.tolka.getOwnerVou(tx, code));
  const figures = isAmount ? { NewDiscVal: value } : { NewDiscPerc: app.utils.toPercentStr(value) };
  return {
    ...(numbered.ok && { ACCustomField4: numbered.vou.VouNumber, ACCustomField5: numbered.vou.VouTypeID }),
    ACCustomField6: value,
    ACCustomField9: JSON.stringify(figures),
  };
}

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

/** All goods of a part, as supervisors read them in one line: 2/5 is two boxes and five pieces. */

export function unitTotalOf({ utils }: App, { filled }: Voucher, part: 'Invoice' | 'Return'): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of filled) addItemUnitQty(line, totals, `${part}TotalQty`);
  return utils.toItemUnitQtyString(totals);
}

/** The rows of a price check: written, and read again for its correction and for the next check in the same shop. */
import type { App } from '../../app.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import {
  bfruPricingCategoryDetail,
  bfruPricingDetail,
  bfruPricingHeader,
} from '../../data/tables/priceChecks.ts';
import type { SavedCheck } from '../shopChecks.ts';
import { type FoundPrices, type PriceCheck, pricesOf } from './PriceCheck.ts';
import { Found, type PriceRow } from './priceRows.ts';

interface SavedPrices extends SavedCheck {
  check: PriceCheck;
  /** The level of the categories that were looked at; 0 where it was the items themselves. */
  level: number;
  note: string;
}

/** What stands in all units of what nobody has looked at. */
const NOT_CHECKED = -1;

/** Everything has a line: the company wants to know as well where nobody has looked. */
export async function writePriceCheck(
  { tolka }: App,
  save: DocumentSave,
  { check, CustomerID, date, fiscDate, level, madeBy, note, vou }: SavedPrices,
): Promise<void> {
  const CurrencyID = tolka.getSetting('BaseCurrencyID', 0);
  const document = {
    PricingType: vou.VouTypeID,
    PricingNumber: vou.VouNumber,
    YearID: madeBy.YearID,
    CurrencyID,
  };
  await save.insert(bfruPricingHeader, [
    {
      ...madeBy,
      ...document,
      PricingSerial: vou.CurrentSerial,
      CustomerID,
      ACID: null,
      CurrConvRate: 1,
      PricingStatusID: 'A',
      PricingNote: note || null,
      PricingDate: date,
      PricingFiscDate: fiscDate,
    },
  ]);
  const lineOf = (row: PriceRow) => ({
    ...document,
    ItemUnitListID: row.ItemUnitListID,
    PricingCurrConvRate: 1,
    ...savedPrices(row),
  });
  if (level === 0)
    await save.insert(
      bfruPricingDetail,
      check.rows.map((row) => ({ ...lineOf(row), ItemID: row.ItemID })),
    );
  else
    await save.insert(
      bfruPricingCategoryDetail,
      check.rows.map((row) => ({ ...lineOf(row), CategoryID: row.CategoryID, CategoryLevelNo: level })),
    );
}

function savedPrices(row: PriceRow) {
  const same = { [Found.nothing]: NOT_CHECKED, [Found.noPrice]: 0, [Found.price]: undefined }[
    row.checkBehave
  ];
  const [first, second, third, fourth] = pricesOf(row).map((price) => same ?? price);
  return {
    PricingUnit1: first ?? null,
    PricingUnit2: second ?? null,
    PricingUnit3: third ?? null,
    PricingUnit4: fourth ?? null,
  };
}

interface Line {
  level: number;
  id: number;
  PricingUnit1: number | null;
  PricingUnit2: number | null;
  PricingUnit3: number | null;
  PricingUnit4: number | null;
}

const PRICES = 'PricingUnit1, PricingUnit2, PricingUnit3, PricingUnit4';
const LINES = sql<Line, [type: number, number: string]>`
  SELECT 0 AS level, ItemID AS id, ${PRICES} FROM bfruPricingDetail WHERE PricingType = ?1 AND PricingNumber = ?2
  UNION ALL SELECT CategoryLevelNo, CategoryID, ${PRICES} FROM bfruPricingCategoryDetail
  WHERE PricingType = ?1 AND PricingNumber = ?2`;

const LAST = sql<{ PricingType: number; PricingNumber: string }, [customerId: number]>`
  SELECT PricingType, PricingNumber FROM bfruPricingHeader WHERE CustomerID = ? AND PricingStatusID = 'A'
  ORDER BY PricingDate DESC, Id DESC LIMIT 1`;

/** The name of the last check in a customer's shop. */
export const readLastCheck = (tx: Transaction, customerId: number) => tx.getRecord(LAST, customerId);

/** What a check has found, and at which level of categories: 0 are the items themselves. */
export async function readFound(
  tx: Transaction,
  type: number,
  number: string,
): Promise<{ level: number; found: FoundPrices[] }> {
  const lines = await tx.getData(LINES, type, number);
  return { level: lines[0]?.level ?? 0, found: lines.map(toFound) };
}

/** The items whose price a check has noted. */
export const PRICED_ITEMS = sql<Item, [type: number, number: string]>`
  SELECT i.* FROM bfruPricingDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.PricingType = ? AND d.PricingNumber = ? AND d.PricingUnit1 IS NOT ${String(NOT_CHECKED)} ORDER BY i.SalesSequence, i.ItemID`;

/** What things cost in this shop the last time: it is confirmed with a tick. */
export async function readLastPrices(
  tx: Transaction,
  customerId: number,
  level: number,
): Promise<FoundPrices[]> {
  const last = await readLastCheck(tx, customerId);
  if (!last) return [];
  const before = await readFound(tx, last.PricingType, last.PricingNumber);
  if (before.level !== level) return [];
  return before.found.flatMap((one) => (one.found === Found.price ? { ...one, found: Found.nothing } : []));
}

function toFound({ id, PricingUnit1, PricingUnit2, PricingUnit3, PricingUnit4 }: Line): FoundPrices {
  const prices = [PricingUnit1, PricingUnit2, PricingUnit3, PricingUnit4];
  if (prices.every((price) => price === NOT_CHECKED)) return { id, found: Found.nothing, prices: [] };
  return { id, found: prices.some((price) => (price ?? 0) > 0) ? Found.price : Found.noPrice, prices };
}

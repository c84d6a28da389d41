/**
 * The one computation of a voucher: from what was entered to the values of its lines and its totals. It changes nothing and
 * looks at the filled lines only, so it runs after every digit, whatever the number of items.
 */
import { sumOf } from '../../base/arrays.ts';
import { isChosen, type PlacedQuantities, placesOf, type StockPlace } from '../../documents/places.ts';
import { type Entered, type EnteredPart, hasQuantity, isFilled, PRICED_PARTS } from './entered.ts';
import { type Header, partHeader } from './header.ts';
import { startPrices } from './items/startPrices.ts';
import type { PricedPart } from './kinds.ts';
import type { Line } from './lines.ts';
import { type LoneLine, lineValues, loneLine, type TaxedItem } from './lineValues.ts';
import {
  type DistributionLine,
  type FoundCount,
  nothingFound,
  type PartLine,
  type Selected,
  untouched,
} from './partFields.ts';
import type { PromotedLines } from './promotions/promoted.ts';
import { type LinePart, partsOf, taxRoundingOfExchange, termsOfSale, together } from './returns/asSold.ts';
import { salesFor } from './returns/earlierSales.ts';
import { withFound } from './returns/returnedSerials.ts';
import type { Terms } from './terms.ts';
import { type Totals, totalsOf } from './totals.ts';

export type Places = Record<PricedPart, ReadonlyMap<number, readonly StockPlace[]>>;

/** All that a voucher is computed from. */
export interface Inputs {
  entered: ReadonlyMap<Line, Entered>;
  header: Readonly<Header>;
  places: Places;
  terms: Terms;
  promoted: PromotedLines;
  /** The dates of earlier counts, by the items' ids. */
  foundBefore: ReadonlyMap<number, readonly FoundCount[]>;
}

export interface Computed {
  /** The lines with a quantity, in the order in which they got it. */
  filled: readonly Line[];
  parts: Record<PricedPart, Map<Line, PartLine>>;
  totals: Totals;
  /** The filled lines, each for itself. */
  alone: Record<PricedPart, ReadonlyMap<Line, Alone>>;
  /** Where their goods lay then. */
  places: Places;
}

interface Alone {
  fields: PartLine;
  /** One for each invoice that it comes back from. */
  parts: readonly (LinePart & LoneLine)[];
}

/** What was computed before, from inputs that differ in what is entered on one line. */
export interface Before {
  computed: Computed;
  line: Line;
}

export function computeVoucher(inputs: Inputs, before?: Before): Computed {
  const entered = [...inputs.entered].filter(([, entries]) => isFilled(entries)).map(([line]) => line);
  // What is only given away stands behind what was entered.
  const promoted = PRICED_PARTS.flatMap((part) => [...inputs.promoted[part].keys()]);
  const filled = [...new Set([...entered, ...promoted])];
  const alone = eachPart((part) => linesAlone(part, filled, inputs, before));
  const parts = eachPart((part) => partLines(part, alone[part], inputs));
  const totals = totalsOf(parts, inputs.header, inputs.terms);
  return { alone, filled, parts, places: { ...inputs.places }, totals };
}

const eachPart = <Value>(of: (part: PricedPart) => Value): Record<PricedPart, Value> => ({
  Invoice: of('Invoice'),
  Return: of('Return'),
  Order: of('Order'),
});

function linesAlone(
  part: PricedPart,
  filled: readonly Line[],
  inputs: Inputs,
  before: Before | undefined,
): Map<Line, Alone> {
  const header = partHeader(part, inputs.header);
  const promoted = inputs.promoted[part];
  const alone = (line: Line): Alone => {
    const fields = partLine(line, part, inputs);
    const entered = inputs.entered.get(line)?.[part] ?? {};
    const parts = partsOf(line, fields, salesOf(line, part, entered), entered, inputs.terms);
    return {
      fields,
      parts: parts.map((one) => ({
        ...one,
        ...loneLine(part, one.line, pricedItem(line, part, one, inputs), header, inputs.terms),
      })),
    };
  };
  const isInPlace = before?.computed.places[part] === inputs.places[part];
  const known = isInPlace ? before?.computed.alone[part] : undefined;
  return new Map(
    filled
      .filter((line) => hasQuantity(inputs.entered.get(line), part) || promoted.has(line))
      .map((line) => [line, (line !== before?.line && known?.get(line)) || alone(line)]),
  );
}

function partLines(part: PricedPart, alone: ReadonlyMap<Line, Alone>, inputs: Inputs): Map<Line, PartLine> {
  const header = partHeader(part, inputs.header);
  const all = [...alone.values()].flatMap(({ parts }) => parts);
  const values = lineValues(part, all, header, inputs.terms);
  let next = 0;
  return new Map(
    [...alone].map(([line, { fields, parts }]) => {
      const first = next;
      next += parts.length;
      return [line, together(fields, parts, values.slice(first, next))];
    }),
  );
}

/** The sales that an item comes back from, where that may be any of several invoices. */
const salesOf = ({ rfmi = [] }: Line, part: PricedPart, { chosenSales, ItemQty = 0 }: EnteredPart) =>
  part === 'Return' ? salesFor(rfmi, ItemQty, chosenSales) : [];

/** A part of a line before its values are known, which are none where it has no quantity. */
export function partLine(line: Line, part: PricedPart, inputs: Inputs): PartLine {
  const { entered, places, promoted, terms } = inputs;
  const { choice = {}, chosenSales: _, found = [], ...entries } = entered.get(line)?.[part] ?? {};
  const sales = salesOf(line, part, entered.get(line)?.[part] ?? {});
  const { batches, ...earned } = promoted[part].get(line) ?? {};
  const fields = {
    ...untouched,
    ...startPrices(line, part, terms, sales),
    ...entries,
    ...earned,
  };
  const all = withFound(places[part].get(line.ItemID) ?? [], found);
  const taken = placesOf(all, fields, isChosen(part === 'Return', all, line) ? choice : undefined, batches);
  const CNDiscountTax = terms.toMoney(fields.CNDiscount * fields.ItemTaxPer);
  return { ...fields, CNDiscountTax, ...selectedOf(taken), places: taken, sales: [] };
}

export function distributionLine(line: Line, { entered, foundBefore, header }: Inputs): DistributionLine {
  const before = foundBefore.get(line.ItemID) ?? [];
  const told = { ...nothingFound, counts: before, pictures: [], ...entered.get(line)?.Distribution };
  const { pictures, ...found } = told;
  const counts = found.counts.filter(({ isDated }) => isDated === Boolean(header.DistItemIsBatch));
  const sum = (use: 'ShelfQty' | 'StoreQty') => sumOf(counts, (count) => count[use]);
  return {
    ...found,
    counts,
    PictureID: pictures.at(-1) ?? null,
    TotalQty: found.ShelfQty + found.StoreQty,
    SelectedShelfQty: sum('ShelfQty'),
    SelectedStoreQty: sum('StoreQty'),
    SelectedTotalQty: sum('ShelfQty') + sum('StoreQty'),
  };
}

function selectedOf(places: readonly PlacedQuantities[]): Selected {
  const sum = (use: 'ItemQty' | 'BonusQty' | 'ProQty' | 'TotalQty') => sumOf(places, (place) => place[use]);
  return {
    SelectedItemQty: sum('ItemQty'),
    SelectedBonusQty: sum('BonusQty'),
    SelectedProQty: sum('ProQty'),
    SelectedTotalQty: sum('TotalQty'),
  };
}

/** Prices are calculated with units, and know nothing of parts. */
function pricedItem(line: Line, part: PricedPart, own: LinePart, { entered, terms }: Inputs): TaxedItem {
  const { line: prices } = own;
  const returnedQty = entered.get(line)?.Return?.ItemQty;
  const list = part === 'Return' ? line.returning : line.selling;
  return {
    NumberOfUnits: line.NumberOfUnits,
    ItemUnitID1: line.ItemUnitID1,
    ItemUnitID2: line.ItemUnitID2,
    ItemUnitID3: line.ItemUnitID3,
    ItemUnitID4: line.ItemUnitID4,
    ItemPackSize12: line.ItemPackSize12,
    ItemPackSize23: line.ItemPackSize23,
    ItemPackSize34: line.ItemPackSize34,
    PLModeID: list?.PLModeID ?? 1,
    ItemPriceSmallUnit: list?.PListSmallSellingUnit ?? 1,
    ItemPriceUnit1: prices.ItemPriceUnit1,
    ItemPriceUnit2: prices.ItemPriceUnit2,
    ItemPriceUnit3: prices.ItemPriceUnit3,
    ItemPriceUnit4: prices.ItemPriceUnit4,
    ItemTaxExciseUnitID: line.ItemTaxExciseUnitID,
    ItemTaxExciseVal: line.ItemTaxExciseVal,
    ItemTaxExcisePer: line.ItemTaxExcisePer,
    AllowChangeDiscount: line.AllowChangeDiscount,
    ...(part === 'Return'
      ? termsOfSale(line, own, terms)
      : { returnedLoyaltyVal: 0, taxRounding: taxRoundingOfExchange(line, prices, returnedQty, terms) }),
  };
}

/**
 * The one computation of a voucher: from what was entered to the values of its lines and its totals. It changes nothing and
 * looks at the filled lines only, so it runs after every digit, whatever the number of items.
 */
import { sumOf, tableEntries } from '../../base/arrays.ts';
import { spread } from '../../base/spread.ts';
import { type PricedItem, type TaxGroup, taxGroupsOf } from '../../core/product/pricing.ts';
import { exact } from '../../core/utils/numbers.ts';
import { normalPack, packingOf } from '../../core/utils/units.ts';
import { isChosen, type PlacedQuantities, placesOf, type StockPlace } from '../../documents/places.ts';
import { withUsualPlace } from './counterTerms.ts';
import { type Entered, type EnteredPart, hasQuantity, isFilled } from './EnteredLines.ts';
import { type Header, type PartHeader, partHeader } from './header.ts';
import {
  type DistributionLine,
  type FoundCount,
  type Line,
  nothingFound,
  type PartEntries,
  type PartLine,
  type PartValues,
  type Promoted,
  type Selected,
  untouched,
} from './lines.ts';
import type { PromotedLines } from './promotions/VoucherPromotions.ts';
import {
  joinParts,
  type LinePart,
  type OfSale,
  partsOf,
  taxRoundingOfExchange,
  termsOfSale,
} from './returns/asSold.ts';
import { withFound } from './returns/returnPlaces.ts';
import { salesFor } from './returns/soldBefore.ts';
import type { Terms } from './terms.ts';
import { startPrices } from './unitPrices.ts';
import { PRICED_PARTS, type PricedPart, type VoucherKind } from './voucherKinds.ts';

export type Places = Record<PricedPart, ReadonlyMap<number, readonly StockPlace[]>>;

/** All that a voucher is computed from. */
export interface VoucherInputs {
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
export interface ComputedBefore {
  computed: Computed;
  line: Line;
}

export function computeVoucher(inputs: VoucherInputs, before?: ComputedBefore): Computed {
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

/** The lines of a part that have a quantity, each for itself. What was computed of them before is taken over. */
function linesAlone(
  part: PricedPart,
  filled: readonly Line[],
  inputs: VoucherInputs,
  before: ComputedBefore | undefined,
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

/** The same lines together, with what each bears of the whole. */
function partLines(
  part: PricedPart,
  alone: ReadonlyMap<Line, Alone>,
  inputs: VoucherInputs,
): Map<Line, PartLine> {
  const header = partHeader(part, inputs.header);
  const all = [...alone.values()].flatMap(({ parts }) => parts);
  const values = lineValues(part, all, header, inputs.terms);
  let next = 0;
  return new Map(
    [...alone].map(([line, { fields, parts }]) => {
      const first = next;
      next += parts.length;
      return [line, joinParts(fields, parts, values.slice(first, next))];
    }),
  );
}

/** The sales that an item comes back from, where that may be any of several invoices. */
const salesOf = ({ rfmi = [] }: Line, part: PricedPart, { chosenSales, ItemQty = 0 }: EnteredPart) =>
  part === 'Return' ? salesFor(rfmi, ItemQty, chosenSales) : [];

/** What so many of an item come to with their tax, by themselves: before promotions and whatever concerns the whole voucher. */
export function costOf(line: Line, part: PricedPart, ItemQty: number, inputs: VoucherInputs): number {
  const entered = new Map([[line, { [part]: { ItemQty } }]]);
  const promoted = { Invoice: new Map(), Return: new Map(), Order: new Map() };
  const [alone] = linesAlone(part, [line], { ...inputs, entered, promoted }, undefined).values();
  return inputs.terms.toMoney(sumOf(alone?.parts ?? [], ({ values }) => values.ItemTotalVal));
}

/** A part of a line before its values are known, which are none where it has no quantity. */
export function partLine(line: Line, part: PricedPart, inputs: VoucherInputs): PartLine {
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
  const known = withFound(places[part].get(line.ItemID) ?? [], found);
  const all = terms.counter ? withUsualPlace(known, part, line, terms.counter) : known;
  const taken = placesOf(all, fields, isChosen(part === 'Return', all, line) ? choice : undefined, batches);
  const CNDiscountTax = terms.toMoney(fields.CNDiscount * fields.ItemTaxPer);
  return { ...fields, CNDiscountTax, ...selectedOf(taken), places: taken, sales: [] };
}

/** What was found of an item, with what was found of its serials or dates. */
export function distributionLine(
  line: Line,
  { entered, foundBefore, header }: VoucherInputs,
): DistributionLine {
  const before = foundBefore.get(line.ItemID) ?? [];
  const { counts: told = before, pictures = [], ...found } = entered.get(line)?.Distribution ?? {};
  const { IsExist, ShelfQty, StoreQty } = { ...nothingFound, ...found };
  const counts = told.filter(({ isDated }) => isDated === Boolean(header.DistItemIsBatch));
  const sum = (use: 'ShelfQty' | 'StoreQty') => sumOf(counts, (count) => count[use]);
  return {
    IsExist,
    ShelfQty,
    StoreQty,
    counts,
    PictureID: pictures.at(-1) ?? null,
    TotalQty: ShelfQty + StoreQty,
    SelectedShelfQty: sum('ShelfQty'),
    SelectedStoreQty: sum('StoreQty'),
    SelectedTotalQty: sum('ShelfQty') + sum('StoreQty'),
  };
}

/** How much of each quantity has its place. */
function selectedOf(places: readonly PlacedQuantities[]): Selected {
  const sum = (use: 'ItemQty' | 'BonusQty' | 'ProQty' | 'TotalQty') => sumOf(places, (place) => place[use]);
  return {
    SelectedItemQty: sum('ItemQty'),
    SelectedBonusQty: sum('BonusQty'),
    SelectedProQty: sum('ProQty'),
    SelectedTotalQty: sum('TotalQty'),
  };
}

/** What the price of a line is calculated from. It knows units, but nothing of parts. */
function pricedItem(
  line: Line,
  part: PricedPart,
  own: LinePart,
  { entered, terms }: VoucherInputs,
): TaxedItem {
  const { line: prices } = own;
  const returnedQty = entered.get(line)?.Return?.ItemQty;
  const list = part === 'Return' ? line.returning : line.selling;
  return {
    ...packingOf(line),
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

// What lines are worth ------------------------------------------------------------------------------------------------

/** What the values of a line depend on besides what was entered: its units with their prices, and the excise. */
interface TaxedItem extends PricedItem, OfSale {
  ItemTaxExciseUnitID: number | null;
  ItemTaxExciseVal: number;
  ItemTaxExcisePer: number;
  /** 1: the salesman may lower what it costs, also by the customer's points. */
  AllowChangeDiscount: number | null;
}

/** What a line bears of the discounts and of the stamp tax on the whole voucher. */
interface Shares {
  discount?: number | undefined;
  loyalty?: number | undefined;
  stamp?: number | undefined;
}

/** A line with what it is worth before it bears its share of anything. */
interface LoneLine {
  line: Readonly<PartLine>;
  item: TaxedItem;
  values: PartValues;
}

const loneLine = (
  part: PricedPart,
  line: Readonly<PartLine>,
  item: TaxedItem,
  header: PartHeader,
  terms: Terms,
): LoneLine => ({ line, item, values: valuesOf(part, line, item, {}, header, terms) });

/** What a line comes to by itself, with its tax and before promotions. */
export const ownValue = ({ line, values }: LoneLine): number => {
  const { CashDiscountVal, ExtrachargeVal, ItemDiscountVal, ItemQtyPriceVal, ItemTaxExciseItemVal } = values;
  const net = ItemQtyPriceVal + ExtrachargeVal + ItemTaxExciseItemVal - CashDiscountVal - ItemDiscountVal;
  return net * (1 + line.ItemTaxPer);
};

/**
 * What the lines of one part are worth, from what was entered on them. They are computed together, since a discount or a
 * stamp tax on the whole voucher is spread over them.
 */
function lineValues(
  part: PricedPart,
  lines: readonly LoneLine[],
  header: PartHeader,
  terms: Terms,
): PartValues[] {
  const values = (shares: (index: number) => Shares) =>
    lines.map(({ item, line }, index) => valuesOf(part, line, item, shares(index), header, terms));
  const items = lines.map(({ item }) => item);
  const alone = lines.map((line) => line.values);
  const prices = alone.map(({ ItemQtyPriceVal }) => ItemQtyPriceVal);
  const stamps =
    part === 'Invoice' && terms.stampTaxValue
      ? spread(terms.stampTaxValue, prices, terms.toMoney)
      : undefined;
  const discounts = discountShares(part === 'Order' ? alone.map(leftOfOrderLine) : prices, header, terms);
  const shares = (index: number) => ({
    stamp: stamps?.[index],
    discount: discounts?.[index],
    loyalty: items[index]!.returnedLoyaltyVal,
  });
  const hasShares = stamps || discounts || items.some(({ returnedLoyaltyVal }) => returnedLoyaltyVal > 0);
  const discounted = hasShares ? values(shares) : alone;
  if (!header.LoyaltyDiscountVal) return discounted;
  const loyalty = loyaltyShares(discounted, items, header, terms);
  return values((index) => ({ ...shares(index), loyalty: loyalty[index] }));
}

/** What the customer's points take off each line: of what is left after all other discounts, and no more than that. */
function loyaltyShares(
  lines: readonly PartValues[],
  items: readonly TaxedItem[],
  { LoyaltyDiscountVal }: PartHeader,
  { toMoney }: Terms,
): number[] {
  const left = lines.map(({ ItemQtyPriceVal, ItemTotalDiscountVal }, index) =>
    items[index]!.AllowChangeDiscount ? Math.max(0, toMoney(ItemQtyPriceVal - ItemTotalDiscountVal)) : 0,
  );
  const most = toMoney(sumOf(left, (value) => value));
  return spread(Math.min(LoyaltyDiscountVal, most), left, toMoney);
}

function discountShares(
  bases: readonly number[],
  { DiscountPer, DiscountVal }: PartHeader,
  { toMoney }: Terms,
): number[] | undefined {
  if (DiscountVal) return spread(DiscountVal, bases, toMoney);
  return DiscountPer ? bases.map((base) => toMoney(base * DiscountPer)) : undefined;
}

/** What a discount on a whole order is taken of: what the customer would pay for the line without it. */
const leftOfOrderLine = (line: PartValues): number =>
  line.ItemQtyPriceVal - line.ItemDiscountVal + line.ItemTaxExciseTotalVal + line.ItemAfterDiscountTaxVal;

/** Whether the customer pays the taxes: of what is given away the company may pay them too. */
const paysTaxes = (
  { isFree }: Pick<PartHeader, 'isFree'>,
  { isTaxFreeInvoicePaidByCustomer }: Terms,
): boolean => !isFree || isTaxFreeInvoicePaidByCustomer;

/** All values of a line: from its price to its total. */
function valuesOf(
  part: PricedPart,
  line: Readonly<PartEntries & Promoted>,
  item: TaxedItem,
  { discount, loyalty: ItemLoyaltyDiscountVal = 0, stamp = 0 }: Shares,
  header: PartHeader,
  terms: Terms,
): PartValues {
  const { allowsDelayedChecks } = header;
  // What was given away comes back as such, with the taxes that were paid for it.
  const isFree = header.isFree || Boolean(item.isGiven);
  const { toMoney } = terms;
  const { asSold = {} } = item;
  const { ItemQty, ItemTaxPer } = line;
  const freeQty = line.BonusQty + line.ProQty;
  const ItemQtyPriceVal = asSold.ItemQtyPriceVal ?? terms.priceOf(item, ItemQty);
  const BonusQtyPriceVal = freeQty ? terms.priceOf(item, freeQty) : 0;
  const hasExtraCharge = part !== 'Return' && !isFree && line.ExtrachargePer !== 0;
  const ExtrachargeVal = hasExtraCharge
    ? toMoney(line.ExtrachargePer * terms.chargedPriceOf(item, ItemQty))
    : 0;

  const ItemTaxExciseItemVal = asSold.ItemTaxExciseItemVal ?? exciseOn(item, ItemQty, ItemQtyPriceVal, terms);
  const ItemTaxExciseBonusActualVal = exciseOn(item, freeQty, BonusQtyPriceVal, terms);
  const ItemTaxExciseBonusVal =
    asSold.ItemTaxExciseBonusVal ?? (terms.isTaxExciseBonusPaidByCustomer ? ItemTaxExciseBonusActualVal : 0);
  const ItemTaxExciseTotalVal = toMoney(ItemTaxExciseItemVal + ItemTaxExciseBonusVal);

  // On invoices a discount on the whole stands in the place of the line's own; on orders it follows after the tax.
  const isOrder = part === 'Order';
  const CashDiscountVal =
    allowsDelayedChecks || isFree
      ? 0
      : (asSold.CashDiscountVal ?? toMoney(ItemQtyPriceVal * line.CashDiscountPer));
  const ownDiscountVal = isFree
    ? ItemQtyPriceVal
    : (asSold.ItemDiscountVal ?? toMoney(ItemQtyPriceVal * line.ItemDiscountPer));
  const isReplaced = isFree || (!isOrder && discount !== undefined);
  // Two discounts that are rounded up must not come to more than the goods.
  const ItemDiscountVal = Math.min(
    isOrder ? ownDiscountVal : (discount ?? ownDiscountVal),
    toMoney(ItemQtyPriceVal - CashDiscountVal),
  );
  const afterDiscount = toMoney(ItemQtyPriceVal - ItemDiscountVal + ItemTaxExciseTotalVal);
  const ItemAfterDiscountTaxVal = toMoney(afterDiscount * ItemTaxPer);
  const left =
    ItemQtyPriceVal +
    ExtrachargeVal +
    ItemTaxExciseTotalVal -
    (CashDiscountVal + ItemDiscountVal + line.ProDiscount);
  const HeaderDiscountVal =
    isOrder && discount ? Math.min(toMoney(discount / (1 + ItemTaxPer)), toMoney(Math.max(0, left))) : 0;
  const ItemTotalDiscountVal = toMoney(
    CashDiscountVal + ItemDiscountVal + line.ProDiscount + HeaderDiscountVal + ItemLoyaltyDiscountVal,
  );

  const net = toMoney(ItemQtyPriceVal + ExtrachargeVal - ItemTotalDiscountVal + ItemTaxExciseTotalVal);
  // What is given away may still be taxed by its price.
  const taxedFreeVal =
    (terms.isTaxBonusApplicable ? BonusQtyPriceVal : 0) +
    (isFree && terms.isTaxFreeInvoiceApplicable ? ItemQtyPriceVal : 0);
  const ItemTaxBonusVal = asSold.ItemTaxBonusVal ?? toMoney(taxedFreeVal * ItemTaxPer);
  const tax = net * ItemTaxPer + ItemTaxBonusVal;
  // It takes off no more than there is.
  const rounding = net > 0 && tax > 0 ? Math.max(-tax, item.taxRounding ?? 0) : 0;
  const ItemTaxVal = toMoney(tax + rounding);
  return {
    TotalQty: ItemQty + freeQty,
    ItemBonusTotalCWQty: line.ItemBonusCWQty + line.ItemProCWQty,
    ItemQtyPriceVal,
    BonusQtyPriceVal,
    CashDiscountVal,
    ItemDiscountPer: isReplaced ? shareOf(ItemDiscountVal, ItemQtyPriceVal) : line.ItemDiscountPer,
    ItemDiscountVal,
    HeaderDiscountPer: isOrder && discount ? shareOf(discount, afterDiscount + ItemAfterDiscountTaxVal) : 0,
    HeaderDiscountVal,
    ItemLoyaltyDiscountPer: shareOf(ItemLoyaltyDiscountVal, ItemQtyPriceVal),
    ItemLoyaltyDiscountVal,
    ItemTotalDiscountVal,
    ExtrachargeVal,
    ItemTaxExciseItemVal,
    ItemTaxExciseBonusActualVal,
    ItemTaxExciseBonusVal,
    ItemTaxExciseTotalVal,
    ItemTaxBonusVal,
    ItemAfterDiscountTaxVal,
    ItemTaxVal,
    ItemStampVal: stamp,
    ItemTotalVal: toMoney((paysTaxes({ isFree }, terms) ? net + ItemTaxVal : 0) + stamp),
  };
}

const shareOf = (part: number, whole: number): number => (whole ? exact(part / whole) : 0);

/** The excise: so much for each unit that it is counted in, and a share of the value. */
function exciseOn(item: TaxedItem, quantity: number, value: number, terms: Terms): number {
  if (!terms.isTaxExciseApplicable || quantity === 0) return 0;
  const units = quantity / normalPack(item, item.ItemTaxExciseUnitID);
  return terms.toMoney(units * item.ItemTaxExciseVal + value * item.ItemTaxExcisePer);
}

// The totals ----------------------------------------------------------------------------------------------------------

/** What is added up of the lines, with the names of its total in the three parts, by which pages, papers and documents know them. */
// biome-ignore format: to be read as a table
const quantityTotals = {
  ItemQty:        ['InvoiceItemQty',        'ReturnItemQty',        'OrderItemQty'],
  BonusQty:       ['InvoiceBonusQty',       'ReturnBonusQty',       'OrderBonusQty'],
  ProQty:         ['InvoiceProQty',         'ReturnProQty',         'OrderProQty'],
  TotalQty:       ['InvoiceTotalQty',       'ReturnTotalQty',       'OrderTotalQty'],
  ItemOrderedQty: ['InvoiceItemOrderedQty', 'ReturnItemOrderedQty', 'OrderItemOrderedQty'],
} as const satisfies Partial<Record<keyof PartLine, readonly string[]>>;
// biome-ignore format: to be read as a table
const moneyTotals = {
  ItemQtyPriceVal:             ['InvoiceItemQtyPriceVal',         'ReturnItemQtyPriceVal',         'OrderItemQtyPriceVal'],
  BonusQtyPriceVal:            ['InvoiceBonusQtyPriceVal',        'ReturnBonusQtyPriceVal',        'OrderBonusQtyPriceVal'],
  CashDiscountVal:             ['InvoiceCashDiscountVal',         'ReturnCashDiscountVal',         'OrderCashDiscountVal'],
  ItemDiscountVal:             ['InvoiceItemDiscountVal',         'ReturnItemDiscountVal',         'OrderItemDiscountVal'],
  HeaderDiscountVal:           ['InvoiceHeaderDiscountVal',       'ReturnHeaderDiscountVal',       'OrderHeaderDiscountVal'],
  ProDiscount:                 ['InvoiceProDiscount',             'ReturnProDiscount',             'OrderProDiscount'],
  ItemLoyaltyDiscountVal:      ['InvoiceLoyaltyDiscountVal',      'ReturnLoyaltyDiscountVal',      'OrderLoyaltyDiscountVal'],
  ItemTotalDiscountVal:        ['InvoiceTotalDiscountVal',        'ReturnTotalDiscountVal',        'OrderTotalDiscountVal'],
  ExtrachargeVal:              ['InvoiceExtrachargeVal',          'ReturnExtrachargeVal',          'OrderExtrachargeVal'],
  ItemTaxExciseItemVal:        ['InvoiceTaxExciseItemVal',        'ReturnTaxExciseItemVal',        'OrderTaxExciseItemVal'],
  ItemTaxExciseBonusActualVal: ['InvoiceTaxExciseBonusActualVal', 'ReturnTaxExciseBonusActualVal', 'OrderTaxExciseBonusActualVal'],
  ItemTaxExciseBonusVal:       ['InvoiceTaxExciseBonusVal',       'ReturnTaxExciseBonusVal',       'OrderTaxExciseBonusVal'],
  ItemTaxExciseTotalVal:       ['InvoiceTaxExciseTotalVal',       'ReturnTaxExciseTotalVal',       'OrderTaxExciseTotalVal'],
  ItemAfterDiscountTaxVal:     ['InvoiceItemAfterDiscountTaxVal', 'ReturnItemAfterDiscountTaxVal', 'OrderItemAfterDiscountTaxVal'],
  ItemTaxVal:                  ['InvoiceItemTaxVal',              'ReturnItemTaxVal',              'OrderItemTaxVal'],
  ItemStampVal:                ['InvoiceItemStampTaxVal',         'ReturnItemStampTaxVal',         'OrderItemStampTaxVal'],
  ItemTotalVal:                ['InvoiceItemTotalVal',            'ReturnItemTotalVal',            'OrderItemTotalVal'],
  CNDiscount:                  ['InvoiceCNDiscount',              'ReturnCNDiscount',              'OrderCNDiscount'],
  CNDiscountTax:               ['InvoiceCNDiscountTax',           'ReturnCNDiscountTax',           'OrderCNDiscountTax'],
} as const satisfies Partial<Record<keyof PartLine, readonly string[]>>;
const QUANTITY_TOTALS = tableEntries(quantityTotals);
const MONEY_TOTALS = tableEntries(moneyTotals);

/** How many lines of a part have a quantity. */
const counts = ['InvoiceCount', 'ReturnCount', 'OrderCount'] as const;

type Added = typeof quantityTotals & typeof moneyTotals;
type TotalName = Added[keyof Added][number] | (typeof counts)[number];

export interface Totals extends Readonly<Record<TotalName, number>> {
  /** Sold less returned. */
  readonly TotaLValue: number;
  readonly NumberOfItems: number;
}

/** The totals of one part, for code that serves them all: ``totals[`${part}ItemQty`]``. */
export type PartTotals = {
  [Name in TotalName as Name extends `Invoice${infer OfPart}` ? OfPart : never]: number;
};

function totalsOf(
  parts: Readonly<Record<PricedPart, ReadonlyMap<Line, PartLine>>>,
  header: Readonly<Header>,
  terms: Terms,
): Totals {
  const totals = {} as Record<TotalName, number>;
  PRICED_PARTS.forEach((part, index) => {
    const lines = [...parts[part].values()];
    for (const [field, names] of QUANTITY_TOTALS) {
      totals[names[index]!] = sumOf(lines, (line) => line[field]);
    }
    for (const [field, names] of MONEY_TOTALS) {
      totals[names[index]!] = terms.toMoney(sumOf(lines, (line) => line[field]));
    }
    totals[counts[index]!] = lines.filter(({ ItemQty, BonusQty }) => ItemQty > 0 || BonusQty > 0).length;
  });
  if (terms.isEInvoicing()) {
    const taxes = terms.taxByRate(taxGroups([...parts.Invoice.values()], terms));
    totals.InvoiceItemTaxVal = taxes.totalItemTaxVal;
    if (paysTaxes(partHeader('Invoice', header), terms)) totals.InvoiceItemTotalVal = taxes.totalItemTotalVal;
    const credited = [...parts.Invoice.values()].map((line) => [line.ItemTaxPer, line.CNDiscount] as const);
    totals.InvoiceCNDiscountTax = terms.taxByRate(taxGroupsOf(credited, terms.toMoney)).totalItemTaxVal;
    const rounding = returnedRounding([...parts.Return.values()], terms);
    totals.ReturnItemTaxVal = terms.toMoney(totals.ReturnItemTaxVal + rounding);
    totals.ReturnItemTotalVal = terms.toMoney(totals.ReturnItemTotalVal + rounding);
  }
  return {
    ...totals,
    TotaLValue: terms.toMoney(totals.InvoiceItemTotalVal - totals.ReturnItemTotalVal),
    NumberOfItems: totals.InvoiceCount + totals.ReturnCount,
  };
}

/** What comes back is taxed together as well, or a customer would get a cent more or less than he has paid. What he has not paid for has no part in it. */
function returnedRounding(lines: readonly PartLine[], terms: Terms): number {
  const paid = lines.filter(({ ItemTotalVal }) => ItemTotalVal > 0);
  const { totalItemTaxVal } = terms.taxByRate(taxGroups(paid, terms));
  const rounding = terms.toMoney(totalItemTaxVal - sumOf(paid, ({ ItemTaxVal }) => ItemTaxVal));
  // A line may come back from sales at several rates. What each line can be off by is half of the smallest coin.
  return terms.toMoney(rounding / (2 * paid.length + 1)) === 0 ? rounding : 0;
}

/** What was sold at each rate of tax, or comes back. */
function taxGroups(lines: readonly PartLine[], { toMoney }: Terms): Map<number, TaxGroup> {
  const groups = new Map<number, TaxGroup>();
  for (const line of lines) {
    const group = groups.get(line.ItemTaxPer);
    groups.set(line.ItemTaxPer, {
      totalItemQtyPriceVal: toMoney((group?.totalItemQtyPriceVal ?? 0) + line.ItemQtyPriceVal),
      totalExtrachargeVal: toMoney((group?.totalExtrachargeVal ?? 0) + line.ExtrachargeVal),
      totalItemTotalDiscountVal: toMoney((group?.totalItemTotalDiscountVal ?? 0) + line.ItemTotalDiscountVal),
      totalItemTaxExciseTotalVal: toMoney(
        (group?.totalItemTaxExciseTotalVal ?? 0) + line.ItemTaxExciseTotalVal,
      ),
      totalItemTaxBonusVal: toMoney((group?.totalItemTaxBonusVal ?? 0) + line.ItemTaxBonusVal),
      totalItemStampVal: toMoney((group?.totalItemStampVal ?? 0) + line.ItemStampVal),
    });
  }
  return groups;
}

/** What the customer pays: for what he orders, or for what he buys less what he gives back. Of a return alone, what he gets. */
export function amountOf(
  { isGiftDelivery, isReturnRequest, parts: [first] }: VoucherKind,
  totals: Totals,
): number {
  // The invoice that they were promised with has paid for them.
  if (isGiftDelivery) return 0;
  if (first === 'Return') return totals.ReturnItemTotalVal;
  return totals.OrderItemTotalVal + (isReturnRequest ? totals.InvoiceItemTotalVal : totals.TotaLValue);
}

/** What the item list tells of a line: how much of the item is on the voucher, what it costs, and how much there is of it. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/translations.ts';
import { MinIntValue } from '../../../core/utils/units.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import type { Line } from '../../model/lines.ts';
import { sellsOnline } from '../../model/onlineSales.ts';
import { quantityOf, returnableQty } from '../../model/returns/soldBefore.ts';
import type { Part, PricedPart } from '../../model/voucherKinds.ts';
import { countedPlaces, isFound } from '../distribution/foundGoods.ts';
import { promotionsOn } from '../promotions/promotionsOf.ts';
import texts from '../texts.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { typedTotal } from './typedTotal.ts';

interface Stock {
  icon: IconName;
  name: Text;
  none: Text;
  /** Nothing where it has no limit. */
  of: (line: Line) => number | undefined;
}

const stocks: Partial<Record<Part, Stock>> = {
  Invoice: {
    icon: 'truck',
    name: texts.onVan,
    none: texts.notOnVan,
    of: ({ ItemIsService, VanQty }) => (ItemIsService ? undefined : VanQty),
  },
  Return: {
    icon: 'invoice',
    name: texts.returnable,
    none: texts.allReturned,
    of: ({ rfi, rfmi }) => (rfi ? returnableQty(rfi) : rfmi && quantityOf(rfmi)),
  },
  Order: {
    icon: 'warehouse',
    name: texts.inWarehouse,
    none: texts.notInWarehouse,
    of: ({ WHQty }) => (WHQty === MinIntValue ? undefined : WHQty),
  },
};

/** Of what is requested: what the colleague who brings it has left. */
const bringersStock: Stock = {
  icon: 'truck',
  name: texts.onColleaguesVan,
  none: texts.notOnColleaguesVan,
  of: ({ OrderItemVanQty }) => OrderItemVanQty,
};

/** Of what is sold from there. */
const warehouseStock: Stock = { ...stocks.Order!, of: stocks.Invoice!.of };

function stockOf(screen: VoucherScreen): Stock | undefined {
  const { voucher } = screen;
  if (voucher.told.OrderItemVanQty) return bringersStock;
  return sellsOnline(voucher) ? warehouseStock : stocks[partOf(screen)];
}

const partOf = ({ voucher }: VoucherScreen): Part => voucher.kind.parts[0]!;
const isDistribution = (screen: VoucherScreen): boolean => partOf(screen) === 'Distribution';

export function isOut(screen: VoucherScreen, line: Line): boolean {
  const quantity = stockOf(screen)?.of(line);
  return quantity !== undefined && quantity <= 0;
}

export function stockView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  if (isDistribution(screen)) return foundView(screen, line);
  const sold = countOf(screen, line, stockOf(screen));
  if (partOf(screen) !== 'Invoice' || !line.rfi || returnableQty(line.rfi) <= 0) return sold;
  return html`<span>${countOf(screen, line, stocks.Return)} ${sold}</span>`;
}

function countOf(
  screen: VoucherScreen,
  line: Line,
  stock: Stock | undefined,
): TemplateResult | typeof nothing {
  const quantity = stock?.of(line);
  if (!stock || quantity === undefined) return nothing;
  if (quantity <= 0) return html`<span>${screen.text(stock.none)}</span>`;
  const isOfPieces = partOf(screen) === 'Order' && Boolean(line.IsCWItem);
  return html`<span class="state">${icon(stock.icon)}<span class="spoken">${screen.text(stock.name)}</span>
    ${screen.utils.unitCounts(line, quantity, isOfPieces)}</span>`;
}

/** What the customer bought of it last, had left when his shelves were filled, and usually needs. */
export function lastSalesView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  const { InvocieItemSuggestedQty, InvoiceBeforeDays, ItemID, SIBNDBeforeDays } = line;
  const { told } = screen.voucher;
  const [isSold, isLeft] = [told.LastSoldQty?.has(ItemID), told.SIBNDQty?.has(ItemID)];
  if (!isSold && !isLeft && !(InvocieItemSuggestedQty > 0)) return nothing;
  const amount = (quantity: number) => screen.utils.unitText(line, quantity);
  const sold = [amount(line.LastSoldQty), screen.utils.daysAgo(InvoiceBeforeDays)];
  const left = [amount(line.SIBNDQty), screen.utils.daysAgo(SIBNDBeforeDays)];
  const isSameDay = isSold && isLeft && InvoiceBeforeDays === SIBNDBeforeDays;
  const parts = [
    ...(isSameDay ? [screen.text(texts.boughtAndLeft, sold[0], ...left)] : []),
    ...(isSold && !isSameDay ? [screen.text(texts.boughtLast, ...sold)] : []),
    ...(isLeft && !isSameDay ? [screen.text(texts.hadLeft, ...left)] : []),
    ...(InvocieItemSuggestedQty > 0 ? [screen.text(texts.suggested, amount(InvocieItemSuggestedQty))] : []),
  ];
  return html`<span class="meta">${parts.join(' · ')}</span>`;
}

/** Where it was found. */
function foundView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  if (countedPlaces(screen.app).length < 2 || line.DistributionTotalQty === 0) return nothing;
  const { ShelfQty, StoreQty } = line.Distribution;
  const counts = [
    [texts.onShelf, ShelfQty],
    [texts.inStoreRoom, StoreQty],
  ] as const;
  return html`<span>${counts
    .filter(([, quantity]) => quantity > 0)
    .map(
      ([name, quantity], index) =>
        html`${index > 0 ? ' · ' : nothing}${screen.text(name)} ${screen.utils.unitCounts(line, quantity)}`,
    )}</span>`;
}

export const priceView = (screen: VoucherScreen, line: Line): TemplateResult | typeof nothing =>
  isDistribution(screen) ? nothing : html` · ${unitPrice(screen, line)}`;

/**
 * Of the unit in which the item is usually sold, or comes back. The total says in which money.
 * Prices are without tax, and what the voucher comes to is with it: both say so.
 */
export function unitPrice(screen: VoucherScreen, line: Line): TemplateResult | string {
  const { tolka, utils } = screen;
  const part = partOf(screen) as PricedPart;
  const { ItemPriceUnit1, ItemTaxPer } = line[part];
  if (ItemPriceUnit1 < 0) return screen.text(texts.noPrice);
  const units = utils.splitUnits(line);
  const usual = part === 'Return' ? line.DefaultReturnUnit : line.DefaultSalesUnit;
  const unit = units.find(({ ItemUnitID }) => ItemUnitID === usual) ?? units[0]!;
  const price = tolka.getItemPriceQty(line, unit.pack, `${part}ItemPriceUnit`);
  const isTaxed = ItemPriceUnit1 > 0 && ItemTaxPer > 0;
  return html`<strong>${utils.unitPrice(price, unit.short)}</strong>${isTaxed ? ` ${screen.text(texts.plusTax)}` : nothing}`;
}

/** Whoever buys it may get something for it. */
export const promotedView = (screen: VoucherScreen, line: Line): TemplateResult | typeof nothing =>
  promotionsOn(screen, line).length === 0
    ? nothing
    : html`<span class="state">${icon('gift')}<span class="spoken">${screen.text(texts.promotion)}</span></span>`;

/** Of what is sold by weight the pieces as well. */
function counts({ utils }: VoucherScreen, line: Line, quantity: number, pieces: number): TemplateResult {
  const ofPieces = pieces > 0 ? html`${utils.unitCounts(line, pieces, true)} · ` : nothing;
  return html`${ofPieces}${utils.unitCounts(line, quantity)}`;
}

export function quantityView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  if (isDistribution(screen)) {
    const { TotalQty } = line.Distribution;
    if (TotalQty > 0) return html`${screen.utils.unitCounts(line, TotalQty)}`;
    return isFound(line)
      ? html`<span class="state">${icon('check')}<span class="spoken">${screen.text(texts.isThere)}</span></span>`
      : nothing;
  }
  const { ItemBonusTotalCWQty, ItemCWQty, TotalQty } = line[partOf(screen) as PricedPart];
  return html`${counts(screen, line, TotalQty, ItemCWQty + ItemBonusTotalCWQty)} ${returnedView(screen, line)}`;
}

/** What there is of it. Of an order that is delivered: how much it was, where the customer gets less. */
export function orderedView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  const ordered = screen.voucher.delivered.get(line.ItemID);
  if (!ordered || line.InvoiceItemQty >= ordered.OrderItemQty) return stockView(screen, line);
  return html`<span class="state warn">${screen.text(texts.orderedOf, screen.utils.unitText(line, ordered.OrderItemQty))}</span>`;
}

/** What comes back beside what is sold. */
export function returnedView(screen: VoucherScreen, line: Line): TemplateResult | typeof nothing {
  const { ItemBonusTotalCWQty, ItemCWQty, TotalQty } = line.Return;
  if (partOf(screen) === 'Return' || TotalQty === 0) return nothing;
  return html`<span class="state">${icon('goodsBack')}<span class="spoken">${screen.text(texts.returned)}</span>
    ${counts(screen, line, TotalQty, ItemCWQty + ItemBonusTotalCWQty)}</span>`;
}

export function paidView(screen: VoucherScreen, line: Line): TemplateResult {
  const { ItemCWQty, ItemQty } = line[partOf(screen) as PricedPart];
  return counts(screen, line, ItemQty, ItemCWQty);
}

/** What the salesman gives, without what promotions do. */
export function bonusView(screen: VoucherScreen, line: Line): TemplateResult {
  const { BonusQty, ItemBonusCWQty } = line[partOf(screen) as PricedPart];
  return counts(screen, line, BonusQty, ItemBonusCWQty);
}

/** What is paid for, and what comes free of charge. Goods that are free alone stand where the others do. */
export function paidAndFreeView(screen: VoucherScreen, line: Line): TemplateResult {
  const { BonusQty, ItemBonusTotalCWQty, ItemCWQty, ItemQty, ProQty } = line[partOf(screen) as PricedPart];
  const free = BonusQty + ProQty;
  return html`${ItemQty + ItemCWQty > 0 ? html`<span>${paidView(screen, line)}</span>` : nothing}
    ${free > 0 ? html`<span>${counts(screen, line, free, ItemBonusTotalCWQty)} ${screen.text(texts.free)}</span>` : nothing}`;
}

const itemCount = (screen: VoucherScreen): string => screen.text('itemCount', screen.voucher.filled.length);

/** What the voucher comes to. What is found in a shop is counted. */
export const totalView = (screen: VoucherScreen): TemplateResult =>
  isDistribution(screen) ? num(screen.voucher.filled.length) : screen.utils.money(typedTotal(screen));

/** What it is the sum of. */
export function sumName(screen: VoucherScreen): string {
  if (screen.voucher.filled.length === 0) return screen.text(texts.nothingYet);
  if (isDistribution(screen)) return screen.text(texts.found);
  const isTaxed = screen.voucher.totals[`${partOf(screen) as PricedPart}ItemTaxVal`] > 0;
  return isTaxed ? screen.text(texts.withTax, itemCount(screen)) : itemCount(screen);
}

/** In the title, while something is typed. */
export const titleView = (screen: VoucherScreen): TemplateResult =>
  isDistribution(screen) ? html`<span class="num">${itemCount(screen)}</span>` : totalView(screen);

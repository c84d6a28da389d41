/**
 * The promotions that a voucher earns, part by part:
 *
 *   const earned = await calculatePromotion(app, voucher, promotions);
 *   if (!earned.ok) return core.showMessage(earned.message, earned.params);
 *   if (earned.promotions.Invoice?.length) …       // they are on the voucher: `voucher.promotions`
 *
 * Whatever fails, no promotion is left on the lines. What is entered while it is calculated counts as well.
 */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { normalUnits, packingOf } from '../../../core/utils/units.ts';
import type { SaveObject } from '../../../data/database/Transaction.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import type { CustomerPromotions, PromotionConfig } from '../../promotions/CustomerPromotions.ts';
import {
  EarnedPromotion,
  outputsOf,
  PromotionOutput,
  ProType,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { Basket, BasketItem, Promotion, StoredOutput } from '../../promotions/engine/promotion.ts';
import type { Replaced } from '../../promotions/PromotionController.ts';
import {
  asPromised,
  isSame,
  itemOf,
  NO_ENTRY,
  ONCE,
  type Promised,
  storedGoods,
  storedPoints,
} from '../../promotions/promised.ts';
import type { Line } from '../lines.ts';
import type { ReferencedInvoice } from '../returns/soldBefore.ts';
import type { OrderDelivery } from '../sources/orderDelivery.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { type Promotions, withinPrices } from './VoucherPromotions.ts';

export interface Calculation extends Pick<PromotionConfig, 'ignoredSkipPromotion'> {
  /** What the order or the quotation that the voucher is made from has promised. */
  promised?: Promised | undefined;
  /** Offers items that are given and that nobody has looked for, where the catalogue is too large to be held. */
  offer?: (itemIds: number[]) => Promise<unknown>;
}

export type Calculated =
  { ok: true; promotions: Promotions } | { ok: false; message: string; params: readonly unknown[] };

export async function calculatePromotion(
  app: App,
  voucher: Voucher,
  promotions: CustomerPromotions,
  calculation: Calculation = {},
): Promise<Calculated> {
  for (;;) {
    // What was earned before has no part in it.
    voucher.earn(undefined);
    const { earnedBy } = voucher;
    const calculated = await calculateParts(app, voucher, promotions, calculation);
    if (earnedBy !== voucher.earnedBy) continue;
    if (calculated.ok) voucher.earn(calculated.promotions);
    return calculated;
  }
}

async function calculateParts(
  app: App,
  voucher: Voucher,
  promotions: CustomerPromotions,
  { promised, offer, ...options }: Calculation,
): Promise<Calculated> {
  const calculated: Partial<Record<PricedPart, readonly EarnedPromotion[]>> = {};
  for (const { part, config, settle } of runsOf(app, voucher, promised)) {
    const earned = voucher.kind.hasPlainPromotions
      ? await promotions.execPromotionOld(config)
      : await promotions.execPromotion({ ...options, ...config });
    if (!earned.ok) return earned;
    const settled = settle ? settle(earned.promotions) : earned.promotions;
    await offer?.(outputsOf(settled).flatMap(({ output }) => output.flatMap(({ Items }) => Items)));
    for (const promotion of settled) {
      const message = problemWith(promotion, part, voucher, promotions);
      if (message) return { ok: false, message, params: [app.core.lan(promotion.proData, 'ProDesc')] };
    }
    calculated[part] = withinPrices(settled, part, voucher);
  }
  return { ok: true, promotions: calculated };
}

/**
 * Why a promotion cannot be given on this voucher. Of a choice only the items that are on the voucher are left; a discount is
 * taken off those that the customer buys.
 */
function problemWith(
  promotion: EarnedPromotion,
  part: PricedPart,
  voucher: Voucher,
  { programmes }: CustomerPromotions,
): string | undefined {
  for (const output of promotion.ProOutputList) {
    if (!output.isChoice) continue;
    output.promotionItemList = output.promotionItemList.filter(({ ItemID }) => {
      const line = voucher.line(ItemID);
      return line && (output.ProQty > 0 || line[part].ItemQty > 0);
    });
    const isGiven = output.ProChecked && (output.ProQty > 0 || output.ProDiscount > 0);
    if (isGiven && output.promotionItemList.length === 0) return 'PromotionItemNotDefined';
  }
  for (const output of outputsOf([promotion])) {
    // Points are taken back from former members too.
    const isMember = (programme: number) => part === 'Return' || programmes.has(programme);
    const isKnown = output.promotionItemList.every(({ ItemID, LoyaltyProgramID }) =>
      output.ProType === ProType.Points ? isMember(LoyaltyProgramID) : voucher.line(ItemID),
    );
    if (part !== 'Order' && !canBeGiven(output, voucher)) return 'ProbleminPromotionDefinition';
    if (part !== 'Return' && !isPaidFor(output, part, voucher)) return 'ProbleminPromotionDefinition';
    if (!isKnown) return 'PromotionItemNotDefined';
  }
  return undefined;
}

/** What is sold by weight is not given away, nor is any item in a unit that it does not have. */
function canBeGiven({ output, ProQty, promotionItemList }: PromotionOutput, voucher: Voucher): boolean {
  const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
  if (ProQty > 0 && lines.some(({ IsCWItem }) => IsCWItem)) return false;
  const unit = promotionItemList.length === 1 ? output[0]?.OutputPackingUnit : null;
  return !unit || lines.every((line) => hasUnit(line, unit));
}

/** A discount is taken off what the customer buys. */
const isPaidFor = ({ promotionItemList }: PromotionOutput, part: PricedPart, voucher: Voucher): boolean =>
  promotionItemList.every(({ ItemID, ItemDiscount }) => {
    const line = ItemDiscount > 0 ? voucher.line(ItemID) : undefined;
    return !line || line[part].ItemQty > 0;
  });

const hasUnit = (line: Line, unit: number): boolean => {
  const { count, ids } = normalUnits(line);
  return ids.slice(0, count).includes(unit);
};

// Which parts earn them, and whose ------------------------------------------------------------------------------------

/** A calculation for one part. */
interface Run {
  part: PricedPart;
  config: PromotionConfig;
  /** What the earlier document makes of it. */
  settle?: (earned: EarnedPromotion[]) => EarnedPromotion[];
}

/** The value of `ApplyPromotionsOnSalesOrder` with which orders earn what an invoice would. */
const AS_INVOICES = 2;
const earnsAsInvoice = ({ tolka }: App): boolean =>
  tolka.getSetting('ApplyPromotionsOnSalesOrder', 1) === AS_INVOICES;

/** The values of `returnFromInvoiceReference`. At the counter goods without an invoice have promotions of their own, unless one is wanted. */
const Reference = { none: 1, wanted: 2 };

/** The value of `ReturnFromInvoicePricingMode` with which returns cost what was paid, promotions included. */
const AT_NET_PRICES = 2;

/** Which parts of a voucher earn promotions, and whose: the customer's own of today, or those of an earlier document. */
function runsOf(app: App, voucher: Voucher, promised?: Promised): Run[] {
  const runs = [orderRun(app, voucher, promised), invoiceRun(voucher, promised), returnRun(app, voucher)];
  // Of an invoice that comes back as a whole the customer keeps nothing, and what it gave is taken back.
  return runs
    .filter((run) => run !== undefined)
    .filter(({ config, settle }) => settle || config.ItemList.length > 0);
}

function orderRun(app: App, voucher: Voucher, promised?: Promised): Run | undefined {
  const { header, kind } = voucher;
  if (!kind.isOrder || kind.isCustomerStockRequest || header.orderType !== 'normalOrder') return undefined;
  const basket = { ...basketOf(voucher, 'Order'), ...picksOf(voucher) };
  const isAsInvoice = earnsAsInvoice(app) && !kind.hasPlainPromotions;
  const config: PromotionConfig = isAsInvoice
    ? {
        ...basket,
        VouType: 'INVOICE',
        InvoiceType: header.isCashOnDelivery ? 'cashInvoice' : 'creditInvoice',
      }
    : { ...basket, VouType: 'ORDER', OrderDeliveryDate: header.OrderClosingDate ?? undefined };
  if (!kind.isPriceQuotationProcessing || !promised)
    return { part: 'Order', config, ...(isAsInvoice && { settle: withoutInvoicesOnly }) };
  const run = { part: 'Order', config: { ...config, ...promisedBy(promised) } } as const;
  return promised.isEditable ? run : { ...run, settle: (earned) => asPromised(earned, promised) };
}

/** A credit note needs an invoice: what it gives back is no matter of orders, unless the company says so. */
const withoutInvoicesOnly = (earned: EarnedPromotion[]): EarnedPromotion[] =>
  earned.filter(({ proData }) => !proData.ProApplyDiscountAsCreditNote || proData.ProApplyInOrder);

function invoiceRun(voucher: Voucher, promised?: Promised): Run | undefined {
  const { header, kind } = voucher;
  const config: PromotionConfig = {
    ...basketOf(voucher, 'Invoice'),
    ...picksOf(voucher),
    VouType: 'INVOICE',
    InvoiceType: header.invoiceType,
    isPointOfSale: kind.isPointOfSale,
  };
  if (kind.isOrderDelivery && promised) {
    const settle = (earned: EarnedPromotion[]) => asPromised(earned, promised);
    return { part: 'Invoice', config: { ...config, ...promisedBy(promised) }, settle };
  }
  const isEarning = (kind.isInvoice || kind.isOrderDelivery) && header.invoiceType !== 'freeInvoice';
  return isEarning ? { part: 'Invoice', config } : undefined;
}

/** Goods from an invoice take back what they had earned, unless it was in their prices. */
function returnRun({ tolka }: App, voucher: Voucher): Run | undefined {
  const { kind, rfi, terms } = voucher;
  if (rfi) {
    const { InvoiceDetail, InvoiceHeader, InvoicePromotionDefinition, InvoicePromotionInput } = rfi;
    if (InvoiceHeader.IsNetPrice !== 1 || !InvoicePromotionDefinition) return undefined;
    const config: PromotionConfig = {
      VouType: 'INVOICE',
      ItemList: keptOf(InvoiceDetail, voucher),
      promotionList: InvoicePromotionDefinition,
      ignoreValidation: true,
      isReturnFromInvoice: true,
      invoicePromotionInput: InvoicePromotionInput,
    };
    return {
      part: 'Return',
      config,
      settle: (earned) => takenBack(earned, rfi, config.ItemList, terms.toMoney),
    };
  }
  const reference = tolka.getSetting('returnFromInvoiceReference', Reference.none);
  const isReferred = kind.isPointOfSale ? reference === Reference.wanted : reference !== Reference.none;
  const needsInvoices = !kind.isReturnRequest && isReferred;
  const isFromInvoices = kind.isMultiInvoiceReturn || needsInvoices;
  const isNet = tolka.getSetting('ReturnFromInvoicePricingMode', 1) === AT_NET_PRICES && isFromInvoices;
  if (!kind.isReturn || isNet) return undefined;
  return {
    part: 'Return',
    config: {
      ...basketOf(voucher, 'Return'),
      ...picksOf(voucher),
      VouType: 'RETURN',
      isPointOfSale: kind.isPointOfSale,
    },
  };
}

const promisedBy = ({ definitions }: Promised) => ({
  promotionList: definitions,
  ignoreValidation: true,
});

const picksOf = ({ header }: Voucher) => ({
  proSelectedGroupID: header.proSelectedGroupID,
  selectedManualPromotion: header.selectedManualPromotion,
  ignoredManualPromotion: header.ignoredManualPromotion,
});

// What the engine sees ------------------------------------------------------------------------------------------------

type Contents = Required<Pick<Basket, 'ItemList' | 'BatchList'>>;

/** What is bought of an item, and what it costs. */
type Bought = Pick<
  BasketItem,
  'ItemQty' | 'ItemQtyPriceVal' | 'ItemDiscountVal' | 'ItemTaxVal' | 'ItemTaxPer'
>;

/** What the engine sees of a voucher: the lines of one part that something was entered on, as it is paid for. */
export function basketOf(voucher: Voucher, part: PricedPart): Contents {
  const lines = voucher.filled.filter((line) => line[part].ItemQty > 0);
  return {
    ItemList: lines.map((line) => {
      const { CashDiscountVal, ItemDiscountVal, ...bought } = line[part];
      return basketItem(line, { ...bought, ItemDiscountVal: CashDiscountVal + ItemDiscountVal });
    }),
    BatchList: lines.flatMap((line) =>
      line[part].places
        .filter(({ BatchID, ItemQty }) => BatchID && ItemQty > 0)
        .map(({ BatchID, ItemQty }) => ({ BatchId: BatchID, BatchItemQty: ItemQty, ItemId: line.ItemID })),
    ),
  };
}

const basketItem = (line: Line, bought: Bought): BasketItem => ({
  ItemId: line.ItemID,
  ItemQty: bought.ItemQty,
  ItemQtyPriceVal: bought.ItemQtyPriceVal,
  ItemDiscountVal: bought.ItemDiscountVal,
  ItemTaxVal: bought.ItemTaxVal,
  ItemTaxPer: bought.ItemTaxPer,
  ItemPrice: bought.ItemQty ? bought.ItemQtyPriceVal / bought.ItemQty : 0,
  ItemUnitListID: line.ItemUnitListID,
  ...packingOf(line),
});

// What comes back with goods ------------------------------------------------------------------------------------------

/** What the customer keeps of an invoice when the lines of the voucher have come back. */
function keptOf(invoice: readonly EarlierLine[], voucher: Voucher): BasketItem[] {
  const { toMoney } = voucher.terms;
  const items = new Map<Line, EarlierLine[]>();
  for (const row of invoice) {
    const line = voucher.line(row.ItemID);
    if (line) items.set(line, [...(items.get(line) ?? []), row]);
  }
  return [...items].flatMap(([line, rows]) => {
    const sum = (amount: (row: EarlierLine) => number) => sumOf(rows, amount);
    const { Return } = line;
    const ItemQty = sum((row) => row.InvoiceItemQty) - Return.ItemQty;
    if (ItemQty <= 0) return [];
    return basketItem(line, {
      ItemQty,
      ItemQtyPriceVal: toMoney(sum((row) => row.InvoiceItemQtyPriceVal) - Return.ItemQtyPriceVal),
      ItemDiscountVal: toMoney(
        sum((row) => row.InvoiceCashDiscountVal + row.InvoiceItemDiscountVal) -
          (Return.CashDiscountVal + Return.ItemDiscountVal),
      ),
      ItemTaxVal: toMoney(sum((row) => row.InvoiceItemTaxVal) - Return.ItemTaxVal),
      ItemTaxPer: rows[0]!.InvoiceItemTaxPer,
    });
  });
}

/**
 * When goods come back from an invoice, so does what they had earned: free goods, discounts and points, as far as the goods that
 * the customer keeps do not earn them any more. Of a discount these keep no more than they cost.
 */
function takenBack(
  earned: readonly EarnedPromotion[],
  invoice: ReferencedInvoice,
  kept: readonly BasketItem[],
  toMoney: (value: number) => number,
): EarnedPromotion[] {
  const costs = new Map(
    kept.map((item) => [item.ItemId, exact(item.ItemQtyPriceVal - item.ItemDiscountVal)]),
  );
  return (invoice.InvoicePromotionDefinition ?? []).flatMap((definition) => {
    const still = earned.find(({ proData }) => proData.ProID === definition.ProID);
    const outputs = [
      // What was paid back by a credit note is settled by one.
      ...(definition.ProApplyDiscountAsCreditNote
        ? []
        : goodsBack(definition, still, invoice, costs, toMoney)),
      ...pointsBack(definition, still, invoice),
    ];
    return outputs.length > 0
      ? new EarnedPromotion({ ...definition, ProAllowDisablePromotion: 0 }, outputs)
      : [];
  });
}

function goodsBack(
  { ProID }: Promotion,
  still: EarnedPromotion | undefined,
  { InvoicePromotionOutput = [] }: ReferencedInvoice,
  costs: Map<number, number>,
  toMoney: (value: number) => number,
): PromotionOutput[] {
  const given = InvoicePromotionOutput.filter((stored) => stored.ProID === ProID).map((stored) => ({
    ...stored,
  }));
  const back: PromotionOutput[] = [];
  /** So much of its discount stays with the item, if it costs as much. */
  const keep = (stored: StoredOutput, earned: number): number => {
    const cost = costs.get(stored.ItemID) ?? 0;
    const discount = Math.min(earned, cost, Math.max(0, stored.TotalDiscountVal));
    costs.set(stored.ItemID, exact(cost - discount));
    stored.TotalDiscountVal = toMoney(stored.TotalDiscountVal - discount);
    return discount;
  };
  const kept = still?.ProOutputList.filter(({ ProType: type }) => type !== ProType.Points) ?? [];
  for (const output of kept.filter(({ isChoice }) => isChoice)) {
    const chosen = given.filter((stored) => output.promotionItemList.some((item) => isSame(stored, item)));
    const quantity = sumOf(chosen, ({ TotalBonusQty }) => TotalBonusQty) - output.ProQty;
    if (chosen.length > 1 && quantity > 0) back.push(choiceBack(output.ProType, chosen, quantity));
    // Of a single item it is clear which one comes back.
    for (const stored of chosen) stored.TotalBonusQty = chosen.length === 1 ? quantity : 0;
    // What is earned still may have come off any of them.
    let left = output.earnedDiscount;
    for (const stored of chosen) left = exact(left - keep(stored, left));
  }
  for (const item of kept.filter(({ isChoice }) => !isChoice).flatMap((output) => output.promotionItemList)) {
    const stored = given.find((one) => isSame(one, item));
    if (!stored) continue;
    stored.TotalBonusQty -= item.ItemQty;
    keep(stored, item.ItemDiscount);
  }
  const rest = given
    .map((stored) => ({
      ...stored,
      TotalBonusQty: Math.max(0, stored.TotalBonusQty),
      TotalDiscountVal: Math.max(0, stored.TotalDiscountVal),
    }))
    .filter(({ TotalBonusQty, TotalDiscountVal }) => TotalBonusQty > 0 || TotalDiscountVal > 0);
  return rest.length > 0 ? [storedGoods(rest), ...back] : back;
}

const choiceBack = (type: ProType, chosen: readonly StoredOutput[], Quantity: number): PromotionOutput =>
  new PromotionOutput(
    type,
    [
      {
        ...NO_ENTRY,
        Items: chosen.map(({ ItemID }) => ItemID),
        Quantity,
        ExistItems: chosen.map((stored) => ({ ...stored })),
      },
    ],
    chosen.map((stored) => ({ ...itemOf(stored), ItemQty: 0, ItemDiscount: 0 })),
    ONCE,
  );

function pointsBack(
  { ProID }: Promotion,
  still: EarnedPromotion | undefined,
  { InvoiceLoyaltyPointPromotionOutput = [] }: ReferencedInvoice,
): PromotionOutput[] {
  const back = new Map<number, number>();
  for (const { LoyaltyProgramID, PointQty, ...stored } of InvoiceLoyaltyPointPromotionOutput) {
    if (stored.ProID !== ProID || stored.AccumulatedPeriodID) continue;
    back.set(LoyaltyProgramID, (back.get(LoyaltyProgramID) ?? 0) + PointQty);
  }
  for (const { LoyaltyProgramID, ItemQty } of still?.ProOutputList.flatMap((one) => one.promotionItemList) ??
    []) {
    const points = back.get(LoyaltyProgramID);
    if (points !== undefined) back.set(LoyaltyProgramID, points - ItemQty);
  }
  const lost = [...back].filter(([, points]) => points > 0);
  return lost.length > 0
    ? [storedPoints(lost.map(([LoyaltyProgramID, PointQty]) => ({ LoyaltyProgramID, PointQty })))]
    : [];
}

// The document before -------------------------------------------------------------------------------------------------

/**
 * The document that a voucher takes the place of: a saved one that is changed, the quotation that an order comes from, or the order
 * that is delivered. What the customer had with it counts towards the limits of promotions, but not against this voucher.
 */
export function replacedBy({ delivery, header, quotation }: Voucher): Replaced | undefined {
  if (header.edited) return header.edited;
  const { order } = delivery ?? {};
  if (order) return { VouTypeID: order.OrderType, VouNumber: order.OrderNumber, given: givenBy(delivery!) };
  const quoted = quotation?.quotation;
  return quoted && { VouTypeID: quoted.OrderType, VouNumber: quoted.OrderNumber };
}

function givenBy({ lines, order, promised }: OrderDelivery): SaveObject {
  const document = {
    DocumentTypeID: order.OrderType,
    DocumentNumber: order.OrderNumber,
    DocumentStatusID: 'A',
    CustomerID: order.CustomerID,
    IsIssued: 1,
  };
  const guids = new Map(promised.definitions.map(({ ProGuid, ProID }) => [ProID, ProGuid]));
  const ofPromotion = (ProID: number) => ({ ...document, ProID, ProGuid: guids.get(ProID) ?? '' });
  return {
    bfruProOutput: promised.outputs.map(({ BatchID, ItemID, ProID, TotalBonusQty, TotalDiscountVal }) => ({
      ...ofPromotion(ProID),
      DocumentDate: order.OrderDate,
      RouteID: 0,
      TodayRouteID: 0,
      ItemID,
      BatchID: BatchID ?? 0,
      TotalBonusQty,
      TotalDiscountVal,
      ItemPrice: lines.find((line) => line.ItemID === ItemID)?.OrderItemPrice ?? 0,
    })),
    bfruPromotionLoyaltyProgramPointOutput: (promised.points ?? []).map(
      ({ LoyaltyProgramID, PointQty, ProID }) => ({
        ...ofPromotion(ProID),
        LoyaltyProgramID,
        PointQty,
        AccumulatedPeriodID: null,
      }),
    ),
  };
}

// What an item may earn -----------------------------------------------------------------------------------------------

/** The value of `PromotionsOnReturnAndInvoiceScreenMode` that shows none for what comes back where something is sold too. */
const SOLD_ONLY = 2;

/** The promotions that an item may earn on a voucher, as a list of items can show them. Dates, limits and quantities do not count. */
export function promotionsOnLine(
  app: App,
  voucher: Voucher,
  promotions: CustomerPromotions,
  ItemID: number,
  part: PricedPart,
): readonly Promotion[] {
  const applies = appliesIn[part](app, voucher);
  return promotions.promotionsOn(ItemID).filter(applies);
}

type Applies = (promotion: Promotion) => boolean;

const appliesIn: Record<PricedPart, (app: App, voucher: Voucher) => Applies> = {
  Invoice:
    (_, { header }) =>
    (promotion) =>
      Boolean(promotion.ProApplyInInvoice) &&
      ((header.invoiceType === 'creditInvoice' && promotion.ProApplyInCreditInvoice === 1) ||
        (header.invoiceType === 'cashInvoice' && promotion.ProApplyInCashInvoice === 1)),

  Return: ({ tolka }, { kind }) => {
    const isHidden =
      kind.isInvoice &&
      kind.isReturn &&
      tolka.getSetting('PromotionsOnReturnAndInvoiceScreenMode', 1) === SOLD_ONLY;
    return (promotion) => !isHidden && Boolean(promotion.ProApplyInReturn);
  },

  Order: (app, { header }) => {
    const asInvoice = earnsAsInvoice(app) && header.orderType !== 'freeOrder';
    return (promotion) => {
      if (promotion.ProApplyInOrder) return true;
      const isForKind = header.isCashOnDelivery
        ? promotion.ProApplyInCashInvoice
        : promotion.ProApplyInCreditInvoice;
      return asInvoice && Boolean(isForKind && (promotion.ProApplyInInvoice || promotion.ProApplyInReturn));
    };
  },
};

/** Reads what promotions offer for the payment of invoices, and how much of it their goods have earned. */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { diffDays, toTolkaDate } from '../../../base/dates.ts';
import { readPrices } from '../../../core/product/customerPrices.ts';
import { isUncounted } from '../../../core/product/uncountedWork.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import type { BonusSchemeOption, InvoicePromotion } from '../../../data/tables/invoicePromotions.ts';
import type { Item } from '../../../data/tables/items.ts';
import { isToldOneByOne } from '../../../documents/places.ts';
import { quantityAt, readVanPlaces } from '../../../documents/vanPlaces.ts';
import { nameOf, type OpenInvoice } from '../Collection.ts';
import type { BonusOption, BonusType, Offer, SoldLine } from './offers.ts';

export type Offers =
  { ok: true; offers: Offer[] } | { ok: false; message: string; params: readonly unknown[] };

const PROMOTIONS = sql<InvoicePromotion, [invoiceNumbers: string]>`
  SELECT * FROM bfrdOutstandingInvPromotions
  WHERE InvoiceNumber IN (SELECT value FROM json_each(?)) AND Taken <= 0 ORDER BY Id`;

const OPTIONS = sql<BonusSchemeOption, [schemeIds: string]>`
  SELECT * FROM bfrdProBonusSchemOption WHERE BonusSchemID IN (SELECT value FROM json_each(?)) ORDER BY Id`;

type OptionItem = Item & Pick<BonusSchemeOption, 'BonusSchemID' | 'BonusSchemOptionID'>;
const OPTION_ITEMS = sql<OptionItem, [schemeIds: string]>`
  SELECT i.*, o.BonusSchemID, o.BonusSchemOptionID FROM bfrdProBonusSchemOptionItem o
  JOIN bfrdItem i ON i.ItemID = o.ItemID
  WHERE o.BonusSchemID IN (SELECT value FROM json_each(?)) ORDER BY o.Id`;

interface EarningLine extends SoldLine {
  InvoiceQtyPriceVal: number;
  InvoiceDiscountVal: number;
  InvoiceTaxVal: number;
  InvoiceItemTaxPer: number;
}
/** With what has come back here since the company has counted it. */
const SOLD = sql<EarningLine, [invoiceNumbers: string]>`
  SELECT i.*, d.InvoiceType, d.InvoiceNumber, SUM(d.InvoiceItemQty) AS InvoiceQty,
    SUM(d.ReturnItemQty) + (SELECT TOTAL(r.ReturnItemQty) FROM bfruReturnHeader h
      JOIN bfruReturnDetail r ON r.ReturnType = h.ReturnType AND r.ReturnNumber = h.ReturnNumber AND r.ItemID = d.ItemID
      WHERE ${isUncounted("'data'")} AND COALESCE(NULLIF(r.InvoiceNumber, ''), h.ReturnInvoiceNumber) = d.InvoiceNumber
    ) AS ReturnQty,
    SUM(d.InvoiceItemQtyPriceVal) AS InvoiceQtyPriceVal, SUM(d.InvoiceItemTotalDiscountVal) AS InvoiceDiscountVal,
    SUM(d.InvoiceItemTaxVal) AS InvoiceTaxVal, MAX(d.InvoiceItemTaxPer) AS InvoiceItemTaxPer
  FROM bfrdOutstandingInvoiceDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.InvoiceNumber IN (SELECT value FROM json_each(?)) AND d.InvoiceItemQty > 0
  GROUP BY d.InvoiceType, d.InvoiceNumber, d.ItemID ORDER BY MIN(d.Id)`;

export async function readOffers(
  app: App,
  customer: Customer,
  invoices: readonly OpenInvoice[],
): Promise<Offers> {
  const read = await app.data.transaction(async (tx) => {
    const numbers = JSON.stringify(invoices.map(({ InvoiceNumber }) => InvoiceNumber));
    const promotions = await tx.getData(PROMOTIONS, numbers);
    const earned = invoices.flatMap((invoice) =>
      promotions
        .filter((promotion) => nameOf(promotion) === nameOf(invoice) && isInTime(app, invoice, promotion))
        .map((promotion) => ({ invoice, promotion })),
    );
    return {
      earned,
      sold: earned.length > 0 ? await tx.getData(SOLD, numbers) : [],
      typesOf: await readBonusTypes(app, tx, customer, earned),
    };
  });
  const soldOn = grouped(read.sold, nameOf);
  const givesGoods = read.earned.some(({ promotion }) => read.typesOf(promotion).length > 0);
  const programs = givesGoods ? await app.promotion.initPromotion(customer.CustomerID) : undefined;
  const offers: Offer[] = [];
  for (const { invoice, promotion } of read.earned) {
    const sold = soldOn.get(nameOf(invoice)) ?? [];
    const types = read.typesOf(promotion);
    const times = programs && types.length > 0 ? await getPromotionRatio(programs, promotion, sold) : 1;
    if (typeof times === 'object') return times;
    const bonusTypes = types.map((type) => timesOf(type, times));
    // A tax invoice about money off names the goods.
    const isKnown = sold.some(({ InvoiceQty, ReturnQty }) => InvoiceQty > ReturnQty);
    const discount = isKnown || !app.tolka.isEInvoicing() ? discountOf(app, promotion) : 0;
    const name = `${nameOf(invoice)} ${promotion.ProID} ${promotion.BonusSchemID}`;
    if (discount > 0 || bonusTypes.length > 0)
      offers.push({ ...promotion, name, discount, bonusTypes, sold });
  }
  return { ok: true, offers };
}

const isInTime = (
  { core }: App,
  { InvoiceDate }: OpenInvoice,
  { PayPeriod }: Pick<InvoicePromotion, 'PayPeriod'>,
): boolean => !PayPeriod || diffDays(core.getDate(), toTolkaDate(InvoiceDate)!) <= PayPeriod;

/** He gets the larger of two amounts, where the promotion gives that one. */
function discountOf({ utils }: App, promotion: InvoicePromotion): number {
  const { GivePercentDiscount, GiveUnitDiscount } = promotion;
  const ofUnits = promotion.UnitDiscountVal ?? 0;
  const ofPrice = promotion.PercentDiscountVal ?? 0;
  const [isGiven, value] = ofUnits > ofPrice ? [GiveUnitDiscount, ofUnits] : [GivePercentDiscount, ofPrice];
  return isGiven ? Math.max(0, utils.toMoney(value)) : 0;
}

// The free goods ------------------------------------------------------------------------------------------------------

/** By the schemes of these promotions: the kinds of goods, with what the van holds of them. */
async function readBonusTypes(
  app: App,
  tx: Transaction,
  customer: Customer,
  earned: readonly { promotion: InvoicePromotion }[],
): Promise<(promotion: InvoicePromotion) => readonly BonusType[]> {
  const schemes = earned.flatMap(({ promotion }) => (promotion.GiveBonus && promotion.BonusSchemID) || []);
  if (schemes.length === 0) return () => [];
  const ids = JSON.stringify(schemes);
  const options = await tx.getData(OPTIONS, ids);
  const items = await tx.getData(OPTION_ITEMS, ids);
  const places = await readVanPlaces(tx, customer.CustomerID);
  const { selling } = await readPrices(
    app,
    tx,
    customer,
    items.map(({ ItemID }) => ItemID),
  );
  const asOption = (option: BonusSchemeOption): BonusOption => ({
    ...option,
    OptionQty: option.BonusSchemOptionQuantity,
    items: items
      .filter(
        ({ BonusSchemID, BonusSchemOptionID }) =>
          BonusSchemID === option.BonusSchemID && BonusSchemOptionID === option.BonusSchemOptionID,
      )
      .map((item) => ({
        ...item,
        // Nobody says here which pieces he hands over, where each has its number.
        VanQty: isToldOneByOne(item) ? 0 : quantityAt(places.get(item.ItemID) ?? []),
        isBlocked: (selling.get(item.ItemID)?.PListSellPrice1 ?? 0) < 0,
      })),
  });
  return ({ BonusSchemID, GiveBonus }) => {
    const own = options.filter((option) => GiveBonus && option.BonusSchemID === BonusSchemID);
    const types = grouped(own, (option) => option.BonusSchemOptionGroup);
    return (
      [...types]
        .map(([BonusSchemOptionGroup, all]) => ({ BonusSchemOptionGroup, options: all.map(asOption) }))
        // What nobody can give is not offered.
        .filter((type) => type.options.every(({ items }) => items.some(({ isBlocked }) => !isBlocked)))
    );
  };
}

/** Nobody can give a part of a piece. */
const timesOf = (type: BonusType, times: number): BonusType => ({
  ...type,
  options: type.options.map((option) => ({
    ...option,
    OptionQty: Math.floor(exact(option.OptionQty * times)),
  })),
});

const FREE_INVOICE = 9;

/**
 * How many times the goods that the customer has kept have earned a promotion, by its program. It is once where the program says nothing: the
 * company has found that it was earned.
 */
async function getPromotionRatio(
  programs: Awaited<ReturnType<App['promotion']['initPromotion']>>,
  { InvoiceType, ProID }: InvoicePromotion,
  sold: readonly EarningLine[],
): Promise<number | Extract<Offers, { ok: false }>> {
  const earned = await programs.execPromotion({
    VouType: 'INVOICE',
    InvoiceType: InvoiceType === FREE_INVOICE ? 'freeInvoice' : 'creditInvoice',
    ItemList: sold.filter(({ InvoiceQty, ReturnQty }) => InvoiceQty > ReturnQty).map(asBought),
    ignoreValidation: true,
    promotionList: programs.promotionList.filter((promotion) => promotion.ProID === ProID),
  });
  return earned.ok ? (earned.promotions[0]?.ProOutputList[0]?.ratio ?? 1) : earned;
}

function asBought(line: EarningLine) {
  const { InvoiceQty, ItemID, ReturnQty } = line;
  const kept = (InvoiceQty - ReturnQty) / InvoiceQty;
  return {
    ...line,
    ItemId: ItemID,
    ItemQty: InvoiceQty - ReturnQty,
    ItemQtyPriceVal: line.InvoiceQtyPriceVal * kept,
    ItemDiscountVal: line.InvoiceDiscountVal * kept,
    ItemTaxVal: line.InvoiceTaxVal * kept,
    ItemTaxPer: line.InvoiceItemTaxPer,
    ItemPrice: line.InvoiceQtyPriceVal / InvoiceQty,
  };
}

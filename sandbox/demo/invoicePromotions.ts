/** Some customers have earned promotions that they get when they pay: money off the invoice, free goods, or both. */
import { bfrdOutstandingInvoiceDetail, type OutstandingLine } from '../../src/data/tables/earlierInvoices.ts';
import {
  bfrdOutstandingInvPromotions,
  bfrdProBonusSchemOption,
  bfrdProBonusSchemOptionItem,
  type InvoicePromotion,
} from '../../src/data/tables/invoicePromotions.ts';
import { rows, withColumns } from '../data.ts';
import { buysOnCredit, everyCustomer, openInvoices } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { PAID_IN_TIME, promotionRow } from './promotions.ts';

/**
 * Builds the promotions earned on open invoices, the lines of those invoices and the choices of
 * free goods. Customers who buy on credit and stand at every fourth position are taken, and each
 * of their invoices is joined by its place with an entry of `earning`. That joined record then
 * feeds both the promotion rows and `linesOf`, so they agree on the invoice number. The schemes
 * are flattened separately and linked to the promotions by BonusSchemID.
 */
const CREDIT = 5;
const TAX = 0.15;
/** Which free goods he takes says how many they are. */
const MIXED = -2;
/** Neither free goods nor discounts, and nothing has come back. */
const NOTHING_ELSE = {
  ItemBatch: '0',
  InvoiceItemBonusCustomQty: 0,
  InvoiceItemBonusProQty: 0,
  InvoiceItemBonusTotalQty: 0,
  InvoiceCashDiscountVal: 0,
  InvoiceItemDiscountVal: 0,
  InvoiceItemPromotionDiscountVal: 0,
  InvoiceDiscountVal: 0,
  InvoiceItemTotalDiscountVal: 0,
  InvoiceItemTaxExciseItemVal: 0,
  InvoiceItemTaxExciseBonusVal: 0,
  InvoiceItemTaxBonusVal: 0,
  InvoiceItemStampVal: 0,
  ReturnItemQty: 0,
  ReturnItemBonusCustomQty: 0,
  ReturnItemBonusProQty: 0,
};

/** Of three invoices the later two have earned something: what was sold there and about what that costs, and what it gives. */
const earning: readonly {
  /**
   * The values are only weights: `linesOf` scales them to the real total of the invoice, so they
   * need not add up to it.
   */
  sold: readonly (readonly [ItemID: number, quantity: number, value: number])[];
  /**
   * What is left out here becomes 0 through the defaults that are spread before it in the
   * promotion rows.
   */
  gives: readonly (Pick<InvoicePromotion, 'ProID' | 'PayPeriod'> & Partial<InvoicePromotion>)[];
}[] = [
  { sold: [], gives: [] },
  {
    sold: [
      [5011, 36, 432],
      [6073, 16, 320],
    ],
    gives: [{ ProID: PAID_IN_TIME.oil, PayPeriod: 30, GiveUnitDiscount: 1, UnitDiscountVal: 25 }],
  },
  {
    sold: [
      [1032, 96, 216],
      [4062, 48, 96],
      [5021, 60, 840],
      [3013, 17, 850],
    ],
    gives: [
      { ProID: PAID_IN_TIME.juice, PayPeriod: 14, GiveBonus: 1, BonusSchemID: 1, BonusQty: MIXED },
      {
        ProID: PAID_IN_TIME.tomatoes,
        PayPeriod: 14,
        GiveBonus: 1,
        BonusSchemID: 2,
        BonusQty: 10,
        GivePercentDiscount: 1,
        PercentDiscountVal: 46.2,
        CheckedDiscount: 1,
      },
    ],
  },
];

/** By schemes: the groups of which he chooses one, each with its options for every time that the promotion was earned. */
const schemes: Readonly<
  Record<number, Readonly<Record<string, readonly [quantity: number, items: number[]][]>>>
> = {
  1: {
    A: [[2, [1032]]],
    B: [
      [3, [7041, 7031]],
      [1, [7061]],
    ],
  },
  2: { A: [[5, [4042, 4082]]] },
};

/**
 * `earning` has three entries, so `openInvoices` may give at most three here; a fourth would have
 * no `gives`, and mapping over it would throw.
 */
export default demo(({ days }) => {
  // Those who owe three invoices.
  const invoices = everyCustomer.flatMap((CustomerID, index) =>
    buysOnCredit(CustomerID) && index % 4 === 0
      ? openInvoices(index, days).map((invoice, place) => ({ ...invoice, ...earning[place]!, CustomerID }))
      : [],
  );
  // The index runs on across the groups of a scheme, so scheme 1 gets the options 10 (group A), 11
  // and 12 (group B), and scheme 2 gets 20. With more than ten options, the ids of scheme 1 would
  // run into those of scheme 2.
  const options = Object.entries(schemes).flatMap(([scheme, groups]) =>
    Object.entries(groups)
      .flatMap(([BonusSchemOptionGroup, all]) => all.map((option) => ({ BonusSchemOptionGroup, option })))
      .map(({ BonusSchemOptionGroup, option: [BonusSchemOptionQuantity, items] }, index) => ({
        BonusSchemID: Number(scheme),
        BonusSchemOptionID: Number(scheme) * 10 + index,
        BonusSchemOptionGroup,
        BonusSchemOptionQuantity,
        items,
      })),
  );
  return [
    rows(
      bfrdOutstandingInvPromotions,
      invoices.flatMap(({ gives, InvoiceNumber }) =>
        gives.map((promotion) => ({
          GiveBonus: 0,
          GiveUnitDiscount: 0,
          GivePercentDiscount: 0,
          CheckedBonus: 0,
          CheckedDiscount: 0,
          ...promotion,
          ...namesOf(promotion.ProID, days),
          InvoiceType: CREDIT,
          InvoiceNumber,
          Taken: 0,
        })),
      ),
    ),
    rows(bfrdOutstandingInvoiceDetail, invoices.flatMap(linesOf)),
    rows(
      bfrdProBonusSchemOption,
      options.map(({ items: _, ...option }) => ({ ...option, CanMixItems: 1 as const })),
    ),
    rows(
      bfrdProBonusSchemOptionItem,
      options.flatMap(({ BonusSchemID, BonusSchemOptionID, items }) =>
        items.map((ItemID) => ({ BonusSchemID, BonusSchemOptionID, ItemID })),
      ),
    ),
  ];
});

/**
 * Takes only the names, because the result is spread over the promotion and any other column they
 * share would overwrite it.
 */
function namesOf(id: number, days: Days) {
  const { ProDescLan1, ProDescLan2, ProDescLan3 } = promotionRow(id, days);
  return { ProDescLan1, ProDescLan2, ProDescLan3 };
}

const money = (value: number) => Math.round(value * 100) / 100;

/** They come to the total of the invoice: the first line takes what is left of it. */
function linesOf(
  invoice: Pick<OutstandingLine, 'CustomerID' | 'InvoiceNumber' | 'InvoiceDate'> & {
    /**
     * Includes the tax: the net value of a line is found by dividing its share of this by 1.15.
     */
    InvoiceTotalVal: number;
  } & (typeof earning)[number],
): OutstandingLine[] {
  const { InvoiceTotalVal, sold } = invoice;
  // With nothing sold this is 0, but then there is no line to divide by it, and the result is
  // empty.
  const usual = sold.reduce((sum, [, , value]) => sum + value, 0);
  const totals = sold.map(([, , value]) => money((InvoiceTotalVal * value) / usual));
  // Rounded shares can miss the total. For 500 on the third entry they are 53.95, 23.98, 209.79
  // and 212.29, together 500.01, so -0.01 is left and the first line becomes 53.94.
  const rest = totals.reduce((left, total) => left - total, InvoiceTotalVal);
  return sold.map(([ItemID, InvoiceItemQty], index) => {
    // Rounded again, as the subtraction above leaves tiny binary fractions.
    const InvoiceItemTotalVal = money(totals[index]! + (index === 0 ? rest : 0));
    // The tax is later taken as the difference to this rounded net, so both always come to the
    // line total: 53.94 gives 46.90 and 7.04.
    const InvoiceItemQtyPriceVal = money(InvoiceItemTotalVal / (1 + TAX));
    return {
      ...withColumns<OutstandingLine>(bfrdOutstandingInvoiceDetail, { ...invoice, ...NOTHING_ELSE }),
      InvoiceType: CREDIT,
      ItemID,
      InvoiceItemQty,
      InvoiceItemQtyPriceVal,
      InvoiceItemTotalVal,
      InvoiceItemPrice: InvoiceItemQtyPriceVal / InvoiceItemQty,
      InvoiceItemTaxPer: TAX,
      InvoiceItemTaxVal: money(InvoiceItemTotalVal - InvoiceItemQtyPriceVal),
    };
  });
}

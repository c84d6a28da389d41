/** The targets of this month by categories and items, for the salesmen and their customers; and what they had sold before today. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import { getDateMonth, toDateTolkaString, toTolkaDate } from '../../src/base/dates.ts';
import { bfrdSmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import {
  bfrdCategoryTarget,
  bfrdItemTarget,
  bfrdMonthSales,
  bfrdMonthVoucher,
  type MonthSales,
} from '../../src/data/tables/salesTargets.ts';
import { rows } from '../data.ts';
import { type CatalogueItem, items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';
import { BEST_SELLERS, salesDays, VOUCHER, type Voucher } from './salesDays.ts';
import { yearOf } from './yearlyTargets.ts';

/**
 * By `ItemID`, for the lookups below, which do not check for a missing item. Everything in
 * `BEST_SELLERS` must therefore be in the catalogue, as both the targets and the remembered sales
 * draw on that list.
 */
const catalogue = new Map(items.map((item) => [item.ItemID, item]));
/**
 * Relies on date text that opens with four digits of the year and two of the month: March 2024
 * gives 202403. Targets and sales carry the same number.
 */
const monthOf = (now: Date): number => Number(toDateTolkaString(now).slice(0, 6));

// What was sold ---------------------------------------------------------------------------------------------------------

/** Nobody buys a part of a piece. */
const pieces = (ItemID: number, value: number): number =>
  value === 0 ? 0 : Math.max(1, Math.round(value / catalogue.get(ItemID)!.price));

/** What a salesman's customers have bought this month and given back, as the company remembers it. */
function monthSales(ownerId: number, now: Date): MonthSales[] {
  // Today is asked for too, but `salesDay` gives no vouchers of today for the salesman who is
  // tried here.
  const vouchers = salesDays(ownerId, getDateMonth(now), now, now).flatMap((day) => day.vouchers);
  // Lines know their worth without tax alone, so each takes its part of the voucher's total: 50
  // out of a voucher of 100 that totals 115 becomes 57.5. Receipts have no lines and drop out
  // here.
  const lines = vouchers.flatMap(({ CustomerID, lines, total, type, value }) =>
    lines.map((line) => ({ ...line, CustomerID, type, total: (line.value * total) / value })),
  );
  // The space keeps customer 1 with item 23 apart from customer 12 with item 3.
  const byItem = grouped(lines, ({ CustomerID, ItemID }) => `${CustomerID} ${ItemID}`);
  return [...byItem.values()].map((ofItem) => {
    const { CustomerID, ItemID } = ofItem[0]!;
    // Lines of orders are in the groups as well, but count nothing, because just invoices and
    // returns are asked for.
    const sum = (type: Voucher['type'], of: 'total' | 'value') =>
      sumOf(ofItem, (line) => (line.type === type ? line[of] : 0));
    // Without tax, as `pieces` divides by the catalogue price. The tax is then what the total has
    // beyond it.
    const [sold, back] = [sum(VOUCHER.invoice, 'value'), sum(VOUCHER.return, 'value')];
    return {
      SalesMonth: monthOf(now),
      CustomerID,
      ItemID,
      SalesQty: pieces(ItemID, sold),
      SalesValue: sum(VOUCHER.invoice, 'total'),
      SalesTaxValue: sum(VOUCHER.invoice, 'total') - sold,
      ReturnQty: pieces(ItemID, back),
      ReturnValue: sum(VOUCHER.return, 'total'),
      ReturnTaxValue: sum(VOUCHER.return, 'total') - back,
    };
  });
}

// What should be sold ---------------------------------------------------------------------------------------------------

interface Wanted {
  item: CatalogueItem;
  /**
   * Its part of the target, not rounded. Item 1031 stands twice among the fifteen best sellers, so
   * a target of 15,000 gives it 2,000 and each other item 1,000.
   */
  value: number;
}

/** The company expects most from what shops buy most. */
const wantedOf = (target: number): Wanted[] =>
  [...grouped(BEST_SELLERS, (ItemID) => ItemID)].map(([ItemID, times]) => ({
    item: catalogue.get(ItemID)!,
    value: (target * times.length) / BEST_SELLERS.length,
  }));

/** How many pieces make a pack as it is loaded. */
const packOf = ({ packs }: CatalogueItem): number => packs.slice(0, 2).reduce((size, of) => size * of, 1);
/**
 * Rounded up to whole packs: 1,000 at a price of 3 is 333.3 pieces, which in packs of 24 makes 14.
 */
const packsOf = ({ item, value }: Wanted): number => Math.ceil(value / item.price / packOf(item));

/**
 * With null for the customer, the rows are the salesman's own targets. Beware of `TargetQty`:
 * categories count packs, items count pieces, so those 14 packs stand as 336 in the item's row.
 */
function targetsOf(target: number, TargetMonth: number, CustomerID: number | null) {
  const wanted = wantedOf(target);
  return {
    byCategory: [...grouped(wanted, ({ item }) => item.CategoryID)].map(([CategoryID, ofCategory]) => ({
      TargetMonth,
      CustomerID,
      CategoryID,
      TargetQty: sumOf(ofCategory, packsOf),
      TargetValue: sumOf(ofCategory, ({ value }) => value),
    })),
    byItem: wanted.map((one) => ({
      TargetMonth,
      CustomerID,
      ItemID: one.item.ItemID,
      TargetQty: packsOf(one) * packOf(one.item),
      TargetValue: one.value,
    })),
  };
}

export default demo(({ days, role }) => {
  const now = toTolkaDate(days.at(0))!;
  const { OwnerID } = owners[role];
  // A month without an entry counts as 0. No customer gets targets then, but the salesman's own
  // rows are still made, with zeros.
  const target = yearOf(OwnerID, now)[now.getMonth()]?.target ?? 0;
  const customers = target > 0 ? everyCustomer : [];
  // The factor runs from 0.7 to 1.3 and starts again after seven customers. With a target of
  // 140,000 and 14 customers, the first gets 7,000 and the seventh 13,000. Each is rounded to
  // hundreds, so together they need not meet the salesman's target exactly.
  const all = [
    targetsOf(target, monthOf(now), null),
    // Some shops are larger than others.
    ...customers.map((CustomerID, place) =>
      targetsOf(
        100 * Math.round((target * (0.7 + 0.1 * (place % 7))) / customers.length / 100),
        monthOf(now),
        CustomerID,
      ),
    ),
  ];
  return [
    rows(
      bfrdCategoryTarget,
      all.flatMap(({ byCategory }) => byCategory),
    ),
    rows(
      bfrdItemTarget,
      all.flatMap(({ byItem }) => byItem),
    ),
    rows(bfrdMonthSales, monthSales(OwnerID, now)),
    rows(bfrdMonthVoucher, []),
    rows(bfrdSmartKpi, [
      {
        SmartKpiID: SmartKpiNumber.SalesmanTarget,
        ParamJson: JSON.stringify({ TargetCalculationMode: 1, IncludeTax: 0, NumberOfFractionDigits: 0 }),
        IsHidden: 0,
        IsCompanyLevel: 1,
        IsTravelingLevel: 1,
        IsCustomerLevel: 1,
      },
    ]),
  ];
});

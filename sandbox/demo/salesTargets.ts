/** The targets of this month by categories and items, for the salesmen and their customers; and what they had sold before today. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import { toTolkaDate } from '../../src/base/dates.ts';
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
import { TAX } from './salesDays.ts';
import { yearOf } from './yearlyTargets.ts';

/** So much of what was sold comes back. */
export const RETURNED = 0.03;

const goods = items.filter(
  ({ coupons, free, grams, serials, service }) => !(coupons || free || grams || serials || service),
);
const money = (value: number): number => Math.round(value * 100) / 100;
const monthOf = (now: Date): number => 100 * now.getFullYear() + now.getMonth() + 1;

interface Sale {
  CustomerID: number;
  item: CatalogueItem;
  quantity: number;
  /** Without tax. */
  value: number;
}

/** Sales that come to this amount, as they are made: a few packs of everything, all over the town. */
function salesOf(amount: number): Sale[] {
  const sales: Sale[] = [];
  for (let left = amount, n = 0; left > 0; n++) {
    const item = goods[(n * 37) % goods.length]!;
    const quantity = (item.packs[0] ?? 1) * (1 + (n % 3));
    const value = Math.min(left, money(quantity * item.price));
    sales.push({ CustomerID: everyCustomer[(n * 7) % everyCustomer.length]!, item, quantity, value });
    left = money(left - value);
  }
  return sales;
}

/** What a salesman's customers had bought this month before today, and given back. It comes to the same as his month of the year. */
export const monthSales = (ownerId: number, now: Date): MonthSales[] =>
  [
    ...grouped(salesOf(yearOf(ownerId, now)[now.getMonth()]?.sold ?? 0), ({ CustomerID, item }) =>
      [CustomerID, item.ItemID].join(' '),
    ).values(),
  ].map((sales) => {
    const { CustomerID, item } = sales[0]!;
    const value = sumOf(sales, (sale) => sale.value);
    const back = value * RETURNED;
    return {
      ...{ SalesMonth: monthOf(now), CustomerID, ItemID: item.ItemID },
      SalesQty: sumOf(sales, ({ quantity }) => quantity),
      SalesValue: value * (1 + TAX),
      SalesTaxValue: value * TAX,
      ReturnQty: back > item.price ? Math.floor(back / item.price) : 0,
      ReturnValue: back * (1 + TAX),
      ReturnTaxValue: back * TAX,
    };
  });

/** How many pieces make a pack as it is loaded. */
const packOf = ({ packs }: CatalogueItem): number => packs.slice(0, 2).reduce((size, of) => size * of, 1);

/** The company wants more of some goods than people ask for, and is content with less of others. */
const WANTED = [1.1, 0.9, 1.05, 0.95];

/** Round figures, whatever the sales that they are made of. */
function targetOf(sales: readonly Sale[], place: number) {
  const wanted = WANTED[place % WANTED.length]!;
  const packs = sumOf(sales, ({ item, quantity }) => quantity / packOf(item));
  const TargetValue = Math.ceil((wanted * sumOf(sales, ({ value }) => value)) / 50) * 50;
  return { TargetQty: Math.ceil(wanted * packs), TargetValue };
}

/** Items that are being pushed have targets of their own. */
const isPushed = ({ ItemID }: CatalogueItem): boolean => ItemID % 10 === 1;

export default demo(({ days, role }) => {
  const now = toTolkaDate(days.at(0))!;
  const { OwnerID } = owners[role];
  const TargetMonth = monthOf(now);
  const target = yearOf(OwnerID, now)[now.getMonth()]?.target ?? 0;
  const wanted = salesOf(target);
  const byCategory = (sales: readonly Sale[], CustomerID: number | null) =>
    [...grouped(sales, ({ item }) => item.CategoryID)].map(([CategoryID, ofCategory]) => ({
      ...{ TargetMonth, CustomerID, CategoryID },
      ...targetOf(ofCategory, CategoryID),
    }));
  const byItem = (sales: readonly Sale[], CustomerID: number | null) =>
    [...grouped(sales, ({ item }) => item)]
      .filter(([item]) => isPushed(item))
      .map(([item, ofItem], place) => {
        const { TargetQty, TargetValue } = targetOf(ofItem, place);
        return {
          ...{ TargetMonth, CustomerID, ItemID: item.ItemID, TargetValue },
          TargetQty: TargetQty * packOf(item),
        };
      });
  const own = byCategory(wanted, null);
  // Together they are what the salesman should sell in this month of the year.
  if (own[0]) own[0].TargetValue += target - sumOf(own, ({ TargetValue }) => TargetValue);
  const customers = [...grouped(wanted, ({ CustomerID }) => CustomerID)];
  return [
    rows(bfrdCategoryTarget, [
      ...own,
      ...customers.flatMap(([CustomerID, sales]) => byCategory(sales, CustomerID)),
    ]),
    rows(bfrdItemTarget, [
      ...byItem(wanted, null),
      ...customers.flatMap(([CustomerID, sales]) => byItem(sales, CustomerID)),
    ]),
    rows(bfrdMonthSales, monthSales(OwnerID, now)),
    rows(bfrdMonthVoucher, []),
    rows(bfrdSmartKpi, [
      {
        SmartKpiID: SmartKpiNumber.SalesmanTarget,
        ParamJson: JSON.stringify({ TargetCalculationMode: 1, IncludeTax: 0, NumberOfFractionDigits: 0 }),
        ...{ IsHidden: 0, IsCompanyLevel: 1, IsTravelingLevel: 1, IsCustomerLevel: 1 },
      },
    ]),
  ];
});

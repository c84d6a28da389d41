/** How full a merchandiser has left the shelves of her customers, and what she has put there this month. */
import { sumOf } from '../../src/base/arrays.ts';
import { bfrdDashboard } from '../../src/data/tables/dashboard.ts';
import { bfrdCustomerItemFilling } from '../../src/data/tables/shelfFilling.ts';
import { rows } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute, everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/** So many places for the company's goods a shop has, and so many of them were full after the last visit. */
const shelvesOf = (CustomerID: number) => {
  const places = 24 + ((CustomerID * 7) % 31);
  return { places, filled: places - ((CustomerID * 5) % 13) };
};

const goods = items.filter(({ coupons, free, grams, service }) => !coupons && !free && !grams && !service);
const GOODS_OF_SHOP = 24;
const ROUTE_OF_DAY = Array.from({ length: 14 }, (_, index) => index + 1);

const counter = (DashboardKey: string, value: number, CustomerID: number | null = null) => ({
  DashboardKey,
  CustomerID,
  DashboardValue: String(value),
  DashboardValueType: 'int',
});

export default demo(({ days, role }) => {
  if (role !== 'merchandiser') return [];
  return [
    rows(bfrdDashboard, [
      counter(
        'CustomerLocationsItemCount',
        sumOf(ROUTE_OF_DAY, (place) => shelvesOf(customerOnRoute(days, place)).places),
      ),
      ...everyCustomer.flatMap((id) => [
        counter('FilledQtyLastVisitCount', shelvesOf(id).filled, id),
        counter('FilledQtyLastVisitAllCount', shelvesOf(id).places, id),
        counter('FilledQtyTodayCount', 0, id),
        counter('FilledQtyTodayAllCount', 0, id),
      ]),
    ]),
    rows(
      bfrdCustomerItemFilling,
      everyCustomer.flatMap((CustomerID) =>
        Array.from({ length: GOODS_OF_SHOP }, (_, place) => ({
          CustomerID,
          ItemID: goods[(CustomerID * 3 + place * 3) % goods.length]!.ItemID,
          FilledQty: Math.round((84 + (CustomerID % 7) * 6) * 0.82 ** place),
        })),
      ),
    ),
  ];
});

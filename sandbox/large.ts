/** A company for measuring: 5,000 items, 3,000 customers and 200,000 rows in all, grown from the demo data. */
import type { Customer, InvoiceAging } from '../src/data/tables/customers.ts';
import type { Item, ItemCategoryItem, OwnerItemQty, PriceListEntry } from '../src/data/tables/items.ts';
import type { Route } from '../src/data/tables/route.ts';
import { type CompanyData, tableOf } from './data.ts';
import { demoData } from './demo/index.ts';
import type { Role } from './demo/owners.ts';

const ITEMS = 5_000;
const CUSTOMERS = 3_000;
const ROWS = 200_000;
const PRICE_CLASSES = 24;
const ROUTE_DAYS = 16;

export async function largeData(role: Role, dbVersion: string, today: Date): Promise<CompanyData> {
  const data = await demoData(role, dbVersion, today);

  const items = many(tableOf<Item>(data, 'bfrdItem'), ITEMS, (item, n) => ({
    ...item,
    ItemID: n,
    ItemNumber: String(n),
    ItemNameLan1: `${item.ItemNameLan1} ${n}`,
    SalesSequence: n,
  }));
  data.set('bfrdItem', items);
  data.set(
    'bfrdItemCategoryItem',
    items.map(({ ItemID, CategoryID }): ItemCategoryItem => ({ ItemID, CategoryID, CategoryTypeID: 0 })),
  );
  data.set(
    'bfrdOwnerItemQty',
    items.map(
      ({ ItemID, VanQty }): OwnerItemQty => ({
        ItemID,
        ItemStatusID: 1,
        ItemBatch: null,
        OwnerItemQty: VanQty,
      }),
    ),
  );
  data.set(
    'bfrdPriceList',
    many(tableOf<PriceListEntry>(data, 'bfrdPriceList'), ITEMS * PRICE_CLASSES, (price, n) => ({
      ...price,
      ClassID: Math.ceil(n / ITEMS),
      ItemID: ((n - 1) % ITEMS) + 1,
    })),
  );

  const customers = many(tableOf<Customer>(data, 'bfrdCustomer'), CUSTOMERS, (customer, n) => ({
    ...customer,
    CustomerID: n,
    CustomerNumber: String(10_000 + n),
    CustomerNumberInt: 10_000 + n,
    CustomerDescLan1: `${customer.CustomerDescLan1} ${n}`,
    CustomerBarcode: String(880_000 + n),
    CustomerSequence: customer.InTodayRoute ? n : 0,
  }));
  data.set('bfrdCustomer', customers);
  // Nobody owes an answer before he is left.
  data.set('bfrdMSGroup', []);
  const planned = new Set(tableOf<Route>(data, 'bfrdRoute').map(({ RouteDate }) => RouteDate));
  data.set(
    'bfrdRoute',
    [...planned]
      .slice(0, ROUTE_DAYS)
      .flatMap((RouteDate) =>
        customers.map(
          ({ CustomerID }): Route => ({ RouteID: 1, RouteDate, CustomerID, CustomerSequence: CustomerID }),
        ),
      ),
  );

  // Open invoices fill up what is missing.
  const invoices = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging');
  const others = [...data.values()].reduce((sum, rows) => sum + rows.length, -invoices.length);
  data.set(
    'bfrdInvoiceAging',
    many(invoices, ROWS - others, (invoice, n) => ({
      ...invoice,
      CustomerID: (n % CUSTOMERS) + 1,
      InvoiceNumber: `CRD${String(n).padStart(7, '0')}`,
    })),
  );
  return data;
}

/** So many rows, numbered from 1, made from the given ones in turn. */
const many = <Row>(rows: Row[], count: number, make: (row: Row, n: number) => Row): Row[] =>
  Array.from({ length: count }, (_, index) => make(rows[index % rows.length]!, index + 1));

/**
 * A company for measuring, and for trying how the app does in a large one: 5,000 items, 3,000 customers, 26,000 open invoices and
 * 200,000 other rows. The small company is whole in it; the others are copies, with numbers of their own.
 */
import type { Customer, InvoiceAging } from '../src/data/tables/customers.ts';
import type { Item } from '../src/data/tables/items.ts';
import type { Owner } from '../src/data/tables/owner.ts';
import type { PriceListEntry } from '../src/data/tables/prices.ts';
import type { PromotionRow } from '../src/data/tables/promotions.ts';
import type { Route } from '../src/data/tables/route.ts';
import type { Setting } from '../src/data/tables/settings.ts';
import { type CompanyData, setting, tableOf } from './data.ts';
import { demoData } from './demo/index.ts';
import type { Role } from './demo/owners.ts';

const ITEMS = 5_000;
const CUSTOMERS = 3_000;
const OPEN_INVOICES = 26_000;
const PRICE_CLASSES = 20;
const ROUTE_DAYS = 16;
const PROMOTIONS = 200;

/** Lies between an id and that of its first copy. */
const APART = 1_000_000;

export async function largeData(role: Role, dbVersion: string, today: Date): Promise<CompanyData> {
  const data = await demoData(role, dbVersion, today);
  growItems(data);
  growPromotions(data);
  growCustomers(data);
  // Orders look their items up, as in companies that have more of them than a device can hold.
  tableOf<Setting>(data, 'bfrdSetting').push(setting('ApplyHugeNumOfItems', 1));

  const invoices = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging');
  const customers = tableOf<Customer>(data, 'bfrdCustomer');
  data.set(
    'bfrdInvoiceAging',
    many(invoices, OPEN_INVOICES, (invoice, copy, n) => ({
      ...invoice,
      CustomerID: copy === 0 ? invoice.CustomerID : customers[n % CUSTOMERS]!.CustomerID,
      InvoiceNumber: copy === 0 ? invoice.InvoiceNumber : `CRD${String(n).padStart(7, '0')}`,
    })),
  );
  return data;
}

const OF_ITEMS = [
  'bfrdItemBarcode',
  'bfrdItemBatch',
  'bfrdItemCategoryItem',
  'bfrdItemLoadLimit',
  'bfrdItemTarget',
  'bfrdMonthSales',
  'bfrdOwnerItemBatchQty',
  'bfrdOwnerItemQty',
  'bfrdPriceList',
  'bfrdStoreItemQty',
];

function growItems(data: CompanyData): void {
  const items = tableOf<Item>(data, 'bfrdItem');
  const all = many(items, ITEMS, (item, copy, n) => ({
    ...item,
    ...named(item, 'ItemName', copy),
    ItemID: item.ItemID + copy * APART,
    ItemNumber: numbered(item.ItemNumber, copy),
    ItemUnitBarcode1: numbered(item.ItemUnitBarcode1, copy),
    ItemUnitBarcode2: numbered(item.ItemUnitBarcode2, copy),
    ItemUnitBarcode3: numbered(item.ItemUnitBarcode3, copy),
    ItemUnitBarcode4: numbered(item.ItemUnitBarcode4, copy),
    SalesSequence: n,
  }));
  data.set('bfrdItem', all);
  // Vans that hold so much more may do so.
  for (const owner of tableOf<Owner>(data, 'bfrdOwner'))
    owner.OwnerMaxStockVal = (owner.OwnerMaxStockVal ?? 0) * Math.ceil(ITEMS / items.length);

  const last = new Map(all.map(({ ItemID }) => [ItemID % APART, Math.floor(ItemID / APART)]));
  for (const table of OF_ITEMS) {
    const rows = tableOf<{ ItemID: number; BatchID?: number; ItemBarcode?: string }>(data, table).flatMap(
      (row) =>
        Array.from({ length: last.get(row.ItemID)! + 1 }, (_, copy) => ({
          ...row,
          ItemID: row.ItemID + copy * APART,
          ...(row.BatchID && { BatchID: row.BatchID + copy * APART }),
          ...(row.ItemBarcode && { ItemBarcode: numbered(row.ItemBarcode, copy) }),
        })),
    );
    data.set(table, rows);
  }

  const prices = tableOf<PriceListEntry>(data, 'bfrdPriceList');
  const first = prices.filter(({ ClassID }) => ClassID === 1);
  const classes = new Set(prices.map(({ ClassID }) => ClassID)).size;
  for (let ClassID = classes + 1; ClassID <= PRICE_CLASSES; ClassID++) {
    prices.push(...first.map((price) => ({ ...price, ClassID, PriceClassID: ClassID })));
  }
}

/** The parameters of a promotion name items and batches in lists: a copy is about the copied ones. */
function growPromotions(data: CompanyData): void {
  const ofCopy = (copy: number) => (_: string, value: unknown) =>
    Array.isArray(value) && value.every(Number.isInteger) ? value.map((id) => id + copy * APART) : value;
  const promotions = many(tableOf<PromotionRow>(data, 'bfrdPromotion'), PROMOTIONS, (promotion, copy, n) => ({
    ...promotion,
    ...named(promotion, 'ProDesc', copy),
    ProID: n,
    ProJsonData: JSON.stringify(JSON.parse(promotion.ProJsonData, ofCopy(copy))),
  }));
  data.set('bfrdPromotion', promotions);
}

function growCustomers(data: CompanyData): void {
  const customers = many(tableOf<Customer>(data, 'bfrdCustomer'), CUSTOMERS, (customer, copy, n) => ({
    ...customer,
    ...named(customer, 'CustomerDesc', copy),
    CustomerID: customer.CustomerID + copy * APART,
    CustomerNumber: String(customer.CustomerNumberInt + copy * 10_000),
    CustomerNumberInt: customer.CustomerNumberInt + copy * 10_000,
    CustomerBarcode: numbered(customer.CustomerBarcode, copy),
    CustomerSequence: customer.InTodayRoute ? n : 0,
  }));
  data.set('bfrdCustomer', customers);
  // Nobody owes an answer before he is left.
  data.set('bfrdMSGroup', []);
  const route = tableOf<Route>(data, 'bfrdRoute');
  const first = route[0]!;
  const planned = new Set(route.map(({ RouteDate }) => RouteDate));
  data.set(
    'bfrdRoute',
    [...planned].slice(0, ROUTE_DAYS).flatMap((RouteDate) =>
      customers.map(
        ({ CustomerID }, index): Route => ({
          ...first,
          RouteDate,
          CustomerID,
          CustomerSequence: index + 1,
        }),
      ),
    ),
  );
}

/** So many rows, numbered from 1: the given ones, and then their copies. */
const many = <Row>(rows: Row[], count: number, make: (row: Row, copy: number, n: number) => Row): Row[] =>
  Array.from({ length: count }, (_, index) =>
    make(rows[index % rows.length]!, Math.floor(index / rows.length), index + 1),
  );

/** A number or a code with that of the copy behind it. */
const numbered = <Code extends string | null>(code: Code, copy: number): Code =>
  (code && copy ? `${code}-${copy}` : code) as Code;

/** The names with the number of the copy behind them. */
function named<Row extends object>(row: Row, column: string, copy: number): object {
  if (copy === 0) return {};
  const names = Object.entries(row).filter(([name, value]) => name.startsWith(`${column}Lan`) && value);
  return Object.fromEntries(names.map(([name, value]) => [name, `${value} ${copy}`]));
}

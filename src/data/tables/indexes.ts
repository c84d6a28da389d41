/** The indexes of the main database. A feature adds those that its queries need. */
import { bfruHHUserLog } from './activityLog.ts';
import { bfrdCustomer, bfrdGeo, bfrdInvoiceAging } from './customers.ts';
import { bfrdItem, bfrdOwnerItemQty, bfrdPriceList } from './items.ts';
import { bfrdRoute } from './route.ts';
import { bfruInvoiceDetail, bfruInvoiceHeader } from './sales.ts';
import { bfrdSetting } from './settings.ts';
import type { Columns, Table } from './table.ts';

const index = <C extends Columns>({ name }: Table<C>, ...columns: (keyof C & string)[]) =>
  `CREATE INDEX IF NOT EXISTS ${name}_${columns.join('_')} ON ${name} (${columns.join(', ')})`;

/** The statements that make them; running them again changes nothing. */
export const indexes: readonly string[] = [
  index(bfrdSetting, 'SettingCode'),
  index(bfrdCustomer, 'CustomerID'),
  index(bfrdGeo, 'GeoID'),
  index(bfrdInvoiceAging, 'CustomerID'),
  index(bfrdRoute, 'RouteDate', 'CustomerID'),
  index(bfrdItem, 'ItemID'),
  index(bfrdPriceList, 'ItemID', 'ClassID'),
  index(bfrdOwnerItemQty, 'ItemID'),
  index(bfruHHUserLog, 'HHActionID'),
  index(bfruInvoiceHeader, 'InvoiceNumber'),
  index(bfruInvoiceDetail, 'InvoiceNumber'),
];

/** What the company knows of the visited customer, for the checks that compare it with what she finds. */
import type { App } from '../../app.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { bfrdInvoiceAging, type InvoiceAging, leftToPay } from '../../data/tables/customers.ts';
import type { Item } from '../../data/tables/items.ts';
import { dateTime, decimal, inLanguages, int, type Row, type Table, text } from '../../data/tables/table.ts';
import { lookUp } from '../checks/lookUp.ts';

/** Rows as the company answers them. */
type Told<Columns extends Table['columns']> = Row<Table<Columns>>;

const invoiceLine = {
  InvoiceNumber: text,
  InvoiceDate: dateTime,
  InvoiceTotalVal: decimal,
  ItemID: int,
  InvoiceItemQty: int,
  InvoiceItemTotalVal: decimal,
};
/** Of an item that the device does not know, only its number is. */
export type SoldLine = Told<typeof invoiceLine> & { item: Item | undefined };

const receipt = { ReceiptNumber: text, ReceiptDate: dateTime, ReceiptTotalVal: decimal };
export type LastReceipt = Told<typeof receipt>;

const visit = { VisitDate: dateTime, ...inLanguages('OwnerDesc') };
export type LastVisit = Told<typeof visit>;

const ITEMS = sql<Item, [itemIds: string]>`
  SELECT * FROM bfrdItem WHERE ItemID IN (SELECT value FROM json_each(?))`;

/** All of them answer nothing when the company could not be asked, which the user knows. */
export async function askLastInvoice(app: App): Promise<SoldLine[] | undefined> {
  const told = await lookUp(app, 'SurveyLastInvoice');
  if (!told) return undefined;
  const lines = asRows({ columns: invoiceLine }, told.data, ['InvoiceNumber', 'ItemID']);
  const ids = JSON.stringify(lines.map(({ ItemID }) => ItemID));
  const items = await app.data.transaction((tx) => tx.getHash('ItemID', ITEMS, ids));
  return lines.map((line) => ({ ...line, item: items.get(line.ItemID) }));
}

export async function askLastReceipt(app: App): Promise<LastReceipt[] | undefined> {
  const told = await lookUp(app, 'SurveyLastReceipt');
  return told && asRows({ columns: receipt }, told.data, ['ReceiptNumber']);
}

export async function askLastVisits(app: App): Promise<LastVisit[] | undefined> {
  const told = await lookUp(app, 'SurveyLastVisit');
  return told && asRows({ columns: visit }, told.data, ['VisitDate']);
}

export type OpenInvoice = InvoiceAging & { RemainingVal: number };
export async function askOpenInvoices(app: App): Promise<OpenInvoice[] | undefined> {
  const told = await lookUp(app, 'SurveyCustomerOutstanding');
  const open = told && asRows(bfrdInvoiceAging, told.data1, ['InvoiceNumber', 'InvoiceTotalVal']);
  return open?.map((one) => ({ ...one, RemainingVal: app.utils.toMoney(leftToPay(one)) }));
}

/** Who owes nothing has no row. */
export async function askBalance(app: App, silent: boolean): Promise<number | undefined> {
  const told = await lookUp(app, 'SurveyCustomerBalance', {}, { silent });
  if (!told) return undefined;
  const [row] = asRows({ columns: { CustomerBalance: decimal } }, told.data, ['CustomerBalance']);
  return app.utils.toMoney(row?.CustomerBalance ?? 0);
}

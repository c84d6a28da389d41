/**
 * The last vouchers of a customer, whole. Those of this device open as they are; any other one comes from the company, whose last answer of each
 * kind is kept: a second look needs no network.
 */
import { askFigures, keptFigures } from '../../../core/product/keptFigures.ts';
import { asJoined } from '../../../data/sync/asRows.ts';
import { bfruInvoiceDetail, bfruInvoiceHeader } from '../../../data/tables/invoices.ts';
import { bfrdItem } from '../../../data/tables/items.ts';
import { bfruOrderDetail, bfruOrderHeader } from '../../../data/tables/orders.ts';
import { bfruReceiptDetail, bfruReceiptHeader } from '../../../data/tables/receipts.ts';
import { bfruReturnDetail, bfruReturnHeader } from '../../../data/tables/returns.ts';
import type { Table } from '../../../data/tables/table.ts';
import type { HomeController } from '../../HomeController.ts';
import type { DocumentKind, LastDocument } from './lastWork.ts';

type Row = Record<string, unknown>;
/** A row for each line, or each payment, with the figures of the header in it. The invoices that a receipt settles come beside them. */
export interface Answer {
  data?: Row[];
  data1?: Row[];
}

interface Voucher {
  opens: string;
  operation: string;
  /** The parameter that names it. */
  field: string;
  kpiName: string;
  /** What the names of its columns begin with. */
  start: string;
  /** What each row of the answer joins, besides the goods. */
  tables: readonly Pick<Table, 'columns'>[];
}

const VOUCHERS: Partial<Record<DocumentKind, Voucher>> = {
  Invoice: {
    opens: 'sales-viewinvoice',
    operation: 'GetInvoiceDetails',
    kpiName: 'LastInvVou',
    field: 'invoiceId',
    start: 'Invoice',
    tables: [bfruInvoiceHeader, bfruInvoiceDetail],
  },
  Return: {
    opens: 'sales-viewreturn',
    operation: 'GetReturnDetails',
    kpiName: 'LastRetVou',
    field: 'ReturnId',
    start: 'Return',
    tables: [bfruReturnHeader, bfruReturnDetail],
  },
  Collection: {
    opens: 'sales-viewreceipt',
    operation: 'GetRecieptDetails',
    kpiName: 'LastRecVou',
    field: 'RecieptId',
    start: 'Receipt',
    tables: [bfruReceiptHeader, bfruReceiptDetail],
  },
  Order: {
    opens: 'sales-vieworder',
    operation: 'GetOrderDetails',
    kpiName: 'LastOrderVou',
    field: 'OrderId',
    start: 'Order',
    tables: [bfruOrderHeader, bfruOrderDetail],
  },
};

export const canOpen = ({ id, kind, type }: LastDocument): boolean =>
  VOUCHERS[kind] !== undefined && (type !== undefined || id !== undefined);

export async function openLastVoucher({ app, core }: HomeController, document: LastDocument): Promise<void> {
  const voucher = VOUCHERS[document.kind];
  if (!voucher || !canOpen(document)) return;
  const { kpiName, operation, opens, start } = voucher;
  if (document.type !== undefined) {
    const config = { [`${start}Type`]: document.type, [`${start}Number`]: document.number };
    return void (await core.addPanel(opens, config));
  }
  const kept = await keptFigures<Answer>(app, kpiName);
  const isKept = Number(kept?.data?.[0]?.[`${start}ID`]) === document.id;
  const answer = isKept
    ? kept
    : await core.busy('LoadingItem', async () => {
        const fields = { [voucher.field]: document.id };
        const asked = await askFigures<Answer>(app, { kpiName, operation, fields });
        return asked.ok ? asked.reply : undefined;
      });
  if (!answer) return core.showMessage('InvalidConnection');
  const rows = asJoined([bfrdItem, ...voucher.tables], answer.data).filter(isWhole(voucher));
  if (rows.length === 0) return core.showMessage('ServerNotAvailable');
  await core.addPanel(
    opens,
    viewerConfig(voucher, { data: rows, data1: asJoined(voucher.tables, answer.data1) }),
  );
}

/** Whether a row tells of its document, and of the goods in it, all that cannot be left out. */
const isWhole = ({ start }: Voucher) => {
  const line =
    start === 'Receipt' ? [] : ['ItemID', 'NumberOfUnits', `${start}ItemQty`, `${start}ItemTotalVal`];
  const needed = [`${start}Number`, `${start}TotalVal`, ...line];
  return (row: Row): boolean => needed.every((name) => row[name] !== undefined && row[name] !== null);
};

/** What its viewer is opened with. Each row has the figures of the header in it. */
function viewerConfig({ start }: Voucher, { data = [], data1 }: Answer): Row {
  const header = data[0]!;
  const name = { [`${start}Type`]: header[`${start}Type`], [`${start}Number`]: header[`${start}Number`] };
  return start === 'Receipt'
    ? { ...name, LastRecieptData: header, LastRecieptStore: data, LastRecieptInvoiceStore: data1 }
    : { ...name, [`Last${start}Data`]: header, [`Last${start}Store`]: data };
}

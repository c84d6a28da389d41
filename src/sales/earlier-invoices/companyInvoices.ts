/** A customer's earlier invoices as the company knows them: older ones, and those that a colleague has made. */
import type { App } from '../../app.ts';
import type { EarlierBatch, EarlierLine, EarlierSerial } from '../../data/tables/earlierInvoices.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';
import { tellWhy } from '../companyAnswers.ts';
import type { InvoicePromotions, ReferencedInvoice } from '../model/earlierInvoice.ts';
import { type ListedInvoice, leftOf } from '../model/readEarlierInvoice.ts';
import { readWaitingBatches, readWaitingGoods } from '../model/returnedBefore.ts';

export interface InvoiceSearch {
  filterText: string;
  fromDate: string | null;
  toDate: string | null;
  /** Items of which one has to be on it, joined by commas. */
  selectedItem: string | null;
  lineOfBusinessID?: number;
}

export type ListOperation = 'GetInvoiceHistory' | 'GetInvoiceHistoryForReturnRequest';
export type InvoiceOperation =
  'GetInvoice' | 'GetInvoiceForReturnRequest' | 'GetReturnRequestForReturnDetails';

/** Nothing when the company did not answer. */
export async function searchInvoices(
  app: App,
  operation: ListOperation,
  customerId: number,
  search: InvoiceSearch,
): Promise<ListedInvoice[] | undefined> {
  const answer = await app.sync.request<{ data: ListedInvoice[] }>(
    operation,
    { customerId, ...search },
    { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  if (!answer.ok) return tellWhy(app.core, answer);
  if (answer.reply.data.length === 0) await app.core.showMessage('NoResult');
  return answer.reply.data.map((invoice) => ({ ...invoice, IsNetPrice: asBit(invoice.IsNetPrice) }));
}

interface WholeInvoice {
  data: EarlierLine[];
  data1?: EarlierSerial[];
  data2?: EarlierBatch[];
  data3?: InvoicePromotions['InvoicePromotionOutput'];
  data4?: InvoicePromotions['InvoicePromotionDefinition'];
  data5?: ItemBatch[];
  data11?: InvoicePromotions['InvoiceLoyaltyPointPromotionOutput'];
  data13?: InvoicePromotions['InvoicePromotionInput'];
}

/** The service may say no where tables say 0. What says nothing has net prices. */
const asBit = (value: number | boolean | null | undefined): 0 | 1 => (value === 0 || value === false ? 0 : 1);

type Header = ReferencedInvoice['InvoiceHeader'];

/** Less what has come back and still waits on this device: the company does not count that. */
export async function fetchInvoice(
  app: App,
  operation: InvoiceOperation,
  customerId: number,
  header: Header,
): Promise<ReferencedInvoice | undefined> {
  const answer = await app.sync.request<WholeInvoice>(
    operation,
    { invoiceId: header.ReturnRequestID ?? header.InvoiceID },
    { standard: ['hhVersion', 'dbVersion', 'companyId'] },
  );
  if (!answer.ok) return tellWhy(app.core, answer);
  const { data, data1 = [], data2 = [], data3 = [], data4 = [], data5 = [], ...more } = answer.reply;
  const invoice: ReferencedInvoice = {
    InvoiceHeader: header,
    InvoiceDetail: data.map((line) => ({ ...line, IsNetPrice: asBit(header.IsNetPrice) })),
    InvoiceSerialDetail: data1,
    InvoiceBatchDetail: data2,
    InvoicePromotionOutput: data3,
    InvoicePromotionDefinition: data4,
    InvoiceBatchInfo: data5,
    InvoiceLoyaltyPointPromotionOutput: more.data11 ?? [],
    InvoicePromotionInput: more.data13 ?? [],
  };
  const [goods, batches] = await app.data.transaction(async (tx) => [
    await readWaitingGoods(tx, customerId),
    await readWaitingBatches(tx, customerId),
  ]);
  return leftOf(invoice, goods, batches, (value) => app.utils.toMoney(value));
}

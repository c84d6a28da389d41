/** A customer's earlier invoices as the company knows them: older ones, and those that a colleague has made. */
import type { App } from '../../app.ts';
import { readWaitingBatches, readWaitingGoods } from '../../core/product/returnedBefore.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { bfrdInvoiceCreditNoteRequestHistory } from '../../data/tables/creditNoteRequests.ts';
import {
  bfrdInvoiceHistory as headers,
  bfrdInvoiceDetailHistory as lines,
  bfrdInvoiceSerialDetailHistory as serials,
  bfrdInvoiceBatchDetailHistory as soldBatches,
} from '../../data/tables/earlierInvoices.ts';
import {
  bfrdInvoicePromotionDefinitionHistory as definitions,
  bfrdInvoicePromotionOutputHistory as outputs,
  bfrdInvoicePromotionPointHistory as points,
} from '../../data/tables/promotions.ts';
import { bfrdItemBatch } from '../../data/tables/stock.ts';
import { decimal, int } from '../../data/tables/table.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { type ListedInvoice, leftOf } from '../model/returns/readSoldBefore.ts';
import type { ReferencedInvoice } from '../model/returns/soldBefore.ts';
import { readTakenBack, withoutTakenBack } from '../promotions/earlierPromotions.ts';

interface InvoiceSearch {
  filterText: string;
  fromDate: string | null;
  toDate: string | null;
  /** Items of which one has to be on it, joined by commas. */
  selectedItem: string | null;
  lineOfBusinessID?: number;
}

type ListOperation = 'GetInvoiceHistory' | 'GetInvoiceHistoryForReturnRequest';
type InvoiceOperation = 'GetInvoice' | 'GetInvoiceForReturnRequest' | 'GetReturnRequestForReturnDetails';

/** The columns of an invoice in the company's list. One that does not say otherwise has net prices. */
export const listedInvoice = { columns: { ...headers.columns, IsNetPrice: int.null } };

const NAMES = sql<Pick<OwnerVou, 'VouTypeID' | `VouTypeNameLan${1 | 2 | 3 | 4}`>>`
  SELECT VouTypeID, VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3, VouTypeNameLan4 FROM bfrdOwnerVou`;

/** Searches the company's invoices of a customer. Nothing is answered when the company did not answer. */
export async function searchInvoices(
  app: App,
  operation: ListOperation,
  customerId: number,
  search: InvoiceSearch,
): Promise<ListedInvoice[] | undefined> {
  const answer = await app.sync.request<{ data: unknown }>(
    operation,
    { customerId, ...search },
    { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  if (!answer.ok) return tellWhy(app.core, answer);
  const found = asRows(listedInvoice, answer.reply.data, ['InvoiceID', 'InvoiceNumber']);
  if (found.length === 0) await app.core.showMessage('NoResult');
  const names = await app.data.transaction((tx) => tx.getData(NAMES));
  const noName = {
    VouTypeNameLan1: null,
    VouTypeNameLan2: null,
    VouTypeNameLan3: null,
    VouTypeNameLan4: null,
  };
  return found.map((invoice) => ({
    ...(names.find(({ VouTypeID }) => VouTypeID === invoice.InvoiceType) ?? noName),
    ...invoice,
    IsNetPrice: invoice.IsNetPrice ?? 1,
  }));
}

/** The columns that tell what each promotion was earned by. */
const inputs = { columns: { ProID: int, ItemID: int, DeductQty: decimal, DeductValue: decimal } };

/** The tables of a reply that tells all about an invoice. */
type InvoiceTables = Record<
  'data' | 'data1' | 'data2' | 'data3' | 'data4' | 'data5' | 'data10' | 'data11' | 'data13',
  unknown
>;

type Header = Omit<ReferencedInvoice['InvoiceHeader'], 'IsNetPrice'> & { IsNetPrice: number | null };

/** Fetches all that is on an invoice, less what has come back and still waits on this device: the company does not count that. */
export async function fetchInvoice(
  app: App,
  operation: InvoiceOperation,
  customerId: number,
  header: Header,
  isRequest = false,
): Promise<ReferencedInvoice | undefined> {
  const answer = await app.sync.request<InvoiceTables>(
    operation,
    { invoiceId: header.ReturnRequestID ?? header.InvoiceID },
    { standard: ['hhVersion', 'dbVersion', 'companyId'] },
  );
  if (!answer.ok) return tellWhy(app.core, answer);
  const { reply } = answer;
  const IsNetPrice = header.IsNetPrice === 0 ? 0 : 1;
  const invoice: ReferencedInvoice = {
    InvoiceHeader: { ...header, IsNetPrice },
    InvoiceDetail: asRows(lines, reply.data, ['ItemID']).map((line) => ({ ...line, IsNetPrice })),
    InvoiceSerialDetail: asRows(serials, reply.data1, ['ItemID', 'ItemBatch']),
    InvoiceBatchDetail: asRows(soldBatches, reply.data2, ['ItemID', 'BatchID']),
    InvoicePromotionOutput: asRows(outputs, reply.data3, ['ProID', 'ItemID']),
    InvoicePromotionDefinition: asRows(definitions, reply.data4, ['ProID', 'ProTemplateID']),
    InvoiceBatchInfo: asRows(bfrdItemBatch, reply.data5, ['ItemID', 'BatchID']),
    InvoiceCreditNoteRequestHistory: asRows(bfrdInvoiceCreditNoteRequestHistory, reply.data10, ['ItemID']),
    InvoiceLoyaltyPointPromotionOutput: asRows(points, reply.data11, ['ProID', 'LoyaltyProgramID']),
    InvoicePromotionInput: asRows(inputs, reply.data13, ['ProID', 'ItemID']),
  };
  // A request says what comes back for it, whatever else has.
  if (header.ReturnRequestID !== undefined) return invoice;
  const [goods, batches, promotions] = await app.data.transaction(
    async (tx) =>
      [
        await readWaitingGoods(tx, customerId, isRequest),
        await readWaitingBatches(tx, customerId),
        await readTakenBack(tx, header),
      ] as const,
  );
  return leftOf(withoutTakenBack(invoice, promotions), goods, batches, (value) => app.utils.toMoney(value));
}

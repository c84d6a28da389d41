/** What the company answers when it is asked how far it is with the vouchers of a salesman. */
import type { App } from '../../app.ts';
import type { Translations } from '../../base/translations.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { Item } from '../../data/tables/items.ts';
import { dateTime, decimal, inLanguages, int, type Row, table, text } from '../../data/tables/table.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import texts from './texts.ts';

interface TrackedKind {
  VouTypeID: number;
  code: VoucherCode;
  name: Translations;
  /** The key that prints it, where it has a paper. */
  print?: 'Print' | 'PrintItemExchange' | 'PrintCashTransfer' | 'PrintCN';
}

export const trackedKinds: readonly TrackedKind[] = [
  { VouTypeID: 1, code: 'ORDER', name: texts.order, print: 'Print' },
  { VouTypeID: 2, code: 'FREEORDER', name: texts.freeOrder, print: 'Print' },
  { VouTypeID: 62, code: 'RETRNREQST', name: texts.returnRequest, print: 'Print' },
  { VouTypeID: 90, code: 'CREDITNOTEREQ', name: texts.creditNoteRequest },
  { VouTypeID: 26, code: 'CREDITNOTE', name: texts.creditNote, print: 'PrintCN' },
  { VouTypeID: 22, code: 'ITEMEXCHANGE', name: texts.exchange, print: 'PrintItemExchange' },
  { VouTypeID: 109, code: 'CASHTRANSFER', name: texts.cashTransfer, print: 'PrintCashTransfer' },
];

const CREDIT_NOTE_REQUEST = 90;

const voucher = table('TrackedVoucher', {
  VouType: int,
  VouNumber: text,
  VouDate: dateTime,
  /** "A" is approved, "R", "U" and "D" are not, "C" is cancelled. Others say how far it is. */
  VouStatusID: text,
  ...inLanguages('VouStatus'),
  /** What the office says about it. */
  ProgressNote: text.null,
  CustomerID: int.null,
  ...inLanguages('CustomerDesc'),
  VouNote: text.null,
  VouTotalVal: decimal,
  CurrencySymbol: text.null,

  ...inLanguages('ShippingLocationName'),
  ...inLanguages('ShippingAddressDesc'),
  VouDeliveryDate: dateTime.null,
  VouPickupDate: dateTime.null,

  /** The invoice that a credit is about; nothing where it is about none. */
  InvoiceID: int.null,
  InvoiceNumber: text.null,
  VouCNRDate: dateTime.null,
  VouVatVal: decimal.null,
  CustomReason: text.null,
  BranchID: int.null,
  BranchAddress1: text.null,
  BranchAddress2: text.null,
  ...inLanguages('BranchDesc'),
});
export type TrackedVoucher = Row<typeof voucher>;

const line = table('TrackedLine', {
  ItemNumber: text.null,
  ...inLanguages('ItemName'),
  /** In the smallest unit; 0 where nothing is counted. */
  TotalItemQty: decimal,
  /** What was invoiced for it, where a part is credited. */
  ItemTotalValue: decimal,
  VouTotalVal: decimal,
});
/** With its item, if the device knows it. */
export type TrackedLine = Row<typeof line> & { item: Item | undefined };

const customer = table('TrackedCustomer', { CustomerID: int, ...inLanguages('FilterDesc') });
export type TrackedCustomer = Row<typeof customer>;

/** An answer of `GetVoucherList`. */
export interface VoucherList {
  data?: unknown;
  data1?: unknown;
}

export const readVouchers = ({ data1 }: VoucherList): TrackedVoucher[] =>
  asRows(voucher, data1, ['VouType', 'VouNumber', 'VouDate']);
/** Those of the salesman, for his filter. */
export const readCustomers = ({ data }: VoucherList): TrackedCustomer[] =>
  asRows(customer, data, ['CustomerID', 'FilterDescLan1']);

/** Somebody asks for money, and names no invoice for it. */
export const hasLines = ({ InvoiceID, VouType }: TrackedVoucher): boolean =>
  VouType !== CREDIT_NOTE_REQUEST || InvoiceID !== null;

export const kindOf = ({ VouType }: Pick<TrackedVoucher, 'VouType'>): TrackedKind | undefined =>
  trackedKinds.find(({ VouTypeID }) => VouTypeID === VouType);

const ITEMS = sql<Item, [numbers: string]>`
  SELECT * FROM bfrdItem WHERE ItemNumber IN (SELECT value FROM json_each(?))`;

export async function readLines(
  { data, sync }: App,
  { VouNumber: vouNumber, VouType: vouType }: TrackedVoucher,
): Promise<Outcome<{ lines: TrackedLine[] }>> {
  const answer = await sync.request('GetVoucherListDetails', { vouNumber, vouType }, { silent: true });
  if (!answer.ok) return answer;
  const lines = asRows(line, (answer.reply as VoucherList).data, []);
  const numbers = JSON.stringify(lines.map(({ ItemNumber }) => ItemNumber));
  const items = await data.transaction((tx) => tx.getHash('ItemNumber', ITEMS, numbers));
  const known = lines.map((one) => ({ ...one, item: items.get(one.ItemNumber ?? '') }));
  return { ok: true, reply: { ...answer.reply, lines: known } };
}

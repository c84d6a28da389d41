/**
 * What was saved together: an invoice with its receipt, the return beside it, what was made into gifts for it; a payment with what it has left
 * over and what the customer has earned by it. It is cancelled together as well.
 */
import type { DocumentName } from '../core/product/posting.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { customerStamps } from '../data/tables/customerStamps.ts';

export const CANCELLED = 'C';

interface Header {
  /** What the columns of its type, number and state begin with. */
  prefix: string;
  /** The columns that name the document that it came with. Of several the first that says one. */
  with?: readonly ('Document' | '_Invoice' | '_Receipt')[];
  /** Where they name one that it does not belong to. */
  isAlone?: string;
  /** What it comes to, where that stands in another column, or nowhere. */
  total?: string;
  /** The column of the customer that tells when he had one last. */
  stamp?: keyof typeof customerStamps;
}

export const HEADERS: Readonly<Record<string, Header>> = {
  bfruInvoiceHeader: { prefix: 'Invoice', with: ['_Receipt'], stamp: '_LastInvoiceDate' },
  bfruReturnHeader: { prefix: 'Return', with: ['_Receipt', '_Invoice'], stamp: '_LastReturnDate' },
  bfruReturnRequestHeaderV2: { prefix: 'ReturnRequest', with: ['_Invoice'] },
  bfruOrderHeader: { prefix: 'Order', with: ['_Receipt'], stamp: '_LastOrderDate' },
  bfruDistributionHeader: { prefix: 'Dist', total: '0', stamp: '_LastDistributionDate' },
  bfruReceiptHeader: { prefix: 'Receipt', with: ['Document'], stamp: '_LastReceiptDate' },
  bfruStockAdjustmentRequestHeader: { prefix: 'StockAdjustmentRequest', total: '0', with: ['Document'] },
  bfruAdvanceNoteHeader: {
    prefix: 'AdvanceNote',
    total: 'AdvanceNotePaymentVal',
    with: ['Document'],
    // Money that was taken for a document which may never have been made. What another one has left over brings no payments of its own.
    isAlone: `EXISTS (SELECT 1 FROM bfruAdvanceNoteDetail d WHERE d.AdvanceNoteType = bfruAdvanceNoteHeader.AdvanceNoteType
      AND d.AdvanceNoteNumber = bfruAdvanceNoteHeader.AdvanceNoteNumber)`,
  },
};

export interface SavedDocument extends DocumentName {
  TableName: string;
  StatusID: string;
  /** Nothing for what is made in the van alone. */
  CustomerID: number | null;
  DocumentDate: string;
  /** What it comes to, where it has a price. */
  TotalVal: number;
  _IsUploaded: number;
  /** 0 for what a colleague has made who had the device before. */
  IsOwn: 0 | 1;
  /** The document that it came with. */
  WithType: number | null;
  WithNumber: string | null;
}

const WITHOUT_CUSTOMER = 'bfruStockAdjustmentRequestHeader';

/** `coalesce` wants two. */
const firstOf = (along: Header['with'] = [], column: 'Type' | 'Number'): string =>
  `coalesce(${[...along.map((name) => `${name}${column}`), 'NULL', 'NULL'].join(', ')})`;

const saved = Object.entries(HEADERS).map(
  ([
    table,
    { isAlone = '0', prefix, total = `${prefix}TotalVal`, with: along },
  ]) => `SELECT '${table}' AS TableName, ${prefix}Type AS VouTypeID, ${prefix}Number AS VouNumber,
    ${prefix}StatusID AS StatusID, ${table === WITHOUT_CUSTOMER ? 'NULL' : 'CustomerID'} AS CustomerID, ${prefix}Date AS DocumentDate,
    ${total} AS TotalVal, _IsUploaded, ${isOwn()} AS IsOwn,
    CASE WHEN NOT ${isAlone} THEN ${firstOf(along, 'Type')} END AS WithType, ${firstOf(along, 'Number')} AS WithNumber FROM ${table}`,
);

/** For statements: all of them. */
export const SAVED = saved.join(' UNION ALL ');

const SALE = sql<SavedDocument, [type: number, number: string]>`
  WITH RECURSIVE saved AS (${SAVED}), sale AS (
    SELECT * FROM saved WHERE VouTypeID = ? AND VouNumber = ?
    UNION SELECT d.* FROM sale s JOIN saved d ON d.WithType = s.VouTypeID AND d.WithNumber = s.VouNumber
      OR s.WithType = d.VouTypeID AND s.WithNumber = d.VouNumber)
  SELECT * FROM sale`;

export interface Sale {
  /** The voucher that was asked for. */
  voucher: SavedDocument;
  /** What goes together with it. */
  documents: readonly SavedDocument[];
  /** The credit invoice that it has paid as that was made. It stays, and its customer owes the money again. */
  owedAgain?: SavedDocument;
}

const CREDIT_INVOICE = 5;

/** Nothing where the voucher was made on another device. */
export async function readSale(
  tx: Transaction,
  { VouNumber, VouTypeID }: DocumentName,
): Promise<Sale | undefined> {
  const documents = await tx.getData(SALE, VouTypeID, VouNumber);
  const [voucher] = documents;
  if (!voucher) return undefined;
  const paid = voucher.TableName === 'bfruReceiptHeader' ? leaderOf({ documents, voucher }) : undefined;
  const isAlone =
    paid?.VouTypeID === CREDIT_INVOICE &&
    !documents.some(({ TableName }) => TableName === 'bfruReturnHeader');
  return isAlone ? { voucher, documents: [voucher], owedAgain: paid } : { voucher, documents };
}

export const isCancelled = ({ voucher }: Sale): boolean => voucher.StatusID === CANCELLED;

/** The document that it came with, and without which it is not cancelled. */
export const leaderOf = ({ documents, voucher }: Sale): SavedDocument | undefined =>
  documents.find(
    ({ VouNumber, VouTypeID }) => VouNumber === voucher.WithNumber && VouTypeID === voucher.WithType,
  );

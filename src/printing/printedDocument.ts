/**
 * How a kind of document is printed. Each is a file in `documents/`, found by its being there. Several papers of the same data are a list.
 *
 *   export default printedDocument({
 *     codes: ['PROOFOFDLVRY'],
 *     layout: 55,
 *     needs: ['InvoiceDeliveryHeader', 'InvoiceDeliveryDetail'],
 *     read: async ({ tx, VoucherType, VoucherNumber }) => ({
 *       InvoiceDeliveryHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
 *       …
 *     }),
 *     log: { saved: 'proofOfDelivery', type: 'InvoiceDeliveryTypeID', number: 'InvoiceDeliveryNumber', date: 'InvoiceDeliveryDate' },
 *   });
 *
 * `print.ts` does what is the same for all of them: saved papers and drafts, refusals, counting, the log of the day.
 */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { RequestOptions } from '../data/sync/companyService.ts';
import type { EndCustomer } from '../sales/model/header.ts';
import type { ActionController } from '../visits/action/ActionController.ts';
import type { HeldDocument } from './heldDocuments.ts';
import type { PrintData, PrintRow } from './printData.ts';

/** Names a saved document: `app.printing.print({ VoucherCode: 'RECEIPT', VoucherType: 3, VoucherNumber: 'R17' })`. */
export interface PrintRecord {
  /** The kind of voucher, or one of the kinds that only lists know, such as "Item Discount". */
  VoucherCode: string;
  VoucherType: number;
  VoucherNumber: string;
  /** 1 where it is printed as a delivery note. */
  IsDeliveryNote?: number | null | undefined;
  /** The payment at a terminal that was made with it: its slip may follow. */
  voucherPaymentTransactionID?: string | undefined;
  /** Who buys at a counter, where the document does not store it. */
  POSCustomerID?: number | null | undefined;
  /** The buyer himself, for a draft: the device keeps only those to whom something was sold. */
  endCustomer?: EndCustomer | undefined;
  /** What its paper says, where only the company has it. */
  held?: HeldDocument | undefined;
  /** It was sold at a counter, where the next customer waits. */
  isFromPOSinvoice?: boolean | 0 | 1 | null | undefined;
  /** Under which name its prints are counted, where that is not its number. */
  countedAs?: string | undefined;
  /** Prints the next one of several, once this one is out. */
  next?: (() => unknown) | undefined;
  /** For the draft of a receipt: it is for a cash invoice that was left unpaid. */
  isCashInvoice?: boolean | undefined;
  /** What only some kinds have, such as the request of a redemption. */
  [field: string]: unknown;
}

/** What the data of a paper are read with. */
export interface PaperReader extends PrintRecord {
  app: App;
  tx: Transaction;
  /** It is not saved yet: its rows stand in a transaction that will be given up. */
  isDraft: boolean;
  /** Those who have bought at a counter. The device keeps them outside of the database. */
  endCustomers: readonly EndCustomer[];
}

type PrintName = keyof ActionController['prints'];

export interface PrintedDocument {
  /** The `VoucherCode` of the records that it prints. */
  codes: readonly string[];
  /** Which of them, where a code has several papers. */
  isFor?: (record: PrintRecord) => boolean;
  /** The number of its layout, which may depend on what the header says. */
  layout: number | ((header: PrintRow, app: App) => number);
  /** The data sets that have to have rows, or there is nothing to print. The first is the header. */
  needs: readonly [header: string, ...others: string[]];
  /** Reads all data sets, within one transaction. */
  read: (reader: PaperReader) => Promise<PrintData>;
  /**
   * How the company is asked for one that the device does not have. What its paper says then is read here, or by the `read` above, which finds
   * the answer as `reader.held`.
   */
  held?: {
    operation: string;
    standard: RequestOptions['standard'];
    read?: (reader: PaperReader, held: HeldDocument) => Promise<PrintData>;
  };
  /** The data set that names the line of business, by its `LOBID`. Without it the whole company appears. */
  lineOfBusiness?: string;
  /** It can be printed at once. All others are shown first. */
  isDirect?: true;
  /** The company limits how often it is printed: by its number, or by this field of the header. */
  isCounted?: true | string;
  /** What comes after it when it was printed at once. */
  follow?: (app: App, record: PrintRecord) => unknown;
  /** How its prints are logged, and the fields of the header that are logged with them. */
  log?: {
    saved: PrintName;
    draft?: PrintName;
    /** What it is worth. Not all papers have a value, nor are all of them documents. */
    value?: string;
    type?: string;
    number?: string;
    /** Drafts, and whatever has none, are logged with the moment of the print. */
    date?: string;
  };
}

export const printedDocument = (document: PrintedDocument): PrintedDocument => document;

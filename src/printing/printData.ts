/** What a paper says, and how the print screen is asked for it: `core.addPanel('core-print', request)`. */
import type { Transaction } from '../data/database/Transaction.ts';

/** A row of a data set. Dates are dates here and not texts: the layout says how they are written. */
export type PrintRow = Record<string, unknown>;

/**
 * Named lists of rows. The company's layout binds its texts to them, as in `InvoiceHeader.InvoiceNumber`; what a list lacks is
 * taken from `Company`, which the print screen adds.
 */
export type PrintData = Record<string, PrintRow[]>;

/**
 * What a paper begins with: the first row of its first list, and the word with which the fields of a document begin there, as in
 * `InvoiceNumber`. A list alone has no header.
 */
export function headerOf(data: PrintData): { list: string; row: PrintRow; word: string } {
  const [first = '', ...others] = Object.keys(data);
  const list = others.length > 0 || first.endsWith('Header') ? first : '';
  // The header of a free invoice is called something else, but not its fields.
  const word = list === 'tblHeader' ? 'Invoice' : list.replace(/Header$/, '');
  return { list, row: data[list]?.[0] ?? {}, word };
}

export interface PrintRequest {
  /** The number of the layout. */
  LayoutDocID: number;
  printData: PrintData;
  /** The line of business under whose name and layout it is printed, where there are several. */
  LOBID?: number | undefined;
  /** It is printed at once, and not when the user has seen it. */
  isDirectPrint?: boolean | undefined;
  /** People queue: the paper goes as soon as it is printed, and what is scanned meanwhile reaches the counter below. */
  isFromPOSinvoice?: boolean | undefined;
  /** The number of a saved document. */
  VouNumber?: string | undefined;
  /** What it numbers: an invoice and a receipt may have the same number. */
  VouType?: number | undefined;
  /** 1 where the company limits how often that may be printed. */
  isOriginal?: number | undefined;
  /** The name under which the data are sent to companies that print for themselves. */
  vouTypeCode?: string | undefined;
  /** Called after each attempt, with whether something came out. */
  callback?: ((tx: Transaction, isPrinted: boolean) => unknown) | undefined;
  /** What comes after a paper that has come out, such as the slip of a payment. */
  follow?: (() => unknown) | undefined;
}

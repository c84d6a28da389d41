/**
 * How a saved document is told on the screen: in the words of its paper, which both the viewer and the list at a desk read. A look says which
 * lists of the paper are lines to read, and what they come to:
 *
 *   export const receiptLook: PaperLook = {
 *     header: 'ReceiptHeader',
 *     parts: [
 *       { name: texts.payments, list: 'ReceiptDetail', line: (screen, payment) => ({ name: …, end: … }) },
 *       { name: texts.invoices, list: 'ReceiptInvoice', line: (screen, invoice) => ({ name: …, end: … }) },
 *     ],
 *     total: (screen, header) => [texts.total, Number(header.ReceiptTotalValue)],
 *   };
 *
 * Its functions may take the rows as what they are: `line: (screen, row: PaymentRow) => …`, where that extends `PrintRow`.
 */
import type { TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Compare } from '../../data/RecordStore.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';

/** A line as people read it. What stands in `cells` is shown when it is tapped. */
export interface PaperLine {
  name: string;
  end: TemplateResult | string | undefined;
  /** Below the name: how much of it, from where … */
  meta?: readonly (TemplateResult | string)[];
  /** The ids of its pictures, which a tap shows as large as the screen. */
  pictures?: readonly string[];
  cells?: readonly (readonly [name: string, value: TemplateResult | string])[];
}

/** A value with its name; nothing of it is shown where it says nothing. */
export type Fact = readonly [name: string, value: TemplateResult | string | null | undefined];

export interface PaperPart {
  /** Where a paper has several parts, each is a tab. */
  name?: Text;
  list: string;
  /** Several rows of the list may be one line. They are those by which it is narrowed just now. */
  lines?(screen: ScreenController, rows: readonly PrintRow[]): readonly PrintRow[];
  line(screen: ScreenController, line: PrintRow): PaperLine;
  /** What a typed text is looked for in; the names, the number and the barcodes of an item, if nothing else is said. */
  search?(line: PrintRow): readonly unknown[];
  /** What a typed text finds, where that is more than the lines that hold all of its words. */
  find?(lines: readonly PrintRow[], typed: string): readonly PrintRow[];
  /** By which the rows can be narrowed, where they have several: states of goods, ways to pay. */
  choice?(screen: ScreenController, row: PrintRow): { key: string | number; text: string };
  /** In which the lines can be listed; those of lists of items fit. Otherwise they stand as on the paper. */
  orders?: readonly { name: Text; compare(tag: LangTag): Compare<never> }[];
}

export interface PaperLook {
  /** The list of the paper that says what holds for the whole. */
  header: string;
  parts: readonly [PaperPart, ...PaperPart[]];
  /** Adds what the screen tells and the paper does not, such as how much of the goods is in the van now. */
  complete?(app: App, tx: Transaction, paper: PrintData): Promise<PrintData>;
  /** About the whole, above its lines: a reference, a note, who has signed it. */
  facts?(screen: ScreenController, header: PrintRow, paper: PrintData): readonly Fact[];
  /** How the total comes about. */
  sums?(screen: ScreenController, header: PrintRow, paper: PrintData): readonly Fact[];
  /** The number that counts, in the company's currency. */
  total?(screen: ScreenController, header: PrintRow, paper: PrintData): readonly [name: Text, value: number];
}

/** The papers of the practice company: a list of parts for each number by which the app asks for them. */
import { bfrdPrintLayout, type PrintLayoutRecord } from '../../src/data/tables/printing.ts';
import { type CompanyData, type Filled, tableOf } from '../data.ts';
import { design, type Part, page, receipt, type Sheet } from './design.ts';
import { payment } from './money.ts';
import { orders } from './orders.ts';
import { pages } from './pages.ts';
import { reports } from './reports.ts';
import { sales } from './sales.ts';
import { stock } from './stock.ts';
import { writeLayouts } from './writeLayouts.ts';

export const layouts = layoutsOf([sales, orders, payment, stock, reports], receipt);

export const pageLayouts = layoutsOf([pages], page);

/** For companies whose salesmen have a printer of the system: pages take the place of the receipts with their numbers. */
export function printOnPages(data: CompanyData): void {
  const isReceipt = ({ LayoutDocID }: PrintLayoutRecord) => !(LayoutDocID in pages);
  const others = tableOf<PrintLayoutRecord>(data, bfrdPrintLayout.name).filter(isReceipt);
  data.set(bfrdPrintLayout.name, [...others, ...pageLayouts]);
}

function layoutsOf(
  subjects: readonly Record<number, readonly Part[]>[],
  sheet: Sheet,
): Filled<PrintLayoutRecord>[] {
  const papers = subjects.flatMap((subject) => Object.entries(subject));
  const numbers = papers.map(([number]) => number);
  const twice = numbers.find((number, index) => numbers.indexOf(number) !== index);
  if (twice) throw new Error(`Two papers have the number ${twice}`);
  return papers.map(([LayoutDocID, parts]) => {
    const inLanguage = (language: number) => writeLayouts(design(parts, sheet, language));
    return {
      LayoutDocID: Number(LayoutDocID),
      LayoutDesignLan1: inLanguage(0),
      LayoutDesignLan2: inLanguage(1),
      LayoutDesignLan3: inLanguage(2),
      LayoutPageHeight: sheet.pageHeight,
    };
  });
}

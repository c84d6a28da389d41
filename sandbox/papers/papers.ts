/** The papers of the practice company: a list of parts for each number by which the app asks for them. */
import type { PrintLayoutRecord } from '../../src/data/tables/printing.ts';
import type { Filled } from '../data.ts';
import { design, type Part, receipt } from './design.ts';
import { sales } from './sales.ts';
import { writeLayouts } from './writeLayouts.ts';

const receipts: Record<number, readonly Part[]> = { ...sales };

export const layouts: readonly Filled<PrintLayoutRecord>[] = Object.entries(receipts).map(
  ([LayoutDocID, parts]) => {
    const inLanguage = (language: number) => writeLayouts(design(parts, receipt, language));
    return {
      LayoutDocID: Number(LayoutDocID),
      LayoutDesignLan1: inLanguage(0),
      LayoutDesignLan2: inLanguage(1),
      LayoutDesignLan3: inLanguage(2),
      LayoutPageHeight: receipt.pageHeight,
    };
  },
);

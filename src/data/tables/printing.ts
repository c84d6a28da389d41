/** How the company wants its papers to look. */
import { decimal, inLanguages, int, type Row, table } from './table.ts';

/** A layout for each paper; with a line of business, the one that its papers have in place of the general one. */
export const bfrdPrintLayout = table('bfrdPrintLayout', {
  LayoutDocID: int,
  LineOfBusinessID: int.null,
  ...inLanguages('LayoutDesign'),
  /** In inches; 0 for a paper without end, as small printers have it. */
  LayoutPageHeight: decimal,
});
export type PrintLayoutRecord = Row<typeof bfrdPrintLayout>;

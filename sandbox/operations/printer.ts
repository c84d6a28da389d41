/** The salesmen's printers, where a browser has none: what comes out of them lies among the company's files, as pictures. */
import { toTolkaString } from '../../src/base/dates.ts';
import { operations } from '../operation.ts';
import { pagesOf, pngOf } from '../printer.ts';

export default operations(({ now, records }) => {
  /** Papers that are being printed, as far as they have arrived. */
  const papers = new Map<string, Uint8Array[]>();
  return {
    print: async ({ paper = '' }, _owner, piece) => {
      const pieces = [...(papers.get(paper) ?? []), piece];
      papers.set(paper, pieces);
      if (piece.length > 0) return { success: true };
      papers.delete(paper);
      for (const [index, page] of pagesOf(Buffer.concat(pieces)).entries())
        await (await records).keep(0, `paper-${toTolkaString(now())}-${index + 1}`, pngOf(page));
      return { success: true };
    },
  };
});

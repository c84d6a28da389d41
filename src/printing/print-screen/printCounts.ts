/** How often a document was printed: companies limit its originals and copies. */
import type { App } from '../../app.ts';
import type { PrintRequest } from '../printData.ts';

interface Count {
  VouNo: string;
  /** Companies may number each kind of document from 1 on. Counts of earlier versions do not tell it. */
  VouType?: number | undefined;
  OriginalCN: number;
  CopyCN: number;
}

/** What the paper calls itself. */
export type CopyDesc = 'Original' | 'Draft';

const SETTING = 'PrintedVouchers';

/** What is damaged counts for nothing, and keeps nobody from printing. */
function countsOf({ core }: App): Count[] {
  const counts = core.settings.getObjectSetting<unknown>(SETTING);
  return Array.isArray(counts) ? counts.filter(isCount) : [];
}

const isCount = (entry: Partial<Count> | null): boolean =>
  Number.isInteger(entry?.OriginalCN) && Number.isInteger(entry?.CopyCN);

type Counted = Pick<PrintRequest, 'VouNumber' | 'VouType'>;

const countOf = (counts: readonly Count[], { VouNumber = '', VouType }: Counted): Count | undefined =>
  counts.find((count) => count.VouNo === VouNumber && (count.VouType ?? VouType) === VouType);

/** Without a limit of copies all of them are allowed, and are called nothing. */
const limitsOf = ({ tolka }: App) => ({
  originals: tolka.getSetting('OriginalPrintCount', 0),
  copies: tolka.getSetting('CopyPrintCount', Number.NaN),
});

/** What the next print of a document is; "exceeded" where there may be none. */
export function nextPrint(app: App, document: Counted): CopyDesc | 'exceeded' | undefined {
  const { originals, copies } = limitsOf(app);
  const { OriginalCN, CopyCN } = countOf(countsOf(app), document) ?? NEVER;
  if (OriginalCN + CopyCN + 1 > originals + copies) return 'exceeded';
  if (OriginalCN < originals) return 'Original';
  return CopyCN < copies ? 'Draft' : undefined;
}

const NEVER = { OriginalCN: 0, CopyCN: 0 };

/** Counts a print that has come out. True when it was the last of its kind: nothing more is to be done on its screen. */
export function countPrint(app: App, document: Counted, printed: CopyDesc | undefined): boolean {
  const { originals, copies } = limitsOf(app);
  const counts = countsOf(app);
  const known = countOf(counts, document);
  const count = known ?? { VouNo: document.VouNumber ?? '', VouType: document.VouType, ...NEVER };
  if (!known) counts.push(count);
  if (printed === 'Original') count.OriginalCN++;
  else count.CopyCN++;
  app.core.setSetting(SETTING, JSON.stringify(counts));
  const { OriginalCN, CopyCN } = count;
  return (
    (printed === 'Original' ? OriginalCN === originals : CopyCN === copies) ||
    OriginalCN + CopyCN === originals + copies
  );
}

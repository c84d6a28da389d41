/** How often a document was printed: companies limit its originals and copies. */
import type { App } from '../../app.ts';

interface Count {
  VouNo: string;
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

/** Without a limit of copies all of them are allowed, and are called nothing. */
const limitsOf = ({ tolka }: App) => ({
  originals: tolka.getSetting('OriginalPrintCount', 0),
  copies: tolka.getSetting('CopyPrintCount', Number.NaN),
});

/** What the next print of a document is; "exceeded" where there may be none. */
export function nextPrint(app: App, number: string): CopyDesc | 'exceeded' | undefined {
  const { originals, copies } = limitsOf(app);
  const { OriginalCN, CopyCN } = countsOf(app).find(({ VouNo }) => VouNo === number) ?? NEVER;
  if (OriginalCN + CopyCN + 1 > originals + copies) return 'exceeded';
  if (OriginalCN < originals) return 'Original';
  return CopyCN < copies ? 'Draft' : undefined;
}

const NEVER = { OriginalCN: 0, CopyCN: 0 };

/** Counts a print that has come out. True when it was the last of its kind: nothing more is to be done on its screen. */
export function countPrint(app: App, number: string, printed: CopyDesc | undefined): boolean {
  const { originals, copies } = limitsOf(app);
  const counts = countsOf(app);
  const known = counts.find(({ VouNo }) => VouNo === number);
  const count = known ?? { VouNo: number, ...NEVER };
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

/** Groups of tables that devices fetch anew in the middle of the day. */
import { gzipSync, strToU8 } from 'fflate';
import { fileResponse, operations } from '../operation.ts';

/** By the number that devices ask for. */
const GROUPS: Record<string, readonly string[]> = {
  2: [
    'bfrdDashboard',
    'bfrdException',
    'bfrdExceptionReason',
    'bfrdExceptionTrackingResult',
    'bfrdExceptionTrackingResultLog',
    'bfrdExceptionTrackingResultReasonLog',
    'bfrdUserTask',
  ],
  4: [
    'bfrdOwnerItemQty',
    'bfrdOwnerItemBatchQty',
    'bfrdLoadRequestHeader',
    'bfrdLoadRequestDetail',
    'bfrdStockIOHeader',
    'bfrdStockIODetail',
  ],
};

/**
 * A download takes two calls: the first hands out a path and notes its group, the second finds the
 * group by that path and packs the tables.
 */
export default operations(({ masterData, groups }) => {
  // A group that was passed in goes before one of the same number above. An unknown number gives
  // an empty list, which both operations answer with a refusal.
  const tablesOf = (group = ''): readonly string[] => groups[group] ?? GROUPS[group] ?? [];
  /** Which group lies ready under a path. */
  const ready = new Map<string, string>();

  return {
    StartPartialDownload: ({ batchid = '', syncguid }) => {
      if (tablesOf(batchid).length === 0) return { success: false, messageCode: 'InvalidData' };
      const path = `C:\\Packages\\${syncguid}.zip`;
      // Handed out with backslashes but noted with slashes: the second call has to ask for
      // C:/Packages/a.zip, not C:\Packages\a.zip.
      ready.set(path.replaceAll('\\', '/'), batchid);
      return new Response(path);
    },
    GetPartialDownloadData: async ({ zipfilepath = '' }, owner) => {
      const data = await masterData(owner);
      const tables = tablesOf(ready.get(zipfilepath)).map((table) => {
        const rows = (data.get(table) ?? []) as Record<string, unknown>[];
        // Rows may differ in their fields, so the names of all are joined and gaps become null:
        // {A: 1} and {B: 2} give the fields A, B and the rows [1, null], [null, 2].
        const fields = [...new Set(rows.flatMap((row) => Object.keys(row)))];
        return [table, { fields, data: rows.map((row) => fields.map((name) => row[name] ?? null)) }];
      });
      if (tables.length === 0) return { success: false, messageCode: 'damagedPackage' };
      // The tables are JSON inside a JSON string, so whoever reads them has to parse twice.
      const text = JSON.stringify({ m_StringValue: JSON.stringify(Object.fromEntries(tables)) });
      return fileResponse(gzipSync(strToU8(text)) as Uint8Array<ArrayBuffer>, 'application/octet-stream');
    },
  };
});

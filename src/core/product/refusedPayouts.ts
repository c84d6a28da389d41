import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ROW_REFUSED, ROW_WAITING } from '../../data/sync/upload/deviceRows.ts';
import { finishBatches, isOwn, REFUSED_DOCUMENT } from '../../data/sync/upload/queries.ts';

interface RefusedPayout {
  code: 'FREDEEM' | 'FUNLOAD';
  VouType: number;
  VouNumber: string;
  /** The batch that keeps the company's reason. */
  SyncUpdateID: string;
}

const NUMBER_TAKEN = sql<RefusedPayout>`
  SELECT code, VouType, VouNumber, SyncUpdateID FROM (
    SELECT 'FREDEEM' AS code, VouType, VouNumber, RequestID, _IsUploaded, _OwnerID FROM bfruOwnerFoilCashBox
    UNION ALL SELECT 'FUNLOAD', VouType, VouNumber, RequestID, _IsUploaded, _OwnerID FROM bfruOwnerFoilStockHeader)
  JOIN sysSyncUpdate ON SyncUpdateStatusID = ${String(REFUSED_DOCUMENT)} AND RefusalCode = 'numberTaken'
    AND instr(SyncUpdateData, json_quote(RequestID)) > 0
  WHERE _IsUploaded = ${String(ROW_REFUSED)} AND ${isOwn()}`;

const TABLES = {
  FREDEEM: ['bfruOwnerFoilCashBox'],
  FUNLOAD: ['bfruOwnerFoilStockHeader', 'bfruOwnerFoilStockDetail'],
} as const;

/**
 * After a download: what a technician has got was refused, since another phone of the salesman had used its number. It gets the next one and goes
 * out again. The company knows the rewards by their requests: it does not count one twice that both phones tell of.
 */
export async function numberPayoutsAnew({ tolka }: App, tx: Transaction): Promise<void> {
  for (const { code, SyncUpdateID, VouNumber, VouType } of await tx.getData(NUMBER_TAKEN)) {
    const numbered = await tolka.getOwnerVou(tx, code);
    if (!numbered.ok) return;
    const { vou } = numbered;
    await tolka.incOwnerVou(tx, vou);
    const [header] = TABLES[code];
    await tx.executeSql(`UPDATE ${header} SET VouSerial = ? WHERE VouType = ? AND VouNumber = ?`, [
      vou.CurrentSerial,
      VouType,
      VouNumber,
    ]);
    for (const table of TABLES[code])
      await tx.executeSql(
        `UPDATE ${table} SET VouNumber = ?, _IsUploaded = ${ROW_WAITING}, _OwnerID = NULL, _DeviceID = NULL
         WHERE VouType = ? AND VouNumber = ?`,
        [vou.VouNumber, VouType, VouNumber],
      );
    await tx.executeSql(
      'UPDATE sysPosting SET SourceNumber = ? WHERE SourceTable = ? AND SourceType = ? AND SourceNumber = ?',
      [vou.VouNumber, header, VouType, VouNumber],
    );
    await finishBatches(tx, [SyncUpdateID]);
  }
}

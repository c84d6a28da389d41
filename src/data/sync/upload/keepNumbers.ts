/**
 * A document that the company refused before the database was lost exists here alone: the company does not count its
 * number as taken. It must not be given out again, or the two would take each other's place.
 */
import type { App } from '../../../app.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { sql } from '../../sql.ts';
import { type BatchContent, type DeviceRow, rowsIn } from './documents.ts';

const EARLIER_WORK = sql<{ SyncUpdateData: string }>`
  SELECT SyncUpdateData FROM sysSyncUpdate WHERE SyncUpdateIndex <= 0 AND SyncUpdateStatusID <> 3`;
const KIND = sql<{ VouTypeCode: string }, [type: number]>`
  SELECT VouTypeCode FROM bfrdOwnerVou WHERE VouTypeID = ?`;

export async function keepNumbers({ tolka }: App, tx: Transaction): Promise<void> {
  for (const { SyncUpdateData } of await tx.getData(EARLIER_WORK)) {
    for (const { row } of rowsIn(JSON.parse(SyncUpdateData) as BatchContent)) {
      const { type = 0, serial = 0 } = numberOf(row) ?? {};
      const kind = await tx.getRecord(KIND, type);
      const numbered = kind ? await tolka.getOwnerVou(tx, kind.VouTypeCode) : undefined;
      if (numbered?.ok && numbered.vou.CurrentSerial <= serial)
        await tolka.incOwnerVou(tx, { ...numbered.vou, CurrentSerial: serial });
    }
  }
}

/** A numbered document names its kind and its serial alike: `InvoiceType` and `InvoiceSerial`. */
function numberOf(row: DeviceRow): { type: number; serial: number } | undefined {
  for (const column of Object.keys(row)) {
    const type = row[column.replace(/Serial$/, 'Type')];
    if (column.endsWith('Serial') && type) return { type: Number(type), serial: Number(row[column]) };
  }
  return undefined;
}

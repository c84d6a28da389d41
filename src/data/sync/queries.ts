/** The SQL of the synchronisation. */
import type { Transaction } from '../database/types.ts';
import { type SqlValue, type Statement, sql } from '../sql.ts';
import { bfrdZatcaVoucher, type ZatcaSetting } from '../tables/einvoice.ts';
import type { Media } from '../tables/media.ts';
import type { SyncUpdate } from '../tables/sync.ts';

// Rows made on the device ---------------------------------------------------------------------------------------------

/** `_IsUploaded` of a row that was made on the device. */
const WAITING = 0;
const UPLOADED = 1;
const IN_BATCH = 2;

const DEVICE_TABLES = sql<{ name: string }>`
  SELECT name FROM main.sqlite_master WHERE type = 'table' AND name LIKE 'bfru%' ORDER BY rowid`;

/** The tables with rows that wait for their upload, in the order of the catalogue. */
export async function waitingTables(tx: Transaction): Promise<string[]> {
  const tables = await tx.getData(DEVICE_TABLES);
  if (tables.length === 0) return [];
  const questions = tables.map(
    ({ name }) => `SELECT EXISTS (SELECT 1 FROM "${name}" WHERE _IsUploaded = ${WAITING}) AS Waits`,
  );
  const answers = await tx.getData(dynamic<{ Waits: number }>(questions.join(' UNION ALL ')));
  return tables.filter((_, index) => answers[index]?.Waits === 1).map(({ name }) => name);
}

export type DeviceRow = Record<string, SqlValue> & { Id: number };

/** Waiting rows behind the one with this id, the oldest first. */
export const waitingRows = (tx: Transaction, table: string, behindId: number, limit: number) =>
  tx.getData(
    dynamic<DeviceRow, [number, number]>(
      `SELECT * FROM "${table}" WHERE _IsUploaded = ${WAITING} AND Id > ? ORDER BY Id LIMIT ?`,
    ),
    behindId,
    limit,
  );

/** Every waiting row up to this one has just been put into a batch. */
export const markInBatch = (tx: Transaction, table: string, lastId: number) =>
  tx.executeSql(
    `UPDATE "${table}" SET _IsUploaded = ${IN_BATCH} WHERE _IsUploaded = ${WAITING} AND Id <= ?`,
    [lastId],
  );

/** Rows that lie in no batch any more, whatever became of it, would wait for ever. They go out again. */
export async function releaseStrandedRows(tx: Transaction): Promise<void> {
  if ((await openBatches(tx)).length > 0) return;
  for (const { name } of await tx.getData(DEVICE_TABLES)) {
    await tx.executeSql(`UPDATE "${name}" SET _IsUploaded = ${WAITING} WHERE _IsUploaded = ${IN_BATCH}`);
  }
}

/**
 * Each row is given as its `Id` and the values of its key. One that was changed in the meantime waits again, and stays
 * as it is.
 */
export const markUploaded = (
  tx: Transaction,
  table: string,
  key: readonly string[],
  rows: readonly (readonly SqlValue[])[],
) =>
  tx.executeEach(
    `UPDATE "${table}" SET _IsUploaded = ${UPLOADED}
     WHERE _IsUploaded = ${IN_BATCH} AND Id = ?${key.map((column) => ` AND "${column}" IS ?`).join('')}`,
    rows,
  );

/** For tables that only the database knows. */
const dynamic = <Row, Params extends SqlValue[] = []>(text: string): Statement<Row, Params> => ({ text });

// Upload batches ------------------------------------------------------------------------------------------------------

export const CREATED = 1;
export const SENT = 2;
export const FINISHED = 3;

const BATCHES = sql<Omit<SyncUpdate, 'SyncUpdateData'>>`
  SELECT SyncUpdateID, SyncUpdateStatusID, SyncUpdateDate, SyncUpdateIndex
  FROM sysSyncUpdate WHERE SyncUpdateStatusID <> 3 ORDER BY SyncUpdateIndex`;
const BATCH = sql<SyncUpdate, [id: string]>`
  SELECT SyncUpdateID, SyncUpdateData, SyncUpdateStatusID, SyncUpdateDate, SyncUpdateIndex
  FROM sysSyncUpdate WHERE SyncUpdateID = ?`;
const LAST_INDEX = sql<{ Last: number }>`SELECT COALESCE(MAX(SyncUpdateIndex), 0) AS Last FROM sysSyncUpdate`;

/** The batches that the company does not have for certain, the oldest first, without their contents. */
export const openBatches = (tx: Transaction) => tx.getData(BATCHES);
/** Those among them that the company may have. */
export const sentBatches = async (tx: Transaction) =>
  (await openBatches(tx)).filter((batch) => batch.SyncUpdateStatusID === SENT);
export const getBatch = (tx: Transaction, id: string) => tx.getRecord(BATCH, id);
export const lastBatchIndex = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_INDEX))?.Last ?? 0;
export const setBatchStatus = (tx: Transaction, ids: readonly string[], status: number) =>
  tx.executeEach(
    'UPDATE sysSyncUpdate SET SyncUpdateStatusID = ? WHERE SyncUpdateID = ?',
    ids.map((id) => [status, id]),
  );

export const setBatchData = (tx: Transaction, id: string, data: string) =>
  tx.updateData({ sysSyncUpdate: [{ pk: { SyncUpdateID: id }, dt: { SyncUpdateData: data } }] });

// The activity log ----------------------------------------------------------------------------------------------------

const LAST_LOG_SERIAL = sql<{
  Serial: number;
}>`SELECT COALESCE(MAX(HHLogSerial), 0) AS Serial FROM bfruHHUserLog`;

export const lastLogSerial = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_LOG_SERIAL))?.Serial ?? 0;

// A download ------------------------------------------------------------------------------------------------------------

/**
 * Why new data may not take the place of those in use, as a message key. With those of another salesman or company every
 * price and every number would be wrong, and without users nobody could sign in ever again.
 */
export const DOWNLOAD_FAULT = sql<{ Fault: string | null }, [ownerId: number]>`
  SELECT CASE
    WHEN EXISTS (SELECT 1 FROM main.bfrdOwner) AND NOT EXISTS (SELECT 1 FROM main.bfrdOwner WHERE OwnerID = ?)
      THEN 'foreignPackage'
    WHEN NOT EXISTS (SELECT 1 FROM main.bfrdHHUser) THEN 'noUsersSent'
  END AS Fault`;

// After a download ----------------------------------------------------------------------------------------------------

const MEDIA = sql<Media>`
  SELECT MediaID, MediaTypeID, Key1ID, Key2ID, Key3ID, LastUpdateDate FROM bfrdMedia ORDER BY Id`;
const PRINTERS = sql<{ DefaultPrinterID: number | null; PrinterID: number; PrinterDotPerInch: number }>`
  SELECT o.DefaultPrinterID, p.PrinterID, p.PrinterDotPerInch FROM bfrdOwner o CROSS JOIN bfrdOwnerPrinter p`;
const TERMINALS = sql<{ PaymentTypeID: number; General: string | null; Own: string | null }>`
  SELECT c.PaymentTypeID, c.PaymentTypeParamJsonValue AS General, o.PaymentTypeParamJsonValue AS Own
  FROM bfrdPaymentTypeConfig c LEFT JOIN bfrdOwnerPaymentTypeConfig o ON o.PaymentTypeID = c.PaymentTypeID
  WHERE c.PaymentTypeID IN (13, 34)`;
const OWNER_IS_ACTIVE = sql<{ OwnerIsActive: number }>`SELECT OwnerIsActive FROM bfrdOwner`;

export const allMedia = (tx: Transaction) => tx.getData(MEDIA);
export const ownerPrinters = (tx: Transaction) => tx.getData(PRINTERS);
export const paymentTerminals = (tx: Transaction) => tx.getData(TERMINALS);
export const ownerIsActive = (tx: Transaction) => tx.getRecord(OWNER_IS_ACTIVE);

/** The visit that is open began before the download, whose data do not know of it. */
export const updateCustomerLastVisitDate = (tx: Transaction, customerId: number, visitSerial: number) =>
  tx.executeSql(
    `UPDATE bfrdCustomer SET _LastVisitDate = COALESCE((
       SELECT HHLogDate FROM bfruHHUserLog WHERE HHLogSerial = ? ORDER BY HHLogDate DESC LIMIT 1), _LastVisitDate)
     WHERE CustomerID = ?`,
    [visitSerial, customerId],
  );

// E-invoices ----------------------------------------------------------------------------------------------------------

const ZATCA_SETTING = sql<ZatcaSetting>`SELECT * FROM bfrdZatcaSetting ORDER BY Id LIMIT 1`;

export const zatcaSetting = (tx: Transaction) => tx.getRecord(ZATCA_SETTING);

const ZATCA_COLUMNS = Object.keys(bfrdZatcaVoucher.columns).join(', ');

/** The invoices that the authority has not taken yet and that this device does not know. */
export const copyPendingZatca = (tx: Transaction) =>
  tx.executeSql(`
    INSERT INTO bfruZatcaVoucher (${ZATCA_COLUMNS})
    SELECT ${ZATCA_COLUMNS} FROM bfrdZatcaVoucher sent WHERE NOT EXISTS (
      SELECT 1 FROM bfruZatcaVoucher own
      WHERE CASE COALESCE(sent.VoucherGuid, '')
        WHEN '' THEN own.VoucherType = sent.VoucherType AND own.VoucherNumber = sent.VoucherNumber
        ELSE own.VoucherGuid = sent.VoucherGuid
      END)`);

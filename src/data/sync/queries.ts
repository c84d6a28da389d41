/** The SQL of the synchronisation. */
import type { App } from '../../app.ts';
import type { Transaction } from '../database/Transaction.ts';
import { sql } from '../sql.ts';
import { bfrdZatcaVoucher, type ZatcaSetting } from '../tables/einvoice.ts';
import type { Media } from '../tables/media.ts';

// The activity log ----------------------------------------------------------------------------------------------------

const LAST_LOG_SERIAL = sql<{
  Serial: number;
}>`SELECT COALESCE(MAX(HHLogSerial), 0) AS Serial FROM bfruHHUserLog`;

export const lastLogSerial = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_LOG_SERIAL))?.Serial ?? 0;

// A download ------------------------------------------------------------------------------------------------------------

/** Whether a table has rows, and none of them is the device's own. One without a value has been sent to this device all the same. */
const isForeign = (table: string, column: string, own: string): string =>
  `EXISTS (SELECT 1 FROM main.${table}) AND NOT EXISTS (SELECT 1 FROM main.${table} WHERE coalesce(${column}, ${own}) = ${own})`;

/**
 * Why new data may not take the place of those in use, as a message key. With those of another salesman or company every
 * price and every number would be wrong, and without users nobody could sign in ever again. A company may leave out the columns
 * that say whose data they are: their names mean the last line then, which always agrees.
 */
export const DOWNLOAD_FAULT = sql<{ Fault: string | null }, [ownerId: number, companyId: number]>`
  SELECT CASE
    WHEN ${isForeign('bfrdOwner', 'OwnerID', '?1')} THEN 'foreignPackage'
    WHEN ${isForeign('bfrdCompany', 'CompanyID', '?2')} THEN 'foreignPackage'
    WHEN NOT EXISTS (SELECT 1 FROM main.bfrdHHUser) THEN 'noUsersSent'
  END AS Fault
  FROM (SELECT ?1 AS OwnerID, ?2 AS CompanyID)`;

/** Whose data it looks for: those of the salesman and the company that the device belongs to. */
export const ownersOfDevice = ({ core }: App): [ownerId: number, companyId: number] => [
  core.getIntSetting('ownerId', 0),
  core.getIntSetting('companyId', 0),
];

/** Throws when the data that this transaction leaves would have such a fault. */
export async function refuseFaultyData(app: App, tx: Transaction): Promise<void> {
  const answer = await tx.getRecord(DOWNLOAD_FAULT, ...ownersOfDevice(app));
  if (answer?.Fault) throw new Error(answer.Fault);
}

const HAS_COLUMN = sql<{ Has: 1 }, [table: string, column: string]>`
  SELECT 1 AS Has FROM pragma_table_info(?) WHERE name = ? COLLATE NOCASE`;

/** Data that do not say whose they are belong to the salesman and the company of the device. All that is read by these columns needs them. */
export async function nameOwners(app: App, tx: Transaction): Promise<void> {
  const [ownerId, companyId] = ownersOfDevice(app);
  for (const [table, column, own] of [
    ['bfrdOwner', 'OwnerID', ownerId],
    ['bfrdCompany', 'CompanyID', companyId],
  ] as const) {
    if (!(await tx.getRecord(HAS_COLUMN, table, column)))
      await tx.executeSql(`ALTER TABLE ${table} ADD COLUMN ${column} NUMERIC`);
    await tx.executeSql(`UPDATE ${table} SET ${column} = ? WHERE ${column} IS NULL`, [own]);
  }
}

// After a download ----------------------------------------------------------------------------------------------------

const MEDIA = sql<Media>`
  SELECT MediaID, MediaTypeID, Key1ID, Key2ID, Key3ID, LastUpdateDate FROM bfrdMedia ORDER BY Id`;
const PRINTERS = sql<{ DefaultPrinterID: number | null; PrinterID: number; PrinterDotPerInch: number }>`
  SELECT (SELECT DefaultPrinterID FROM bfrdOwner ORDER BY Id LIMIT 1) AS DefaultPrinterID, PrinterID, PrinterDotPerInch
  FROM bfrdOwnerPrinter`;
const TERMINALS = sql<{ PaymentType: number; General: string | null; Own: string | null }>`
  SELECT c.PaymentType, c.PaymentTypeParamJsonValue AS General, o.PaymentTypeParamJsonValue AS Own
  FROM bfrdPaymentTypeConfig c LEFT JOIN bfrdOwnerPaymentTypeConfig o ON o.PaymentType = c.PaymentType
  WHERE c.PaymentType IN (13, 34)`;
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

/** The device's copy of them. */
const KEPT_EINVOICING = 'eInvoicing';

/** The company's rules of e-invoicing. They hold on while its downloads bring none: nobody stops invoicing by an accident. */
export async function zatcaSetting(tx: Transaction): Promise<ZatcaSetting | undefined> {
  const kept = tx.getSetting(KEPT_EINVOICING);
  return (await tx.getRecord(ZATCA_SETTING)) ?? (kept ? (JSON.parse(kept) as ZatcaSetting) : undefined);
}

/** Keeps those that the last download has brought, and answers them. */
export async function keepEInvoicing(tx: Transaction): Promise<ZatcaSetting | undefined> {
  const sent = await tx.getRecord(ZATCA_SETTING);
  const text = JSON.stringify(sent);
  if (sent && tx.getSetting(KEPT_EINVOICING) !== text) tx.setSetting(KEPT_EINVOICING, text);
  return sent;
}

const ZATCA_COLUMNS = Object.keys(bfrdZatcaVoucher.columns).join(', ');

/**
 * The invoices that the authority has not taken yet and that this device does not know. The company has them: it hears of them again when
 * something has changed here, and not how they stood when they came.
 */
export const copyPendingZatca = (tx: Transaction) =>
  tx.executeSql(`
    INSERT INTO bfruZatcaVoucher (${ZATCA_COLUMNS}, _IsUploaded)
    SELECT ${ZATCA_COLUMNS}, 1 FROM bfrdZatcaVoucher sent WHERE NOT EXISTS (
      SELECT 1 FROM bfruZatcaVoucher own
      WHERE CASE COALESCE(sent.VoucherGuid, '')
        WHEN '' THEN own.VoucherType = sent.VoucherType AND own.VoucherNumber = sent.VoucherNumber
        ELSE own.VoucherGuid = sent.VoucherGuid
      END)`);

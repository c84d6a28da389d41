/**
 * The numbers of vouchers. No number is ever given out twice, whatever happens to the device or to the company's data.
 *
 * The company sends a numbering record for each kind of voucher, with the next serial. A save takes its number in its
 * own transaction:
 *
 *   const numbered = await tolka.getOwnerVou(tx, 'CASHINV');
 *   if (!numbered.ok) return numbered;
 *   await tx.insertData({ bfruInvoiceHeader: [{ InvoiceNumber: numbered.vou.VouNumber, … }] });
 *   await tolka.incOwnerVou(tx, numbered.vou);
 *
 * A download may bring back a serial that the device has long passed. So it also keeps a mark of its own for each
 * series: the lowest serial that is still free. Marks are stored in the commit of the document: a number is taken with its
 * document or not at all. None is lowered but by whoever has taken the last number himself, and gives it back. A new prefix
 * goes on with the old serials, since barcodes and the activity log know their documents by the serial alone.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import {
  LOWER_OWNER_LOB_VOU,
  LOWER_OWNER_VOU,
  OWNER_LOB_VOU,
  OWNER_VOU,
  RAISE_OWNER_LOB_VOU,
  RAISE_OWNER_VOU,
} from './queries.ts';

interface NumberingRecord extends OwnerVou {
  /** The line of business whose own series it is. */
  LOBID?: number;
}

/** A numbering record with the number that `CurrentSerial` makes. */
export interface NumberedVoucher extends NumberingRecord {
  VouSerial: string;
  VouNumber: string;
  VouBarcode: string;
  VouDocument: string;
}

export type Numbered = { ok: true; vou: NumberedVoucher } | { ok: false; message: string };

type Marks = Record<string, number>;

export async function getOwnerVou(
  app: App,
  tx: Transaction,
  code: string,
  lineOfBusiness?: number | null,
): Promise<Numbered> {
  // Credit invoices may take their numbers from the cash invoices. They keep their own type and names.
  const isCreditInCash = code === 'CREDITINV' && sharesCashSeries(app);
  const record = await readRecord(app, tx, isCreditInCash ? 'CASHINV' : code, lineOfBusiness);
  if (!record) {
    return code === 'STOCKIOLOAD' ? getOwnerVou(app, tx, 'STOCKIO') : { ok: false, message: 'VouNotFound' };
  }
  const CurrentSerial = Math.max(
    record.CurrentSerial,
    ...seriesOf(app, code).map((one) => marks(tx, record.LOBID)[one] ?? 0),
  );
  if (!isCreditInCash) return { ok: true, vou: withNumber(app, { ...record, CurrentSerial }) };

  const credit = await readRecord(app, tx, code, lineOfBusiness);
  const {
    VouTypeNameLan1 = null,
    VouTypeNameLan2 = null,
    VouTypeNameLan3 = null,
    VouTypeNameLan4 = null,
  } = credit ?? {};
  const names = { VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3, VouTypeNameLan4 };
  return {
    ok: true,
    vou: withNumber(app, { ...record, ...names, CurrentSerial, VouTypeID: 5, VouTypeCode: code }),
  };
}

export const getNextOwnerVou = (app: App, vou: NumberedVoucher): NumberedVoucher =>
  withNumber(app, { ...vou, CurrentSerial: vou.CurrentSerial + 1 });

/** Fails for a bare code without a numbering record only. */
export async function incOwnerVou(
  app: App,
  tx: Transaction,
  vouOrCode: NumberedVoucher | string,
  lineOfBusiness?: number | null,
): Promise<Numbered> {
  if (typeof vouOrCode === 'string') {
    const numbered = await getOwnerVou(app, tx, vouOrCode, lineOfBusiness);
    return numbered.ok ? incOwnerVou(app, tx, numbered.vou) : numbered;
  }
  // The series is the one that the number came from, whatever line of business the document has got since.
  const { LOBID, VouTypeCode, CurrentSerial } = vouOrCode;
  const next = CurrentSerial + 1;
  const codes = seriesOf(app, VouTypeCode);
  raiseMarks(tx, codes, next, LOBID);
  for (const code of codes) {
    if (LOBID === undefined) await tx.executeSql(RAISE_OWNER_VOU.text, [next, code]);
    else await tx.executeSql(RAISE_OWNER_LOB_VOU.text, [next, code, LOBID]);
  }
  return { ok: true, vou: vouOrCode };
}

/** Gives back a number that nothing was made with after all. Once others have been taken after it, it stays unused. */
export async function freeOwnerVou(
  app: App,
  tx: Transaction,
  { CurrentSerial, LOBID, VouTypeCode }: Pick<NumberedVoucher, 'CurrentSerial' | 'LOBID' | 'VouTypeCode'>,
): Promise<void> {
  const codes = seriesOf(app, VouTypeCode);
  const known = marks(tx, LOBID);
  if (codes.some((code) => known[code] !== CurrentSerial + 1)) return;
  setMarks(tx, { ...known, ...Object.fromEntries(codes.map((code) => [code, CurrentSerial])) }, LOBID);
  for (const code of codes) {
    if (LOBID === undefined) await tx.executeSql(LOWER_OWNER_VOU.text, [CurrentSerial, code]);
    else await tx.executeSql(LOWER_OWNER_LOB_VOU.text, [CurrentSerial, code, LOBID]);
  }
}

/** The record of the line of business where it has a series of its own, else the salesman's. */
async function readRecord(
  { tolka }: App,
  tx: Transaction,
  code: string,
  lineOfBusiness: number | null | undefined,
): Promise<NumberingRecord | undefined> {
  const hasLine =
    lineOfBusiness && lineOfBusiness !== -1 && tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0;
  const ofLine = hasLine ? await tx.getRecord(OWNER_LOB_VOU, code, lineOfBusiness) : undefined;
  return ofLine ?? tx.getRecord(OWNER_VOU, code);
}

const sharesCashSeries = ({ tolka }: App): boolean => tolka.getSetting('CashCreditSerialMode', 0) === 1;

/** The codes that share one series: whoever takes a number moves all of them. */
const seriesOf = (app: App, code: string): string[] =>
  (code === 'CASHINV' || code === 'CREDITINV') && sharesCashSeries(app) ? ['CASHINV', 'CREDITINV'] : [code];

function withNumber({ core, tolka }: App, record: NumberingRecord): NumberedVoucher {
  const serial = String(record.CurrentSerial);
  const barcodes: Record<number, string> = {
    2: `${serial}${record.VouTypeID}`,
    3: `${serial}${record.VouTypeID}${core.getIntSetting('ownerId', 0)}`,
  };
  return {
    ...record,
    VouSerial: serial,
    VouNumber: (record.VouPrefix ?? '') + serial.padStart(tolka.getSetting('VouSerialLength', 0), '0'),
    VouBarcode: barcodes[record.VouTypeBarcodeID] ?? serial,
    VouDocument: serial,
  };
}

// Marks ------------------------------------------------------------------------------------------------------------

function marks(tx: Transaction, lineOfBusiness: number | undefined): Marks {
  return lineOfBusiness === undefined
    ? read<Marks>(tx, 'OwnerVou')
    : (read<Record<number, Marks>>(tx, 'OwnerLOBVou')[lineOfBusiness] ?? {});
}

function raiseMarks(
  tx: Transaction,
  codes: string[],
  next: number,
  lineOfBusiness: number | undefined,
): void {
  const raised = { ...marks(tx, lineOfBusiness) };
  for (const code of codes) raised[code] = Math.max(next, raised[code] ?? 0);
  setMarks(tx, raised, lineOfBusiness);
}

function setMarks(tx: Transaction, changed: Marks, lineOfBusiness: number | undefined): void {
  if (lineOfBusiness === undefined) {
    tx.setSetting('OwnerVou', JSON.stringify(changed));
  } else {
    const ofLines = { ...read<object>(tx, 'OwnerLOBVou'), [lineOfBusiness]: changed };
    tx.setSetting('OwnerLOBVou', JSON.stringify(ofLines));
  }
}

const read = <Value extends object>(tx: Transaction, key: string): Value =>
  JSON.parse(tx.getSetting(key) ?? '{}');

/** What a busy salesman has saved within a week: 2,000 documents of all kinds. Every other invoice and return has an e-invoice. */
import { toTolkaString } from '../src/base/dates.ts';
import type { SaveObject } from '../src/data/database/Transaction.ts';

const DOCUMENTS = 2_000;
const DAYS = 7;

/** Their tables, what the columns there begin with, the numbers of their kinds, and whether the tax authority sees them. */
const KINDS = [
  ['bfruInvoiceHeader', 'Invoice', 5, true],
  ['bfruReceiptHeader', 'Receipt', 3, false],
  ['bfruOrderHeader', 'Order', 1, false],
  ['bfruInvoiceHeader', 'Invoice', 4, true],
  ['bfruReturnHeader', 'Return', 10, true],
] as const;

/** Of the practice company; the others are copies of these. */
const CUSTOMERS = 20;

export function savedWeek(): SaveObject {
  const until = new Date();
  const rows: SaveObject = {};
  const add = (table: string, row: object) => {
    rows[table] ??= [];
    rows[table].push(row);
  };
  for (let at = 0; at < DOCUMENTS; at++) {
    const [table, name, type, isTaxed] = KINDS[at % KINDS.length]!;
    const number = `${name.slice(0, 3).toUpperCase()}${String(8_000_000 + at)}`;
    const moment = new Date(until.getTime() - (at * DAYS * 24 * 60 * 60_000) / DOCUMENTS);
    const CustomerID = 101 + (at % CUSTOMERS);
    const date = toTolkaString(moment);
    add(table, {
      [`${name}Type`]: type,
      [`${name}Number`]: number,
      [`${name}Serial`]: at,
      [`${name}Barcode`]: number,
      [`${name}Date`]: date,
      [`${name}StatusID`]: 'A',
      [`${name}TotalVal`]: 12.5 + at,
      CustomerID,
      HHUserID: 1,
      YearID: until.getFullYear(),
      _IsUploaded: at < 20 ? 0 : 1,
    });
    if (!isTaxed || at % 2 === 0) continue;
    add('bfruZatcaVoucher', {
      VoucherGuid: `week-${at}`,
      VoucherNumber: number,
      VoucherType: type,
      VoucherDate: date,
      CustomerID,
      ZatcaStatusID: 2,
      ZatcaVoucherTypeID: 2,
      IsCompleted: 1,
      CreationDate: date,
      _IsUploaded: 1,
    });
  }
  return rows;
}

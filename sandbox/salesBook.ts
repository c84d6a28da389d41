/** What salesmen have sold, taken back and collected, and whom they have visited: their remembered days, and what their devices have uploaded. */
import { addDays, toDateTolkaString, toToday, toTolkaDate } from '../src/base/dates.ts';
import type { ProInput } from '../src/data/tables/promotions.ts';
import { customerOnRoute } from './demo/customers.ts';
import { daysFrom } from './demo/days.ts';
import { GIFT_ORDER } from './demo/deliveries.ts';
import { type Person, salesmen } from './demo/owners.ts';
import { type SalesDay, salesDays, type Visit, VOUCHER, type Voucher } from './demo/salesDays.ts';
import { DISCOUNT_NOTE } from './effect.ts';
import type { Fields } from './operation.ts';
import { CANCELLED, type Records, type Uploaded } from './records.ts';

/** The header of each kind of voucher, and what its columns begin with. */
const HEADERS = [
  [VOUCHER.invoice, 'bfruInvoiceHeader', 'Invoice'],
  [VOUCHER.return, 'bfruReturnHeader', 'Return'],
  [VOUCHER.order, 'bfruOrderHeader', 'Order'],
  [VOUCHER.receipt, 'bfruReceiptHeader', 'Receipt'],
] as const;
const VISIT = 13;
const EXIT = 28;

/** Both days belong to it. */
export interface Period {
  from: Date;
  to: Date;
}

/** Devices may write a day in any form that begins with its year. */
export const periodIn = (from: string | undefined, to: string | undefined, now: Date): Period => {
  // Only the first eight digits count, filled up with zeros to 17: '2026-02-28' becomes
  // '20260228000000000'. What gives no date means today.
  const dayOf = (text = ''): Date =>
    toTolkaDate(text.replace(/\D/g, '').slice(0, 8).padEnd(17, '0')) ?? toToday(now);
  return { from: dayOf(from), to: dayOf(to) };
};

/** Those whom the supervisor has chosen, or all. */
export function chosenIn({ selectedowners = '' }: Fields): Person[] {
  // Empty pieces are dropped, as Number('') is 0 and would count as a choice: '7,,9' gives 7 and
  // 9.
  const chosen = selectedowners.split(',').filter(Boolean).map(Number);
  // Numbers that fit nobody are still a choice: if there are only such, the result is empty.
  return salesmen.filter(({ OwnerID }) => chosen.length === 0 || chosen.includes(OwnerID));
}

/**
 * Joins the remembered days with the uploaded rows of the period. In both lists the remembered
 * ones come first; nothing is sorted by date.
 */
export function salesOf(records: Records, OwnerID: number, { from, to }: Period, now: Date): SalesDay {
  const today = toDateTolkaString(now);
  // Whoever works with his device today has the day that it tells.
  const isAtWork = records
    .rows('bfruHHUserLog', OwnerID)
    .some(({ HHLogDate }) => String(HHLogDate).startsWith(today));
  // Dates are texts that begin with year, month and day, so they compare in order of time. With
  // today '20260302', a time on that day is a longer text and not smaller, so it drops out once
  // the device is in use.
  const isKnown = ({ date }: { date: string }): boolean => !isAtWork || date < today;
  const remembered = salesDays(OwnerID, from, to, now);
  // The end is the day after, so that the whole last day fits: up to 2 March, last is '20260303',
  // and '20260302235900000' lies below it.
  const [first, last] = [toDateTolkaString(from), toDateTolkaString(addDays(to, 1))];
  const isIn = ({ date }: { date: string }): boolean => date >= first && date < last;
  // The planned number stays whole even when today's remembered visits and vouchers are left out.
  return {
    planned: remembered.reduce((sum, day) => sum + day.planned, 0),
    visits: [
      ...remembered.flatMap((day) => day.visits.filter(isKnown)),
      ...uploadedVisits(records, OwnerID).filter(isIn),
    ],
    vouchers: [
      ...remembered.flatMap((day) => day.vouchers.filter(isKnown)),
      ...uploadedVouchers(records, OwnerID).filter(isIn),
    ],
  };
}

function uploadedVisits(records: Records, OwnerID: number): Visit[] {
  const logs = records.rows('bfruHHUserLog', OwnerID);
  // Sorted, so that the search below finds the earliest exit from the visit's time on: a visit at
  // 10:30 with exits at 10:00 and 11:00 ends at 11:00. Without such an exit, left is null.
  const exits = logs
    .filter(({ HHActionID }) => HHActionID === EXIT)
    .map(({ HHLogDate }) => String(HHLogDate))
    .sort();
  return logs
    .filter(({ HHActionID }) => HHActionID === VISIT)
    .map((log) => {
      const date = String(log.HHLogDate);
      const CustomerID = Number(log.HHLogCustomCharField1);
      // He is with one customer at a time.
      const left = exits.find((exit) => exit >= date) ?? null;
      const days = daysFrom(toTolkaDate(date) ?? new Date());
      // Places on a route count from 1, so these are 1 to 14 on the day of the visit.
      const route = Array.from({ length: 14 }, (_, place) => customerOnRoute(days, place + 1));
      return { OwnerID, CustomerID, date, left, isPlanned: route.includes(CustomerID) };
    });
}

function uploadedVouchers(records: Records, OwnerID: number): Voucher[] {
  const inputs = records.rows('bfruProInput', OwnerID) as unknown as ProInput[];
  const lines = {
    Invoice: records.rows('bfruInvoiceDetail', OwnerID),
    Return: records.rows('bfruReturnDetail', OwnerID),
  };
  // A line belongs to a header only if number and type both fit. Its value is without tax, as in
  // 230 - 30 = 200. ProID stays undefined when no promotion input fits its item, number and type.
  const linesOf = (row: Uploaded, start: keyof typeof lines) =>
    lines[start]
      .filter(
        (line) =>
          line[`${start}Number`] === row[`${start}Number`] && line[`${start}Type`] === row[`${start}Type`],
      )
      .map((line) => ({
        ItemID: Number(line.ItemID),
        value: Number(line[`${start}ItemTotalVal`]) - Number(line[`${start}ItemTaxVal`]),
        ProID: inputs.find(
          (one) =>
            one.ItemID === line.ItemID &&
            one.DocumentNumber === line[`${start}Number`] &&
            one.DocumentTypeID === line[`${start}Type`],
        )?.ProID,
      }));
  // Column names are put together from start, so 'Return' reads ReturnStatusID. Rows without a
  // ReturnType pass that test, as undefined differs from the mark.
  return HEADERS.flatMap(([type, table, start]) =>
    records
      .rows(table, OwnerID)
      .filter(
        (row) =>
          row[`${start}StatusID`] !== CANCELLED &&
          // Quotations and requests for stock are stored as orders too.
          (type === VOUCHER.order ? row.OrderType === VOUCHER.order : row.OrderType !== GIFT_ORDER) &&
          row.ReturnType !== DISCOUNT_NOTE,
      )
      .map((row) => {
        // This includes tax. A header without a tax column counts as having none, or its value
        // would be NaN.
        const total = Number(row[`${start}TotalVal`]);
        return {
          OwnerID,
          type,
          total,
          CustomerID: Number(row.CustomerID),
          date: String(row[`${start}Date`]),
          value: total - Number(row[`${start}TaxVal`] ?? 0),
          lines: start === 'Invoice' || start === 'Return' ? linesOf(row, start) : [],
        };
      }),
  );
}

/** How many different ones there are. */
export const countOf = (numbers: readonly number[]): number => new Set(numbers).size;

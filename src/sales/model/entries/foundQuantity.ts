/**
 * What the salesman finds of an item in a shop: on the shelf and in the store room, for the line or for one serial or date of it.
 * The line follows its serials and dates as long as it is what they hold, and never falls below them. Who counts by date what he had counted
 * without begins anew with the first date.
 */
import { sumOf } from '../../../base/arrays.ts';
import { getDateMonth } from '../../../base/dates.ts';
import type { QuantityKind } from '../../../core/utils/units.ts';
import { isInWholePacks, isNotTooMuch } from '../../../documents/itemChecks.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { DistributionEntries, FoundCount } from '../lines.ts';
import { dateBatch, datesWanted } from '../sources/foundBefore.ts';
import type { Entry } from './lineEntry.ts';
import { isForSale, notOnlyPromoted } from './quantityChecks.ts';

export type FoundUse = 'ShelfQty' | 'StoreQty';
const USES = ['ShelfQty', 'StoreQty'] as const satisfies FoundUse[];

export interface FoundEntry extends Entry {
  use: FoundUse;
  /** One serial or date. Without it the entry is about the line. */
  count?: FoundCount | undefined;
  /** The quantity of the line is settled: its serials are still to be told. */
  isSettled?: boolean;
}
type FoundCheck = Check<FoundEntry>;

const isWholeOf = (kind: QuantityKind): FoundCheck => isInWholePacks(kind);

const isShown: FoundCheck = ({ line }) => (line.ViewInSales ? undefined : { message: 'CantReturnItem' });

/** No more serials are told than the line has, where its quantity is settled. */
const isWanted: FoundCheck = ({ line, count, isSettled, use, value }) => {
  const more = value - (count?.[use] ?? 0);
  return isSettled && more > 0 && line.Distribution[`Selected${use}`] + more > line.Distribution[use]
    ? { message: 'SelectedQtyExceedRequired' }
    : undefined;
};

/** What is told by serial or date is there. */
const isAsMuchAsTold: FoundCheck = ({ app, line, use, value }) => {
  const told = line.Distribution[`Selected${use}`];
  return value < told
    ? { message: 'FoundQtyBelowTold', params: [app.utils.unitText(line, told)] }
    : undefined;
};

const checks = {
  line: [notOnlyPromoted, isForSale, isWholeOf('Distribution'), isNotTooMuch, isAsMuchAsTold],
  serial: [isShown, isWholeOf('Sell'), isNotTooMuch, isWanted],
  date: [isWholeOf('Sell'), isNotTooMuch],
} as const satisfies Record<string, readonly FoundCheck[]>;

export async function enterFoundQuantity(entry: FoundEntry, asker: Asker<FoundEntry>): Promise<boolean> {
  const { count, line, use, value, voucher } = entry;
  const kind = !count ? 'line' : count.isDated ? 'date' : 'serial';
  if (!(await agree<FoundEntry>(checks[kind], entry, asker))) return false;
  if (!count) voucher.enter(line, 'Distribution', { [use]: value, IsExist: 1 });
  else {
    const isMarked = count.isDated && value > 0;
    tell(entry, replace(line.Distribution.counts, count, { ...count, [use]: value }), isMarked);
  }
  return true;
}

/** A date goes as a whole; a serial stays where it was found in the other place as well. */
export function removeFound(entry: FoundEntry): void {
  const { count, line, use } = entry;
  if (!count) return;
  const other = use === 'ShelfQty' ? 'StoreQty' : 'ShelfQty';
  const left = !count.isDated && count[other] > 0 ? { ...count, [use]: 0 } : undefined;
  tell(entry, replace(line.Distribution.counts, count, left));
}

const replace = (counts: readonly FoundCount[], old: FoundCount, now: FoundCount | undefined): FoundCount[] =>
  counts.flatMap((count) => (count === old ? (now ?? []) : count));

function tell(
  { isSettled, line, voucher }: FoundEntry,
  counts: readonly FoundCount[],
  isThere = false,
): void {
  const { Distribution } = line;
  const quantities = USES.map((use) => {
    const before = Distribution[use];
    const told = sumOf(counts, (count) => count[use]);
    const toldBefore = Distribution[`Selected${use}`];
    const follows =
      before === toldBefore || (voucher.header.DistItemIsBatch === 1 && toldBefore === 0 && told > 0);
    return [use, isSettled ? before : follows ? told : Math.max(before, told)];
  });
  voucher.enter(line, 'Distribution', {
    ...(Object.fromEntries(quantities) as Pick<DistributionEntries, FoundUse>),
    ...(isThere && { IsExist: 1 }),
    counts,
  });
}

// What is new ---------------------------------------------------------------------------------------------------------

export interface FoundSerial extends Omit<FoundEntry, 'value' | 'count'> {
  serial: string;
}

const isOther: Check<FoundSerial> = ({ line, serial, voucher }) =>
  line.Distribution.counts.some(({ ItemBatch }) => ItemBatch === serial) ||
  voucher.vanSerials.get(line.ItemID)?.has(serial)
    ? { message: 'ItemBatchExists', params: [serial] }
    : undefined;

/** The company may say how serials of an item look: they are numbers then, whatever zeros lead them. */
const isWellWritten: Check<FoundSerial> = ({ line, serial, voucher }) => {
  const formats = voucher.serialFormats.get(line.ItemID) ?? [];
  const number = /^\d+$/.test(serial) ? serial.replace(/^0+(?=\d)/, '') : undefined;
  const isRight = number !== undefined && formats.some((format) => format.test(number));
  return formats.length === 0 || isRight ? undefined : { message: 'InvalidSerialFormat', params: [serial] };
};

const isStillToTell: Check<FoundSerial> = ({ isSettled, line, use }) =>
  isSettled && line.Distribution[`Selected${use}`] >= line.Distribution[use]
    ? { message: 'SelectedQtyExceedRequired' }
    : undefined;

export async function findShopSerial(found: FoundSerial, asker: Asker<FoundSerial>): Promise<boolean> {
  const read = { ...found, serial: found.serial.trim() };
  if (!read.serial || !(await agree([isOther, isWellWritten, isStillToTell], read, asker))) return false;
  const count = { ItemBatch: read.serial, isDated: false, ShelfQty: 0, StoreQty: 0, [read.use]: 1 };
  tell({ ...read, value: 1 }, [...read.line.Distribution.counts, count], true);
  return true;
}

export interface FoundDate extends Omit<Entry, 'value'> {
  date: Date;
}

const MOST_DATES = 5;

/** A date of the last time of which nothing was found now: it makes room for another one. */
const spareDate = ({ line, voucher }: FoundDate): FoundCount | undefined => {
  const known = new Set(voucher.foundBefore.get(line.ItemID)?.map(({ ItemBatch }) => ItemBatch));
  return line.Distribution.counts.findLast(
    ({ ItemBatch, ShelfQty, StoreQty }) => ShelfQty + StoreQty === 0 && known.has(ItemBatch),
  );
};

const mostDates = ({ app }: FoundDate): number => Math.max(...datesWanted(app, MOST_DATES));
const isFull = (found: FoundDate): boolean => found.line.Distribution.counts.length >= mostDates(found);

const hasRoom: Check<FoundDate> = (found) =>
  isFull(found) && !spareDate(found)
    ? { message: 'DistributionBatchOverLimit', params: [mostDates(found)] }
    : undefined;

/** Where months are told, the company may still know one by another of its days. */
const isNewDate: Check<FoundDate> = ({ date, line, voucher: { terms } }) => {
  const shown = (batch: string) => batch.slice(terms.findsMonths ? 3 : 0, 10);
  return line.Distribution.counts.some(({ ItemBatch }) => shown(ItemBatch) === shown(dateBatch(date)))
    ? { message: 'BatchExists' }
    : undefined;
};

/** Adds a date to an item. Its quantities are typed afterwards. */
export async function findDate(found: FoundDate, asker: Asker<FoundDate>): Promise<boolean> {
  const { line, voucher } = found;
  const date = voucher.terms.findsMonths ? getDateMonth(found.date) : found.date;
  if (!(await agree([hasRoom, isNewDate], { ...found, date }, asker))) return false;
  const count = { ItemBatch: dateBatch(date), isDated: true, ShelfQty: 0, StoreQty: 0 };
  const spare = isFull(found) ? spareDate(found) : undefined;
  const others = line.Distribution.counts.filter((one) => one !== spare);
  voucher.enter(line, 'Distribution', { counts: [...others, count] });
  return true;
}

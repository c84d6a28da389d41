/**
 * Dates travel as 17-digit texts of local time (year to milliseconds), which order like the times they stand for.
 * Their first eight digits are the day.
 */
const pad = (value: number, digits = 2): string => String(value).padStart(digits, '0');

/** What labels and comparisons take: a date, its 17-digit text, or nothing. */
export type Moment = Date | string | null | undefined;

export const toTolkaString = (date: Date): string =>
  toDateTolkaString(date) +
  pad(date.getHours()) +
  pad(date.getMinutes()) +
  pad(date.getSeconds()) +
  pad(date.getMilliseconds(), 3);

export const toDateTolkaString = (date: Date): string =>
  pad(date.getFullYear(), 4) + pad(date.getMonth() + 1) + pad(date.getDate());

/** A day as the number yyyyMMdd, as the company's plans name it. */
export const dayNumber = (date: Date): number => Number(toDateTolkaString(date));

/** The date of a 17-digit text; none for any other text, nor for a day that no calendar has. A date stays itself. */
export function toTolkaDate(moment: Moment): Date | undefined {
  if (moment instanceof Date) return moment;
  if (!moment || !/^\d{17}$/.test(moment)) return undefined;
  const part = (from: number, to: number): number => Number(moment.slice(from, to));
  const [year, month, day] = [part(0, 4), part(4, 6), part(6, 8)];
  const date = new Date(year, month - 1, day, part(8, 10), part(10, 12), part(12, 14), part(14, 17));
  return date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day
    ? date
    : undefined;
}

// Days -------------------------------------------------------------------------------------------------------------

/** The same day at 00:00. */
export const toToday = (date: Date): Date => new Date(date.getFullYear(), date.getMonth(), date.getDate());

/** The last moment of the same day: as a text, no moment of that day lies behind it. */
export const getEndOfDayDate = (date: Date): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate(), 23, 59, 59, 999);

/** The same time of day, so many days later. Days are counted on the calendar: some have 23 or 25 hours. */
export function addDays(date: Date, days: number): Date {
  const later = new Date(date);
  later.setDate(later.getDate() + days);
  return later;
}

/** The same day of another month, or its last one where it is shorter: a month after 31 January it is 28 February. */
export function addMonths(date: Date, months: number): Date {
  const later = new Date(date);
  later.setDate(1);
  later.setMonth(later.getMonth() + months);
  const lastDay = new Date(later.getFullYear(), later.getMonth() + 1, 0).getDate();
  later.setDate(Math.min(date.getDate(), lastDay));
  return later;
}

/** The calendar days from the earlier date to the later one; negative when they stand the other way round. */
export const diffDays = (later: Date, earlier: Date): number =>
  (Date.UTC(later.getFullYear(), later.getMonth(), later.getDate()) -
    Date.UTC(earlier.getFullYear(), earlier.getMonth(), earlier.getDate())) /
  86_400_000;

/** The minutes between two looks at a clock without seconds; negative where it was set back. */
export function diffMinutes(later: Moment, earlier: Moment): number {
  const minute = (moment: Moment) => Math.floor(Number(toTolkaDate(moment)) / 60_000);
  return minute(later) - minute(earlier);
}

/**
 * Whether the time of day lies in a window, its first and last second included. A window that ends before it begins goes
 * on after midnight; without a bound it is open on that side.
 */
export function TimeBetween(moment: Date, start: Moment, end: Moment): boolean {
  const now = timeOfDay(moment);
  const [from, to] = [start ? timeOfDay(start) : '000000', end ? timeOfDay(end) : '235959'];
  return from <= to ? now >= from && now <= to : now >= from || now <= to;
}

const timeOfDay = (moment: Date | string): string =>
  (moment instanceof Date ? toTolkaString(moment) : moment).slice(8, 14);

export const getDateYear = (date: Date): Date => new Date(date.getFullYear(), 0, 1);

export const getDateHour = (date: Date): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate(), date.getHours());

export const getDateMonth = (date: Date): Date => new Date(date.getFullYear(), date.getMonth(), 1);

/** The first day of the week; weeks begin on the given weekday, 0 for Sunday. */
export const getDateWeek = (date: Date, startingDay = 0): Date =>
  addDays(toToday(date), -((date.getDay() - startingDay + 7) % 7));

// Texts for people and for others' systems -------------------------------------------------------------------------

// Slashes and colons keep the parts in their order inside Arabic text, hyphens do not.

export function toYMDString(moment: Moment): string {
  const date = toTolkaDate(moment);
  return date ? `${pad(date.getFullYear(), 4)}/${pad(date.getMonth() + 1)}/${pad(date.getDate())}` : '';
}

export function toDMYString(moment: Moment): string {
  const date = toTolkaDate(moment);
  return date ? `${pad(date.getDate())}/${pad(date.getMonth() + 1)}/${pad(date.getFullYear(), 4)}` : '';
}

export function toYMDHMSString(moment: Moment): string {
  const date = toTolkaDate(moment);
  return date
    ? `${toYMDString(date)} ${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`
    : '';
}

/** The form that SQL servers read alike in every language setting. */
export function toSqlDateFormat(moment: Moment): string {
  const date = toTolkaDate(moment);
  return date ? `${toWinDateFormat(date, 'yyyy-MM-ddTHH:mm:ss')}.${pad(date.getMilliseconds(), 3)}` : '';
}

/** A count of seconds as "i:s" (minutes and seconds, two digits each) or as "s" (seconds alone). */
export function toTimeFormat(seconds: number, pattern: string): string {
  const whole = Math.max(0, Math.trunc(seconds));
  if (!pattern.includes('i')) return pattern.replace('s', String(whole));
  return pattern.replace('i', pad(Math.trunc(whole / 60))).replace('s', pad(whole % 60));
}

/** A date in a pattern such as `d/M/yyyy h:mm tt`. */
export const getDateFormat = (date: Date, pattern: string): string =>
  fillPattern(pattern, date, {
    yy: pad(date.getFullYear() % 100),
    hours: ['hh', 'h', 'HH', 'H'],
    HH: String(date.getHours()),
    t: date.getHours() < 12 ? 'AM' : 'PM',
  });

/** The date patterns of e-invoices and their QR codes. */
export const toWinDateFormat = (date: Date, pattern: string): string =>
  fillPattern(pattern, date, {
    yy: String(date.getFullYear() % 100),
    hours: ['HH', 'H', 'hh', 'h'],
    HH: pad(date.getHours()),
    t: date.getHours() < 12 ? 'A' : 'P',
  });

interface Dialect {
  yy: string;
  hours: ('hh' | 'h' | 'HH' | 'H')[];
  HH: string;
  t: string;
}

/**
 * The patterns were made for a writer that takes one token after the other and replaces its first occurrence only; what
 * they give relies on that.
 */
function fillPattern(pattern: string, date: Date, { yy, hours, HH, t }: Dialect): string {
  const hour12 = date.getHours() % 12 || 12;
  const values = {
    yyyy: pad(date.getFullYear(), 4),
    yy,
    MM: pad(date.getMonth() + 1),
    M: String(date.getMonth() + 1),
    dd: pad(date.getDate()),
    d: String(date.getDate()),
    hh: pad(hour12),
    h: String(hour12),
    HH,
    H: String(date.getHours()),
    mm: pad(date.getMinutes()),
    m: String(date.getMinutes()),
    ss: pad(date.getSeconds()),
    s: String(date.getSeconds()),
    tt: date.getHours() < 12 ? 'AM' : 'PM',
    t,
  };
  const order = ['yyyy', 'yy', 'MM', 'M', 'dd', 'd', ...hours, 'mm', 'm', 'ss', 's', 'tt', 't'] as const;
  return order.reduce((text, token) => text.replace(token, values[token]), pattern);
}

/** How long ago something was, in the five steps that labels tell apart. */
export const AGE = { now: 1, today: 2, yesterday: 3, thisWeek: 4, date: 5 } as const;
export type Age = (typeof AGE)[keyof typeof AGE];

export function ageOf(moment: Date, now: Date): Age {
  const days = diffDays(now, moment);
  if (days < 0 || days > 7) return AGE.date;
  if (days > 1) return AGE.thisWeek;
  if (days === 1) return AGE.yesterday;
  const sameMinute = moment.getHours() === now.getHours() && moment.getMinutes() === now.getMinutes();
  return sameMinute ? AGE.now : AGE.today;
}

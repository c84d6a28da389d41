/** How values are written on paper, as the company's designers say it. */
import { toWinDateFormat } from '../../base/dates.ts';
import { formatNumber } from '../../core/utils/numbers.ts';

const DATE_TIME = 'd/m/Y g:i A';
const SORTABLE = 'yyyy-MM-dd HH:mm:ss';
const DATES = ['Y-m-d', 'd-m-Y', 'Y/m/d', 'd/m/Y'];
const DATE_PATTERNS = [...DATES, ...DATES.map((date) => `${date} g:i A`), SORTABLE];

/** Formats whose name is a letter. Those that are not here write a value as it is. */
const NAMED: Record<string, string> = {
  d: 'd/m/Y',
  m: 'd/m/Y',
  y: 'd/m/Y',
  t: DATE_TIME,
  s: SORTABLE,
  u: SORTABLE,
  o: SORTABLE,
  n: '#,##0',
  c: '#,##0',
  f: '0',
  p: '#,##0.00%',
};

/**
 * Turns a format of the designers, such as `{0:N2}`, `#,##0.00 "SAR"` or `dd/MM/yyyy`, into what the functions below read: a number
 * without its surroundings, one of the date patterns, or nothing.
 */
export function getValidStringFormat(format: string): string {
  const placed = /\{0(?:,[^:}]*)?(?::([^}]*))?\}/.exec(format);
  const [pattern = ''] = (placed ? (placed[1] ?? '') : format).replace(/"[^"]*"|'[^']*'|\\./g, '').split(';'); // behind it stands how negative numbers look
  if (DATE_PATTERNS.includes(pattern)) return pattern;
  const named = /^([a-z])(\d*)$/i.exec(pattern.trim());
  if (named) return namedFormat(named[1]!.toLowerCase(), named[2]!);
  const number = NUMBER.exec(pattern);
  if (number) return pattern.includes('%') ? pattern : number[0];
  return /[ymdh]/i.test(pattern) ? datePattern(pattern) : '';
}

const NUMBER = /[#0][#0,]*(?:\.([#0]+))?/;

/** Such as N2: the number tells the decimals. */
function namedFormat(letter: string, digits: string): string {
  const pattern = NAMED[letter] ?? '';
  if (!digits) return pattern;
  if (!'ncfp'.includes(letter)) return '';
  const decimals = '0'.repeat(Math.min(Number(digits), 9));
  if (letter === 'p') return decimals ? `#,##0.${decimals}%` : '#,##0%';
  // A number without a point has the decimals of the company's money. What is to have none, such as a count, is written as it is.
  return decimals && `${pattern}.${decimals}`;
}

function datePattern(pattern: string): string {
  const separator = pattern.includes('-') ? '-' : '/';
  const [year, day] = [pattern.search(/y/i), pattern.search(/d/i)];
  const parts = year >= 0 && year < day ? ['Y', 'm', 'd'] : ['d', 'm', 'Y'];
  return parts.join(separator) + (/h/i.test(pattern) ? ' g:i A' : '');
}

/** Any other pattern than those above gives the date with its time. */
export function getDateFormat(date: Date, pattern: string): string {
  if (pattern === SORTABLE) return toWinDateFormat(date, pattern);
  const two = (part: number) => String(part).padStart(2, '0');
  const parts: Record<string, string> = {
    Y: String(date.getFullYear()).padStart(4, '0'),
    m: two(date.getMonth() + 1),
    d: two(date.getDate()),
    g: String(date.getHours() % 12 || 12),
    i: two(date.getMinutes()),
    A: date.getHours() < 12 ? 'AM' : 'PM',
  };
  return (DATE_PATTERNS.includes(pattern) ? pattern : DATE_TIME).replace(
    /[YmdgiA]/g,
    (letter) => parts[letter]!,
  );
}

/** Decimals are as many as stand behind the point of the pattern; without a point those of the company's money. */
export function getNumberFormat(value: number, pattern: string, moneyDecimals: number): string {
  if (!pattern.includes('%'))
    return formatNumber(value, /\.(.+)/.exec(pattern)?.[1]?.length ?? moneyDecimals);
  const decimals = NUMBER.exec(pattern)?.[1]?.length ?? 0;
  const share = formatNumber(value * 100, decimals, pattern.includes(',') ? ',' : '');
  return pattern.replace(NUMBER, share);
}

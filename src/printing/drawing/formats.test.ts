/*
 * Sends formats as designers write them through `getValidStringFormat` and hands the result to the
 * number or date writer, so a row checks both steps at once. The last table holds formats that the
 * first step turns into nothing.
 */
import { expect, test } from 'vitest';
import { getDateFormat, getNumberFormat, getValidStringFormat } from './formats.ts';

test.each([
  ['#,##0.00', '1,234.50'],
  ['0.00', '1,234.50'],
  ['{0:N2}', '1,234.50'],
  ['Total {0:#,##0.0} SAR', '1,234.5'],
  ['#,##0.00 "SAR";(#,##0.00)', '1,234.50'],
  ['n1', '1,234.5'],
  ['C', '1,234.500'],
  ['#,##0', '1,234.500'],
  ['0.0%', '123450.0%'],
  ['#,##0 %', '123,450 %'],
  ['P1', '123,450.0%'],
])('the number format %s writes %s', (format, text) => {
  // The money has 3 decimals here, so `C`, with neither a point nor a percent sign, gives
  // `1,234.500`.
  expect(getNumberFormat(1234.5, getValidStringFormat(format), 3)).toBe(text);
});

test.each([
  ['dd/MM/yyyy', '30/07/2025'],
  ['{0:yyyy-MM-dd}', '2025-07-30'],
  ['dd-MMM-yy hh:mm tt', '30-07-2025 2:05 PM'],
  ['yyyy-MM-dd HH:mm:ss', '2025-07-30 14:05:09'],
  ['Y/m/d g:i A', '2025/07/30 2:05 PM'],
  ['d', '30/07/2025'],
  ['{0:g}', '30/07/2025 2:05 PM'],
  ['0.00', '30/07/2025 2:05 PM'],
])('the date format %s writes %s', (format, text) => {
  // Months count from 0: 6 is July.
  expect(getDateFormat(new Date(2025, 6, 30, 14, 5, 9), getValidStringFormat(format))).toBe(text);
});

test.each(['', '{0}', 'G', 'N0', 'D5', '@', '"text"'])('the format %j writes a value as it is', (format) => {
  expect(getValidStringFormat(format)).toBe('');
});

/*
 * Checks how a template becomes a payload: as text, as text with a length before each value, and
 * as base64 of bytes. The table covers the text forms and templates without a field, which give
 * null; the tests after it decode the bytes again.
 */
import { expect, test } from 'vitest';
import { qrPayload } from './qrPayload.ts';

const TEXT = 2;
const TEXT_WITH_LENGTHS = 3;
const BYTES = 1;

/**
 * The tax is a string, so the format 0.00 leaves it at 7.5, while the net value is a number and
 * becomes 1,234.50.
 */
const record = {
  CompanyDescLan1: 'مياه',
  CompanyVatNumber: '300000000000003',
  VoucherDate: new Date(2026, 2, 2, 8, 5, 9),
  VoucherNetValue: 1234.5,
  VoucherTotalTax: '7.5',
  VoucherNote: null,
};

test.each([
  ['VAT {CompanyVatNumber}, {VoucherNetValue:0.00}', TEXT, 0, 'VAT 300000000000003, 1,234.50'],
  ['{VoucherNetValue:0} {VoucherNetValue} {VoucherTotalTax:0.00}', TEXT, 0, '1,235 1234.5 7.5'],
  ['{VoucherDate:yyyy-MM-ddTHH:mm:ss}', TEXT, 0, '2026-03-02T08:05:09'],
  ['{CompanyVatNumber}', TEXT_WITH_LENGTHS, 3, '015300000000000003'],
  ['{CompanyDescLan1}{VoucherNote}{Unknown}', TEXT_WITH_LENGTHS, 0, '4مياه00'],
  ['a plain text', TEXT, 0, null],
  ['', BYTES, 0, null],
])('%s in form %i', (template, form, padding, payload) => {
  expect(qrPayload(template, record, form, padding)).toBe(payload);
});

test('as bytes each value has its tag and its length in front', () => {
  // The space between the fields is dropped, as only tokens become bytes.
  const payload = qrPayload('{1}{CompanyDescLan1} {2}{CompanyVatNumber}', record, BYTES, 0)!;
  const bytes = Uint8Array.from(atob(payload), (one) => one.charCodeAt(0));
  const utf8 = new TextEncoder();
  const [name, number] = [utf8.encode(record.CompanyDescLan1), utf8.encode(record.CompanyVatNumber)];
  expect([...bytes]).toEqual([1, 8, ...name, 2, 15, ...number]);
});

test('a value that is too long for its length ends with a whole letter, and the next one can be read', () => {
  const payload = qrPayload(
    '{1}{VoucherNote}{2}{Vat}',
    { VoucherNote: 'م'.repeat(200), Vat: '30' },
    BYTES,
    0,
  )!;
  // 200 letters of two bytes each make 400; 254 is the most that fits into 255 without cutting a
  // letter.
  const bytes = [...atob(payload)].map((one) => one.charCodeAt(0));
  expect([bytes.slice(0, 2), bytes.slice(-4)]).toEqual([
    [1, 254],
    [2, 2, 51, 48],
  ]);
});

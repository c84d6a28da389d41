/**
 * What the QR code of a paper says: the company's template, filled with the fields of a record. `{VoucherNetValue:0.00}` stands for a field
 * and how it is written.
 */
import { toTolkaString, toWinDateFormat } from '../../base/dates.ts';
import { base64Of } from '../../base/encodings.ts';
import { formatNumber } from './numbers.ts';

/** The values of `QRCodeValue` with which it is a text, and one that says how long each value is. Any other one makes bytes. */
const TEXT = 2;
const TEXT_WITH_LENGTHS = 3;

const TOKEN = /\{(?!\})([^}:]*)(?::([^}]*))?\}/g;

type Fields = Readonly<Record<string, unknown>>;

/** Nothing where the template names no field. */
export function qrPayload(template: string, fields: Fields, form: number, padding: number): string | null {
  const tokens = [...template.matchAll(TOKEN)];
  if (tokens.length === 0) return null;
  if (form !== TEXT && form !== TEXT_WITH_LENGTHS) {
    return base64Of(Uint8Array.from(tokens.flatMap(([, name, format]) => bytesOf(fields, name!, format))));
  }
  return template.replace(TOKEN, (_, name: string, format?: string) => {
    const text = textOf(fields[name], format);
    return form === TEXT ? text : String(text.length).padStart(padding, '0') + text;
  });
}

/** A number is a tag; the value of a field follows its length, for which there is one byte: what is longer ends with a whole letter. */
function bytesOf(fields: Fields, name: string, format: string | undefined): number[] {
  if (/^\d+$/.test(name)) return [Number(name)];
  const bytes = new Uint8Array(255);
  const { written } = new TextEncoder().encodeInto(textOf(fields[name], format), bytes);
  return [written, ...bytes.subarray(0, written)];
}

function textOf(value: unknown, format: string | undefined): string {
  if (value === null || value === undefined) return '';
  if (value instanceof Date) return format ? toWinDateFormat(value, format) : toTolkaString(value);
  if (typeof value !== 'number' || !format) return String(value);
  const [, decimals = ''] = /\.(.*)/.exec(format) ?? [];
  return formatNumber(value, decimals.length);
}

/** A record with what others know besides: what it says itself stays, and the first goes before the next. */
export function filledFrom<Own extends Fields>(
  record: Own,
  ...others: Fields[]
): Own & Record<string, unknown> {
  const filled: Record<string, unknown> = { ...record };
  for (const other of others) {
    for (const [name, value] of Object.entries(other)) filled[name] ||= value;
  }
  return filled as Own & Record<string, unknown>;
}

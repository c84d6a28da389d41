/** What the company sets: texts with a type, which says what they are read as, and colours that its data name by codes. */
import type { App } from '../../app.ts';
import type { Setting } from '../../data/tables/settings.ts';

export type ServerValue = string | number | undefined;

/** The value of a setting as its type reads it. */
export function typedValue({ Value, ValueType }: Pick<Setting, 'Value' | 'ValueType'>): ServerValue {
  switch (ValueType) {
    case 'int':
      return Number.parseInt(Value, 10);
    case 'decimal':
      return Number.parseFloat(Value);
    case 'time':
      return secondsOfDay(Value);
    default:
      return Value;
  }
}

/** The seconds of `1900-01-01T08:30:15`: only the time of day counts. */
const secondsOfDay = (text: string): number =>
  Number(text.slice(11, 13)) * 3600 + Number(text.slice(14, 16)) * 60 + Number(text.slice(17, 19));

/**
 * Answers a value in the form of the caller's default, which tells what he calculates with. A number that the company has stored
 * as text, or the other way round, is answered in the caller's form: else "5" + 1 would be 51.
 */
export function inFormOf(value: ServerValue, otherwise: ServerValue): ServerValue {
  if (typeof otherwise === 'number' && typeof value === 'string') return Number.parseFloat(value);
  if (typeof otherwise === 'string' && typeof value === 'number') return String(value);
  return value;
}

// Colours -------------------------------------------------------------------------------------------------------------

/** The colours that screens give to the entries of a list; notes store them by their place, from 1. */
// biome-ignore format: a row for each dozen or so
export const backgroundColorList: readonly string[] = [
  '0084ff', '44bec7', 'fbaf5d', 'f68e56', 'fa3c4c', '6699cc', '3cb878', 'f26c4f', 'a864a8',
  '605ca8', '00bff3', '7cc576', 'd4a88c', 'f26d7d', 'a695c7', 'FFA07A', 'FA8072', 'E9967A',
  'F08080', 'CD5C5C', 'DC143C', 'B22222', '008080', '8B0000', '0000FF', '000080', '800080',
];

/** The colour of a code: a place in the list above, or the colour's own digits. Nothing else gets into a style. */
export function getHexColor(code: string | number | null | undefined): string {
  const text = String(code ?? '').replace('#', '');
  if (/^(?:[\da-f]{3}|[\da-f]{6})$/i.test(text)) return `#${text}`;
  const color = backgroundColorList[Number(text) - 1];
  return color ? `#${color}` : '';
}

/** The app's main colour until the company sends colours of its own. */
export function mainColorOf({ core }: App): string {
  switch (core.hhType) {
    case 'KyMerchandising':
      return '#689f39';
    case 'KySupervisor':
    case 'KyAC':
      return '#20272B';
    case 'TolkaPlus':
    case 'KyStore':
      return '#475993';
    default:
      return core.deviceType === 'Desktop' ? '#009688' : '#3498DB';
  }
}

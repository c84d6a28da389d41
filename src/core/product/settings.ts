/** The company's settings: texts with a type, which says what they are read as. */
import type { Setting } from '../../data/tables/settings.ts';

export type ServerValue = string | number | undefined;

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

/** Of `1900-01-01T08:30:15`; only the time of day counts. */
const secondsOfDay = (text: string): number =>
  Number(text.slice(11, 13)) * 3600 + Number(text.slice(14, 16)) * 60 + Number(text.slice(17, 19));

/**
 * The caller's default tells what he calculates with. A number that the company has stored as text, or the other way
 * round, is answered in the caller's form: else "5" + 1 would be 51.
 */
export function inFormOf(value: ServerValue, otherwise: ServerValue): ServerValue {
  if (typeof otherwise === 'number' && typeof value === 'string') return Number.parseFloat(value);
  if (typeof otherwise === 'string' && typeof value === 'number') return String(value);
  return value;
}

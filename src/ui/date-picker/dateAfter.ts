/**
 * The date that a key of the calendar leads to. Keys have two parts: "Month_Up" is a month later, "m_5" the same day in
 * May. A day that the month lacks becomes its last one. The time of day stays.
 */
import { addDays, addMonths } from '../../base/dates.ts';

export function dateAfter(key: string, date: Date, now: Date): Date | undefined {
  const [part, what] = key.split('_');
  const step = { Up: 1, Down: -1 }[what ?? ''] ?? 0;
  const wanted = Number(what);
  switch (part) {
    case 'Today':
      return now;
    case 'Day':
      return addDays(date, step);
    case 'Month':
      return addMonths(date, step);
    case 'Year':
      return addMonths(date, 12 * step);
    case 'd':
      return addDays(date, wanted - date.getDate());
    case 'm':
      return addMonths(date, wanted - 1 - date.getMonth());
    case 'y':
      return addMonths(date, 12 * (wanted - date.getFullYear()));
    default:
      return undefined;
  }
}

/** Names of days and months in the user's language, and on which day his week begins. */
import type { App } from '../../app.ts';
import type { Language } from '../../core/locale/Locale.ts';

/** English dates are written with the day first, as everywhere in the app. */
const LOCALES: Record<Language, string> = { en: 'en-GB', ar: 'ar', fr: 'fr' };

/** Where the company says nothing: Sunday, and in French Monday. */
const FIRST_WEEKDAY: Record<Language, number> = { en: 0, ar: 0, fr: 1 };

const formats = new Map<string, Intl.DateTimeFormat>();

export function dateText({ core }: App, date: Date, parts: Intl.DateTimeFormatOptions): string {
  const id = core.LangCode + JSON.stringify(parts);
  const format =
    formats.get(id) ??
    new Intl.DateTimeFormat(LOCALES[core.LangCode], {
      numberingSystem: 'latn',
      calendar: 'gregory',
      ...parts,
    });
  formats.set(id, format);
  return format.format(date);
}

export const firstWeekday = ({ core, tolka }: App): number =>
  tolka.getSetting('StartingDayOfWeek', FIRST_WEEKDAY[core.LangCode]);

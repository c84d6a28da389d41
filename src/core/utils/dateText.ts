import type { Language } from '../locale/Locale.ts';

/** The locales of the languages. Of the English ones it is that which writes the day first, as everywhere in the app. */
const LOCALES: Record<Language, string> = { en: 'en-GB', ar: 'ar', fr: 'fr' };

const formats = new Map<string, Intl.DateTimeFormat>();

/** Parts of a date in words. */
export function dateText(language: Language, date: Date, parts: Intl.DateTimeFormatOptions): string {
  const id = language + JSON.stringify(parts);
  const format =
    formats.get(id) ??
    new Intl.DateTimeFormat(LOCALES[language], {
      numberingSystem: 'latn',
      calendar: 'gregory',
      ...parts,
    });
  formats.set(id, format);
  return format.format(date);
}

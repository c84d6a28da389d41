import type { App } from '../../app.ts';
import type { Language } from '../../core/locale/Locale.ts';

/** The locales of the languages. Of the English ones it is that which writes the day first, as everywhere in the app. */
const LOCALES: Record<Language, string> = { en: 'en-GB', ar: 'ar', fr: 'fr' };

const formats = new Map<string, Intl.DateTimeFormat>();

/** Parts of a date in words, such as its weekday and the name of its month. */
export function dateText({ core }: Pick<App, 'core'>, date: Date, parts: Intl.DateTimeFormatOptions): string {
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

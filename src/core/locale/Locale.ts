/** The user's language: its texts, its columns of master data and its direction. */
import type { App } from '../../app.ts';
import { resolveVariant, sharedText, type Text, type Translations } from '../../base/translations.ts';

export type Language = 'en' | 'ar' | 'fr';
export type LangTag = 'Lan1' | 'Lan2' | 'Lan3';

export const LANGUAGES: Record<Language, { LangTag: LangTag; LangDir: 'LTR' | 'RTL'; index: 0 | 1 | 2 }> = {
  en: { LangTag: 'Lan1', LangDir: 'LTR', index: 0 },
  ar: { LangTag: 'Lan2', LangDir: 'RTL', index: 1 },
  fr: { LangTag: 'Lan3', LangDir: 'LTR', index: 2 },
};

/** What the device itself speaks, as far as the app does. */
export const deviceLanguage = (): Language | undefined =>
  (Object.keys(LANGUAGES) as Language[]).find((code) => navigator.language.startsWith(code));

/** Master data has a fourth language column that no language uses. */
export const LangList: Record<LangTag, Language> = { Lan1: 'en', Lan2: 'ar', Lan3: 'fr' };

export type MessageLan = Record<`message${LangTag | 'Lan4'}`, string>;

export class Locale {
  LangCode: Language;

  #app: App;

  constructor(app: App) {
    this.#app = app;
    const stored = app.data.settings.getSetting('lang', 'en');
    this.LangCode = stored in LANGUAGES ? (stored as Language) : 'en';
  }

  get LangTag(): LangTag {
    return LANGUAGES[this.LangCode].LangTag;
  }

  get LangDir(): 'LTR' | 'RTL' {
    return LANGUAGES[this.LangCode].LangDir;
  }

  changeLanguageTo(code: Language): void {
    const { core } = this.#app;
    this.LangCode = code;
    core.setSetting('lang', code);
    core.setSetting('langTag', this.LangTag);
    core.setSetting('dir', this.LangDir);
    // Views take their texts anew whenever they are drawn. Only texts that a screen has built itself are its own care.
    for (const screen of [...core.panels, ...core.modalPanels]) core.run(() => screen.changeLanguage?.());
    core.redraw();
  }

  /**
   * A text with its parameters in place. A name without a text is answered as it is: it may be a message that the
   * company service has written itself. The service breaks lines with `<br>`, the only markup that is understood.
   */
  getText(text: Text | string, params: readonly unknown[] = [], featureCode?: string): string {
    return inLines(this.#fill(this.findText(text, featureCode) ?? String(text), params));
  }

  /** What a message says to explain itself: `X.more`, or `X.offline` while the device has no network. */
  getMore(key: string, params: readonly unknown[] = []): string | undefined {
    const offline = this.#app.device.isOnline ? undefined : this.findText(`${key}.offline`);
    const text = offline ?? this.findText(`${key}.more`);
    return text && inLines(this.#fill(text, params));
  }

  /**
   * One message as the reason for another: its heading, and what it says to explain itself. A name without a text is no
   * reason, but a sentence that the company service has written itself.
   */
  getReason(key = '', params: readonly unknown[] = []): string | undefined {
    const known = this.findText(key);
    const heading = known ? this.#fill(known, params) : key.includes(' ') ? key : undefined;
    return heading && [heading.replace(/\.?$/, '.'), this.getMore(key, params)].filter(Boolean).join(' ');
  }

  /** A message in every language column, for records that others read in theirs. */
  getFormatString(key: string, params: readonly unknown[] = []): MessageLan {
    const of = (language: Language) =>
      fillText(this.#translations(key)?.[LANGUAGES[language].index] ?? key, params, language);
    return { messageLan1: of('en'), messageLan2: of('ar'), messageLan3: of('fr'), messageLan4: of('en') };
  }

  findText(text: Text | string, featureCode?: string): string | undefined {
    const found = this.#translations(text, featureCode)?.[LANGUAGES[this.LangCode].index];
    // French puts a blank beside these signs, and no line may break there.
    return this.LangCode === 'fr' ? found?.replace(/(«) | (?=[?!:;»%])/g, '$1\u00a0') : found;
  }

  /** Puts the parameters in. In Arabic a number like "INV00007" would take the signs around it along, to its wrong side. */
  #fill(text: string, params: readonly unknown[]): string {
    const inOrder =
      this.LangDir === 'LTR'
        ? params
        : params.map((param) => (IS_FOREIGN.test(String(param)) ? `\u2068${param}\u2069` : param));
    return fillText(text, inOrder, this.LangCode);
  }

  #translations(text: Text | string, featureCode?: string): Translations | undefined {
    const entry = typeof text === 'string' ? sharedText(text) : text;
    const { hhType, customerId } = this.#app.core;
    return resolveVariant<Translations>(entry, { featureCode, hhType, customerId });
  }

  /** The value of a record's language column; another language's where this one is empty, so that no name is blank. */
  lan(record: object, field: string): string {
    const row = record as Record<string, unknown>;
    for (const tag of [this.LangTag, 'Lan1', 'Lan2', 'Lan3', 'Lan4']) {
      const value = row[field + tag];
      if (value !== null && value !== undefined && value !== '') return String(value);
    }
    return '';
  }
}

/** Matches what has letters, and none that are read from right to left. */
const IS_FOREIGN = /^[^\u0590-\u08ff]*[a-z][^\u0590-\u08ff]*$/i;

const inLines = (text: string): string => text.replace(/<br\s*\/?>/gi, '\n');

/** The place of the phrase that fits a count. */
const phraseFor: Record<Language, (count: number) => number> = {
  en: (count) => (count === 1 ? 0 : 1),
  fr: (count) => (Math.abs(count) < 2 ? 0 : 1),
  ar: (count) => {
    if (count === 1 || count === 2) return count - 1;
    const last = count % 100;
    if (last >= 3 && last <= 10) return 2;
    return last >= 11 ? 3 : 4;
  },
};

/**
 * Puts parameters into a text. `{0}` is the first one as it stands. `{0|1 point|# points}` is the phrase that fits it
 * as a count, which `#` stands for there. English and French have two phrases. Arabic has them for 1, 2, 3 to 10,
 * 11 to 99 and the rest; where the later ones are alike, the last given holds for all of them.
 */
export function fillText(text: string, params: readonly unknown[], language: Language): string {
  return text.replace(/\{(\d+)(?:\|([^}]*))?\}/g, (place, index: string, phrases?: string) => {
    if (!(Number(index) in params)) return place;
    const param = String(params[Number(index)]);
    if (phrases === undefined) return param;
    const choice = phrases.split('|');
    const phrase = choice[Math.min(phraseFor[language](asNumber(param)), choice.length - 1)]!;
    return phrase.replaceAll('#', () => param);
  });
}

/** Counts may come as the user reads them: "1,200", or "1 200,50" in French. */
const asNumber = (written: string): number =>
  Number(written.replace(/[,\u202f](?=\d{3})/g, '').replace(',', '.'));

/**
 * Puts parameters into a text. `{0}` is the first one as it stands. `{0|1 point|# points}` is the phrase that fits it
 * as a count, which `#` stands for there. English and French have two phrases. Arabic has them for 1, 2, 3 to 10,
 * 11 to 99 and the rest; where the later ones are alike, the last given holds for all of them.
 */
import type { Language } from './Locale.ts';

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

export function fill(text: string, params: readonly unknown[], language: Language): string {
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

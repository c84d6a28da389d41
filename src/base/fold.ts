/**
 * One form for what people write in many ways: "Café" and "cafe", "أمل" and "امل", "٢٣٧١" and "2371". Both sides of a
 * comparison pass through here, what was typed and what it is looked for in. Queries have the same function: `fold(name)`.
 */

/** Letters that stay as they are: most of a text, which is thus passed over at once. */
const FOLDED = /[^\n -~ابت-غف-نهوي]/gu;

/** Accents, vowel signs, what only shapes a text, and the hamza, which many leave out. */
const LEFT_OUT = /[\p{M}\p{Cf}ـء]/gu;

/** What Unicode holds for different letters, and people for the same. */
// biome-ignore format: a line for each script
const SAME: Record<string, string> = {
  ى: 'ي', ی: 'ي', ة: 'ه', ٱ: 'ا', ک: 'ك', '،': ',', '٫': '.',
  œ: 'oe', æ: 'ae', ß: 'ss', ø: 'o', ł: 'l', đ: 'd', ı: 'i', ς: 'σ',
  '’': "'", '‘': "'", '“': '"', '”': '"', '–': '-', '—': '-',
};

const ARABIC_DIGITS = /[٠-٩۰-۹]/g;

/** The digits of Arabic keyboards as those that are stored. All else stays: for passwords, codes and numbers. */
export const plainDigits = (typed: string): string =>
  typed.replace(ARABIC_DIGITS, (digit) => String(digit.charCodeAt(0) & 0xf));

const known = new Map<string, string>();

function foldCharacter(character: string): string {
  let folded = known.get(character);
  if (folded === undefined) {
    const plain = plainDigits(character.normalize('NFKD')).replace(LEFT_OUT, '').toLowerCase();
    folded = [...plain].map((part) => SAME[part] ?? part).join('');
    known.set(character, folded);
  }
  return folded;
}

/** Character by character: the folded text is that of its pieces, one after the other. */
export const fold = (text: string): string => text.toLowerCase().replace(FOLDED, foldCharacter);

/** Keys and characters: as keypads know them, and as scanners press them. */

const NAMED: Record<string, number> = { '.': 190, ',': 190, '٫': 190, '+': 107, '-': 109 };

/** The key code of a character. Digits have theirs wherever on the keyboard they stand, and in either script. */
export function keyCodeOf(character: string): number {
  const digit = '٠١٢٣٤٥٦٧٨٩'.indexOf(character);
  const plain = digit >= 0 ? String(digit) : character;
  return NAMED[plain] ?? plain.toUpperCase().charCodeAt(0);
}

/** The keys of the English keyboard that give neither letters nor digits: alone, and with shift. */
const SYMBOLS: Record<string, string> = {
  Minus: '-_',
  Equal: '=+',
  BracketLeft: '[{',
  BracketRight: ']}',
  Backslash: '\\|',
  Semicolon: ';:',
  Quote: '\'"',
  Backquote: '`~',
  Comma: ',<',
  Period: '.>',
  Slash: '/?',
  Space: '  ',
};

/** What the key at this place of an English keyboard gives, whatever the layout of this one is. */
export function characterOn(code: string, isShifted: boolean): string | undefined {
  const [, letter, digit] = /^Key(.)$|^(?:Digit|Numpad)(\d)$/.exec(code) ?? [];
  if (letter) return isShifted ? letter : letter.toLowerCase();
  if (digit) return isShifted && code.startsWith('Digit') ? ')!@#$%^&*('[Number(digit)] : digit;
  return SYMBOLS[code]?.[isShifted ? 1 : 0];
}

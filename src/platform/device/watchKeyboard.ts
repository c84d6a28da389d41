/**
 * What a keyboard tells the app. A scanner that acts as one types a whole code within a few milliseconds and then presses
 * the key that ends it. No hand is as fast, so that is how a scan is told from typing: it is taken back from the field
 * that it landed in, and never reaches an open keypad.
 */
import type { KeyboardListener } from './DeviceInfo.ts';

/** The time between keys below which a scanner has pressed them, in milliseconds. */
const SCAN_GAP = 50;
/** The fewest characters of a scan: two fingers can come down at once, three do not. */
const SHORTEST_SCAN = 3;

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Characters that follow each other so fast that they may turn out to be a scan. */
interface Burst {
  text: string;
  /** The text on the keyboard that scanners believe to be: under an Arabic layout their letters come out as others. */
  meant: string;
  /** Where the characters went, and what stood there before. */
  field: Field | undefined;
  value: string;
}

export function watchKeyboard(listener: KeyboardListener, around: HTMLElement | Window = window): void {
  const keyboard = new Keyboard(listener);
  // Before everything else in the app: the end of a scan must press no button and leave no field.
  around.addEventListener('keydown', (event) => keyboard.press(event as KeyboardEvent), { capture: true });
  around.addEventListener('keyup', (event) => keyboard.release(event as KeyboardEvent), { capture: true });
}

class Keyboard {
  #listener: KeyboardListener;
  #burst: Burst | undefined;
  #lastTime = Number.NEGATIVE_INFINITY;
  /** Characters for the app, held back until it is clear that a hand has typed them. */
  #waiting = '';
  #timer: ReturnType<typeof setTimeout> | undefined;
  #typed = '';
  /** The app has taken the latest characters, and Enter confirms them whatever has the focus. */
  #isTyping = false;
  /** The end key of a scan is still down, and its release belongs to the scan. */
  #endsScan = false;

  constructor(listener: KeyboardListener) {
    this.#listener = listener;
  }

  press(event: KeyboardEvent): void {
    if (event.isComposing || MODIFIERS.has(event.key)) return;
    const isCharacter = event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey;
    let field = fieldOf(event.target);
    if (field && this.#isAhead(event, isCharacter)) {
      field = undefined;
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    const isFast = !event.repeat && event.timeStamp - this.#lastTime < SCAN_GAP;
    const before = isFast ? this.#burst : undefined;
    this.#lastTime = event.timeStamp;
    this.#burst = undefined;
    const isEnd = event.keyCode === this.#listener.endKey();
    if (isEnd && before && this.#isScan(before)) {
      this.#endsScan = true;
      event.preventDefault();
      event.stopImmediatePropagation();
      this.#takeScan(before);
    } else if (isCharacter) {
      this.#type(event, field, before);
    } else {
      this.#letGo();
      this.#pressOther(event, field);
    }
  }

  release(event: KeyboardEvent): void {
    if (this.#endsScan) event.stopImmediatePropagation();
    this.#endsScan = false;
  }

  /** Whether a hand is so quick that a field still has the focus, and the key is meant for the keypad that is opening. */
  #isAhead({ key }: KeyboardEvent, isCharacter: boolean): boolean {
    const isMeant = isCharacter || (EDITS.test(key) && (this.#isTyping || this.#waiting !== ''));
    return isMeant && this.#listener.opensKeypad();
  }

  #isScan({ text, field }: Burst): boolean {
    return text.length >= SHORTEST_SCAN && (!field || this.#listener.takesScans());
  }

  #takeScan({ text, meant, field, value }: Burst): void {
    clearTimeout(this.#timer);
    this.#waiting = '';
    if (field) {
      field.value = value;
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }
    this.#listener.scan(/^[ -~]*$/.test(text) ? text : meant);
  }

  #type(event: KeyboardEvent, field: Field | undefined, before: Burst | undefined): void {
    if (!before) this.#letGo();
    const burst = before ?? { text: '', meant: '', field, value: field?.value ?? '' };
    burst.text += event.key;
    burst.meant += characterOn(event.code, event.shiftKey) ?? event.key;
    this.#burst = burst;
    if (field) return;
    this.#waiting += event.key;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#letGo(), SCAN_GAP);
  }

  /** What waits was typed by hand. */
  #letGo(): void {
    clearTimeout(this.#timer);
    const characters = this.#waiting;
    this.#waiting = '';
    for (const character of characters) {
      this.#typed += character;
      const isTaken = this.#listener.key(keyCodeOf(character), this.#typed);
      // The space bar presses what has the focus.
      this.#isTyping = isTaken && character !== ' ';
    }
  }

  #pressOther(event: KeyboardEvent, field: Field | undefined): void {
    const isTyping = this.#isTyping && EDITS.test(event.key);
    this.#isTyping = isTyping && event.key !== 'Enter';
    // Shortcuts of the browser and of the shell.
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const isOfField = field && !FUNCTION_KEY.test(event.key);
    if (isOfField || (!isTyping && isPressedButton(event))) return;
    if (event.key === 'Backspace') this.#typed = this.#typed.slice(0, -1);
    const isTaken = this.#listener.key(event.keyCode, this.#typed);
    if (event.key !== 'Enter') return;
    this.#typed = '';
    if (isTaken) event.preventDefault();
  }
}

/** What is done to typed characters. Without any, such a key may be the second end of a scan. */
const EDITS = /^(Enter|Backspace|Delete)$/;
/** Fields have no use for these. */
const FUNCTION_KEY = /^F\d+$/;
const MODIFIERS = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'CapsLock', 'NumLock']);

/** Fields that are typed into; a locked one leaves the keys to the app. */
function fieldOf(target: EventTarget | null): Field | undefined {
  const isField =
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLInputElement && !/^(button|checkbox|file|radio|range|submit)$/.test(target.type));
  return isField && !target.readOnly && !target.disabled ? target : undefined;
}

/** Enter presses the button that was reached with the keyboard, but not the one that a mouse has just clicked. */
const isPressedButton = ({ key, target }: KeyboardEvent): boolean =>
  key === 'Enter' && target instanceof Element && target.matches(':is(button, a, summary):focus-visible');

const KEY_CODES: Record<string, number> = { '.': 190, ',': 190, '٫': 190, '+': 107, '-': 109 };

/** The key code of a character. Digits have theirs wherever on the keyboard they stand, and in either script. */
export function keyCodeOf(character: string): number {
  const digit = '٠١٢٣٤٥٦٧٨٩'.indexOf(character);
  const plain = digit >= 0 ? String(digit) : character;
  return KEY_CODES[plain] ?? plain.toUpperCase().charCodeAt(0);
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
function characterOn(code: string, isShifted: boolean): string | undefined {
  const [, letter, digit] = /^Key(.)$|^(?:Digit|Numpad)(\d)$/.exec(code) ?? [];
  if (letter) return isShifted ? letter : letter.toLowerCase();
  if (digit) return isShifted && code.startsWith('Digit') ? ')!@#$%^&*('[Number(digit)] : digit;
  return SYMBOLS[code]?.[isShifted ? 1 : 0];
}

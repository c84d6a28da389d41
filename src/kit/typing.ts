/** What happens while somebody types: in fields for numbers and searches, with a keyboard that composes, and with Enter. */
import { plainDigits } from '../base/fold.ts';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Fields for one number. They are texts: a browser hides from the app what it does not take for a number itself. */
const NUMBER = 'input[number]';

/** Codes are typed in digits as well. */
const DIGITS = `${NUMBER}, input:is([inputmode=numeric], [inputmode=decimal])`;

const TYPED_OVER = `${DIGITS}, input[type=search]`;

/** The length of numbers whose field sets none of its own. */
const LONGEST = 9;

/** What a field held before the edit that is now being made. */
const before = new WeakMap<Field, string>();

/** Digits and signs as they are stored, whichever the keyboard has: "١٬٢٥٠٫٥" and "1 250,5" are 1250.5. */
const plainNumber = (typed: string): string =>
  plainDigits(typed)
    .replace(/[\s٬]|,(?=.*[.٫])/g, '')
    .replace(/[,٫]/g, '.');

function fits(field: Field, text: string): boolean {
  const largest = Number.parseInt(field.getAttribute('maxIntValue') ?? field.getAttribute('max') ?? '', 10);
  const longest = field.maxLength > 0 ? field.maxLength : LONGEST;
  return /^-?\d*\.?\d*$/.test(text) && text.length <= longest && !(Math.trunc(Number(text)) > largest);
}

/** The text of a field as the screen gets it. While a keyboard composes, the field still shows what it was given. */
export function typedText(field: Field): string {
  if (!field.matches(DIGITS)) return field.value;
  let text = plainNumber(field.value);
  if (field.matches(NUMBER)) while (text && !fits(field, text)) text = text.slice(0, -1);
  return text;
}

/**
 * Serves the fields in an element. A tap selects what those for numbers and searches hold, so that typing replaces it: the next
 * number, the next item. Another one sets the cursor. Of numbers a digit too many is refused, a pasted text is cut, and the
 * digits of an Arabic keyboard become those that the app shows.
 */
export function serveFields(element: HTMLElement): void {
  /** The field that has been entered and not been touched since. */
  let entered: HTMLInputElement | undefined;

  const on = (fields: string, name: string, react: (input: HTMLInputElement, event: Event) => void): void =>
    element.addEventListener(name, (event) => {
      const input = event.target as HTMLInputElement;
      if (input.matches(fields)) react(input, event);
    });

  on(TYPED_OVER, 'focusin', (input) => {
    entered = input;
  });
  on(TYPED_OVER, 'click', (input) => {
    if (input === entered) input.select();
    entered = undefined;
  });
  on(TYPED_OVER, 'input', () => {
    entered = undefined;
  });

  on(DIGITS, 'beforeinput', (input, event) => {
    const { data, isComposing } = event as InputEvent;
    const plain = plainNumber(data ?? '');
    before.set(input, input.value);
    if (plain === (data ?? '') || isComposing) return;
    event.preventDefault();
    // Of all ways to change a field, this one keeps the cursor, the undo key and the events that follow.
    if (plain) document.execCommand('insertText', false, plain);
  });
  // Other fields are kept to their `maxlength` by the browser. Minima are checked by the screen: they cut nothing.
  on(DIGITS, 'input', (input, event) => {
    const isTyped = (event as InputEvent).inputType === 'insertText';
    const isRefused = isTyped && input.matches(NUMBER) && !fits(input, plainNumber(input.value));
    write(input, (isRefused && before.get(input)) || typedText(input));
  });
  on(DIGITS, 'change', (input) => write(input, typedText(input)));

  on('input, textarea', 'compositionstart', holdText);
}

/** Writes a text into a field, and leaves the cursor where it is. */
function write(field: Field, text: string): void {
  if (field.value === text) return;
  const { selectionEnd: cursor, value } = field;
  field.value = text;
  if (cursor !== null && value.length === text.length) field.setSelectionRange(cursor, cursor);
}

/** The fields in which a keyboard is composing now. */
const composing = new WeakSet<Field>();

/**
 * Keyboards may compose a word, and some of them numbers. They believe that the field holds what they have put there, and would
 * add all of it to anything else. So whatever the app writes into the field, a drawing above all, waits for the end.
 * A tap on something else does not wait: it may send what was typed, or delete it.
 */
function holdText(field: Field): void {
  composing.add(field);
  if (Object.hasOwn(field, 'value')) return;
  const own = Object.getPrototypeOf(field) as Field;
  let text: string | undefined;
  Object.defineProperty(field, 'value', {
    configurable: true,
    get: () => Reflect.get(own, 'value', field),
    set: (written: string) => {
      text = written;
    },
  });
  const done = new AbortController();
  const release = (): void => {
    if (done.signal.aborted) return;
    done.abort();
    Reflect.deleteProperty(field, 'value');
    if (text !== undefined) write(field, text);
  };
  const { signal } = done;
  const end = (): void => {
    composing.delete(field);
    // The last letters are drawn with the next frame. By then the next word may have begun.
    requestAnimationFrame(() => composing.has(field) || release());
  };
  field.addEventListener('compositionend', end, { signal });
  addEventListener('click', ({ target }) => target !== field && release(), { capture: true, signal });
}

// Enter ---------------------------------------------------------------------------------------------------------------

/** A part of the screen that listens, see label.ts. */
interface Part {
  element: HTMLElement;
  /** Answers whether it listens for presses. */
  press(element: HTMLElement): boolean;
}

/**
 * What Enter does in a field: it goes on to the next one, and from the last it presses what confirms them all. Answers false
 * where there is neither.
 */
export function pressEnter(input: HTMLInputElement, parts: Iterable<Part>): boolean {
  const seen = [...parts]
    .filter(({ element }) => !element.closest('[hidden]'))
    .sort((a, b) =>
      a.element.compareDocumentPosition(b.element) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1,
    );
  if (input.tabIndex > 0) {
    for (const { element } of seen) {
      const next = [...element.querySelectorAll<HTMLElement>('input, textarea')]
        .filter((field) => field.tabIndex > input.tabIndex)
        .sort((a, b) => a.tabIndex - b.tabIndex);
      if (next.some(takesFocus)) return true;
    }
  }
  const around = seen.find(({ element }) => element.querySelector('[submitButton]'));
  const submit = around?.element.querySelector<HTMLElement>('[submitButton]');
  if (!submit) return false;
  // The innermost part that listens answers, as for a tap.
  if (!submit.matches(':disabled'))
    seen.findLast((part) => part.element.contains(submit) && part.press(submit));
  return true;
}

/** Tries to give a field the focus. Those that are hidden or locked do not take it. */
function takesFocus(field: HTMLElement): boolean {
  field.focus();
  return document.activeElement === field;
}

/** Keeps the browser from sending a form. Enter is answered at its release: the browser must not press a button of the form as well. */
export function holdSubmission({ form }: HTMLInputElement): void {
  const release = new AbortController();
  const stop = (event: Event): void => {
    if (event instanceof MouseEvent && event.detail > 0) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  form?.addEventListener('click', stop, { capture: true, signal: release.signal });
  form?.addEventListener('submit', stop, { capture: true, signal: release.signal });
  addEventListener('keyup', () => release.abort(), { capture: true, once: true });
}

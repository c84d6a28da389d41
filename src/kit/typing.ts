/** What happens while somebody types: in fields for numbers and searches, and with Enter. */
import { plainDigits } from '../base/fold.ts';

const NUMBERS = 'input:is([type=number], [inputmode=numeric], [inputmode=decimal])';

const TYPED_OVER = `${NUMBERS}, input[type=search]`;

/** Number fields that set no length of their own. */
const DIGITS = 9;

/** What a field held before the edit that is now being made. */
const before = new WeakMap<HTMLInputElement, string>();

function fits(input: HTMLInputElement): boolean {
  const largest = Number.parseInt(input.getAttribute('maxIntValue') ?? input.max, 10);
  const longest = input.maxLength > 0 ? input.maxLength : DIGITS;
  return input.value.length <= longest && !(Math.trunc(Number(input.value)) > largest);
}

/**
 * Serves the fields for numbers and searches in an element. A tap selects what they hold, so that typing replaces it: the next
 * number, the next item. Another one sets the cursor. Of numbers a digit too many is refused, a pasted text is cut, and the
 * digits of an Arabic keyboard become those that the app shows.
 */
export function serveNumberFields(element: HTMLElement): void {
  /** The field that has been entered and not been touched since. */
  let entered: HTMLInputElement | undefined;

  const on = (fields: string, name: string, react: (input: HTMLInputElement, event: Event) => void): void =>
    element.addEventListener(name, (event) => {
      const input = event.target as HTMLInputElement;
      if (input.matches(fields)) react(input, event);
    });
  const onNumber = (name: string, react: (input: HTMLInputElement, event: Event) => void): void =>
    on(NUMBERS, name, react);

  on(TYPED_OVER, 'focusin', (input) => {
    entered = input;
  });
  on(TYPED_OVER, 'click', (input) => {
    if (input === entered) input.select();
    entered = undefined;
  });
  on('input[type=search]', 'input', () => {
    entered = undefined;
  });

  onNumber('beforeinput', (input, event) => {
    const { data } = event as InputEvent;
    const plain = plainDigits(data ?? '').replace('٫', '.');
    before.set(input, input.value);
    if (plain === (data ?? '')) return;
    event.preventDefault();
    // Of all ways to change a field, this one keeps the cursor, the undo key and the events that follow.
    document.execCommand('insertText', false, plain);
  });
  // Other fields are kept to their `maxlength` by the browser. Minima are checked by the screen: they cut nothing.
  onNumber('input', (input, event) => {
    entered = undefined;
    if (input.type !== 'number') return;
    const previous = before.get(input);
    if (!fits(input) && previous !== undefined && (event as InputEvent).inputType === 'insertText')
      input.value = previous;
    cut(input);
  });
  onNumber('change', (input) => input.type === 'number' && cut(input));
}

function cut(input: HTMLInputElement): void {
  while (input.value && !fits(input)) input.value = input.value.slice(0, -1);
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

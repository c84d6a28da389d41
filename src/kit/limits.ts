/**
 * Keeps typed numbers within what their field allows: a digit too many is refused, a pasted text is cut. Digits of an
 * Arabic keyboard become those that the app shows.
 */
import { plainDigits } from '../base/fold.ts';

/** Number fields that set no length of their own. */
const DIGITS = 9;

const TAKES_NUMBERS = '[type=number], [inputmode=numeric], [inputmode=decimal]';

/** What a field held before the edit that is now being made. */
const before = new WeakMap<HTMLInputElement, string>();

function fits(input: HTMLInputElement): boolean {
  const largest = Number.parseInt(input.getAttribute('maxIntValue') ?? input.max, 10);
  const longest = input.maxLength > 0 ? input.maxLength : DIGITS;
  return input.value.length <= longest && !(Math.trunc(Number(input.value)) > largest);
}

/** Other fields are kept to their `maxlength` by the browser. Minima are checked by the screen: they cut nothing. */
export function limitTyping(element: HTMLElement): void {
  const onNumber = (name: string, react: (input: HTMLInputElement, event: Event) => void): void =>
    element.addEventListener(name, (event) => {
      if (event.target instanceof HTMLInputElement && event.target.type === 'number')
        react(event.target, event);
    });

  element.addEventListener('beforeinput', (event) => {
    const { data, target } = event as InputEvent;
    const plain = plainDigits(data ?? '').replace('٫', '.');
    if (plain === (data ?? '') || !(target as Element).matches(TAKES_NUMBERS)) return;
    event.preventDefault();
    // Of all ways to change a field, this one keeps the cursor, the undo key and the events that follow.
    document.execCommand('insertText', false, plain);
  });
  onNumber('beforeinput', (input) => before.set(input, input.value));
  onNumber('input', (input, event) => {
    const previous = before.get(input);
    if (!fits(input) && previous !== undefined && (event as InputEvent).inputType === 'insertText')
      input.value = previous;
    cut(input);
  });
  onNumber('change', cut);
}

function cut(input: HTMLInputElement): void {
  while (input.value && !fits(input)) input.value = input.value.slice(0, -1);
}

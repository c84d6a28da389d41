/** What Enter does in a field: it goes on to the next one, and from the last it presses what confirms them all. */

/** A part of the screen that listens, see label.ts. */
interface Part {
  element: HTMLElement;
  /** Answers whether it listens for presses. */
  press(element: HTMLElement): boolean;
}

/** Answers false where there is neither a next field nor anything to press. */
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

/** Fields that are hidden or locked do not. */
function takesFocus(field: HTMLElement): boolean {
  field.focus();
  return document.activeElement === field;
}

/** Enter is answered at its release. The browser must not press a button of the form as well. */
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

/**
 * Keys that work wherever the focus is, for people who take orders all day without a mouse:
 *
 * - Escape leaves what lies on top, as the back key of a phone does;
 * - Ctrl and Enter press the main key, which leads on;
 * - the arrows lead into the list, from a search and from nothing in particular.
 */
import type { App } from '../../app.ts';
import { isTypedIn } from '../../kit/gestures.ts';

/**
 * The time between two steps with the main key, in milliseconds. What has appeared since the last one has not been read yet, and a
 * question may be about money.
 */
const TO_READ = 300;

/** What lies on top: a screen, a dialog, or the dialog in the foot of a screen. */
type Place = () => HTMLElement | undefined;

export function serveShortcuts(app: App, root: HTMLElement, place: Place): void {
  /** Enter has been answered, and its release belongs to that answer. */
  let isAnswered = false;
  let lastStep = Number.NEGATIVE_INFINITY;
  // Before fields and buttons, which have a use of their own for Enter.
  root.addEventListener(
    'keydown',
    (event) => {
      if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return;
      event.preventDefault();
      event.stopPropagation();
      isAnswered = true;
      if (event.repeat || event.timeStamp - lastStep < TO_READ) return;
      lastStep = event.timeStamp;
      mainKey(place())?.click();
    },
    { capture: true },
  );
  root.addEventListener(
    'keyup',
    (event) => {
      if (isAnswered && event.key === 'Enter') event.stopPropagation();
      if (event.key === 'Enter') isAnswered = false;
    },
    { capture: true },
  );
  root.addEventListener('keydown', (event) => {
    const top = place();
    const isCombined = event.ctrlKey || event.altKey || event.metaKey || event.shiftKey;
    if (!top || isCombined || event.isComposing || event.defaultPrevented) return;
    const target = event.target as HTMLElement;
    if (event.key === 'Escape' && !event.repeat) leave(app, target, top);
    if (/^Arrow(Down|Up)$/.test(event.key) && goToList(target, top)) event.preventDefault();
  });
}

/** Whether an element is seen. Some keys are there on wide windows only, others in the foot that a keypad has taken. */
const isSeen = (element: Element): boolean => element.checkVisibility();

const mainKey = (place: HTMLElement | undefined): HTMLElement | undefined =>
  [...(place?.querySelectorAll<HTMLElement>('.btn.main:not([disabled])') ?? [])].filter(isSeen).at(-1);

function leave(app: App, target: HTMLElement, place: HTMLElement): void {
  const { core } = app;
  const { screens, searchIsActive } = core;
  const dialog = core.getActiveModal();
  if (dialog && !screens.isMenuOnTop) {
    // A dialog that knows no other way out than its key for that.
    const cancel = dialog.onBackButtonTap
      ? null
      : place.querySelector<HTMLElement>('[key=cancel], [key=Cancel]');
    if (cancel) cancel.click();
    else core.run(() => screens.onEscape(dialog));
  } else if (searchIsActive && !screens.isMenuOnTop) core.endSearch();
  // What is typed in a field is not left by a key that empties fields.
  else if (!(isTypedIn(target) && (target as HTMLInputElement).value))
    core.run(() => screens.titlebar.onBackButtonTap());
}

const BEST = '.list [aria-posinset="1"] button, .list button[aria-posinset="1"]';
const STOP = '.list [tabindex="0"]';

/** Goes from a typed search to what fits best, else to where the user was. Answers whether there is a list. */
function goToList(target: Element, place: HTMLElement): boolean {
  const isSearch = target.matches('input[type=search]');
  if (target !== place && !isSearch) return false;
  const isTyped = isSearch && (target as HTMLInputElement).value !== '';
  const rows = [isTyped ? BEST : STOP, STOP].flatMap((row) => [...place.querySelectorAll<HTMLElement>(row)]);
  const row = rows.find(isSeen);
  row?.focus();
  return row !== undefined;
}

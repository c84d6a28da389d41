/**
 * Where the keyboard and the voice of a screen reader are. What opens gets them; what comes into view again has them where
 * they were when it was left: on the row that was tapped, or on the one that the list has moved on to meanwhile.
 */
import { isTypedIn } from '../../kit/gestures.ts';

/** What had the focus last, and the list that it stood in. */
interface Held {
  element: HTMLElement;
  list: Element | null;
}

/** What the row of a list is for. A picture before it is only looked at. */
const STOP = '[tabindex="0"]:not(.lead), [tabindex="0"].lead[role]';
const ANY_STOP = '[tabindex="0"]';

export class Focus {
  /** The screen, page or dialog where the user was at the last drawing. */
  #place: HTMLElement | undefined;
  #held = new WeakMap<Element, Held>();
  /** Fields that have had the focus which they ask for. */
  #served = new WeakSet<Element>();

  /**
   * The focus returns to this element when its place comes into view again. Called before each drawing with what has the
   * focus, as the drawing may take it away.
   */
  keep(element: Element | null): void {
    const place = element?.closest('.foot[role=dialog], .app > *');
    if (place) this.#held.set(place, { element: element as HTMLElement, list: element!.closest('.list') });
  }

  /**
   * Takes the focus along after a drawing. The user is now in `place`: what lies on top, or the dialog in its foot. A field with
   * `autofocus` gets the focus once, wherever it appears.
   */
  move(place: HTMLElement, top: HTMLElement): void {
    const fields = [...top.querySelectorAll<HTMLElement>('[autofocus]')];
    const field = fields.find((one) => !this.#served.has(one));
    for (const one of fields) this.#served.add(one);
    const isThere = place !== document.activeElement && place.contains(document.activeElement);
    field?.focus();
    const isServed = field !== undefined && field === document.activeElement;
    if (!isServed && ((place !== this.#place && !isThere) || this.#isLost(place))) {
      // After a quantity the next item is typed, whichever way the last one was found.
      const isNext = this.#place?.matches('.foot[role=dialog]');
      [isNext && searchOf(place), this.#find(place), ...beginnings(place)].find(takesFocus);
      // From here on it may go wherever the user takes it, also out of the app.
      this.keep(document.activeElement);
    }
    this.#place = place;
    forgetCaret(place);
  }

  /**
   * What had it was locked or taken away by the drawing, or has no room in a smaller window. The keyboard would reach nothing any
   * more.
   */
  #isLost(place: HTMLElement): boolean {
    const element = this.#held.get(place)?.element;
    if (!element) return false;
    if (document.activeElement === document.body) return !isUsable(element) || !element.checkVisibility();
    return document.activeElement === element && !isUsable(element);
  }

  #find(place: HTMLElement): HTMLElement | undefined {
    const held = this.#held.get(place);
    if (!held) return undefined;
    if (!isUsable(held.element)) {
      // Where a count can grow no further its key is locked. The one that lowers it again would be the wrong place.
      const { previousElementSibling: before, nextElementSibling: after } = held.element;
      const beside = [before, after].find((one) => one?.matches('button:not([disabled])'));
      if (beside) return beside as HTMLElement;
    }
    // A list has one row for the Tab key: where the user was, or what was selected since.
    const isStop = isUsable(held.element) && held.element.matches('[tabindex="0"]');
    if (held.list?.isConnected && !isStop) {
      const { list } = held;
      return (
        (list.querySelector<HTMLElement>(STOP) ?? list.querySelector<HTMLElement>(ANY_STOP)) || undefined
      );
    }
    return isUsable(held.element) ? held.element : undefined;
  }
}

/**
 * Takes away the caret that a field has left behind. With each layout of the page the browser would look through all of it for a place to
 * show it, which takes a fifth of the time that scrolling has.
 */
function forgetCaret(place: HTMLElement): void {
  const caret = getSelection();
  const isSeen = place.contains(caret?.anchorNode ?? null) || isTypedIn(document.activeElement ?? place);
  if (caret?.type === 'Caret' && !isSeen) caret.removeAllRanges();
}

const isUsable = (element: HTMLElement): boolean =>
  element.isConnected && !element.matches(':disabled') && !element.closest('[hidden]');

/** Where typing begins on a desktop. On a phone the keyboard would cover what one looks at. */
const searchOf = (place: HTMLElement): HTMLElement | null =>
  place.closest('.desktop') && place.querySelector<HTMLElement>('input[type=search][autofocus]');

/** Screens and dialogs have their names read when they open. On a desktop one begins to type. */
const beginnings = (place: HTMLElement): (HTMLElement | null)[] => [
  searchOf(place),
  place.closest('.desktop') && place.querySelector('.body .fields input:not([readonly])'),
  place.querySelector(':scope > [tabindex="-1"]'),
  place,
];

/** What only wide windows show takes none. */
function takesFocus(element: HTMLElement | null | undefined | false): boolean {
  if (!element) return false;
  element.focus({ preventScroll: true });
  if (element !== document.activeElement) return false;
  // What was found with it has been dealt with: the next search begins.
  if (element instanceof HTMLInputElement && element.type === 'search') element.select();
  return true;
}

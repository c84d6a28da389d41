/**
 * Buttons that scroll by a page, for screens that are worked with a mouse:
 *
 *   html`<button id="itemListScrollUpButton" class="tool" aria-label=… ${scrollButton('up', 'itemList')}>${icon('up')}</button>`
 *
 * Up and down are only shown on a desktop, which the app's element says by its class.
 */
import { noChange } from 'lit';
import { Directive, directive, type ElementPart } from 'lit/directive.js';

/** "left" moves the content to the left in the way of a finger: on along the line of reading; "right" goes back. */
export type ScrollDirection = 'up' | 'down' | 'left' | 'right';

/** What stays in view from the page before, in pixels. */
const OVERLAP = 100;

/** Whether people read from right to left there. */
export const isRightToLeft = (element: Element): boolean =>
  element.closest('[dir]')?.getAttribute('dir') === 'rtl';

export function scrollPage(target: Element, direction: ScrollDirection): void {
  if (direction === 'up' || direction === 'down') {
    const page = Math.max(0, target.clientHeight - OVERLAP);
    target.scrollTop += direction === 'down' ? page : -page;
    return;
  }
  const page = Math.max(0, target.clientWidth - OVERLAP);
  const isForward = (direction === 'left') !== isRightToLeft(target);
  target.scrollLeft += isForward ? page : -page;
}

/** What a screen calls by this id: the screen below may hold one of the same name. */
export function findInScreen(from: Element, id: string): HTMLElement | null {
  const screen = from.closest('.layer, .screen') ?? document;
  return screen.querySelector<HTMLElement>(`#${CSS.escape(id)}`);
}

class ScrollButton extends Directive {
  #direction: ScrollDirection = 'up';
  #itemId = '';
  #isListening = false;

  render(_direction: ScrollDirection, _itemId: string): unknown {
    return noChange;
  }

  override update({ element }: ElementPart, [direction, itemId]: [ScrollDirection, string]): unknown {
    this.#direction = direction;
    this.#itemId = itemId;
    element.classList.add('scrolls', direction);
    if (!this.#isListening) {
      this.#isListening = true;
      element.addEventListener('click', (event) => {
        event.stopPropagation();
        const target = findInScreen(element, this.#itemId);
        if (target) scrollPage(target, this.#direction);
      });
    }
    return noChange;
  }
}

export const scrollButton = directive(ScrollButton);

/** Brings what is chosen in a strip into view, where that is longer than the screen is wide: `${ref(bringIntoView)}`. */
export function bringIntoView(chosen: Element | undefined): void {
  // It stands on the page only when all of this has been drawn.
  queueMicrotask(() => {
    chosen?.scrollIntoView({ inline: 'center', block: 'nearest' });
    // Safari moves the sheet around it as well, where something there reaches from edge to edge.
    const sheet = chosen?.closest('.sheet');
    if (sheet) sheet.scrollLeft = 0;
  });
}

/**
 * Room for the keyboard on the screens of phones. Most browsers make the page smaller while it is open, as `index.html` asks for. Those
 * of iPhones lay it over the page, and move that until the field is seen: the foot of the app, and what a search there has found, would
 * be covered.
 */
import { isTypedIn } from './gestures.ts';
import { bringIntoView } from './scroll.ts';

/** Keeps the app in the part of the page that is seen. */
export function stayAboveKeyboard(app: HTMLElement): void {
  const seen = window.visualViewport;
  if (!seen) return;
  const fit = (): void => {
    // Who zooms in sees a part of the page too, but wants the app to stay as it is. Heights may have fractions.
    const isCovered = seen.scale === 1 && innerHeight - seen.height >= 1;
    const blockSize = isCovered ? `${seen.height}px` : '';
    const isResized = app.style.blockSize !== blockSize;
    Object.assign(app.style, { blockSize, top: isCovered ? `${seen.pageTop}px` : '' });
    const field = document.activeElement;
    if (isResized && isCovered && field && isTypedIn(field)) bringIntoView(field.closest('.field') ?? field);
  };
  seen.addEventListener('resize', fit);
  seen.addEventListener('scroll', fit);
}

/**
 * Says the total of a screen when it has changed. The foot that shows it was hidden by a keypad at that time, and screen
 * readers tell no changes of what is hidden.
 */
const TOTAL = '.foot .acts > .figure:not([role]), .foot .figure.hero:not([role])';

export class SpokenTotal {
  #region = document.createElement('p');
  #known = new WeakMap<Element, string>();

  /** The region lies beside the app, as it must be there whatever is on top. */
  constructor() {
    this.#region.className = 'spoken';
    this.#region.role = 'status';
    document.body.append(this.#region);
  }

  /** Called after a drawing, with the screen or dialog on top. What it begins with is read with the rest of it. */
  follow(place: HTMLElement): void {
    const total = place.querySelector(TOTAL);
    if (!total || total.closest('[hidden]')) return;
    const text = [...total.children].map(({ textContent }) => textContent.trim()).join(' ');
    const before = this.#known.get(place);
    this.#known.set(place, text);
    if (before !== undefined && before !== text) this.#region.textContent = text;
  }
}

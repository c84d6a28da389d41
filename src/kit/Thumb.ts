/**
 * Keeps a thumb from pressing what it has not seen. The main button lies in the same place on every screen, so whoever taps
 * it once too often would press that of the next screen as well. Where a drawing puts something else under the thumb, a
 * shield lies over it until a person can have seen it. Who goes on tapping waits until he pauses.
 *
 * The shield covers a place and no element: keyboards and screen readers press what they like. The digits of a keypad have
 * none while one types, as that needs no look.
 */

/** No deliberate tap follows sooner on what has just appeared, in milliseconds. */
const SEEN = 300;

const TYPED = '.keys, .counts';
/** Between the keys of a keypad as well: they may still move. */
const PRESSED = `button, summary, a, label, input, textarea, [key], .layer, ${TYPED}`;

/** What lies under the thumb, and how people tell it from others. */
interface Thing {
  element: Element;
  key: string | null;
  surface: Element | null;
  text: string | null;
  isTyped: boolean;
}

export class Thumb {
  #shield = document.createElement('div');
  #point: { x: number; y: number } | undefined;
  #frame = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    this.#shield.className = 'shield';
    // What has the focus keeps it.
    this.#shield.addEventListener('mousedown', (event) => event.preventDefault());
    const note = ({ target, clientX, clientY }: PointerEvent): void => {
      this.#point = { x: clientX, y: clientY };
      if (target === this.#shield) this.#cover();
    };
    addEventListener('pointerdown', note, { capture: true, passive: true });
  }

  /** What lies under the thumb before a drawing, which is where it has pressed last. */
  get under(): Thing | undefined {
    if (!this.#point) return undefined;
    this.#shield.style.pointerEvents = 'none';
    const hit = document.elementFromPoint(this.#point.x, this.#point.y);
    this.#shield.style.pointerEvents = '';
    const element = hit?.closest(PRESSED);
    if (!element) return undefined;
    const surface = element.closest('.screen, .layer');
    const isTyped = element.closest(TYPED) !== null;
    return { element, key: element.getAttribute('key'), surface, text: element.textContent, isTyped };
  }

  /** Holds taps back after a drawing where something else lies now. */
  protect(before: Thing | undefined): void {
    const now = this.under;
    if (!now || isSame(now, before) || (now.isTyped && before?.isTyped)) return;
    // The first digit may follow at once, but not where an item was tapped twice.
    this.#shield.classList.toggle('narrow', now.isTyped);
    this.#cover();
  }

  #cover(): void {
    const { x, y } = this.#point!;
    Object.assign(this.#shield.style, { left: `${x}px`, top: `${y}px` });
    document.body.append(this.#shield);
    cancelAnimationFrame(this.#frame);
    clearTimeout(this.#timer);
    // A slow phone may take long to bring a drawing onto its screen: nobody has seen it before.
    this.#frame = requestAnimationFrame(() => {
      this.#timer = setTimeout(() => this.#shield.remove(), SEEN);
    });
  }
}

function isSame(now: Thing, before: Thing | undefined): boolean {
  if (now.key !== before?.key) return false;
  // Going back screen by screen is one wish. What would be lost on the way is asked about.
  if (now.key === 'backButton' || now.element === before.element) return true;
  return now.surface === before.surface && now.text === before.text;
}

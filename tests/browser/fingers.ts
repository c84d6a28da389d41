/** Fingers as people have them: several at once, and never quite still. The mouse of a test hides what browsers make of them. */
import type { CDPSession, Locator, Page } from 'playwright-core';

/** How keys are touched: quickly, by a thumb that slides on them, or while another hand rests on the edge of the glass. */
export type Hand = 'quick' | 'sliding' | 'resting';

interface TouchPoint {
  id: number;
  x: number;
  y: number;
}

/** In pixels. Browsers take a longer way for the beginning of a scroll. */
const SLIDE = 18;
const PAUSE = 150;
/** Where a hand rests that holds a tablet. */
const EDGE: TouchPoint = { id: 9, x: 2, y: 300 };

export class Fingers {
  readonly #page: Page;
  #devtools: Promise<CDPSession> | undefined;
  #points = new Map<number, TouchPoint>();

  constructor(page: Page) {
    this.#page = page;
    // What was touched is gone with its page.
    page.on('domcontentloaded', () => {
      if (this.#points.size === 0) return;
      this.#points.clear();
      void this.#send('touchCancel');
    });
  }

  /** Puts a finger on the element, where it stays until `up`. */
  async down(element: Locator, id = 0, aside = 0): Promise<void> {
    await element.scrollIntoViewIfNeeded();
    const { x, y } = await element.evaluate(findFreeMiddle);
    await this.#put({ id, x, y: y + aside });
  }

  async move(by: number, id = 0): Promise<void> {
    const point = this.#points.get(id)!;
    this.#points.set(id, { ...point, y: point.y + by });
    await this.#send('touchMove');
  }

  async up(id = 0): Promise<void> {
    const point = this.#points.get(id)!;
    this.#points.delete(id);
    await this.#send('touchEnd', [point]);
  }

  /** Taps once more where the finger was, whatever lies there by then. */
  async tapTwice(element: Locator): Promise<void> {
    await this.down(element);
    const point = this.#points.get(0)!;
    await this.up();
    await this.#page.waitForTimeout(PAUSE);
    await this.#put(point);
    await this.up();
  }

  async tap(element: Locator, hand: Hand): Promise<void> {
    // It stays there from then on.
    if (hand === 'resting' && !this.#points.has(EDGE.id)) await this.#put(EDGE);
    // Nobody is faster after a list has moved, and who touches one in motion only stops it.
    await this.#page.waitForTimeout(PAUSE);
    const slides = hand === 'sliding' && (await element.evaluate(isOnKeypad));
    await this.down(element, 0, slides ? -SLIDE / 2 : 0);
    if (slides) for (let way = 0; way < SLIDE; way += 6) await this.move(6);
    await this.up();
  }

  async #put(point: TouchPoint): Promise<void> {
    this.#points.set(point.id, point);
    await this.#send('touchStart');
  }

  /** An end names the fingers that go, everything else those that are there. */
  async #send(
    type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
    touchPoints = [...this.#points.values()],
  ): Promise<void> {
    this.#devtools ??= this.#page.context().newCDPSession(this.#page);
    await (await this.#devtools).send('Input.dispatchTouchEvent', { type, touchPoints });
  }
}

/** Runs in the page: the middle of the element, as soon as nothing lies over it, and neither does what keeps thumbs from slips. */
async function findFreeMiddle(element: Element): Promise<{ x: number; y: number }> {
  for (;;) {
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [left + width / 2, top + height / 2];
    const hit = document.elementFromPoint(x, y);
    if (element.contains(hit)) return { x, y };
    await new Promise(requestAnimationFrame);
  }
}

/** Runs in the page. Elsewhere a thumb that slides scrolls. */
const isOnKeypad = (element: Element): boolean =>
  element.closest('.pad, .codekeys') !== null && element.closest('.scroll') === null;

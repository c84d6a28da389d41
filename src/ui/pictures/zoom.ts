/**
 * Lets two fingers, the wheel or a double tap enlarge the picture inside an element, and one finger move it. A picture that is
 * not enlarged follows the finger to the side, and far enough that is a swipe to another one.
 */
import { noChange } from 'lit';
import { Directive, directive, type ElementPart } from 'lit/directive.js';

const LARGEST = 8;
/** How much a double tap enlarges, and how fast it is, in milliseconds. */
const DOUBLE_TAP = { scale: 2.5, time: 300 };
/** The share of the width that a swipe covers. */
const SWIPE = 0.2;
/** How far a finger moves that only taps, in pixels: it is never quite still. */
const SLOP = 10;

/** A place in the element, in pixels from its middle. */
interface Point {
  x: number;
  y: number;
}

const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);
const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });

class ZoomDirective extends Directive {
  #element: HTMLElement | undefined;
  #shown: unknown;
  #swipe: (to: 'left' | 'right') => void = () => {};

  #scale = 1;
  #offset: Point = { x: 0, y: 0 };
  #fingers = new Map<number, Point>();
  #isMoved = false;
  #lastTap = 0;

  render(_shown: unknown, _swipe: (to: 'left' | 'right') => void): unknown {
    return noChange;
  }

  /** `shown` tells one picture from another: each begins at its own size. */
  override update(part: ElementPart, [shown, swipe]: Parameters<this['render']>): unknown {
    this.#swipe = swipe;
    if (!this.#element) this.#listen(part.element as HTMLElement);
    if (shown !== this.#shown) this.#reset();
    this.#shown = shown;
    return noChange;
  }

  #listen(element: HTMLElement): void {
    this.#element = element;
    element.style.touchAction = 'none';
    element.addEventListener('pointerdown', (event) => {
      if (event.button !== 0) return;
      element.setPointerCapture(event.pointerId);
      if (this.#fingers.size === 0) this.#isMoved = false;
      this.#fingers.set(event.pointerId, this.#pointOf(event));
    });
    element.addEventListener('pointermove', (event) => this.#move(event));
    element.addEventListener('pointerup', (event) => this.#release(event));
    element.addEventListener('pointercancel', (event) => this.#release(event));
    element.addEventListener('wheel', (event) => {
      event.preventDefault();
      this.#enlarge(this.#pointOf(event), Math.exp(-event.deltaY / 500));
    });
    // A mouse that has moved the picture has not clicked it.
    element.addEventListener('click', (event) => this.#isMoved && event.stopPropagation(), { capture: true });
  }

  #pointOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top, width, height } = this.#element!.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  }

  #move(event: PointerEvent): void {
    const before = this.#fingers.get(event.pointerId);
    if (!before) return;
    const now = this.#pointOf(event);
    if (!this.#isMoved && distance(before, now) < SLOP) return;
    this.#isMoved = true;
    this.#fingers.set(event.pointerId, now);
    const [other] = [...this.#fingers].filter(([id]) => id !== event.pointerId);
    if (other) {
      const [from, to] = [middle(before, other[1]), middle(now, other[1])];
      this.#shift(to.x - from.x, to.y - from.y);
      this.#enlarge(to, distance(now, other[1]) / distance(before, other[1]));
    } else this.#shift(now.x - before.x, this.#scale > 1 ? now.y - before.y : 0);
  }

  #release(event: PointerEvent): void {
    if (!this.#fingers.delete(event.pointerId) || this.#fingers.size > 0) return;
    if (!this.#isMoved && event.type === 'pointerup') this.#tap(event);
    else if (this.#scale === 1) this.#letGo(this.#offset.x);
  }

  #letGo(x: number): void {
    this.#reset();
    if (Math.abs(x) > SWIPE * this.#element!.clientWidth) this.#swipe(x < 0 ? 'left' : 'right');
  }

  #tap(event: PointerEvent): void {
    const isDouble = event.timeStamp - this.#lastTap < DOUBLE_TAP.time;
    this.#lastTap = isDouble ? 0 : event.timeStamp;
    if (!isDouble) return;
    if (this.#scale > 1) this.#reset();
    else this.#enlarge(this.#pointOf(event), DOUBLE_TAP.scale);
  }

  /** What lies under the fingers stays under them. */
  #enlarge(at: Point, factor: number): void {
    const scale = Math.min(LARGEST, Math.max(1, this.#scale * factor));
    const change = scale / this.#scale;
    this.#scale = scale;
    const { x, y } = this.#offset;
    this.#offset = { x: at.x - (at.x - x) * change, y: at.y - (at.y - y) * change };
    this.#shift(0, 0);
  }

  /** An enlarged picture is not moved out of sight. */
  #shift(x: number, y: number): void {
    const { clientWidth, clientHeight } = this.#element!;
    const within = (value: number, size: number): number => {
      const room = (size * (this.#scale - 1)) / 2;
      return Math.min(room, Math.max(-room, value));
    };
    const moved = { x: this.#offset.x + x, y: this.#offset.y + y };
    this.#offset =
      this.#scale > 1 ? { x: within(moved.x, clientWidth), y: within(moved.y, clientHeight) } : moved;
    this.#draw();
  }

  #reset(): void {
    this.#scale = 1;
    this.#offset = { x: 0, y: 0 };
    this.#draw();
  }

  #draw(): void {
    const picture = this.#element!.firstElementChild as HTMLElement | null;
    const { x, y } = this.#offset;
    if (picture) picture.style.transform = `translate(${x}px, ${y}px) scale(${this.#scale})`;
  }
}

export const zoom = directive(ZoomDirective);

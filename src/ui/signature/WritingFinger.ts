/**
 * Tells the finger that writes from the hand that rests on the glass beside it. The finger moves, and the hand lies still; which of
 * them touches first does not matter. What draws follows one pointer only, so it gets the finger's as a pen of its own.
 */

/** What a hand that rests moves all the same, in pixels. */
const SLOP = 8;
/** Broader than the tip of any finger, in pixels. */
const PALM = 100;
/** Nobody takes longer for a dot, in milliseconds. */
const DOT_TIME = 500;

/** A pointer that no touch has. */
const PEN = 1_000_000;

/** A finger or a hand on the glass, with its way since it came or another one did. */
interface Touch {
  way: PointerEvent[];
  isBroad: boolean;
  hasMoved: boolean;
}

export class WritingFinger {
  /** Whether the finger has drawn the stroke that has just ended. Else it was the hand. */
  hasDrawn = false;

  #canvas: HTMLCanvasElement;
  /** Those of which one will write. As soon as one does, all others are the hand, until they are lifted. */
  #touches = new Map<number, Touch>();
  #writing: Touch | undefined;

  /** Made before what draws on the canvas, which hears of the pen alone. */
  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      react: (event: HTMLElementEventMap[Name]) => void,
    ): void =>
      canvas.addEventListener(
        name,
        (event) => {
          if (!event.isTrusted) return;
          event.stopImmediatePropagation();
          react(event);
        },
        { capture: true, passive: false },
      );
    on('pointerdown', (event) => this.#down(event));
    on('pointermove', (event) => this.#move(event));
    on('pointerup', (event) => this.#up(event));
    on('pointercancel', (event) => this.#up(event));
    // Else iPads take what is written for text to be read.
    for (const name of ['touchstart', 'touchmove', 'mousedown'] as const)
      on(name, (event) => event.preventDefault());
  }

  #down(event: PointerEvent): void {
    if (event.button !== 0) return;
    // A mouse may leave the square and come back.
    this.#canvas.setPointerCapture(event.pointerId);
    for (const touch of this.#touches.values()) touch.way = touch.way.slice(-1);
    const touch = { way: [event], isBroad: isBroad(event), hasMoved: false };
    this.#touches.set(event.pointerId, touch);
    if (!this.#writing) this.#write(touch);
  }

  #move(event: PointerEvent): void {
    const touch = this.#touches.get(event.pointerId);
    if (!touch) return;
    const [start] = touch.way as [PointerEvent];
    touch.way.push(event);
    touch.isBroad ||= isBroad(event);
    if (touch === this.#writing) this.#send('move', event);
    // The first that moves is the finger.
    if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) < SLOP) return;
    touch.hasMoved = true;
    if (touch !== this.#writing) this.#write(touch);
    this.#touches = new Map([[event.pointerId, touch]]);
  }

  #up(event: PointerEvent): void {
    const touch = this.#touches.get(event.pointerId);
    if (!touch) return;
    this.#touches.delete(event.pointerId);
    const isDot = !touch.isBroad && event.timeStamp - touch.way[0]!.timeStamp < DOT_TIME;
    // A dot that is set while the hand rests.
    if (touch !== this.#writing && isDot && !isFinger(this.#writing)) this.#write(touch);
    if (touch !== this.#writing) return;
    this.#end(touch.hasMoved || isDot);
    const [next] = this.#touches.values();
    if (next) this.#write(next);
  }

  /** Gives the pen to a touch, with the way that it has come. */
  #write(touch: Touch): void {
    if (this.#writing) this.#end(isFinger(this.#writing));
    this.#writing = touch;
    const [start, ...way] = touch.way as [PointerEvent];
    this.#send('down', start);
    for (const event of way) this.#send('move', event);
  }

  #end(hasDrawn: boolean): void {
    const last = this.#writing!.way.at(-1)!;
    this.#writing = undefined;
    this.hasDrawn = hasDrawn;
    this.#send('up', last);
  }

  #send(what: 'down' | 'move' | 'up', { clientX, clientY, pressure }: PointerEvent): void {
    const buttons = what === 'up' ? 0 : 1;
    const init = { clientX, clientY, pressure, buttons, pointerId: PEN, cancelable: true };
    const to = what === 'down' ? this.#canvas : window;
    to.dispatchEvent(new PointerEvent(`pointer${what}`, init));
    // What draws listens to a mouse on iPads.
    to.dispatchEvent(new MouseEvent(`mouse${what}`, init));
  }
}

const isBroad = ({ width, height }: PointerEvent): boolean => Math.max(width, height) > PALM;

/** Whether a touch has written, also when it rests now. */
const isFinger = (touch: Touch | undefined): boolean => !!touch?.hasMoved && !touch.isBroad;

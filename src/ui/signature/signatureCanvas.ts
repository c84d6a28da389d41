/**
 * A square on which people sign, also with a hand that rests on the glass. What they draw is kept in units of its own, so that it
 * stays whole and in place when the phone is turned, and when the square is taken away and comes back.
 */
import { noChange } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import type { ElementPart } from 'lit/directive.js';
import SignaturePad, { type PointGroup } from 'signature_pad';
import { WritingFinger } from './WritingFinger.ts';

/** The side of the square, in these units and in the pixels of the finished picture. */
const SIDE = 300;
const PEN = { penColor: '#222222', minWidth: 1.5, maxWidth: 3, dotSize: 3, throttle: 0 };

export interface Drawing {
  /** A picture to go on with, as Base64. */
  earlier?: string | undefined;
  strokes: readonly PointGroup[];
}

type OnDrawn = (drawing: Drawing, picture: string) => void;

/** Nothing is drawn beyond the edges. */
const within = (value: number): number => Math.min(SIDE, Math.max(0, value));

const resized = (strokes: readonly PointGroup[], factor: number, place = (value: number) => value) =>
  strokes.map((stroke) => ({
    ...stroke,
    minWidth: stroke.minWidth * factor,
    maxWidth: stroke.maxWidth * factor,
    dotSize: stroke.dotSize * factor,
    points: stroke.points.map((point) => ({
      ...point,
      x: place(point.x * factor),
      y: place(point.y * factor),
    })),
  }));

class SignDirective extends AsyncDirective {
  #canvas!: HTMLCanvasElement;
  #pad: SignaturePad | undefined;
  #drawing: Drawing | undefined;
  /** The picture to go on with, ready to be drawn. */
  #earlier: { data: string; image: HTMLImageElement } | undefined;
  #onDrawn: OnDrawn = () => {};
  /** The square gets its size from the page, at first and whenever the phone is turned. */
  #size = new ResizeObserver(() => this.#draw());

  render(_drawing: Drawing, _onDrawn: OnDrawn): unknown {
    return noChange;
  }

  override update({ element }: ElementPart, [drawing, onDrawn]: [Drawing, OnDrawn]): unknown {
    this.#onDrawn = onDrawn;
    const isNew = drawing !== this.#drawing;
    this.#drawing = drawing;
    if (!this.#canvas) {
      this.#canvas = element as HTMLCanvasElement;
      this.#size.observe(this.#canvas);
    } else if (isNew) this.#draw();
    return noChange;
  }

  get #scale(): number {
    return this.#canvas.clientWidth / SIDE;
  }

  async #draw(): Promise<void> {
    const data = this.#drawing?.earlier;
    if (data && this.#earlier?.data !== data) {
      const image = new Image();
      image.src = `data:image/png;base64,${data}`;
      await image.decode();
      this.#earlier = { data, image };
    }
    this.#drawAll();
  }

  #drawAll(): void {
    const { clientWidth: side } = this.#canvas;
    if (!side || !this.#drawing) return;
    const { earlier, strokes } = this.#drawing;
    // As many points as the screen has: a signature must not look like stairs.
    this.#canvas.width = this.#canvas.height = side * devicePixelRatio;
    const context = this.#canvas.getContext('2d')!;
    context.scale(devicePixelRatio, devicePixelRatio);
    this.#pad ??= this.#start();
    for (const width of ['minWidth', 'maxWidth', 'dotSize'] as const)
      this.#pad[width] = PEN[width] * this.#scale;
    this.#pad.clear();
    if (earlier && this.#earlier) context.drawImage(this.#earlier.image, 0, 0, side, side);
    this.#pad.fromData(resized(strokes, this.#scale), { clear: false });
  }

  #start(): SignaturePad {
    const finger = new WritingFinger(this.#canvas);
    const pad = new SignaturePad(this.#canvas, PEN);
    pad.addEventListener('endStroke', () => {
      if (!finger.hasDrawn) return this.#drawAll();
      const strokes = resized(pad.toData(), 1 / this.#scale, within);
      this.#drawing = { earlier: this.#drawing?.earlier, strokes };
      this.#onDrawn(this.#drawing, pictureOf(this.#canvas));
    });
    return pad;
  }

  override disconnected(): void {
    this.#size.disconnect();
    this.#pad?.off();
  }

  override reconnected(): void {
    this.#size.observe(this.#canvas);
    this.#pad?.on();
  }
}

function pictureOf(drawn: HTMLCanvasElement): string {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SIDE;
  canvas.getContext('2d')!.drawImage(drawn, 0, 0, SIDE, SIDE);
  return canvas.toDataURL('image/png').slice('data:image/png;base64,'.length);
}

export const signatureCanvas = directive(SignDirective);

/**
 * A canvas for tests, which have no fonts: a text is a black bar, half as high as its letters and half as wide as it is high for each of
 * them. So papers can be measured, painted and printed.
 */
interface Place {
  left: number;
  top: number;
}

/**
 * Holds four bytes for each dot, row by row. All drawing ends in `#fill`, which alone adds the
 * moved origin and cuts off what lies outside.
 */
class TestContext {
  fillStyle = '#000000';
  strokeStyle = '#000000';
  font = '10px sans-serif';
  textAlign = 'left';
  #canvas: { width: number; height: number };
  #place: Place = { left: 0, top: 0 };
  #saved: Place[] = [];
  #dots = new Uint8ClampedArray();

  constructor(canvas: { width: number; height: number }) {
    this.#canvas = canvas;
  }

  /**
   * Only the origin is kept, not font, colours or alignment. `translate` makes a new `Place`, so a
   * saved one never changes.
   */
  save(): void {
    this.#saved.push(this.#place);
  }
  restore(): void {
    this.#place = this.#saved.pop() ?? this.#place;
  }
  translate(x: number, y: number): void {
    this.#place = { left: this.#place.left + x, top: this.#place.top + y };
  }
  setLineDash(): void {}

  measureText(text: string): { width: number } {
    return { width: (text.length * this.#size) / 2 };
  }
  get #size(): number {
    // The font has to name its size in px, as in "bold 20px serif"; without one this throws.
    return Number.parseFloat(/([\d.]+)px/.exec(this.font)![1]!);
  }

  fillText(text: string, x: number, y: number): void {
    const { width } = this.measureText(text);
    // Four letters at 20px are 40 wide: centred on x = 100 they begin at 80, aligned right at 60.
    const left = x - { left: 0, center: width / 2, right: width }[this.textAlign]!;
    this.#fill(left, y - this.#size / 4, width, this.#size / 2, 0);
  }
  fillRect(x: number, y: number, width: number, height: number): void {
    this.#fill(x, y, width, height, /^#f+$|white/.test(this.fillStyle) ? 255 : 0);
  }
  strokeRect(x: number, y: number, width: number, height: number): void {
    for (const side of [0, width]) this.#fill(x + side - 0.5, y, 1, height, 0);
    for (const side of [0, height]) this.#fill(x, y + side - 0.5, width, 1, 0);
  }

  /**
   * All four bytes get the same colour, alpha too. Untouched dots are 0 like black ones, so a bar
   * shows only on ground that was filled white before.
   */
  #fill(x: number, y: number, width: number, height: number, color: number): void {
    const dots = this.#dotsOf();
    const [left, top] = [Math.round(x + this.#place.left), Math.round(y + this.#place.top)];
    const right = Math.min(left + Math.round(width), this.#canvas.width);
    const bottom = Math.min(top + Math.round(height), this.#canvas.height);
    for (let row = Math.max(top, 0); row < bottom; row++) {
      const start = row * this.#canvas.width;
      // For a bar wholly outside the row the end is not after the start, and nothing is filled.
      dots.fill(color, (start + Math.max(left, 0)) * 4, (start + Math.max(right, 0)) * 4);
    }
  }
  /** A canvas that gets another size is empty. */
  #dotsOf(): Uint8ClampedArray {
    const length = this.#canvas.width * this.#canvas.height * 4;
    if (this.#dots.length !== length) this.#dots = new Uint8ClampedArray(length);
    return this.#dots;
  }

  /**
   * Copies the first dots of the buffer, so rows fit only if `width` is that of the canvas.
   */
  getImageData(_x: 0, _y: 0, width: number, height: number): { data: Uint8ClampedArray } {
    return { data: this.#dotsOf().slice(0, width * height * 4) };
  }
}

/**
 * One context for each canvas, so that a later call finds what was drawn before.
 */
const contexts = new WeakMap<object, TestContext>();

export function getContext(this: HTMLCanvasElement, kind: string): TestContext | null {
  if (kind !== '2d') return null;
  const context = contexts.get(this) ?? new TestContext(this);
  contexts.set(this, context);
  return context;
}

/** Names its size: nobody here can look at pictures. */
export function toBlob(this: HTMLCanvasElement, take: (picture: Blob) => void): void {
  // Calls back before it returns, not later as a browser does.
  take(new Blob([`${this.width}×${this.height}`], { type: 'image/png' }));
}

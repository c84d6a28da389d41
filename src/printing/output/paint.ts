/** Paints the drawing of a paper: on the screen, and as the dots of a printer. */
import { bytesOfBase64 } from '../../base/encodings.ts';
import type { Box, Drawing, Font, FrameMark, PictureMark, TextMark } from '../drawing/Drawing.ts';
import type { Raster } from './printers.ts';

/** For the fonts that a layout names and the device lacks. */
const SIMILAR = 'Arial, "Noto Sans", "Noto Sans Arabic", sans-serif';

const cssOf = ({ name, size, isBold }: Font): string =>
  `${isBold ? 'bold ' : ''}${size}px ${name ? `"${name.replace(/["\\]/g, '')}", ` : ''}${SIMILAR}`;

let ruler: CanvasRenderingContext2D | undefined;

/** How wide a line of text comes out, in units. */
export function widthOf(text: string, font: Font): number {
  ruler ??= document.createElement('canvas').getContext('2d')!;
  ruler.font = cssOf(font);
  return ruler.measureText(text).width;
}

/**
 * Paints what stands on a paper from `top` on, over this height. A canvas shows only so much: browsers leave a very high one blank, and
 * small phones run out of memory before.
 */
export async function paint(
  drawing: Drawing,
  context: CanvasRenderingContext2D,
  top = 0,
  height = drawing.height,
): Promise<void> {
  const pictures = await picturesOf(drawing);
  const isSeen = ({ y, height: size }: Pick<Box, 'y' | 'height'>) => y < top + height && y + size > top;
  context.save();
  context.fillStyle = '#fff';
  context.fillRect(0, 0, drawing.width, height);
  context.translate(0, -top);
  context.fillStyle = context.strokeStyle = '#000';
  for (const mark of drawing.marks) {
    if (mark.kind === 'bars') {
      for (const bar of mark.bars) if (isSeen(bar)) context.fillRect(bar.x, bar.y, bar.width, bar.height);
    } else if (mark.kind === 'text') {
      // No letter is higher than two lines.
      const { size } = mark.font;
      if (isSeen({ y: mark.y - size, height: 2 * size })) paintText(mark, context);
    } else if (isSeen({ y: mark.y - 1, height: mark.height + 2 })) {
      if (mark.kind === 'frame') paintFrame(mark, context, drawing);
      else {
        const picture = pictures.get(mark.png);
        if (picture) context.drawImage(picture, mark.x, mark.y, mark.width, mark.height);
      }
    }
  }
  context.restore();
}

function paintText({ text, x, y, align, font, isRightToLeft }: TextMark, context: CanvasRenderingContext2D) {
  context.font = cssOf(font);
  context.textAlign = align;
  context.textBaseline = 'middle';
  context.direction = isRightToLeft ? 'rtl' : 'ltr';
  context.fillText(text, x, y);
}

/** A line covers whole dots, also the last ones of the paper. */
function paintFrame(
  { x, y, width, height, dashes }: FrameMark,
  context: CanvasRenderingContext2D,
  paper: Drawing,
) {
  const [left, top] = [Math.round(x), Math.round(y)];
  const right = Math.min(Math.round(x + width), paper.width - 1);
  const bottom = Math.min(Math.round(y + height), paper.height - 1);
  context.setLineDash([...dashes]);
  context.strokeRect(left + 0.5, top + 0.5, right - left, bottom - top);
}

const decoded = new WeakMap<Drawing, Promise<ReadonlyMap<string, ImageBitmap>>>();

/** The pictures of a drawing, decoded once however often it is painted. */
function picturesOf(drawing: Drawing): Promise<ReadonlyMap<string, ImageBitmap>> {
  const known = decoded.get(drawing);
  if (known) return known;
  const marks = drawing.marks.filter((mark): mark is PictureMark => mark.kind === 'picture');
  const pictures = Promise.all(
    [...new Set(marks.map(({ png }) => png))].map(async (png) => {
      try {
        return [[png, await createImageBitmap(new Blob([bytesOfBase64(png)]))] as const];
      } catch {
        // A damaged logo keeps no paper from being printed.
        return [];
      }
    }),
  ).then((found) => new Map(found.flat()));
  decoded.set(drawing, pictures);
  return pictures;
}

/** The rows that are painted at once. */
const STRIP = 512;

interface Strip {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
  top: number;
}

/** The drawing piece by piece, from the top. They share one canvas. */
export async function* stripsOf(drawing: Drawing): AsyncGenerator<Strip> {
  const canvas = document.createElement('canvas');
  canvas.width = drawing.width;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  for (let top = 0; top < drawing.height; top += STRIP) {
    canvas.height = Math.min(STRIP, drawing.height - top);
    await paint(drawing, context, top, canvas.height);
    yield { canvas, context, top };
  }
}

/** The drawing as a printer prints it: each dot is black or white. */
export async function rasterOf(drawing: Drawing): Promise<Raster> {
  const { width, height } = drawing;
  const length = Math.ceil(width / 8);
  const rows = new Uint8Array(length * height);
  for await (const { canvas, context, top } of stripsOf(drawing)) {
    const { data } = context.getImageData(0, 0, width, canvas.height);
    const dots = new Uint32Array(data.buffer);
    for (let row = 0; row < canvas.height; row++)
      for (let x = 0; x < width; x++) {
        const dot = row * width + x;
        if (dots[dot] !== WHITE && isBlack(data, dot * 4))
          rows[(top + row) * length + (x >> 3)]! |= 0x80 >> (x & 7);
      }
  }
  return { width, height, rows };
}

const WHITE = 0xffffffff;

/** The darker two thirds of all colours are black on paper. */
const isBlack = (colors: Uint8ClampedArray, at: number): boolean =>
  30 * colors[at]! + 59 * colors[at + 1]! + 11 * colors[at + 2]! <= 17_000;

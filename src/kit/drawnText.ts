/** Texts on a canvas, such as a print preview: broken into lines, and laid out for either way of reading. */

export interface DrawnText {
  text: string;
  x: number;
  y: number;
  /** As in CSS: "12px Arial". */
  font: string;
  align?: 'start' | 'center' | 'end';
  baseline?: CanvasTextBaseline;
  /** Lines are broken at this width; without it only where the text breaks them. */
  width?: number;
  fill?: string;
  stroke?: string;
}

export interface Surface {
  context: CanvasRenderingContext2D;
  width: number;
  isRtl: boolean;
  /** Right to left, positions are counted from the right edge. */
  flipsText: boolean;
}

/** How far below the upper edge of its line a text stands, in line heights. */
const FIRST_BASELINE = 0.78;

/** What lies above `y`, in heights of the text. */
const ABOVE: Record<CanvasTextBaseline, number> = {
  top: 0,
  hanging: 0,
  middle: 0.5,
  alphabetic: 0.8,
  ideographic: 1,
  bottom: 1,
};

export function drawText({ context, width, isRtl, flipsText }: Surface, drawn: DrawnText): void {
  const { text, font, baseline = 'alphabetic', fill = '#000', stroke = 'none' } = drawn;
  if (!text) return;
  context.font = font;
  context.direction = isRtl ? 'rtl' : 'ltr';
  context.textAlign = 'start';
  context.textBaseline = 'alphabetic';

  const lines = getWrapText(context, text, drawn.width);
  const widths = lines.map((line) => context.measureText(line).width);
  const blockWidth = Math.max(...widths);
  const lineHeight = getLineHeight(context);
  const top = drawn.y - ABOVE[baseline] * lineHeight * lines.length;

  let { x, align = 'start' } = drawn;
  if (isRtl && flipsText) {
    x = width - x;
    if (align !== 'center') align = align === 'start' ? 'end' : 'start';
  }
  if (align === 'end') x -= blockWidth;
  if (align === 'center') x -= blockWidth / 2;
  // Right to left, a text is placed by its right edge.
  if (isRtl) x += blockWidth;

  lines.forEach((line, index) => {
    const room = blockWidth - widths[index]!;
    const shift = align === 'center' ? room / 2 : (align === 'end') !== isRtl ? room : 0;
    const lineX = isRtl ? x - shift : x + shift;
    const lineY = top + (index + FIRST_BASELINE) * lineHeight;
    if (fill !== 'none') {
      context.fillStyle = fill;
      context.fillText(line, lineX, lineY);
    }
    if (stroke !== 'none') {
      context.strokeStyle = stroke;
      context.strokeText(line, lineX, lineY);
    }
  });
}

function getLineHeight(context: CanvasRenderingContext2D): number {
  const { fontBoundingBoxAscent, fontBoundingBoxDescent } = context.measureText('');
  return fontBoundingBoxAscent + fontBoundingBoxDescent;
}

/** Breaks a text between words, and a word only where it is wider than a whole line. */
export function getWrapText(context: CanvasRenderingContext2D, text: string, width = Infinity): string[] {
  const fits = (line: string): boolean => context.measureText(line).width <= width;
  return text.split(/\r?\n/).flatMap((paragraph) => {
    const lines: string[] = [];
    let line = '';
    for (const word of paragraph.split(' ')) {
      const longer = line ? `${line} ${word}` : word;
      if (fits(longer)) {
        line = longer;
        continue;
      }
      if (line) lines.push(line);
      line = '';
      for (const character of word) {
        if (line && !fits(line + character)) {
          lines.push(line);
          line = '';
        }
        line += character;
      }
    }
    return [...lines, line];
  });
}

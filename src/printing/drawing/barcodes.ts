/** Barcodes as bars of whole dots: a printer blurs what lies between two of them, and scanners then read nothing. */
import {
  code39,
  code128,
  type DrawingContext,
  datamatrix,
  ean2,
  ean5,
  ean8,
  ean13,
  interleaved2of5,
  itf14,
  msi,
  pdf417,
  pharmacode,
  type RenderOptions,
  rationalizedCodabar,
  upca,
  upce,
} from '@bwip-js/browser';
import { encode } from 'uqr';
import type { Box, Mark } from './Drawing.ts';

/** How much of a QR code may be damaged, from little to much. */
export type ErrorLevel = 'L' | 'M' | 'Q' | 'H';

interface Room {
  /** Of the whole paper. */
  width: number;
  /** Where the band ends, and another one may begin. */
  bottom: number;
}

/** A kind of bars, which can need the text in another form. */
type Linear = [encoder: typeof code128, form?: (text: string) => string, checkDigit?: string];

/** By the names that layouts have for them. All others are a CODE128. */
const LINEAR: Record<string, Linear> = {
  CODE39: [code39, (text) => text.toUpperCase()],
  EAN13: [ean13],
  EAN8: [ean8],
  EAN5: [ean5],
  EAN2: [ean2],
  UPC: [upca],
  UPCE: [upce, (text) => text.padStart(7, '0')],
  ITF14: [itf14],
  ITF: [interleaved2of5],
  MSI: [msi],
  MSI10: [msi, undefined, 'mod10'],
  MSI11: [msi, undefined, 'mod11'],
  MSI1010: [msi, undefined, 'mod1010'],
  MSI1110: [msi, undefined, 'mod1110'],
  PHARMACODE: [pharmacode],
  CODABAR: [rationalizedCodabar, (text) => (/^[a-d]/i.test(text) ? text.toUpperCase() : `A${text}A`)],
};

/** Of bars and stacked codes, whatever the box: what scanners are used to. */
const DOTS = 2;

/** The text under the bars. */
const font = { name: '', size: 20, isBold: false };
const TEXT_HEIGHT = 24;

interface BarcodeRequest {
  text: string;
  /** Its kind, in small or large letters. */
  Symbology: string;
  /** Of a QR code. */
  ecLevel: ErrorLevel;
}

/** Draws nothing where the kind cannot hold the text, such as letters in an EAN. */
export function getBarcode({ text, Symbology, ecLevel }: BarcodeRequest, box: Box, room: Room): Mark[] {
  const kind = Symbology.toUpperCase();
  try {
    if (kind === 'QRCODE') return [inBox(qrFor(box, text, ecLevel), box)];
    if (kind === 'DATAMATRIX') return [inBox(modulesOf(datamatrix, { text }), box)];
    if (kind === 'PDF417') {
      const rows = modulesOf(pdf417, { text });
      return [barsOf(rows, box, dotsFor(rows, box, room))];
    }
    return drawLinear(text, LINEAR[kind] ?? [code128], box, room);
  } catch {
    return [];
  }
}

function drawLinear(text: string, [encoder, form, checktype]: Linear, box: Box, room: Room): Mark[] {
  const check = checktype ? { includecheck: true, checktype } : {};
  const [row] = modulesOf(encoder, { text: form ? form(text) : text, ...check });
  const dots = dotsFor([row!], box, room);
  // The text may not run into the next band. Very low bars have none.
  const free = room.bottom - box.y - TEXT_HEIGHT;
  const hasText = free >= box.height / 2;
  const height = hasText ? Math.min(box.height, free) : box.height;
  const bars = barsOf([row!], box, dots, height);
  if (!hasText) return [bars];
  const [x, y] = [box.x + (row!.length * dots) / 2, box.y + height + TEXT_HEIGHT / 2];
  return [bars, { kind: 'text', text, x, y, align: 'center', font, isRightToLeft: false }];
}

// Dark and light modules in rows. Bars are a single row.

const LESS: Partial<Record<ErrorLevel, ErrorLevel>> = { H: 'Q', Q: 'M', M: 'L' };

/**
 * No phone reads modules of a single dot. Where a long text, such as that of an e-invoice, would make them so small, less of the code may be
 * damaged: it has fewer of them then.
 */
function qrFor(box: Box, text: string, level: ErrorLevel): boolean[][] {
  const less = LESS[level];
  if (!less) return rowsOfQr(text, level);
  try {
    const rows = rowsOfQr(text, level);
    if (2 * rows.length <= Math.min(box.width, box.height)) return rows;
  } catch {
    // Only less has room for the text.
  }
  return qrFor(box, text, less);
}

/**
 * To find the mask that mixes dark and light best takes most of the time, and a phone has little of it before the first print. Long texts
 * such as those of invoices are mixed as well by the third one.
 */
const rowsOfQr = (text: string, ecc: ErrorLevel): boolean[][] =>
  encode(text, { ecc, border: 0, maskPattern: text.length > 100 ? 2 : -1 }).data;

/** The encoder draws bars and outlines. Each of their edges turns light to dark, or dark to light, from there to the right. */
function modulesOf(encoder: typeof code128, options: Omit<RenderOptions, 'bcid'>): boolean[][] {
  let edges: boolean[][] = [];
  const addEdge = (x: number, from: number, to: number) => {
    for (const row of edges.slice(Math.min(from, to), Math.max(from, to))) {
      if (x < row.length) row[x] = !row[x];
    }
  };
  const drawing: DrawingContext<void> = {
    scale: () => [1, 1],
    measure: () => ({ width: 0, ascent: 0, descent: 0 }),
    init: (width, height) => {
      edges = Array.from({ length: height }, () => Array<boolean>(width).fill(false));
    },
    line: (middle, _top, _end, _bottom, width) => {
      const left = Math.floor(middle - width / 2);
      addEdge(left, 0, 1);
      addEdge(left + width, 0, 1);
    },
    polygon: (points) => {
      points.forEach(([x, y], index) => {
        const [nextX, nextY] = points[(index + 1) % points.length]!;
        if (x === nextX) addEdge(x, y, nextY);
      });
    },
    hexagon: () => {},
    ellipse: () => {},
    fill: () => {},
    text: () => {},
    end: () => {},
  };
  encoder({ bcid: '', scale: 1, showborder: false, ...options }, drawing);
  return edges.map((row) => {
    let isDark = false;
    return row.map((isEdge) => {
      isDark = isDark !== isEdge;
      return isDark;
    });
  });
}

/** Where bars would not fit onto the paper, thinner ones can be read all the same. */
const dotsFor = (rows: readonly boolean[][], { x }: Box, room: Room): number =>
  x + rows[0]!.length * DOTS <= room.width ? DOTS : 1;

/** Square codes fill their box as far as whole dots can, and stand in its middle. */
function inBox(rows: readonly boolean[][], { x, y, width, height }: Box): Mark {
  const size = rows.length;
  const dots = Math.max(1, Math.floor(Math.min(width, height) / size));
  const shift = (room: number) => Math.max(0, Math.floor((room - size * dots) / 2));
  return barsOf(rows, { x: x + shift(width), y: y + shift(height) }, dots);
}

/** Neighbours are one bar. */
function barsOf(
  rows: readonly boolean[][],
  { x, y }: Pick<Box, 'x' | 'y'>,
  dots: number,
  height = dots,
): Mark {
  const bars: Box[] = [];
  rows.forEach((row, index) => {
    for (let start = row.indexOf(true); start >= 0; ) {
      const light = row.indexOf(false, start);
      const end = light < 0 ? row.length : light;
      bars.push({ x: x + start * dots, y: y + index * dots, width: (end - start) * dots, height });
      start = row.indexOf(true, end);
    }
  });
  return { kind: 'bars', bars };
}

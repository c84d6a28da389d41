/**
 * A paper as a PDF file, for print dialogs and for sharing. Its letters are those of one font, which has Arabic and Latin ones and
 * travels in the file: so a paper looks the same wherever it is opened.
 */
import regularUrl from '@expo-google-fonts/amiri/400Regular/Amiri_400Regular.ttf?url';
import boldUrl from '@expo-google-fonts/amiri/700Bold/Amiri_700Bold.ttf?url';
import bidiFactory from 'bidi-js';
import { create, type Font, type GlyphRun } from 'fontkit';
import PDFDocument from 'pdfkit';
import { pauses } from '../../base/async.ts';
import type { Drawing, FrameMark, Mark, TextMark } from '../drawing/Drawing.ts';
import { widthOf } from './paint.ts';

type Pdf = InstanceType<typeof PDFDocument>;

/** PDF files are measured in 72nds of an inch, and drawings in hundredths. */
const POINTS = 0.72;

const fonts = new Map<string, Promise<Font>>();

/** A font stays: the next paper is there sooner. */
function fontAt(url: string): Promise<Font> {
  const font = fonts.get(url) ?? readFont(url);
  fonts.set(url, font);
  font.catch(() => fonts.delete(url));
  return font;
}

/** A few long papers. */
const MOST_RUNS = 2000;

async function readFont(url: string): Promise<Font> {
  const response = await fetch(url);
  const font = create(new Uint8Array(await response.arrayBuffer())) as Font;
  const layout = font.layout.bind(font);
  // Among nothing but digits it would take the Arabic point for the decimal one.
  const scriptOf = (text: string) => (RIGHT_TO_LEFT.test(text) ? undefined : 'latn');
  // A text is measured and written by several calls, and placing its letters is most of the work.
  const runs = new Map<string, GlyphRun>();
  font.layout = ((text: string, features?: string[]) => {
    const key = `${features} ${text}`;
    if (runs.size > MOST_RUNS) runs.clear();
    const run = runs.get(key) ?? layout(text, features, scriptOf(text));
    runs.set(key, run);
    // Whoever asks scales the places that he gets.
    const positions = run.positions.map((position) => ({ ...position }));
    return Object.assign(Object.create(Object.getPrototypeOf(run)), run, { positions });
  }) as Font['layout'];
  return font;
}

/** Its pages are as high as what stands on them, and sheets at least `pageHeight`, in units. */
export async function makePdf(drawing: Drawing, pageHeight = 0): Promise<Blob> {
  const [regular, bold] = await Promise.all([fontAt(regularUrl), fontAt(boldUrl)]);
  // The types know no fonts that have been read.
  const pdf = new PDFDocument({ autoFirstPage: false, font: regular as never });
  pdf.registerFont('regular', regular as never).registerFont('bold', bold as never);
  const parts: Uint8Array<ArrayBuffer>[] = [];
  pdf.on('data', (part) => parts.push(part));
  const isWritten = new Promise((resolve) => pdf.on('end', resolve));
  const starts = [0, ...drawing.pageStarts];
  // A short receipt has nothing but white below it.
  const isReceipt = starts.length === 1 && drawing.width < pageHeight / 2;
  const least = isReceipt ? 0 : pageHeight;
  const pause = pauses();
  for (const [page, start] of starts.entries()) {
    const end = starts[page + 1] ?? drawing.height;
    const size = [drawing.width * POINTS, Math.max(end - start, least) * POINTS];
    pdf.addPage({ size, margin: 0 }).scale(POINTS).translate(0, -start).lineWidth(1);
    for (const mark of drawing.marks) {
      const at = topOf(mark);
      if (at < start || at >= end) continue;
      write(pdf, mark);
      await pause();
    }
  }
  pdf.end();
  await isWritten;
  return new Blob(parts, { type: 'application/pdf' });
}

/** What decides on which page it stands. */
const topOf = (mark: Mark): number => (mark.kind === 'bars' ? (mark.bars[0]?.y ?? 0) : mark.y);

function write(pdf: Pdf, mark: Mark): void {
  if (mark.kind === 'text') writeText(pdf, mark);
  else if (mark.kind === 'frame') writeFrame(pdf, mark);
  else if (mark.kind === 'bars') {
    for (const { x, y, width, height } of mark.bars) pdf.rect(x, y, width, height);
    pdf.fill('black');
  } else {
    const { x, y, width, height, png } = mark;
    try {
      pdf.image(`data:image/png;base64,${png}`, x, y, { width, height });
    } catch {
      // A damaged logo keeps no paper from being read.
    }
  }
}

function writeFrame(pdf: Pdf, { x, y, width, height, dashes }: FrameMark): void {
  pdf.save();
  // Gaps of no length make a whole line.
  if (dashes.length > 0 && !dashes.includes(0)) pdf.dash(dashes as never);
  pdf.rect(x, y, width, height).stroke('black').restore();
}

const bidi = bidiFactory();

/** Text whose first letter is one that the font writes from right to left by itself. */
const RIGHT_TO_LEFT = /^[\p{Script=Common}\p{Script=Inherited}]*[\p{Script=Arabic}\p{Script=Hebrew}]/u;

/** A line in the order in which it is seen: parts that are written in one direction, from left to right. */
export function partsOf(text: string, isRightToLeft: boolean): string[] {
  const levels = bidi.getEmbeddingLevels(text, isRightToLeft ? 'rtl' : 'ltr');
  const order = bidi.getReorderedIndices(text, levels);
  const parts: string[] = [];
  for (let at = 0; at < order.length; ) {
    const level = levels.levels[order[at]!]!;
    let seen = '';
    for (; at < order.length && levels.levels[order[at]!] === level; at++) {
      const letter = text[order[at]!]!;
      seen += level % 2 ? (bidi.getMirroredCharacter(letter) ?? letter) : letter;
    }
    parts.push(RIGHT_TO_LEFT.test(seen) ? [...seen].reverse().join('') : seen);
  }
  return parts;
}

/** The letters of this font are small for their size. */
const LARGER = 1.1;
/** Where the middle of a line lies, above the foot of its letters. */
const MIDDLE = 0.31;

/** Lets the font join and place its letters in each part as a whole, and not word by word. */
const WHOLE = { features: [], lineBreak: false };

function writeText(pdf: Pdf, { text, x, y, align, font, isRightToLeft }: TextMark): void {
  pdf
    .font(font.isBold ? 'bold' : 'regular')
    .fontSize(font.size * LARGER)
    .fillColor('black');
  const parts = partsOf(text, isRightToLeft).map((part) => ({ part, width: pdf.widthOfString(part, WHOLE) }));
  const width = parts.reduce((sum, part) => sum + part.width, 0);
  // The lines are those of the drawing, whose font may be narrower.
  const scale = Math.min(1, widthOf(text, font) / width || 1);
  pdf.save().translate(x, y).scale(scale, 1);
  let at = { left: 0, center: -width / 2, right: -width }[align];
  for (const { part, width } of parts) {
    pdf.text(part, at, 0, { ...WHOLE, baseline: -MIDDLE * font.size });
    at += width;
  }
  pdf.restore();
}

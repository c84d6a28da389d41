/**
 * A paper as it is drawn: once for the screen, the printer and the PDF file, which only paint it. So all of them break lines and pages
 * alike. One unit is a dot of the printer, and a hundredth of an inch in a PDF file.
 */
export interface Drawing {
  width: number;
  height: number;
  /** Where the pages after the first begin, from the top of the paper. */
  pageStarts: readonly number[];
  /** In the order in which they are painted. */
  marks: readonly Mark[];
}

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type Mark = TextMark | FrameMark | PictureMark | BarsMark;

/** A line of text. */
export interface TextMark {
  kind: 'text';
  text: string;
  /** Where it begins, has its middle, or ends, as `align` says; `y` is the middle of the line. */
  x: number;
  y: number;
  align: 'left' | 'center' | 'right';
  font: Font;
  /** Arabic and Hebrew: what decides on which side a line with other words and numbers begins. */
  isRightToLeft: boolean;
}

export interface Font {
  /** As the layout names it; few devices have it. */
  name: string;
  size: number;
  isBold: boolean;
}

export interface FrameMark extends Box {
  kind: 'frame';
  /** Lengths of dashes and gaps; empty for a whole line. */
  dashes: readonly number[];
}

export interface PictureMark extends Box {
  kind: 'picture';
  /** A PNG picture in Base64. */
  png: string;
}

/** The dark parts of a barcode. */
export interface BarsMark {
  kind: 'bars';
  bars: readonly Box[];
}

/** What a paper says, line by line, for those who hear it. */
export function linesOf({ marks }: Drawing): string[] {
  const lines = new Map<number, TextMark[]>();
  for (const mark of marks) {
    if (mark.kind === 'text') lines.set(mark.y, [...(lines.get(mark.y) ?? []), mark]);
  }
  return [...lines].sort(([a], [b]) => a - b).map(([, line]) => line.map(({ text }) => text).join(' '));
}

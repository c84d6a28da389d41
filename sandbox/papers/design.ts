/**
 * Designs papers: a paper is a list of parts, a part is a list of rows, and the cells of a row share its width. Nothing is placed by hand.
 * One description gives the layouts of all languages; Arabic papers are mirrored.
 */
import type { Box } from '../../src/printing/drawing/Drawing.ts';
import {
  type Band,
  type Binding,
  type CalculatedField,
  type Control,
  type Label,
  type PrintLayout,
  TLK001,
  TLK002,
} from '../../src/printing/drawing/PrintLayout.ts';

export type Words = readonly [english: string, arabic: string, french: string];

/** What a paper is printed on. All lengths are dots of a small printer, or hundredths of an inch of a page. */
export interface Sheet {
  width: number;
  margin: number;
  /** In inches; 0 for paper from a roll. */
  pageHeight: number;
  /** How much thicker than one unit lines are. */
  thickness: number;
  sizes: Record<Size, number>;
}
type Size = 'small' | 'normal' | 'strong' | 'title' | 'total';

/** 3 inches wide, of which the printer reaches 576 dots. Below 20 dots its letters run together. */
export const receipt: Sheet = {
  width: 576,
  margin: 8,
  pageHeight: 0,
  thickness: 1,
  sizes: { small: 20, normal: 23, strong: 27, title: 36, total: 38 },
};

/** A4. */
export const page: Sheet = {
  width: 827,
  margin: 50,
  pageHeight: 11.69,
  thickness: 0,
  sizes: { small: 12, normal: 14, strong: 16, title: 26, total: 20 },
};

interface Look {
  /** Its share of the row. The others divide what is left. */
  width?: number;
  size?: Size;
  bold?: boolean;
  /**
   * `end` is the left side in Arabic. Figures stand at the right of their column in all languages: only so do their decimals stand one
   * below the other.
   */
  align?: 'start' | 'center' | 'end' | 'figure';
  /** For how many lines of text there is room. */
  lines?: number;
}

/** What stands in a row: a text, a field of the data, a picture or a code. */
export interface Cell extends Look {
  words?: Words;
  /** `InvoiceHeader.InvoiceNumber`; a field whose name ends in `Lan` is the one of the paper's language. */
  field?: string;
  format?: string;
  /** Computes the field, where the data do not have it. */
  expression?: string | Words;
  /** A PNG picture in Base64, or one of the data. */
  picture?: { png: string } | { field: string };
  /** The field that a QR code says. */
  qr?: string;
  /** In lines of this size, for pictures and codes. */
  height?: number;
}

export interface Row {
  cells: readonly Cell[];
  /** What is left free above it, as a share of a normal line. */
  above?: number;
  /** A line across the paper. */
  isRule?: boolean;
  /** False leaves it out on French papers. */
  isFrench?: boolean;
  /** Rows that stand side by side, each list with its share of the width. */
  columns?: readonly { width: number; rows: readonly Row[] }[];
}

/** A part of a paper. */
export interface Part {
  /** The data set that it repeats its rows for. Without any rows there, the whole part is left out. */
  over?: string;
  heading?: readonly Row[];
  rows: readonly Row[];
  /** What follows its last row. */
  ending?: readonly Row[];
}

export const say = (words: Words, look: Look = {}): Cell => ({ words, ...look });
export const field = (field: string, look: Look & { format?: string } = {}): Cell => ({ field, ...look });
/** With as many decimals as the company's money has. */
export const money = (field: string, look: Look = {}): Cell => ({
  field,
  format: '#,##0',
  align: 'figure',
  ...look,
});
export const moment = (field: string, look: Look = {}): Cell => ({ field, format: 'd/m/Y g:i A', ...look });
export const day = (field: string, look: Look = {}): Cell => ({ field, format: 'd/m/Y', ...look });

export const row = (...cells: Cell[]): Row => ({ cells });
export const below = (above: number, row: Row): Row => ({ ...row, above });
export const rule: Row = { cells: [], isRule: true };

const LINE_HEIGHT = 1.36;

/** What ends a list on each page, and keeps it away from the edge. */
const FOOT: readonly Row[] = [rule, { cells: [], above: 1.5 }];

interface Area {
  x: number;
  y: number;
  width: number;
}

/** The layouts of a paper in one language: 0 English, 1 Arabic, 2 French. */
export function design(parts: readonly Part[], sheet: Sheet, language: number): PrintLayout[] {
  const designer = new Designer(sheet, language);
  return sheet.pageHeight > 0 ? [designer.onPages(parts)] : designer.onRoll(parts);
}

class Designer {
  #sheet: Sheet;
  #language: number;
  #computed: CalculatedField[] = [];

  constructor(sheet: Sheet, language: number) {
    this.#sheet = sheet;
    this.#language = language;
  }

  /** A roll has no pages, so each part is a layout of its own, which is left out where it has nothing to say. */
  onRoll(parts: readonly Part[]): PrintLayout[] {
    return parts.map(({ ending = [], heading = [], over, rows }) =>
      this.#layout(
        'TLK002',
        over
          ? [
              this.#band(TLK002.pageHeader, heading),
              this.#band(TLK002.detail, rows),
              this.#band(TLK002.reportFooter, ending),
            ]
          : [this.#band(TLK002.reportHeader, [...heading, ...rows])],
      ),
    );
  }

  /** Lists go on over the pages, each below its heading. What follows the last one stays together. */
  onPages(parts: readonly Part[]): PrintLayout {
    const last = parts.findLastIndex(({ over }) => over);
    const bands = parts.flatMap(({ ending = [], heading = [], over, rows }, index) => {
      if (over)
        return [
          this.#band(TLK001.pageHeader, heading),
          this.#band(TLK001.detail, rows),
          this.#band(TLK001.pageFooter, FOOT),
          this.#band(TLK001.reportFooter, ending),
        ];
      return this.#band(index < last ? TLK001.reportHeader : TLK001.reportFooter, [...heading, ...rows]);
    });
    return this.#layout('TLK001', bands);
  }

  #layout(LayoutVersion: PrintLayout['LayoutVersion'], Bands: Band[]): PrintLayout {
    const CalcFields = this.#computed;
    this.#computed = [];
    return { LayoutVersion, width: this.#sheet.width, Bands, CalcFields };
  }

  #band(BandCategory: number, rows: readonly Row[]): Band {
    const { margin, width } = this.#sheet;
    const Controls: Control[] = [];
    const Height = this.#place(rows, { x: margin, y: 0, width: width - 2 * margin }, Controls);
    return { BandCategory, Height: Math.ceil(Height), PageBreak: 0, GroupFields: [], Controls };
  }

  /** Places rows one below the other. Answers where they end. */
  #place(rows: readonly Row[], { x, y, width }: Area, controls: Control[]): number {
    const line = this.#sheet.sizes.normal * LINE_HEIGHT;
    let top = y;
    for (const { above = 0, cells, columns, isFrench = true, isRule } of rows) {
      if (!isFrench && this.#language === 2) continue;
      top += above * line;
      if (isRule) {
        const box = { x, y: top + line * 0.3, width, height: this.#sheet.thickness };
        controls.push({ ...this.#text({}, box), hasBorder: true });
        top += line * 0.6;
      } else if (columns) {
        let left = x;
        const ends = columns.map((column) => {
          const area = { x: left, y: top, width: width * column.width };
          left += area.width;
          return this.#place(column.rows, area, controls);
        });
        top = Math.max(...ends);
      } else if (cells.length > 0) top += this.#placeCells(cells, { x, y: top, width }, controls);
    }
    return top;
  }

  #placeCells(cells: readonly Cell[], { x, y, width }: Area, controls: Control[]): number {
    const height = Math.max(...cells.map((cell) => this.#heightOf(cell)));
    const taken = cells.reduce((sum, cell) => sum + (cell.width ?? 0), 0);
    const others = cells.filter((cell) => cell.width === undefined).length;
    let left = x;
    for (const cell of cells) {
      const share = width * (cell.width ?? (1 - taken) / others);
      controls.push(...this.#control(cell, { x: left, y, width: share, height }));
      left += share;
    }
    return height;
  }

  #heightOf({ height, lines = 1, size = 'normal' }: Cell): number {
    const { sizes } = this.#sheet;
    return height === undefined ? sizes[size] * LINE_HEIGHT * lines : height * sizes.normal * LINE_HEIGHT;
  }

  #control(cell: Cell, box: Box): Control[] {
    const { picture, qr } = cell;
    if (qr)
      return [
        { kind: 'barcode', ...this.#square(cell, box), binding: this.#binding(qr), Symbology: 'QRCODE' },
      ];
    if (!picture) return cell.field || cell.words ? [this.#text(cell, box)] : [];
    const source = 'png' in picture ? { Picture: picture.png } : { binding: this.#binding(picture.field) };
    return [{ kind: 'picture', ...this.#square(cell, box), ...source }];
  }

  #text({ align = 'start', bold, expression, field, format, size = 'normal', words }: Cell, box: Box): Label {
    const binding = field ? this.#binding(field) : undefined;
    if (binding && expression) {
      const text = typeof expression === 'string' ? expression : expression[this.#language]!;
      this.#computed.push({ ...binding, Expression: this.#inLanguage(text) });
    }
    return {
      kind: 'label',
      ...this.#mirrored(box),
      hasBorder: false,
      FontName: '',
      FontSize: this.#sheet.sizes[size],
      isBold: bold ?? false,
      binding,
      Text: binding ? undefined : (words?.[this.#language] ?? ''),
      StringFormat: format ?? '',
      TextAligment: this.#sideOf(align),
      sumType: 'None',
      SumFunction: '',
    };
  }

  /** Pictures and codes are square, and stand where a text would. */
  #square({ align = 'center' }: Cell, { x, y, width, height }: Box): Box {
    const size = Math.min(width, height);
    const free = width - size;
    return this.#mirrored({
      x: x + (align === 'center' ? free / 2 : align === 'start' ? 0 : free),
      y,
      width: size,
      height: size,
    });
  }

  /** In whole units, whose edges meet. */
  #mirrored({ x, y, width, height }: Box): Box {
    const left = Math.round(this.#isMirrored ? this.#sheet.width - x - width : x);
    const right = Math.round(this.#isMirrored ? this.#sheet.width - x : x + width);
    const top = Math.round(y);
    return { x: left, y: top, width: right - left, height: Math.round(y + height) - top };
  }

  #sideOf(align: Look['align']): Label['TextAligment'] {
    if (align === 'center') return 'center';
    if (align === 'figure') return 'right';
    return (align === 'start') === this.#isMirrored ? 'right' : 'left';
  }

  #binding(path: string): Binding {
    const [TableName, DataMember] = this.#inLanguage(path).split('.') as [string, string];
    return { TableName, DataMember };
  }

  #inLanguage(names: string): string {
    return names.replace(/Lan(?=\]|$)/g, `Lan${this.#language + 1}`);
  }

  get #isMirrored(): boolean {
    return this.#language === 1;
  }
}

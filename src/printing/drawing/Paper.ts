/** A paper on which bands are drawn one below the other, each with the rows of the data that are current. */
import { exact } from '../../core/utils/numbers.ts';
import type { PrintData } from '../printData.ts';
import { type ErrorLevel, getBarcode } from './barcodes.ts';
import type { Box, Mark } from './Drawing.ts';
import { fitText, type WidthOf } from './fitText.ts';
import { getDateFormat, getNumberFormat } from './formats.ts';
import type { Band, Binding, Control, Label, PrintLayout } from './PrintLayout.ts';

export interface DrawOptions {
  /** In units; 0 for a paper without end. */
  pageHeight: number;
  widthOf: WidthOf;
  /** Of numbers whose format tells none: those of the company's money. */
  decimals: number;
  /** Of the frames round labels: lengths of dashes and gaps. */
  dashes: readonly number[];
  /** How much of a QR code may be damaged. */
  ecLevel: ErrorLevel;
}

/** Pictures lie over the texts of their band, and barcodes over both. */
const ORDER: readonly Control['kind'][] = ['label', 'picture', 'barcode'];

export class Paper {
  readonly marks: Mark[] = [];
  readonly pageStarts: number[] = [];
  /** Where the next band begins. */
  y = 0;
  /** Rows are added, sorted and completed here, and never in the caller's data. */
  readonly data: PrintData;
  /** The current row of each data set; the first one where none is named. */
  current: Record<string, number> = {};
  /** What labels with a sum show. */
  sums = new Map<Label, unknown>();
  readonly options: DrawOptions;
  #layout: PrintLayout | undefined;

  constructor(data: PrintData, options: DrawOptions) {
    this.data = data;
    this.options = options;
  }

  /** Another layout goes on where the last one has ended. */
  begin(layout: PrintLayout): void {
    this.#layout = layout;
    this.current = {};
    this.sums = new Map();
  }

  startPage(): void {
    this.pageStarts.push(this.y);
  }

  /** How much of the page is used. */
  get used(): number {
    return this.y - (this.pageStarts.at(-1) ?? 0);
  }

  /** A layout that follows another one goes on below it, or on a new page where its first bands have no room. */
  makeRoom(height: number): void {
    const { pageHeight } = this.options;
    if (pageHeight > 0 && this.used > 0 && this.used + height > pageHeight) this.startPage();
  }

  draw(bands: readonly (Band | undefined)[]): void {
    for (const band of bands) if (band && band.Height > 0) this.#drawBand(band);
  }

  #drawBand({ Controls, Height }: Band): void {
    const bottom = this.y + Height;
    for (const kind of ORDER) {
      for (const control of Controls) if (control.kind === kind) this.#drawControl(control, bottom);
    }
    this.y = bottom;
  }

  #drawControl(control: Control, bottom: number): void {
    const box: Box = { x: control.x, y: this.y + control.y, width: control.width, height: control.height };
    if (control.kind === 'label') this.#drawLabel(control, box);
    if (control.kind === 'picture') {
      const png = control.binding ? this.#textOf(control.binding) : control.Picture;
      if (png) this.marks.push({ kind: 'picture', ...box, png });
    }
    if (control.kind === 'barcode' && control.binding) {
      const text = this.#textOf(control.binding);
      const { Symbology } = control;
      const { ecLevel } = this.options;
      const room = { width: this.#layout!.width, bottom };
      if (text) this.marks.push(...getBarcode({ text, Symbology, ecLevel }, box, room));
    }
  }

  #drawLabel(label: Label, box: Box): void {
    const text = this.#labelText(label);
    const { FontName: name, FontSize: size, isBold, TextAligment: align } = label;
    if (text.trim() && size > 0) {
      const font = { name, size, isBold };
      this.marks.push(...fitText(text, box, { align, font, widthOf: this.options.widthOf }));
    }
    if (!label.hasBorder) return;
    const isDashed =
      this.#layout!.LayoutVersion === 'TLK002' && this.options.dashes.some((length) => length > 0);
    this.marks.push({ kind: 'frame', ...box, dashes: isDashed ? this.options.dashes : [] });
  }

  #labelText(label: Label): string {
    if (label.sumType !== 'None') return this.#written(this.sums.get(label), label.StringFormat);
    return label.binding ? this.#textOf(label.binding, label.StringFormat) : (label.Text ?? '');
  }

  /** What the data set lacks is the company's, in whose row it stands as it is to be printed. */
  #textOf({ TableName, DataMember }: Binding, format = ''): string {
    const own = this.#fieldOf(TableName, DataMember);
    return own === undefined
      ? this.#written(this.#fieldOf('Company', DataMember))
      : this.#written(own, format);
  }

  #fieldOf(table: string, field: string): unknown {
    const row = this.data[table]?.[this.current[table] ?? 0];
    return row && Object.hasOwn(row, field) ? row[field] : undefined;
  }

  #written(value: unknown, format = ''): string {
    if (value === null || value === undefined) return '';
    if (value instanceof Date) return getDateFormat(value, format);
    const number = Number(value);
    if (format && !Number.isNaN(number)) return getNumberFormat(number, format, this.options.decimals);
    return String(typeof value === 'number' ? exact(value) : value);
  }
}

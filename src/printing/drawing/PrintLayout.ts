/** A layout, as the company designs it for each paper: bands one below the other, and what stands on them. `readLayouts` reads it. */
import type { Box } from './Drawing.ts';

export interface PrintLayout {
  /** TLK002 has groups, sums and pages that end with them. */
  LayoutVersion: 'TLK001' | 'TLK002';
  width: number;
  Bands: Band[];
  CalcFields: CalculatedField[];
}

/** The bands of TLK001, by their `BandCategory`. */
export const TLK001 = { reportHeader: 1, pageHeader: 2, detail: 3, pageFooter: 4, reportFooter: 5 } as const;

/** Those of TLK002, which numbers them differently. It uses the last band of each kind. */
export const TLK002 = {
  reportHeader: 0,
  reportFooter: 1,
  pageHeader: 2,
  pageFooter: 3,
  groupHeader: 4,
  groupFooter: 5,
  detail: 6,
} as const;

export interface Band {
  /** What it is: see `TLK001` and `TLK002`. */
  BandCategory: number;
  Height: number;
  /** On the footer of a group: each group begins a page. */
  PageBreak: number;
  /** On the header of a group: a group has the same values in these. On the details: how the rows are sorted. */
  GroupFields: { FieldName: string; isDescending: boolean }[];
  Controls: Control[];
}

/** A field of a data set. */
export interface Binding {
  TableName: string;
  DataMember: string;
}

export type Control = Label | Picture | Line | Barcode;

export interface Label extends Box {
  kind: 'label';
  hasBorder: boolean;
  FontName: string;
  FontSize: number;
  isBold: boolean;
  /** Bound to a field, or always the same. */
  binding?: Binding | undefined;
  Text?: string | undefined;
  /** As `getValidStringFormat` writes it; empty for none. */
  StringFormat: string;
  TextAligment: 'left' | 'center' | 'right';
  /** Over which rows it adds up its field. */
  sumType: 'None' | 'Group' | 'Page' | 'Report';
  /** Sum, Avg, Max, Min or Count. */
  SumFunction: string;
}

export interface Picture extends Box {
  kind: 'picture';
  binding?: Binding | undefined;
  /** A PNG picture in Base64. */
  Picture?: string | undefined;
}

/** Lines are designed, but no paper has ever shown them. */
export interface Line extends Box {
  kind: 'line';
}

export interface Barcode extends Box {
  kind: 'barcode';
  binding?: Binding | undefined;
  Symbology: string;
}

export interface CalculatedField extends Binding {
  Expression: string;
}

/** Writes layouts as devices receive them: the mirror of `readLayouts`. */
import type { Band, Binding, Control, Label, PrintLayout } from '../../src/printing/drawing/PrintLayout.ts';

/** Several layouts are drawn one below the other. */
export function writeLayouts(layouts: readonly PrintLayout[]): string {
  const bytes = new ByteWriter();
  // A single layout is written bare, beginning with its own version. Any other number gets the
  // envelope, and so does an empty list, with a count of 0.
  if (layouts.length === 1) writeLayout(bytes, layouts[0]!);
  else {
    bytes.text('TLK003');
    bytes.int32(layouts.length);
    for (const layout of layouts) {
      bytes.int32(0);
      writeLayout(bytes, layout);
    }
  }
  return bytes.toBase64();
}

function writeLayout(bytes: ByteWriter, layout: PrintLayout): void {
  const { Bands, CalcFields, LayoutVersion, width } = layout;
  // The version comes first because what follows depends on it: TLK002 has more fields here, in
  // its bands and in its labels.
  bytes.text(LayoutVersion);
  bytes.int32(Bands.length);
  bytes.int32(width);
  // What the designer keeps for itself.
  if (LayoutVersion === 'TLK002') for (let value = 0; value < 4; value++) bytes.int32(0);
  for (const band of Bands) writeBand(bytes, band, LayoutVersion);
  bytes.int32(CalcFields.length);
  for (const { DataMember, Expression, TableName } of CalcFields) {
    // The order is that of the format, with the table behind the member. The type is 'String' for
    // each calculated field, whatever its expression yields.
    for (const text of [DataMember, TableName, 'String', Expression]) bytes.text(text);
  }
}

const GROUP_HEADER = 4;
const GROUP_FOOTER = 5;
const DETAIL = 6;

function writeBand(bytes: ByteWriter, band: Band, version: PrintLayout['LayoutVersion']): void {
  const { BandCategory, Controls, GroupFields, Height, PageBreak } = band;
  bytes.byte(BandCategory);
  if (version === 'TLK002') {
    // A group header gets this byte and the fields below, a group footer the byte alone, and a
    // detail band the fields alone. Other bands have neither.
    if (BandCategory === GROUP_HEADER || BandCategory === GROUP_FOOTER) bytes.byte(0);
    if (BandCategory === GROUP_HEADER || BandCategory === DETAIL) {
      // The count has one byte, so 255 fields are the most: 256 would be written as 0, and the
      // names after it misread.
      bytes.byte(GroupFields.length);
      for (const { FieldName, isDescending } of GroupFields) {
        bytes.text(FieldName);
        bytes.byte(isDescending ? 1 : 0);
      }
    }
  }
  bytes.int32(Height);
  bytes.byte(PageBreak);
  bytes.int32(Controls.length);
  for (const control of Controls) writeControl(bytes, control, version);
}

const KINDS = { label: 1, picture: 2, line: 3, barcode: 4 };
const HORIZONTAL = 1;

function writeControl(bytes: ByteWriter, control: Control, version: PrintLayout['LayoutVersion']): void {
  bytes.byte(KINDS[control.kind]);
  // Positions and sizes have 16 bits, unlike the height of a band. Above 32767 the buffer throws
  // instead of writing a wrong number.
  for (const measure of [control.x, control.y, control.width, control.height]) bytes.int16(measure);
  switch (control.kind) {
    case 'label':
      writeLabel(bytes, control);
      if (version === 'TLK002') writeSum(bytes, control);
      break;
    case 'picture':
      bytes.byte(0);
      // The byte says what follows: 2 the name of a field, 1 the image itself. With neither, an
      // image of length 0 is written.
      bytes.byte(control.binding ? 2 : 1);
      if (control.binding) bytes.text(nameOf(control.binding));
      else bytes.blob(control.Picture ?? '');
      break;
    case 'line':
      for (const value of [HORIZONTAL, 1, 0]) bytes.byte(value);
      break;
    case 'barcode':
      bytes.byte(0);
      // An unbound barcode still writes an empty text, so that the symbology keeps its place.
      bytes.text(control.binding ? nameOf(control.binding) : '');
      bytes.text(control.Symbology);
  }
}

/**
 * The position in this list is the byte that is written, so the order is part of the format. The
 * same holds for SUMS.
 */
const ALIGNMENTS = ['left', 'center', 'right'];

function writeLabel(bytes: ByteWriter, label: Label): void {
  bytes.byte(label.hasBorder ? 1 : 0);
  bytes.text(label.FontName);
  bytes.single(label.FontSize);
  bytes.byte(label.isBold ? 1 : 0);
  // Three cases, told by one byte: 1 for a field with its format, 2 for fixed text, 0 for nothing.
  // An empty Text is still fixed text, as only undefined counts as missing.
  if (label.binding) {
    bytes.byte(1);
    bytes.text(nameOf(label.binding));
    bytes.text(label.StringFormat);
  } else if (label.Text === undefined) bytes.byte(0);
  else {
    bytes.byte(2);
    bytes.text(label.Text);
  }
  bytes.byte(ALIGNMENTS.indexOf(label.TextAligment));
}

const SUMS = ['None', 'Group', 'Page', 'Report'];

function writeSum(bytes: ByteWriter, { sumType, SumFunction, StringFormat }: Label): void {
  bytes.byte(SUMS.indexOf(sumType));
  // Without a sum the byte 0 is all there is; function and format follow only after the other
  // kinds.
  if (sumType === 'None') return;
  bytes.text(SumFunction);
  bytes.text(StringFormat);
}

const nameOf = ({ TableName, DataMember }: Binding): string => `${TableName}.${DataMember}`;

/** Little-endian numbers, and texts behind their length. */
class ByteWriter {
  #parts: Buffer[] = [];

  byte(value: number): void {
    this.#parts.push(Buffer.of(value));
  }

  int16(value: number): void {
    const bytes = Buffer.alloc(2);
    bytes.writeInt16LE(value);
    this.#parts.push(bytes);
  }

  int32(value: number): void {
    const bytes = Buffer.alloc(4);
    bytes.writeInt32LE(value);
    this.#parts.push(bytes);
  }

  single(value: number): void {
    const bytes = Buffer.alloc(4);
    bytes.writeFloatLE(value);
    this.#parts.push(bytes);
  }

  /** The length goes in groups of seven bits, the lowest first; all but the last have the high bit. */
  text(value: string): void {
    const bytes = Buffer.from(value);
    // Counts bytes, not characters: 'é' has two. A text of 300 bytes begins with 172 and 2, as 300
    // is 2 times 128 plus 44, and 44 with the high bit is 172.
    let length = bytes.length;
    for (; length > 127; length >>>= 7) this.byte((length & 127) | 128);
    this.byte(length);
    this.#parts.push(bytes);
  }

  blob(base64: string): void {
    const bytes = Buffer.from(base64, 'base64');
    // Unlike that of a text, this length always takes four bytes, and it is that of the decoded
    // image, not of its base64.
    this.int32(bytes.length);
    this.#parts.push(bytes);
  }

  toBase64(): string {
    return Buffer.concat(this.#parts).toString('base64');
  }
}

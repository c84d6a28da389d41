/**
 * Reads the layouts that the company sends. A stream that breaks off inside a text is refused: half a paper would lack its totals. One
 * whose numbers promise more than there is ends where the data do.
 */
import { BinaryReader } from './BinaryReader.ts';
import type { Box } from './Drawing.ts';
import { getValidStringFormat } from './formats.ts';
import {
  type Band,
  type Binding,
  type Control,
  type Label,
  type PrintLayout,
  TLK002,
} from './PrintLayout.ts';

/** The layouts of a stream, which stand one below the other on the paper. Throws where it is none. */
export function readLayouts(stream: string): PrintLayout[] {
  const reader = new BinaryReader(stream);
  const version = reader.ReadString();
  const layouts =
    version === 'TLK003'
      ? listOf(reader, reader.ReadInt32(), () => {
          reader.ReadInt32();
          return readLayout(reader, reader.ReadString());
        })
      : [readLayout(reader, version)];
  // How long a part of another version is nobody knows, so nothing behind it can be read.
  const end = layouts.indexOf(undefined);
  const read = (end < 0 ? layouts : layouts.slice(0, end)) as PrintLayout[];
  if (read.length === 0) throw new Error(`No layout of a known version: ${version}`);
  if (!read.some(({ width }) => width > 0) || read.some(isTooLarge))
    throw new RangeError('No paper has such a size');
  return read;
}

/** Nothing can be placed any further. A damaged size would take all memory of the device. */
const LARGEST = 0x7fff;

const isTooLarge = ({ Bands, width }: PrintLayout): boolean =>
  width > LARGEST || Bands.some(({ Height }) => Height > LARGEST);

function listOf<Part>(reader: BinaryReader, count: number, read: () => Part): Part[] {
  const parts: Part[] = [];
  while (parts.length < count && !reader.isAtEnd) parts.push(read());
  return parts;
}

function readLayout(reader: BinaryReader, version: string): PrintLayout | undefined {
  if (version !== 'TLK001' && version !== 'TLK002') return undefined;
  const bandCount = reader.ReadInt32();
  const width = reader.ReadInt32();
  if (version === 'TLK002') for (let unused = 0; unused < 4; unused++) reader.ReadInt32();
  return {
    LayoutVersion: version,
    width,
    Bands: listOf(reader, bandCount, () => readBand(reader, version)),
    CalcFields: listOf(reader, reader.ReadInt32(), () => {
      const [DataMember, TableName] = [reader.ReadString(), reader.ReadString()];
      reader.ReadString(); // its type
      return { TableName, DataMember, Expression: reader.ReadString() };
    }),
  };
}

function readBand(reader: BinaryReader, version: PrintLayout['LayoutVersion']): Band {
  const BandCategory = reader.ReadByte();
  return {
    BandCategory,
    GroupFields: version === 'TLK002' ? readGroupFields(reader, BandCategory) : [],
    Height: reader.ReadInt32(),
    PageBreak: reader.ReadByte(),
    Controls: listOf(reader, reader.ReadInt32(), () => readControl(reader, version)).filter(
      (control) => control !== undefined,
    ),
  };
}

function readGroupFields(reader: BinaryReader, category: number): Band['GroupFields'] {
  const { groupHeader, groupFooter, detail } = TLK002;
  if (category === groupHeader || category === groupFooter) reader.ReadByte(); // its level: there is one
  if (category !== groupHeader && category !== detail) return [];
  return listOf(reader, reader.ReadByte(), () => ({
    FieldName: reader.ReadString(),
    isDescending: reader.ReadByte() === 1,
  }));
}

/** Controls of other kinds are a box and nothing else. */
function readControl(reader: BinaryReader, version: PrintLayout['LayoutVersion']): Control | undefined {
  const kind = reader.ReadByte();
  const [x, y, width, height] = [
    reader.ReadInt16(),
    reader.ReadInt16(),
    reader.ReadInt16(),
    reader.ReadInt16(),
  ];
  const box: Box = { x, y, width, height };
  if (kind === 3) {
    for (let unused = 0; unused < 3; unused++) reader.ReadByte(); // direction, width and style
    return { kind: 'line', ...box };
  }
  if (kind !== 1 && kind !== 2 && kind !== 4) return undefined;
  const hasBorder = reader.ReadByte() > 0;
  if (kind === 1) return readLabel(reader, version, box, hasBorder);
  if (kind === 4) {
    return { kind: 'barcode', ...box, binding: readBinding(reader), Symbology: reader.ReadString() };
  }
  const source = reader.ReadByte();
  return {
    kind: 'picture',
    ...box,
    Picture: source === 1 ? reader.ReadBytes(reader.ReadInt32()) : undefined,
    binding: source === 2 ? readBinding(reader) : undefined,
  };
}

function readLabel(
  reader: BinaryReader,
  version: PrintLayout['LayoutVersion'],
  box: Box,
  hasBorder: boolean,
): Label {
  const font = { FontName: reader.ReadString(), FontSize: reader.ReadSingle(), isBold: reader.ReadBoolean() };
  if (!(Math.abs(font.FontSize) <= LARGEST)) throw new RangeError('No letters have such a size');
  const content = reader.ReadByte();
  const binding = content === 1 ? readBinding(reader) : undefined;
  let StringFormat = content === 1 ? getValidStringFormat(reader.ReadString()) : '';
  const Text = content === 2 ? reader.ReadString() : undefined;
  const TextAligment = (['left', 'center', 'right'] as const)[reader.ReadByte()] ?? 'left';
  const sumType =
    (version === 'TLK002' && (['None', 'Group', 'Page', 'Report'] as const)[reader.ReadByte()]) || 'None';
  const SumFunction = sumType === 'None' ? '' : reader.ReadString();
  if (sumType !== 'None') StringFormat = getValidStringFormat(reader.ReadString());
  return {
    kind: 'label',
    ...box,
    hasBorder,
    ...font,
    binding,
    Text,
    StringFormat,
    TextAligment,
    sumType,
    SumFunction,
  };
}

/** A data set, a point and its field; none without a point. */
function readBinding(reader: BinaryReader): Binding | undefined {
  const [TableName = '', DataMember] = reader.ReadString().split('.');
  return DataMember === undefined ? undefined : { TableName, DataMember };
}

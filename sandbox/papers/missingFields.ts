/** Tells tests where a paper of the practice company wants to show what its document does not say. */
import { bfrdCompany } from '../../src/data/tables/owner.ts';
import {
  type Binding,
  type Control,
  type PrintLayout,
  TLK002,
} from '../../src/printing/drawing/PrintLayout.ts';
import { readLayouts } from '../../src/printing/drawing/readLayouts.ts';
import type { PrintData } from '../../src/printing/printData.ts';
import { layouts, pageLayouts } from './papers.ts';

/** What the print screen knows of the company. */
const COMPANY = [...Object.keys(bfrdCompany.columns), 'PrintDate', 'CopyDesc'];

/** The fields that the layouts with this number show, in any language, and that the data lack. */
export function missingFields(LayoutDocID: number, printData: PrintData): string[] {
  const streams = [...layouts, ...pageLayouts]
    .filter((layout) => layout.LayoutDocID === LayoutDocID)
    .flatMap((layout) => [layout.LayoutDesignLan1, layout.LayoutDesignLan2, layout.LayoutDesignLan3]);
  const missing = streams
    .flatMap((stream) => readLayouts(stream!))
    .filter((part) => !isLeftOut(part, printData))
    .flatMap((part) => fieldsOf(part, printData).filter((field) => !isKnown(field, part, printData)))
    .map(({ DataMember, TableName }) => `${TableName}.${DataMember}`);
  return [...new Set(missing)];
}

const shown = (controls: readonly Control[]): Binding[] =>
  controls.flatMap((control) => ('binding' in control && control.binding ? [control.binding] : []));

/** A list without rows. */
function isLeftOut({ Bands, LayoutVersion }: PrintLayout, printData: PrintData): boolean {
  const list = Bands.find(({ BandCategory }) => BandCategory === TLK002.detail);
  const repeated = LayoutVersion === 'TLK002' && list ? shown(list.Controls) : [];
  return repeated.length > 0 && repeated.every(({ TableName }) => printData[TableName]?.length === 0);
}

/** Some papers have no code, nor anything to make it of. */
const isAbsentCode = (control: Control, printData: PrintData): boolean =>
  control.kind === 'barcode' && printData[control.binding?.TableName ?? ''] === undefined;

const fieldsOf = ({ Bands, CalcFields }: PrintLayout, printData: PrintData): Binding[] => [
  ...Bands.flatMap(({ Controls }) => shown(Controls.filter((control) => !isAbsentCode(control, printData)))),
  ...CalcFields.flatMap(({ Expression, TableName }) =>
    // What may be absent is read with `IsNull`.
    [...Expression.matchAll(/(?<!IsNull\()\[(\w+)\]/g)].map(([, DataMember]) => ({
      TableName,
      DataMember: DataMember!,
    })),
  ),
];

function isKnown(
  { DataMember, TableName }: Binding,
  { CalcFields }: PrintLayout,
  printData: PrintData,
): boolean {
  if (CalcFields.some((field) => field.TableName === TableName && field.DataMember === DataMember))
    return true;
  if (TableName === 'Company') return COMPANY.includes(DataMember);
  const [row] = printData[TableName] ?? [];
  // Nobody knows what an empty list or a row that stands for nothing would have.
  return printData[TableName] !== undefined && (!row || Object.keys(row).length === 0 || DataMember in row);
}

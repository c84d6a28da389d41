/**
 * The paper of a document for which the company has sent no layout: what it is, its number, date and customer, its lines, and what it comes
 * to. The data sets of all documents name these alike.
 */
import type { App } from '../../app.ts';
import type { Band, Label, PrintLayout } from '../drawing/PrintLayout.ts';
import { headerOf, type PrintData, type PrintRow } from '../printData.ts';
import texts from './texts.ts';

/** Three inches, as the printers on a belt have it. */
const WIDTH = 576;
const EDGE = 8;
const TEXT = 24;
const LARGE = 34;
/** Room for millions in large letters. */
const AMOUNT = 220;

/** What a line is, how much of it, and what that comes to: the first field that a line has. */
const NAMES = ['ItemName', 'PaymentType', 'CustomerDesc', 'CustomerName'];
const COUNTS = [
  'ItemTotalQtyDesc',
  'ItemTotalQty',
  'ItemDistributionTotalQtyDesc',
  'ItemQtyStr',
  'ItemQty',
  'CheckNumber',
  'CustomerNumber',
];
const VALUES = ['ItemNetValue', 'ItemTotalValue', 'CheckValue'];

export function plainLayout({ core }: App, data: PrintData): PrintLayout {
  const { list: head, row: header, word: kind } = headerOf(data);
  const detail = Object.keys(data).find((list) => list !== head) ?? '';
  const isMirrored = core.LangDir === 'RTL';
  const [start, end] = isMirrored ? (['right', 'left'] as const) : (['left', 'right'] as const);
  const label = (y: number, size: number, more: Partial<Label>): Label => ({
    kind: 'label',
    x: EDGE,
    y,
    width: WIDTH - 2 * EDGE,
    height: Math.round(size * 1.5),
    hasBorder: false,
    FontName: '',
    FontSize: size,
    isBold: false,
    StringFormat: '',
    TextAligment: start,
    sumType: 'None',
    SumFunction: '',
    ...more,
  });
  const bound = (TableName: string, DataMember: string | undefined) =>
    DataMember ? { binding: { TableName, DataMember } } : { Text: '' };
  const inLanguage = (row: PrintRow, names: readonly string[]): string | undefined =>
    names.flatMap((name) => [`${name}${core.LangTag}`, name]).find((name) => row[name] !== undefined);

  const line = data[detail]?.[0] ?? {};
  const first = (row: PrintRow, names: readonly string[]) => names.find((name) => row[name] !== undefined);
  const worth = first(header, [`${kind}NetValue`, `${kind}TotalValue`]);

  const band = (BandCategory: number, Height: number, Controls: Label[]): Band => ({
    BandCategory,
    Height,
    PageBreak: 0,
    GroupFields: [],
    Controls,
  });
  // Without a point it has the decimals of the company's money. They stand one below the other, also at the left edge of an Arabic paper.
  const money: Partial<Label> = {
    TextAligment: 'right',
    StringFormat: '0',
    ...(isMirrored && { width: AMOUNT }),
  };
  return {
    LayoutVersion: 'TLK002',
    width: WIDTH,
    CalcFields: [],
    Bands: [
      band(REPORT_HEADER, 236, [
        label(8, LARGE, { ...bound('Company', `CompanyDesc${core.LangTag}`), isBold: true }),
        label(64, LARGE, { ...bound(head, inLanguage(header, [`${kind}Type`])) }),
        label(116, TEXT, { ...bound(head, first(header, [`${kind}Number`])), isBold: true }),
        label(116, TEXT, { ...bound(head, first(header, [`${kind}Date`])), TextAligment: end }),
        label(156, TEXT, { ...bound(head, inLanguage(header, ['CustomerName', 'OwnerDesc'])) }),
      ]),
      band(DETAIL, 84, [
        label(4, TEXT, { ...bound(detail, inLanguage(line, NAMES)) }),
        label(40, TEXT, { ...bound(detail, first(line, COUNTS)) }),
        label(40, TEXT, { ...bound(detail, first(line, VALUES)), ...money }),
      ]),
      ...(worth
        ? [
            band(REPORT_FOOTER, 120, [
              label(24, LARGE, { Text: core.getText(texts.total), isBold: true }),
              label(24, LARGE, { ...bound(head, worth), ...money, isBold: true }),
            ]),
          ]
        : []),
    ],
  };
}

const REPORT_HEADER = 0;
const REPORT_FOOTER = 1;
const DETAIL = 6;

/** Invoices and the like on A4 pages, for companies whose salesmen have a printer of the system. */
import {
  below,
  type Cell,
  field,
  moment,
  money,
  type Part,
  type Row,
  row,
  rule,
  say,
  type Words,
} from './design.ts';
import {
  BETWEEN_US,
  companyTaxLine,
  copy,
  fact,
  logo,
  priceOf,
  quantityOf,
  signatures,
  small,
  taxLine,
  totals,
} from './parts.ts';
import { eInvoices, freeInvoice, inOtherLanguage, invoice, order, returned, type Sale } from './sale.ts';

const strong = { bold: true, size: 'strong' } as const;

const beside = (...columns: [width: number, rows: Row[]][]): Row => ({
  cells: [],
  columns: columns.map(([width, rows]) => ({ width, rows })),
});

const company: Row[] = [
  row(field('Company.CompanyDescLan', strong)),
  row(field('Company.BranchAddress1', small)),
  row(companyTaxLine),
];

/** The company at one side, and at the other what paper it is. */
const head = ({ header, word }: Sale, names: readonly Words[] = []): Part => ({
  rows: [
    {
      ...beside(
        [0.09, [row({ picture: { png: logo }, align: 'start', height: 3.2 })]],
        [0.45, company],
        [
          0.46,
          [
            ...(names.length > 0
              ? names.map((name, index) =>
                  row(say(name, { align: 'end', bold: true, size: index ? 'strong' : 'title' })),
                )
              : [row(field(`${header}.${word}TypeLan`, { align: 'end', bold: true, size: 'title' }))]),
            row(field(`${header}.${word}Number`, { ...strong, align: 'end' })),
            row(moment(`${header}.${word}Date`, { align: 'end' })),
          ],
        ],
      ),
      above: 2,
    },
    below(0.5, rule),
    beside(
      [
        0.65,
        [
          row(field(`${header}.CustomerNameLan`, strong)),
          row(field(`${header}.CustAddressLan`, small)),
          row(taxLine(header)),
        ],
      ],
      [
        0.35,
        [row(copy), fact(['Served by', 'البائع', 'Vendeur'], field(`${header}.SalesmanNameLan`, small))],
      ],
    ),
    { cells: [], above: 0.6 },
  ],
});

const column = (name: Words, width?: number, align?: Cell['align']): Cell =>
  say(name, { ...small, bold: true, width, align });

const table = (lines: string, quantities: Sale['quantities']): Part => ({
  over: lines,
  heading: [
    // Away from the upper edge of the next pages.
    { cells: [], above: 1 },
    rule,
    row(
      column(['Number', 'الرقم', 'Numéro'], 0.1),
      column(['Goods', 'الصنف', 'Article']),
      column(['Quantity', 'الكمية', 'Quantité'], 0.22),
      column(['Price', 'السعر', 'Prix'], 0.11, 'figure'),
      column(['Value', 'القيمة', 'Montant'], 0.13, 'figure'),
      column(['VAT', 'الضريبة', 'TVA'], 0.12, 'figure'),
    ),
    rule,
  ],
  rows: [
    below(
      0.15,
      row(
        field(`${lines}.ItemNumber`, { width: 0.1 }),
        field(`${lines}.ItemNameLan`),
        { ...quantityOf(lines, quantities), width: 0.22 },
        priceOf(lines, { width: 0.11 }, quantities),
        money(`${lines}.ItemTotalValueWithoutBonus`, { width: 0.13 }),
        money(`${lines}.ItemNetTax`, { width: 0.12 }),
      ),
    ),
  ],
});

const paper = (sale: Sale, names?: readonly Words[]): Part[] => {
  const { code, header, lines, quantities, word } = sale;
  const [, ...sums] = totals(header, word, names !== undefined).rows;
  return [
    head(sale, names),
    table(lines, quantities),
    {
      rows: [
        beside([0.5, code ? [row({ qr: code, align: 'start', height: 9 })] : []], [0.5, sums]),
        ...signatures(`${header}.DigitalSignature`, BETWEEN_US).rows,
      ],
    },
  ];
};

export const pages: Record<number, readonly Part[]> = {
  1: paper(invoice),
  2: paper(returned),
  10: paper(order),
  36: paper(freeInvoice),
  53: paper({ ...returned, code: undefined }),
  54: paper(order),
  ...Object.fromEntries(
    Object.entries(eInvoices).map(([number, { name, sale }]) => [
      number,
      paper(sale, [name, inOtherLanguage(name)]),
    ]),
  ),
};

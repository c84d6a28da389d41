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
import { orderFacts } from './orders.ts';
import {
  BETWEEN_US,
  bothSign,
  companyTaxLine,
  copy,
  logo,
  priceOf,
  quantityOf,
  small,
  sum,
  taxLine,
  totals,
} from './parts.ts';
import {
  eInvoices,
  freeInvoice,
  inOtherLanguage,
  invoice,
  order,
  returned,
  type Sale,
  soldWithInvoice,
} from './sale.ts';

/**
 * Lays out sales papers on A4 pages. `paper` turns the description of a sale into three parts: a
 * head, a table repeated over the lines, and a foot with code, sums and signatures. The sale
 * supplies the table and column names, so one layout serves invoices, returns and orders alike.
 * Expressions such as these stay text, one for each language.
 */
const SERVED_BY: Words = [
  "'Served by ' & [SalesmanNameLan]",
  "'البائع ' & [SalesmanNameLan]",
  "'Vendeur ' & [SalesmanNameLan]",
];

/** What was paid at once, where anything was. */
const paid = (name: string): string => `Iif([ReceiptTotalValue] > 0, '${name}', '')`;
/**
 * The caption hangs on the amount: 25 gives 'Paid', 0 gives an empty text. It reads the receipt's
 * table, not the header of the sale.
 */
const paidSum = sum(
  { ...field('ReceiptHeader.PaidName'), expression: [paid('Paid'), paid('المدفوع'), paid('Payé')] },
  money('ReceiptHeader.ReceiptTotalValue'),
);

/**
 * Without `as const` the size would widen to `string`.
 */
const strong = { bold: true, size: 'strong' } as const;

/**
 * Widths are shares of the row; those of each call here add up to 1, as in 0.09 + 0.45 + 0.46.
 */
const beside = (...columns: [width: number, rows: Row[]][]): Row => ({
  cells: [],
  columns: columns.map(([width, rows]) => ({ width, rows })),
});

/**
 * Rows rather than a part, so that they fit into a column of `head`.
 */
const company: Row[] = [
  row(field('Company.CompanyDescLan', strong)),
  row(field('Company.BranchAddress1', small)),
  row(companyTaxLine),
];

/** The company at one side, and at the other what paper it is. */
const head = ({ header, word }: Sale, names: readonly Words[] = [], facts: readonly Row[] = []): Part => ({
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
          ...(header === returned.header ? [row(soldWithInvoice)] : []),
        ],
      ],
      [
        0.35,
        [
          row(copy),
          row({ ...field(`${header}.ServedBy`, { ...small, align: 'end' }), expression: SERVED_BY }),
          ...facts,
        ],
      ],
    ),
  ],
});

const column = (name: Words, width?: number, align?: Cell['align']): Cell =>
  say(name, { ...small, bold: true, width, align });

/**
 * Heading and rows repeat the same widths and must change together. The fixed ones come to 0.68,
 * and the goods, without a width, are the column that can give way.
 */
const table = ({ lines, quantities, state }: Sale): Part => ({
  over: lines,
  heading: [
    // Away from the upper edge of the next pages.
    { cells: [], above: 1.6 },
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
        state
          ? { ...field(`${lines}.NameAndState`), expression: `[ItemNameLan] & ', ' & [${state}]` }
          : field(`${lines}.ItemNameLan`),
        { ...quantityOf(lines, quantities), width: 0.22 },
        priceOf(lines, { width: 0.11 }, quantities),
        money(`${lines}.ItemTotalValueWithoutBonus`, { width: 0.13 }),
        money(`${lines}.ItemNetTax`, { width: 0.12 }),
      ),
    ),
  ],
});

/**
 * Without `names` the title is read from the data; with them it is fixed, the first name larger
 * than the rest. `totals` is told which case it is.
 */
const paper = (sale: Sale, names?: readonly Words[], facts?: readonly Row[]): Part[] => {
  // Goes by the word, not the number of the paper, so every sale with this word gets the paid
  // line.
  const isPaid = sale.word === 'Invoice';
  const { code, header, word } = sale;
  // Drops the first row of `totals`, whatever it holds: of five rows the last four stay.
  // Reordering the rows there changes what is lost here.
  const [, ...sums] = totals(header, word, names !== undefined).rows;
  return [
    head(sale, names, facts),
    table(sale),
    {
      rows: [
        beside(
          [0.5, code ? [row({ qr: code, align: 'start', height: 9 })] : []],
          [0.5, [...sums, ...(isPaid ? [paidSum] : [])]],
        ),
        bothSign(`${header}.DigitalSignature`, BETWEEN_US, 5),
        { cells: [], above: 2.5 },
      ],
    },
  ];
};

/**
 * `undefined` skips the names to reach the facts. Paper 53 is a copy of the return without its
 * code; the left half stays empty and the sums keep their place. The electronic invoices are
 * spread last, so one of their numbers would replace an equal one above.
 */
export const pages: Record<number, readonly Part[]> = {
  1: paper(invoice),
  2: paper(returned),
  10: paper(order, undefined, orderFacts[10]),
  36: paper(freeInvoice),
  53: paper({ ...returned, code: undefined }),
  54: paper(order, undefined, orderFacts[54]),
  ...Object.fromEntries(
    Object.entries(eInvoices).map(([number, { name, sale }]) => [
      number,
      paper(sale, [name, inOtherLanguage(name)]),
    ]),
  ),
};

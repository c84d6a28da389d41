/** What receipts have in common: the company's head, who gets the paper, goods, totals, payments and the end. */
import { readFileSync } from 'node:fs';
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
import type { Sale } from './sale.ts';

export const logo = readFileSync(new URL('./logo.png', import.meta.url)).toString('base64');

export const center = { align: 'center' } as const;
export const small = { size: 'small' } as const;
const strong = { bold: true, size: 'strong' } as const;

/** The columns of figures, which are the same on the whole paper. */
export const VALUE = 0.34;
export const PRICE = 0.24;

/** A name and its value, at both ends of the paper. */
export const fact = (name: Words, value: Cell): Row =>
  row(say(name, { size: value.size }), { align: 'end', width: 0.62, ...value });

const cellOf = (name: Words | Cell): Cell => ('length' in name ? say(name) : name);

/** What an amount is, and the amount. */
export const sum = (name: Words | Cell, amount: Cell): Row =>
  row({ ...cellOf(name), bold: amount.bold, size: amount.size }, { ...amount, width: VALUE });

// The head ------------------------------------------------------------------------------------------------------------

/** Says whose number it is, and nothing where there is none. */
const taxNumber = (number: string): Words => {
  const line = (name: string) => `Iif(IsNullOrEmpty(${number}), '', '${name} ' & ${number})`;
  return [line('Tax number'), line('الرقم الضريبي'), line('N° de TVA')];
};

/** The print screen tells originals from their copies in English, and calls those drafts. */
const COPY: Words = [
  '[CopyDesc]',
  "Iif([CopyDesc] = 'Original', 'الأصل', Iif([CopyDesc] = 'Draft', 'نسخة', [CopyDesc]))",
  "Iif([CopyDesc] = 'Draft', 'Copie', [CopyDesc])",
];

/** Whether the paper is the original. */
export const copy: Cell = { ...field('Company.CopyName', { ...small, align: 'end' }), expression: COPY };

/** Whose tax number it is, and the number. */
export const taxLine = (header: string, look: Partial<Cell> = {}): Cell => ({
  ...field(`${header}.CustomerTaxLine`, { ...small, ...look }),
  expression: taxNumber('[CustomerVatNumber]'),
});
export const companyTaxLine: Cell = {
  ...field('Company.CompanyTaxLine', small),
  expression: taxNumber('IsNull([CompanyVatNumber], [TaxNo])'),
};

/** Who the company is. */
export const company: Part = {
  rows: [
    below(0.4, row({ picture: { png: logo }, height: 2.6 })),
    below(0.2, row(field('Company.CompanyDescLan', { ...center, ...strong }))),
    row(field('Company.BranchAddress1', { ...center, ...small })),
    row({ ...companyTaxLine, ...center }),
    rule,
  ],
};

/** What paper it is. In each header the names begin with the same word, as in `InvoiceNumber`. */
export const title = (header: string, word: string, { also, date = 'Date', name }: Title = {}): Part => ({
  rows: [
    row({ ...cellOf(name ?? field(`${header}.${word}TypeLan`)), bold: true, size: 'title' }),
    ...(also ? [row(say(also, strong))] : []),
    row(
      field(`${header}.${word}Number`, strong),
      moment(`${header}.${word}${date}`, { align: 'end', width: 0.45 }),
    ),
  ],
});
interface Title {
  /** What the paper is called, where the type of the document does not say it. */
  name?: Words | Cell | undefined;
  /** The name in another language. */
  also?: Words;
  date?: string;
}

/** The head of a paper that is no document, and so has no number. */
export const report = (name: Words, ...facts: Row[]): Part[] => [
  company,
  { rows: [row(say(name, { bold: true, size: 'title' })), row(moment('Company.PrintDate')), rule, ...facts] },
];

/** The customer, and who serves him. */
export const customer = (header: string, salesman = 'SalesmanNameLan'): Part => ({
  rows: [
    rule,
    row(field(`${header}.CustomerNameLan`, strong)),
    row(taxLine(header), { ...copy, width: 0.3 }),
    fact(['Served by', 'البائع', 'Vendeur'], field(`${header}.${salesman}`, small)),
  ],
});

// Goods ---------------------------------------------------------------------------------------------------------------

const BOX = '[ItemPackSize12]';
const CARTON = '([ItemPackSize12] * [ItemPackSize23])';

/** "5 Carton 3 Piece": a quantity of the smallest unit in the item's own units. */
export function inUnits(quantity: string): string {
  const units = (unit: number, size: string, rest: string) =>
    `Iif([NumberOfUnits] >= ${unit} and ${rest} >= ${size}, Floor(${rest} / ${size}) & ' ' & [ItemUnit${unit}Lan] & ' ', '')`;
  const belowCarton = `Iif([NumberOfUnits] >= 3, ${quantity} % ${CARTON}, ${quantity})`;
  const belowBox = `Iif([NumberOfUnits] >= 2, ${quantity} % ${BOX}, ${quantity})`;
  return `Trim(${units(3, CARTON, quantity)} & ${units(2, BOX, belowCarton)} & ${units(1, '1', belowBox)})`;
}

/** "5/3": the same quantity where the units have no names. */
export const byUnits = (quantity: string): string =>
  `Iif([NumberOfUnits] >= 3 and ${quantity} >= ${CARTON}, Floor(${quantity} / ${CARTON}) & '/', '') & ` +
  `Iif([NumberOfUnits] >= 2 and ${quantity} >= ${BOX}, ` +
  `Floor(Iif([NumberOfUnits] >= 3, ${quantity} % ${CARTON}, ${quantity}) / ${BOX}) & '/', '') & ` +
  `Iif([NumberOfUnits] >= 2, ${quantity} % ${BOX}, ${quantity})`;

export interface Quantities {
  /** In the smallest unit. */
  sold: string;
  free: string;
}
const QUANTITIES: Quantities = { sold: '[ItemSoldQty]', free: '[ItemBonus]' };

/** How much is sold, and how much comes with it for nothing. */
export function quantityOf(lines: string, { free, sold } = QUANTITIES): Cell {
  const text = (word: string) =>
    `Iif(${sold} > 0, ${inUnits(sold)}, '') & Iif(${sold} > 0 and ${free} > 0, ' + ', '') & ` +
    `Iif(${free} > 0, ${inUnits(free)} & ' ${word}', '')`;
  return { ...field(`${lines}.Quantity`), expression: [text('free'), text('مجانًا'), text('offert')] };
}

/** The price of the unit that the quantity names first. What is free has none. */
export const priceOf = (lines: string, look: Partial<Cell>, { sold } = QUANTITIES): Cell => ({
  ...money(`${lines}.PriceOfUnit`, look),
  expression:
    `Iif([NumberOfUnits] >= 3 and ${sold} >= ${CARTON}, [PListSellPrice3], ` +
    `Iif([NumberOfUnits] >= 2 and ${sold} >= ${BOX}, [PListSellPrice2], Iif(${sold} > 0, [PListSellPrice1], null)))`,
});

/** What is sold: the name of each item, with its state where goods come back, and below it how much of it at which price. */
export const goods = ({ lines, quantities, state }: Sale, more: readonly Row[] = []): Part => ({
  over: lines,
  heading: [
    rule,
    row(
      say(GOODS, small),
      say(['Price', 'السعر', 'Prix'], { ...small, align: 'figure', width: PRICE }),
      say(['Value', 'القيمة', 'Montant'], { ...small, align: 'figure', width: VALUE }),
    ),
  ],
  rows: [
    below(0.2, row(field(`${lines}.ItemNameLan`), ...(state ? [stateOf(lines, state)] : []))),
    row(
      quantityOf(lines, quantities),
      priceOf(lines, { width: PRICE }, quantities),
      money(`${lines}.ItemTotalValueWithoutBonus`, { width: VALUE }),
    ),
    ...more,
  ],
});
const GOODS: Words = ['Goods', 'الأصناف', 'Articles'];

const stateOf = (lines: string, state: string): Cell =>
  field(`${lines}.${state}`, { ...small, align: 'end', width: 0.26 });

/** Of quantities that say their units in words, and need the room for it. */
export const spelled = { align: 'end', width: 0.6 } as const;

/** Goods that change hands without a price. Below the name stands what else tells them apart, and how many there are. */
export const quantities = (lines: string, quantity: Cell, about?: Cell): Part => {
  const { align = 'figure', width = VALUE } = quantity;
  return {
    over: lines,
    heading: [
      rule,
      row(say(GOODS, small), say(['Quantity', 'الكمية', 'Quantité'], { ...small, align, width })),
    ],
    rows: [
      below(0.2, row(field(`${lines}.ItemNameLan`))),
      row({ size: 'small', ...(about ?? field(`${lines}.ItemNumber`)) }, { ...quantity, align, width }),
    ],
  };
};

/** Goods with several quantities side by side, such as what was ordered and what has come. */
export const compared = (lines: string, ...columns: readonly [name: Words, quantity: Cell][]): Part => ({
  over: lines,
  heading: [rule, row(...columns.map(([name]) => say(name, { ...small, align: 'figure' })))],
  rows: [
    below(0.2, row(field(`${lines}.ItemNameLan`))),
    row(...columns.map(([, quantity]): Cell => ({ ...quantity, align: 'figure' }))),
  ],
});

// Money ---------------------------------------------------------------------------------------------------------------

/** What it comes to. The tax authority also wants to know what the tax is computed from. */
export const totals = (header: string, word: string, isTaxInvoice = false): Part => {
  const goods = `[${word}TotalValueWithoutBonus] - [${word}TotalDiscount]`;
  // Excise, and what small quantities cost more. Few documents have any.
  const others = `Max(0, Round([${word}NetValue] - [${word}TotalTax] - (${goods}), 4))`;
  const ifAny = (shown: string) => `Iif(${others} > 0, ${shown}, null)`;
  return {
    rows: [
      rule,
      sum(['Subtotal', 'المجموع', 'Sous-total'], money(`${header}.${word}TotalValueWithoutBonus`)),
      sum(['Discount', 'الخصم', 'Remise'], {
        ...money(`${header}.${word}Less`),
        expression: `0 - [${word}TotalDiscount]`,
      }),
      ...(isTaxInvoice
        ? [
            sum(['Before VAT', 'الخاضع للضريبة', 'Hors TVA'], {
              ...money(`${header}.${word}Taxable`),
              expression: `${goods} + ${others}`,
            }),
          ]
        : []),
      sum(['VAT', 'ضريبة القيمة المضافة', 'TVA'], money(`${header}.${word}TotalTax`)),
      sum(
        {
          ...field(`${header}.${word}OthersName`),
          expression: [ifAny("'Excise, charges'"), ifAny("'ضرائب ورسوم أخرى'"), ifAny("'Accises, frais'")],
        },
        { ...money(`${header}.${word}Others`), expression: ifAny(others) },
      ),
      ...total(header, `${word}NetValue`),
    ],
  };
};

/** The amount that counts, and below it in words. There are none in French. */
export const total = (
  header: string,
  value: string,
  name: Words | Cell = ['Total', 'الإجمالي', 'Total'],
): Row[] => [
  rule,
  sum(name, money(`${header}.${value}`, { bold: true, size: 'total' })),
  { ...row(field(`${header}.${value}Lan`, { ...small, lines: 2 })), isFrench: false },
];

/** Cash and payments at a terminal have no number that says anything to the customer. Of other money he reads what he has given. */
const PAID_BY =
  "[PaymentTypeLan] & Iif([PaymentType] = 1 or [PaymentType] = 13 or [PaymentType] = 34, '', ' ' & [CheckNumber]) & " +
  "Iif(IsNull([CurrConvRate], 1) = 1, '', ' ' & Round([CheckValue] * [CurrConvRate], 2) & ' ' & [CurrencyNameLan])";

/** How it was paid. */
export const payments: Part = {
  over: 'ReceiptDetail',
  rows: [sum({ ...field('ReceiptDetail.PaidBy'), expression: PAID_BY }, money('ReceiptDetail.CheckValue'))],
};

// The end -------------------------------------------------------------------------------------------------------------

const thanks: Row = below(
  0.4,
  row(say(['Thank you for your business', 'شكرًا لتعاملكم معنا', 'Merci de votre confiance'], center)),
);
/** So much paper leaves the printer before it is torn off. */
export const feed: Row = { cells: [], above: 2 };

/** Room for a signature, or the one that was drawn on the device. */
const signature = (name: Words, picture?: string, height = 3.2): Row[] => [
  row(say(name, small)),
  picture ? row({ picture: { field: picture }, height }) : { cells: [], above: height },
  rule,
];
const RECEIVED: Words = ['Received by', 'المستلم', 'Reçu par'];
const HANDED_OVER: Words = ['Handed over by', 'المسلّم', 'Remis par'];

/** Who signs a paper by which nothing changes hands. */
export const BETWEEN_US: readonly [Words, Words] = [
  ['For the company', 'عن الشركة', 'Pour la société'],
  ['For the customer', 'عن العميل', 'Pour le client'],
];

export const GAP = { width: 0.08, rows: [] };

/** Who has given and who has taken. */
export const bothSign = (
  picture?: string,
  [giver, taker]: readonly [Words, Words] = [HANDED_OVER, RECEIVED],
  height?: number,
): Row => ({
  cells: [],
  above: 0.6,
  columns: [
    { width: 0.46, rows: signature(giver, undefined, height) },
    GAP,
    { width: 0.46, rows: signature(taker, picture, height) },
  ],
});

export const signatures = (picture?: string, names?: readonly [Words, Words]): Part => ({
  rows: [bothSign(picture, names), feed],
});

/** What a phone reads, beside what the customer signs. */
export const codeAndSignature = (code: string, picture: string): Part => ({
  rows: [
    {
      cells: [],
      above: 0.5,
      columns: [
        { width: 0.46, rows: [row({ qr: code, align: 'start', height: 7 })] },
        GAP,
        { width: 0.46, rows: signature(RECEIVED, picture, 4.6) },
      ],
    },
    thanks,
    feed,
  ],
});

/** The code of an e-invoice says so much that it needs the width for itself. Whoever has signed stands above it. */
export const largeCode = (code: string, picture?: string): Part => ({
  rows: [...(picture ? [bothSign(picture)] : []), below(0.5, row({ qr: code, height: 11 })), thanks, feed],
});

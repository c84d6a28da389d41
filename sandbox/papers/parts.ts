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

export const logo = readFileSync(new URL('./logo.png', import.meta.url)).toString('base64');

const center = { align: 'center' } as const;
const small = { size: 'small' } as const;

/** Says whose number it is, and nothing where there is none. */
const taxNumber = (number: string): Words => {
  const line = (name: string) => `Iif(IsNullOrEmpty(${number}), '', '${name} ' & ${number})`;
  return [line('Tax number'), line('الرقم الضريبي'), line('N° de TVA')];
};

/** Who the company is. */
export const company: Part = {
  rows: [
    row({ picture: { png: logo }, height: 2.6 }),
    below(0.2, row(field('Company.CompanyDescLan', { ...center, bold: true, size: 'strong' }))),
    row(field('Company.BranchAddress1', { ...center, ...small })),
    row({
      ...field('Company.CompanyTaxLine', { ...center, ...small }),
      expression: taxNumber('IsNull([CompanyVatNumber], [TaxNo])'),
    }),
    rule,
  ],
};

/** What paper it is, with its number and date. In each header their names begin with the same word, as in `InvoiceNumber`. */
export const title = (header: string, word: string, date = 'Date'): Part => ({
  rows: [
    row(field(`${header}.${word}TypeLan`, { bold: true, size: 'title' })),
    row(
      field(`${header}.${word}Number`, { bold: true, size: 'strong' }),
      moment(`${header}.${word}${date}`, { align: 'end', width: 0.45 }),
    ),
  ],
});

/** The customer, who serves him, and whether the paper is the original. */
export const customer = (header: string, salesman = 'SalesmanNameLan'): Part => ({
  rows: [
    rule,
    row(field(`${header}.CustomerNameLan`, { bold: true, size: 'strong' })),
    row({
      ...field(`${header}.CustomerTaxLine`, small),
      expression: taxNumber('[CustomerVatNumber]'),
    }),
    fact(['Served by', 'البائع', 'Vendeur'], field(`${header}.${salesman}`)),
  ],
});

/** A name and its value, at both ends of the paper. */
export const fact = (name: Words, value: Cell): Row =>
  row(say(name, { size: value.size, bold: value.bold }), { align: 'end', width: 0.6, ...value });

// Goods ---------------------------------------------------------------------------------------------------------------

const WIDE = { price: 0.24, value: 0.32 };

/** A list of goods: the name, and below it how much of it at which price. */
export const goods = (lines: string, sold = '[ItemSoldQty]', bonus = '[ItemBonus]'): Part => ({
  over: lines,
  heading: [
    rule,
    row(
      say(['Goods', 'الأصناف', 'Articles'], small),
      say(['Price', 'السعر', 'Prix'], { ...small, align: 'figure', width: WIDE.price }),
      say(['Value', 'القيمة', 'Montant'], { ...small, align: 'figure', width: WIDE.value }),
    ),
  ],
  rows: [
    below(0.2, row(field(`${lines}.ItemNameLan`))),
    row(
      { ...field(`${lines}.Quantity`), expression: soldAndFree(sold, bonus) },
      { ...money(`${lines}.PriceOfUnit`, { width: WIDE.price }), expression: priceOfUnit(sold) },
      money(`${lines}.ItemTotalValueWithoutBonus`, { width: WIDE.value }),
    ),
  ],
});

/** "5 Carton 3 Piece": a quantity of the smallest unit in the item's own units. */
export function inUnits(quantity: string): string {
  const part = (size: string, unit: number, rest: string) =>
    `Iif([NumberOfUnits] >= ${unit} and ${rest} >= ${size}, Floor(${rest} / ${size}) & ' ' & [ItemUnit${unit}Lan] & ' ', '')`;
  const [box, carton] = ['[ItemPackSize12]', '[ItemPackSize12] * [ItemPackSize23]'];
  const belowCarton = `Iif([NumberOfUnits] >= 3, ${quantity} % (${carton}), ${quantity})`;
  const belowBox = `Iif([NumberOfUnits] >= 2, ${quantity} % ${box}, ${quantity})`;
  return `Trim(${part(`(${carton})`, 3, quantity)} & ${part(box, 2, belowCarton)} & ${part('1', 1, belowBox)})`;
}

function soldAndFree(sold: string, bonus: string): Words {
  const text = (free: string) =>
    `Iif(${sold} > 0, ${inUnits(sold)}, '') & Iif(${sold} > 0 and ${bonus} > 0, ' + ', '') & ` +
    `Iif(${bonus} > 0, ${inUnits(bonus)} & ' ${free}', '')`;
  return [text('free'), text('مجانًا'), text('offert')];
}

/** Of the unit that the quantity names first. */
function priceOfUnit(sold: string): string {
  const [box, carton] = ['[ItemPackSize12]', '[ItemPackSize12] * [ItemPackSize23]'];
  const size = `Iif([NumberOfUnits] >= 3 and ${sold} >= ${carton}, ${carton}, Iif([NumberOfUnits] >= 2 and ${sold} >= ${box}, ${box}, 1))`;
  return `[ItemTotalValueWithoutBonus] / ${sold} * ${size}`;
}

// Money ---------------------------------------------------------------------------------------------------------------

const sum = (name: Words, value: Cell): Row =>
  row(say(name, { bold: value.bold, size: value.size }), { ...value, width: 0.5 });

/** What it comes to. */
export const totals = (header: string, word: string): Part => ({
  rows: [
    rule,
    sum(['Subtotal', 'المجموع', 'Sous-total'], money(`${header}.${word}TotalValueWithoutBonus`)),
    sum(['Discount', 'الخصم', 'Remise'], money(`${header}.${word}TotalDiscount`)),
    sum(['VAT', 'ضريبة القيمة المضافة', 'TVA'], money(`${header}.${word}TotalTax`)),
    rule,
    sum(['Total', 'الإجمالي', 'Total'], money(`${header}.${word}NetValue`, { bold: true, size: 'total' })),
    inWords(`${header}.${word}NetValueLan`),
  ],
});

/** An amount in words. There are none in French. */
export const inWords = (words: string): Row => ({
  ...row(field(words, { ...small, lines: 2 })),
  isFrench: false,
});

/** How it was paid. */
export const payments: Part = {
  over: 'ReceiptDetail',
  rows: [sumOf()],
};
function sumOf(): Row {
  return row(
    {
      ...field('ReceiptDetail.PaidBy'),
      expression: "[PaymentTypeLan] & Iif(IsNullOrEmpty([CheckNumber]), '', ' ' & [CheckNumber])",
    },
    money('ReceiptDetail.CheckValue', { width: WIDE.value }),
  );
}

// The end -------------------------------------------------------------------------------------------------------------

const signed = (signature: string): Row[] => [
  row(say(['Received by', 'المستلم', 'Reçu par'], small)),
  row({ picture: { field: signature }, height: 3 }),
  rule,
];

const thanks: Row = below(
  0.4,
  row(say(['Thank you for your business', 'شكرًا لتعاملكم معنا', 'Merci de votre confiance'], center)),
);
/** So much paper leaves the printer before it is torn off. */
const feed: Row = { cells: [], above: 2 };

/** What a phone reads, beside what the customer signs. */
export const codeAndSignature = (code: string, signature: string): Part => ({
  rows: [
    {
      cells: [],
      above: 0.5,
      columns: [
        { width: 0.46, rows: [row({ qr: code, align: 'start', height: 7 })] },
        { width: 0.54, rows: signed(signature) },
      ],
    },
    thanks,
    feed,
  ],
});

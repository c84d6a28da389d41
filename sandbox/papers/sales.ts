/** What customers get when they buy and return. */
import { below, field, money, type Part, type Row, row, rule, type Words } from './design.ts';
import {
  bothSign,
  codeAndSignature,
  company,
  compared,
  customer,
  fact,
  feed,
  GAP,
  goods,
  inUnits,
  largeCode,
  payments,
  quantities,
  signatures,
  small,
  spelled,
  sum,
  title,
  totals,
  VALUE,
} from './parts.ts';
import {
  type EInvoice,
  eInvoices,
  freeInvoice,
  inOtherLanguage,
  invoice,
  returned,
  type Sale,
  soldWithInvoice,
} from './sale.ts';

/**
 * Without a name the title gets undefined, as in paperOf and returnWithInvoice; delivery notes
 * pass their own words. soldWith is a const declared further down, which works because head first
 * runs when returnWithInvoice is built, after it has its value.
 */
const head = (sale: Sale, name?: Words): Part[] => [
  company,
  title(sale.header, sale.word, { name }),
  customer(sale.header, 'LiableOwnerDescLan'),
  ...soldWith(sale),
];
/**
 * The comparison is by identity, so it holds for the very object returned and not for a copy made
 * by spreading it. The other sales give an empty list, which adds no part when spread.
 */
const soldWith = (sale: Sale): Part[] => (sale === returned ? [{ rows: [row(soldWithInvoice)] }] : []);

/**
 * Follows the header and not the word: freeInvoice gives tblHeader.DigitalSignature although its
 * word is still Invoice.
 */
const signatureOf = ({ header }: Sale): string => `${header}.DigitalSignature`;

/**
 * What a paper has of its own goes behind the totals, in the order of the arguments: 1 adds
 * payments and then the code with the signature, 53 adds signatures alone.
 */
const paperOf = (sale: Sale, ...end: Part[]): Part[] => [
  ...head(sale),
  goods(sale),
  totals(sale.header, sale.word),
  ...end,
];

/** What a phone reads, and what the customer has signed. */
const proof = (sale: Sale): Part => codeAndSignature(sale.code!, signatureOf(sale));

// Goods without their prices ------------------------------------------------------------------------------------------

const deliveryNote = (sale: Sale, name: Words): Part[] => [
  ...head(sale, name),
  quantities(
    sale.lines,
    { ...field(`${sale.lines}.Quantity`, spelled), expression: inUnits('([ItemSoldQty] + [ItemBonus])') },
    sale.state ? field(`${sale.lines}.${sale.state}`) : undefined,
  ),
  signatures(signatureOf(sale)),
];

/**
 * Shared by 58 and 60, which differ in their sale and not in their name.
 */
const DELIVERY: Words = ['Delivery note', 'سند تسليم', 'Bon de livraison'];

/** What was invoiced, and what the customer took of it. */
const tookOf = (lines: string): Part =>
  compared(
    lines,
    [['Invoiced', 'المفوتر', 'Facturé'], field(`${lines}.InvoiceOriginalQtyDesc`)],
    [['Delivered', 'المسلّم', 'Livré'], field(`${lines}.InvoiceDeliveredQtyDesc`, { bold: true })],
    [['Missing', 'الناقص', 'Manquant'], field(`${lines}.InvoiceDifferenceQtyDesc`)],
  );

/**
 * Its names are written out because no Sale describes this document. The same comparison is made
 * twice, over the plain lines and over those by batch.
 */
const proofOfDelivery: Part[] = [
  company,
  title('InvoiceDeliveryHeader', 'InvoiceDelivery'),
  customer('InvoiceDeliveryHeader'),
  {
    rows: [
      fact(['Invoice', 'الفاتورة', 'Facture'], field('InvoiceDeliveryHeader.InvoiceNumber', small)),
      fact(
        ['Delivered by', 'سلّمها', 'Livré par'],
        field('InvoiceDeliveryHeader.DeliveryPersonDescLan', small),
      ),
    ],
  },
  tookOf('InvoiceDeliveryDetail'),
  tookOf('InvoiceDeliveryBatchDetail'),
  signatures('InvoiceDeliveryHeader.DigitalSignature'),
];

// A return with the invoice that was made with it ---------------------------------------------------------------------

/** Who owes whom. More may come back than was sold. */
const nameOfDifference = (toPay: string, toPayBack: string) =>
  `Iif([InvRetNetValue] < 0, '${toPayBack}', '${toPay}')`;
/**
 * The sign goes into the words and the amount loses it. An InvRetNetValue of -12.5 reads 'To pay
 * back' with 12.5, while 12.5 and 0 both read 'To pay'. Both expressions must therefore start from
 * the same field.
 */
const difference: Row[] = [
  rule,
  sum(
    {
      ...field('ReturnHeader.DifferenceName'),
      expression: [
        nameOfDifference('To pay', 'To pay back'),
        nameOfDifference('المستحق', 'المستحق للعميل'),
        nameOfDifference('À payer', 'À rembourser'),
      ],
    },
    {
      ...money('ReturnHeader.Difference', { bold: true, size: 'total' }),
      expression: 'Abs([InvRetNetValue])',
    },
  ),
];

/** Invoice and return have a code each, which says whose it is. Some have none. */
const codeOf = ({ code }: Sale, [english, arabic, french]: Words): Row[] => {
  // The inner IsNull makes a missing code equal to an empty one, so the caption vanishes in both
  // cases. The word is put between single quotes as it is and must not contain one itself.
  const name = (word: string) => `Iif(IsNull([QRCodeData], '') = '', '', '${word}')`;
  // EInvoiceQRCode.QRCodeData gives EInvoiceQRCode, so that the caption reads QRCodeData from the
  // same list as the code below it. The sale must have a code: with order, which has none, split
  // would throw.
  const list = code!.split('.')[0];
  return [
    row({ ...field(`${list}.CodeOf`, small), expression: [name(english), name(arabic), name(french)] }),
    row({ qr: code!, align: 'start', height: 7 }),
  ];
};
/**
 * Both columns are equally wide, 0.46, with GAP between them. The row has no cells itself; its
 * content comes from the rows of its columns.
 */
const bothCodes: Row = {
  cells: [],
  above: 0.5,
  columns: [
    { width: 0.46, rows: codeOf(invoice, ['Invoice', 'الفاتورة', 'Facture']) },
    GAP,
    { width: 0.46, rows: codeOf(returned, ['Return', 'المرتجع', 'Retour']) },
  ],
};

/**
 * The return comes first with its net value, then the invoice with its own, and last the
 * difference, as the ending of the invoice's sum. These single sums stand where paperOf would put
 * totals. One signature serves the whole paper, that of the return.
 */
const returnWithInvoice: Part[] = [
  ...head(returned),
  goods(returned),
  {
    rows: [
      rule,
      sum(['Returned', 'قيمة المرتجع', 'Retourné'], money('ReturnHeader.ReturnNetValue', { bold: true })),
    ],
  },
  {
    over: 'InvoiceHeader',
    rows: [
      below(0.8, row(field('InvoiceHeader.InvoiceTypeLan', { bold: true, size: 'strong' }))),
      row(field('InvoiceHeader.InvoiceNumber', { bold: true })),
    ],
  },
  goods(invoice),
  {
    over: 'InvoiceHeader',
    heading: [rule],
    rows: [
      sum(['Invoiced', 'قيمة الفاتورة', 'Facturé'], money('InvoiceHeader.InvoiceNetValue', { bold: true })),
    ],
    ending: difference,
  },
  { rows: [bothSign(signatureOf(returned)), bothCodes, feed] },
];

// E-invoices, as the tax authority wants them -------------------------------------------------------------------------

const VAT_RATE: Words = [
  "'VAT ' & [ItemTaxPercent] * 100 & '%'",
  "'الضريبة ' & [ItemTaxPercent] * 100 & '%'",
  "'TVA ' & [ItemTaxPercent] * 100 & ' %'",
];

/** Businesses get their own address, and the tax of each line. */
function eInvoice({ isForBusiness, name, sale }: EInvoice): Part[] {
  const { code, header, lines, word } = sale;
  // Built for both forms, but placed on the paper for businesses alone, like the row with the tax
  // of a line.
  const address = fact(['Address', 'العنوان', 'Adresse'], field(`${header}.CustAddressLan`, small));
  // The rate is kept as a fraction: 0.16 gives 'VAT 16%' beside the net tax of that line.
  const taxOfLine = row(
    { ...field(`${lines}.TaxName`, small), expression: VAT_RATE },
    money(`${lines}.ItemNetTax`, { ...small, width: VALUE }),
  );
  // The title is given in a second language too: Arabic papers add English, the others Arabic. In
  // the simplified form the address part stays, with no rows. Credit notes leave out payments. The
  // code may be taken for granted because the three sales used in eInvoices all have one.
  return [
    company,
    title(header, word, { name, also: inOtherLanguage(name) }),
    customer(header, 'LiableOwnerDescLan'),
    ...soldWith(sale),
    { rows: isForBusiness ? [address] : [] },
    goods(sale, isForBusiness ? [taxOfLine] : []),
    totals(header, word, true),
    ...(sale === returned ? [] : [payments]),
    largeCode(code!, signatureOf(sale)),
  ];
}

/**
 * The e-invoices are spread last, so one of their numbers would replace an equal one above; 61 to
 * 68 are free here. All papers are built once, when the module loads, which is why the constants
 * they use have to stand above.
 */
export const sales: Record<number, readonly Part[]> = {
  1: paperOf(invoice, payments, proof(invoice)),
  2: paperOf(returned, proof(returned)),
  36: paperOf(freeInvoice, payments, proof(freeInvoice)),
  43: returnWithInvoice,
  53: paperOf(returned, signatures(signatureOf(returned))),
  55: proofOfDelivery,
  58: deliveryNote(invoice, DELIVERY),
  59: deliveryNote(returned, ['Return note', 'سند إرجاع', 'Bon de retour']),
  60: deliveryNote(freeInvoice, DELIVERY),
  ...Object.fromEntries(Object.entries(eInvoices).map(([number, form]) => [number, eInvoice(form)])),
};

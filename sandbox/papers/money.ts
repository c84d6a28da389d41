/** What is written when money changes hands or somebody is credited. */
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
  codeAndSignature,
  company,
  customer,
  fact,
  largeCode,
  PRICE,
  payments,
  signatures,
  small,
  sum,
  title,
  total,
  VALUE,
} from './parts.ts';

/**
 * Builds the printed papers for payments, credits and special discounts as plain lists of parts,
 * looked up by number in `payment`. No data are read here: cells name a table and a column, and
 * conditions stay text in expressions. `receipt` and `discount` each wrap a fixed top and end
 * around what the caller hands in, while the card slip and the credit notes are written out whole.
 * `payment` calls these builders while the module loads, so whatever they use must be declared
 * above it.
 */
const RECEIVED: Words = ['Received', 'المبلغ المستلم', 'Reçu'];

/** What was given, in which form, what it comes to, and what it settles. */
const receipt = (sums: readonly Row[], ...settled: Part[]): Part[] => [
  company,
  title('ReceiptHeader', 'Receipt'),
  customer('ReceiptHeader'),
  { rows: [rule] },
  payments,
  { rows: sums },
  ...settled,
  { rows: [row(field('ReceiptHeader.InDirectPaymentDescLan', small))] },
  signatures(undefined, [
    ['Received by', 'المستلم', 'Reçu par'],
    ['Paid by', 'الدافع', 'Payé par'],
  ]),
];

/**
 * Repeats its row over `ReceiptInvoice`. The caption and the figure of a column share a width,
 * `PRICE` for what was paid and `VALUE` for what is left, so a width changed in the heading must
 * change in the row too.
 */
const settledInvoices: Part = {
  over: 'ReceiptInvoice',
  heading: [
    row(
      say(['For invoice', 'عن الفاتورة', 'Pour la facture'], small),
      say(['Paid', 'المدفوع', 'Payé'], { ...small, align: 'figure', width: PRICE }),
      say(['Left', 'المتبقي', 'Reste'], { ...small, align: 'figure', width: VALUE }),
    ),
  ],
  rows: [
    row(
      field('ReceiptInvoice.InvoiceNumber'),
      money('ReceiptInvoice.InvoicePaidVal', { width: PRICE }),
      money('ReceiptInvoice.InvoiceRemainingVal', { width: VALUE }),
    ),
  ],
};

/** What the customer need not pay, where there is something of the kind. */
function letOff(amount: string, name: string, words: Words) {
  // Name and amount go through the same condition, so they appear or vanish together: null, zero
  // and negative amounts give null for both. For 'TotalAllowance' the English name becomes
  // `Iif(IsNull([TotalAllowance], 0) > 0, 'Allowance', null)`, and the amount the same with
  // `[TotalAllowance]` in the middle. The words are put between single quotes as they are, so they
  // must not contain an apostrophe.
  const ifAny = (value: string): string => `Iif(IsNull([${amount}], 0) > 0, ${value}, null)`;
  const [english, arabic, french] = words.map((word) => ifAny(`'${word}'`));
  return sum(
    { ...field(`ReceiptHeader.${name}Name`), expression: [english!, arabic!, french!] },
    { ...money(`ReceiptHeader.${name}`), expression: ifAny(`[${amount}]`) },
  );
}

/**
 * Stands behind the invoices on paper 3 alone. The promotions depend on their amount through
 * `letOff`, but the rule and the balance have no condition. The balance is read from the header,
 * not worked out from the invoices above it.
 */
const balance: Part = {
  rows: [
    letOff('RTotalDiscountValue', 'Promotions', ['Promotions', 'العروض', 'Promotions']),
    rule,
    sum(['Balance', 'الرصيد', 'Solde'], money('ReceiptHeader.CurrentOutstandingInvoices', { bold: true })),
  ],
};

/** Of a payment at a terminal. */
const slip: Part[] = [
  company,
  {
    rows: [
      row(say(['Card payment', 'دفع بالبطاقة', 'Paiement par carte'], { bold: true, size: 'title' })),
      row(
        field('ePaymentData.VoucherNumber', { bold: true, size: 'strong' }),
        moment('ePaymentData.PaymentRequestDate', { align: 'end', width: 0.45 }),
      ),
      rule,
      fact(['Reference', 'المرجع', 'Référence'], {
        ...field('ePaymentData.Reference', small),
        expression: 'IsNull([retrieval_reference_number], [PaymentUniqueID])',
      }),
      // Some terminals tell which card it was.
      row({
        ...field('ePaymentData.Card', small),
        expression:
          "IsNull([card_scheme_name_english], '') & ' ' & IsNull([pan], '') & ' ' & IsNull([approval_code_value], '')",
      }),
      sum(['Paid', 'المدفوع', 'Payé'], money('ePaymentData.PaymentVal', { bold: true, size: 'total' })),
      { cells: [], above: 3 },
    ],
  },
];

// What the company credits ----------------------------------------------------------------------------------------------

const creditNote: Part[] = [
  company,
  {
    rows: [
      row(say(['Credit note', 'إشعار دائن', 'Avoir'], { bold: true, size: 'title' })),
      row(
        field('CreditNoteHeader.CreditNoteNumber', { bold: true, size: 'strong' }),
        moment('CreditNoteHeader.CreditNoteDate', { align: 'end', width: 0.45 }),
      ),
      rule,
      row(field('CreditNoteHeader.CustomerNameLan', { bold: true, size: 'strong' })),
      fact(['Tax number', 'الرقم الضريبي', 'N° de TVA'], field('CreditNoteHeader.CustomerVatNumber', small)),
      fact(
        ['For invoice', 'عن الفاتورة', 'Pour la facture'],
        field('CreditNoteHeader.InvoiceReferenceNumber', small),
      ),
      row(field('CreditNoteHeader.CustomReason', { ...small, lines: 2 })),
      rule,
      sum(['Before VAT', 'قبل الضريبة', 'Hors TVA'], money('CreditNoteHeader.CreditNoteValueBeforeVAT')),
      sum(['VAT', 'ضريبة القيمة المضافة', 'TVA'], money('CreditNoteHeader.CreditNoteVATValue')),
      rule,
      sum(
        ['Total', 'الإجمالي', 'Total'],
        money('CreditNoteHeader.CreditNoteValueWithVAT', { bold: true, size: 'total' }),
      ),
    ],
  },
  largeCode('ECNQRCode.QRCodeData'),
];

/**
 * The table of the note's single values. Its lines come from `DiscountCreditNotDetail`, whose
 * spelling differs; both are names looked up in the data, so they must match them letter for
 * letter.
 */
const CREDITED = 'DiscountCreditNoteHeader';
/**
 * `CNTotalVal` occurs in two tables: in the lines it is the amount of one item, in the header the
 * amount of the whole note. `total` gets the header's name, so the sum at the foot is not added up
 * from the printed lines. The part with `over` holds nothing but the line, because its rows are
 * repeated; the title and facts therefore need a part of their own.
 */
const discountNote: Part[] = [
  company,
  {
    rows: [
      row(
        say(['Credit note for a discount', 'إشعار دائن بخصم', 'Avoir de remise'], {
          bold: true,
          size: 'title',
        }),
      ),
      row(
        field(`${CREDITED}.VoucherNumber`, { bold: true, size: 'strong' }),
        moment(`${CREDITED}.VoucherDate`, { align: 'end', width: 0.45 }),
      ),
      rule,
      row(field(`${CREDITED}.CustomerNameLan`, { bold: true, size: 'strong' })),
      fact(['For invoice', 'عن الفاتورة', 'Pour la facture'], field(`${CREDITED}.InvoiceNumber`, small)),
      rule,
    ],
  },
  {
    over: 'DiscountCreditNotDetail',
    rows: [sum(field('DiscountCreditNotDetail.ItemNameLan'), money('DiscountCreditNotDetail.CNTotalVal'))],
  },
  { rows: total(CREDITED, 'CNTotalVal') },
  codeAndSignature(`${CREDITED}.VoucherQrCode`, `${CREDITED}.DigitalSignature`),
];

// Special discounts: what the customer shows when he buys ---------------------------------------------------------------

const DISCOUNT = 'bfruSpecialDiscount';

/**
 * `granted` takes any number of parts and puts them between the customer's facts and the QR code:
 * papers 44 and 45 hand in one, paper 46 two. The facts come from `bfruSpecialDiscount`, whichever
 * kind of discount it is. No signature field is passed, hence `undefined` before the names of
 * those who sign.
 */
const discount = (name: Words, ...granted: Part[]): Part[] => [
  company,
  {
    rows: [
      row(say(name, { bold: true, size: 'title' })),
      rule,
      row(field(`${DISCOUNT}.CustomerNameLan`, { bold: true, size: 'strong' })),
      fact(['Customer', 'العميل', 'Client'], field(`${DISCOUNT}.CustomerNumber`, small)),
      fact(['Granted on', 'تاريخ المنح', 'Accordée le'], moment(`${DISCOUNT}.PrintDate`, small)),
    ],
  },
  ...granted,
  { rows: [below(0.5, row({ qr: `${DISCOUNT}.SpecialDiscountBarcode`, height: 6 }))] },
  signatures(undefined, BETWEEN_US),
];

/**
 * `format` and `align` come after the spread, so a caller's `look` can set width, weight or size
 * but cannot turn the share into an ordinary number or move it out of line with the other figures.
 */
const percent = (of: string, look: Partial<Cell> = {}): Cell => ({
  ...field(of, look),
  format: '0.0%',
  align: 'figure',
});

/** Items with what is granted on each of them, as a share and as an amount. */
const discounted = (lines: string, name: Words, share: string, value: string): Part => ({
  over: lines,
  heading: [
    rule,
    row(say(['Goods', 'الأصناف', 'Articles'], small), say(name, { ...small, align: 'figure', width: VALUE })),
  ],
  rows: [
    below(0.2, row(field(`${lines}.ItemNameLan`))),
    row(
      field(`${lines}.ItemQtyStr`),
      percent(`${lines}.${share}`, { width: PRICE }),
      money(`${lines}.${value}`, { width: VALUE }),
    ),
  ],
});

/**
 * The first argument of `receipt` becomes the rows of one part, and the others are parts of their
 * own. Paper 3 thus has ten parts, with the invoices and the balance after the sums; paper 40 has
 * eight, because it settles nothing, and captions its total with `RECEIVED`. Paper 45 grants one
 * share with an upper limit and reads both from the discount itself, so it needs no repeated part,
 * unlike 44 and 46, which list items.
 */
export const payment: Record<number, readonly Part[]> = {
  3: receipt(
    // It pays for the invoices like the money: with it the receipt adds up.
    [
      letOff('TotalAllowance', 'Allowance', ['Allowance', 'السماح', 'Geste commercial']),
      ...total('ReceiptHeader', 'ReceiptTotalValue'),
    ],
    settledInvoices,
    balance,
  ),
  40: receipt(total('ReceiptHeader', 'ReceiptTotalValue', RECEIVED)),
  44: discount(
    ['Discount on items', 'خصم على الأصناف', 'Remise sur articles'],
    discounted(
      'bfruSpecialDiscountItem',
      ['Discount', 'الخصم', 'Remise'],
      'ItemDiscounPer',
      'ItemDiscountVal',
    ),
  ),
  45: discount(['Discount on an invoice', 'خصم على الفاتورة', 'Remise sur facture'], {
    rows: [
      rule,
      sum(
        ['Discount', 'الخصم', 'Remise'],
        percent(`${DISCOUNT}.SpecialDiscountInvoiceDiscountPer`, { bold: true, size: 'total' }),
      ),
      sum(['At most', 'بحد أقصى', 'Au plus'], money(`${DISCOUNT}.SpecialDiscountInvoiceDiscountVal`)),
    ],
  }),
  46: discount(
    ['Better promotion', 'عرض أفضل', 'Meilleure promotion'],
    {
      over: 'bfruSpecialDiscountPromotion',
      heading: [rule],
      rows: [
        row(field('bfruSpecialDiscountPromotion.ProDescLan', { bold: true, lines: 2 })),
        fact(
          ['In place of', 'بدلًا من', 'Au lieu de'],
          field('bfruSpecialDiscountPromotion.StandardProDescLan', small),
        ),
      ],
    },
    discounted(
      'bfruSpecialDiscountPromotionItem',
      ['Counts', 'المحتسب', 'Compté'],
      'PromotionCostCoveredPer',
      'PromotionCostCoveredVal',
    ),
  ),
  211: creditNote,
  212: slip,
  214: discountNote,
};

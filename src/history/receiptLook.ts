/** How received money is told: by the ways in which it was paid, and by the invoices that it has settled. */
import { toDMYString } from '../base/dates.ts';
import { namesOf } from '../base/names.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Fact, PaperLine, PaperLook, PaperPart } from '../documents/saved/paperLook.ts';
import { code, num } from '../kit/number.ts';
import type { PrintRow } from '../printing/printData.ts';
import { CASH } from '../ui/payment/paymentKinds.ts';

/**
 * Tells a receipt through two looks that share header, facts, sums and total, and differ in their
 * parts: one shows payments and invoices, the other payments alone. A part names a list of the
 * paper and the function that turns one of its rows into a line with a name, an amount at the end,
 * meta and cells. Both line functions drop cells that have no value, so the rows may be
 * incomplete.
 */
const names = texts({
  payments: ['Payments', 'الدفعات', 'Paiements'],
  invoices: ['Paid invoices', 'الفواتير المدفوعة', 'Factures payées'],
  due: ['Due', 'الاستحقاق', 'Échéance'],
  bank: ['Bank', 'البنك', 'Banque'],
  account: ['Paid into', 'أُودع في', 'Versé sur'],
  note: ['Note', 'ملاحظة', 'Note'],
  pending: ['Pending', 'قيد الانتظار', 'En attente'],
  card: ['Card', 'البطاقة', 'Carte'],
  of: ['Invoice total', 'إجمالي الفاتورة', 'Total de la facture'],
  letOff: ['Let off', 'المتنازل عنه', 'Remise accordée'],
  left: ['Still owed', 'المتبقي', 'Reste dû'],
  reference: ['Reference', 'المرجع', 'Référence'],
  received: ['Received', 'المبلغ المستلم', 'Reçu'],
});

/** What people tell payments of a kind apart by: the number of a cheque, the amount in another currency. Cash has no number of its own. */
function paymentLine(screen: ScreenController, row: PrintRow): PaperLine {
  const { utils } = screen;
  const { BankAccountDescription, CheckDate, CheckValue, CurrConvRate, PaymentNote, PaymentType } = row;
  // An empty text here keeps the number out of `meta` below.
  const own = PaymentType === CASH ? '' : String(row.CheckNumber ?? '');
  // A missing rate counts as 1, and at 1 no second amount is shown. With a CheckValue of 100 and a
  // rate of 0.25, `meta` tells 25 in the other currency while the end of the line keeps 100.
  const rate = Number(CurrConvRate ?? 1);
  const foreign = utils.moneyText(Number(CheckValue) * rate);
  const due = toDMYString(CheckDate as Date | undefined);
  // Empty names are dropped before joining, so a bank without a branch leaves no stray comma.
  const bank = [screen.lan(row, 'BankName'), screen.lan(row, 'BranchName')].filter(Boolean).join(', ');
  // The order here is the order of the cells. The name of the deposit bank wins, and the
  // description of the account steps in where that name is empty.
  const about = [
    [names.card, screen.lan(row, 'CreditCardTypeName')],
    [names.bank, bank],
    [names.due, due],
    [names.account, screen.lan(row, 'DepositBankName') || String(BankAccountDescription ?? '')],
    [names.note, String(PaymentNote ?? '')],
  ] as const;
  return {
    name: screen.lan(row, 'PaymentType'),
    end: utils.money(Number(CheckValue)),
    meta: [
      ...(own ? [code(own)] : []),
      ...(rate === 1 ? [] : [num(foreign, screen.lan(row, 'CurrencyName'))]),
    ],
    cells: about.filter(([, value]) => value).map(([name, value]) => [screen.text(name), value] as const),
  };
}

const payments: PaperPart = {
  name: names.payments,
  list: 'ReceiptDetail',
  line: paymentLine,
  search: (row) => [...namesOf(row, 'PaymentType'), row.CheckNumber, row.PaymentNote],
  // The key is the number of the way of paying, so rows paid alike share a choice whatever
  // language the text is in.
  choice: (screen, row) => ({ key: Number(row.PaymentType), text: screen.lan(row, 'PaymentType') }),
};

/** What was paid for it, and what is left to pay. */
function invoiceLine(screen: ScreenController, row: PrintRow): PaperLine {
  const { utils } = screen;
  // Both allowances are told as one figure: 5 and 2.5 give 7.5. A sum of 0 becomes undefined
  // below, which removes its cell.
  const letOff = Number(row.InvoicePaymentAllowance ?? 0) + Number(row.InvoiceCustomAllowance ?? 0);
  // Only values of type number become cells. An InvoiceRemainingVal of 0 therefore still shows
  // that nothing is owed, while null or undefined shows no cell.
  const figures = [
    [names.of, row.InvoiceTotalVal],
    [names.letOff, letOff || undefined],
    [names.left, row.InvoiceRemainingVal],
  ] as const;
  return {
    name: String(row.InvoiceNumber),
    end: utils.money(Number(row.InvoicePaidVal)),
    meta: [toDMYString(row.InvoiceDate as Date | undefined)].filter(Boolean),
    // The company does not tell all of them.
    cells: figures
      .filter(([, value]) => typeof value === 'number')
      .map(([name, value]) => [screen.text(name), utils.money(Number(value))] as const),
  };
}

const invoices: PaperPart = {
  name: names.invoices,
  list: 'ReceiptInvoice',
  line: invoiceLine,
  search: ({ InvoiceNumber }) => [InvoiceNumber],
};

/**
 * The parts are left out of the type, because the two looks below add their own.
 */
const received: Pick<PaperLook, 'header' | 'facts' | 'sums' | 'total'> = {
  header: 'ReceiptHeader',
  facts: (screen, header) => [
    [screen.text(names.reference), header.ReceiptRefNo as string | null],
    [screen.text(names.note), header.ReceiptNote as string | null],
    [screen.text(names.pending), screen.lan(header, 'InDirectPaymentDesc')],
  ],
  sums(screen, header) {
    // Zero and a missing value both give null in place of a money text.
    const sum = (name: (typeof names)[keyof typeof names], value: unknown): Fact => [
      screen.text(name),
      Number(value ?? 0) ? screen.utils.money(Number(value)) : null,
    ];
    return [sum(names.letOff, header.TotalAllowance)];
  },
  // A header without ReceiptTotalValue would give NaN here. `toldReceipt` therefore copies the
  // company's ReceiptTotalVal to this name, and its allowance to TotalAllowance.
  total: (_, { ReceiptTotalValue }) => [names.received, Number(ReceiptTotalValue)],
};

export const receiptLook: PaperLook = { ...received, parts: [payments, invoices] };

/** Money that was paid in advance has settled nothing yet. */
export const advanceLook: PaperLook = { ...received, parts: [payments] };

/** What receipts say: on papers of their own, and on that of the invoice that was paid as it was made. */
import { sumOf } from '../base/arrays.ts';
import { toTolkaDate } from '../base/dates.ts';
import { readObject } from '../base/encodings.ts';
import { messages } from '../base/translations.ts';
import { CASH_INVOICE } from '../core/product/money.ts';
import { filledFrom } from '../core/utils/qrPayload.ts';
import { namesAs, sql } from '../data/sql.ts';
import type { ReceiptDetail, ReceiptHeader } from '../data/tables/receipts.ts';
import { CASH, CHEQUE, CREDIT_CARD, GEIDEA, GEIDEA_NEARPAY } from '../ui/payment/paymentKinds.ts';
import { currencies, inWords, messageFields, readParties, typeNames } from './headers.ts';
import { dated, type HeldDocument, heldDebt } from './heldDocuments.ts';
import type { PrintRow } from './printData.ts';
import type { PaperReader } from './printedDocument.ts';

/** Money that was received, as its document has stored it. */
export interface PaidHeader extends PrintRow {
  ReceiptTypeID: number;
  ReceiptNumber: string;
  ReceiptDate: string;
  CustomerID: number;
  LOBID?: number | null;
  /** "P" until the money has arrived. */
  ReceiptStatusID: string;
  ReceiptTotalValue: number;
  TotalCash: number;
  TotalChecks: number;
  /** 1 where a part of the money arrives later, whether the company waits for it or not. */
  IsIndirect: 0 | 1;
}

interface Header extends PaidHeader, Pick<ReceiptHeader, 'isFromCollectionPlan'> {
  OutstandingInvoices: number | null;
}

type Line = PrintRow & Pick<ReceiptDetail, 'PaymentType' | 'MomknPaymentInfo'> & { CheckDate: string | null };
type Settled = PrintRow &
  Record<'InvoiceDate' | 'InvoiceDueDate', string | null> &
  Record<'InvoiceType' | 'InvoiceTotalPaidVal' | 'InvoiceRemainingVal' | 'InvoiceDiscountVal', number> & {
    /** 1 for an invoice that is open already, 0 for one that is being entered or was paid at once. */
    IsKnown: 0 | 1;
  };

type ReceiptData = Record<'ReceiptHeader' | 'ReceiptDetail' | 'ReceiptInvoice', PrintRow[]>;
type Key = [type: number, number: string];

/** Money in advance is stored like that of a receipt, in tables of its own. */
type Paid = 'Receipt' | 'AdvanceNote';

/** What was paid in cash and by cheque of the document `h`, and whether some of its money arrives later. */
export const cashAndCheques = (of: Paid): string => {
  const own = `FROM bfru${of}Detail d WHERE d.${of}Type = h.${of}Type AND d.${of}Number = h.${of}Number`;
  const paidBy = (type: number) => `(SELECT coalesce(sum(PaymentVal), 0) ${own} AND d.PaymentType = ${type})`;
  const isIndirect = `EXISTS (SELECT 1 ${own}
    AND d.PaymentType IN (SELECT PaymentType FROM bfrdPaymentType WHERE IsDirect = 0))`;
  return `${paidBy(CASH)} AS TotalCash, ${paidBy(CHEQUE)} AS TotalChecks, ${isIndirect} AS IsIndirect`;
};

/** The payments of the documents `h` that a type and a number find. */
export const payments = (of: Paid, found = `h.${of}`, valid = '') => sql<Line, Key>`
  SELECT d.PaymentType, ${namesAs('t.PaymentType', 'PaymentType')},
    d.PaymentNumber AS CheckNumber, d.PaymentVal AS CheckValue, d.CheckDueDate AS CheckDate, d.PaymentNote,
    d.CurrencyID, ${namesAs('c.CurrencyName', 'CurrencyName')}, d.CurrConvRate,
    b.BankLan1 AS BankName, ${namesAs('b.Bank', 'BankName')},
    r.BankBranchLan1 AS BranchName, ${namesAs('r.BankBranch', 'BranchName')},
    i.BankLan1 AS DepositBankName, ${namesAs('i.Bank', 'DepositBankName')},
    d.BankAccountID, a.BankAccountDescription,
    d.CreditCardTypeID, ${namesAs('k.CreditCardTypeName', 'CreditCardTypeName')},
    k.MustFillCreditCardNumber, k.DefaultCreditCardNumber, d.MomknPaymentInfo
  FROM bfru${of}Header h
  JOIN bfru${of}Detail d ON d.${of}Type = h.${of}Type AND d.${of}Number = h.${of}Number
  LEFT JOIN bfrdPaymentType t ON t.PaymentType = d.PaymentType
  LEFT JOIN bfrdCurrency c ON c.CurrencyID = d.CurrencyID
  LEFT JOIN bfrdBank b ON b.BankID = d.BankID
  LEFT JOIN bfrdBankBranch r ON r.BankBranchID = d.BankBranchID
  LEFT JOIN bfrdBank i ON i.BankID = d.DepositBankID
  LEFT JOIN bfrdTransBankAccount a ON a.BankAccountID = d.BankAccountID
  LEFT JOIN bfrdCreditCardType k ON k.CreditCardTypeID = d.CreditCardTypeID
  WHERE ${found}Type = ? AND ${found}Number = ? ${valid} GROUP BY d.Id ORDER BY d.Id`;

/**
 * `receipt` and `settled` name the columns, without `Type` and `Number`, by which the receipts and their invoices are found; `valid` may leave
 * out some of the receipts `h`.
 */
const statements = (receipt: string, settled: string, valid = '') => ({
  headers: sql<Header, Key>`
    SELECT h.ReceiptType AS ReceiptTypeID, h.ReceiptNumber, h.ReceiptDate, h.CustomerID, h.LineOfBusinessID AS LOBID,
      h.ReceiptStatusID, h.isFromCollectionPlan, h.HHLogJourneyNo, h.HHLogVisitNo, h.ReceiptNote, h.ReceiptRefNumber AS ReceiptRefNo,
      h.DigitalSignature, h.DigitalSignatureCode,
      h.ReceiptTotalVal AS ReceiptTotalValue, h.ReceiptTotalAllowance AS TotalAllowance,
      ${cashAndCheques('Receipt')},
      (SELECT sum(InvoiceTotalDiscountVal) FROM bfruInvoiceDiscountHeader d
        WHERE d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber) AS RTotalDiscountValue,
      h._OutstandingInvoices AS OutstandingInvoices, h._CustomerCreditLimit AS CustomerCreditLimit
    FROM bfruReceiptHeader h WHERE ${receipt}Type = ? AND ${receipt}Number = ? ${valid} ORDER BY h.Id`,

  lines: payments('Receipt', receipt, valid),

  // What was owed then has always been called a discount here.
  invoices: sql<Settled, Key>`
    SELECT s.InvoiceType, s.InvoiceNumber, s._InvoiceDate AS InvoiceDate, s._InvoiceDueDate AS InvoiceDueDate,
      s.InvoiceTotalVal, s.InvoicePaidVal, s.InvoiceTotalPaidVal, s.InvoicePaymentAllowance, s.InvoiceCustomAllowance,
      coalesce(a.InvoiceTotalVal, 0) - coalesce(a.InvoicePaidVal, 0) - coalesce(a.NewPaymentVal, 0) AS InvoiceRemainingVal,
      s._InvoiceRemainingVal AS InvoiceDiscountVal, a.Id IS NOT NULL AS IsKnown
    FROM bfruReceiptInvoice s
    JOIN bfruReceiptHeader h ON h.ReceiptType = s.ReceiptType AND h.ReceiptNumber = s.ReceiptNumber
    LEFT JOIN bfrdInvoiceAging a ON a.InvoiceType = s.InvoiceType AND a.InvoiceNumber = s.InvoiceNumber
    WHERE ${settled}Type = ? AND ${settled}Number = ? ${valid} GROUP BY s.Id ORDER BY s.Id`,
});

const BY_NUMBER = statements('h.Receipt', 's.Receipt');
/** What was paid may have been given back since. */
const BY_INVOICE = statements('h.Document', 's.Invoice', "AND h.ReceiptStatusID <> 'C'");

/** A receipt alone: it also tells what the customer owes now. */
export async function readReceipt(reader: PaperReader, type: number, number: string): Promise<ReceiptData> {
  const { app, isDraft, tx } = reader;
  const receipt = await read(reader, BY_NUMBER, [type, number]);
  const [header] = receipt.ReceiptHeader;
  if (!header) return receipt;
  const open = await app.customer.getCustomerOutstandingInvoice(tx, Number(header.CustomerID));
  const entered = isDraft ? receipt.ReceiptInvoice.filter(({ IsKnown }) => !IsKnown) : [];
  // The draft for a late cash invoice counts it as paid; others tell how the customer stands before.
  const paid = isDraft && reader.isCashInvoice ? Number(header.ReceiptTotalValue) : 0;
  const CurrentOutstandingInvoices = app.utils.toMoney(
    sumOf(open, ({ RemainingVal }) => RemainingVal) +
      sumOf(entered, ({ InvoiceRemainingVal }) => Number(InvoiceRemainingVal)) -
      paid,
  );
  return { ...receipt, ReceiptHeader: [{ ...header, CurrentOutstandingInvoices }] };
}

/**
 * What was paid with an invoice, and whatever else the device has collected for it. Layouts expect a row in each list, also where nothing
 * was paid.
 */
export async function readReceiptsOf(
  reader: PaperReader,
  type: number,
  number: string,
): Promise<ReceiptData> {
  const { ReceiptDetail, ReceiptHeader, ReceiptInvoice } = await read(reader, BY_INVOICE, [type, number]);
  return {
    ReceiptHeader: filled(ReceiptHeader),
    ReceiptDetail: filled(ReceiptDetail),
    ReceiptInvoice: filled(ReceiptInvoice),
  };
}

const filled = (rows: PrintRow[]): PrintRow[] => (rows.length > 0 ? rows : [{}]);

const NOTHING = { TotalCash: 0, TotalChecks: 0, IsIndirect: 0 as const, OutstandingInvoices: null };

/** The same for an invoice that only the company has. What it says of them stays as it is said. */
export async function heldReceipts(reader: PaperReader, held: HeldDocument): Promise<ReceiptData> {
  const { data4 = [], data5 = [], data6 = [], data7 } = held;
  const ReceiptHeader: PrintRow[] = [];
  for (const row of data4.map(dated)) {
    const ReceiptTotalValue = Number(row.ReceiptTotalValue ?? 0);
    const header = await receiptHeader(reader, { ...NOTHING, ...row, ReceiptTotalValue } as Header, false);
    ReceiptHeader.push({ ...header, ...row, CurrentOutstandingInvoices: heldDebt(data7) });
  }
  return {
    ReceiptHeader: filled(ReceiptHeader),
    ReceiptDetail: filled(data5.map((row) => paymentLine(reader, dated(row) as Line))),
    ReceiptInvoice: filled(data6.map(dated)),
  };
}

async function read(
  reader: PaperReader,
  { headers, invoices, lines }: ReturnType<typeof statements>,
  key: Key,
): Promise<ReceiptData> {
  const { tx } = reader;
  const settled = await tx.getData(invoices, ...key);
  const paysCredit = settled.some(({ InvoiceType, IsKnown }) => IsKnown && InvoiceType !== CASH_INVOICE);
  const ReceiptHeader: PrintRow[] = [];
  for (const header of await tx.getData(headers, ...key))
    ReceiptHeader.push(await receiptHeader(reader, header, paysCredit));
  return {
    ReceiptHeader,
    ReceiptDetail: (await tx.getData(lines, ...key)).map((line) => paymentLine(reader, line)),
    ReceiptInvoice: settled.map((invoice) => settledInvoice(reader, invoice)),
  };
}

/** A draft is printed before anything is owed less, or more: what will be left the receipt itself tells. */
function settledInvoice({ app, isDraft }: PaperReader, invoice: Settled): PrintRow {
  const InvoiceDate = toTolkaDate(invoice.InvoiceDate);
  const { InvoiceDiscountVal: left, InvoiceRemainingVal, InvoiceTotalPaidVal, IsKnown } = invoice;
  return {
    ...invoice,
    InvoiceDate,
    InvoiceDueDate: toTolkaDate(invoice.InvoiceDueDate),
    InvoiceRemainingVal: app.utils.toMoney(InvoiceRemainingVal),
    ...(isDraft && { InvoiceRemainingVal: left, InvoiceDiscountVal: 0 }),
    // An invoice that is only being entered falls due now, and whatever settles it has paid it.
    ...(isDraft && !IsKnown && { InvoiceDueDate: InvoiceDate, InvoicePaidVal: InvoiceTotalPaidVal }),
  };
}

async function receiptHeader(reader: PaperReader, header: Header, paysCredit: boolean): Promise<PrintRow> {
  const { app, isDraft } = reader;
  const owed = header.OutstandingInvoices ?? 0;
  const place = header.isFromCollectionPlan ? 'offSiteCollectionMessage' : 'onsiteCollectionMessage';
  return {
    ...(await paidHeader(reader, header)),
    ...messageFields(app, 'VoucherLocationDesc', place),
    OldCustomerCreditBalance: owed,
    NewCustomerCreditBalance: app.utils.toMoney(owed - header.ReceiptTotalValue),
    // How he stands with the company is told once it is saved, but for what he owes when he pays of that.
    ...(isDraft && { CustomerCreditLimit: 0, RTotalDiscountValue: 0 }),
    ...(isDraft && !paysCredit && { OldCustomerCreditBalance: 0, NewCustomerCreditBalance: 0 }),
  };
}

/** What the papers of receipts and of advance notes say alike. */
export async function paidHeader(
  reader: PaperReader,
  { IsIndirect, ...header }: PaidHeader,
): Promise<PrintRow> {
  const { app, isDraft, tx } = reader;
  const isPending = header.ReceiptStatusID === 'P' || (isDraft && IsIndirect === 1);
  return {
    ...(await readParties(app, tx, header.CustomerID, header.LOBID ?? null)),
    ...(await typeNames(reader, 'ReceiptType', header.ReceiptTypeID)),
    ...(await currencies(app, tx)),
    ...header,
    ReceiptNumber: isDraft ? '' : header.ReceiptNumber,
    ReceiptDate: toTolkaDate(header.ReceiptDate),
    TotalCash: app.utils.toMoney(header.TotalCash),
    TotalChecks: app.utils.toMoney(header.TotalChecks),
    ...inWords(app, 'ReceiptTotalValue', header.ReceiptTotalValue),
    ...messageFields(app, 'InDirectPaymentDesc', isPending ? 'InDirectPaymentMessage' : undefined),
  };
}

/** Those who take cards want their own receipt on the paper: its fields stand beside those of the payment. */
export function paymentLine({ isDraft }: PaperReader, line: Line): PrintRow {
  const own = {
    ...line,
    CheckDate: toTolkaDate(line.CheckDate),
    // Into which account a card pays is told once it is saved.
    ...(isDraft && line.PaymentType === CREDIT_CARD && { BankAccountID: null, BankAccountDescription: null }),
  };
  if (line.PaymentType !== GEIDEA && line.PaymentType !== GEIDEA_NEARPAY) return own;
  const reply = readObject(line.MomknPaymentInfo);
  return filledFrom({ ...own, MomknPaymentInfo: reply }, reply);
}

messages({
  InDirectPaymentMessage: [
    'Counts once the money has arrived',
    'يُحتسب بعد وصول المبلغ',
    "Compte une fois l'argent reçu",
  ],
  onsiteCollectionMessage: ['Collected at the customer', 'تم التحصيل لدى العميل', 'Encaissé chez le client'],
  offSiteCollectionMessage: [
    'Collected away from the customer',
    'تم التحصيل خارج موقع العميل',
    'Encaissé hors de chez le client',
  ],
});

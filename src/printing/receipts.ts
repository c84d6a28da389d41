/** What receipts say: on papers of their own, and on that of the invoice that was paid as it was made. */
import type { App } from '../app.ts';
import { toTolkaDate } from '../base/dates.ts';
import { readObject } from '../base/encodings.ts';
import { messages } from '../base/translations.ts';
import { filledFrom } from '../core/utils/qrPayload.ts';
import { sql } from '../data/sql.ts';
import type { ReceiptDetail, ReceiptHeader } from '../data/tables/receipts.ts';
import { CASH, CHEQUE, GEIDEA, GEIDEA_NEARPAY } from '../ui/payment/paymentKinds.ts';
import { currencies, inAll, inWords, languageColumns, readParties, typeNames } from './headers.ts';
import type { PrintRow } from './printData.ts';
import type { PaperReader } from './printedDocument.ts';

interface Header
  extends PrintRow,
    Pick<ReceiptHeader, 'CustomerID' | 'ReceiptDate' | 'ReceiptNumber' | 'isFromCollectionPlan'> {
  ReceiptTypeID: number;
  ReceiptStatusID: string;
  ReceiptTotalValue: number;
  OutstandingInvoices: number | null;
  LOBID: number | null;
}

type Line = PrintRow & Pick<ReceiptDetail, 'PaymentType' | 'MomknPaymentInfo'> & { CheckDate: string | null };
type Settled = PrintRow & Record<'InvoiceDate' | 'InvoiceDueDate', string | null>;

const paidBy = (type: number): string =>
  `(SELECT sum(PaymentVal) FROM bfruReceiptDetail d
    WHERE d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber AND d.PaymentType = ${type})`;

type ReceiptData = Record<'ReceiptHeader' | 'ReceiptDetail' | 'ReceiptInvoice', PrintRow[]>;
type Key = [type: number, number: string];

/** `receipt` and `settled` name the columns, without `Type` and `Number`, by which the receipts and their invoices are found. */
const statements = (receipt: string, settled: string) => ({
  headers: sql<Header, Key>`
    SELECT h.ReceiptType AS ReceiptTypeID, h.ReceiptNumber, h.ReceiptDate, h.CustomerID, h.LineOfBusinessID AS LOBID,
      h.ReceiptStatusID, h.isFromCollectionPlan, h.HHLogJourneyNo, h.HHLogVisitNo, h.ReceiptNote,
      h.DigitalSignature, h.DigitalSignatureCode,
      h.ReceiptTotalVal AS ReceiptTotalValue, h.ReceiptTotalAllowance AS TotalAllowance,
      coalesce(${paidBy(CASH)}, 0) AS TotalCash, coalesce(${paidBy(CHEQUE)}, 0) AS TotalChecks,
      h._OutstandingInvoices AS OutstandingInvoices, h._CustomerCreditLimit AS CustomerCreditLimit
    FROM bfruReceiptHeader h WHERE ${receipt}Type = ? AND ${receipt}Number = ? ORDER BY h.Id`,

  lines: sql<Line, Key>`
    SELECT d.PaymentType, ${languageColumns('t.PaymentType', 'PaymentType')},
      d.PaymentNumber AS CheckNumber, d.PaymentVal AS CheckValue, d.CheckDueDate AS CheckDate,
      d.CurrencyID, ${languageColumns('c.CurrencyName', 'CurrencyName')}, d.CurrConvRate,
      b.BankLan1 AS BankName, ${languageColumns('b.Bank', 'BankName')},
      r.BankBranchLan1 AS BranchName, ${languageColumns('r.BankBranch', 'BranchName')},
      i.BankLan1 AS DepositBankName, ${languageColumns('i.Bank', 'DepositBankName')},
      d.BankAccountID, a.BankAccountDescription,
      d.CreditCardTypeID, ${languageColumns('k.CreditCardTypeName', 'CreditCardTypeName')},
      k.MustFillCreditCardNumber, k.DefaultCreditCardNumber, d.MomknPaymentInfo
    FROM bfruReceiptHeader h
    JOIN bfruReceiptDetail d ON d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber
    LEFT JOIN bfrdPaymentType t ON t.PaymentType = d.PaymentType
    LEFT JOIN bfrdCurrency c ON c.CurrencyID = d.CurrencyID
    LEFT JOIN bfrdBank b ON b.BankID = d.BankID
    LEFT JOIN bfrdBankBranch r ON r.BankBranchID = d.BankBranchID
    LEFT JOIN bfrdBank i ON i.BankID = d.DepositBankID
    LEFT JOIN bfrdTransBankAccount a ON a.BankAccountID = d.BankAccountID
    LEFT JOIN bfrdCreditCardType k ON k.CreditCardTypeID = d.CreditCardTypeID
    WHERE ${receipt}Type = ? AND ${receipt}Number = ? GROUP BY d.Id ORDER BY d.Id`,

  // What was owed then has always been called a discount here.
  invoices: sql<Settled, Key>`
    SELECT s.InvoiceType, s.InvoiceNumber, s._InvoiceDate AS InvoiceDate, s._InvoiceDueDate AS InvoiceDueDate,
      s.InvoiceTotalVal, s.InvoicePaidVal, s.InvoiceTotalPaidVal, s.InvoicePaymentAllowance, s.InvoiceCustomAllowance,
      coalesce(a.InvoiceTotalVal, 0) - coalesce(a.InvoicePaidVal, 0) - coalesce(a.NewPaymentVal, 0) AS InvoiceRemainingVal,
      s._InvoiceRemainingVal AS InvoiceDiscountVal
    FROM bfruReceiptInvoice s
    LEFT JOIN bfrdInvoiceAging a ON a.InvoiceType = s.InvoiceType AND a.InvoiceNumber = s.InvoiceNumber
    WHERE ${settled}Type = ? AND ${settled}Number = ? GROUP BY s.Id ORDER BY s.Id`,
});

const BY_NUMBER = statements('h.Receipt', 's.Receipt');
const BY_INVOICE = statements('h.Document', 's.Invoice');

/** A saved receipt. */
export const readReceipt = (reader: PaperReader, type: number, number: string): Promise<ReceiptData> =>
  read(reader, BY_NUMBER, [type, number]);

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
  const filled = (rows: PrintRow[]) => (rows.length > 0 ? rows : [{}]);
  return {
    ReceiptHeader: filled(ReceiptHeader),
    ReceiptDetail: filled(ReceiptDetail),
    ReceiptInvoice: filled(ReceiptInvoice),
  };
}

async function read(
  reader: PaperReader,
  { headers, invoices, lines }: ReturnType<typeof statements>,
  key: Key,
): Promise<ReceiptData> {
  const { tx } = reader;
  const ReceiptHeader: PrintRow[] = [];
  for (const header of await tx.getData(headers, ...key))
    ReceiptHeader.push(await receiptHeader(reader, header));
  return {
    ReceiptHeader,
    ReceiptDetail: (await tx.getData(lines, ...key)).map(paymentLine),
    ReceiptInvoice: (await tx.getData(invoices, ...key)).map((invoice) => ({
      ...invoice,
      InvoiceDate: toTolkaDate(invoice.InvoiceDate),
      InvoiceDueDate: toTolkaDate(invoice.InvoiceDueDate),
    })),
  };
}

async function receiptHeader(reader: PaperReader, header: Header): Promise<PrintRow> {
  const { app, isDraft, tx } = reader;
  const { LOBID, OutstandingInvoices, ReceiptTotalValue } = header;
  const owed = OutstandingInvoices ?? 0;
  return {
    ...(await readParties(app, tx, header.CustomerID, LOBID)),
    ...(await typeNames(reader, 'ReceiptType', header.ReceiptTypeID)),
    ...(await currencies(app, tx)),
    ...header,
    ReceiptNumber: isDraft ? '' : header.ReceiptNumber,
    ReceiptDate: toTolkaDate(header.ReceiptDate),
    ...inWords(app, 'ReceiptTotalValue', ReceiptTotalValue),
    OldCustomerCreditBalance: owed,
    NewCustomerCreditBalance: app.utils.toMoney(owed - ReceiptTotalValue),
    ...said(
      app,
      'InDirectPaymentDesc',
      header.ReceiptStatusID === 'P' ? 'InDirectPaymentMessage' : undefined,
    ),
    ...said(
      app,
      'VoucherLocationDesc',
      header.isFromCollectionPlan ? 'offSiteCollectionMessage' : 'onsiteCollectionMessage',
    ),
  };
}

function said({ core }: App, field: string, message: string | undefined): PrintRow {
  const text = message && core.getFormatString(message);
  return inAll(field, (n) => (text ? text[`messageLan${n}`] : ''));
}

/** Those who take cards want their own receipt on the paper: its fields stand beside those of the payment. */
function paymentLine(line: Line): PrintRow {
  const dated = { ...line, CheckDate: toTolkaDate(line.CheckDate) };
  if (line.PaymentType !== GEIDEA && line.PaymentType !== GEIDEA_NEARPAY) return dated;
  const reply = readObject(line.MomknPaymentInfo);
  return filledFrom({ ...dated, MomknPaymentInfo: reply }, reply);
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

/** What customers owe, and what they have with the company. These functions answer how that stands and what documents post of it, and change nothing themselves. */
import type { App } from '../../app.ts';
import { addDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import { asMoney, type SqlValue, sql } from '../../data/sql.ts';
import { type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';
import type { AdvanceNoteDetail } from '../../data/tables/onlinePayments.ts';
import type { AdvanceNote } from '../../data/tables/payments.ts';
import type { ReceiptInvoice } from '../../data/tables/receipts.ts';
import type { NumberedVoucher } from '../numbering/numbering.ts';
import type { ReceivedPayment } from './heldMoney.ts';
import { type DocumentName, type Posting, type RecordName, sourceIn } from './posting.ts';
import type { DocumentSave } from './saveDocument.ts';

const ADVANCE_NOTE = 69;

/** The rows by which the company learns of money, debts, notes and points. */
const receiptSource = sourceIn('bfruReceiptHeader');
const debtSource = sourceIn('bfruInvoiceAging');
export const noteSource = sourceIn('bfruAdvanceNoteHeader');
const pointSource = sourceIn('bfruLoyaltyProgramPointTransaction');

// What a customer owes ------------------------------------------------------------------------------------------------

const debtOf = ({
  InvoiceNumber,
  InvoiceType,
}: Pick<InvoiceAging, 'InvoiceNumber' | 'InvoiceType'>): RecordName => ({
  table: 'bfrdInvoiceAging',
  key: { InvoiceType, InvoiceNumber },
});

type NewDebt = Omit<InvoiceAging, 'NewPaymentVal' | 'InvoiceStartDueDate' | 'LineOfBusinessID'> &
  Partial<Pick<InvoiceAging, 'LineOfBusinessID'>>;

/** The type of the invoices that are paid in cash. */
export const CASH_INVOICE = 4;

/** Cash that a salesman still has to bring is limited, so what is left to pay of his cash invoices is counted for him. */
const leftUnpaid = (
  { core }: App,
  InvoiceType: number,
  value: number,
  of: Omit<Posting, keyof RecordName>,
) =>
  InvoiceType === CASH_INVOICE
    ? [
        {
          ...of,
          table: 'bfrdOwner' as const,
          key: { OwnerID: core.getIntSetting('ownerId', 0) },
          add: { OwnerUnpaidInvoicesValue: value },
        },
      ]
    : [];

/** He has bought on credit, or pays later. */
export function owed(app: App, { LineOfBusinessID = null, ...debt }: NewDebt): Posting[] {
  const { CustomerID, InvoiceNumber, InvoicePaidVal, InvoiceTotalVal, InvoiceType, ...rest } = debt;
  const source = debtSource({ VouTypeID: InvoiceType, VouNumber: InvoiceNumber });
  const record = {
    ...rest,
    CustomerID,
    InvoiceTotalVal,
    InvoicePaidVal,
    NewPaymentVal: 0,
    InvoiceStartDueDate: null,
    LineOfBusinessID,
  };
  return [
    { source, ...debtOf(debt), record },
    {
      source,
      table: 'bfrdCustomer',
      key: { CustomerID },
      add: { CustomerBalance: InvoiceTotalVal - InvoicePaidVal },
    },
    ...leftUnpaid(app, InvoiceType, InvoiceTotalVal - InvoicePaidVal, { source }),
  ];
}

/** What he had paid of an invoice as it was made he owes after all. The company may have dropped the debt, since it was paid by then. */
export function owedMore(
  { CustomerID, InvoiceNumber, InvoiceType, ...rest }: Omit<NewDebt, 'InvoicePaidVal'>,
  value: number,
): Posting[] {
  const source = debtSource({ VouTypeID: InvoiceType, VouNumber: InvoiceNumber });
  const paid = {
    CustomerID,
    NewPaymentVal: 0,
    InvoiceStartDueDate: null,
    InvoicePaidVal: rest.InvoiceTotalVal,
  };
  return [
    {
      source,
      ...debtOf({ InvoiceType, InvoiceNumber }),
      add: { InvoicePaidVal: -value },
      otherwise: { ...rest, ...paid, LineOfBusinessID: rest.LineOfBusinessID ?? null },
    },
    { source, table: 'bfrdCustomer', key: { CustomerID }, add: { CustomerBalance: value } },
  ];
}

/** He has paid open invoices, in whole or in part. */
export const paid = (
  app: App,
  receipt: DocumentName,
  CustomerID: number,
  invoices: readonly Pick<ReceiptInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceTotalPaidVal'>[],
): Posting[] =>
  invoices.flatMap((invoice): Posting[] => {
    const of = { source: receiptSource(receipt), buildsOn: debtOf(invoice) };
    return [
      { ...of, ...debtOf(invoice), add: { NewPaymentVal: invoice.InvoiceTotalPaidVal } },
      {
        ...of,
        table: 'bfrdCustomer',
        key: { CustomerID },
        add: { CustomerBalance: -invoice.InvoiceTotalPaidVal },
      },
      ...leftUnpaid(app, invoice.InvoiceType, -invoice.InvoiceTotalPaidVal, of),
    ];
  });

/** How a customer stands before a document is saved: its receipt tells of it, and what he then owes falls due by his terms. */
export interface CustomerStanding {
  OutstandingInvoices: number;
  CustomerCreditLimit: number;
  /** Of what he does not pay now. */
  InvoiceDueDate: string;
  InvoiceNearDueDate: string;
}

interface KnownCustomer extends Pick<CustomerStanding, 'OutstandingInvoices' | 'CustomerCreditLimit'> {
  PaymentTermDueDays: number | null;
  PaymentTermNearDueDays: number | null;
}

const KNOWN = sql<KnownCustomer, [customerId: number]>`
  SELECT c.CustomerCreditLimit, t.PaymentTermDueDays, t.PaymentTermNearDueDays,
    (SELECT coalesce(sum(${LEFT_TO_PAY}), 0)
      FROM bfrdInvoiceAging i WHERE i.CustomerID = c.CustomerID) AS OutstandingInvoices
  FROM bfrdCustomer c LEFT JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID WHERE c.CustomerID = ?`;

export async function standingOf(
  { utils }: App,
  tx: Transaction,
  customerId: number,
  date: string,
): Promise<CustomerStanding> {
  const known = await tx.getRecord(KNOWN, customerId);
  const due = addDays(toTolkaDate(date)!, known?.PaymentTermDueDays ?? 0);
  return {
    OutstandingInvoices: utils.toMoney(known?.OutstandingInvoices ?? 0),
    CustomerCreditLimit: known?.CustomerCreditLimit ?? 0,
    InvoiceDueDate: toTolkaString(due),
    InvoiceNearDueDate: toTolkaString(addDays(due, -(known?.PaymentTermNearDueDays ?? 0))),
  };
}

// What he has with the company ----------------------------------------------------------------------------------------

const noteOf = (CustomerID: number, AdvanceNoteNumber: string): RecordName => ({
  table: 'bfrdAdvanceNote',
  key: { CustomerID, AdvanceNoteNumber },
});

/** He can pay with it from now on. */
export const paidInAdvance = ({ AdvanceNoteNumber, CustomerID, ...record }: AdvanceNote): Posting => ({
  source: noteSource({ VouTypeID: record.AdvanceNoteType, VouNumber: AdvanceNoteNumber }),
  ...noteOf(CustomerID, AdvanceNoteNumber),
  record,
});

/** He has paid with it. */
export const spentNotes = (
  receipt: DocumentName,
  CustomerID: number,
  payments: readonly ReceivedPayment[],
): Posting[] =>
  payments
    .filter(({ PaymentType }) => PaymentType === ADVANCE_NOTE)
    .map(({ PaymentNumber, PaymentVal }) => ({
      source: receiptSource(receipt),
      ...noteOf(CustomerID, PaymentNumber),
      buildsOn: noteOf(CustomerID, PaymentNumber),
      add: { AdvanceNoteRemainingVal: -PaymentVal },
    }));

const LEFT = sql<{ Rest: number }, [customerId: SqlValue, number: SqlValue]>`
  SELECT ${asMoney('AdvanceNoteRemainingVal')} AS Rest FROM bfrdAdvanceNote WHERE CustomerID = ? AND AdvanceNoteNumber = ?`;

/** Another voucher may have spent it meanwhile: then the note is gone, or below nothing once these are posted. */
export async function overspent(tx: Transaction, spent: readonly Posting[]): Promise<boolean> {
  for (const { key } of spent) {
    const note = await tx.getRecord(LEFT, key.CustomerID!, key.AdvanceNoteNumber!);
    if (!note || note.Rest < 0) return true;
  }
  return false;
}

/** What a customer gets an advance note for. */
interface Advance {
  CustomerID: number;
  value: number;
  /** Where it comes from: a return, or a document that was not made after all. */
  document: DocumentName;
  /** How it was paid; nothing where goods came back. */
  payment?: Pick<AdvanceNoteDetail, 'PaymentType' | 'CurrencyID' | 'MomknPaymentInfo'>;
  /** The money has not arrived: nobody pays with it until then. */
  isPending?: boolean;
}

/** The rows of an advance note, and its posting. */
export async function advanceNoteRows(
  { sales }: App,
  tx: Transaction,
  save: Pick<DocumentSave, 'date' | 'fiscDate' | 'madeBy'>,
  vou: NumberedVoucher,
  { CustomerID, document, isPending = false, payment, value }: Advance,
): Promise<{ rows: SaveObject; note: Posting }> {
  const number = { AdvanceNoteType: vou.VouTypeID, AdvanceNoteNumber: vou.VouNumber, CustomerID };
  const { DepartmentID = null } = (await sales.getDepartment(tx)) ?? {};
  const note = { ...save.madeBy, ...number, DepartmentID };
  const rows = {
    bfruAdvanceNoteHeader: [
      {
        ...note,
        AdvanceNoteSerial: vou.CurrentSerial,
        AdvanceNotePaymentVal: value,
        AdvanceNoteRoundDiff: 0,
        AdvanceNoteStatusID: isPending ? 'P' : 'A',
        AdvanceNoteDate: save.date,
        AdvanceNoteFiscDate: save.fiscDate,
        DocumentType: document.VouTypeID,
        DocumentNumber: document.VouNumber,
      },
    ],
    bfruAdvanceNoteDetail: payment
      ? [
          {
            ...note,
            ...payment,
            PaymentNumber: String(CustomerID),
            CurrConvRate: 1,
            PaymentVal: value,
            CommissionRatio: 0,
            CommissionValue: 0,
          },
        ]
      : [],
  };
  return {
    rows,
    note: paidInAdvance({
      ...number,
      AdvanceNotePaymentVal: value,
      AdvanceNoteRemainingVal: value,
      AdvanceNoteDate: save.date,
      WithPendingPayment: isPending ? 1 : 0,
    }),
  };
}

/** Points that came or went. */
export const movedPoints = ({ PointTransactionID, ...record }: PointTransaction): Posting => ({
  source: pointSource({ VouTypeID: record.DocumentTypeID, VouNumber: record.DocumentNumber }),
  table: 'bfrdLoyaltyProgramCustomerPointBalance',
  key: { PointTransactionID },
  record,
});

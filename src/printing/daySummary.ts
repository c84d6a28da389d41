/** The salesman's day on paper: what he has sold and taken back, for cash and on credit, what he was paid, and how many of each item have left him. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { toDateTolkaString } from '../base/dates.ts';
import { ARE_GOODS_BACK, IS_SOLD } from '../core/product/countedSales.ts';
import { CASH } from '../core/product/heldMoney.ts';
import { exact } from '../core/utils/numbers.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { asMoney, sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import { people } from './goods.ts';
import { type NamedItem, namesOf, unitText } from './lines.ts';
import { printPaper } from './print.ts';

/** The company's print layout for it. */
const LAYOUT = 215;

// What the day has brought ----------------------------------------------------------------------------------------------

interface Sold {
  TotalCashInvoiceValue: number;
  TotalCreditInvoiceValue: number;
  TotalNumberOfCashInvoices: number;
  TotalNumberOfCreditInvoices: number;
  TotalNumberOfFullyPaidCreditInvoices: number;
}
interface Returned {
  TotalReturnValue: number;
  TotalNumberOfReturns: number;
}
/** Receipts for invoices of the day itself, and for earlier ones. */
interface Received {
  TodayReceiptsTotalVal: number;
  PrevReceiptsTotalVal: number;
  TotalNumberOfCollectionReceiptsTodayInvoice: number;
  TotalNumberOfCollectionReceiptsPrevInvoice: number;
  TotalReceiptsForCreditInvoice: number;
}
export type DaySums = Sold & Returned & Received;

const ofDay = (kind: 'Invoice' | 'Return' | 'Receipt'): string =>
  `h.${kind}FiscDate LIKE ?1 || '%' AND h.${kind}StatusID <> 'C' AND ${isOwn('h.')}`;
const SOLD_THEN = `${ofDay('Invoice')} AND ${IS_SOLD}`;
const BACK_THEN = `${ofDay('Return')} AND ${ARE_GOODS_BACK}`;

const SOLD = sql<Sold, [day: string]>`
  SELECT TOTAL(InvoiceTotalVal) FILTER (WHERE InvoiceType = 4) AS TotalCashInvoiceValue,
    TOTAL(InvoiceTotalVal) FILTER (WHERE InvoiceType = 5) AS TotalCreditInvoiceValue,
    COUNT(*) FILTER (WHERE InvoiceType = 4) AS TotalNumberOfCashInvoices,
    COUNT(*) FILTER (WHERE InvoiceType = 5) AS TotalNumberOfCreditInvoices,
    COUNT(*) FILTER (WHERE InvoiceType = 5 AND ${asMoney(`InvoiceTotalVal - (
      SELECT TOTAL(i.InvoiceTotalPaidVal) FROM bfruReceiptInvoice i JOIN bfruReceiptHeader r USING (ReceiptType, ReceiptNumber)
      WHERE i.InvoiceType = h.InvoiceType AND i.InvoiceNumber = h.InvoiceNumber AND r.ReceiptStatusID <> 'C')`)} <= 0) AS TotalNumberOfFullyPaidCreditInvoices
  FROM bfruInvoiceHeader h WHERE ${SOLD_THEN}`;

const RETURNED = sql<Returned, [day: string]>`
  SELECT TOTAL(ReturnTotalVal) AS TotalReturnValue, COUNT(*) AS TotalNumberOfReturns FROM bfruReturnHeader h WHERE ${BACK_THEN}`;

const INVOICES_OF_DAY = `SELECT InvoiceType, InvoiceNumber FROM bfruInvoiceHeader h WHERE ${ofDay('Invoice')}`;
const RECEIVED = sql<Received, [day: string]>`
  SELECT TOTAL(ReceiptPaymentVal) FILTER (WHERE IsOfDay) AS TodayReceiptsTotalVal,
    TOTAL(ReceiptPaymentVal) FILTER (WHERE NOT IsOfDay) AS PrevReceiptsTotalVal,
    COUNT(DISTINCT ReceiptNumber) FILTER (WHERE IsOfDay) AS TotalNumberOfCollectionReceiptsTodayInvoice,
    COUNT(DISTINCT ReceiptNumber) FILTER (WHERE NOT IsOfDay) AS TotalNumberOfCollectionReceiptsPrevInvoice,
    TOTAL(ReceiptPaymentVal) FILTER (WHERE InvoiceType = 5) AS TotalReceiptsForCreditInvoice
  FROM (SELECT i.*, (i.InvoiceType, i.InvoiceNumber) IN (${INVOICES_OF_DAY}) AS IsOfDay
    FROM bfruReceiptHeader h JOIN bfruReceiptInvoice i USING (ReceiptType, ReceiptNumber) WHERE ${ofDay('Receipt')})`;

/** What a customer pays with money that he has given before, or with points, brings nothing in. */
const PAYMENTS = sql<Payment, [day: string]>`
  SELECT d.PaymentType, d.PaymentVal, EXISTS (
    SELECT 1 FROM bfruReceiptInvoice i WHERE i.ReceiptType = h.ReceiptType AND i.ReceiptNumber = h.ReceiptNumber
      AND (i.InvoiceType, i.InvoiceNumber) IN (${INVOICES_OF_DAY})) AS IsOfDay
  FROM bfruReceiptHeader h JOIN bfruReceiptDetail d USING (ReceiptType, ReceiptNumber)
  WHERE ${ofDay('Receipt')} AND d.PaymentType NOT IN (11, 31, 69)`;

export interface Payment {
  PaymentType: number;
  PaymentVal: number;
  /** It was made for an invoice of the day. */
  IsOfDay: 0 | 1;
}

const CHEQUE = 2;

export function summaryHeader(sums: DaySums, payments: readonly Payment[]) {
  const paid = (all: readonly Payment[]) => {
    const sum = (isKind: (type: number) => boolean) =>
      exact(
        sumOf(
          all.filter(({ PaymentType }) => isKind(PaymentType)),
          ({ PaymentVal }) => PaymentVal,
        ),
      );
    return {
      cash: sum((type) => type === CASH),
      cheques: sum((type) => type === CHEQUE),
      others: sum((type) => type !== CASH && type !== CHEQUE),
    };
  };
  const earned = paid(payments);
  const ofDay = paid(payments.filter(({ IsOfDay }) => IsOfDay));
  const TotalEarnedValue = exact(earned.cash + earned.cheques + earned.others);
  return {
    ...sums,
    NetSales: exact(sums.TotalCreditInvoiceValue + sums.TotalCashInvoiceValue - sums.TotalReturnValue),
    TotalTodaySalesCashPayment: ofDay.cash,
    TotalTodaySalesCheckPayment: ofDay.cheques,
    TotalTodaySalesOtherPayment: ofDay.others,
    TotalEarnedCash: earned.cash,
    TotalEarnedChecks: earned.cheques,
    TotalEarnedOtherTypes: earned.others,
    TotalEarnedValue,
    TotalNetEarnedValue: exact(TotalEarnedValue - sums.TotalReturnValue),
    CreditIncrement: exact(sums.TotalCreditInvoiceValue - sums.TotalReceiptsForCreditInvoice),
  };
}

// The goods -------------------------------------------------------------------------------------------------------------

export interface ItemOfDay extends NamedItem {
  TotalSoldQty: number;
  totalReturnedQty: number;
}

const ITEMS = sql<ItemOfDay, [day: string]>`
  SELECT i.*, TotalSoldQty, totalReturnedQty FROM (
    SELECT ItemID, TOTAL(Sold) AS TotalSoldQty, TOTAL(Back) AS totalReturnedQty FROM (
      SELECT ItemID, InvoiceItemQty AS Sold, 0 AS Back
        FROM bfruInvoiceHeader h JOIN bfruInvoiceDetail USING (InvoiceType, InvoiceNumber) WHERE ${SOLD_THEN}
      UNION ALL SELECT ItemID, 0, ReturnItemQty
        FROM bfruReturnHeader h JOIN bfruReturnDetail USING (ReturnType, ReturnNumber) WHERE ${BACK_THEN})
    GROUP BY ItemID)
  JOIN bfrdItem i USING (ItemID) WHERE TotalSoldQty <> 0 OR totalReturnedQty <> 0 ORDER BY i.SalesSequence, ItemID`;

/** Where more has come back than was sold, both the number and its text are below zero. */
export function netSold(app: App, item: ItemOfDay) {
  const { totalReturnedQty, TotalSoldQty } = item;
  const NetSoldQty = exact(TotalSoldQty - totalReturnedQty);
  const text = (quantity: number) => (quantity < 0 ? '-' : '') + unitText(app, item, Math.abs(quantity));
  return {
    ...item,
    ...namesOf(app, item),
    TotalSoldQtyStr: text(TotalSoldQty),
    totalReturnedQtyStr: text(totalReturnedQty),
    NetSoldQty,
    NetSoldQtyStr: text(NetSoldQty),
  };
}

// The paper -------------------------------------------------------------------------------------------------------------

async function readSums(tx: Transaction, day: string): Promise<DaySums> {
  const [sold, returned, received] = [
    await tx.getRecord(SOLD, day),
    await tx.getRecord(RETURNED, day),
    await tx.getRecord(RECEIVED, day),
  ];
  return { ...sold!, ...returned!, ...received! };
}

export const printDaySummary = (app: App): Promise<void> =>
  printPaper(app, {
    layout: LAYOUT,
    needs: ['TodaySummaryHeader'],
    async read({ tx }) {
      const day = toDateTolkaString(app.utils.toFiscDate(app.core.getDate()));
      const header = summaryHeader(await readSums(tx, day), await tx.getData(PAYMENTS, day));
      return {
        TodaySummaryHeader: [{ ...(await people(app, tx, 'OwnerName')), ...header }],
        netSoldQty: (await tx.getData(ITEMS, day)).map((item) => netSold(app, item)),
      };
    },
  });

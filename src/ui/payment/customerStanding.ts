/**
 * How a customer stands before a voucher: what he owes, how much more he may buy on credit or pay by cheque, and what he has to pay with, money
 * in advance and points.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { type InLanguages, namesFrom } from '../../base/names.ts';
import { CASH_INVOICE, type CustomerStanding as Known, standingOf } from '../../core/product/money.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { asMoney, sql } from '../../data/sql.ts';
import { type Customer, type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';
import type { AdvanceNote, PaymentTermDiscount } from '../../data/tables/payments.ts';
import type { CustomerCard } from '../options/customerCard.ts';
import { waitsForMoney } from './paymentRules.ts';

/** What his price class and his terms of payment are called. */
type Called = InLanguages<'ClassDesc'> &
  InLanguages<'PaymentMethod'> &
  InLanguages<'PaymentTerm'> & { DueDaysVal: number };

const CALLED = sql<Called, [customerId: number]>`
  SELECT p.ClassDescLan1, p.ClassDescLan2, p.ClassDescLan3, p.ClassDescLan4,
    m.PaymentMethodLan1, m.PaymentMethodLan2, m.PaymentMethodLan3, m.PaymentMethodLan4,
    t.PaymentTermDescLan1 AS PaymentTermLan1, t.PaymentTermDescLan2 AS PaymentTermLan2,
    t.PaymentTermDescLan3 AS PaymentTermLan3, t.PaymentTermDescLan4 AS PaymentTermLan4,
    coalesce(t.PaymentTermDueDays, 0) AS DueDaysVal
  FROM bfrdCustomer c
  LEFT JOIN bfrdPriceClass p ON p.ClassID = c.ClassID
  LEFT JOIN bfrdPaymentMethod m ON m.PaymentMethodID = c.PaymentMethodID
  LEFT JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID
  WHERE c.CustomerID = ?`;

const OWED = sql<{ Owed: number; Due: number }, [customerId: number, now: string]>`
  SELECT coalesce(sum(Rest), 0) AS Owed, coalesce(sum(CASE WHEN InvoiceDueDate <= ?2 THEN Rest END), 0) AS Due
  FROM (SELECT InvoiceDueDate, ${LEFT_TO_PAY} AS Rest
    FROM bfrdInvoiceAging WHERE CustomerID = ?1)`;

/** Cheques that this device has taken, for invoices and in advance, and whose money nobody has seen yet. */
const CHEQUES = sql<{ Sum: number }, [customerId: number, now: string]>`
  SELECT coalesce(sum(PaymentVal), 0) AS Sum FROM (
    SELECT d.PaymentVal, d.PaymentType, d.CheckDueDate FROM bfruReceiptDetail d
    JOIN bfruReceiptHeader h ON h.ReceiptType = d.ReceiptType AND h.ReceiptNumber = d.ReceiptNumber
    WHERE h.CustomerID = ?1 AND h.ReceiptStatusID <> 'C'
    UNION ALL
    SELECT d.PaymentVal, d.PaymentType, d.CheckDueDate FROM bfruAdvanceNoteDetail d
    JOIN bfruAdvanceNoteHeader h ON h.AdvanceNoteType = d.AdvanceNoteType AND h.AdvanceNoteNumber = d.AdvanceNoteNumber
    WHERE h.CustomerID = ?1 AND h.AdvanceNoteStatusID <> 'C')
  WHERE PaymentType = 2 AND CheckDueDate > ?2`;

export async function readCustomerCard(
  { core, tolka, utils }: App,
  tx: Transaction,
  customer: Customer,
): Promise<CustomerCard> {
  const { CustomerID } = customer;
  const now = toTolkaString(core.getDate());
  const [called, owed, cheques, discounts] = await Promise.all([
    tx.getRecord(CALLED, CustomerID),
    tx.getRecord(OWED, CustomerID, now),
    tx.getRecord(CHEQUES, CustomerID, now),
    getTermDiscounts(tx, customer.PaymentTermID),
  ]);
  const OutstandingCredit = utils.toMoney(owed!.Owed);
  const OutstandingCheck = utils.toMoney(cheques!.Sum);
  const ValueAtRisk = utils.toMoney(OutstandingCredit + OutstandingCheck);
  const CustomerCheckLimit = customer.CustomerCheckLimit ?? 0;
  const { CustomerEngagementLimit: EngagementLimit } = customer;
  return {
    ...called!,
    ...namesFrom(customer, 'CustomerDesc'),
    AccountBalanceVal: customer.CustomerBalance,
    CreditLimitVal: customer.CustomerCreditLimit,
    CurrentLimitVal: utils.toMoney(customer.CustomerCreditLimit - OutstandingCredit),
    OutstandingCredit,
    CustomerCheckLimit,
    CurrentCheckLimit: utils.toMoney(CustomerCheckLimit - OutstandingCheck),
    OutstandingCheck,
    CustomerCheckPeriod: customer.CustomerCheckPeriod ?? tolka.getSetting('MaxCheckPeriod', 0),
    CurrentDueVal: utils.toMoney(owed!.Due),
    ValueAtRisk,
    // Few customers have one.
    ...(EngagementLimit !== null && {
      EngagementLimit,
      EngagementLimitFacility: utils.toMoney(EngagementLimit - ValueAtRisk),
    }),
    PaymentTermDiscRecord: discounts,
  };
}

/** Shows the card while a voucher is made for him. At a counter nobody is known. */
export async function showCustomerInfo(app: App, customer: Customer): Promise<void> {
  const { data, tolka } = app;
  if (tolka.isOwnerType(tolka.POS)) return;
  await tolka.showMoreInfo(await data.transaction((tx) => readCustomerCard(app, tx, customer)));
}

const SALESMAN = sql<{ Left: number }, [ownerId: number]>`
  SELECT coalesce(o.OwnerCreditLimitValue, 0) - (
    SELECT coalesce(sum(${LEFT_TO_PAY}), 0)
    FROM bfrdInvoiceAging i JOIN bfrdCustomer c ON c.CustomerID = i.CustomerID AND c.ConsiderInSalesmanCreditLimit = 1
  ) AS "Left" FROM bfrdOwner o WHERE o.OwnerID = ?`;

/** What the salesman may still sell on credit, to all of his customers together. */
export const salesmanCredit = async ({ core, utils }: App, tx: Transaction): Promise<number> =>
  utils.toMoney((await tx.getRecord(SALESMAN, core.getIntSetting('ownerId', 0)))?.Left ?? 0);

/** How a customer stands before a document is saved, and which of his payments do not count yet. */
export interface Standing extends Known {
  /** Kinds of payments whose money is on its way for a while, where the company waits for it. */
  pendingTypes: readonly number[];
}

const INDIRECT = sql<{ PaymentType: number }>`SELECT PaymentType FROM bfrdPaymentType WHERE IsDirect = 0`;

export async function readStanding(
  app: App,
  tx: Transaction,
  customerId: number,
  date: string,
): Promise<Standing> {
  const indirect = waitsForMoney(app) ? await tx.getData(INDIRECT) : [];
  return {
    ...(await standingOf(app, tx, customerId, date)),
    pendingTypes: indirect.map(({ PaymentType }) => PaymentType),
  };
}

// What he has paid in advance, and is let off for paying early ---------------------------------------------------------

const NOTES = sql<AdvanceNote, [customerId: number, withPendingPayment: number]>`
  SELECT AdvanceNoteType, AdvanceNoteNumber, CustomerID, AdvanceNotePaymentVal, ${asMoney('AdvanceNoteRemainingVal')} AS AdvanceNoteRemainingVal,
    AdvanceNoteDate, WithPendingPayment
  FROM bfrdAdvanceNote WHERE CustomerID = ? AND WithPendingPayment = ? ORDER BY AdvanceNoteDate, Id`;

/** What he may pay with, the oldest first. */
export const getCustomerBalanceData = (tx: Transaction, customerId: number) =>
  tx.getData(NOTES, customerId, 0);
/** What he may pay with once the money has arrived. The counter shows both. */
export const getCustomerInProcessBalanceData = (tx: Transaction, customerId: number) =>
  tx.getData(NOTES, customerId, 1);

const DISCOUNTS = sql<PaymentTermDiscount, [termId: number]>`
  SELECT * FROM bfrdPaymentTermDiscount WHERE PaymentTermID = ? ORDER BY PaymentTermFromDay`;

export const getTermDiscounts = (tx: Transaction, termId: number) => tx.getData(DISCOUNTS, termId);

const DAY = 24 * 60 * 60 * 1000;

/** The share of an invoice of this date that he need not pay today. */
export function getCustomerDueDiscount(
  { core, utils }: App,
  terms: readonly PaymentTermDiscount[],
  date: string,
): number {
  const from = toTolkaDate(date);
  if (!from) return 0;
  // Rounded, since a day on which the clocks change is an hour shorter or longer.
  const between = utils.toFiscDate(core.getDate()).getTime() - utils.toFiscDate(from).getTime();
  const days = Math.max(0, Math.round(between / DAY));
  const term = terms.find((one) => one.PaymentTermFromDay <= days && days <= one.PaymentTermToDay);
  return term?.PaymentTermDiscount ?? 0;
}

/** The share of an open invoice that he need not pay today. What was to be paid at once is never paid early. */
export const earlyDiscountOn = (
  app: App,
  terms: readonly PaymentTermDiscount[],
  { InvoiceDate, InvoiceStartDueDate, InvoiceType }: InvoiceAging,
): number =>
  InvoiceType === CASH_INVOICE ? 0 : getCustomerDueDiscount(app, terms, InvoiceStartDueDate ?? InvoiceDate);

// His points -----------------------------------------------------------------------------------------------------------

/** Points that he can pay with. */
export interface SpendablePoints extends PointTransaction {
  /** What they are still worth. */
  ValueLeft: number;
}

/** Points of running programmes that he is a member of, once he has as many points as his tier wants before any are spent. */
const SPENDABLE = sql<SpendablePoints, [customerId: number, now: string]>`
  SELECT e.*, ${asMoney(`e.PointValue + coalesce((
      SELECT sum(u.PointValue) FROM bfrdLoyaltyProgramCustomerPointBalance u
      WHERE u.RefPointTransactionID = e.PointTransactionID), 0)`)} AS ValueLeft
  FROM bfrdLoyaltyProgramCustomerPointBalance e
  JOIN bfrdLoyaltyProgramCustomer c ON c.CustomerID = e.CustomerID AND c.LoyaltyProgramID = e.LoyaltyProgramID
    AND c.LoyaltyProgramCustomerIsActive = 1
  JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = e.LoyaltyProgramID AND p.LoyaltyProgramIsActive = 1
    AND p.LoyaltyProgramFromDate <= ?2 AND (coalesce(p.LoyaltyProgramToDate, '') = '' OR p.LoyaltyProgramToDate > ?2)
  LEFT JOIN bfrdLoyaltyProgramTier t ON t.LoyaltyProgramTierID = c.LoyaltyProgramTierID
  WHERE e.CustomerID = ?1 AND e.RefPointTransactionID IS NULL AND e.PointQty > 0
    AND (coalesce(e.PointExpiryDate, '') = '' OR e.PointExpiryDate > ?2)
    AND (SELECT sum(a.PointQty) FROM bfrdLoyaltyProgramCustomerPointBalance a
      WHERE a.CustomerID = ?1 AND a.LoyaltyProgramID = e.LoyaltyProgramID)
      >= coalesce(t.LoyaltyProgramTierMinPointThresholdValue, 0)
  ORDER BY coalesce(nullif(e.PointExpiryDate, ''), '9'), e.PointTransactionDate, e.Id`;

/** The points that he can pay with. Those that expire first go first. */
export async function getSpendablePoints(
  { core }: App,
  tx: Transaction,
  customerId: number,
): Promise<SpendablePoints[]> {
  const points = await tx.getData(SPENDABLE, customerId, toTolkaString(core.getDate()));
  return points.filter(({ ValueLeft }) => ValueLeft > 0);
}

/** How a customer stands before a voucher: what he owes, and how much more he may buy on credit or pay by cheque. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Customer, LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { CustomerCard } from '../options/customerCard.ts';
import { getTermDiscounts } from './balances.ts';

type Names<Name extends string> = Record<`${Name}Lan${1 | 2 | 3 | 4}`, string | null>;
type Called = Names<'ClassDesc'> & Names<'PaymentMethod'> & Names<'PaymentTerm'> & { DueDaysVal: number };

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

/** As far as this device has taken them: nobody has seen their money yet. */
const CHEQUES = sql<{ Sum: number }, [customerId: number, now: string]>`
  SELECT coalesce(sum(d.PaymentVal), 0) AS Sum FROM bfruReceiptDetail d
  JOIN bfruReceiptHeader h ON h.ReceiptType = d.ReceiptType AND h.ReceiptNumber = d.ReceiptNumber
  WHERE h.CustomerID = ?1 AND h.ReceiptStatusID <> 'C' AND d.PaymentType = 2 AND d.CheckDueDate > ?2`;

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
  const EngagementLimit = customer.CustomerEngagementLimit ?? 0;
  return {
    ...called!,
    CustomerDescLan1: customer.CustomerDescLan1,
    CustomerDescLan2: customer.CustomerDescLan2,
    CustomerDescLan3: customer.CustomerDescLan3,
    CustomerDescLan4: customer.CustomerDescLan4,
    AccountBalanceVal: customer.CustomerBalance,
    CreditLimitVal: customer.CustomerCreditLimit,
    CurrentLimitVal: utils.toMoney(customer.CustomerCreditLimit - OutstandingCredit),
    OutstandingCredit,
    CustomerCheckLimit,
    CurrentCheckLimit: utils.toMoney(CustomerCheckLimit - OutstandingCheck),
    OutstandingCheck,
    CustomerCheckPeriod: customer.CustomerCheckPeriod ?? tolka.getSetting('MaxCheckPeriod', 0),
    CurrentDueVal: utils.toMoney(owed!.Due),
    EngagementLimit,
    ValueAtRisk,
    EngagementLimitFacility: utils.toMoney(EngagementLimit - ValueAtRisk),
    PaymentTermDiscRecord: discounts,
  };
}

/** Shown while a voucher is made for him. At a counter nobody is known. */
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

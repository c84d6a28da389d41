/** How a customer stands before a voucher is saved: its receipt tells of it, and what he then owes falls due by his terms. */
import type { App } from '../../../app.ts';
import { addDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { LEFT_TO_PAY } from '../../../data/tables/customers.ts';
import { waitsForMoney } from '../../../ui/payment/paymentRules.ts';

export interface Standing {
  OutstandingInvoices: number;
  CustomerCreditLimit: number;
  /** Of what he does not pay now. */
  InvoiceDueDate: string;
  InvoiceNearDueDate: string;
  /** Kinds of payments whose money is on its way for a while, where the company waits for it. */
  pendingTypes: readonly number[];
}

interface Known extends Pick<Standing, 'OutstandingInvoices' | 'CustomerCreditLimit'> {
  PaymentTermDueDays: number | null;
  PaymentTermNearDueDays: number | null;
}

const KNOWN = sql<Known, [customerId: number]>`
  SELECT c.CustomerCreditLimit, t.PaymentTermDueDays, t.PaymentTermNearDueDays,
    (SELECT coalesce(sum(${LEFT_TO_PAY}), 0)
      FROM bfrdInvoiceAging i WHERE i.CustomerID = c.CustomerID) AS OutstandingInvoices
  FROM bfrdCustomer c LEFT JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID WHERE c.CustomerID = ?`;
const INDIRECT = sql<{ PaymentType: number }>`SELECT PaymentType FROM bfrdPaymentType WHERE IsDirect = 0`;

export async function readStanding(
  app: App,
  tx: Transaction,
  customerId: number,
  date: string,
): Promise<Standing> {
  const known = await tx.getRecord(KNOWN, customerId);
  const due = addDays(toTolkaDate(date)!, known?.PaymentTermDueDays ?? 0);
  const indirect = waitsForMoney(app) ? await tx.getData(INDIRECT) : [];
  return {
    OutstandingInvoices: app.utils.toMoney(known?.OutstandingInvoices ?? 0),
    CustomerCreditLimit: known?.CustomerCreditLimit ?? 0,
    InvoiceDueDate: toTolkaString(due),
    InvoiceNearDueDate: toTolkaString(addDays(due, -(known?.PaymentTermNearDueDays ?? 0))),
    pendingTypes: indirect.map(({ PaymentType }) => PaymentType),
  };
}

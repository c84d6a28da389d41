/** Whether an invoice that was to be paid at once keeps the salesman from going on. */
import type { App } from '../../app.ts';
import { toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { round } from '../utils/numbers.ts';
import { INVOICES_DUE_AT_ONCE } from './queries.ts';

export const DUE = { none: 0, overdue: 1, today: 2 } as const;
export type Due = (typeof DUE)[keyof typeof DUE];

export async function dueAtOnce({ core, tolka, utils }: App, tx: Transaction): Promise<Due> {
  if (tolka.getSetting('MustDueTodayInvoices', 0) === 0) return DUE.none;
  const now = core.getDate();
  const invoices = await tx.getData(INVOICES_DUE_AT_ONCE, toTolkaString(now));
  // Three decimals more than money has: a difference leaves traces behind them, and what is less than money is no debt.
  const invoice = invoices.find(
    ({ RemainingVal }) => round(RemainingVal, utils.moneyRound + 3) >= utils.moneyPrecision,
  );
  if (!invoice) return DUE.none;
  return invoice.InvoiceDueDate.slice(0, 8) < toDateTolkaString(now) ? DUE.overdue : DUE.today;
}

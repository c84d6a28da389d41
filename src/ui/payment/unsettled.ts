/**
 * What a salesman has not settled with the company: the cash that he carries, and the money of cash invoices that nobody has paid. Companies may
 * let him neither start his journey nor take more goods with it.
 */
import type { App } from '../../app.ts';
import { addDays, toDateTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import { messages } from '../../base/translations.ts';
import { CASH_INVOICE } from '../../core/product/money.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import type { Objection } from '../asking/agree.ts';

export interface Unsettled {
  cashInHand: number;
  /** Cash invoices that are overdue. */
  unpaidInvoices: number;
}

/** By what their customers owe: they may have paid on another phone, or at the company. */
const UNPAID = sql<{ Count: number }, [type: number, day: string]>`
  SELECT COUNT(*) AS Count FROM bfrdInvoiceAging
  WHERE InvoiceType = ? AND ${LEFT_TO_PAY} > 0 AND substr(InvoiceDate, 1, 8) <= ?`;

export async function readUnsettled({ core, tolka }: App, tx: Transaction): Promise<Unsettled> {
  const lastDueDay = addDays(core.getDate(), -tolka.getSetting('UnpaidPaymentsDueDays', 0));
  const unpaid = await tx.getRecord(UNPAID, CASH_INVOICE, toDateTolkaString(lastDueDay));
  return { cashInHand: await tolka.getCurrentCashSettlement(tx), unpaidInvoices: unpaid!.Count };
}

/** They are paid first, where `InCompanyRestrictionsForOverdueUnpaidPayments` is 2. */
export const unpaidObjection = (
  { tolka }: App,
  { unpaidInvoices: count }: Pick<Unsettled, 'unpaidInvoices'>,
): Objection | undefined =>
  tolka.getSetting('InCompanyRestrictionsForOverdueUnpaidPayments', 1) === 2 && count > 0
    ? { message: 'unpaidInvoicesOverdue', params: [count] }
    : undefined;

interface Carried extends Pick<Unsettled, 'cashInHand'> {
  /** How much he may carry; -1 for no limit. */
  limit: number;
  /** What he is about to do, as supervisors read it, and what that is worth. */
  names: Pick<OwnerVou, `VouTypeNameLan${1 | 2 | 3 | 4}`>;
  VoucherValue?: number;
}

/** With more cash than that he needs a supervisor. */
export function cashObjection(
  { core, utils }: App,
  { cashInHand, limit, names, VoucherValue }: Carried,
): Objection | undefined {
  const cash = utils.toMoney(cashInHand);
  if (limit === -1 || cash <= limit) return undefined;
  const figures = {
    SalesmanMaxFieldCashVal: limit,
    SalesmanCashOnHand: cash,
    VoucherValue: VoucherValue ?? null,
    ExtraValue: utils.toMoney(cash - limit),
    NewBalance: cash,
    NewExtraPercentage: limit > 0 ? cash / limit : null,
    ...namesFrom(names, 'VouTypeName'),
  };
  return {
    message: 'tooMuchCash',
    params: [utils.moneyText(cash), utils.moneyText(limit), core.getSetting('CurrencySymbol', '')],
    approval: 'NEGLECTSETTELE',
    covers: { balance: cash },
    details: { ACCustomField9: JSON.stringify(figures) },
  };
}

messages({
  unpaidInvoicesOverdue: [
    'Cash invoices are still unpaid',
    'لا تزال هناك فواتير نقدية غير مدفوعة',
    'Des factures au comptant restent impayées',
  ],
  'unpaidInvoicesOverdue.more': [
    'Pay them in first. Overdue: {0}.',
    'سدّدها أولًا. المتأخرة: {0}.',
    "Réglez-les d'abord. En retard : {0}.",
  ],
  tooMuchCash: ['You carry too much cash', 'تحمل نقدًا أكثر من المسموح', "Vous avez trop d'espèces"],
  'tooMuchCash.more': [
    'Hand it in first: you have {0} {2}, and {1} {2} are allowed.',
    'سلّمه أولًا: لديك {0} {2} والحد المسموح {1} {2}.',
    "Versez-les d'abord : vous avez {0} {2}, le maximum est de {1} {2}.",
  ],
});

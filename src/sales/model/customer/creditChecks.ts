/** What keeps a customer from buying on credit: asked when the sale is switched to it, and before each summary. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { messages } from '../../../base/translations.ts';
import { leftToPay } from '../../../data/tables/customers.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { CustomerContext } from './customerContext.ts';

messages({
  EXDOUTSTANDINV: [
    'The customer has {0|# open invoice|# open invoices}; at most {1} may be open',
    'لدى العميل فواتير مستحقة: {0}، والمسموح {1}',
    'Le client a {0|# facture ouverte|# factures ouvertes} ; le maximum est de {1}',
  ],
  ExceedCustomerCreditDue: [
    'The customer has to pay {0} first',
    'على العميل سداد {0} أولًا',
    "Le client doit d'abord payer {0}",
  ],
  'ExceedCustomerCreditDue.more': [
    'You can still sell to him for cash.',
    'يمكنك البيع له نقدًا.',
    'Vous pouvez encore lui vendre au comptant.',
  ],
});

export interface CreditSale {
  app: App;
  context: CustomerContext;
}

/** Without the setting, or with this value and above, invoices are not counted. */
const NOT_COUNTED = 2;

/**
 * Missing settings fall back to 2, which turns the count off, and a limit of null or 0 means no
 * limit. Reaching the limit already counts as too many, since this sale would add another: with a
 * limit of 3, two open invoices pass and three do not.
 */
const hasFewInvoices: Check<CreditSale> = ({ app, context: { open, mostOpen } }) => {
  const isCounted = app.tolka.getSetting('AllowExceedOutStandingCountLimit', NOT_COUNTED) < NOT_COUNTED;
  if (!isCounted || !mostOpen || open.length < mostOpen) return undefined;
  return {
    message: 'EXDOUTSTANDINV',
    params: [open.length, mostOpen],
    approval: 'EXDOUTSTANDINV',
    covers: { invoices: open.length },
  };
};

const REFUSED = 0;

/**
 * Runs only if the setting is exactly 0; a missing one reads as 1 and skips the check. Unlike the
 * count of invoices, its result names no `approval`.
 */
const hasPaid: Check<CreditSale> = ({ app: { tolka, utils }, context: { overdue } }) => {
  if (tolka.getSetting('AllowExceedCustomerCreditDue', 1) !== REFUSED) return undefined;
  const due = utils.toMoney(sumOf(overdue, leftToPay));
  // The sum is rounded before it is compared, and a debt equal to the allowance still passes: with
  // 50 allowed, 50 is fine and 51 is refused. Without an allowance, anything above zero is
  // refused.
  return due > tolka.getSetting('DuePaymentAllowanceAmount', 0)
    ? { message: 'ExceedCustomerCreditDue', params: [utils.moneyText(due)] }
    : undefined;
};

export const creditChecks = [hasFewInvoices, hasPaid] as const;

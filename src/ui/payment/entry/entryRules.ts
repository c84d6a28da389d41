/** What holds for the payments of one customer: limits of the company and his own. What is missing sets no limit. */
import type { App } from '../../../app.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { isIndirectCredit } from '../paymentRules.ts';

export interface EntryRules {
  needsDepositBank: boolean;
  needsDrawer: boolean;
  /** Amounts that one cheque may have: the company's limit first, then the customer's. */
  leastOfCheque: readonly number[];
  mostOfCheque: readonly number[];
  /** So many days ahead it may be dated. */
  daysOfCheque: readonly number[];
  /** Where he has no credit left, the discount that he was given says when his cheques fall due. */
  chequesFallDue: 'today' | 'later' | undefined;
  chequesOfReceipt: number | undefined;
  /** What all his cheques of this payment may come to. */
  chequeLimit: number | undefined;
  engagementLeft: number | undefined;
  lettersOfCardNumber: number;
}

/** How the customer stands before this payment. */
export interface Standing {
  CurrentCreditLimit: number;
  CurrentCheckLimit: number;
  OutstandingCredit: number;
  OutstandingCheck: number;
}

const PAYS_ON_CREDIT = 3;
const IS_NEEDED = 2;
/** The value of `CheckAffectCredit` with which cheques may use the credit that is left as well. */
const SHARES_CREDIT = 2;
const MOST_LETTERS = 12;

export function entryRulesOf(
  app: App,
  customer: Customer,
  standing: Standing,
  { allowDelayedChecks = false }: { allowDelayedChecks?: boolean },
  /** Whether cheques count as money at once. */
  areChequesDirect = true,
): EntryRules {
  const { tolka } = app;
  const { CustomerID } = customer;
  const own = (code: string, otherwise: number) => tolka.getCustomerSetting(code, CustomerID, otherwise);
  const limits = (code: string, ofCustomer: number | null) =>
    [tolka.getSetting<number>(code), ofCustomer].filter((limit) => typeof limit === 'number');
  const isByDiscount =
    tolka.getSetting('ApplyNoOutstandingDiscount', 0) === 1 &&
    standing.CurrentCreditLimit === 0 &&
    customer.PaymentMethodID !== PAYS_ON_CREDIT;
  const isLeftToCredit = !areChequesDirect && isIndirectCredit(app);
  const sharesCredit = tolka.getSetting('CheckAffectCredit', 0) === SHARES_CREDIT;
  const creditUsed = customer.CustomerCreditLimit - standing.CurrentCreditLimit;
  const { CustomerEngagementLimit: engagement } = customer;
  return {
    needsDepositBank: own('CheckBankDepositField', 1) === IS_NEEDED,
    needsDrawer: own('MustSelectDrawer', 0) !== 0,
    leastOfCheque: limits('MinCheckAmount', customer.CustomerMinCheck),
    mostOfCheque: limits('MaxCheckAmount', customer.CustomerMaxCheck),
    daysOfCheque: limits('MaxCheckPeriod', customer.CustomerCheckPeriod),
    chequesFallDue: isByDiscount ? (allowDelayedChecks ? 'later' : 'today') : undefined,
    chequesOfReceipt: tolka.getSetting<number>('MaxChecksPerReceipt'),
    chequeLimit:
      customer.AllowOverCheckLimit || (sharesCredit && isLeftToCredit)
        ? undefined
        : standing.CurrentCheckLimit + (sharesCredit ? creditUsed : 0),
    engagementLeft:
      customer.AllowOverEngagementLimit || engagement === null
        ? undefined
        : engagement - standing.OutstandingCredit - standing.OutstandingCheck,
    lettersOfCardNumber: Math.min(
      MOST_LETTERS,
      Math.max(1, own('MaxLengthForCreditCardNumber', MOST_LETTERS)),
    ),
  };
}

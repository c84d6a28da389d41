/** What a voucher leaves of the credit of its customer, and of that of the salesman. */
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Payment, PaymentTerms } from './payment.ts';
import { CHEQUE } from './paymentKinds.ts';

export interface CreditTerms {
  /** Before this voucher. */
  CurrentCreditLimit: number;
  CurrentCheckLimit: number;
  CurrentOwnerCreditLimitValue: number;
  /** 1: what this customer buys counts against the credit of the salesman. */
  ConsiderInSalesmanCreditLimit: number;
  /** Settings of the company, by which the tables below are read. */
  CheckAffectCredit: number;
  AllowExceedSalesmanCreditLimit: number;
  /** Kinds of payments that bring the money later, and so relieve nobody's credit; none where the company does not care. */
  indirectTypes: ReadonlySet<number>;
}

interface Sale extends CreditTerms, PaymentTerms {
  /** With money that relieves the credit. */
  paid: number;
  cheques: number;
}

type Charge = (sale: Sale) => number;

const unpaid: Charge = (sale) => sale.InvoiceTotalVal - sale.paid - sale.InvoiceCustomAllowance;
const whole: Charge = (sale) => sale.InvoiceTotalVal;
const wholeWhereCounted: Charge = (sale) =>
  sale.ConsiderInSalesmanCreditLimit === 1 ? sale.InvoiceTotalVal : 0;

/** By `AllowExceedSalesmanCreditLimit`. */
const salesmanCharges: Readonly<Record<number, Charge>> = {
  1: unpaid,
  2: whole,
  3: wholeWhereCounted,
  4: unpaid,
  5: whole,
  6: wholeWhereCounted,
};

/** By `CheckAffectCredit`: cheques are credit until they are cashed, all of them or those beyond their own limit. */
const chequeCharges: Readonly<Record<number, Charge>> = {
  1: ({ cheques }) => cheques,
  2: ({ cheques, CurrentCheckLimit }) => Math.max(0, cheques - CurrentCheckLimit),
};

export interface NextLimits {
  /** Below 0 where the voucher goes beyond the limit. They are shown, and refuse nothing. */
  NextCreditLimit: number;
  NextOwnerCreditLimitValue: number;
}

export function creditAfter(payment: Payment, terms: PaymentTerms & CreditTerms): NextLimits {
  const later = sumOf([...terms.indirectTypes], (type) => payment.totalOf(type));
  const sale = { ...terms, paid: payment.InvoicePaymentVal - later, cheques: payment.totalOf(CHEQUE) };
  const cheques = chequeCharges[terms.CheckAffectCredit]?.(sale) ?? 0;
  const salesman = salesmanCharges[terms.AllowExceedSalesmanCreditLimit]?.(sale) ?? 0;
  return {
    NextCreditLimit: exact(terms.CurrentCreditLimit - unpaid(sale) - cheques),
    NextOwnerCreditLimitValue: terms.toMoney(terms.CurrentOwnerCreditLimitValue - salesman),
  };
}

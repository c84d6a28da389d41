/**
 * What the pages on which payments are entered know of the document that is paid, whatever it is: a voucher, a receipt for
 * earlier invoices, money in advance. A screen that takes money holds
 *
 *   readonly ways = new WaysToPay(this, document, () => this.openPage({ name: 'paymentLines', … }));
 *
 * reads them with `await this.ways.start()`, shows `this.ways.view(…)`, and on the page that was opened
 * `paymentLinesView(this.ways.lines)`.
 */
import type { Customer } from '../../../data/tables/customers.ts';
import type { Approvals } from '../../access-card/Approvals.ts';
import type { Payment, PaymentLine, PaymentTerms } from '../payment.ts';

export interface PaidDocument {
  readonly customer: Customer;
  /** By which its number is found, and the kinds of payments that it takes. */
  readonly code: string;
  readonly LOBID: number | null;
  /** The company pays the customer. */
  readonly isPaidOut: boolean;
  /** What there is to pay, in the company's own currency. */
  readonly terms: PaymentTerms;
  /** What was entered; nothing before the customer has begun to pay. */
  readonly payments: readonly PaymentLine[] | null;
  /** What that comes to. */
  readonly payment: Payment;
  /** Takes these in place of all payments that were entered. */
  pay(payments: readonly PaymentLine[]): void;
  /** What a supervisor has allowed for it. */
  readonly approvals: Approvals;
  /** The customer has got a discount for cheques that fall due later. */
  readonly allowDelayedChecks?: boolean;
}

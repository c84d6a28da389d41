/** Money that a customer pays before there is an invoice: how much, and how. */
import type { App } from '../../app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { OfferedPaymentType, PaidDocument } from '../../ui/payment/paymentFacts.ts';
import { type Payment, type PaymentLine, type PaymentTerms, paymentOf } from '../../ui/payment/paymentOf.ts';
import { chequeFault, waitsForMoney } from '../../ui/payment/paymentRules.ts';

/** What was entered: it outlives a killed app. */
export interface Entered {
  /** Tells the payment from others as long as it has no number. */
  id: string;
  payments: readonly PaymentLine[];
  ReceiptRefNo: string | null;
  ReceiptNote: string | null;
}

/**
 * Holds what was entered as one object and derives the rest from it: pay() and change() replace
 * that object, while payment is worked out anew from payments and terms at each read, so it cannot
 * lag behind them.
 */
export class AdvancePayment implements PaidDocument {
  readonly app: App;
  readonly customer: Customer;
  readonly code = 'ADVANCENOTE';
  readonly LOBID = null;
  readonly isPaidOut = false;
  /**
   * A function rather than a value, so each read of approvals gets the current ones.
   */
  readonly #approvals: () => Approvals;
  entered: Entered;
  onChange: () => void = () => {};

  constructor(app: App, customer: Customer, approvals: () => Approvals, entered?: Entered) {
    this.app = app;
    this.customer = customer;
    this.#approvals = approvals;
    // Restored entries keep their id, and with it their identity; a new id is drawn just where
    // nothing was handed in.
    this.entered = entered ?? {
      id: crypto.randomUUID(),
      payments: [],
      ReceiptRefNo: null,
      ReceiptNote: null,
    };
  }

  /**
   * Fields that are not named keep their values. onChange runs after the assignment, so a listener
   * already reads the new state.
   */
  change(changes: Partial<Entered>): void {
    this.entered = { ...this.entered, ...changes };
    this.onChange();
  }

  get terms(): PaymentTerms {
    const { tolka, utils } = this.app;
    // No invoice sets a limit here, hence the infinite total: any amount stays below it.
    return {
      InvoiceTotalVal: Number.POSITIVE_INFINITY,
      InvoiceCustomAllowance: 0,
      CurrencyID: tolka.getSetting('BaseCurrencyID', 0),
      cash: { isTaken: true, isFilled: false, givesWay: false },
      pointsSpent: 0,
      toMoney: (value) => utils.toMoney(value),
    };
  }
  get payments(): readonly PaymentLine[] {
    return this.entered.payments;
  }
  get payment(): Payment {
    return paymentOf(this.payments, this.terms);
  }
  /** Money that arrives later makes a note of its own. */
  refuses({ IsDirect, PaymentType }: OfferedPaymentType, others: readonly OfferedPaymentType[]) {
    // An indirect type (IsDirect 0) mixes with whatever stands beside it, even another indirect
    // one; direct types go together. With no others, nothing is mixed.
    const isMixed = others.some((other) => IsDirect === 0 || other.IsDirect === 0);
    if (isMixed && waitsForMoney(this.app)) return 'MixInDirectPaymentNotAllowed';
    return chequeFault(this.customer, PaymentType);
  }
  pay(payments: readonly PaymentLine[]): void {
    this.change({ payments });
  }
  get approvals(): Approvals {
    return this.#approvals();
  }
}

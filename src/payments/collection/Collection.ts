/** A collection that is being made: which invoices the customer pays, and how. All of its amounts are computed from what was entered. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Customer, OutstandingInvoice } from '../../data/tables/customers.ts';
import type { VoucherPicture } from '../../documents/pictures.ts';
import type { Reward } from '../../sales/model/rewards.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { OfferedPaymentType, PaidDocument } from '../../ui/payment/paymentFacts.ts';
import { LOYALTY_POINTS } from '../../ui/payment/paymentKinds.ts';
import { type Payment, type PaymentLine, type PaymentTerms, paymentOf } from '../../ui/payment/paymentOf.ts';
import { cashRuleOf, chequeFault, waitsForMoney } from '../../ui/payment/paymentRules.ts';
import {
  type InvoiceToSettle,
  netValue,
  type Settled,
  type SettledInvoice,
  settleInvoices,
} from '../../ui/payment/settleInvoices.ts';
import { type Choice, type Offer, proposalOf, rewardOf, type Taken } from './promotions/offers.ts';

export type OpenInvoice = OutstandingInvoice & InvoiceToSettle;

/** What was entered: it outlives a killed app. */
export interface Entered {
  /** Tells the collection from others as long as it has no number. */
  id: string;
  /** The names of the invoices that are paid. */
  ticked: readonly string[];
  /** What he takes of promotions, by the names of their offers. */
  choices: Readonly<Record<string, Partial<Choice>>>;
  /** Nothing before the customer has begun to pay. */
  payments: readonly PaymentLine[] | null;
  InvoiceCustomAllowance: number;
  /** How much of the money goes to each invoice, where he says so himself. It holds for as long as it is all that the receipt comes to. */
  shares: Readonly<Record<string, number>> | null;
  ReceiptRefNumber: string | null;
  ReceiptNote: string | null;
  pictures: readonly VoucherPicture[];
  /** When "Confirm" was tapped. */
  ConfirmLogStr: string;
}

export const nameOf = ({
  InvoiceNumber,
  InvoiceType,
}: Pick<OpenInvoice, 'InvoiceNumber' | 'InvoiceType'>): string => `${InvoiceType} ${InvoiceNumber}`;

const nothingEntered = (): Entered => ({
  id: crypto.randomUUID(),
  ticked: [],
  choices: {},
  payments: null,
  InvoiceCustomAllowance: 0,
  shares: null,
  ReceiptRefNumber: null,
  ReceiptNote: null,
  pictures: [],
  ConfirmLogStr: '',
});

export class Collection implements PaidDocument {
  readonly app: App;
  readonly customer: Customer;
  /** Those that the customer owes, the oldest debt first. */
  invoices: readonly OpenInvoice[];
  /** What promotions offer for the payment of those that were ticked when they were read. */
  offers: readonly Offer[] = [];
  readonly LOBID: number | null;
  /** 1 where he pays outside of a visit. */
  readonly isFromCollectionPlan: 0 | 1;
  readonly code = 'RECEIPT';
  readonly isPaidOut = false;
  readonly paysDebts = true;
  readonly #approvals: () => Approvals;
  /** The company takes no cash of him for invoices of earlier days. */
  readonly #withoutCash: boolean;
  /** What is not paid otherwise is paid in cash, whatever the company's settings say of other invoices. */
  readonly isCashInvoice: boolean;
  entered: Entered;
  onChange: () => void = () => {};

  constructor(
    app: App,
    opened: {
      customer: Customer;
      invoices: readonly OpenInvoice[];
      LOBID: number | null;
      isFromCollectionPlan: 0 | 1;
      withoutCash: boolean;
      isCashInvoice?: boolean;
      approvals: () => Approvals;
      entered?: Entered | undefined;
    },
  ) {
    this.app = app;
    this.customer = opened.customer;
    this.invoices = opened.invoices;
    this.LOBID = opened.LOBID;
    this.isFromCollectionPlan = opened.isFromCollectionPlan;
    this.#withoutCash = opened.withoutCash;
    this.isCashInvoice = opened.isCashInvoice ?? false;
    this.#approvals = opened.approvals;
    // What earlier versions of the app have kept lacks a part.
    this.entered = { ...nothingEntered(), ...opened.entered };
  }

  change(changes: Partial<Entered>): void {
    this.entered = { ...this.entered, ...changes };
    this.onChange();
  }

  // Invoices --------------------------------------------------------------------------------------------------------

  isTicked(invoice: OpenInvoice): boolean {
    return this.entered.ticked.includes(nameOf(invoice));
  }
  /** In the order in which they are settled. */
  get ticked(): readonly OpenInvoice[] {
    const names = new Set(this.entered.ticked);
    return this.invoices
      .filter((invoice) => names.has(nameOf(invoice)))
      .map((invoice) => ({ ...invoice, promotionDiscount: this.#discountOn(invoice) }));
  }
  /** What these amounts come to for him. */
  get TotalSelectedInvoice(): number {
    const { toMoney } = this;
    return toMoney(sumOf(this.ticked, ({ RemainingVal }) => toMoney(RemainingVal)));
  }

  // Promotions ------------------------------------------------------------------------------------------------------

  /** With what he takes of each. */
  get taken(): readonly Taken[] {
    const { choices, ticked } = this.entered;
    return this.offers
      .filter((offer) => ticked.includes(nameOf(offer)))
      .map((offer) => ({ offer, choice: { ...proposalOf(offer), ...choices[offer.name] } }));
  }
  choose({ name }: Offer, changes: Partial<Choice>): void {
    const { choices } = this.entered;
    this.change({ choices: { ...choices, [name]: { ...choices[name], ...changes } } });
  }
  #discountOn(invoice: Pick<OpenInvoice, 'InvoiceNumber' | 'InvoiceType'>): number {
    const own = this.taken.filter(({ offer }) => nameOf(offer) === nameOf(invoice));
    return this.toMoney(sumOf(own, (taken) => rewardOf(taken).discount));
  }

  /** What he gets. Invoices that no money has reached have earned nothing yet. */
  get rewards(): readonly Reward[] {
    const paid = this.receipt.invoices.filter(
      ({ InvoiceTotalPaidVal, promotionDiscount, RemainingVal }) =>
        InvoiceTotalPaidVal > 0 || promotionDiscount >= RemainingVal,
    );
    const names = new Set(paid.map(nameOf));
    return this.taken.filter(({ offer }) => names.has(nameOf(offer))).map(rewardOf);
  }

  // Money -----------------------------------------------------------------------------------------------------------

  readonly toMoney = (value: number): number => this.app.utils.toMoney(value);

  get terms(): PaymentTerms {
    const { app, entered, ticked, toMoney } = this;
    const cash = this.isCashInvoice
      ? { isFilled: !this.#withoutCash, givesWay: true }
      : cashRuleOf(app, { invoiceType: 'cashInvoice' }, this.#withoutCash);
    return {
      InvoiceTotalVal: netValue(ticked, toMoney),
      InvoiceCustomAllowance: entered.InvoiceCustomAllowance,
      CurrencyID: app.tolka.getSetting('BaseCurrencyID', 0),
      cash: { ...cash, isTaken: !this.#withoutCash },
      pointsSpent: 0,
      toMoney,
    };
  }
  get payments(): readonly PaymentLine[] | null {
    return this.entered.payments;
  }
  pay(payments: readonly PaymentLine[]): void {
    this.change({ payments });
  }
  get payment(): Payment {
    return paymentOf(this.payments ?? [], this.terms);
  }
  refuses({ IsDirect, PaymentType }: OfferedPaymentType): string | undefined {
    if (!this.isCashInvoice) return undefined;
    if (IsDirect === 0 && waitsForMoney(this.app)) return 'InDirectPaymentNotAllowed';
    return chequeFault(this.customer, PaymentType);
  }
  get paidInvoice(): DocumentName | undefined {
    const [invoice] = this.isCashInvoice ? this.invoices : [];
    return invoice && { VouTypeID: invoice.InvoiceType, VouNumber: invoice.InvoiceNumber };
  }
  get approvals(): Approvals {
    return this.#approvals();
  }
  get oldestInvoiceDate(): string | undefined {
    return this.ticked.map(({ InvoiceDate }) => InvoiceDate).sort()[0];
  }
  /** What his points pay for. */
  get pointsValue(): number {
    return this.payment.totalOf(LOYALTY_POINTS);
  }

  /** What the receipt settles. */
  get receipt(): Settled<OpenInvoice> {
    const { entered, payment, ticked, toMoney } = this;
    const { InvoiceCustomAllowance, shares } = entered;
    const money = { paid: payment.InvoicePaymentVal, InvoiceCustomAllowance, toMoney };
    const assigned = toMoney(sumOf(ticked, (invoice) => shares?.[nameOf(invoice)] ?? 0));
    if (!shares || InvoiceCustomAllowance > 0 || assigned !== money.paid)
      return settleInvoices(ticked, money);
    const invoices = ticked.map((invoice): SettledInvoice<OpenInvoice> => {
      const value = shares[nameOf(invoice)] ?? 0;
      return {
        ...invoice,
        InvoicePaidVal: value,
        InvoiceTotalPaidVal: value,
        InvoicePaymentAllowance: 0,
        InvoiceCustomAllowance: 0,
      };
    });
    const settled = sumOf(invoices, ({ InvoiceTotalPaidVal }) => InvoiceTotalPaidVal);
    return {
      invoices,
      SystemAllowance: 0,
      ReceiptTotalVal: money.paid,
      excess: toMoney(money.paid - settled),
    };
  }
}

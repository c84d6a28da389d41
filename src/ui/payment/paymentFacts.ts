/**
 * What the pages on which payments are entered know of the document, and what they read before the first of them opens: the kinds of payments
 * that the customer is offered, and what payments name.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type {
  AdvanceNote,
  Bank,
  BankAccount,
  BankBranch,
  CreditCardType,
  Drawer,
  PaymentType,
} from '../../data/tables/payments.ts';
import type { Currency } from '../../data/tables/settings.ts';
import type { Approvals } from '../access-card/Approvals.ts';
import type { CustomerCard } from '../options/customerCard.ts';
import {
  getCustomerBalanceData,
  getSpendablePoints,
  readCustomerCard,
  type SpendablePoints,
  salesmanCredit,
} from './customerStanding.ts';
import { ATM, CASH, CREDIT_CARD, isTakenFor, SPAN, WIRE_TRANSFER } from './paymentKinds.ts';
import type { Payment, PaymentLine, PaymentTerms } from './paymentOf.ts';

/** A document that is paid, whatever it is: a voucher, a receipt for earlier invoices, money in advance. */
export interface PaidDocument {
  readonly customer: Customer;
  /** The code of its number. It also decides which kinds of payments are taken. */
  readonly code: string;
  readonly LOBID: number | null;
  /** The company pays the customer. */
  readonly isPaidOut: boolean;
  /** Cash may be handed over for more than there is to pay: the rest goes back at once. */
  readonly givesChange?: boolean;
  /** It is made at the counter of a shop, where the card machines stand. */
  readonly isAtCounter?: boolean;
  /** What there is to pay is owed already: whatever is paid of it gives credit back. */
  readonly paysDebts?: boolean;
  /** The invoice that it is all about: whoever approves something reads of it, and not of a receipt to come. */
  readonly paidInvoice?: DocumentName | undefined;
  /** What there is to pay, in the company's own currency. */
  readonly terms: PaymentTerms;
  /** What was entered; nothing before the customer has begun to pay. */
  readonly payments: readonly PaymentLine[] | null;
  /** What that comes to. */
  readonly payment: Payment;
  /** Why it is not paid in this way, or not beside those, although the company takes such payments for others. */
  refuses?(type: OfferedPaymentType, others: readonly OfferedPaymentType[]): string | undefined;
  /** Takes the given payments in place of all that were entered. */
  pay(payments: readonly PaymentLine[]): void;
  /** What a supervisor has allowed for it. */
  readonly approvals: Approvals;
  /** For sales alone: the customer has got a discount for cheques that fall due later. */
  readonly allowDelayedChecks?: boolean;
  /** When the oldest invoice was made that is paid. The days of cheques may count from there. */
  readonly oldestInvoiceDate?: string | undefined;
}

/** What the pages have to know besides. */
export interface PaymentFacts {
  /** All that this document may be paid with. */
  types: readonly OfferedPaymentType[];
  lookups: PaymentLookups;
  card: CustomerCard;
  salesmanCredit: number;
  /** What the customer has paid in advance, the oldest first. */
  notes: readonly AdvanceNote[];
  /** What the company owes him. */
  onBooks: number;
  /** What his points are worth. */
  points: number;
  cashInHand: number;
}

/** Ways in which a salesman can pay a customer. */
const PAYS_OUT: readonly number[] = [CASH, WIRE_TRANSFER];

const worthOf = (points: readonly SpendablePoints[]): number =>
  round(
    sumOf(points, ({ ValueLeft }) => ValueLeft),
    6,
  );

/** The kinds in which a terminal or a wallet has taken money already. They stay in sight, whatever becomes of the document. */
export const takenTypes = ({ payments }: PaidDocument): number[] =>
  (payments ?? []).filter(({ attempt }) => attempt).map(({ PaymentTypeID }) => PaymentTypeID);

export function readPaymentFacts(app: App, document: PaidDocument): Promise<PaymentFacts> {
  const { code, customer, isPaidOut } = document;
  const { CustomerID } = customer;
  const isOffered = (type: OfferedPaymentType): boolean =>
    isPaidOut
      ? type.PaymentTypeInIssue === 1 && PAYS_OUT.includes(type.PaymentType)
      : type.PaymentTypeInReceive === 1;
  const taken = takenTypes(document);
  return app.data.transaction(async (tx) => {
    const types = await getPaymentTypes(app, tx, CustomerID);
    const onBooks = (await app.customer.getCustomer(tx, CustomerID))?.CustomerPLBalance ?? 0;
    return {
      types: types.filter(
        (type) =>
          taken.includes(type.PaymentType) ||
          (isOffered(type) &&
            isTakenFor(code, type.PaymentType, document.isAtCounter) &&
            !type.VouTypeCodes.includes(code)),
      ),
      lookups: await readLookups(app, tx, CustomerID),
      card: await readCustomerCard(app, tx, customer),
      salesmanCredit: await salesmanCredit(app, tx),
      notes: await getCustomerBalanceData(tx, CustomerID),
      onBooks: Math.max(0, app.utils.toMoney(onBooks)),
      points: worthOf(await getSpendablePoints(app, tx, CustomerID)),
      cashInHand: await app.tolka.getCurrentCashSettlement(tx),
    };
  });
}

// What payments name ---------------------------------------------------------------------------------------------------

/** The numbers by which an account says what it takes. */
const transferKinds: Readonly<Record<number, number>> = { [ATM]: 1, [CREDIT_CARD]: 2, [WIRE_TRANSFER]: 3 };

const BANKS = sql<Bank>`SELECT * FROM bfrdBank ORDER BY Id`;
/** The branches of a bank, or of all banks. */
const BRANCHES = sql<BankBranch & Bank, [bankId: number | null]>`
  SELECT b.*, r.* FROM bfrdBankBranch r JOIN bfrdBank b ON b.BankID = r.BankID
  WHERE ?1 IS NULL OR r.BankID = ?1 ORDER BY r.Id`;
const ACCOUNTS = sql<BankAccount, [kind: number]>`
  SELECT * FROM bfrdTransBankAccount WHERE BankTransTypeID = ? ORDER BY Id`;
/** The cards that an account takes, or that any takes: each brings its own. */
const CARD_TYPES = sql<CreditCardType, [accountId: number | null]>`
  SELECT * FROM bfrdCreditCardType WHERE ?1 IS NULL OR CreditCardDefBankAccountID = ?1 ORDER BY Id`;
const DRAWERS = sql<Drawer, [customerId: number]>`SELECT * FROM bfrdDrawer WHERE CustomerID = ? ORDER BY Id`;
const CURRENCIES = sql<Currency, [own: number]>`SELECT * FROM bfrdCurrency ORDER BY CurrencyID = ? DESC, Id`;

export const getBank = (tx: Transaction) => tx.getData(BANKS);
/** Each with its bank. */
export const getBankBranch = (tx: Transaction, bankId: number | null) => tx.getData(BRANCHES, bankId);
/** The accounts that receive this kind of payment. */
const getBankAccount = (tx: Transaction, paymentType: number) =>
  tx.getData(ACCOUNTS, transferKinds[paymentType] ?? 0);
const getCreditCardType = (tx: Transaction, accountId: number | null) => tx.getData(CARD_TYPES, accountId);

/** Currencies, banks and their branches, the company's accounts, cards, and whoever signs cheques. */
export interface PaymentLookups {
  /** The company's own currency comes first. */
  currencies: readonly Currency[];
  banks: readonly Bank[];
  branches: readonly BankBranch[];
  /** The company's accounts, by the kinds of payments that they receive. */
  accounts: ReadonlyMap<number, readonly BankAccount[]>;
  cardTypes: readonly CreditCardType[];
  drawers: readonly Drawer[];
}

async function readLookups({ tolka }: App, tx: Transaction, customerId: number): Promise<PaymentLookups> {
  const [currencies, banks, branches, cardTypes, drawers] = await Promise.all([
    tx.getData(CURRENCIES, tolka.getSetting('BaseCurrencyID', 0)),
    getBank(tx),
    getBankBranch(tx, null),
    getCreditCardType(tx, null),
    tx.getData(DRAWERS, customerId),
  ]);
  const accounts = new Map<number, BankAccount[]>();
  for (const type of [CREDIT_CARD, ATM, WIRE_TRANSFER]) accounts.set(type, await getBankAccount(tx, type));
  return { currencies, banks, branches, cardTypes, drawers, accounts };
}

// Kinds of payments that a customer is offered -------------------------------------------------------------------------

export interface OfferedPaymentType extends PaymentType {
  /** The vouchers that are not paid in this way. */
  VouTypeCodes: readonly string[];
}

const TYPES = sql<PaymentType>`SELECT * FROM bfrdPaymentType ORDER BY Id`;

/** Vouchers that are not paid in a way. The customer's rows go before the salesman's, and count only where he has one as well. */
const HIDDEN = sql<{ PaymentType: number; VouTypeCode: string }, [customerId: number]>`
  SELECT o.PaymentType, COALESCE(c.VouTypeCode, o.VouTypeCode) AS VouTypeCode
  FROM bfrdOwnerPaymentVouMatrix o LEFT JOIN bfrdCustomerPaymentVouMatrix c
    ON c.PaymentType = o.PaymentType AND c.VouTypeID = o.VouTypeID AND c.CustomerID = ?
  WHERE COALESCE(c.IsShow, o.IsShow) = 0`;

/** The vouchers that this customer does not pay in cash. */
export async function paidWithoutCash(tx: Transaction, customerId: number): Promise<string[]> {
  const hidden = await tx.getData(HIDDEN, customerId);
  return hidden.filter(({ PaymentType }) => PaymentType === CASH).map(({ VouTypeCode }) => VouTypeCode);
}

export async function getPaymentTypes(
  { core }: App,
  tx: Transaction,
  customerId: number,
): Promise<OfferedPaymentType[]> {
  const types = await tx.getData(TYPES);
  const hidden = await tx.getData(HIDDEN, customerId);
  return types
    .filter(({ PaymentType }) => PaymentType !== SPAN || core.deviceType === 'Desktop')
    .map((type) => ({
      ...type,
      VouTypeCodes: hidden
        .filter(({ PaymentType }) => PaymentType === type.PaymentType)
        .map(({ VouTypeCode }) => VouTypeCode),
    }));
}

/** What payments name: currencies, banks and their branches, the company's accounts, cards, and whoever signs cheques. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Bank, BankAccount, BankBranch, CreditCardType, Drawer } from '../../data/tables/payments.ts';
import type { Currency } from '../../data/tables/settings.ts';
import { ATM, CREDIT_CARD, WIRE_TRANSFER } from './paymentKinds.ts';

/** By which each account says what it takes. */
const transferKinds: Readonly<Record<number, number>> = { [ATM]: 1, [CREDIT_CARD]: 2, [WIRE_TRANSFER]: 3 };

const BANKS = sql<Bank>`SELECT * FROM bfrdBank ORDER BY Id`;
/** Without a bank, the branches of all. */
const BRANCHES = sql<BankBranch & Bank, [bankId: number | null]>`
  SELECT b.*, r.* FROM bfrdBankBranch r JOIN bfrdBank b ON b.BankID = r.BankID
  WHERE ?1 IS NULL OR r.BankID = ?1 ORDER BY r.Id`;
const ACCOUNTS = sql<BankAccount, [kind: number]>`
  SELECT * FROM bfrdTransBankAccount WHERE BankTransTypeID = ? ORDER BY Id`;
/** Without an account, those of all: each brings its own. */
const CARD_TYPES = sql<CreditCardType, [accountId: number | null]>`
  SELECT * FROM bfrdCreditCardType WHERE ?1 IS NULL OR CreditCardDefBankAccountID = ?1 ORDER BY Id`;
const DRAWERS = sql<Drawer, [customerId: number]>`SELECT * FROM bfrdDrawer WHERE CustomerID = ? ORDER BY Id`;
const CURRENCIES = sql<Currency, [own: number]>`SELECT * FROM bfrdCurrency ORDER BY CurrencyID = ? DESC, Id`;
export const getBankBranch = (tx: Transaction, bankId: number | null) => tx.getData(BRANCHES, bankId);
/** The accounts that receive this kind of payment. */
export const getBankAccount = (tx: Transaction, paymentType: number) =>
  tx.getData(ACCOUNTS, transferKinds[paymentType] ?? 0);
export const getCreditCardType = (tx: Transaction, accountId: number | null) =>
  tx.getData(CARD_TYPES, accountId);

export interface Lookups {
  /** The company's own comes first. */
  currencies: readonly Currency[];
  banks: readonly Bank[];
  branches: readonly BankBranch[];
  /** By the kinds of payments that they receive. */
  accounts: ReadonlyMap<number, readonly BankAccount[]>;
  cardTypes: readonly CreditCardType[];
  drawers: readonly Drawer[];
}

export async function readLookups({ tolka }: App, tx: Transaction, customerId: number): Promise<Lookups> {
  const [currencies, banks, branches, cardTypes, drawers] = await Promise.all([
    tx.getData(CURRENCIES, tolka.getSetting('BaseCurrencyID', 0)),
    tx.getData(BANKS),
    getBankBranch(tx, null),
    getCreditCardType(tx, null),
    tx.getData(DRAWERS, customerId),
  ]);
  const accounts = new Map<number, BankAccount[]>();
  for (const type of [CREDIT_CARD, ATM, WIRE_TRANSFER]) accounts.set(type, await getBankAccount(tx, type));
  return { currencies, banks, branches, cardTypes, drawers, accounts };
}

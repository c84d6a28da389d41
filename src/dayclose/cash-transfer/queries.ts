/** What the transfer of money needs to know besides the money: the colleagues, and how kinds of payments, banks and currencies are called. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ExchangePartner } from '../../data/tables/itemExchanges.ts';
import type { Bank, PaymentType } from '../../data/tables/payments.ts';
import type { Currency } from '../../data/tables/settings.ts';

const COLLEAGUES = sql<ExchangePartner, [ownerId: number]>`
  SELECT * FROM bfrdOwnerExchange WHERE ToOwnerID <> ? ORDER BY Id`;
const PAYMENT_TYPES = sql<PaymentType>`SELECT * FROM bfrdPaymentType`;
const BANKS = sql<Bank>`SELECT * FROM bfrdBank`;
const CURRENCIES = sql<Currency>`SELECT * FROM bfrdCurrency`;

export async function readTransferFacts({ core, tolka }: App, tx: Transaction) {
  const ownerId = core.getIntSetting('ownerId', 0);
  const owner = await tolka.getOwner(tx);
  return {
    ownerId,
    own: {
      Lan1: owner?.OwnerDescLan1 ?? null,
      Lan2: owner?.OwnerDescLan2 ?? null,
      Lan3: owner?.OwnerDescLan3 ?? null,
      Lan4: owner?.OwnerDescLan4 ?? null,
    },
    colleagues: await tx.getData(COLLEAGUES, ownerId),
    types: await tx.getHash('PaymentType', PAYMENT_TYPES),
    banks: await tx.getHash('BankID', BANKS),
    currencies: await tx.getHash('CurrencyID', CURRENCIES),
  };
}
export type TransferFacts = Awaited<ReturnType<typeof readTransferFacts>>;

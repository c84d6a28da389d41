/** An account book of the money that a salesman holds, in the base currency: the cash of each currency, and every cheque and card by itself. */
import { expect } from 'vitest';
import type { App } from '../../src/app.ts';
import { CASH, CHEQUE, type HandedOn, heldLines, paymentNumber } from '../../src/core/product/heldMoney.ts';
import { round } from '../../src/core/utils/numbers.ts';

/** How much of each currency one riyal is. */
export const RATES: Readonly<Record<number, number>> = { 1: 1, 2: 1 / 3.75, 3: 1 / 1.02 };

/**
 * For cash the currency decides which balance changes. For the rest, type, number, bank and value
 * together make the name, and the currency plays no part.
 */
export interface BookedPayment {
  type: number;
  currency: number;
  value: number;
  number: string;
  bank: number;
}

export const riyals = (value: number): BookedPayment => ({
  type: CASH,
  currency: 1,
  value,
  number: '',
  bank: 0,
});
export const booked = ({ line, value }: HandedOn): BookedPayment => ({
  type: line.PaymentType,
  currency: line.CurrencyID,
  value,
  number: paymentNumber(line.PaymentNumber),
  bank: line.BankID ?? 0,
});

/**
 * Sums of fractions drift: 0.1 + 0.2 is rounded back to 0.3, so that amounts can be compared
 * exactly and as text.
 */
const exact = (value: number): number => round(value, 6);

/**
 * A book never changes: plus and minus copy both collections and return a new book, so an earlier
 * one can be kept for comparison. Cash is one balance for each currency; other payments are a list
 * in which equal names may repeat.
 */
export class MoneyBook {
  readonly #cash: ReadonlyMap<number, number>;
  readonly #others: readonly string[];

  constructor(cash: ReadonlyMap<number, number> = new Map(), others: readonly string[] = []) {
    this.#cash = cash;
    this.#others = others;
  }

  plus(payments: readonly BookedPayment[]): MoneyBook {
    return this.#with(payments, 1);
  }
  minus(payments: readonly BookedPayment[]): MoneyBook {
    return this.#with(payments, -1);
  }
  #with(payments: readonly BookedPayment[], sign: 1 | -1): MoneyBook {
    const cash = new Map(this.#cash);
    const others = [...this.#others];
    for (const { bank, currency, number, type, value } of payments) {
      // A later minus looks for the payment by this text, so number, bank and rounded value must
      // be the same both times.
      const name = `${type}: ${number} of bank ${bank} over ${exact(value)}`;
      if (type === CASH) cash.set(currency, exact((cash.get(currency) ?? 0) + sign * value));
      else if (sign === 1) others.push(name);
      else others.splice(others.indexOf(name), 1);
    }
    return new MoneyBook(cash, others);
  }

  /**
   * Books with the same content give the same text. Sorting removes the order of booking, and a
   * currency back at 0 is dropped, so it reads like one that was never held.
   */
  toString(): string {
    const cash = [...this.#cash]
      .filter(([, value]) => value !== 0)
      .map(([of, value]) => `cash ${of}: ${value}`);
    return [...cash.sort(), ...[...this.#others].sort()].join('\n');
  }
}

/**
 * TOTAL gives 0 where SUM would give null, so the sums are always numbers.
 */
const SUMS = {
  text: `SELECT CurrencyID, TOTAL(TotalCashValue) AS cash, TOTAL(TotalChecksValue) AS cheques
    FROM bfrdRemainingCashSettlement GROUP BY CurrencyID`,
};

/** What a phone says, which has to agree with itself: the payments, their own currencies, and the sums of cash and cheques. */
export async function readMoney({ data, tolka }: App): Promise<MoneyBook> {
  const { inHand, lines, sums } = await data.transaction(async (tx) => ({
    lines: heldLines(await tolka.getSettlementVouchersData(tx)),
    inHand: await tolka.getCurrentCashSettlement(tx),
    sums: await tx.getData<{ CurrencyID: number; cash: number; cheques: number }, []>(SUMS),
  }));
  const total = (type: number, currency: number) =>
    exact(
      lines
        .filter(({ CurrencyID, PaymentType }) => PaymentType === type && CurrencyID === currency)
        .reduce((sum, { TotalCurrencyValue }) => sum + TotalCurrencyValue, 0),
    );
  for (const { CurrencyID, cash, cheques } of sums)
    expect([exact(cash), exact(cheques)]).toEqual([total(CASH, CurrencyID), total(CHEQUE, CurrencyID)]);
  expect(exact(inHand)).toBe(exact(sums.reduce((sum, { cash, cheques }) => sum + cash + cheques, 0)));
  // A cheque or card at 0 would still add its name to the book, so such lines are left out.
  const held = lines.filter(({ TotalCurrencyValue }) => TotalCurrencyValue !== 0);
  // For example, 37.5 in currency 2 times 1 / 3.75 is 10, and the payment's own value has to lie
  // less than 0.05 from that.
  for (const { CurrencyID, TotalCurrencyValue, TotalPaymentValue } of held)
    expect(Math.abs(TotalPaymentValue - TotalCurrencyValue * RATES[CurrencyID]!)).toBeLessThan(0.05);
  return new MoneyBook().plus(held.map((line) => booked({ line, value: line.TotalCurrencyValue })));
}

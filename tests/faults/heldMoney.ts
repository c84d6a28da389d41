/*
 * Picks about half of the held lines with a positive value and pairs each with the amount to hand
 * on.
 */
import type { App } from '../../src/app.ts';
import { CASH, type HandedOn, heldLines } from '../../src/core/product/heldMoney.ts';
import type { Random } from './random.ts';

/** Some of the money that he holds, cash in part as well. */
export async function someMoney({ data, tolka, utils }: App, random: Random): Promise<HandedOn[]> {
  const held = heldLines(await data.transaction((tx) => tolka.getSettlementVouchersData(tx)));
  return held
    .filter(({ TotalCurrencyValue }) => TotalCurrencyValue > 0 && random.isOnceIn(2))
    .map((line) => {
      // Only cash can be split: 100 in cash gives 30 or 100, while a cheque of 100 goes whole.
      const part = line.PaymentType === CASH ? random.pick([0.3, 1]) : 1;
      return { line, value: utils.toMoney(line.TotalCurrencyValue * part) };
    })
    .filter(({ value }) => value > 0);
}

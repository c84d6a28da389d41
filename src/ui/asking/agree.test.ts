/*
 * Runs `agree` over three small checks with a scripted asker, and compares both the outcome and
 * the order in which objections were put.
 */
import { expect, test } from 'vitest';
import { agree, type Check, type Objection } from './agree.ts';

/** The first check needs the stock, the second asks, the third refuses what is over it. */
async function ask(value: number, answersYes: boolean) {
  // The stock is missing at first, so the first check objects until `readStock` has set it to 10.
  const facts: { stock?: number } = {};
  const readStock = async () => {
    facts.stock = 10;
    return true;
  };
  const checks: Check<typeof facts>[] = [
    ({ stock }) => (stock === undefined ? { message: 'stock', fetch: readStock } : undefined),
    () => (value > 5 ? { message: 'thatMuch', isQuestion: true } : undefined),
    ({ stock }) => (value > stock! ? { message: 'QtyOverVan' } : undefined),
  ];
  const asked: string[] = [];
  const settle = async ({ message, fetch, isQuestion }: Objection) => {
    asked.push(message);
    return fetch ? fetch() : isQuestion === true && answersYes;
  };
  return { isAgreed: await agree(checks, facts, { settle }), asked };
}

// 12 is over 5, which is agreed to, and then over the stock of 10, which nobody can agree to.
test.each([
  [3, true, ['stock']],
  [8, true, ['stock', 'thatMuch']],
  [12, false, ['stock', 'thatMuch', 'QtyOverVan']],
])('%i', async (value, isAgreed, asked) => {
  expect(await ask(value, true)).toEqual({ isAgreed, asked });
});

// The no to 'thatMuch' ends the loop before QtyOverVan is reached.
test('whoever says no is asked nothing more', async () => {
  expect(await ask(12, false)).toEqual({ isAgreed: false, asked: ['stock', 'thatMuch'] });
});

/**
 * Customers pay in every way, through the real dialogs, on two phones whose clocks are set and which are killed. Each sum that a terminal, a
 * gateway or a wallet has taken must stand on one document, or have gone back.
 */
import { expect, test } from 'vitest';
import { simulatePayments, type Tally } from './payments/simulation.ts';

// To search for longer: ROUNDS=1000 npx vitest run tests/payments. To repeat a failure: SEED=… with its number; STORY=1 tells each step.
const { ROUNDS = '8', SEED = '1' } = process.env;
/** Of two phones and their company. The next life begins with others. */
const SALES_OF_A_LIFE = 8;

test('however customers pay, and whatever happens, each sum that was taken stands on one document, or goes back', async () => {
  const total: Tally = { sales: 0, kills: 0, charged: 0 };
  for (let seed = Number(SEED); total.sales < Number(ROUNDS); seed++) {
    const tally = await simulatePayments(seed, SALES_OF_A_LIFE);
    for (const [name, count] of Object.entries(tally)) total[name as keyof Tally] += count;
  }
  console.log(`${total.charged} sums taken in ${total.sales} sales with ${total.kills} kills`);
  expect(total.charged).toBeGreaterThan(0);
}, 3_600_000);

/**
 * Screens lie open while others save, cancel and synchronise above them, and phones go from hand to hand. Whatever is saved in the end, each item in
 * the van, the money in hand and each customer's debt have to be what all documents tell.
 */
import { expect, test } from 'vitest';
import { live } from './lives/Life.ts';

// To search for longer: ROUNDS=100 STEPS=60 npx vitest run tests/lives. To repeat a failure: SEED=… with its number; STORY=1 tells each step.
const { ROUNDS = '1', SEED = '1', STEPS = '25', STORY } = process.env;

test('whatever lies open while something else is saved, goods, money and debts are what the documents tell', async () => {
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const saved = await live(seed, Number(STEPS));
    if (STORY) console.log(Object.fromEntries(saved));
    expect([...saved.values()].some((made) => made > 0)).toBe(true);
  }
}, 3_600_000);

/**
 * A salesman has two phones, and synchronises the one that he takes up. What he pays, delays or cancels on one of them was often made on the
 * other. On both, the books have to be what all of his documents tell, at every moment.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import { checkBooks } from './faults/books.ts';
import advances from './faults/documents/advances.ts';
import cancellations from './faults/documents/cancellations.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import delays from './faults/documents/delays.ts';
import handIns from './faults/documents/handIns.ts';
import points from './faults/documents/points.ts';
import settledReturns from './faults/documents/settledReturns.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=200 npx vitest run tests/secondPhone. To repeat a failure: SEED=… with its number.
const { ROUNDS = '4', SEED = '1' } = process.env;
const TURNS = 10;

const kinds = {
  advances,
  cancellations,
  collections,
  creditSales,
  delays,
  handIns,
  points,
  settledReturns,
};

async function live(random: Random, story: string[]): Promise<void> {
  const company = createCompany({ data: smallCompany });
  const phones = ['first', 'second'].map((identifier) => new MortalDevice({ company, identifier }));
  for (const phone of phones) {
    await phone.start();
    await phone.app.sync.firstDownload();
  }
  for (let turn = 0; turn < TURNS; turn++) {
    const phone = random.pick(phones);
    const { app } = phone;
    story.push(`phone ${phones.indexOf(phone) + 1}`);
    expect(await app.sync.fullSync()).toEqual({ ok: true });
    for (let left = 1 + random.below(4); left > 0; left--) {
      const name = random.pick(Object.keys(kinds)) as keyof typeof kinds;
      story.push(name);
      await kinds[name](app, random);
      await checkBooks(app, company);
    }
    expect(await app.sync.fullSync()).toEqual({ ok: true });
    await checkBooks(app, company);
  }
  for (const { app } of phones) await app.data.close();
  (await company.records).close();
}

test('on both phones of a salesman the books are what all his documents tell', async () => {
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const story: string[] = [];
    await live(new Random(seed), story).catch((error) => {
      throw new Error(`Seed ${seed}, after: ${story.join(', ')}`, { cause: error });
    });
  }
}, 3_600_000);

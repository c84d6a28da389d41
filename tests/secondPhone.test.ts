/**
 * A salesman has two phones, and synchronises the one that he takes up. What he pays, delays or cancels on one of them was often made on the
 * other. On both, the books have to be what all of his documents tell, at every moment.
 *
 * Then two salesmen exchange their phones, again and again, with work on them that nobody has sent. The company has what each of them has made under
 * his name, each sale with its money, and whoever has made what it refuses hears of it on the phone that he has now.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../sandbox/company.ts';
import { tableOf } from '../sandbox/data.ts';
import { nameOfDocument } from '../src/data/sync/upload/deviceRows.ts';
import type { RefusedDocument } from '../src/data/sync/upload/refusedDocuments.ts';
import type { OwnerVou } from '../src/data/tables/vouchers.ts';
import { checkBooks } from './faults/books.ts';
import advances from './faults/documents/advances.ts';
import cancellations from './faults/documents/cancellations.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import delays from './faults/documents/delays.ts';
import deliveries from './faults/documents/deliveries.ts';
import handIns from './faults/documents/handIns.ts';
import loadRequests from './faults/documents/loadRequests.ts';
import points from './faults/documents/points.ts';
import preparedOrders from './faults/documents/preparedOrders.ts';
import settledReturns from './faults/documents/settledReturns.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { smallCompany } from './faults/smallCompany.ts';
import { checkSales } from './faults/wholeSales.ts';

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

// From hand to hand ---------------------------------------------------------------------------------------------------

const PEOPLE = ['salesman', 'colleague'] as const;
type Person = (typeof PEOPLE)[number];

/** They have the same customers, goods and orders. What the colleague makes has numbers of its own. */
const withColleague: typeof smallCompany = async (role, ...more) => {
  const [data, own] = [await smallCompany('salesman', ...more), await smallCompany(role, ...more)];
  data.set('bfrdOwner', own.get('bfrdOwner')!);
  if (role === 'colleague')
    for (const vou of tableOf<OwnerVou>(data, 'bfrdOwnerVou')) vou.VouPrefix = `O-${vou.VouPrefix}`;
  return data;
};

async function exchange(random: Random, story: string[]): Promise<void> {
  const company = createCompany({ data: withColleague });
  const phones = ['first', 'second'].map((identifier) => new MortalDevice({ company, identifier }));
  /** Who has which phone. */
  let people: readonly Person[] = PEOPLE;
  const give = (to: readonly Person[]) => {
    people = to;
    company.assign('first', to[0]!);
    company.assign('second', to[1]!);
  };
  const synchronise = async ({ app }: MortalDevice) => {
    expect(await app.sync.fullSync()).toEqual({ ok: true });
    await checkSales(company);
    await checkMakers(company);
  };
  give(PEOPLE);
  for (const phone of phones) {
    await phone.start();
    await phone.app.sync.firstDownload();
  }
  for (let turn = 0; turn < 2 * TURNS; turn++) {
    if (random.isOnceIn(4)) give([...people].reverse());
    const phone = random.pick(phones);
    const { app } = phone;
    const person = people[phones.indexOf(phone)]!;
    story.push(`${person} with phone ${phones.indexOf(phone) + 1}`);
    await synchronise(phone);
    // Two documents of his with one number are no book that adds up.
    const isSound = (await app.sync.refusedDocuments()).every(({ place }) => place === 'ofColleague');
    for (let left = 1 + random.below(4); left > 0; left--) {
      const name = random.pick(Object.keys(orders)) as keyof typeof orders;
      story.push(name);
      // What the other phone has done may be in the way of it.
      await orders[name](app, random).catch((error: unknown) => {
        if (!/Refused: /.test(String(error))) throw error;
      });
      // What he has collected on the other phone, and not sent, he may collect once more.
      if (isSound) await checkBooks(app, company, undefined, person, ['least']);
    }
    if (random.isOnceIn(2)) continue;
    story.push('he sends it');
    await synchronise(phone);
  }
  for (const phone of [...phones, ...phones]) await synchronise(phone);
  await checkRefused(phones);
  for (const { app } of phones) await app.data.close();
  (await company.records).close();
}

/**
 * Nobody hands in the same money twice, as the phones would let him do who know nothing of each other. And what is cancelled the company cancels at
 * once, but it hears of the goods with the next upload: until then no other phone knows where they are.
 */
const { cancellations: _, handIns: __, ...lasting } = kinds;
const orders = { ...lasting, deliveries, preparedOrders, loadRequests };

/** Whoever has made it. */
async function checkMakers(company: Company): Promise<void> {
  for (const person of PEOPLE)
    for (const table of ['bfruInvoiceHeader', 'bfruReceiptHeader', 'bfruReturnHeader', 'bfruHHUserLog'])
      for (const row of await company.uploaded(table, person)) {
        const number = String(row.InvoiceNumber ?? row.ReceiptNumber ?? row.ReturnNumber ?? '');
        if (number && number.startsWith('O-') !== (person === 'colleague'))
          throw new Error(`The company has ${number} from the ${person}`);
      }
}

/** What one has left refused on the other's phone he is told on his own, and nothing else. */
async function checkRefused(phones: readonly MortalDevice[]): Promise<void> {
  const lists = await Promise.all(phones.map(({ app }) => app.sync.refusedDocuments()));
  const numbersOf = (list: readonly RefusedDocument[]) =>
    list.map((one) => JSON.parse(nameOfDocument(one)).at(-1));
  for (const [index, list] of lists.entries()) {
    const left = list.filter(({ place }) => place === 'ofColleague');
    const told = numbersOf(lists[1 - index]!.filter(({ place }) => place === 'elsewhere'));
    expect(told).toEqual(
      expect.arrayContaining(numbersOf(left.filter(({ reason }) => reason !== 'waitsForRefused'))),
    );
    expect(numbersOf(left)).toEqual(expect.arrayContaining(told));
  }
}

test('phones that go from hand to hand lose nothing, and give nothing to somebody else', async () => {
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const story: string[] = [];
    await exchange(new Random(seed), story).catch((error) => {
      throw new Error(`Seed ${seed}, after: ${story.join(', ')}`, { cause: error });
    });
  }
}, 3_600_000);

test('on both phones of a salesman the books are what all his documents tell', async () => {
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const story: string[] = [];
    await live(new Random(seed), story).catch((error) => {
      throw new Error(`Seed ${seed}, after: ${story.join(', ')}`, { cause: error });
    });
  }
}, 3_600_000);

/** Sami and Omar exchange goods in all ways, while everything fails. In the end no water is on both vans, and none is lost. */
import { expect, test } from 'vitest';
import { ExchangeStatus } from '../src/data/tables/itemExchanges.ts';
import { two } from '../src/documents/handshake/testPhones.ts';
import type { TestApp } from './app.ts';
import { watchDefects } from './defects.ts';
import { Random } from './faults/random.ts';
import { liveTogether, type Talking } from './talkingPhones.ts';

// To search for longer: ROUNDS=20 npx vitest run tests/exchanges. To repeat a failure: SEED=… with its number.
const { ROUNDS = '1', SEED = '102', STEPS = '400' } = process.env;

const goods: Talking = {
  screens: ['store-itemexchange', 'store-itemexchange', 'store-itemexchangev2'],
  operations: [
    'ItemExchangeSend',
    'ItemExchangeReceive',
    'ItemExchangeCancel',
    'Connect',
    'InsertItemExchange',
    'UpdateItemExchange',
    'GetItemExchange',
    'StartPartialDownload',
  ],
  roles: ['GoodsIssuing', 'GoodsReceiving'],
  keys: { AddExchange: 1, exchange: 2, ItemQtyAdd: 2, SendBack: 1, WithDraw: 1, ReSend: 2, Refresh: 1 },
};

const heldBy = async (t: TestApp): Promise<number> => {
  const [all] = await t.rows<{ held: number }>('SELECT sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty');
  return all!.held;
};

/** Answers how many were agreed on. */
async function exchange(seed: number): Promise<number> {
  const phones = await two();
  const { omar, sami } = phones;
  const before = (await heldBy(sami)) + (await heldBy(omar));
  const defects = watchDefects(() => undefined);
  try {
    await liveTogether(phones, new Random(seed), Number(STEPS), goods);
    expect((await heldBy(sami)) + (await heldBy(omar)), `Seed ${seed}`).toBe(before);
    const all = await sami.company.uploaded('bfruItemExchangeHeader');
    expect(defects.found, `Seed ${seed}`).toEqual([]);
    return all.filter((one) => one.ItemExchangeStatusID === ExchangeStatus.accepted).length;
  } finally {
    defects.end();
  }
}

test('whatever two salesmen tap, their goods are on exactly one van', async () => {
  let agreed = 0;
  for (let round = 0; round < Number(ROUNDS); round++) agreed += await exchange(Number(SEED) + round);
  expect(agreed).toBeGreaterThan(0);
}, 3_600_000);

/**
 * Sami and Omar hand cash and cheques to each other, while everything fails and new data come. In the end both have booked a transfer or neither, and
 * to the cent the money of both phones, and of the company's next data, is what it was.
 */
import { expect, test } from 'vitest';
import type { Role } from '../sandbox/demo/owners.ts';
import { moneyOf, twoWithMoney } from '../src/dayclose/cash-transfer/testMoney.ts';
import type { Phones } from '../src/documents/handshake/testPhones.ts';
import { watchDefects } from './defects.ts';
import { Random } from './faults/random.ts';
import { liveTogether, type Talking } from './talkingPhones.ts';

// To search for longer: ROUNDS=20 npx vitest run tests/cashTransfers. To repeat a failure: SEED=… with its number.
const { ROUNDS = '1', SEED = '1', STEPS = '400' } = process.env;

const money: Talking = {
  screens: ['sales-cashtransfer'],
  operations: [
    'SendExchangeData',
    'ReceiveExchangeData',
    'CancelExchangeData',
    'Connect',
    'InsertUploadRecords',
    'CheckUploadRecords',
    'SyncDownload',
  ],
  roles: ['TransferOut', 'TransferIn'],
  keys: { TransferPaymentValue: 2, ExpectedPaymentValue: 2, Reset: 1 },
  downloads: 1,
};

const inAll = async ({ omar, sami }: Phones): Promise<number[]> => {
  const [his, others] = [await moneyOf(sami), await moneyOf(omar)];
  return his.map((value, kind) => Math.round((value + others[kind]!) * 100) / 100);
};

/** What one of them has told the company of money that has changed hands. */
const booked = async ({ sami }: Phones, role: Role): Promise<string[]> =>
  (await sami.company.uploaded('bfruCashTransferHeader', role))
    .filter(({ CashTransferStatusID }) => CashTransferStatusID === 'A')
    .map((one) => `${one.CashTransferUniqueID} ${one.CashTransferTotalValue} from ${one.TransferorOwnerID}`)
    .sort();

/** Answers how many were agreed on. */
async function transfer(seed: number): Promise<number> {
  const phones = await twoWithMoney();
  const before = await inAll(phones);
  const defects = watchDefects(() => undefined);
  try {
    await liveTogether(phones, new Random(seed), Number(STEPS), money);
    expect(await inAll(phones), `Seed ${seed}`).toEqual(before);
    const [his, others] = [await booked(phones, 'salesman'), await booked(phones, 'colleague')];
    expect(his, `Seed ${seed}`).toEqual(others);
    expect(defects.found, `Seed ${seed}`).toEqual([]);
    return his.length;
  } finally {
    defects.end();
  }
}

test('whatever two salesmen tap, their money is in exactly one hand', async () => {
  let agreed = 0;
  for (let round = 0; round < Number(ROUNDS); round++) agreed += await transfer(Number(SEED) + round);
  expect(agreed).toBeGreaterThan(0);
}, 3_600_000);

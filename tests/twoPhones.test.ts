/**
 * A salesman with two phones, each of which knows nothing of the other until both have synchronised. He loads, unloads and answers orders on either,
 * while the service fails and the apps are killed. His van holds what really came in less what really left: what both have answered only once.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import type { DeviceRow } from '../src/data/sync/upload/deviceRows.ts';
import loadRequests from './faults/documents/loadRequests.ts';
import loads from './faults/documents/loads.ts';
import preparedOrders from './faults/documents/preparedOrders.ts';
import { documentsAtCompany } from './faults/documents.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { EARNED_ITEM, START, smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=10000 npx vitest run twoPhones. To repeat a failure: SEED=… with its number.
const { ROUNDS = '100', SEED = '1' } = process.env;
const ROUNDS_OF_A_LIFE = 20;

const FAULTS = ['drop', 'lose', 'cut', 'refuse:Busy'] as const;
const OPERATIONS = ['Connect', 'InsertUploadRecords', 'CheckUploadRecords', 'SyncDownload', 'GetSyncStream'];

const HELD = {
  text: `SELECT total(OwnerItemQty) AS held FROM bfrdOwnerItemQty WHERE ItemID = ${EARNED_ITEM}`,
};
const LOADED = { text: 'SELECT total(LoadItemQty) AS held FROM bfruLoadDetail' };
const read = async ({ app }: MortalDevice, statement: { text: string }): Promise<number> =>
  (await app.data.transaction((tx) => tx.getRecord<{ held: number }, []>(statement)))!.held;

async function live(seed: number): Promise<void> {
  const random = new Random(seed);
  const company = createCompany({ data: smallCompany });
  const phones = ['first', 'second'].map((identifier) => new MortalDevice({ company, identifier }));
  for (const phone of phones) {
    await phone.start();
    expect(await phone.app.sync.firstDownload()).toMatchObject({ ok: true });
  }
  for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
    const phone = random.pick(phones);
    if (random.isOnceIn(3)) company.fail(random.pick(OPERATIONS), random.pick(FAULTS), { times: 1 });
    const kind = random.pick([loads, preparedOrders, preparedOrders, loadRequests]);
    const work = random.isOnceIn(4)
      ? () => phone.app.sync.fullSync()
      : () => kind(phone.app, random).catch(refused);
    await phone.attempt(work, random.isOnceIn(5) ? 1 + random.below(20) : undefined);
  }
  company.start();
  // What one has sent the other hears of with its next data.
  for (let time = 0; time < 3; time++) for (const { app } of phones) await app.sync.fullSync();

  const rows = [...(await documentsAtCompany(company)).values()].flat();
  const sum = (table: string, amount: (row: DeviceRow) => number) =>
    rows.filter((one) => one.table === table).reduce((total, { row }) => total + amount(row), 0);
  const answered =
    sum('bfruStockIODetail', (row) => (row.StockIOType === 32 ? 1 : -1) * Number(row.OwnerItemQty)) +
    sum('bfruLoadRequestDetail', (row) => (row.IsConfirmed ? Number(row.ItemQty) : 0));
  // The company may have refused a number that both have used, but the goods are there.
  const byHand = (await read(phones[0]!, LOADED)) + (await read(phones[1]!, LOADED));
  for (const phone of phones) expect(await read(phone, HELD)).toBe(START.earnedGoods + answered + byHand);
  for (const { app } of phones) await app.data.close();
  (await company.records).close();
}

function refused(error: unknown): void {
  if (!/Refused: /.test(String(error))) throw error;
}

test('whatever two phones of a salesman answer, his van holds it once', async () => {
  for (let life = 0; life < Number(ROUNDS) / ROUNDS_OF_A_LIFE; life++) {
    const seed = Number(SEED) + life;
    await live(seed).catch((error) => {
      throw new Error(`Seed ${seed}`, { cause: error });
    });
  }
}, 3_600_000);

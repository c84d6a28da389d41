/**
 * A salesman with two phones, each of which knows nothing of the other until both have synchronised. He sells, collects money, loads, unloads and answers
 * orders on either, while the service fails and the apps are killed. Both use the same numbers, and the company takes the first that comes. So each
 * phone knows what the company has, and what it has itself: his van holds what came in less what left, and what both have answered only once. The
 * company has sales with their money, or neither.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import type { DeviceRow } from '../src/data/sync/upload/deviceRows.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import invoices from './faults/documents/invoices.ts';
import loadRequests from './faults/documents/loadRequests.ts';
import loads from './faults/documents/loads.ts';
import preparedOrders from './faults/documents/preparedOrders.ts';
import { documentsAtCompany } from './faults/documents.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { EARNED_ITEM, START, smallCompany } from './faults/smallCompany.ts';
import { checkSales } from './faults/wholeSales.ts';

// To search for longer: ROUNDS=10000 npx vitest run twoPhones. To repeat a failure: SEED=… with its number.
const { ROUNDS = '100', SEED = '1' } = process.env;
const ROUNDS_OF_A_LIFE = 20;

const FAULTS = ['drop', 'lose', 'cut', 'refuse:Busy'] as const;
const OPERATIONS = ['Connect', 'InsertUploadRecords', 'CheckUploadRecords', 'SyncDownload', 'GetSyncStream'];

const HELD = {
  text: `SELECT total(OwnerItemQty) AS held FROM bfrdOwnerItemQty WHERE ItemID = ${EARNED_ITEM}`,
};
/** What the company has refused is in the van all the same. */
const REFUSED = {
  text: `SELECT (SELECT total(LoadItemQty) FROM bfruLoadDetail WHERE _IsUploaded <> 1)
    - (SELECT total(InvoiceItemQty + InvoiceItemBonusTotalQty) FROM bfruInvoiceDetail WHERE _IsUploaded <> 1 AND ItemID = ${EARNED_ITEM}) AS held`,
};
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
    const kind = random.pick([
      loads,
      preparedOrders,
      preparedOrders,
      loadRequests,
      invoices,
      creditSales,
      collections,
      collections,
    ]);
    const work = random.isOnceIn(4)
      ? () => phone.app.sync.fullSync()
      : () => kind(phone.app, random).catch(refused);
    await phone.attempt(work, random.isOnceIn(5) ? 1 + random.below(20) : undefined);
    await checkSales(company);
  }
  company.start();
  // What one has sent the other hears of with its next data.
  for (let time = 0; time < 3; time++) for (const { app } of phones) await app.sync.fullSync();

  const rows = [...(await documentsAtCompany(company)).values()].flat();
  const sum = (table: string, amount: (row: DeviceRow) => number) =>
    rows.filter((one) => one.table === table).reduce((total, { row }) => total + amount(row), 0);
  const answered =
    sum('bfruStockIODetail', (row) => (row.StockIOType === 32 ? 1 : -1) * Number(row.OwnerItemQty)) +
    sum('bfruLoadRequestDetail', (row) => (row.IsConfirmed ? Number(row.ItemQty) : 0)) +
    sum('bfruLoadDetail', (row) => Number(row.LoadItemQty)) -
    sum('bfruInvoiceDetail', (row) =>
      row.ItemID === EARNED_ITEM ? Number(row.InvoiceItemQty) + Number(row.InvoiceItemBonusTotalQty) : 0,
    );
  for (const phone of phones)
    expect(await read(phone, HELD)).toBe(START.earnedGoods + answered + (await read(phone, REFUSED)));
  await checkSales(company);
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

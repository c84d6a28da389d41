import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { PreparedGoods } from '../../data/tables/preparedLoads.ts';
import type { StockRequest, StockRequestLine } from '../../data/tables/stockRequests.ts';

const WATER = 1013;

const headers = (t: TestApp) => t.rows<StockRequest>('SELECT * FROM bfruSRHeader ORDER BY Id');
const lines = async (t: TestApp) =>
  (await t.rows<StockRequestLine>('SELECT * FROM bfruSRDetail ORDER BY Id')).map(
    ({ ItemID, ItemStatusID, SRNumber, SRQty }) => [SRNumber, ItemID, ItemStatusID, SRQty],
  );
const pending = async (t: TestApp) => {
  const [owner] = await t.rows<Owner>('SELECT * FROM bfrdOwner');
  return [owner!.OwnerPendingSRVal, owner!.PendingUnloadSRCount];
};
async function taps(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}

test('goods that are asked for stand ready with the next synchronisation, and move nothing before', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockrequest');
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  // Nobody has to say which pieces he wants.
  await t.enter('Hot and cold dispenser', 2);
  await taps(t, 'Next', 'Confirm');
  expect(t.shown()).toContain('Ask for goods worth');
  await t.tap('yes');
  expect(await headers(t)).toMatchObject([
    { SRType: 77, SRNumber: 'SRQ00001', SRStatus: 'N', StoreID: 1, SRLoadDate: '20260303000000000' },
  ]);
  expect(await lines(t)).toEqual([
    ['SRQ00001', WATER, null, 48],
    ['SRQ00001', 12011, null, 2],
  ]);
  expect(await pending(t)).toEqual([828, 0]);

  await t.run(() => t.app.sync.fullSync());
  const prepared = await t.rows<PreparedGoods>('SELECT * FROM bfrdStockIODetail');
  expect(prepared.map(({ ItemID, PASItemQty }) => [ItemID, PASItemQty])).toEqual([
    [WATER, 48],
    [12011, 1],
    [12011, 1],
  ]);
  expect(await pending(t)).toEqual([0, 0]);
});

test('a saved request changes as long as the company does not have it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 60);
  await taps(t, 'Next', 'Confirm', 'yes');
  const [{ SRNumber: StockRequestNumber, SRType: StockRequestType } = {}] = await headers(t);
  const edit = () => t.open('store-stockrequest', { StockRequestType, StockRequestNumber });

  await edit();
  await t.enter('Still water 600 ml', 2, 2); // packs, beside its carton
  await taps(t, 'Next', 'Confirm', 'yes');
  expect([(await headers(t)).length, await lines(t)]).toEqual([1, [['SRQ00001', WATER, null, 72]]]);
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 12);
  await taps(t, 'Next', 'Confirm', 'yes');
  expect((await lines(t)).at(-1)).toEqual(['SRQ00002', WATER, null, 12]);

  await t.run(() => t.app.sync.fullUpload());
  await edit();
  expect(t.message()).toBe('VoucherIsUploaded');
});

test('goods go back state by state, those that are not sound in a request of their own', async () => {
  const t = await startTestApp({ user: 'sami', settings: { SplitUnloadRequestMode: 2 } });
  await t.open('store-stockunloadrequest');
  await t.tap('Status_2');
  await taps(t, 'more', 'UnloadAll');
  const damaged = (
    await t.rows<{ count: number }>(
      'SELECT COUNT(*) AS count FROM bfrdOwnerItemQty WHERE ItemStatusID = 2 AND OwnerItemQty > 0',
    )
  )[0]!.count;
  await t.tap('Status_-1');
  await t.enter('Still water 600 ml', 6);
  await taps(t, 'Next', 'Confirm', 'yes');
  expect((await headers(t)).map(({ SRNumber }) => SRNumber)).toEqual(['URQ00001', 'URQ00002']);
  const asked = await lines(t);
  expect(asked[0]).toEqual(['URQ00001', WATER, 0, 6]);
  expect(asked.filter(([number]) => number === 'URQ00002')).toHaveLength(damaged);
  expect(await pending(t)).toEqual([0, 2]);
});

/*
 * Checks what the van holds after sales, cancellations, syncs, a restart and a change of salesman,
 * by reading the stock tables. A case runs its steps in order, with the same document name for its
 * sales, and expects the starting stock plus the moves of those sales that still count. The last
 * test follows goods by weight through sale, sync and moveBack.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { keepOwner } from '../../data/sync/upload/deviceRows.ts';
import { moveBack, type StockMove } from './vanStock.ts';

/** Plain goods, goods in a batch, a serial number, one that comes back damaged, and goods by weight. */
const SALE: StockMove[] = [
  { ItemID: 1011, ItemStatusID: 0, Qty: -5 },
  { ItemID: 2011, ItemStatusID: 0, ItemBatch: 'L20260122', BatchID: 20110, Qty: -2 },
  { ItemID: 12011, ItemStatusID: 0, ItemBatch: 'WD-4711', Qty: -1 },
  { ItemID: 12011, ItemStatusID: 2, ItemBatch: 'WD-17', Qty: 1 },
  { ItemID: 11011, ItemStatusID: 0, Qty: -2_200, CWQty: -2 },
];
const CANCELLATION = SALE.map(({ CWQty = 0, ...move }) => ({ ...move, Qty: -move.Qty, CWQty: -CWQty }));

/**
 * Goods in batches appear twice, once under '0' for the item and once under their batch. Numbered
 * pieces are picked by number in whatever state, as WD-17 comes back in state 2.
 */
const HELD = `
  SELECT * FROM (
    SELECT ItemID, ItemStatusID, ItemBatch, OwnerItemQty AS Qty, OwnerItemCWQty AS CWQty FROM bfrdOwnerItemQty
    UNION ALL SELECT ItemID, ItemStatusID, ItemBatch, OwnerItemQty, OwnerItemCWQty FROM bfrdOwnerItemBatchQty)
  WHERE Qty <> 0 AND (ItemID IN (1011, 2011, 11011) AND ItemStatusID = 0 OR ItemBatch IN ('WD-4711', 'WD-17'))
  ORDER BY ItemID, ItemBatch`;

test.each([
  ['does not know', 'sale download download', 1],
  ['knows', 'sale upload download', 1],
  ['learns of while there is another', 'sale upload sale download upload download', 2],
  ['knows, but not its cancellation', 'sale upload cancellation download upload download', 0],
  ['has taken, though its answer was lost', 'sale lostAnswer synchronisation sale synchronisation', 2],
  ['does not know, after a crash', 'sale restart download', 1],
  ['does not know, from the van of the salesman before', 'sale handOver download', 0],
])('the van holds what it should after a sale that the company %s', async (_, steps, sales) => {
  const t = await startTestApp({ user: 'sami' });
  const document = { VouTypeID: 4, VouNumber: 'INV1' };
  const move = (moves: StockMove[]) =>
    t.app.data.transaction((tx) => t.app.tolka.moveVanStock(tx, document, moves));
  const guid = { syncDownloadGuid: 'g' };
  const day: Record<string, () => unknown> = {
    sale: () => move(SALE),
    cancellation: () => move(CANCELLATION),
    // Moves that wait from before are no longer the salesman's own after this, so the download
    // does not apply them again and 0 sales remain.
    handOver: () => t.app.data.transaction((tx) => keepOwner(tx, 99)),
    upload: () => t.app.sync.fullUpload(),
    download: () => t.app.sync.download(guid),
    synchronisation: () => t.app.sync.fullSync(guid),
    lostAnswer: () => t.company.fail('InsertUploadRecords', 'lose'),
  };
  for (const step of steps.split(' ')) await (step === 'restart' ? t.restart() : t.run(() => day[step]!()));

  const left = (quantity: number, sold: number) => quantity + sales * sold;
  const held = (await t.rows(HELD)).map(({ ItemID, ItemBatch, Qty, CWQty }) => [
    ItemID,
    ItemBatch,
    Qty,
    CWQty,
  ]);
  // The '0' row of 2011 is the sum of its batches: 3 + 10 = 13, and 1 + 10 = 11 after one sale.
  // Two sales take L20260122 to -1, as moveVanStock itself refuses nothing.
  const expected = [
    [1011, '0', left(864, -5), 0],
    [2011, '0', left(13, -2), 0],
    [2011, 'L20260122', left(3, -2), 0],
    [2011, 'L20260205', 10, 0],
    [11011, '0', left(13_540, -2_200), left(12, -2)],
    [12011, 'WD-17', left(0, 1), 0],
    [12011, 'WD-4711', left(1, -1), 0],
  ];
  // HELD leaves out rows at 0, such as WD-4711 after one sale (1 - 1), so they must go here too.
  expect(held).toEqual(expected.filter(([, , quantity]) => quantity !== 0));
});

test('where all of the weight is sold no piece is left, until the sale is cancelled', async () => {
  const t = await startTestApp({ user: 'sami' });
  const chicken = () =>
    t.rows('SELECT OwnerItemQty, OwnerItemCWQty FROM bfrdOwnerItemQty WHERE ItemID = 11011');
  const document = { VouTypeID: 4, VouNumber: 'INV1' };
  const before = await chicken();
  // All of the weight goes but only 9 pieces, so moveVanStock adds a second move, of weight 0 and
  // -3 pieces.
  const sold = { ItemID: 11011, ItemStatusID: 0, Qty: -13_540, CWQty: -9 }; // of 12
  await t.app.data.transaction((tx) => t.app.tolka.moveVanStock(tx, document, [sold]));
  expect(await chicken()).toEqual([{ OwnerItemQty: 0, OwnerItemCWQty: 0 }]);
  await t.run(() => t.app.sync.fullSync());
  expect(await chicken()).toEqual([{ OwnerItemQty: 0, OwnerItemCWQty: 0 }]);
  // Both kept moves go back, 13,540 with 9 pieces and 0 with 3, which makes 12 pieces again.
  await t.app.data.transaction((tx) => moveBack(t.app, tx, document));
  expect(await chicken()).toEqual(before);
});

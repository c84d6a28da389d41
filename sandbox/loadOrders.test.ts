/*
 * Follows one request for water through three hands: the salesman's app sends it, a supervisor's
 * order answers it, and the picked state releases it to his phone. The steps share one started app
 * and build on each other, so their order matters. Between them the prepared rows are read again,
 * to show that nothing arrives early.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../tests/app.ts';
import { latestOf, ORDERS, OrderState, putOrder } from './loadOrders.ts';

const WATER = 1013;

test('what a salesman asks for waits for his supervisor and for the warehouse, and comes once', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ApproveStockRequests: 1 } });
  const ask = async <Row>(operation: string, fields: Record<string, string | number> = {}) => {
    const { answer } = await t.run(() => t.app.sync.request<{ data: Row[] }>(operation, fields));
    return answer?.ok ? answer.reply.data : [];
  };
  const prepared = async () => {
    // The rows are read only after a full sync, so they show what the company hands out by now.
    await t.run(() => t.app.sync.fullSync());
    const rows = await t.rows<{ PASItemQty: number }>(
      `SELECT PASItemQty FROM bfrdStockIODetail WHERE StockIONumber <> 'PL-20418' AND ItemID = ${WATER}`,
    );
    return rows.map(({ PASItemQty }) => PASItemQty);
  };
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 60);
  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  expect(await prepared()).toEqual([]);

  const waiting = () => ask<{ OwnerID: number }>('GetSupervisorLoadOwner');
  expect(await waiting()).toMatchObject([{ OwnerID: 101 }, { OwnerID: 107 }]);
  const lines = await ask<{ ItemID: number }>('GetSupervisorLoadDetails', { supervisorId: 101 });
  expect(lines.find(({ ItemID }) => ItemID === WATER)).toMatchObject({ OwnerSRQty: 60, OwnerVanQty: 38 });
  const line = { ItemID: WATER, ItemUnitID: 1, ItemQty: 108, ItemStatusID: 0 };
  const load = { selectedOwnerId: 101, useAC: 0, dataToConfirm: JSON.stringify([line]) };
  expect(await ask('ConfirmSupervisorLoad', load)).toMatchObject([{ MessageCode: 'LoadOrderConfirmed' }]);
  // The first confirmation settled the request, so the same load makes no second order.
  expect(await ask('ConfirmSupervisorLoad', load)).toMatchObject([{ MessageCode: 'OrderIsDealtWith' }]);
  expect(await waiting()).toMatchObject([{ OwnerID: 107 }]);
  expect(await prepared()).toEqual([]);

  const taken = await t.company.records;
  const [order] = latestOf(taken.rows(ORDERS));
  // Plays the warehouse: a new row with the same number replaces the order in latestOf.
  await putOrder(taken, { ...order!, state: OrderState.picked });
  t.company.change(() => {});
  expect(await prepared()).toEqual([108]);
});

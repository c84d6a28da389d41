/** What a salesman has asked for stands ready with his next download, or waits for its day. */
import type { Owner } from '../../src/data/tables/owner.ts';
import type { StockRequest, StockRequestLine } from '../../src/data/tables/stockRequests.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { dealtWith, isForLoad, linesOf, prepare, worthOf } from '../stockRequests.ts';

export default effect((data, { now, uploaded }) => {
  const lines = uploaded<StockRequestLine>('bfruSRDetail');
  const { prepared, waiting } = dealtWith(uploaded<StockRequest>('bfruSRHeader'), now);
  const orders = prepared.map((request) => prepare(data, request, linesOf(request, lines)));
  const add = (table: string, rows: object[]) => data.set(table, [...(data.get(table) ?? []), ...rows]);
  add(
    'bfrdStockIOHeader',
    orders.map(({ header }) => header),
  );
  add(
    'bfrdStockIODetail',
    orders.flatMap(({ goods }) => goods),
  );
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
    const wanted = waiting.filter(isForLoad).flatMap((request) => linesOf(request, lines));
    owner.OwnerPendingSRVal = (owner.OwnerPendingSRVal ?? 0) + worthOf(data, wanted);
    const unloads = waiting.filter((request) => !isForLoad(request));
    owner.PendingUnloadSRCount = (owner.PendingUnloadSRCount ?? 0) + unloads.length;
  }
});

/** Prepared loads and unloads that the salesman has answered wait no more, as the company knows them. */
import type { PreparedLoad } from '../../src/data/tables/preparedLoads.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const nameOf = ({ StockIONumber, StockIOType }: PreparedLoad) => `${StockIOType} ${StockIONumber}`;
  const answered = new Set(uploaded<PreparedLoad>('bfruStockIOHeader').map(nameOf));
  for (const order of tableOf<PreparedLoad>(data, 'bfrdStockIOHeader'))
    if (answered.has(nameOf(order))) order.StockIOStatusID = 'A';
});

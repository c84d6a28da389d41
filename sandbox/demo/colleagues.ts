/** With whom each salesman exchanges goods. */
import { bfrdOwnerExchange } from '../../src/data/tables/itemExchanges.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { nameOf, owners, salesmen, staff } from './owners.ts';

export default demo(({ role }) => [
  rows(
    bfrdOwnerExchange,
    salesmen
      .filter((other) => other !== owners[role])
      .map((other) => ({
        ToOwnerID: other.OwnerID,
        ...inLan('ToOwnerDesc', nameOf(other)),
        AllowItemExchange: 1 as const,
        // Youssef's van has room for sound goods only.
        ToOwnerItemStatusID: other === staff.youssef ? 0 : null,
      })),
  ),
]);

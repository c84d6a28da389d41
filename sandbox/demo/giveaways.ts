/** Gifts for technicians. */
import { bfrdOwnerFoilItemStockQty } from '../../src/data/tables/giveaways.ts';
import { rows } from '../data.ts';
import { items } from './catalogue.ts';
import { demo } from './demo.ts';
import { PAYERS } from './technicians.ts';

/**
 * Lists each gift twice for a role among the payers, with 24 and with -7, which add up to 17;
 * other roles get no rows.
 */
export default demo(({ role }) => [
  rows(
    bfrdOwnerFoilItemStockQty,
    items
      .filter(({ free }) => free === 'gift' && PAYERS.includes(role))
      .flatMap(({ ItemID }) => [
        { ItemID, ItemStockQty: 24 },
        { ItemID, ItemStockQty: -7 },
      ]),
  ),
]);

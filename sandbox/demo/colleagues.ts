/** With whom each salesman exchanges goods. */
import { bfrdOwnerExchange } from '../../src/data/tables/itemExchanges.ts';
import { rows } from '../data.ts';
import { team } from './approvals.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

/** Youssef's van has room for sound goods only. */
const ONLY_SOUND = 107;

export default demo(({ role }) => [
  rows(
    bfrdOwnerExchange,
    team
      .filter(({ OwnerID, OwnerTypeID }) => OwnerTypeID === 1 && OwnerID !== owners[role].OwnerID)
      .map(({ OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerID }) => ({
        ToOwnerID: OwnerID,
        ToOwnerDescLan1: OwnerDescLan1,
        ToOwnerDescLan2: OwnerDescLan2,
        ToOwnerDescLan3: OwnerDescLan3,
        AllowItemExchange: 1 as const,
        ToOwnerItemStatusID: OwnerID === ONLY_SOUND ? 0 : null,
      })),
  ),
]);

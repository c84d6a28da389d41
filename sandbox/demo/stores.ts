/** The warehouse from which the vans are loaded, and a second one; each van counts as a store too. */
import { bfrdStore, bfrdStoreItemQty } from '../../src/data/tables/stores.ts';
import { inLan, rows } from '../data.ts';
import { items } from './catalogue.ts';
import { demo } from './demo.ts';

/**
 * The van has a row as a store, but no quantities are written for it here.
 */
export const STORE = { main: 1, east: 2, van: 7 } as const;

/**
 * Services are dropped before the index counts. The main warehouse has 40 packs of a good, but
 * none at index 12, 25 and so on; the east one has 0 to 3 packs by turns. The good at index 12 is
 * thus in neither, while the one at 25 has a single pack in the east.
 */
export default demo(() => [
  rows(bfrdStore, [
    {
      StoreID: STORE.main,
      ...inLan('StoreDesc', ['Main warehouse', 'المستودع الرئيسي', 'Entrepôt principal']),
      StoreBarcode: 'WH-1',
    },
    {
      StoreID: STORE.east,
      ...inLan('StoreDesc', ['East warehouse', 'مستودع الشرق', 'Entrepôt est']),
      StoreBarcode: 'WH-2',
    },
    {
      StoreID: STORE.van,
      ...inLan('StoreDesc', ['Van 7', 'شاحنة 7', 'Véhicule 7']),
      StoreBarcode: 'WH-7',
    },
  ]),
  rows(
    bfrdStoreItemQty,
    items
      .filter(({ service }) => !service)
      .flatMap(({ ItemID, packs }, index) => [
        { StoreID: STORE.main, ItemID, StoreItemQty: index % 13 === 12 ? 0 : 40 * (packs[0] ?? 1) },
        { StoreID: STORE.east, ItemID, StoreItemQty: (index % 4) * (packs[0] ?? 1) },
      ]),
  ),
]);

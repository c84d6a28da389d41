/** Where goods may stand in a shop, besides the places of its own shelves. */
import { bfrdShelfType } from '../../src/data/tables/locations.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import { demo } from './demo.ts';

/** Where an item is taken to stand when nobody has said. */
const USUAL_PLACE = 17;

export default demo(() => [
  rows(bfrdShelfType, [
    { ShelfTypeID: 3, ...inLan('ShelfTypeDesc', ['At the till', 'عند الصندوق', 'À la caisse']) },
    {
      ShelfTypeID: USUAL_PLACE,
      ...inLan('ShelfTypeDesc', ['Usual place', 'المكان المعتاد', 'Place habituelle']),
    },
  ]),
  rows(bfrdSetting, [setting('ShelfScreenShotMode', 1)]),
]);

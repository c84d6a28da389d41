import type { App } from '../../../src/app.ts';
import { PictureAction } from '../../../src/core/images/album.ts';
import type { Item } from '../../../src/data/tables/items.ts';
import type { LocationTrackLine } from '../../../src/data/tables/locationTrackings.ts';
import { Picking } from '../../../src/merch/tracking/Picking.ts';
import type { ShopLocation } from '../../../src/merch/tracking/shop.ts';
import { Tracking } from '../../../src/merch/tracking/Tracking.ts';
import { noteTracking } from '../../../src/merch/tracking/trackingDocument.ts';
import { saveTracking } from '../../../src/merch/tracking/VisitTracking.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

const shop = [1, 2].map((LocationID) => ({
  LocationID,
  LocationTrackModeID: 1,
  rentals: [],
  items: [1, 2, 3].map((ItemID) => ({
    item: { ItemID } as Item,
    place: { LocationID, ItemID, ItemDefaultQty: 12, ItemPrice: null },
  })),
})) as unknown as readonly ShopLocation[];

/** Shelves are counted and filled, or photographed, again and again: it stays one document of the visit. */
async function save(app: App, random: Random): Promise<void> {
  const now = () => app.core.getDate();
  const rules = { whatCounts: 0, whatIsMarked: 0, hasStates: false };
  const tracking = new Tracking(shop, { rules, now });
  for (const item of tracking.items) if (random.below(2)) tracking.enter(item, 'BeforeQty', random.below(14));
  const picking = new Picking(tracking);
  picking.pick(picking.lines, random.below(20));
  picking.mark(picking.lines, true);
  picking.fill(picking.marked);
  const LocationID = 1 + random.below(2);
  const picture = {
    PictureID: crypto.randomUUID(),
    PictureActionID: PictureAction.beforeFilling,
    PictureTakeTime: '20260302080000000',
    PictureNotes: null,
    PictureRankID: 1,
  };
  await saveTracking(app, undefined, async (noted, tx, saved) => {
    if (random.below(3)) await noteTracking(app, tracking, noted, tx, saved);
    else {
      await noted.note(LocationID, { HasPhotos: 1 });
      // Earlier ones stay: what the company knows of a picture cannot be taken back from it.
      await noted.replacePictures(LocationID, [], [picture]);
    }
  });
}

/** Each item of a shelf stands there once. What it holds may have been changed by the simulation. */
function check(rowsOf: (table: string) => object[]): void {
  const lines = rowsOf('bfruLocationTrackFillingDetail') as LocationTrackLine[];
  const places = new Set(
    lines.map(
      ({ ItemID, LocationID, LocationTrackNumber }) => `${LocationTrackNumber} ${LocationID} ${ItemID}`,
    ),
  );
  if (places.size < lines.length) throw new Error('An item stands twice on a shelf');
}

export default documentKind(save, check, { changesEarlier: 1 });

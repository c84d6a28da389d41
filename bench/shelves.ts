/** A shop of 40 shelves with 2,000 items, as a merchandiser notices it: opened, and counted one by one. */
import type { App } from '../src/app.ts';
import type { LocationTrackingSmartController } from '../src/merch/location-tracking-smart/LocationTrackingSmartController.ts';
import { drawn } from './drawn.ts';

const CODE = 'merch-locationtrackingsmart';
const SHELVES = 40;
const ON_EACH = 50;
const CustomerID = 101;

/** She stands in it. */
export async function enterShop({ core, data }: App): Promise<void> {
  const shelves = Array.from({ length: SHELVES }, (_, index) => 1000 + index);
  await data.transaction(async (tx) => {
    const items = await tx.getData<{ ItemID: number }, [number]>(
      { text: 'SELECT ItemID FROM bfrdItem ORDER BY ItemID LIMIT ?' },
      SHELVES * ON_EACH,
    );
    await tx.insertData({
      bfrdLocation: shelves.map((LocationID, index) => ({
        LocationID,
        CustomerID,
        LocationDescLan1: `Shelf ${index + 1}`,
        LocationTrackModeID: 1,
      })),
      bfrdLocationItem: items.map(({ ItemID }, index) => ({
        LocationID: shelves[index % SHELVES]!,
        ItemID,
        ItemDefaultQty: 24,
        ItemPrice: 2,
      })),
    });
  });
  core.setSetting('VisitCustomerID', CustomerID);
}

/** From the tap to the rows on the screen. */
export const openShelves = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel(CODE)));

/** From a count to what is missing on the screen, and all of it ready to be stored, with every shelf open. */
export async function countingShelves(app: App): Promise<() => Promise<void>> {
  const { core, data } = app;
  await openShelves(app);
  const screen = core.getViewController(CODE) as unknown as LocationTrackingSmartController;
  const { pages, tracking } = screen;
  for (const location of tracking.locations) pages.shelves.shelves.toggle(location, true);
  for (const item of tracking.items) tracking.enter(item, 'BeforeQty', 1);
  await data.saveSettings();
  const [item] = tracking.items;
  let found = 1;
  return () => {
    found = (found % 20) + 1;
    return drawn('[key=BeforeQty]', () =>
      core.run(async () => {
        tracking.enter(item!, 'BeforeQty', found);
        await data.saveSettings();
      }),
    );
  };
}

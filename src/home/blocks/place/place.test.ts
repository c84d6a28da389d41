/*
 * Checks, in a started test app, that an earlier position is told only once the corrected one
 * holds, and that the map opens from home and closes again.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { earlierPlace } from './customerMap.ts';

test('the map of the customer opens at home, and knows where he was before his position was corrected', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  const { action, core, data } = t.app;
  const { CustomerID, Latitude, Longitude } = t.app.menu.CustomerRecord!;
  // Lays other coordinates over those of the customer, as if his record had already changed.
  const earlier = (place: object) =>
    data.transaction((tx) => earlierPlace(tx, { CustomerID, Latitude, Longitude, ...place }));
  expect(await earlier({})).toBeUndefined();
  await data.transaction((tx) =>
    action.onEditCustomerLocation(tx, '', CustomerID, Latitude, Longitude, 24.7, 46.7, core.getDate()),
  );
  // As long as the company has not agreed, he is where he was.
  expect(await earlier({})).toBeUndefined();
  // With the corrected coordinates in the record, the logged ones differ from them and are told.
  expect(await earlier({ Latitude: 24.7, Longitude: 46.7 })).toEqual({
    latitude: Latitude,
    longitude: Longitude,
  });

  await t.tap('gps');
  expect(t.shown()).toMatch(/^Where the customer is/);
  await t.tap('backButton');
  expect(t.shown()).toContain('in the shop');
});

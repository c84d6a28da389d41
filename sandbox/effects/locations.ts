/** Shelves that were made on the road, and what was done at all of them: when goods were turned round, and the company's share. */

import type { Location, LocationItem } from '../../src/data/tables/locations.ts';
import type { LocationTrackHeader } from '../../src/data/tables/locationTrackings.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const locations = tableOf<Location>(data, 'bfrdLocation');
  const made = uploaded<Location>('bfruLocation');
  for (const location of made)
    if (!locations.some((one) => one.LocationID === location.LocationID)) locations.push({ ...location });
  for (const [from, to] of [
    ['bfruLocationItem', 'bfrdLocationItem'],
    ['bfruMSGroupLocation', 'bfrdMSGroupLocation'],
  ] as const)
    tableOf<object>(data, to).push(...uploaded<LocationItem>(from));
  const free = tableOf<Pick<Location, 'LocationID'>>(data, 'bfrdAllocatedLocationID');
  const left = free.filter(({ LocationID }) => !made.some((one) => one.LocationID === LocationID));
  free.splice(0, free.length, ...left);

  for (const header of uploaded<LocationTrackHeader>('bfruLocationTrackHeader')) {
    const location = locations.find(({ LocationID }) => LocationID === header.LocationID);
    if (location && header.HasRotation) location.LocationLastRotationDate = header.LocationTrackEndTime;
    if (location && header.LocationSharingPercent !== null)
      location.LocationSharingPercent = header.LocationSharingPercent;
  }
});

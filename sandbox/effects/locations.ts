/** Shelves that were made on the road, and what was done at all of them: when goods were turned round, and the company's share. */
import type { Location, LocationItem } from '../../src/data/tables/locations.ts';
import type { LocationTrackHeader, LocationTrackPicture } from '../../src/data/tables/locationTrackings.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/** The picture of goods that were turned round. */
const AFTER_ROTATION = 5;

/**
 * Uploaded locations are merged in first, and the later loops search the same `locations` array. A
 * tracking header or picture can therefore reach a location that arrived in this very upload.
 */
export default effect((data, { uploaded }) => {
  const locations = tableOf<Location>(data, 'bfrdLocation');
  const made = uploaded<Location>('bfruLocation');
  const isMade = (one: Pick<Location, 'LocationID'>) =>
    made.some(({ LocationID }) => LocationID === one.LocationID);
  for (const location of made) {
    const known = locations.find((one) => one.LocationID === location.LocationID);
    // Merging keeps the columns that the upload does not carry.
    if (known) Object.assign(known, location);
    else locations.push({ ...location });
  }
  for (const [from, to] of [
    ['bfruLocationItem', 'bfrdLocationItem'],
    ['bfruMSGroupLocation', 'bfrdMSGroupLocation'],
  ] as const) {
    const rows = tableOf<Pick<Location, 'LocationID'>>(data, to);
    // All rows of the uploaded locations go before the sent ones come in, so a shelf sent with
    // fewer items loses the rest. The filter runs before the splice empties the array.
    rows.splice(0, rows.length, ...rows.filter((row) => !isMade(row)), ...uploaded<LocationItem>(from));
  }
  const free = tableOf<Pick<Location, 'LocationID'>>(data, 'bfrdAllocatedLocationID');
  free.splice(0, free.length, ...free.filter((one) => !isMade(one)));

  for (const header of uploaded<LocationTrackHeader>('bfruLocationTrackHeader')) {
    const location = locations.find(({ LocationID }) => LocationID === header.LocationID);
    // A null share leaves the known one standing, while 0 is written.
    if (location && header.LocationSharingPercent !== null)
      location.LocationSharingPercent = header.LocationSharingPercent;
  }
  for (const picture of uploaded<LocationTrackPicture>('bfruLocationTrackPictures')) {
    const location = locations.find(({ LocationID }) => LocationID === picture.LocationID);
    // The last matching picture in upload order decides the date.
    if (location && picture.PictureActionID === AFTER_ROTATION)
      location.LocationLastRotationDate = picture.LocationTrackDate;
  }
});

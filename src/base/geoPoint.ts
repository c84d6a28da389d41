/** A point on the earth, in degrees. */
export interface GeoPoint {
  latitude: number;
  longitude: number;
}

/** Whether somebody can be at this point. Where no position was taken, both degrees are 999; where nobody filled them in, 0. */
export const isValidLocation = (
  latitude: number | null | undefined,
  longitude: number | null | undefined,
): boolean =>
  typeof latitude === 'number' &&
  typeof longitude === 'number' &&
  Math.abs(latitude) <= 90 &&
  Math.abs(longitude) <= 180 &&
  (latitude !== 0 || longitude !== 0);

/** The metres between two points, by the spherical law of cosines. */
export function getDistance(
  latitude1: number,
  longitude1: number,
  latitude2: number,
  longitude2: number,
): number {
  // Equal points would be some centimetres apart by the rounding of the cosines.
  if (latitude1 === latitude2 && longitude1 === longitude2) return 0;
  const [lat1, lat2, turn] = [latitude1, latitude2, longitude1 - longitude2].map(
    (degrees) => (degrees * Math.PI) / 180,
  ) as [number, number, number];
  const cosine = Math.sin(lat1) * Math.sin(lat2) + Math.cos(lat1) * Math.cos(lat2) * Math.cos(turn);
  const degrees = (Math.acos(Math.min(1, cosine)) * 180) / Math.PI;
  // A minute of arc is a nautical mile; 1.1515 statute miles make one.
  return degrees * 60 * 1.1515 * 1609.344;
}

/** Places on the earth, in degrees. */
export interface Place {
  latitude: number;
  longitude: number;
}

/** A place where somebody can be. Where no position was taken, both degrees are 999; where nobody filled them in, 0. */
export const isValidLocation = (
  latitude: number | null | undefined,
  longitude: number | null | undefined,
): boolean =>
  typeof latitude === 'number' &&
  typeof longitude === 'number' &&
  Math.abs(latitude) <= 90 &&
  Math.abs(longitude) <= 180 &&
  (latitude !== 0 || longitude !== 0);

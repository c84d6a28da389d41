/** Metres between two positions in degrees, by the spherical law of cosines. */
export function getDistance(
  latitude1: number,
  longitude1: number,
  latitude2: number,
  longitude2: number,
): number {
  // Equal positions would be some centimetres apart by the rounding of the cosines.
  if (latitude1 === latitude2 && longitude1 === longitude2) return 0;
  const [lat1, lat2, turn] = [latitude1, latitude2, longitude1 - longitude2].map(
    (degrees) => (degrees * Math.PI) / 180,
  ) as [number, number, number];
  const cosine = Math.sin(lat1) * Math.sin(lat2) + Math.cos(lat1) * Math.cos(lat2) * Math.cos(turn);
  const degrees = (Math.acos(Math.min(1, cosine)) * 180) / Math.PI;
  // A minute of arc is a nautical mile; 1.1515 statute miles make one.
  return degrees * 60 * 1.1515 * 1609.344;
}

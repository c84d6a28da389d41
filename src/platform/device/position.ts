/** Where the browser says that the device is. */

/** One reading, with whatever the device can tell. */
export interface Reading {
  latitude: number;
  longitude: number;
  /** In metres. */
  accuracy?: number | null;
  altitude?: number | null;
  altitudeAccuracy?: number | null;
  /** In degrees from north, while it moves. */
  heading?: number | null;
  /** In metres per second. */
  speed?: number | null;
}

const options = (timeout: number): PositionOptions => ({ enableHighAccuracy: true, timeout });

/** Nothing when the reading fails or takes longer, in milliseconds. */
export const readPosition = (timeout = 10_000): Promise<Reading | undefined> =>
  new Promise((resolve) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      () => resolve(undefined),
      options(timeout),
    );
  });

/** Tells of every reading until the answer is called. */
export function watchPosition(listener: (reading: Reading) => void, timeout: number): () => void {
  const watch = navigator.geolocation.watchPosition(
    ({ coords }) => listener(coords),
    () => {},
    options(timeout),
  );
  return () => navigator.geolocation.clearWatch(watch);
}

/** Only a refusal is known beforehand: with location switched off on the device, the reading fails. */
export async function isLocationOn(): Promise<boolean> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined);
  return permission?.state !== 'denied';
}

/** Where the browser says that the device is, and the way from there to other places. */
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Reading } from './DeviceInfo.ts';

const options = (timeout: number): PositionOptions => ({ enableHighAccuracy: true, timeout });

/** How long the user may think about the browser's question whether the app may know its position. In milliseconds. */
const TO_ANSWER = 15_000;

/**
 * One reading. Nothing when it fails or takes longer, in milliseconds. Browsers count from the answer to their question on, and Firefox
 * waits for ever when it is left unanswered.
 */
export const readPosition = (timeout = 10_000): Promise<Reading | undefined> =>
  new Promise((resolve) => {
    setTimeout(resolve, TO_ANSWER + timeout);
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

/**
 * Whether the app may know where the device is. Only a refusal is known beforehand: with location switched off on the device, the
 * reading fails.
 */
export async function isLocationOn(): Promise<boolean> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined);
  return permission?.state !== 'denied';
}

/** How long the device may take to show the app that leads people to places, or to ask which one. In milliseconds. */
const PATIENCE = 1_500;

const degrees = ({ latitude, longitude }: GeoPoint): string => `${latitude},${longitude}`;

/**
 * The address that opens that app. Most devices have one kind of address for places; those of one maker have their own, which also
 * knows the start.
 */
export function addressOf(to: GeoPoint, from: GeoPoint | undefined, platform: string): string {
  if (/^(Mac|iP)/.test(platform)) return `maps:?daddr=${degrees(to)}${from ? `&saddr=${degrees(from)}` : ''}`;
  return `geo:${degrees(to)}?q=${degrees(to)}`;
}

/** Hands a place over to that app. The browser does not tell whether one has opened; but then the page loses the user's attention. */
export function navigate(to: GeoPoint, from?: GeoPoint): Promise<boolean> {
  return new Promise((resolve) => {
    const answer = (hasOpened: boolean): void => {
      removeEventListener('blur', left);
      clearTimeout(patience);
      resolve(hasOpened);
    };
    const left = (): void => answer(true);
    const patience = setTimeout(answer, PATIENCE, false);
    addEventListener('blur', left);
    location.assign(addressOf(to, from, navigator.platform));
  });
}

/** Hands a place over to whatever app on the device leads people to places. */
import type { GeoPoint } from '../../base/geoPoint.ts';

/** How long the device may take to show another app, or to ask which one. */
const PATIENCE = 1_500;

const degrees = ({ latitude, longitude }: GeoPoint): string => `${latitude},${longitude}`;

/** Most devices have one kind of address for places; those of one maker have their own, which also knows the start. */
export function addressOf(to: GeoPoint, from: GeoPoint | undefined, platform: string): string {
  if (/^(Mac|iP)/.test(platform)) return `maps:?daddr=${degrees(to)}${from ? `&saddr=${degrees(from)}` : ''}`;
  return `geo:${degrees(to)}?q=${degrees(to)}`;
}

/** The browser does not tell whether an app has opened; but then the page loses the user's attention. */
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

/**
 * Who draws the streets on the app's maps, and who knows the ways and the names of places. They are named in the deployment file, by
 * addresses with places for what is asked and, as {key}, for the key of the service. Maps also work without them.
 */
import type { App } from '../../app.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { MapTiles } from '../../kit/map/map.ts';
import { parseReply } from './companyService.ts';

export const MAP_SETTINGS = ['mapTiles', 'mapCredits', 'mapRoutes', 'mapPlaces', 'GoogleApiKey'] as const;

const TIMEOUT = 30_000;
/** An address is good to have, but the user moves on without it. */
const SHORT_TIMEOUT = 10_000;

export type Directions =
  | { ok: true; route: GeoPoint[]; metres: number; seconds: number }
  | { ok: false; message: 'directionFailed'; params: [status: string] };

/** What services of this kind answer; positions are written with the longitude first. */
interface Reply {
  code: string;
  routes?: {
    geometry: { coordinates: [longitude: number, latitude: number][] };
    distance: number;
    duration: number;
  }[];
}

/** The company may have a key of its own, else there is that of the deployment. */
const withKey = ({ core, tolka }: App, address: string): string =>
  address.replaceAll(
    '{key}',
    encodeURIComponent(tolka.getSetting('GoogleApiKey', core.getSetting('GoogleApiKey', ''))),
  );

export function mapTiles(app: App): MapTiles | undefined {
  const address = app.core.getSetting('mapTiles');
  return address
    ? { address: withKey(app, address), credits: app.core.getSetting('mapCredits', '') }
    : undefined;
}

/** The way by car. */
export async function getDirections(app: App, from: GeoPoint, to: GeoPoint): Promise<Directions> {
  const positionOf = ({ latitude, longitude }: GeoPoint): string => `${longitude},${latitude}`;
  const address = withKey(app, app.core.getSetting('mapRoutes', ''))
    .replace('{from}', positionOf(from))
    .replace('{to}', positionOf(to));
  let status = 'InvalidConnection';
  try {
    const response = await app.platform.fetch(address, { signal: AbortSignal.timeout(TIMEOUT) });
    const reply = parseReply<Reply>(await response.text());
    const [way] = reply?.routes ?? [];
    if (reply?.code === 'Ok' && way) {
      const route = way.geometry.coordinates.map(([longitude, latitude]) => ({ latitude, longitude }));
      return { ok: true, route, metres: way.distance, seconds: way.duration };
    }
    status = reply?.code ?? String(response.status);
  } catch {
    // told by the status
  }
  return { ok: false, message: 'directionFailed', params: [status] };
}

/** What is known of a place, the most exact description first. */
interface Found {
  status: string;
  results?: { formatted_address?: unknown; types?: unknown }[];
}

/** An address is one line; what is longer is something else. */
const LONGEST_ADDRESS = 200;

/** The street and the number of a place, in the user's language; nothing where nobody knows it or nobody answers. */
export async function getStreetAddress(
  app: App,
  { latitude, longitude }: GeoPoint,
): Promise<string | undefined> {
  const service = app.core.getSetting('mapPlaces');
  if (!service) return undefined;
  const address = withKey(app, service)
    .replace('{latitude}', String(latitude))
    .replace('{longitude}', String(longitude))
    .replace('{language}', app.core.LangCode);
  try {
    const response = await app.platform.fetch(address, { signal: AbortSignal.timeout(SHORT_TIMEOUT) });
    const reply = parseReply<Found>(await response.text());
    const results = reply?.status === 'OK' && Array.isArray(reply.results) ? reply.results : [];
    const street = results.find((one) => Array.isArray(one?.types) && one.types.includes('street_address'));
    const text = street?.formatted_address;
    return typeof text === 'string' && text.length <= LONGEST_ADDRESS ? text.trim() || undefined : undefined;
  } catch {
    return undefined;
  }
}

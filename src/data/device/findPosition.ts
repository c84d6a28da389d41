/** Where the device is. Several screens may ask in a row: a fresh fix serves them all. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Reading } from '../../platform/device/DeviceInfo.ts';

export interface Position extends GeoPoint {
  /** False for the last known position in place of a fresh one. */
  LivePosition: boolean;
}

export type FoundPosition = { ok: true; position: Position } | { ok: false; message: string };

export interface PositionOptions {
  /** Shows no mask: the app stays usable while the device looks. */
  silent?: boolean;
}

/** What stands in both degrees where no position has been taken. */
const NOWHERE = 999;
export const isKnown = ({ latitude }: Pick<GeoPoint, 'latitude'>): boolean => latitude !== NOWHERE;

/** The value of `GpsLocationMode` with which nobody works while location is switched off. */
const MUST_BE_ON = 1;

export async function findPosition(
  app: App,
  { silent = false }: PositionOptions = {},
): Promise<FoundPosition | undefined> {
  const { core, device, platform, tolka } = app;
  const { readPosition } = platform.device;
  if (!readPosition) return { ok: false, message: 'NotSupported' };
  const isOn = await device.checkLocation();
  if (isOn === undefined) return { ok: false, message: 'TurnOnLocation' };
  if (!isOn && tolka.getSetting('GpsLocationMode', 2) === MUST_BE_ON) {
    await core.showMessage('TurnOnLocation');
    return undefined;
  }
  if (!isOn) return { ok: true, position: device.lastPosition };

  const age = core.getDate().getTime() - (device.lastPositionDate?.getTime() ?? Number.NEGATIVE_INFINITY);
  // A clock that went back tells nothing of the age.
  if (age >= 0 && age < tolka.getSetting('GpsCacheReadPeriod', 30) * 1000) {
    return { ok: true, position: { ...device.lastPosition, LivePosition: true } };
  }
  if (!device.checkHardwareFeaturesControl('location', 2)) return undefined;
  const fix = await (silent ? readPosition() : core.busy('gps', () => readPosition()));
  if (!fix) return { ok: true, position: device.lastPosition };
  keepFix(app, fix);
  device.checkHardwareFeaturesControl('location', 1);
  return { ok: true, position: { ...device.lastPosition, LivePosition: true } };
}

const LAST_POSITION = 'lastPosition';
const LAST_POSITION_DATE = 'lastPositionDate';

/** Makes a reading the last known position. */
export function keepFix({ core, device }: App, { latitude, longitude }: Reading): void {
  device.lastPosition = { latitude, longitude, LivePosition: false };
  device.lastPositionDate = core.getDate();
  core.settings.note(LAST_POSITION, JSON.stringify({ latitude, longitude }));
  core.settings.note(LAST_POSITION_DATE, device.lastPositionDate);
}

/** How long a watched reading may take, in milliseconds. */
const WATCH_TIMEOUT = 5_000;

/** Keeps each new fix until the answer is called. */
export const keepPositionFresh = (app: App): (() => void) | undefined =>
  app.platform.device.watchPosition?.((fix) => keepFix(app, fix), WATCH_TIMEOUT);

/** Lets a restarted app go on from where it was. Where that was on another day says nothing about the work of today. */
export function recallPosition({ core, device }: App): void {
  const date = core.getDateSetting(LAST_POSITION_DATE);
  const fix = core.getObjectSetting<GeoPoint>(LAST_POSITION);
  if (!fix || !date || toDateTolkaString(date) !== toDateTolkaString(core.getDate())) return;
  device.lastPosition = { ...fix, LivePosition: false };
  device.lastPositionDate = date;
}

/** The position for work that goes on in any case or, whatever is in the way, the last known one. */
export async function getPosition(app: App): Promise<Position> {
  const found = await findPosition(app);
  return found?.ok ? found.position : app.device.lastPosition;
}

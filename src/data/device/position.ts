/** Where the device is. Several screens may ask in a row: a fresh fix serves them all. */
import type { App } from '../../app.ts';
import { readPosition } from '../../platform/device/position.ts';
import type { Position } from './DeviceController.ts';

/** When each fix was taken, since 1970. */
const takenAt = new WeakMap<Position, number>();

/** Without a fresh fix, the last known position; 999 and 999 when there never was one. */
export async function getPosition({ core, device, tolka }: App): Promise<Position> {
  const now = core.getDate().getTime();
  const age = now - (takenAt.get(device.lastPosition) ?? 0);
  if (age < tolka.getSetting('GpsCacheReadPeriod', 30) * 1000) {
    return { ...device.lastPosition, LivePosition: true };
  }
  if (!device.checkHardwareFeaturesControl('location', 2)) return device.lastPosition;
  const fix = await core.busy('gps', readPosition);
  if (!fix) return device.lastPosition;
  device.lastPosition = { ...fix, LivePosition: false };
  takenAt.set(device.lastPosition, core.getDate().getTime());
  device.checkHardwareFeaturesControl('location', 1);
  return { ...fix, LivePosition: true };
}

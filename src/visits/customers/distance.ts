/** How far customers are from the salesman. */
import type { TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { getDistance } from '../../core/utils/distance.ts';
import type { Position } from '../../data/device/DeviceController.ts';
import { num } from '../../kit/number.ts';
import { readPosition } from '../../platform/device/position.ts';
import type { ListedCustomer } from './queries.ts';
import { distanceTexts } from './texts.ts';

/** Stands in both degrees where no position has been taken. */
const NOWHERE = 999;

/** The last known position, if there is one. */
export const lastPosition = ({ device }: App): Position | undefined =>
  device.lastPosition.latitude === NOWHERE ? undefined : device.lastPosition;

/** A new position. It may take its time, so the app stays usable meanwhile; nothing when the device does not know. */
export async function newPosition({ device }: App): Promise<Position | undefined> {
  const fix = await readPosition();
  if (fix) device.lastPosition = { ...fix, LivePosition: false };
  return fix && { ...fix, LivePosition: true };
}

export function measureDistances(customers: readonly ListedCustomer[], from: Position | undefined): void {
  for (const customer of customers) {
    const { Latitude, Longitude } = customer;
    const isKnown = from && Latitude !== null && Longitude !== null && Latitude !== NOWHERE;
    customer.Distance = isKnown ? getDistance(from.latitude, from.longitude, Latitude, Longitude) : null;
  }
}

/** "0.4 km" */
export const distance = ({ core, utils }: App, metres: number): TemplateResult =>
  num(utils.toFloatFormat(metres / 1000, 1), core.getText(distanceTexts.km));

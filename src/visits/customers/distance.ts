/** How far customers are from the salesman. */
import type { TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { getDistance } from '../../base/geoPoint.ts';
import type { Position } from '../../data/device/findPosition.ts';
import { isKnown } from '../../data/device/findPosition.ts';
import type { ListedCustomer } from './queries.ts';
import { distanceTexts } from './texts.ts';

/**
 * Writes into the rows themselves. The nearby filter and the order by distance read Distance, so
 * they have to run after this.
 */
export function measureDistances(customers: readonly ListedCustomer[], from: Position | undefined): void {
  for (const customer of customers) {
    const { Latitude, Longitude } = customer;
    // The null checks let a coordinate of 0 through to isKnown, which judges by the latitude
    // alone.
    const isPlaced = Latitude !== null && Longitude !== null && isKnown({ latitude: Latitude });
    // Null is written as well, so a distance measured earlier does not outlive the position it
    // came from.
    customer.Distance =
      from && isPlaced ? getDistance(from.latitude, from.longitude, Latitude, Longitude) : null;
  }
}

/** "350 m" or "1.4 km": no position is exact to the metre. */
export const distance = ({ core, utils }: App, metres: number): TemplateResult =>
  metres < 995
    ? utils.number(10 * Math.round(metres / 10), 0, core.getText(distanceTexts.m))
    : utils.number(metres / 1000, 1, core.getText(distanceTexts.km));

/** Whether the company's share of a location is due, or was measured. */
import type { App } from '../../app.ts';
import type { Location } from '../../data/tables/locations.ts';
import { type Duty, dutyOf } from './displays.ts';
import { TrackMode } from './shop.ts';

/** The value of `ShareOfShelfFrequencyRestriction` with which locations have a duty of their own to be measured. */
const BY_SHARING_MODE = 8;

/** Nothing where nobody asks for it. */
export function sharingDuty(
  { core, tolka }: App,
  { LocationSharingModeID, LocationSharingPercent, LocationTrackModeID }: Location,
): Duty | undefined {
  const CustomerID = core.getIntSetting('VisitCustomerID', 0);
  const isOwn =
    tolka.getCustomerSetting('ShareOfShelfFrequencyRestriction', CustomerID, 1) === BY_SHARING_MODE;
  const [must, optional, mode] = isOwn
    ? [2, 3, LocationSharingModeID]
    : [TrackMode.must, TrackMode.optional, LocationTrackModeID];
  return mode === must || mode === optional
    ? dutyOf(mode === must, LocationSharingPercent !== null)
    : undefined;
}

/**
 * What the company may demand at several steps of a salesman's day: that his last day is closed, and that he stands where the
 * step belongs.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { getDistance } from '../../base/geoPoint.ts';
import { isDayLeftOpen } from '../../core/product/endOfDay.ts';
import { getPosition, isKnown } from '../../data/device/findPosition.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Company } from '../../data/tables/owner.ts';
import type { Objection, SlowCheck } from '../../ui/asking/agree.ts';

// The last day is closed ----------------------------------------------------------------------------------------------

/**
 * True when the salesman must close his day first, which he has been told. Asked before a journey, and before and after a
 * visit.
 */
export async function mustEndDay(app: App): Promise<boolean> {
  if (!isDayLeftOpen(app)) return false;
  app.tolka.MustEndJourney = 1;
  await app.core.showMessage('MustDoEODSynch');
  return true;
}

// He is at the place --------------------------------------------------------------------------------------------------

/** The values of all settings that tie a step to its place. With others it may be taken anywhere. */
const MUST_BE_THERE = 2;
const THERE_OR_APPROVED = 3;

/** What all refusals of such a step have in common. One approval will do, however far off the salesman is. */
function placeRule(mode: number): Pick<Objection, 'approval' | 'covers'> | undefined {
  if (mode === THERE_OR_APPROVED) return { approval: 'BRKGPS', covers: {} };
  return mode === MUST_BE_THERE ? {} : undefined;
}

/** A journey starts at the company's branch, by the position that was taken when the start was asked for. */
export function atBranch({
  app: { device, tolka },
  company,
}: {
  app: App;
  company: Company | undefined;
}): Objection | undefined {
  const rule = placeRule(tolka.getSetting('StartJourneyGPSMode', 0));
  if (!rule) return undefined;
  const { lastPosition } = device;
  if (!isKnown(lastPosition)) return { message: 'positionUnknown', ...rule };
  const refusal = { message: 'notAtBranch', ...rule };
  if (!company?.BranchLatitude || !company.BranchLongitude) return refusal;
  const { latitude, longitude } = lastPosition;
  const metres = getDistance(latitude, longitude, company.BranchLatitude, company.BranchLongitude);
  return metres < tolka.getSetting('GpsErrorMargin', 0) ? undefined : refusal;
}

/** A visit opens and closes at the customer's, by a position that is taken now. */
export const atCustomer =
  (
    setting: 'CustomerVisitGpsMode' | 'CustomerExitGpsMode',
  ): SlowCheck<{ app: App; customer: Pick<Customer, 'CustomerID' | 'Latitude' | 'Longitude'> }> =>
  async ({ app, customer: { CustomerID, Latitude, Longitude } }) => {
    const { tolka } = app;
    const rule = placeRule(tolka.getCustomerSetting(setting, CustomerID, 0));
    // A customer whose place nobody has noted yet cannot be missed.
    if (!rule || !Latitude || !Longitude) return undefined;

    const position = await getPosition(app);
    if (!isKnown(position)) return { message: 'positionUnknown', ...rule };
    const metres = getDistance(position.latitude, position.longitude, Latitude, Longitude);
    if (metres <= tolka.getCustomerSetting('GpsErrorMargin', CustomerID, 0)) return undefined;
    return { message: 'tooFarFromCustomer', params: [Math.round(metres)], ...rule };
  };

/** The salesman must stand at the customer's when he opens a visit and when he closes it, where the company says so. */
import type { App } from '../../app.ts';
import { getDistance } from '../../base/geoPoint.ts';
import { getPosition, isKnown } from '../../data/device/findPosition.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { SlowCheck } from '../../ui/asking/agree.ts';
import { placeRule } from '../journey/placeRule.ts';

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

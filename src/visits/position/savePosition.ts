/** Saves a position that was corrected by hand. */
import './texts.ts';
import type { App } from '../../app.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import { insertPosition, moveCustomer } from './writePosition.ts';

type Placed = Pick<Customer, 'CustomerID' | 'Latitude' | 'Longitude'>;

interface Correction {
  /** Has the new position afterwards, where that is used at once. */
  customer: Placed;
  place: GeoPoint;
  /** Who allowed it, where that was needed. */
  approvals: Approvals;
  isUsedAtOnce: boolean;
  keepsEarlier: boolean;
}

/** Saves a position that was corrected by hand. True when it is durable; where not, the user knows why. */
export const savePosition = (app: App, correction: Correction): Promise<boolean> =>
  app.core.busy('updateCustomerLocation', async () => {
    const { customer, place, isUsedAtOnce, keepsEarlier } = correction;
    if (!(await writeCorrection(app, correction))) return false;
    if (isUsedAtOnce) Object.assign(customer, { Latitude: place.latitude, Longitude: place.longitude });
    app.core.onPanelChange('updateCustomerGps', { customerId: customer.CustomerID });
    if (!keepsEarlier) await app.sync.getUploadData();
    return true;
  });

function writeCorrection(app: App, correction: Correction): Promise<true | undefined> {
  const { customer, place, approvals, isUsedAtOnce, keepsEarlier } = correction;
  const { CustomerID, Latitude, Longitude } = customer;
  return app.tolka.saveDocument<true>(async (tx, save) => {
    await insertPosition(tx, CustomerID, place, { date: save.date, keepsEarlier });
    const from = [Latitude, Longitude] as const;
    const to = [place.latitude, place.longitude] as const;
    const { code } = approvals;
    await save.demand(app.action.onEditCustomerLocation(tx, code, CustomerID, ...from, ...to, save.date));
    await approvals.save(tx);
    if (isUsedAtOnce) await moveCustomer(tx, CustomerID, place);
    return true;
  });
}

/** The first visit to a customer whose place nobody has noted is the chance to do so. */
import type { App } from '../../app.ts';
import { type GeoPoint, isValidLocation } from '../../base/geoPoint.ts';
import { positionRule } from '../position/positionRules.ts';
import type { VisitedCustomer } from './CustomerController.ts';

/** Where the salesman is, if he says that it is the customer's place, and may note it. */
export async function askForPlace(app: App, customer: VisitedCustomer): Promise<GeoPoint | undefined> {
  const { core, device, tolka } = app;
  if (isValidLocation(customer.Latitude, customer.Longitude)) return undefined;
  const setting = tolka.getCustomerSetting('ChangeCustomerGpsLocation', customer.CustomerID, 1);
  const rule = positionRule(setting, customer);
  // What a supervisor or the company decides about is no question for the doorstep.
  if (!rule?.isUsedAtOnce || rule.needsApproval) return undefined;

  const found = await device.getPosition({ silent: true });
  if (!found?.ok || !found.position.LivePosition) return undefined;
  const { latitude, longitude } = found.position;
  return (await core.showConfirmMessage('noteCustomerPosition')) ? { latitude, longitude } : undefined;
}

/**
 * Where customers are: who may change their positions, and how everything that a salesman finds out about them is written, on
 * its way to the company.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { type GeoPoint, isValidLocation } from '../../base/geoPoint.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { CustomerLocation } from '../../data/tables/customerChanges.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { changedRecord, routeOf } from '../customer/newCustomers.ts';

// Who may change a position -------------------------------------------------------------------------------------------

/** What the company's setting `ChangeCustomerGpsLocation` lets a salesman do. */
export interface PositionRule {
  /** A supervisor has to allow it. */
  needsApproval?: true;
  /** A position that is known stays. */
  isFirstOnly?: true;
  /** The place that a map begins with before anybody has chosen one, 0 and 0, is refused. */
  needsPlace?: true;
  /** The device works with the new position at once; else the company decides about it first. */
  isUsedAtOnce?: true;
}

/** By the setting's value, where single customers are corrected. Other values are like 2. */
const RULES: Record<number, PositionRule | undefined> = {
  1: undefined,
  2: {},
  3: { isUsedAtOnce: true },
  4: { isUsedAtOnce: true, needsApproval: true },
  5: { isUsedAtOnce: true, needsPlace: true },
  6: { isUsedAtOnce: true, needsApproval: true },
  7: { isUsedAtOnce: true, needsPlace: true, isFirstOnly: true },
};

/** What holds for a customer; nothing where his position is not to be changed. */
export function positionRule(
  setting: number,
  { Latitude, Longitude }: Pick<Customer, 'Latitude' | 'Longitude'>,
): PositionRule | undefined {
  const rule = setting in RULES ? RULES[setting] : {};
  return rule?.isFirstOnly && isValidLocation(Latitude, Longitude) ? undefined : rule;
}

// How a new position is written ---------------------------------------------------------------------------------------

/**
 * Writes a position, which is known by its customer and its time. Earlier ones that he was given on this device go, unless
 * they are kept.
 */
export async function insertPosition(
  tx: Transaction,
  CustomerID: number,
  place: GeoPoint,
  { date, keepsEarlier = false }: { date: string; keepsEarlier?: boolean },
): Promise<void> {
  if (!keepsEarlier) await tx.deleteData({ bfruCustomerlocation: { CustomerID } });
  const row: CustomerLocation = {
    CustomerID,
    Latitude: place.latitude,
    Longitude: place.longitude,
    Speed: 0,
    Heading: 0,
    PositionDilutionOfPrecision: 0,
    HorizontalDilutionOfPrecision: 0,
    VerticalDilutionOfPrecision: 0,
    SatellitesInSolution: 0,
    SatellitesInView: 0,
    LocationStatus: 'N',
    LocationDate: date,
  };
  await tx.insertData({ bfruCustomerlocation: [row] });
}

/** Has the device work with this position from now on, until the company sends its own. */
export const moveCustomer = (
  tx: Transaction,
  CustomerID: number,
  { latitude, longitude }: GeoPoint,
): Promise<void> =>
  tx.updateData({
    bfrdCustomer: [{ pk: { CustomerID }, dt: { Longitude: longitude, Latitude: latitude } }],
  });

/**
 * Gives a customer another position in a transaction of the caller, who knows that this is allowed. The company gets his
 * whole record with it. The given record has the new position from then on.
 */
export async function updateCustomerLocation(
  { core }: App,
  tx: Transaction,
  customer: Customer,
  place: GeoPoint,
): Promise<void> {
  const { CustomerID } = customer;
  const date = toTolkaString(core.getDate());
  customer.Latitude = place.latitude;
  customer.Longitude = place.longitude;
  await insertPosition(tx, CustomerID, place, { date });
  const route = await routeOf(tx, CustomerID);
  await tx.deleteData({ bfruCustomerNew: { CustomerID } });
  // The second phone numbers are left to the company, unless it is to learn them from this device.
  const known = customer.IsConfirmed ? { CustomerTel2: '', CustomerMobile2: '' } : {};
  await tx.insertData({
    bfruCustomerNew: [{ ...changedRecord(customer, route, date), ...known }],
  });
  await moveCustomer(tx, CustomerID, place);
}

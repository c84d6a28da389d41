import type { App } from '../../app.ts';
import { diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Customer, LEFT_TO_PAY, type OutstandingInvoice } from '../../data/tables/customers.ts';
import type { Location } from '../../data/tables/locations.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import type { HHUser } from '../../data/tables/users.ts';
import { VISIT_CUSTOMER } from '../action/ActivityLog.ts';

const CUSTOMER = sql<Customer, [customerId: number]>`SELECT * FROM bfrdCustomer WHERE CustomerID = ?`;
const BY_BARCODE = sql<
  Customer,
  [code: string]
>`SELECT * FROM bfrdCustomer WHERE CustomerBarcode = ? ORDER BY Id`;
const IS_INACTIVE = sql<{ CustomerID: number }, [customerId: number]>`
  SELECT CustomerID FROM bfrdCustomerInactive WHERE CustomerID = ?`;

/** What the start of a visit asks of a customer: lists read no more than they show. */
type Visited =
  'CustomerID' | 'Latitude' | 'Longitude' | 'InTodayRoute' | 'IsVisited' | 'IsConfirmed' | 'IsStandby';

/** A customer about to be visited, with how it came to that. */
export interface VisitedCustomer extends Pick<Customer, Visited> {
  /** The access card that authorised the visit, if one was needed. */
  acCode?: string | null;
  isBarcode?: boolean;
  isNew?: boolean;
}

export const getCustomer = (tx: Transaction, customerId: number) => tx.getRecord(CUSTOMER, customerId);

export const customerWithBarcode = (tx: Transaction, code: string) => tx.getRecord(BY_BARCODE, code);

type CustomerNames = Pick<Customer, `CustomerDescLan${1 | 2 | 3 | 4}`>;
const NAMES = sql<CustomerNames, [customerId: number]>`
  SELECT CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4 FROM bfrdCustomer WHERE CustomerID = ?1
  UNION ALL
  SELECT CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4
  FROM bfrdCustomerInactive WHERE CustomerID = ?1`;

export const getCustomerNames = (tx: Transaction, customerId: number) => tx.getRecord(NAMES, customerId);

export async function getActiveCustomer(tx: Transaction, customerId: number): Promise<Customer | undefined> {
  return (await tx.getRecord(IS_INACTIVE, customerId)) ? undefined : getCustomer(tx, customerId);
}

// Before a visit ------------------------------------------------------------------------------------------------------

const VISITS_SINCE = sql<{ Visits: number }, [action: number, customerId: string, from: string]>`
  SELECT COUNT(*) AS Visits FROM bfruHHUserLog
  WHERE HHActionID = ? AND HHLogCustomCharField1 = ? AND HHLogDate >= ?`;
const TODAYS_ROUTE = sql<{ CustomerID: number; IsVisited: number }>`
  SELECT CustomerID, IsVisited FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence, Id`;

/** How often a customer was visited. Downloads leave the visits of the month in the activity log. */
export const visitsSince = async (tx: Transaction, customerId: number, from: Date): Promise<number> =>
  (await tx.getRecord(VISITS_SINCE, VISIT_CUSTOMER, String(customerId), toTolkaString(from)))?.Visits ?? 0;

/** The places between the next customer of today's route and this one; -1 for a customer who is not on it. */
export async function routeGap(tx: Transaction, customerId: number): Promise<number> {
  const route = await tx.getData(TODAYS_ROUTE);
  const place = route.findIndex(({ CustomerID }) => CustomerID === customerId);
  const next = route.findIndex(({ IsVisited }) => IsVisited === 0);
  return place === -1 ? -1 : Math.abs(place - Math.max(0, next));
}

/** Notes that the visit begins now, which is what all work in it is measured by. */
export const markVisited = (tx: Transaction, customerId: number, now: Date) =>
  tx.updateData({
    bfrdCustomer: [
      { pk: { CustomerID: customerId }, dt: { IsVisited: 1, _LastVisitDate: toTolkaString(now) } },
    ],
  });

/** Who began a visit or journey, with his names where he still works here. */
export type Colleague = Pick<HHUser, 'HHUserID' | `HHUserDescLan${1 | 2 | 3 | 4}`>;
const BEGINNER = sql<Colleague, [action: number, serial: number]>`
  SELECT l.HHUserID, u.HHUserDescLan1, u.HHUserDescLan2, u.HHUserDescLan3, u.HHUserDescLan4
  FROM bfruHHUserLog l LEFT JOIN bfrdHHUser u ON u.HHUserID = l.HHUserID
  WHERE l.HHActionID = ? AND l.HHLogSerial = ? ORDER BY l.Id DESC`;

export const beginnerOf = (tx: Transaction, action: number, serial: number) =>
  tx.getRecord(BEGINNER, action, serial);

// Before the end of a visit -------------------------------------------------------------------------------------------

export type LocationState = Pick<
  Location,
  'LocationTrackModeID' | 'LocationSharingModeID' | 'LocationSharingPercent'
> & { HasItems: number };
const LOCATIONS = sql<LocationState, [customerId: number]>`
  SELECT LocationTrackModeID, LocationSharingModeID, LocationSharingPercent,
    EXISTS (SELECT 1 FROM bfrdLocationItem i WHERE i.LocationID = l.LocationID) AS HasItems
  FROM bfrdLocation l WHERE CustomerID = ? AND LocationRecordStatusID IS NOT 'D'`;
const FIXTURES = sql<{ Fixtures: number }, [customerId: number]>`
  SELECT COUNT(*) AS Fixtures FROM bfrdCustomerFixture WHERE CustomerID = ? AND coalesce(_FixtureCheckAvailableQty, 0) >= 0`;

const COLLECTIONS = sql<{ Collections: number }, [visit: number]>`
  SELECT COUNT(*) AS Collections FROM bfruReceiptHeader WHERE HHLogVisitNo = ?`;

export const customerLocations = (tx: Transaction, customerId: number) => tx.getData(LOCATIONS, customerId);
export const fixtureCount = async (tx: Transaction, customerId: number): Promise<number> =>
  (await tx.getRecord(FIXTURES, customerId))?.Fixtures ?? 0;
export const collectionsOf = async (tx: Transaction, visit: number): Promise<number> =>
  (await tx.getRecord(COLLECTIONS, visit))?.Collections ?? 0;

// What a customer owes ------------------------------------------------------------------------------------------------

/** Invoices with what is left to pay. */
const OUTSTANDING = `
  SELECT * FROM (
    SELECT *, ${LEFT_TO_PAY} AS RemainingVal
    FROM bfrdInvoiceAging WHERE CustomerID = ?
  ) WHERE RemainingVal > 0`;

const OUTSTANDING_INVOICES = sql<OutstandingInvoice, [customerId: number]>`
  ${OUTSTANDING} ORDER BY InvoiceDueDate, Id`;
const CREDIT_DUE = sql<{ Due: number | null }, [customerId: number, now: string]>`
  SELECT SUM(RemainingVal) AS Due FROM (${OUTSTANDING}) WHERE InvoiceDueDate <= ?`;

export const getCustomerOutstandingInvoice = (tx: Transaction, customerId: number) =>
  tx.getData(OUTSTANDING_INVOICES, customerId);
export const creditDue = async (tx: Transaction, customerId: number, now: Date): Promise<number | null> =>
  (await tx.getRecord(CREDIT_DUE, customerId, toTolkaString(now)))?.Due ?? null;

// Locations -----------------------------------------------------------------------------------------------------------

type Rotation = Pick<Location, 'LocationRotationPeriodInDays' | 'LocationLastRotationDate'>;
const ROTATIONS = sql<Rotation, [customerId: number]>`
  SELECT LocationRotationPeriodInDays, LocationLastRotationDate FROM bfrdLocation
  WHERE CustomerID = ? AND LocationRecordStatusID IS NOT 'D'`;

/**
 * Whether goods at one of the customer's locations should have been turned round by now, so that the oldest are sold first.
 * Some locations have a period of their own for it.
 */
export async function isRotationDue(
  { core, tolka }: App,
  tx: Transaction,
  customerId: number,
): Promise<boolean> {
  const usualPeriod = tolka.getSetting('DefLocRotationPeriod', 0);
  return (await tx.getData(ROTATIONS, customerId)).some((location) => {
    const last = toTolkaDate(location.LocationLastRotationDate);
    return !last || diffDays(core.getDate(), last) > (location.LocationRotationPeriodInDays ?? usualPeriod);
  });
}

// Technicians ---------------------------------------------------------------------------------------------------------

const TECHNICIANS = sql<CustomerUser, [customerId: number]>`
  SELECT ReferenceUserID, CustomerID, NoOfRedeemedCoupons FROM bfrdCustomerUser WHERE CustomerID = ? ORDER BY Id`;
const REDEMPTION = sql<{ CouponRedeemNumber: string }, [visitNo: number]>`
  SELECT CouponRedeemNumber FROM bfruCouponRedeemHeader WHERE HHLogVisitNo = ? AND CouponRedeemStatusID = 'A' LIMIT 1`;
const ALL_TECHNICIANS = sql<{ ReferenceUserID: string }>`
  SELECT ReferenceUserID FROM bfrdCustomerUser ORDER BY Id`;

export const getTechnicians = (tx: Transaction, customerId: number) => tx.getData(TECHNICIANS, customerId);
export const hasRedeemed = async (tx: Transaction, visitNo: number): Promise<boolean> =>
  (await tx.getRecord(REDEMPTION, visitNo)) !== undefined;
export const allTechnicians = (tx: Transaction) => tx.getData(ALL_TECHNICIANS);

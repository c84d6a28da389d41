/**
 * The end of online sessions, where a company holds one for each visit so that a customer is served by one salesman at a time.
 * They open with the visit.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { isKnown } from '../data/device/findPosition.ts';
import { sql } from '../data/sql.ts';
import { postRequest } from '../data/sync/companyService.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { CustomerCloseSession } from '../data/tables/visits.ts';

/** The value of `CustomerSessionMode` with which a company keeps no sessions. */
const NO_SESSION = 1;

export interface ClosedSession {
  /** Null for every customer's. */
  CustomerID: number | null;
  /** Why: 1 at the end of a visit, 2 at the end of a journey, 3 at the start of one. */
  SessionCloseModeID: number;
}

/** Ends one. It is noted before the company is told, who may not be reached, or only after the app was killed. */
export async function closeCustomerSession(app: App, session: ClosedSession): Promise<void> {
  const { core, data, device, sales, sync, tolka } = app;
  if (tolka.getSetting('CustomerSessionMode', NO_SESSION) === NO_SESSION) return;
  const { lastPosition } = device;
  const { longitude, latitude } = isKnown(lastPosition) ? lastPosition : { longitude: null, latitude: null };
  const row = {
    CloseSessionID: crypto.randomUUID(),
    SessionEndDate: toTolkaString(core.getDate()),
    CloseSessionLongitude: longitude,
    CloseSessionLatitude: latitude,
    ...session,
  };
  await data.transaction((tx) => tx.insertData({ bfruCustomerCloseSession: [row] }));
  if ((await sync.connect({ silent: true })).ok) await sales.sendWaitingClosings();
}

/** Ends that the company has not confirmed. One in a batch of the upload counts as well: what could not be sent may lie there for long. */
const WAITING = sql<CustomerCloseSession>`
  SELECT * FROM bfruCustomerCloseSession WHERE _IsUploaded <> 1 AND ${isOwn()} ORDER BY Id`;

/** What the company has not heard of would keep the next visit out. It can be reached by now. */
export async function sendWaitingClosings(app: App): Promise<void> {
  for (const closing of await app.data.transaction((tx) => tx.getData(WAITING))) {
    if (!(await tell(app, closing))) return;
    const { CloseSessionID } = closing;
    await app.data.transaction((tx) => tx.deleteData({ bfruCustomerCloseSession: { CloseSessionID } }));
  }
}

async function tell(
  app: App,
  { CloseSessionLatitude, CloseSessionLongitude, CustomerID, SessionCloseModeID }: CustomerCloseSession,
): Promise<boolean> {
  const fields = {
    CustomerID,
    SessionStatusID: 'C',
    SessionCloseModeID,
    CloseSessionLongitude,
    CloseSessionLatitude,
  };
  const standard = ['OwnerID', 'CompanyID', 'dbVersion'] as const;
  return (await postRequest(app, 'CloseCustomerSession', fields, { standard })).ok;
}

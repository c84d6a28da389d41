/** What must hold before a visit opens, in this order. A new demand is one more function in the list. */
import type { App } from '../../app.ts';
import { getDateMonth } from '../../base/dates.ts';
import type { AnyCheck, Check, Objection } from '../../ui/asking/agree.ts';
import { atCustomer } from './atCustomer.ts';
import type { VisitedCustomer } from './CustomerController.ts';
import { routeGap, visitsSince } from './queries.ts';

/** What the checks look at. */
export interface VisitFacts {
  app: App;
  customer: VisitedCustomer;
  visitsThisMonth: number;
  /** How many places of today's route lie between the next customer and this one; -1 beside the route. */
  routeGap: number;
}

export function readVisitFacts(app: App, customer: VisitedCustomer): Promise<VisitFacts> {
  const month = getDateMonth(app.core.getDate());
  return app.data.transaction(async (tx) => ({
    app,
    customer,
    visitsThisMonth: await visitsSince(tx, customer.CustomerID, month),
    routeGap: await routeGap(tx, customer.CustomerID),
  }));
}

/** At the counter, each sign-in visits the one customer anew. */
export const noOpenVisit = ({ app: { core, tolka } }: Pick<VisitFacts, 'app'>): Objection | undefined =>
  core.getIntSetting('VisitCustomerID', 0) === 0 || tolka.isOwnerType(tolka.POS)
    ? undefined
    : { message: 'visitAlreadyOpen' };

const visitsLeftThisMonth: Check<VisitFacts> = ({ app: { tolka }, visitsThisMonth }) => {
  const limit = tolka.getSetting('MaxNumberOfVisitsPerMonth', 0);
  if (limit === 0 || visitsThisMonth < limit) return undefined;
  return { message: 'tooManyVisits', params: [limit], approval: 'EXDMAXVISITS' };
};

/** Who was visited today or is not on the route may be visited at any time. */
const orderOfRoute: Check<VisitFacts> = ({ app: { tolka }, customer, routeGap }) => {
  const tolerance = tolka.getSetting<number>('CustomerSequenceTolerance');
  if (tolerance === undefined || customer.IsVisited || routeGap <= tolerance) return undefined;
  return { message: 'notNextOnRoute', params: [routeGap], approval: 'BRKVISITSEQ' };
};

export const visitChecks: readonly AnyCheck<VisitFacts>[] = [
  noOpenVisit,
  visitsLeftThisMonth,
  orderOfRoute,
  atCustomer('CustomerVisitGpsMode'),
];

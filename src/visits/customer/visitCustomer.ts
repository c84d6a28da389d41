/**
 * From the tap on a customer to the open visit. Every screen on which he can be chosen begins with `mayWork` and
 * `startVisit`. Then follow what the company wants synchronised, what must hold, its online session, and one transaction with
 * the visit, its row in the activity log and the new level of the menu.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { getDateMonth } from '../../base/dates.ts';
import { type GeoPoint, isValidLocation } from '../../base/geoPoint.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { customerCodeOf } from '../../core/utils/typedTexts.ts';
import { getPosition, isKnown } from '../../data/device/findPosition.ts';
import { postRequest } from '../../data/sync/companyService.ts';
import { MUST_STOP } from '../../data/sync/schedule.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { type AnyCheck, agree, type Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { atCustomer, mustEndDay } from '../journey/journeyRules.ts';
import { positionRule } from '../position/customerPosition.ts';
import { countVisit } from './dashboard.ts';
import {
  customerWithBarcode,
  getActiveCustomer,
  getCustomer,
  markVisited,
  routeGap,
  type VisitedCustomer,
  visitsSince,
} from './queries.ts';
import { showVisitNotices } from './visitNotices.ts';

/** Whether the device has the right date, and no earlier day was left open. Where not, the user knows. */
export async function mayWork({ app, tolka }: ScreenController): Promise<boolean> {
  return (await tolka.checkChangeDate()) && !(await mustEndDay(app));
}

/** Has the visit opened. The screen on which the customer was chosen makes room for it. */
export async function startVisit(
  screen: ScreenController,
  customer: VisitedCustomer,
  approvals?: Approvals,
): Promise<void> {
  if (await visitFrom(screen, customer, approvals)) screen.core.removePanel(screen);
}

/** Nothing is worked on there: they make room for a visit. */
const LISTS: readonly string[] = ['customerlist', 'exception'];

/** The same, and the screen stays open. */
async function visitFrom(
  screen: ScreenController,
  customer: VisitedCustomer,
  approvals?: Approvals,
): Promise<true | undefined> {
  const { core, menu, tolka } = screen;
  if (menu.menuLevel !== JourneyLevel.Travelling) return undefined;
  const others = core.panels.slice(1).filter((one) => one !== screen);
  // Something is still being worked on.
  if (others.some(({ type }) => !LISTS.includes(type))) {
    await core.showMessage('closeOpenPanel');
    return undefined;
  }
  // A supervisor who has gone on to another screen in the meantime stays there.
  if (tolka.isOwnerType(tolka.SV_SERVAY) && core.activePanel !== screen) return undefined;
  if (!(await screen.customer.visitCustomer(customer, approvals))) return undefined;
  for (const list of others) core.removePanel(list);
  return true;
}

/** Visits the customer that something is about, such as a task. */
export async function visitCustomerOf(
  screen: ScreenController,
  customerId: number,
): Promise<true | undefined> {
  if (!(await mayWork(screen))) return undefined;
  const customer = await findCustomerOf(screen.app, customerId);
  return customer && visitFrom(screen, customer);
}

/** Nothing where he cannot be visited, which the user has been told. */
export async function findCustomerOf({ core, data }: App, customerId: number): Promise<Customer | undefined> {
  const customer = await data.transaction((tx) => getActiveCustomer(tx, customerId));
  if (!customer) await core.showMessage('cannotVisit');
  return customer;
}

/** Opens the visit. True once it is open; nothing when it does not open, which the user has been told. */
export async function visitCustomer(
  app: App,
  customer: VisitedCustomer,
  approvals = new Approvals(app),
): Promise<true | undefined> {
  if (app.tolka.isOwnerType(app.tolka.POS)) return visitPosCustomer(app, customer);

  if (!(await syncBeforeVisit(app, customer))) return undefined;
  if (!(await agree(visitChecks, await readVisitFacts(app, customer), new UserAsker(app, approvals))))
    return undefined;
  if (!(await openCustomerSession(app, customer))) return undefined;
  const place = await askForPlace(app, customer);
  if (!(await openVisit(app, customer, approvals, place))) return undefined;
  if (place) await app.sync.getUploadData();

  // The visit is open: who started it closes his screen while the notices are read.
  app.core.run(() => showVisitNotices(app, customer));
  return true;
}

/** At the counter one customer stands for everyone. He is visited from the sign-in on. */
async function visitPosCustomer(app: App, customer: VisitedCustomer): Promise<true | undefined> {
  const { core, data, tolka } = app;
  const customerId = tolka.getSetting('POSCustomerID', 0);
  const posCustomer = await data.transaction((tx) => getActiveCustomer(tx, customerId));
  if (posCustomer) return openVisit(app, { ...customer, ...posCustomer });
  if (await core.showConfirmMessage('posDefinitionError', [], { dataSync: true, yes: false })) {
    await core.addPanelModal('core-synchronization');
  }
  return undefined;
}

/** Visits the customer whose code was scanned at his door. */
export async function visitByBarcode(app: App, scan: string): Promise<void> {
  const { core, data, tolka } = app;
  if (!(await tolka.checkChangeDate()) || (await mustEndDay(app))) return;
  const code = customerCodeOf(app, scan);
  const customer = code && (await data.transaction((tx) => customerWithBarcode(tx, code)));
  if (!customer) return core.showMessage('CustomerNotFound');
  await app.customer.visitCustomer({ ...customer, isBarcode: true });
}

// What the company wants synchronised ---------------------------------------------------------------------------------

const SYNC_EVENTS = ['CUSTOMERVISIT', 'FSCREAGONCUSTVIS', 'EXCHGRATCUSTVIS'];

/** True when the visit may go on. The company does not know a new customer yet, so it has nothing to say about him. */
async function syncBeforeVisit({ sync }: App, customer: VisitedCustomer): Promise<boolean> {
  if (customer.IsConfirmed === 0) return true;
  for (const event of SYNC_EVENTS) {
    const answer = await sync.checkSyncEvent(event, customer);
    if (!answer.ok && answer.mode === MUST_STOP) return false;
  }
  return true;
}

// What must hold ------------------------------------------------------------------------------------------------------

/** What the checks of a visit look at. */
interface VisitFacts {
  app: App;
  customer: VisitedCustomer;
  visitsThisMonth: number;
  /** How many places of today's route lie between the next customer and this one; -1 beside the route. */
  routeGap: number;
}

const visitChecks: readonly AnyCheck<VisitFacts>[] = [
  noOpenVisit,
  visitsLeftThisMonth,
  orderOfRoute,
  atCustomer('CustomerVisitGpsMode'),
];

function readVisitFacts(app: App, customer: VisitedCustomer): Promise<VisitFacts> {
  const month = getDateMonth(app.core.getDate());
  return app.data.transaction(async (tx) => ({
    app,
    customer,
    visitsThisMonth: await visitsSince(tx, customer.CustomerID, month),
    routeGap: await routeGap(tx, customer.CustomerID),
  }));
}

/** One visit is open at a time. At the counter, each sign-in visits the one customer anew. */
function noOpenVisit({ app: { core, tolka } }: Pick<VisitFacts, 'app'>): Objection | undefined {
  const isOpen = core.getIntSetting('VisitCustomerID', 0) !== 0;
  return isOpen && !tolka.isOwnerType(tolka.POS) ? { message: 'visitAlreadyOpen' } : undefined;
}

function visitsLeftThisMonth({ app: { tolka }, visitsThisMonth }: VisitFacts): Objection | undefined {
  const limit = tolka.getSetting('MaxNumberOfVisitsPerMonth', 0);
  if (limit === 0 || visitsThisMonth < limit) return undefined;
  return { message: 'tooManyVisits', params: [limit], approval: 'EXDMAXVISITS' };
}

/** The route is followed in its order. Who was visited today or is not on it may be visited at any time. */
function orderOfRoute({ app: { tolka }, customer, routeGap }: VisitFacts): Objection | undefined {
  const tolerance = tolka.getSetting<number>('CustomerSequenceTolerance');
  if (tolerance === undefined || customer.IsVisited || routeGap <= tolerance) return undefined;
  return { message: 'notNextOnRoute', params: [routeGap], approval: 'BRKVISITSEQ' };
}

// The online session --------------------------------------------------------------------------------------------------

/** Values of `CustomerSessionMode`. A company that keeps sessions has a customer served by one salesman at a time. */
const NO_SESSION = 1;
const ONLINE_ONLY = [4, 7];

templates({
  ActiveSessionMessage: (box: NewMessageBoxController) => question(box, ['cancel', 'button1']),
  InvalidConnectionMessage: (box: NewMessageBoxController<{ CanWorkOffline: 0 | 1 }>) =>
    question(box, box.LabelData.CanWorkOffline ? ['cancel', 'button2', 'button1'] : ['cancel', 'button1']),
});

/** True when the visit may go on: with its session, without one where none is kept, or as the user decides. */
async function openCustomerSession(app: App, { CustomerID }: VisitedCustomer): Promise<boolean> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('CustomerSessionMode', NO_SESSION);
  if (mode === NO_SESSION) return true;
  // The company wants to know where the session opens.
  await getPosition(app);

  for (;;) {
    const answer = await requestSession(app, CustomerID, mode);
    if (answer === 'open') return true;
    if (answer === 'diverted') return false;
    const asked = await core.showNewMessageBox({
      tplMessage: answer === 'taken' ? 'ActiveSessionMessage' : 'InvalidConnectionMessage',
      LabelData: { CanWorkOffline: ONLINE_ONLY.includes(mode) ? 0 : 1 },
    });
    if (asked?.key === 'button2') return true;
    if (asked?.key !== 'button1') return false;
  }
}

async function requestSession(
  app: App,
  CustomerID: number,
  CustomerSessionMode: number,
): Promise<'open' | 'taken' | 'diverted' | 'failed'> {
  const { core, device, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return connected.reason === 'diverted' ? 'diverted' : 'failed';
  await app.sales.sendWaitingClosings();

  const { lastPosition } = device;
  const { longitude, latitude } = isKnown(lastPosition) ? lastPosition : { longitude: null, latitude: null };
  const fields = {
    HHUserID: core.getIntSetting('HHUserID', 0),
    CustomerID,
    SessionID: crypto.randomUUID(),
    SessionStatusID: 'O',
    CustomerSessionMode,
    OpenSessionLongitude: longitude,
    OpenSessionLatitude: latitude,
    CloseSessionLongitude: longitude,
    CloseSessionLatitude: latitude,
  };
  const answer = await postRequest(app, 'OpenCustomerSession', fields, {
    standard: ['OwnerID', 'CompanyID', 'dbVersion'],
  });
  if (!answer.ok) return 'failed';
  return answer.text === 'There is an open session' ? 'taken' : 'open';
}

// The visit -----------------------------------------------------------------------------------------------------------

/**
 * The first visit to a customer whose position nobody has noted is the chance to do so. Answers where the salesman is, if he
 * says that it is the customer's place, and may note it.
 */
async function askForPlace(app: App, customer: VisitedCustomer): Promise<GeoPoint | undefined> {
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

async function openVisit(
  app: App,
  customer: VisitedCustomer,
  approvals = new Approvals(app),
  place?: GeoPoint,
): Promise<true | undefined> {
  const { action, core, data, menu } = app;
  const opened = await data.transaction(async (tx) => {
    // A scan may have opened another visit in the meantime.
    const refusal = noOpenVisit({ app });
    if (refusal) return { ok: false as const, ...refusal };
    const acCode = customer.acCode ?? approvals.code;
    const logged = await action.onVisitCustomer(tx, { ...customer, acCode });
    if (!logged.ok) return logged;
    await approvals.save(tx);
    const record = place && (await getCustomer(tx, customer.CustomerID));
    if (record) await app.customer.updateCustomerLocation(tx, record, place);
    await markVisited(tx, customer.CustomerID, core.getDate());
    await countVisit(tx, customer);
    tx.setSetting('menuLevel', JourneyLevel.Customer);
    tx.setSetting('_LastPreActivitySurveyDate', null);
    return logged;
  });
  if (!opened.ok) {
    await core.showMessage(opened.message);
    return undefined;
  }
  await menu.setMenu(JourneyLevel.Customer);
  return true;
}

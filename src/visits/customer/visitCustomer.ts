/**
 * From the tap on a customer to the open visit: what the company wants synchronised, what must hold, and then one
 * transaction with the visit, its row in the activity log and the new level of the menu.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { MUST_STOP } from '../../data/sync/schedule.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { countVisit } from '../dashboard/dashboard.ts';
import type { VisitedCustomer } from './CustomerController.ts';
import { openCustomerSession } from './customerSession.ts';
import { showVisitNotices } from './notices.ts';
import { askForPlace } from './placeOfVisit.ts';
import { getActiveCustomer, getCustomer, markVisited } from './queries.ts';
import { noOpenVisit, readVisitFacts, visitChecks } from './visitChecks.ts';

/** True once the visit is open; nothing when it does not open, which the user has been told. */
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

const SYNC_EVENTS = ['CUSTOMERVISIT', 'FSCREAGONCUSTVIS', 'EXCHGRATCUSTVIS'];

/** The company does not know a new customer yet, so it has nothing to say about him. */
async function syncBeforeVisit({ sync }: App, customer: VisitedCustomer): Promise<boolean> {
  if (customer.IsConfirmed === 0) return true;
  for (const event of SYNC_EVENTS) {
    const answer = await sync.checkSyncEvent(event, customer);
    if (!answer.ok && answer.mode === MUST_STOP) return false;
  }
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

/**
 * From the wish to leave to the closed visit: the work that is still due, the company's question, and then one
 * transaction that closes the visit and takes the menu back to the road.
 */
import type { App } from '../../app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { PictureData } from '../../data/tables/visits.ts';
import { mustEndDay } from '../journey/endOfDayRule.ts';
import { meetAll } from '../checks.ts';
import { closedSession } from './customerSession.ts';
import { exitChecks, readExitFacts } from './exitChecks.ts';
import { askExitQuestion } from './exitQuestion.ts';
import { collectionsOf } from './queries.ts';

/** True once the visit is closed; nothing when it stays open, which the user has been told. */
export async function exitCustomer(app: App, byBarcode: boolean): Promise<boolean | undefined> {
  if (await hasPendingRequests(app)) return undefined;
  const customerId = app.core.getIntSetting('VisitCustomerID', 0);
  const facts = await readExitFacts(app, customerId);
  if (facts && !(await meetAll(exitChecks, facts))) return undefined;
  const pictures = await askExitQuestion(app, customerId);
  if (!pictures) return undefined;

  const closed = await closeVisit(app, byBarcode, pictures);
  if (!closed) return undefined;
  await syncAfterVisit(app, closed.collections, facts?.customer);
  if (!(await mustEndDay(app))) await app.core.getViewController('tolka-home')?.refreshHome?.();
  return true;
}

/** Coupons that technicians have handed in must be redeemed while the salesman is there. */
async function hasPendingRequests({ core }: App): Promise<boolean> {
  if (['', '[]'].includes(core.getSetting('pendingFoilRequest', '').trim())) return false;
  await core.showMessage('havePendingRequest');
  await core.addPanel('foil-redemption');
  return true;
}

async function closeVisit(
  app: App,
  byBarcode: boolean,
  pictures: PictureData[],
): Promise<{ collections: number } | undefined> {
  const { action, core, data, menu } = app;
  const closed = await data.transaction(async (tx) => {
    // Another tap may have closed it while the user was asked.
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    if (customerId === 0) return undefined;
    const collections = await collectionsOf(tx, core.getIntSetting('LogVisitID', 0));
    const logged = await action.onExitCustomer(tx, byBarcode);
    if (!logged.ok) return logged;
    await tx.insertData({
      bfruPicturesData: pictures,
      bfruCustomerCloseSession: closedSession(app, customerId),
    });
    tx.setSetting('menuLevel', JourneyLevel.Travelling);
    return { ok: true as const, collections };
  });
  if (!closed?.ok) {
    if (closed) await core.showMessage(closed.message);
    return undefined;
  }
  await menu.setMenu(JourneyLevel.Travelling, { hideMask: true, ignorePosition: true });
  return closed;
}

const SYNC_EVENTS = ['CUSTOMEREXIT', 'CUSTOMEREXITIMG', 'FSCREAGIONCUSTEXI'];
const SYNC_EVENTS_AFTER_COLLECTION = ['FSCUSTOMCOLECTION', 'UPLDCUSTOMCOLCTION'];

/** The visit is closed whatever they answer. */
async function syncAfterVisit({ sync }: App, collections: number, customer?: object): Promise<void> {
  const events = collections > 0 ? [...SYNC_EVENTS, ...SYNC_EVENTS_AFTER_COLLECTION] : SYNC_EVENTS;
  for (const event of events) await sync.checkSyncEvent(event, customer);
}

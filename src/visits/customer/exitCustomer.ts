/**
 * From the wish to leave to the closed visit: the work that is still due, the company's question, and then one
 * transaction that closes the visit and takes the menu back to the road.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { hasPendingRequests, showPendingRequests } from '../../data/sync/connect.ts';
import type { PictureData } from '../../data/tables/visits.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { mustEndDay } from '../journey/endOfDayRule.ts';
import { getColleague } from './colleague.ts';
import { exitChecks, readExitFacts } from './exitChecks.ts';
import { askExitQuestion } from './exitQuestion.ts';
import { collectionsOf } from './queries.ts';
import { settleRejectedInvoices } from './rejectedInvoices.ts';

/** Why an online session ends: its visit did. */
const VISIT_ENDED = 1;

/** True once the visit is closed; nothing when it stays open, which the user has been told. */
export async function exitCustomer(app: App, byBarcode: boolean): Promise<true | undefined> {
  const { core, sales } = app;
  if (hasPendingRequests(app)) {
    await showPendingRequests(app);
    return undefined;
  }
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const facts = await readExitFacts(app, customerId);
  // Who closes the visit of a colleague need not stand there, nor do what was due.
  const isOwn = !(await getColleague(app, 'LogVisitID'));
  const approvals = new Approvals(app);
  if (facts && isOwn && !(await agree(exitChecks, facts, new UserAsker(app, approvals)))) return undefined;
  const pictures = isOwn ? await askExitQuestion(app, customerId) : [];
  if (!pictures) return undefined;
  await settleRejectedInvoices(app, customerId);

  const closed = await closeVisit(app, { byBarcode, approvals, pictures });
  if (!closed) return undefined;
  // The salesman need not wait until the company has heard of it.
  core.run(() => sales.closeCustomerSession({ CustomerID: customerId, SessionCloseModeID: VISIT_ENDED }));
  await syncAfterVisit(app, closed.collections, facts?.customer);
  if (!(await mustEndDay(app))) await core.getViewController('tolka-home')?.refreshHome?.();
  return true;
}

interface Exit {
  byBarcode: boolean;
  approvals: Approvals;
  pictures: PictureData[];
}

async function closeVisit(
  app: App,
  { byBarcode, approvals, pictures }: Exit,
): Promise<{ collections: number } | undefined> {
  const { action, core, data, menu } = app;
  const closed = await data.transaction(async (tx) => {
    // Another tap may have closed it while the user was asked.
    if (core.getIntSetting('VisitCustomerID', 0) === 0) return undefined;
    const collections = await collectionsOf(tx, core.getIntSetting('LogVisitID', 0));
    const logged = await action.onExitCustomer(tx, byBarcode);
    if (!logged.ok) return logged;
    await approvals.save(tx);
    await tx.insertData({ bfruPicturesData: pictures });
    // The visit ends last: the rows above still name it as theirs.
    tx.setSetting('LogVisitID', 0);
    tx.setSetting('VisitCustomerID', 0);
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

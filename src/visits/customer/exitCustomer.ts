/**
 * From the wish to leave to the closed visit: the work that is still due, the company's question, rejected e-invoices, and
 * then one transaction that closes the visit and takes the menu back to the road.
 */
import './texts.ts';
import { html, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { pictureEntry } from '../../core/messages/questionEntries.ts';
import { hasPendingRequests, showPendingRequests } from '../../data/sync/connect.ts';
import type { PictureData } from '../../data/tables/visits.ts';
import { tabs } from '../../kit/parts.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { mustEndDay } from '../journey/journeyRules.ts';
import { getColleague } from './colleague.ts';
import { exitChecks, readExitFacts } from './exitChecks.ts';
import { collectionsOf } from './queries.ts';

/** Why an online session ends: its visit did. */
const VISIT_ENDED = 1;

/** Closes the open visit. True once it is closed; nothing when it stays open, which the user has been told. */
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

// The company's question ----------------------------------------------------------------------------------------------

/** Values of `DisplayQuestionAtCustomerExit`: which of the two answers need a picture. Without one of them nothing is asked. */
const PICTURE_FOR_FIRST = 1;
const NO_PICTURE = 2;
const PICTURE_FOR_BOTH = 3;
const ASKED = [PICTURE_FOR_FIRST, NO_PICTURE, PICTURE_FOR_BOTH];

/** The kind under which the company gets these pictures. */
const EXIT_PICTURE = 7;

templates({
  ExitCustomerMessage: (box: NewMessageBoxController) => question(box, ['cancel', 'ok'], [], exitEntry(box)),
});

function exitEntry(box: NewMessageBoxController): TemplateResult {
  const { button1Active } = box.LabelData;
  const answers = ['button1', 'button2'].map((key) => ({
    key,
    text: box.text(`ExitCustomerMessage.${key}`),
  }));
  return html`${tabs(box.text('ExitCustomerMessage'), button1Active ? 'button1' : 'button2', answers)}
    ${pictureEntry(box)}`;
}

/** The pictures to save with the exit, none as a rule; nothing when the user stays. */
async function askExitQuestion(app: App, CustomerID: number): Promise<PictureData[] | undefined> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('DisplayQuestionAtCustomerExit', 0);
  if (!ASKED.includes(mode)) return [];

  const answer = await core.showNewMessageBox({
    tplMessage: 'ExitCustomerMessage',
    LabelData: { ChooseOptions: 1, CustomerID },
    cancelAutoRemove: true,
    refusal: ({ button1Active, TakeImage }) => {
      const needsPicture = mode === PICTURE_FOR_BOTH || (mode === PICTURE_FOR_FIRST && button1Active);
      return needsPicture && !TakeImage ? 'ExitCustomerWithCamera' : undefined;
    },
  });
  const [, ...pictures] = answer?.data.itemPicturesData ?? [];
  const isLeaving = answer?.key === 'ok';
  if (isLeaving && (answer.data.button1Active || mode === PICTURE_FOR_BOTH)) {
    return pictures.map(({ PictureID, PictureTakeTime, PictureNotes, PictureRankID }) => ({
      HHUserID: core.getIntSetting('HHUserID', 0),
      PictureID,
      PictureActionID: EXIT_PICTURE,
      PictureTakeTime,
      PictureNotes,
      PictureRankID,
      LocationID: 0,
      CustomerID,
    }));
  }
  for (const { PictureID } of pictures) core.images.setImageStatus(PictureID, TO_DELETE);
  return isLeaving ? [] : undefined;
}

// Rejected e-invoices -------------------------------------------------------------------------------------------------

/**
 * What the tax authority has rejected is put in order with the company. However that ends, the customer can be left: what is
 * still open comes up again at the next visit.
 */
async function settleRejectedInvoices(app: App, customerId: number): Promise<void> {
  const { data, sales, sync } = app;
  const vouchers = await data.transaction((tx) => sales.getPendingZatcaRejectedVouchers(tx, customerId));
  if (vouchers.length === 0) return;
  await sales.checkVoucherStatus(vouchers);
  const synced = await sync.fullSync();
  if (!synced.ok) await sync.explain(synced, { name: 'EODSync' });
}

// The end of the visit ------------------------------------------------------------------------------------------------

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

/** Tells the company's events of the end of the visit, which is closed whatever they answer. */
async function syncAfterVisit({ sync }: App, collections: number, customer?: object): Promise<void> {
  const events = collections > 0 ? [...SYNC_EVENTS, ...SYNC_EVENTS_AFTER_COLLECTION] : SYNC_EVENTS;
  for (const event of events) await sync.checkSyncEvent(event, customer);
}

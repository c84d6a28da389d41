/**
 * Pays technicians their rewards. Nobody can say when, or whether, the loyalty service hears of a payout, and whether the technician confirms it:
 * so it is noted first (`core/product/notedPayouts.ts`), and each answer of the service brings the notes into line with what has become of them.
 */
import type { App } from '../../app.ts';
import { queue } from '../../base/async.ts';
import {
  forgetPayout,
  loyaltyUser,
  notedPayouts,
  notePayout,
  type Payout,
  type RewardRequest,
  rewardFunds,
} from '../../core/product/notedPayouts.ts';
import type { Posting } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { loyaltyTime, UpdateType } from '../../data/sync/loyaltyService.ts';
import {
  bfruOwnerFoilCashBox,
  bfruOwnerFoilStockDetail,
  bfruOwnerFoilStockHeader,
} from '../../data/tables/giveaways.ts';
import './messages.ts';
import { documentOf } from './queries.ts';
import { NOWHERE } from './readRequests.ts';

/** `RequestStatusID` of the loyalty service. */
export const RequestState = { open: 1, inProcess: 2, redeemed: 3, rejected: 5 } as const;

export const findNoted = (settings: Parameters<typeof notedPayouts>[0], { RequestID }: RewardRequest) =>
  notedPayouts(settings).find((payout) => payout.RequestID === RequestID);

const codeOf = ({ IsGiveaway }: RewardRequest) => (IsGiveaway ? 'FUNLOAD' : 'FREDEEM');

// What the service is told ----------------------------------------------------------------------------------------------

/** Tells the service what he does with a request. True once it has taken it. */
async function tell(app: App, request: RewardRequest, RequestStatusID: number): Promise<boolean> {
  const { core, data, device, sync } = app;
  const user = await data.transaction(loyaltyUser);
  if (!user) return false;
  const now = loyaltyTime(core.getDate());
  const isAnswer = RequestStatusID !== RequestState.open;
  const { longitude, latitude } = device.lastPosition;
  const { RequestDateTime, RequestID, RequestNumber, RequestValue, SystemUserID } = request;
  const row = {
    RequestID,
    ...(isAnswer && { SystemUserID, RequestNumber, RequestDateTime, RequestValue }),
    RequestStatusID,
    ReferenceCompanyID: core.getIntSetting('companyId', 0),
    ReferenceCustomerID: request.ReferenceCustomerID,
    ResponseBySystemUserID: user.ReferenceUserID,
    ResponseByDate: now,
    ...(isAnswer && { ResponseNote: null, Longitude: longitude, Latitude: latitude }),
    ModifiedOn: now,
  };
  return sync.uploadUpdate(user.Token, UpdateType.requests, { General_Request: [row] });
}

// What he does ----------------------------------------------------------------------------------------------------------

const inTurn = new WeakMap<App, ReturnType<typeof queue>>();
/** One after the other: an answer that is older than what he has done since would undo it. */
function afterOthers<Result>(app: App, work: () => Promise<Result>): Promise<Result> {
  const turns = inTurn.get(app) ?? queue();
  inTurn.set(app, turns);
  return turns(work);
}

const forget = ({ data }: App, payout: RewardRequest): Promise<void> =>
  data.transaction(async (tx) => forgetPayout(tx, payout));
/** He may have taken it back since it was read. */
const noteHeard = ({ data }: App, payout: Payout): Promise<void> =>
  data.transaction(async (tx) => {
    const noted = findNoted(tx, payout);
    if (noted) notePayout(tx, { ...noted, isHeard: true });
  });

/** Takes a reward out of his box. Nothing when he may not pay it, which he has been told. Then `report` tells the service. */
export const pay = (app: App, request: RewardRequest): Promise<true | undefined> =>
  app.tolka.saveDocument(async (tx, save) => {
    if (findNoted(tx, request)) return true;
    // The list that he has looked at may be older than the document.
    if (await documentOf(tx, request.RequestID)) save.refuse('differentStatusRedeemed');
    const { cash, gifts } = await rewardFunds(tx);
    const { GiveawayReferenceItemID: item, IsGiveaway, RequestValue } = request;
    const left = IsGiveaway ? (gifts.get(item ?? 0) ?? 0) : cash;
    if (RequestValue > left)
      save.refuse(
        IsGiveaway ? 'TooFewGifts' : 'TooLittleCash',
        IsGiveaway ? left : app.utils.amountText(left),
      );
    // The service could not tell his payouts from those of others.
    if (!(await loyaltyUser(tx))?.ReferenceUserID) save.refuse('unauthorizedToken');
    // Without a number it could never become a document.
    await save.demandRight({ makes: [codeOf(request)] });
    await save.demand(app.tolka.getOwnerVou(tx, codeOf(request)));
    // The list may still show what was noted about it before.
    const anew = { isBack: false, isFromElsewhere: false, isHeard: false };
    notePayout(tx, { ...request, ...anew, RequestStatusID: RequestState.inProcess });
    return true;
  });

/** He has not paid it after all. The money is back once the service knows, and the technician can get it another time. */
export const takeBack = ({ data }: App, request: RewardRequest): Promise<void> =>
  data.transaction(async (tx) => {
    const noted = findNoted(tx, request);
    if (noted) notePayout(tx, { ...noted, isBack: true });
  });

/** Tells the service what he has noted about a request. False where nobody knows whether it has heard it: then `follow` tells it again. */
export const report = (app: App, request: RewardRequest): Promise<boolean> =>
  afterOthers(app, async () => {
    const noted = findNoted(app.core, request);
    if (noted?.isBack) return giveBack(app, noted);
    return !noted || noted.isHeard || announce(app, noted);
  });

async function announce(app: App, payout: Payout): Promise<boolean> {
  const isHeard = await tell(app, payout, RequestState.inProcess);
  if (isHeard) await noteHeard(app, payout);
  return isHeard;
}

async function giveBack(app: App, payout: Payout): Promise<boolean> {
  const isHeard = await tell(app, payout, RequestState.open);
  if (isHeard) await forget(app, payout);
  return isHeard;
}

export const reject = (app: App, request: RewardRequest): Promise<boolean> =>
  afterOthers(app, () => tell(app, request, RequestState.rejected));

// What becomes of it ----------------------------------------------------------------------------------------------------

/**
 * Reads requests, and brings what he has noted into line with them. Payouts that they do not tell of, such as those at other customers, stay as
 * they are.
 */
export const follow = <Read extends readonly RewardRequest[] | undefined>(
  app: App,
  read: () => Promise<Read>,
): Promise<Read> =>
  afterOthers(app, async () => {
    const requests = await read();
    // The company and the service may write the same id in capitals and without.
    const own = (await app.data.transaction(loyaltyUser))?.ReferenceUserID?.toLowerCase();
    let isBooked = false;
    for (const request of requests ?? []) {
      const by = request.ResponseBySystemUserID?.toLowerCase();
      // Where the company has forgotten who he is, what he has paid stays his.
      const isOwn = !by || by === own || (!own && findNoted(app.core, request) !== undefined);
      if ((await settle(app, request, isOwn)) === BOOKED) isBooked = true;
    }
    // It may synchronise, for which nobody waits.
    if (isBooked) app.core.run(() => app.sync.checkSyncEvent('FOILREDEEM'));
    return requests;
  });

async function settle(app: App, request: RewardRequest, isOwn: boolean): Promise<unknown> {
  const noted = findNoted(app.core, request);
  const { RequestStatusID: state } = request;
  // He has paid it with a phone that is gone, or that has lost its data.
  if (!noted) return state === RequestState.inProcess && isOwn && adopt(app, request);
  // It was somebody else's before he has paid it: the answer is old.
  if (!isOwn && !noted.isBack && request.ModifiedOn < noted.ModifiedOn) return undefined;
  switch (state) {
    case RequestState.open:
      return tellAgain(app, noted, request);
    case RequestState.inProcess:
      if (!isOwn) return forget(app, noted);
      return noted.isBack ? giveBack(app, noted) : noted.isHeard || noteHeard(app, noted);
    case RequestState.redeemed:
      return isOwn ? book(app, noted, momentOf(request)) : forget(app, noted);
    case RequestState.rejected:
      return forget(app, noted);
    // The service has lost it. He says whether he has the money.
    case NOWHERE:
      return noted.isBack && forget(app, noted);
  }
  return undefined;
}

/**
 * The technician has the money, though the service says that he waits for it: it has never heard of the payout, has heard something older since, or
 * this answer is old.
 */
async function tellAgain(app: App, noted: Payout, { ModifiedOn }: RewardRequest): Promise<unknown> {
  if (noted.isBack) return giveBack(app, noted);
  if (!noted.isFromElsewhere) return announce(app, noted);
  // He has taken it back with the other phone.
  return ModifiedOn > noted.ModifiedOn && forget(app, noted);
}

const adopt = ({ data }: App, request: RewardRequest): Promise<void> =>
  data.transaction(async (tx) => {
    // An answer may be older than the document.
    if (!(await documentOf(tx, request.RequestID)))
      notePayout(tx, { ...request, isHeard: true, isFromElsewhere: true });
  });

/**
 * The technician has it: it becomes a document, of the moment in which he has confirmed it. So two phones of a salesman that hear of it make the
 * same one.
 */
const book = (app: App, payout: RewardRequest, at?: Date): Promise<typeof BOOKED | undefined> =>
  app.tolka.saveDocument(async (tx, save) => {
    // Somebody else's data may have come.
    if (!findNoted(tx, payout)) return BOOKED;
    const vou = await save.takeNumberAlong(codeOf(payout));
    const document = { VouNumber: vou.VouNumber, VouType: vou.VouTypeID, VouDate: save.date };
    const { RequestID, RequestValue } = payout;
    const header = {
      ...document,
      VouSerial: vou.CurrentSerial,
      RequestID,
      ReferenceUserID: payout.SystemUserID,
      HHUserID: save.madeBy.HHUserID,
    };
    if (payout.IsGiveaway) {
      const given = { ItemID: payout.GiveawayReferenceItemID!, ItemStockQty: -RequestValue };
      await save.insert(bfruOwnerFoilStockHeader, [header]);
      await save.insert(bfruOwnerFoilStockDetail, [{ ...document, ...given }]);
      await save.post([takenOut(bfruOwnerFoilStockHeader.name, 'bfrdOwnerFoilItemStockQty', header, given)]);
    } else {
      const paid = { FoilCashBoxValue: -RequestValue };
      const { ReferenceCustomerID } = payout;
      const CurrencyID = app.tolka.getSetting('BaseCurrencyID', 1);
      await save.insert(bfruOwnerFoilCashBox, [{ ...header, ...paid, CurrencyID, ReferenceCustomerID }]);
      await save.post([takenOut(bfruOwnerFoilCashBox.name, 'bfrdOwnerFoilCashBox', header, paid)]);
    }
    await logged(app, tx, save, payout, vou.VouTypeID);
    forgetPayout(tx, payout);
    return BOOKED;
  }, at);
const BOOKED = 'booked';

/** Of its last change; nothing where the service does not tell it. */
const momentOf = ({ ModifiedOn }: RewardRequest): Date | undefined =>
  Number.isNaN(Date.parse(ModifiedOn)) ? undefined : new Date(ModifiedOn);

const logged = (app: App, tx: Transaction, save: DocumentSave, payout: RewardRequest, type: number) =>
  save.demand(
    app.action.onFoilRedemption(
      tx,
      payout.RequestID,
      type,
      save.date,
      !payout.IsGiveaway,
      RequestState.inProcess,
    ),
  );

/** The box is emptier by a row of its own, until the company counts the document. */
const takenOut = (
  source: string,
  table: Posting['table'],
  { RequestID, VouNumber, VouType }: { RequestID: string; VouNumber: string; VouType: number },
  record: NonNullable<Posting['record']>,
): Posting => ({
  source: { table: source, type: VouType, number: VouNumber },
  table,
  key: { _RequestID: RequestID },
  record,
});

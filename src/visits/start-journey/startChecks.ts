/**
 * What must hold before a journey starts. A new demand is one more function in the second list. The salesman hears of one
 * thing at a time: first what he can mend on his device, then what he has to fetch or hand over, last what he must wait for.
 */
import type { App } from '../../app.ts';
import { toWinDateFormat } from '../../base/dates.ts';
import type { Company } from '../../data/tables/owner.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import { cashObjection, readUnsettled, type Unsettled, unpaidObjection } from '../../ui/payment/unsettled.ts';
import { START_JOURNEY } from '../action/ActivityLog.ts';
import { atBranch } from '../journey/journeyRules.ts';
import {
  getHHUserLog,
  getItemsMinQty,
  getPendingLoadRequests,
  getPendingUnloadRequest,
  haveStockIOType,
} from './queries.ts';

/** What must hold in every company. */
export const basicChecks: readonly Check<{ app: App }>[] = [
  notInStore,
  noOpenScreen,
  supervisorClockedIn,
  hasVan,
];

/** What must hold where the company's settings demand it. */
export const startChecks: readonly Check<StartFacts>[] = [
  unloadRequestsSent,
  loadRequestsAnswered,
  stockVouchersConfirmed,
  vanHoldsMinimum,
  invoicesPaid,
  cashHandedOver,
  batteryCharged,
  atBranch,
  withinWorkingTime,
  oneJourneyADay,
];

/** What the checks of the second list look at. */
interface StartFacts {
  app: App;
  now: Date;
  company: Company | undefined;
  openStockVouchers: number;
  loadRequests: number;
  unloadRequests: number;
  /** Items of which the van holds less than it must. */
  scarceItems: number;
  unsettled: Unsettled;
  journeysToday: number;
}

export function readStartFacts(app: App): Promise<StartFacts> {
  const { core, data, tolka } = app;
  const now = core.getDate();
  return data.transaction(async (tx) => {
    const log = await getHHUserLog(tx, core.getIntSetting('HHUserID', 0), now);
    return {
      app,
      now,
      company: await tolka.getCompany(tx),
      openStockVouchers: (await haveStockIOType(tx)).length,
      loadRequests: (await getPendingLoadRequests(tx)).length,
      unloadRequests: (await getPendingUnloadRequest(tx)).length,
      scarceItems: (await getItemsMinQty(tx)).length,
      unsettled: await readUnsettled(app, tx),
      journeysToday: log.filter(({ HHActionID }) => HHActionID === START_JOURNEY).length,
    };
  });
}

// In every company ----------------------------------------------------------------------------------------------------

function notInStore({ app: { core } }: { app: App }): Objection | undefined {
  return core.hhType === 'KyStore' ? { message: 'StartJorneyNotAllowed' } : undefined;
}

function noOpenScreen({ app: { core } }: { app: App }): Objection | undefined {
  return core.panels.length > 1 ? { message: 'closeOpenPanel' } : undefined;
}

function supervisorClockedIn({ app: { survey, tolka } }: { app: App }): Objection | undefined {
  return tolka.isOwnerType(tolka.SV_SERVAY) && !survey.hasClockedIn ? { message: 'DoClockIn' } : undefined;
}

function hasVan({ app: { core } }: { app: App }): Objection | undefined {
  return core.getIntSetting('VanID', -1) === -1 ? { message: 'InvalidOwnerVan' } : undefined;
}

// As the company's settings demand ------------------------------------------------------------------------------------

/** Whether the van's loads and unloads are settled before it leaves: `JourneyLOMode` 2. */
const settlesStock = ({ tolka }: App): boolean => tolka.getSetting('JourneyLOMode', 1) === 2;
/** Whether a warehouse waits for an answer. With `LoadScreenMode` 1 the salesman loads on his own account. */
const answersLoadRequests = ({ tolka }: App): boolean => tolka.getSetting('LoadScreenMode', 1) !== 1;

function unloadRequestsSent({ app, unloadRequests: count }: StartFacts): Objection | undefined {
  return settlesStock(app) && count > 0 ? { message: 'unloadRequestsNotSent', params: [count] } : undefined;
}

function loadRequestsAnswered({ app, loadRequests: count }: StartFacts): Objection | undefined {
  return settlesStock(app) && answersLoadRequests(app) && count > 0
    ? { message: 'loadRequestsNotAnswered', params: [count] }
    : undefined;
}

function stockVouchersConfirmed({ app, openStockVouchers: count }: StartFacts): Objection | undefined {
  return settlesStock(app) && count > 0
    ? { message: 'stockVouchersNotConfirmed', params: [count] }
    : undefined;
}

/** The van holds what it must of each item, where `CheckItemMinQty` is 1. */
function vanHoldsMinimum({ app: { tolka }, scarceItems: count }: StartFacts): Objection | undefined {
  return tolka.getSetting('CheckItemMinQty', 0) === 1 && count > 0
    ? { message: 'itemsBelowMinimum', params: [count] }
    : undefined;
}

function invoicesPaid({ app, unsettled }: StartFacts): Objection | undefined {
  return unpaidObjection(app, unsettled);
}

/** He carries no more cash than `SalesmanMaxCompanyCashVal`. */
function cashHandedOver({ app, unsettled: { cashInHand } }: StartFacts): Objection | undefined {
  return cashObjection(app, {
    cashInHand,
    limit: app.tolka.getSetting('SalesmanMaxCompanyCashVal', -1),
    names: {
      VouTypeNameLan1: 'Start Journey',
      VouTypeNameLan2: 'بداية الرحلة',
      VouTypeNameLan3: 'Commencer le voyage',
      VouTypeNameLan4: null,
    },
  });
}

function batteryCharged({ app: { device, tolka } }: StartFacts): Objection | undefined {
  const { level } = device.batteryStatus;
  const lowest = tolka.getSetting('MinBatteryLevel', 0);
  return level < lowest ? { message: 'batteryTooLow', params: [level, lowest] } : undefined;
}

/** There is one journey a day, where `StartJourneyMode` is 1. One that ended to fill up the van goes on with the next. */
function oneJourneyADay({ app: { core, tolka }, journeysToday }: StartFacts): Objection | undefined {
  const isContinued = core.getIntSetting('IsReplenishment', 0) === 1;
  return tolka.getSetting('StartJourneyMode', 0) === 1 && journeysToday > 0 && !isContinued
    ? { message: 'journeyDoneToday' }
    : undefined;
}

/**
 * Journeys start within the working time, where `DisableStartEndJOutOfWorkTime` is 1. A working time that ends before it
 * starts goes on after midnight.
 */
function withinWorkingTime({ app: { tolka }, now }: StartFacts): Objection | undefined {
  const start = tolka.getSetting('StartWorkingTime', 0);
  const end = tolka.getSetting('EndWorkingTime', 86_400);
  const second = now.getHours() * 3600 + now.getMinutes() * 60 + now.getSeconds();
  const isWithin = start <= end ? second >= start && second <= end : second >= start || second <= end;
  if (tolka.getSetting('DisableStartEndJOutOfWorkTime', 0) !== 1 || isWithin) return undefined;
  return { message: 'outOfWorkingTime', params: [timeOfDay(start), timeOfDay(end)] };
}

const timeOfDay = (second: number): string => toWinDateFormat(new Date(2000, 0, 1, 0, 0, second), 'HH:mm');

/**
 * What must hold before a journey starts. A new demand is one more function in the second list. The salesman hears of one
 * thing at a time: first what he can mend on his device, then what he has to fetch or hand over, last what he must wait for.
 */
import type { App } from '../../app.ts';
import { addDays, toWinDateFormat } from '../../base/dates.ts';
import type { Company } from '../../data/tables/owner.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { START_JOURNEY } from '../action/ActivityLog.ts';
import { atBranch } from '../journey/journeyRules.ts';
import {
  getHHUserLog,
  getItemsMinQty,
  getPendingLoadRequests,
  getPendingUnloadRequest,
  haveStockIOType,
  unpaidInvoices,
} from './queries.ts';

/** What the checks look at. */
export interface StartFacts {
  app: App;
  now: Date;
  company: Company | undefined;
  openStockVouchers: number;
  loadRequests: number;
  unloadRequests: number;
  /** Items of which the van holds less than it must. */
  scarceItems: number;
  cashOnHand: number;
  overdueInvoices: number;
  journeysToday: number;
}

export function readStartFacts(app: App): Promise<StartFacts> {
  const { core, data, tolka } = app;
  const now = core.getDate();
  const lastDueDay = addDays(now, -tolka.getSetting('UnpaidPaymentsDueDays', 0));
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
      cashOnHand: await tolka.getCurrentCashSettlement(tx),
      overdueInvoices: await unpaidInvoices(tx, lastDueDay),
      journeysToday: log.filter(({ HHActionID }) => HHActionID === START_JOURNEY).length,
    };
  });
}

// In every company ----------------------------------------------------------------------------------------------------

const notInStore: Check<{ app: App }> = ({ app: { core } }) =>
  core.hhType === 'KyStore' ? { message: 'StartJorneyNotAllowed' } : undefined;

const noOpenScreen: Check<{ app: App }> = ({ app: { core } }) =>
  core.panels.length > 1 ? { message: 'closeOpenPanel' } : undefined;

const supervisorClockedIn: Check<{ app: App }> = ({ app: { survey, tolka } }) =>
  tolka.isOwnerType(tolka.SV_SERVAY) && !survey.getFinishTask(survey.ClockIn)
    ? { message: 'DoClockIn' }
    : undefined;

const hasVan: Check<{ app: App }> = ({ app: { core } }) =>
  core.getIntSetting('VanID', -1) === -1 ? { message: 'InvalidOwnerVan' } : undefined;

export const basicChecks: readonly Check<{ app: App }>[] = [
  notInStore,
  noOpenScreen,
  supervisorClockedIn,
  hasVan,
];

// As the company's settings demand ------------------------------------------------------------------------------------

/** `JourneyLOMode` 2: the van's loads and unloads are settled before it leaves. */
const settlesStock = ({ tolka }: App): boolean => tolka.getSetting('JourneyLOMode', 1) === 2;
/** `LoadScreenMode` 1: the salesman loads on his own account, and no warehouse waits for an answer. */
const answersLoadRequests = ({ tolka }: App): boolean => tolka.getSetting('LoadScreenMode', 1) !== 1;

const unloadRequestsSent: Check<StartFacts> = ({ app, unloadRequests: count }) =>
  settlesStock(app) && count > 0 ? { message: 'unloadRequestsNotSent', params: [count] } : undefined;

const loadRequestsAnswered: Check<StartFacts> = ({ app, loadRequests: count }) =>
  settlesStock(app) && answersLoadRequests(app) && count > 0
    ? { message: 'loadRequestsNotAnswered', params: [count] }
    : undefined;

const stockVouchersConfirmed: Check<StartFacts> = ({ app, openStockVouchers: count }) =>
  settlesStock(app) && count > 0 ? { message: 'stockVouchersNotConfirmed', params: [count] } : undefined;

/** `CheckItemMinQty` 1. */
const vanHoldsMinimum: Check<StartFacts> = ({ app: { tolka }, scarceItems: count }) =>
  tolka.getSetting('CheckItemMinQty', 0) === 1 && count > 0
    ? { message: 'itemsBelowMinimum', params: [count] }
    : undefined;

/** `InCompanyRestrictionsForOverdueUnpaidPayments` 2. */
const invoicesPaid: Check<StartFacts> = ({ app: { tolka }, overdueInvoices: count }) =>
  tolka.getSetting('InCompanyRestrictionsForOverdueUnpaidPayments', 1) === 2 && count > 0
    ? { message: 'unpaidInvoicesOverdue', params: [count] }
    : undefined;

/** `SalesmanMaxCompanyCashVal`; -1 for no limit. A supervisor may let him go with more. */
const cashHandedOver: Check<StartFacts> = ({ app: { core, tolka, utils }, cashOnHand }) => {
  const limit = tolka.getSetting('SalesmanMaxCompanyCashVal', -1);
  if (limit === -1 || utils.toMoney(cashOnHand) <= limit) return undefined;
  const params = [utils.moneyText(cashOnHand), utils.moneyText(limit), core.getSetting('CurrencySymbol', '')];
  const figures = {
    SalesmanMaxFieldCashVal: limit,
    SalesmanCashOnHand: utils.toMoney(cashOnHand),
    VoucherValue: null,
    ExtraValue: utils.toMoney(cashOnHand - limit),
    NewBalance: utils.toMoney(cashOnHand),
    NewExtraPercentage: limit > 0 ? cashOnHand / limit : null,
    VouTypeNameLan1: 'Start Journey',
    VouTypeNameLan2: 'بداية الرحلة',
    VouTypeNameLan3: 'Commencer le voyage',
    VouTypeNameLan4: null,
  };
  const details = { ACCustomField9: JSON.stringify(figures) };
  return { message: 'tooMuchCash', params, approval: 'NEGLECTSETTELE', details };
};

const batteryCharged: Check<StartFacts> = ({ app: { device, tolka } }) => {
  const { level } = device.batteryStatus;
  const lowest = tolka.getSetting('MinBatteryLevel', 0);
  return level < lowest ? { message: 'batteryTooLow', params: [level, lowest] } : undefined;
};

/** `StartJourneyMode` 1. A journey that ended to fill up the van goes on with the next one. */
const oneJourneyADay: Check<StartFacts> = ({ app: { core, tolka }, journeysToday }) => {
  const isContinued = core.getIntSetting('IsReplenishment', 0) === 1;
  return tolka.getSetting('StartJourneyMode', 0) === 1 && journeysToday > 0 && !isContinued
    ? { message: 'journeyDoneToday' }
    : undefined;
};

/** `DisableStartEndJOutOfWorkTime` 1. A working time that ends before it starts goes on after midnight. */
const withinWorkingTime: Check<StartFacts> = ({ app: { tolka }, now }) => {
  const start = tolka.getSetting('StartWorkingTime', 0);
  const end = tolka.getSetting('EndWorkingTime', 86_400);
  const second = now.getHours() * 3600 + now.getMinutes() * 60 + now.getSeconds();
  const isWithin = start <= end ? second >= start && second <= end : second >= start || second <= end;
  if (tolka.getSetting('DisableStartEndJOutOfWorkTime', 0) !== 1 || isWithin) return undefined;
  return { message: 'outOfWorkingTime', params: [timeOfDay(start), timeOfDay(end)] };
};

const timeOfDay = (second: number): string => toWinDateFormat(new Date(2000, 0, 1, 0, 0, second), 'HH:mm');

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

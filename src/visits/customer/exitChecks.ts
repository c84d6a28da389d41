/**
 * The work that must be done before the salesman leaves a customer, in this order: what is quickly done at the counter,
 * then the shelves, then the surveys. A new demand is one more line in the list.
 */
import type { App } from '../../app.ts';
import { addDays, getDateWeek, toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { AnyCheck, Check, Objection } from '../../ui/asking/agree.ts';
import { atCustomer } from '../journey/journeyRules.ts';
import {
  customerLocations,
  fixtureCount,
  getCustomer,
  type LocationState,
  type SurveyGroupState,
  surveyGroups,
} from './queries.ts';

export const exitChecks: readonly AnyCheck<ExitFacts>[] = [
  on('sales-collection', done('MustMakeReceipt', '_LastReceiptDate')),
  on('sales-invoice', done('MustMakeInvoice', '_LastInvoiceDate')),
  on('sales-order', done('MustMakeOrder', '_LastOrderDate')),
  on('sales-invoice', done('MustMakeReturn', '_LastReturnDate')),
  on('sales-invoice', done('ReturnFromInvoiceRestriction', '_LastReturnDate', 'returnFromInvoice')),

  on('merch-distribution', done('MustMakeDistribution', '_LastDistributionDate')),
  on('merch-pricing', done('MustMakePricing', '_LastPricingDate')),
  on('merch-shelving', done('MustMakeShelving', '_LastShelvingDate')),
  on('merch-distribution', merchandising),
  on('merch-locationtracking', locationsTracked),
  on('merch-locationshelfsharing', shareOfShelf),
  on('merch-fixturecheck', fixtureCheck),

  on('merch-marketsurvey', surveysAnswered),
  on('merch-comprehensivemarketsurvey', marketSurvey),
  on('merch-locationtrackingsurvey', locationSurvey),

  atCustomer('CustomerExitGpsMode'),
];

/** What the checks of an exit look at. */
interface ExitFacts {
  app: App;
  customer: Customer;
  time: VisitTime;
  locations: LocationState[];
  fixtures: number;
  surveyGroups: SurveyGroupState[];
}

/** Reads what the checks need; nothing when the company no longer sends the customer: he must be left all the same. */
export function readExitFacts(app: App, customerId: number): Promise<ExitFacts | undefined> {
  const { core, data, tolka } = app;
  return data.transaction(async (tx) => {
    const customer = await getCustomer(tx, customerId);
    if (!customer) return undefined;
    const now = core.getDate();
    const visitStart = customer._LastVisitDate ?? toTolkaString(now);
    const time = {
      now,
      // The clock went back since he came: any work of the day counts then, rather than none of this visit.
      visitStart: visitStart > toTolkaString(now) ? toDateTolkaString(now) : visitStart,
      startingDay: tolka.getSetting('StartingDayOfWeek', 0),
    };
    return {
      app,
      customer,
      time,
      locations: await customerLocations(tx, customerId),
      fixtures: await fixtureCount(tx, customerId),
      surveyGroups: await surveyGroups(tx, customerId),
    };
  });
}

// The checks ----------------------------------------------------------------------------------------------------------

/** Adds to a check the screen where the demanded work is done. */
function on(screen: string, check: Check<ExitFacts>): Check<ExitFacts> {
  return (facts) => {
    const objection = check(facts);
    return objection && { ...objection, screen };
  };
}

type Stamp = keyof typeof customerStamps;

/**
 * A check for work that is due by the value of a setting; `otherwise` is the value where the company has sent none. The
 * message has the setting's name.
 */
function done(
  setting: string,
  stamp: Stamp,
  numbering: Numbering = 'activity',
  otherwise = 1,
): Check<ExitFacts> {
  return (facts) =>
    isDue(numbering, settingOf(facts, setting, otherwise), facts.customer[stamp], facts.time)
      ? { message: setting }
      : undefined;
}

function settingOf({ app: { tolka }, customer }: ExitFacts, setting: string, otherwise: number): number {
  return tolka.getCustomerSetting(setting, customer.CustomerID, otherwise);
}

/** One kind of work at the shelves is enough, whichever it is. */
function merchandising(facts: ExitFacts): Objection | undefined {
  const work: Stamp[] = [
    '_LastDistributionDate',
    '_LastPricingDate',
    '_LastShelvingDate',
    '_LastLocationDate',
    '_LastFixtureCheckDate',
  ];
  const mode = settingOf(facts, 'MustMakeMerchandisingActivity', 1);
  return work.every((stamp) => isDue('activity', mode, facts.customer[stamp], facts.time))
    ? { message: 'MustMakeMerchandisingActivity' }
    : undefined;
}

/** The value of `LocationTrackModeID` for a location that must be checked. */
const MUST_TRACK = 1;
/** The number of "in each visit" among the periods of activities. */
const EACH_VISIT = 3;

/** Locations that must be checked are checked in each visit where one of three settings asks for it. */
function locationsTracked(facts: ExitFacts): Objection | undefined {
  const isAsked =
    [2, 6].includes(settingOf(facts, 'LocationTrackingScreenMode', 1)) ||
    settingOf(facts, 'CheckAllLocationItems', 0) !== 0 ||
    settingOf(facts, 'MustCheckLocationDimensionsAndRentals', 1) !== 1;
  const count = facts.locations.filter(
    ({ LocationTrackModeID }) => LocationTrackModeID === MUST_TRACK,
  ).length;
  return isAsked && count > 0 && isDue('activity', EACH_VISIT, facts.customer._LastLocationDate, facts.time)
    ? { message: 'MustTrackLocations', params: [count] }
    : undefined;
}

/** The share of shelf has the usual frequencies; 8 and 9 ask for a share at every location of a kind. */
function shareOfShelf(facts: ExitFacts): Objection | undefined {
  const restriction = settingOf(facts, 'ShareOfShelfFrequencyRestriction', 1);
  const isMeasured = (location: LocationState) => location.LocationSharingPercent !== null;
  const isConcerned = (location: LocationState) =>
    (restriction === 8 && location.LocationSharingModeID === 2) ||
    (restriction === 9 && location.LocationTrackModeID === MUST_TRACK);
  return isDue('frequency', restriction, facts.customer.LastShareOfShelf, facts.time) ||
    facts.locations.some((location) => isConcerned(location) && !isMeasured(location))
    ? { message: 'ShareOfShelfFrequencyRestriction' }
    : undefined;
}

/** Fixtures are checked where the customer has some: by a frequency of their own, or as any other activity. */
function fixtureCheck(facts: ExitFacts): Objection | undefined {
  const { customer, fixtures, time } = facts;
  const frequency = settingOf(facts, 'FixtureCheckFrequencyRestriction', 1);
  const isCheckDue =
    frequency === 1
      ? isDue('activity', settingOf(facts, 'MustMakeFixtureCheck', 1), customer._LastFixtureCheckDate, time)
      : isDue('frequency', frequency, customer.LastFixtureCheck, time);
  return fixtures > 0 && isCheckDue ? { message: 'MustMakeFixtureCheck', params: [fixtures] } : undefined;
}

function surveysAnswered({ app: { core, utils }, surveyGroups, time }: ExitFacts): Objection | undefined {
  const due = surveyGroups.filter(
    ({ MSGroupFillFrequency, LastFrequencyDate }) =>
      !LastFrequencyDate || isDue('surveyGroup', MSGroupFillFrequency, LastFrequencyDate, time),
  );
  if (due.length === 0) return undefined;
  return {
    message: 'MustFillSurveys',
    params: [utils.series(due.map((group) => core.lan(group, 'MSGroupDesc')))],
  };
}

function marketSurvey(facts: ExitFacts): Objection | undefined {
  return done('MSComprehensiveFrequencyRestriction', 'LastMSComprehensive', 'comprehensiveSurvey')(facts);
}

function locationSurvey(facts: ExitFacts): Objection | undefined {
  if (facts.locations.length === 0) return undefined;
  const setting = 'LocationComprehensiveMarketSurveyFillingFrequency';
  return done(setting, 'LastLMSComprehensive', 'comprehensiveSurvey', 4)(facts);
}

// How often work is due -----------------------------------------------------------------------------------------------

/** What periods are measured by. */
interface VisitTime {
  now: Date;
  /** When the open visit began, as 17 digits. */
  visitStart: string;
  /** The first day of the week: 0 Sunday to 6 Saturday. */
  startingDay: number;
}

/** Whether the last time, as 17 digits, lies within the period. */
type Period = (last: string, time: VisitTime) => boolean;

const dayOf = (moment: string) => moment.slice(0, 8);
const quarterOf = (moment: string) => moment.slice(0, 4) + Math.ceil(Number(moment.slice(4, 6)) / 3);
const isBetween = (last: string, first: Date, now: Date) =>
  dayOf(last) >= toDateTolkaString(first) && dayOf(last) <= toDateTolkaString(now);

const thisVisit: Period = (last, { visitStart }) => last >= visitStart;
const dayOfVisit: Period = (last, { visitStart }) => dayOf(last) === dayOf(visitStart);
const today: Period = (last, { now }) => dayOf(last) === toDateTolkaString(now);
const thisWeek: Period = (last, { now, startingDay }) => isBetween(last, getDateWeek(now, startingDay), now);
const lastTwoWeeks: Period = (last, { now }) => isBetween(last, addDays(now, -14), now);
const thisMonth: Period = (last, { now }) => last.slice(0, 6) === toDateTolkaString(now).slice(0, 6);
const thisQuarter: Period = (last, { now }) => quarterOf(last) === quarterOf(toDateTolkaString(now));
const thisYear: Period = (last, { now }) => last.slice(0, 4) === toDateTolkaString(now).slice(0, 4);
const ever: Period = () => true;

const frequency = { 2: thisVisit, 3: today, 4: thisWeek, 5: thisMonth, 6: thisQuarter, 7: thisYear };

/** Settings number the same few periods in ways of their own. A value without a period asks for nothing. */
const numberings = {
  /** Invoices, orders, receipts and the like. */
  activity: { 3: thisVisit, 4: dayOfVisit },
  returnFromInvoice: { 5: thisVisit, 6: dayOfVisit },
  /** Checks that have a frequency of their own. */
  frequency,
  comprehensiveSurvey: { ...frequency, 8: lastTwoWeeks },
  surveyGroup: { 2: today, 3: thisWeek, 4: thisMonth, 5: ever, 6: thisVisit },
} satisfies Record<string, Readonly<Record<number, Period>>>;
type Numbering = keyof typeof numberings;

/** Work is due when it has never been done, or not within the period that the setting's value names. */
export function isDue(
  numbering: Numbering,
  value: number,
  last: string | null | undefined,
  time: VisitTime,
): boolean {
  const periods: Readonly<Record<number, Period>> = numberings[numbering];
  const isWithin = periods[value];
  return isWithin !== undefined && !(last && isWithin(last, time));
}

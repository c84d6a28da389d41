/**
 * The work that must be done before the salesman leaves a customer, in this order: what is quickly done at the counter,
 * then the shelves, then the surveys. A new demand is one more line in the list.
 */
import type { App } from '../../app.ts';
import { toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { AnyCheck, Check } from '../../ui/asking/agree.ts';
import { atCustomer } from './atCustomer.ts';
import {
  ACTIVITY,
  COMPREHENSIVE_SURVEY,
  FREQUENCY,
  isDue,
  type Periods,
  RETURN_FROM_INVOICE,
  SURVEY_GROUP,
  type VisitTime,
} from './periods.ts';
import {
  customerLocations,
  fixtureCount,
  getCustomer,
  type LocationState,
  type SurveyGroupState,
  surveyGroups,
} from './queries.ts';

/** What the checks look at. */
export interface ExitFacts {
  app: App;
  customer: Customer;
  time: VisitTime;
  locations: LocationState[];
  fixtures: number;
  surveyGroups: SurveyGroupState[];
}

/** Nothing when the company no longer sends the customer: he must be left all the same. */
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

type Stamp = keyof typeof customerStamps;

/** Work that is due by the value of a setting, 1 unless the company says otherwise. The message has the setting's name. */
const done =
  (setting: string, stamp: Stamp, periods: Periods = ACTIVITY, otherwise = 1): Check<ExitFacts> =>
  (facts) =>
    isDue(periods, settingOf(facts, setting, otherwise), facts.customer[stamp], facts.time)
      ? { message: setting }
      : undefined;

const settingOf = ({ app: { tolka }, customer }: ExitFacts, setting: string, otherwise: number): number =>
  tolka.getCustomerSetting(setting, customer.CustomerID, otherwise);

/** Any work at the shelves will do. */
const merchandising: Check<ExitFacts> = (facts) => {
  const work: Stamp[] = [
    '_LastDistributionDate',
    '_LastPricingDate',
    '_LastShelvingDate',
    '_LastLocationDate',
    '_LastFixtureCheckDate',
  ];
  const mode = settingOf(facts, 'MustMakeMerchandisingActivity', 1);
  return work.every((stamp) => isDue(ACTIVITY, mode, facts.customer[stamp], facts.time))
    ? { message: 'MustMakeMerchandisingActivity' }
    : undefined;
};

/** The track mode of a location that must be checked. */
const MUST_TRACK = 1;
const EACH_VISIT = 3;

/** Locations that must be checked are checked in each visit where one of three settings asks for it. */
const locationsTracked: Check<ExitFacts> = (facts) => {
  const isAsked =
    [2, 6].includes(settingOf(facts, 'LocationTrackingScreenMode', 1)) ||
    settingOf(facts, 'CheckAllLocationItems', 0) !== 0 ||
    settingOf(facts, 'MustCheckLocationDimensionsAndRentals', 1) !== 1;
  const count = facts.locations.filter(
    ({ LocationTrackModeID }) => LocationTrackModeID === MUST_TRACK,
  ).length;
  return isAsked && count > 0 && isDue(ACTIVITY, EACH_VISIT, facts.customer._LastLocationDate, facts.time)
    ? { message: 'MustTrackLocations', params: [count] }
    : undefined;
};

/** Besides the usual frequencies: 8 and 9 ask for a share at every location of a kind. */
const shareOfShelf: Check<ExitFacts> = (facts) => {
  const restriction = settingOf(facts, 'ShareOfShelfFrequencyRestriction', 1);
  const isMeasured = (location: LocationState) => location.LocationSharingPercent !== null;
  const isConcerned = (location: LocationState) =>
    (restriction === 8 && location.LocationSharingModeID === 2) ||
    (restriction === 9 && location.LocationTrackModeID === MUST_TRACK);
  return isDue(FREQUENCY, restriction, facts.customer.LastShareOfShelf, facts.time) ||
    facts.locations.some((location) => isConcerned(location) && !isMeasured(location))
    ? { message: 'ShareOfShelfFrequencyRestriction' }
    : undefined;
};

/** Where the customer has something to check: by a frequency of its own, or as any other activity. */
const fixtureCheck: Check<ExitFacts> = (facts) => {
  const { customer, fixtures, time } = facts;
  const frequency = settingOf(facts, 'FixtureCheckFrequencyRestriction', 1);
  const isCheckDue =
    frequency === 1
      ? isDue(ACTIVITY, settingOf(facts, 'MustMakeFixtureCheck', 1), customer._LastFixtureCheckDate, time)
      : isDue(FREQUENCY, frequency, customer.LastFixtureCheck, time);
  return fixtures > 0 && isCheckDue ? { message: 'MustMakeFixtureCheck', params: [fixtures] } : undefined;
};

const surveysAnswered: Check<ExitFacts> = ({ app: { core, utils }, surveyGroups, time }) => {
  const due = surveyGroups.filter(
    ({ MSGroupFillFrequency, LastFrequencyDate }) =>
      !LastFrequencyDate || isDue(SURVEY_GROUP, MSGroupFillFrequency, LastFrequencyDate, time),
  );
  if (due.length === 0) return undefined;
  return {
    message: 'MustFillSurveys',
    params: [utils.series(due.map((group) => core.lan(group, 'MSGroupDesc')))],
  };
};

const locationSurvey: Check<ExitFacts> = (facts) =>
  facts.locations.length === 0
    ? undefined
    : done(
        'LocationComprehensiveMarketSurveyFillingFrequency',
        'LastLMSComprehensive',
        COMPREHENSIVE_SURVEY,
        4,
      )(facts);

/** The screen where the demanded work is done. */
const on =
  (screen: string, check: Check<ExitFacts>): Check<ExitFacts> =>
  (facts) => {
    const objection = check(facts);
    return objection && { ...objection, screen };
  };

export const exitChecks: readonly AnyCheck<ExitFacts>[] = [
  on('sales-collection', done('MustMakeReceipt', '_LastReceiptDate')),
  on('sales-invoice', done('MustMakeInvoice', '_LastInvoiceDate')),
  on('sales-order', done('MustMakeOrder', '_LastOrderDate')),
  on('sales-invoice', done('MustMakeReturn', '_LastReturnDate')),
  on('sales-invoice', done('ReturnFromInvoiceRestriction', '_LastReturnDate', RETURN_FROM_INVOICE)),

  on('merch-distribution', done('MustMakeDistribution', '_LastDistributionDate')),
  on('merch-pricing', done('MustMakePricing', '_LastPricingDate')),
  on('merch-shelving', done('MustMakeShelving', '_LastShelvingDate')),
  on('merch-distribution', merchandising),
  on('merch-locationtracking', locationsTracked),
  on('merch-locationshelfsharing', shareOfShelf),
  on('merch-fixturecheck', fixtureCheck),

  on('merch-marketsurvey', surveysAnswered),
  on(
    'merch-comprehensivemarketsurvey',
    done('MSComprehensiveFrequencyRestriction', 'LastMSComprehensive', COMPREHENSIVE_SURVEY),
  ),
  on('merch-locationtrackingsurvey', locationSurvey),

  atCustomer('CustomerExitGpsMode'),
];

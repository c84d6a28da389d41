/**
 * The work that must be done before the salesman leaves a customer, in this order: what is quickly done at the counter,
 * then the shelves, then the surveys. A new demand is one more line in the list.
 */
import type { App } from '../../app.ts';
import { isDue, type Numbering, type VisitTime, visitTime } from '../../core/product/dueWork.ts';
import { isSurveyDue, type OfferedSurvey, surveysFor } from '../../core/product/surveyGroups.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { AnyCheck, Check, Objection } from '../../ui/asking/agree.ts';
import { atCustomer } from '../journey/journeyRules.ts';
import { customerLocations, fixtureCount, getCustomer, type LocationState } from './queries.ts';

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

  surveysAnswered,
  on('merch-comprehensivemarketsurvey', marketSurvey),
  on('merch-comprehensivemarketsurvey', locationSurvey),

  atCustomer('CustomerExitGpsMode'),
];

/** What the checks of an exit look at. */
interface ExitFacts {
  app: App;
  customer: Customer;
  time: VisitTime;
  locations: LocationState[];
  fixtures: number;
  surveys: OfferedSurvey[];
}

/** Reads what the checks need; nothing when the company no longer sends the customer: he must be left all the same. */
export function readExitFacts(app: App, customerId: number): Promise<ExitFacts | undefined> {
  return app.data.transaction(async (tx) => {
    const customer = await getCustomer(tx, customerId);
    if (!customer) return undefined;
    return {
      app,
      customer,
      time: visitTime(app, customer),
      locations: await customerLocations(tx, customerId),
      fixtures: await fixtureCount(tx, customerId),
      surveys: await surveysFor(tx, 'MS', customerId),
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

/** Leads there: salesmen seldom answer any, and would look for it. */
function surveysAnswered({ app: { core, utils }, surveys, time }: ExitFacts): Objection | undefined {
  const due = surveys.filter((one) => isSurveyDue(one, time));
  if (due.length === 0) return undefined;
  const message = 'MustFillSurveys';
  const ask = async () => {
    await core.showMessage(message, [utils.series(due.map((group) => core.lan(group, 'MSGroupDesc')))]);
    core.run(() => core.addPanel('merch-marketsurvey'));
    return false;
  };
  return { message, ask };
}

function marketSurvey(facts: ExitFacts): Objection | undefined {
  return done('MSComprehensiveFrequencyRestriction', 'LastMSComprehensive', 'comprehensiveSurvey')(facts);
}

/** The company wants it each week unless it says otherwise: only where there is something to look at, and of those who are given this survey. */
function locationSurvey(facts: ExitFacts): Objection | undefined {
  const isGiven = facts.app.menu.offers("merch-comprehensivemarketsurvey.{featureCode:'LCMS'}");
  if (!isGiven || !facts.locations.some(({ HasItems }) => HasItems)) return undefined;
  const setting = 'LocationComprehensiveMarketSurveyFillingFrequency';
  return done(setting, 'LastLMSComprehensive', 'comprehensiveSurvey', 4)(facts);
}

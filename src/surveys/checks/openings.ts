/** What must be in order before a check is asked: that the supervisor is at work, stands where she checks, and has planned such a day. */
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import { getDistance } from '../../base/geoPoint.ts';
import { findPosition, isKnown } from '../../data/device/findPosition.ts';
import type { Objection, SlowCheck } from '../../ui/asking/agree.ts';
import { SurveyKind } from './recordTypes.ts';

interface Facts {
  app: App;
}
type OpeningCheck = SlowCheck<Facts>;

export const isAtWork = async ({ app }: Facts): Promise<Objection | undefined> =>
  app.survey.isAtWork ? undefined : { message: 'DoClockIn' };

/** One approval is enough for a day, however far away she is. Work that a killed app has left from yesterday needs another one. */
const forToday = ({ core }: App) => ({ day: dayNumber(core.getDate()) });

// Where she stands ----------------------------------------------------------------------------------------------------

interface Place {
  latitude: number | null | undefined;
  longitude: number | null | undefined;
  /** From this many metres away she is not there any more. */
  margin: number;
}

async function branch({ data, tolka }: App): Promise<Place> {
  const company = await data.transaction((tx) => tolka.getCompany(tx));
  return {
    latitude: company?.BranchLatitude,
    longitude: company?.BranchLongitude,
    margin: tolka.getSetting('GpsErrorMargin', 0),
  };
}

async function visitedCustomer({ core, customer, data, tolka }: App): Promise<Place> {
  const id = core.getIntSetting('VisitCustomerID', 0);
  const visited = await data.transaction((tx) => customer.getCustomer(tx, id));
  return {
    latitude: visited?.Latitude,
    longitude: visited?.Longitude,
    margin: tolka.getCustomerSetting('GpsErrorMargin', id, 0),
  };
}

/** If her position is not known, or that of the place, she counts as not being there. */
async function isAt(app: App, findPlace: (app: App) => Promise<Place>): Promise<boolean> {
  const found = await findPosition(app);
  const { latitude, longitude, margin } = await findPlace(app);
  if (!found?.ok || !isKnown(found.position) || !latitude || !longitude) return false;
  return getDistance(found.position.latitude, found.position.longitude, latitude, longitude) < margin;
}

const isThere =
  (findPlace: (app: App) => Promise<Place>, message: string): OpeningCheck =>
  async ({ app }) => {
    const isAsked = app.tolka.getSetting('GPSValidationIsMustToStartSurveyProcess', 0) !== 0;
    if (!isAsked || (await isAt(app, findPlace))) return undefined;
    return { message, approval: 'BRKGPS', covers: forToday(app) };
  };

// What is planned -----------------------------------------------------------------------------------------------------

/**
 * The values of `FieldAndAccompanyCheckCanBeDoneTogether` with which checks of shops, or of salesmen, need an approval on a day that is
 * planned for the other ones.
 */
const NO_FIELD_CHECKS = [3, 4];
const NO_ACCOMPANYING = [2, 4];

const isPlanned =
  (isForField: boolean, guarded: readonly number[], approval: string, message: string): OpeningCheck =>
  async ({ app }) => {
    if (!guarded.includes(app.tolka.getSetting('FieldAndAccompanyCheckCanBeDoneTogether', 0)))
      return undefined;
    const plan = await app.data.transaction((tx) => app.survey.getSurveyPlan(tx));
    if ((plan?.SurveyTypeID === SurveyKind.area) === isForField) return undefined;
    return { message, approval, covers: forToday(app) };
  };

export const openings = {
  field: [
    isThere(visitedCustomer, 'FieldGPS'),
    isPlanned(true, NO_FIELD_CHECKS, 'BRKFIELD', 'FieldNotAllowed'),
  ],
  accompany: [
    isThere(visitedCustomer, 'AccompanyGPS'),
    isPlanned(false, NO_ACCOMPANYING, 'BRKACCOMPANY', 'AccompanyNotAllowed'),
  ],
  vanAudit: [isAtWork, isThere(branch, 'VanAuditGPS')],
  vanMaintenance: [isAtWork, isThere(branch, 'VanMaintenanceGPS')],
} as const satisfies Record<string, readonly OpeningCheck[]>;
export type Opening = keyof typeof openings;

export const needsWorkingHours = (opening: Opening): boolean =>
  (openings[opening] as readonly OpeningCheck[]).includes(isAtWork);

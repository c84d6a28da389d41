import { dayNumber, toDateTolkaString } from '../base/dates.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { Geo } from '../data/tables/customers.ts';
import type { OwnerSurveyPlan } from '../data/tables/journey.ts';
import type { Owner } from '../data/tables/owner.ts';
import { type RecordName, recordNamed, recordTypes } from './checks/recordTypes.ts';

type Lan = 1 | 2 | 3 | 4;

/** The plan of a day. Its names are those of the area and of the salesman whom the supervisor is with. */
export type SurveyPlan = Pick<
  OwnerSurveyPlan,
  'SurveyTypeID' | 'DayPlanStatusID' | 'GeoID' | 'DayPlanNotes'
> & {
  OwnerID: number | null;
} & Pick<Geo, `GeoDescLan${Lan}`> &
  Pick<Owner, `OwnerDescLan${Lan}`>;

const PLAN_OF_DAY = sql<SurveyPlan, [day: number]>`
  SELECT p.SurveyTypeID, p.DayPlanStatusID, p.DayPlanNotes,
    p.GeoID, g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    p.CompanionOwnerID AS OwnerID, o.OwnerDescLan1, o.OwnerDescLan2, o.OwnerDescLan3, o.OwnerDescLan4
  FROM bfrdOwnerSurveyPlan p
  LEFT JOIN bfrdGeo g ON g.GeoID = p.GeoID
  LEFT JOIN bfrdOwner o ON o.OwnerID = p.CompanionOwnerID
  WHERE p.DayPlanDateInt = ?`;

export const surveyPlanOf = (tx: Transaction, day: number) => tx.getRecord(PLAN_OF_DAY, day);

/** The checks that were finished at this customer or outside a visit, in the order of their last results. */
const RECORDED = sql<{ id: number }, [day: number, customerId: number]>`
  SELECT SurveyRecordTypeID AS id FROM bfruSupervisorSurveyResults
  WHERE SurveyBatchDateInt = ? AND SurveyBatchCustomerID IN (0, ?) AND _IsPart IS NOT 1 AND ${isOwn()}
  GROUP BY SurveyRecordTypeID ORDER BY max(Id)`;

/** The step of the log with which a journey begins. */
const STARTED = sql<{ HHLogSerial: number }, [day: string]>`
  SELECT HHLogSerial FROM bfruHHUserLog
  WHERE HHActionID = 11 AND HHLogDate >= ? AND ${isOwn()} LIMIT 1`;

/** The checks that the work of a day has finished. */
export async function doneToday(tx: Transaction, now: Date, customerId: number): Promise<Set<RecordName>> {
  const recorded = (await tx.getData(RECORDED, dayNumber(now), customerId)).map(({ id }) => id);
  const done = new Set(recorded.flatMap((id) => recordNamed(id) ?? []));
  if (done.has('VanAuditCash')) done.add('VanAudit');
  if (await tx.getRecord(STARTED, toDateTolkaString(now))) done.add('StartJourney');
  // Whoever has clocked in again is at work, whatever came before.
  if (recorded.indexOf(recordTypes.ClockIn.id) > recorded.indexOf(recordTypes.ClockOut.id))
    done.delete('ClockOut');
  return done;
}

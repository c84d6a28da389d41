import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Geo } from '../data/tables/customers.ts';
import type { OwnerSurveyPlan } from '../data/tables/journey.ts';
import type { Owner } from '../data/tables/owner.ts';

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

/** What the survey supervisor does these days, whom she checks, and how the company wants it done. */
import { bfrdSupervisorOwners } from '../../src/data/tables/accessCards.ts';
import { bfrdOwnerSurveyPlan } from '../../src/data/tables/journey.ts';
import { bfrdOwner } from '../../src/data/tables/owner.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import { demo } from './demo.ts';
import { nameOf, salesmen, staff } from './owners.ts';

/** Typed in when she comes and when she goes. */
export const clockCodes = { in: '2468', out: '8642' };

const CENTRAL_RIYADH = 3;
const AREA = { SurveyTypeID: 1, GeoID: CENTRAL_RIYADH, DayPlanNotes: 'Look at the shelves of the new shops' };

/** Today she visits an area. Then she goes with Omar, trains Tariq, and audits the vans. */
const plans = [
  AREA,
  { SurveyTypeID: 2, CompanionOwnerID: staff.omar.OwnerID },
  { SurveyTypeID: 3, CompanionOwnerID: staff.tariq.OwnerID },
  { SurveyTypeID: 4 },
];

export default demo(({ days, role }) => {
  if (role !== 'surveyor') return [rows(bfrdOwnerSurveyPlan, [])];
  return [
    rows(
      bfrdOwnerSurveyPlan,
      plans.map((plan, day) => ({ DayPlanDateInt: days.number(day), DayPlanStatusID: 'A', ...plan })),
    ),
    // Whom she is with on those days. Her own row is the first, since it stands with the company's.
    rows(
      bfrdOwner,
      salesmen.map((salesman) => ({
        ...salesman,
        OwnerRefNo: `GV-${salesman.OwnerID}`,
        OwnerIsActive: 1 as const,
        BranchID: 1,
      })),
    ),
    rows(
      bfrdSupervisorOwners,
      salesmen.map((salesman) => ({
        SupervisorOwnerID: salesman.OwnerID,
        // She answers no codes of theirs.
        SupervisorOwnerACKey: 0,
        ...inLan('SupervisorOwnerDesc', nameOf(salesman)),
      })),
    ),
    rows(bfrdSetting, [
      setting('ClockInBarcode', clockCodes.in),
      setting('ClockOutBarcode', clockCodes.out),
      setting('ClockInOutReadMode', 0),
      setting('FieldAndAccompanyCheckCanBeDoneTogether', 4),
      setting('SurveyHHCanRetrieveInformationFromServer', 1),
      setting('UserCanEditSurveyProcess', 1),
    ]),
  ];
});

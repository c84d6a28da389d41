/** What a survey supervisor is to do today, as the company has it now. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { SurveyPlan, SurveyType } from '../../surveys/SurveyController.ts';
import { getCustomerInGoe, getCustomerInRoute } from './queries.ts';

/** The kinds of days that take a survey supervisor to customers. */
export const DayKind = { Area: 1, Accompany: 2, Training: 3 } as const;

/** The plan of a day, with the name of its kind. */
export type DayPlan = SurveyPlan & Partial<SurveyType>;

interface LoadedPlan {
  ok: true;
  plan: DayPlan;
  /** How many customers the supervisor may meet that way. */
  customers: number;
}

/** The value of `SupervisorStartFieldActivityMode` with which supervisors start like salesmen, whatever is planned. */
const WITHOUT_PLAN = 2;

export const needsPlan = ({ tolka }: App): boolean =>
  tolka.isOwnerType(tolka.SV_SERVAY) &&
  tolka.getSetting('SupervisorStartFieldActivityMode', 1) !== WITHOUT_PLAN;

/**
 * Reads the plan of today. Plans change overnight and at the supervisor's wish: the device synchronises when its own may be an
 * old one.
 */
export async function loadSurveyPlan(
  app: App,
  isChanged: boolean,
): Promise<LoadedPlan | { ok: false; message: string }> {
  const { core, data, survey } = app;
  const now = core.getDate();
  const isOfToday = toDateTolkaString(core.getDateSetting('lastSync', now)) === toDateTolkaString(now);
  if ((isChanged || !isOfToday) && !(await synchronise(app)))
    return { ok: false, message: 'ServerNotAvailable' };

  return data.transaction(async (tx) => {
    const plan = await survey.getSurveyPlan(tx);
    const kinds: (number | undefined)[] = Object.values(DayKind);
    if (!plan || !kinds.includes(plan.SurveyTypeID)) return { ok: false, message: 'SJNotPlaned' };
    if (plan.DayPlanStatusID !== 'A') return { ok: false, message: 'PlanNotApproved' };
    const kind = survey
      .fillOperationTable('surveyType')
      .find((one) => one.SurveyTypeID === plan.SurveyTypeID);
    const isArea = plan.SurveyTypeID === DayKind.Area;
    const customers = await (isArea ? getCustomerInGoe(tx, plan.GeoID ?? 0) : getCustomerInRoute(tx));
    return { ok: true, plan: { ...plan, ...kind }, customers };
  });
}

const synchronise = async ({ sync }: App): Promise<boolean> => (await sync.fullSync()).ok;

/**
 * Which blocks the company wants to be seen: it says so in its data, for each indicator and level of the journey, and tells supervisors
 * anew each day. What it has told stays until it tells something else.
 */
import type { App, AppType } from '../app.ts';
import { toDateTolkaString } from '../base/dates.ts';
import { JourneyLevel } from '../core/menu/menuEntries.ts';
import { askFigures, type Kept, keptFigures } from '../core/product/keptFigures.ts';
import type { Outcome } from '../data/outcomes.ts';
import type { RequestOptions } from '../data/sync/companyService.ts';
import type { SmartKpi } from '../data/tables/dashboard.ts';

type Flag = 'IsCompanyLevel' | 'IsTravelingLevel' | 'IsCustomerLevel';
const FLAGS: Readonly<Record<number, Flag>> = {
  [JourneyLevel.Company]: 'IsCompanyLevel',
  [JourneyLevel.Travelling]: 'IsTravelingLevel',
  [JourneyLevel.Customer]: 'IsCustomerLevel',
};

type View = Pick<SmartKpi, 'SmartKpiID' | Flag> & { IsShow: unknown };
export type ToldViews = { data?: View[]; HHUserID: number };

const VIEWS = 'SmartKPIView';
const TOLD: readonly AppType[] = ['KySupervisor'];

const userOf = ({ core }: App): number => core.getIntSetting('HHUserID', 0);

/** What supervisors are told; nothing for all others. */
export async function toldViews(app: App): Promise<Kept<ToldViews> | undefined> {
  const told = TOLD.includes(app.core.hhType) ? await keptFigures<ToldViews>(app, VIEWS) : undefined;
  return told?.HHUserID === userOf(app) ? told : undefined;
}

export function askViews(app: App, options?: RequestOptions): Promise<Outcome<ToldViews>> {
  const HHUserID = userOf(app);
  const question = { kpiName: VIEWS, operation: 'GetSmartKPIViewDetails', along: { HHUserID } };
  return askFigures(app, { ...question, fields: { hhUserId: HHUserID } }, options);
}

export function isShown(app: App, indicator: number, level: number, told?: ToldViews): boolean {
  const flag = FLAGS[level]!;
  const view = told?.data?.find(({ SmartKpiID }) => SmartKpiID === indicator);
  if (view) return Number(view.IsShow) === 1 && Number(view[flag]) === 1;
  const own = app.tolka.getSmartKpiDetails(indicator);
  return !own || (!own.IsHidden && own[flag] === 1);
}

/** Asks anew on each new day, while he goes on. Answers whether there is something new. */
export class DailyViews {
  #asked = '';

  async ask(app: App, told: Kept<ToldViews> | undefined): Promise<boolean> {
    const today = `${toDateTolkaString(app.core.getDate())} ${userOf(app)}`;
    const isNeeded = TOLD.includes(app.core.hhType) && !told?.toldAt.startsWith(today.slice(0, 8));
    if (!isNeeded || !app.device.isOnline || this.#asked === today) return false;
    this.#asked = today;
    return (await askViews(app, { silent: true })).ok;
  }
}

/** How the company scores a merchandiser's work. What it has told last is kept for home and the score cards, with the time of the telling. */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { keepFigures } from '../core/product/keptFigures.ts';
import type { Outcome } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import type { Fields } from '../data/sync/companyService.ts';
import type { ScoreElementKPI } from '../data/tables/visits.ts';

/** One thing that is scored. The scores are shares of 1. */
export interface ScoreElement {
  ScoreElementID: number;
  ScoreAchieve: number;
  ScoreWeight: number;
  ScoreValue: number;
  /** Of today alone: so much of so much. */
  ScoreAchievedValue?: number;
  ScoreTargetValue?: number;
}
export type Scores = Outcome<{ data: ScoreElement[] }>;

/** The name under which a card is kept, and the setting that says since when. */
type Card = readonly [kpiName: string, refreshed: string];
const MONTHLY: Card = ['MRCHSC', 'MRCHSCDate'];
const MONTH_TO_DATE: Card = ['MRCHMTDSC', 'MRCHSCMTDDate'];
const DAILY: Card = ['MRCHDLYSC', 'MRCHSCDLYDate'];

async function refresh(
  app: App,
  [kpiName, refreshed]: Card,
  operation: string,
  fields: Fields = {},
): Promise<Scores> {
  const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
  const told: Scores = await app.sync.request(operation, fields, { standard });
  if (!told.ok) return told;
  await keepFigures(app, kpiName, told.reply.data);
  app.core.setSetting(refreshed, toTolkaString(app.core.getDate()));
  return told;
}

export const getMonthlyScoreCardKPI = (app: App): Promise<Scores> =>
  refresh(app, MONTHLY, 'GetMonthlyScoreCardKPI');

/** What he has done since the last upload would be missing in his score: it is sent first. Where that fails he is told why. */
export async function getScoreCardScoreElementKPI(app: App, isMTDData: 0 | 1): Promise<Scores> {
  const sent = await app.sync.fullUpload();
  if (!sent.ok) {
    await app.sync.explain(sent);
    return { ok: false, reason: 'diverted', message: sent.message ?? '' };
  }
  return refresh(app, isMTDData === 1 ? MONTH_TO_DATE : DAILY, 'GetScoreCardScoreElementKPI', { isMTDData });
}

// Today, as the device counts it -----------------------------------------------------------------------------------------

export type TodayScore = Pick<ScoreElementKPI, 'ScoreElementID' | 'ScoreFactor' | 'ScoreFactorCount'>;

const ELEMENTS = sql<ScoreElementKPI & { ScoreAchieve: number }>`
  SELECT k.ScoreElementID, k.ScoreWeight, k.ScoreFactor, k.ScoreFactorCount, k.ScoreOrder, 0 AS ScoreAchieve,
    e.ScoreElementShortDescLan1, e.ScoreElementShortDescLan2, e.ScoreElementShortDescLan3, e.ScoreElementShortDescLan4
  FROM bfrdScoreCardScoreElementKPI k JOIN bfrdScoreElement e ON e.ScoreElementID = k.ScoreElementID
  WHERE k.ScoreWeight > 0 ORDER BY k.ScoreOrder, k.Id`;

/** Elements of which the figures of today tell all, or all but how much there is to do. */
const TOLD_TODAY: readonly number[] = [6, 7, 8, 9, 10, 13];
const COUNTED_TODAY = 12;
/** It has no figures of a day. */
const NOT_DAILY = 11;

/** The score elements with what was done of each until now, and today. */
export async function getDailyScoreCardKPI({ data }: App, today: readonly TodayScore[]) {
  const elements = await data.transaction((tx) => tx.getData(ELEMENTS));
  return elements.map((element) => {
    const { ScoreElementID: id, ScoreFactor, ScoreFactorCount } = element;
    const done = today.find(({ ScoreElementID }) => ScoreElementID === id);
    const [factor, count] = [done?.ScoreFactor ?? 0, done?.ScoreFactorCount ?? 0];
    if (id === NOT_DAILY) return { ...element, ScoreFactor: 0 };
    if (id === COUNTED_TODAY) return { ...element, ScoreFactor: factor };
    if (TOLD_TODAY.includes(id)) return { ...element, ScoreFactor: factor, ScoreFactorCount: count };
    return {
      ...element,
      ScoreFactor: ScoreFactor + factor,
      ScoreFactorCount: (ScoreFactorCount ?? 0) + count,
    };
  });
}

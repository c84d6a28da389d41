/** How the company scores a merchandiser's work. What it has told last is kept for home and the score cards, with the time of the telling. */
import type { App } from '../app.ts';
import { askFigures, type Question } from '../core/product/keptFigures.ts';
import type { Outcome } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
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

const ask = (app: App, question: Question): Promise<Scores> =>
  askFigures(app, question, { standard: ['dbVersion', 'companyId', 'ownerId'] });

export const getMonthlyScoreCardKPI = (app: App): Promise<Scores> =>
  ask(app, { kpiName: 'MRCHSC', operation: 'GetMonthlyScoreCardKPI' });

/** What he has done since the last upload would be missing in his score: it is sent first. Where that fails he is told why. */
export async function getScoreCardScoreElementKPI(app: App, isMTDData: 0 | 1): Promise<Scores> {
  const sent = await app.sync.fullUpload();
  if (!sent.ok) {
    await app.sync.explain(sent);
    return { ok: false, reason: 'diverted', message: sent.message ?? '' };
  }
  const kpiName = isMTDData === 1 ? 'MRCHMTDSC' : 'MRCHDLYSC';
  return ask(app, { kpiName, operation: 'GetScoreCardScoreElementKPI', fields: { isMTDData } });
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

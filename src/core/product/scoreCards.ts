/**
 * How the company scores a merchandiser's work, element by element. What it has told last is kept for home and for the screens that show the same
 * in depth:
 *
 *   const asked = await askScoreCard(app, 'today'); // sends what was done since the last upload, which would be missing in it
 *   const { today, month } = await readScoreCards(app);
 *   today?.total; // in percent; nothing was told of a day that has just begun
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asJoined } from '../../data/sync/asRows.ts';
import { bfrdScoreElement, type ScoreElementKPI } from '../../data/tables/visits.ts';
import { round, toFloat } from '../utils/numbers.ts';
import { askFigures, keptFigures, type Question } from './keptFigures.ts';

/** One thing that is scored, as the company tells it: in shares of 1. */
export interface ToldElement extends Partial<Record<`ScoreElementShortDescLan${1 | 2 | 3 | 4}`, string>> {
  ScoreElementID: number;
  ScoreAchieve: number;
  ScoreWeight: number;
  ScoreValue: number;
  /** Of today alone: so much of so much. */
  ScoreAchievedValue?: number | undefined;
  ScoreTargetValue?: number | undefined;
}
export type Scores = Outcome<{ data: ToldElement[] }>;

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

// The cards -------------------------------------------------------------------------------------------------------------

/** Each with the name under which its last answer is kept, and how many digits of its date have to be those of today: a day or a month. */
const CARDS = {
  today: { kpiName: 'MRCHDLYSC', digits: 8, ask: (app: App) => getScoreCardScoreElementKPI(app, 0) },
  month: { kpiName: 'MRCHMTDSC', digits: 6, ask: (app: App) => getScoreCardScoreElementKPI(app, 1) },
  card: { kpiName: 'MRCHSC', digits: 6, ask: getMonthlyScoreCardKPI },
} as const;
export type CardName = keyof typeof CARDS;
export const cardNames = Object.keys(CARDS) as CardName[];

/** In percent, as all of a card is. */
export interface ScoreElement extends ToldElement {
  ElementScore: number;
}

export interface ScoreCard {
  elements: readonly ScoreElement[];
  total: number;
}

const percent = (share: number | string | undefined): number => round(100 * toFloat(share), 6);

const amount = (value: number | undefined): number | undefined =>
  value == null ? undefined : toFloat(value);

/** Of what the company has answered, which may have another form than agreed. */
export function scoreCardOf(told: unknown): ScoreCard {
  const elements = (asJoined([bfrdScoreElement], told) as unknown as ToldElement[]).map((one) => ({
    ...one,
    ScoreAchievedValue: amount(one.ScoreAchievedValue),
    ScoreTargetValue: amount(one.ScoreTargetValue),
    ScoreAchieve: percent(one.ScoreAchieve),
    ScoreWeight: percent(one.ScoreWeight),
    ElementScore: percent(one.ScoreValue),
  }));
  const total = sumOf(elements, ({ ElementScore }) => ElementScore);
  return { elements, total: round(total, 6) };
}

/** Nothing of a time of which the company has not told yet. */
export type ScoreCards = Partial<Record<CardName, ScoreCard & { toldAt: string }>>;

/** An answer of yesterday tells nothing of today. */
export async function readScoreCards(app: App): Promise<ScoreCards> {
  const today = toDateTolkaString(app.core.getDate());
  const cards: ScoreCards = {};
  for (const name of cardNames) {
    const { digits, kpiName } = CARDS[name];
    const told = await keptFigures<{ data?: unknown }>(app, kpiName);
    if (told?.toldAt.startsWith(today.slice(0, digits)))
      cards[name] = { ...scoreCardOf(told.data), toldAt: told.toldAt };
  }
  return cards;
}

export const askScoreCard = (app: App, name: CardName): Promise<Scores> => CARDS[name].ask(app);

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

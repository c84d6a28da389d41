import { grouped } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { IS_ONLY_HERE } from '../../data/sync/upload/queries.ts';
import {
  ProductListId,
  type PromotedCategory,
  type PromotedItem,
  type PromoterActivity,
} from '../../data/tables/promoterActivity.ts';
import type { OfferedActivity } from './VisitorSurvey.ts';

const ACTIVITIES = sql<PromoterActivity>`SELECT * FROM bfrdPromoterActivity ORDER BY Id`;
const ITEMS = sql<PromotedItem>`SELECT * FROM bfrdPromoterActivityItem ORDER BY Id`;
const CATEGORIES = sql<PromotedCategory>`SELECT * FROM bfrdPromoterActivityItemCategory ORDER BY CategoryID`;

/** One of the answers to choose from, with its name in the languages. */
export interface Choice extends InLanguages<'Name'> {
  id: number;
  /** For which state it is offered, where not for all. */
  state: number | null;
}

const choices = (table: string, id: string, name: string, state = 'NULL') =>
  sql<Choice>`SELECT ${id} AS id, ${state} AS state, ${namesAs(name, 'Name')}
    FROM bfrdPromoterActivity${table} ORDER BY Id`;

/** What is answered with one of several, by the columns that take the answers. */
// biome-ignore format: a line for each question
const CHOICES = {
  PromoterActivityStateID: choices('State', 'PromoterActivityStateID', 'PromoterActivityStateName'),
  PromoterActivityVisitorTypeID: choices('VisitorType', 'PromoterActivityVisitorTypeID', 'PromoterActivityVisitorTypeName'),
  ReasonUseACID: choices('Reason', 'ReasonUseACID', 'ReasonUseACDesc', 'PromoterActivityStateID'),
  NationalityID: choices('Nationality', 'NationalityID', 'Nationality'),
  AgeRangeID: choices('AgeRange', 'AgeRangeID', 'AgeRangeName'),
};
export type ChoiceColumn = keyof typeof CHOICES;

export interface Offer {
  activities: readonly OfferedActivity[];
  categories: readonly PromotedCategory[];
  choices: Readonly<Record<ChoiceColumn, readonly Choice[]>>;
}

/** All that the company wants to have asked. */
export async function readOffer(tx: Transaction): Promise<Offer> {
  const activities = await tx.getKept(ACTIVITIES);
  const ofActivity = grouped(await tx.getKept(ITEMS), ({ PromoterActivityID }) => PromoterActivityID);
  const read = Object.entries(CHOICES).map(async ([name, query]) => [name, await tx.getKept(query)]);
  return {
    activities: activities.map((activity) => {
      const items = ofActivity.get(activity.PromoterActivityID) ?? [];
      const listed = (id: number) => items.filter(({ ItemStoreID }) => ItemStoreID === id);
      const { gift, other, own } = ProductListId;
      return { ...activity, items: { own: listed(own), other: listed(other), gift: listed(gift) } };
    }),
    categories: await tx.getKept(CATEGORIES),
    choices: Object.fromEntries(await Promise.all(read)),
  };
}

/** How many visitors there were today. */
export interface TodaysCount {
  PromoterActivityID: number;
  PromoterActivityStateID: number;
  visitors: number;
}
const TODAY = sql<TodaysCount, [day: string]>`
  SELECT PromoterActivityID, PromoterActivityStateID, count(*) AS visitors
  FROM bfrdPromoterActivitySurvey WHERE substr(PromoterActivitySurveyDate, 1, 8) = ? GROUP BY 1, 2`;
export const todaysVisitors = (tx: Transaction, now: Date) => tx.getData(TODAY, toDateTolkaString(now));

const SAVED = sql<{ Id: number }, [id: string]>`
  SELECT Id FROM bfrdPromoterActivitySurvey WHERE PromoterActivitySurveyGuid = ?`;
export const isSaved = async (tx: Transaction, id: string): Promise<boolean> =>
  (await tx.getRecord(SAVED, id)) !== undefined;

/** `isWaiting`: the company has not received it yet, and so does not count it. */
const OF_NUMBER = sql<{ VisitorName: string | null; isWaiting: 0 | 1 }, [activity: number, number: string]>`
  SELECT VisitorName, ${IS_ONLY_HERE} AS isWaiting FROM bfruPromoterActivitySurvey
  WHERE PromoterActivityID = ? AND VisitorMobile = ? ORDER BY Id`;
/** The surveys of a number that were made on this device for the same activity, by whomever. */
export const surveysOfNumber = (tx: Transaction, activity: PromoterActivity, mobile: string) =>
  tx.getData(OF_NUMBER, activity.PromoterActivityID, mobile);

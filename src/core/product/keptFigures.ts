/**
 * Figures that only the company knows: sales of a month, targets, scores. Its last answer stays, with its time, and is there
 * without a network too:
 *
 *   const asked = await askFigures(app, { kpiName: 'SalesSummary', operation: 'GetMTDSalesSummaryKPI' });
 *   const kept = await keptFigures<{ data: unknown }>(app, 'SalesSummary');
 *   if (kept) utils.getTimeStamp(kept.toldAt);
 *
 * A failure changes neither. Another salesman, who gets the device later, does not see them.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Outcome } from '../../data/outcomes.ts';
import type { Fields, RequestOptions } from '../../data/sync/companyService.ts';

export interface Question {
  /** Under this name the answer is kept, in the place of the one before. */
  kpiName: string;
  operation: string;
  fields?: Fields;
  /** What the device knows at that moment and the company does not, to be kept with the answer. */
  along?: object;
}

export type Kept<Answer> = Answer & { toldAt: string; ownerId: number };

export async function askFigures<Answer extends object>(
  app: App,
  { along, fields, kpiName, operation }: Question,
  options?: RequestOptions,
): Promise<Outcome<Answer>> {
  // An answer that comes after midnight is of the day before.
  const askedAt = app.core.getDate();
  const place = ++askings;
  const asked = await app.sync.request<Answer>(operation, fields, options);
  if (asked.ok && isNewest(app, kpiName, place))
    await keepFigures(app, kpiName, { ...asked.reply, ...along }, askedAt);
  return asked;
}

let askings = 0;
/** Of the answers that are kept, which question was asked when. */
const answered = new WeakMap<App, Map<string, number>>();

/** What was asked last counts, in whatever order the answers come. */
function isNewest(app: App, kpiName: string, place: number): boolean {
  const places = answered.get(app) ?? new Map<string, number>();
  if (place < (places.get(kpiName) ?? 0)) return false;
  answered.set(app, places.set(kpiName, place));
  return true;
}

/** For those who have made something of the answer, or got it with another question. A device that has no room for it has been told all the same. */
export async function keepFigures(
  { core, data }: App,
  kpiName: string,
  answer: object,
  at = core.getDate(),
): Promise<void> {
  const [ownerId, toldAt] = [core.getIntSetting('ownerId', 0), toTolkaString(at)];
  try {
    await data.objects.put('KpiStore', { ...answer, kpiName, ownerId, toldAt });
  } catch (error) {
    core.messages.logDefect(error);
  }
}

export async function keptFigures<Answer extends object>(
  { core, data }: App,
  kpiName: string,
): Promise<Kept<Answer> | undefined> {
  const kept = await data.objects.get<Kept<Answer>>('KpiStore', kpiName);
  // Earlier versions kept parts of an answer, without its time.
  return kept?.toldAt && kept.ownerId === core.getIntSetting('ownerId', 0) ? kept : undefined;
}

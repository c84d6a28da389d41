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

/** When it was told, and whose it is. */
export interface Signed {
  toldAt: string;
  ownerId: number;
}

export type Kept<Answer> = Answer & Signed;

/** What the company answers stands in the outcome as it is kept, so that a device without room for it shows it all the same. */
export async function askFigures<Answer extends object>(
  app: App,
  { along, fields, kpiName, operation }: Question,
  options?: RequestOptions,
): Promise<Outcome<Kept<Answer>>> {
  // An answer that comes after midnight is of the day before, and his who had the device then.
  const signed = signOf(app);
  const place = ++askings;
  const asked = await app.sync.request<Answer>(operation, fields, options);
  if (!asked.ok) return asked;
  const reply = { ...asked.reply, ...along, ...signed };
  if (isNewest(app, kpiName, place)) await keepFigures(app, kpiName, reply, signed);
  return { ok: true, reply };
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

/** For those who have made something of the answer, or got it with another question. */
export async function keepFigures(
  app: App,
  kpiName: string,
  answer: object,
  signed = signOf(app),
): Promise<void> {
  try {
    await app.data.objects.put('KpiStore', { ...answer, ...signed, kpiName });
  } catch (error) {
    app.core.messages.logDefect(error);
  }
}

/** Whose figures are asked for now, and when. */
const signOf = ({ core }: App): Signed => ({
  toldAt: toTolkaString(core.getDate()),
  ownerId: core.getIntSetting('ownerId', 0),
});

export async function keptFigures<Answer extends object>(
  { core, data }: App,
  kpiName: string,
): Promise<Kept<Answer> | undefined> {
  const kept = await data.objects.get<Kept<Answer>>('KpiStore', kpiName);
  // Earlier versions kept parts of an answer, without its time.
  return kept?.toldAt && kept.ownerId === core.getIntSetting('ownerId', 0) ? kept : undefined;
}

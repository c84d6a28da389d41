/**
 * A supervisor asks the company about her salesmen, with one of the questions of `teamFigures.ts`:
 *
 *   const asked = await askTeam(app, workSummary); // all of them, today
 *   if (asked.ok) asked.reply.figures?.InvoiceCount;
 *   const told = await keptTeam(app, workSummary); // as it was told last, without a network too
 *
 * A screen with salesmen and days of its own names itself, so that home goes on showing the team's day:
 *
 *   const place = { screen: 'supervisor-worksummarydetails' };
 *   await askTeam(app, workSummary, { ...place, owners: [106], from, to });
 *   await keptTeam(app, workSummary, place);
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { Fields, RequestOptions } from '../../data/sync/companyService.ts';
import { inLanguages, int, type Row, type Table } from '../../data/tables/table.ts';
import { askFigures, type Kept, keepFigures, keptFigures, type Signed } from './keptFigures.ts';

/** The lists of an answer, as the service numbers them. */
export type Lists = Partial<Record<'data' | 'data1' | 'data2' | 'data3' | 'data4' | 'data5', unknown>>;

/** For whom and of what, none for all of them, and for which days. */
interface Asked {
  owners: readonly number[];
  categories: readonly number[];
  from: string;
  to: string;
}

/** The same as a screen asks it: without days it is today, or as far back as the question goes. */
export interface About {
  owners?: readonly number[];
  categories?: readonly number[];
  from?: Date | undefined;
  to?: Date | undefined;
}

export interface TeamQuestion<Figures> {
  kpiName: string;
  operation: string;
  fields: (asked: Asked & { selectedOwners: string; hhUserId: number }) => Fields;
  /** The day from which on it is asked; today without it. */
  since?: (today: Date) => Date;
  /** Which list of the answer tells who belongs to the team. */
  team?: keyof Lists;
  /** Nothing where the company has nothing to tell. With the team as it is known, for answers that name people without their ids. */
  read: (answer: Lists, team?: readonly Salesman[]) => Figures | undefined;
}

export interface TeamFigures<Figures> extends Asked {
  figures: Figures | undefined;
  toldAt: string;
}

interface Place {
  /** The code of a screen that has an answer of its own. */
  screen?: string;
}

const nameOf = ({ kpiName }: TeamQuestion<unknown>, { screen }: Place): string =>
  screen ? `${kpiName} ${screen}` : kpiName;

export async function askTeam<Figures>(
  app: App,
  question: TeamQuestion<Figures>,
  about: Place & About = {},
  options?: RequestOptions,
): Promise<Outcome<TeamFigures<Figures>>> {
  const { fields, operation, since, team } = question;
  const { categories = [], to = app.core.getDate() } = about;
  const { from = since ? since(to) : to } = about;
  const owners = await stillInTeam(app, about.owners ?? []);
  // A clock that was set back may have left her first day in the future.
  const asked: Asked = {
    owners,
    categories,
    from: toTolkaString(new Date(Math.min(Number(from), Number(to)))),
    to: toTolkaString(to),
  };
  const told = await askFigures<Lists & Asked>(
    app,
    {
      kpiName: nameOf(question, about),
      operation,
      along: asked,
      fields: fields({
        ...asked,
        selectedOwners: owners.join(','),
        hhUserId: app.core.getIntSetting('HHUserID', 0),
      }),
    },
    options,
  );
  if (!told.ok) return told;
  const { ownerId, toldAt } = told.reply;
  if (team) await keepTeam(app, told.reply[team], { ownerId, toldAt });
  return { ok: true, reply: { success: true, ...figuresIn(question, told.reply, await readTeam(app)) } };
}

export async function keptTeam<Figures>(
  app: App,
  question: TeamQuestion<Figures>,
  place: Place = {},
): Promise<TeamFigures<Figures> | undefined> {
  const kept: Kept<Lists & Asked> | undefined = await keptFigures(app, nameOf(question, place));
  return kept?.owners && figuresIn(question, kept, await readTeam(app));
}

const figuresIn = <Figures>(
  { read }: TeamQuestion<Figures>,
  told: Kept<Lists & Asked>,
  team: readonly Salesman[],
): TeamFigures<Figures> => {
  const { categories = [], from, owners, to, toldAt } = told;
  return { from, owners, categories, to, toldAt, figures: read(told, team) };
};

// Who belongs to it ---------------------------------------------------------------------------------------------------

const TEAM = 'SupOwnrs';
export const salesman = { OwnerID: int, ...inLanguages('OwnerDesc') };
export type Salesman = Row<Table<typeof salesman>>;

/** Many answers tell them. It is one list. */
export async function keepTeam(app: App, rows: unknown, told?: Signed): Promise<void> {
  const data = asRows({ columns: salesman }, rows, ['OwnerID']);
  if (data.length > 0) await keepFigures(app, TEAM, { data }, told);
}

/** Nobody is asked for who has left it. Where all of them have, that is everybody again. */
async function stillInTeam(app: App, owners: readonly number[]): Promise<readonly number[]> {
  const team = owners.length > 0 ? await readTeam(app) : [];
  return team.length > 0 ? owners.filter((id) => team.some(({ OwnerID }) => OwnerID === id)) : owners;
}

/** Her salesmen, as they were told last. */
export const readTeam = async (app: App): Promise<Salesman[]> =>
  asRows({ columns: salesman }, (await keptFigures<Lists>(app, TEAM))?.data, ['OwnerID']);

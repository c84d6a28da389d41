/**
 * What her team has done, in depth: a block of home, opened. A dashboard says what is asked and how the answer looks. That the last answer is there at
 * once, how old it is, for whom and for which days, and the search in it are the same for all of them:
 *
 *   class WorkController extends DashboardController<TeamWork> {
 *     readonly question = teamWork;
 *     override readonly days = 'period';
 *   }
 *
 * `dashboard(screen, (figures) => html`…`)` draws it. A question that home asks as well has one name there and here, so that she sees the figures that
 * she has tapped on.
 */
import { toTolkaDate } from '../../base/dates.ts';
import {
  type About,
  askTeam,
  keptTeam,
  readTeam,
  type Salesman,
  type TeamFigures,
  type TeamQuestion,
} from '../../core/product/teamFigures.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Failure, tellWhy } from '../../data/outcomes.ts';
import type { KeyTap } from '../../kit/label.ts';
import { askWhose } from '../../ui/dynamic-filter/askWhose.ts';

export abstract class DashboardController<
  Figures,
  Config extends object = object,
> extends ScreenController<Config> {
  abstract readonly question: TeamQuestion<Figures>;
  /** Whether she chooses the days as well: one, or the first and the last. */
  readonly days: 'one' | 'period' | undefined;
  /** Whose figures she has chosen holds when she comes back. Elsewhere it is the whole team again. */
  readonly remembersOwners: boolean = false;
  /** What else can be tapped, by the part of the key before "_"; what comes behind it is handed over: `Items_12`. */
  readonly keys: Readonly<Record<string, (id: string) => unknown>> = {};

  /** The answer that is shown. */
  told: TeamFigures<Figures> | undefined;
  team: readonly Salesman[] = [];
  isAsking = false;
  /** Why there is no newer one. */
  failure: Failure | undefined;
  searchText = '';
  /** The rows whose figures are open. */
  readonly open = new Set<string>();

  #askings = 0;

  async initPanel(): Promise<void> {
    const { app, place, question } = this;
    const [own, atHome] = [await keptTeam(app, question, place), await keptTeam(app, question)];
    this.told = own && atHome && atHome.toldAt > own.toldAt ? atHome : (own ?? atHome);
    this.team = await readTeam(app);
    const owners = this.remembersOwners ? this.shown.owners : [];
    this.run(() => this.ask({ ...this.shown, owners }));
  }

  get place() {
    return { screen: this.panelCode };
  }

  /** For whom and when it is shown. Days that ended on the day of the answer go on until today. */
  get shown() {
    const { days, told } = this;
    const { categories = [], owners = [] } = told ?? {};
    const dayOf = (moment = '') => moment.slice(0, 8);
    const isCurrent = dayOf(told?.to) === dayOf(told?.toldAt);
    const isOneDay = dayOf(told?.from) === dayOf(told?.to);
    const from = days && !(isCurrent && isOneDay) ? toTolkaDate(told?.from) : undefined;
    return { owners, categories, from, to: days && !isCurrent ? toTolkaDate(told?.to) : undefined };
  }

  /** The figures stay as they are until others come. What was asked last counts. */
  async ask(about: About = this.shown): Promise<void> {
    const { app, core, place, question } = this;
    const asking = ++this.#askings;
    this.isAsking = true;
    core.redraw();
    const asked = await askTeam(app, question, { ...about, ...place }, { silent: true });
    if (asking !== this.#askings) return;
    this.isAsking = false;
    this.failure = asked.ok ? undefined : asked;
    if (asked.ok) {
      this.told = await keptTeam(app, question, place);
      this.team = await readTeam(app);
    } else if (asked.reason === 'notAssigned') await tellWhy(core, asked);
    core.redraw();
  }

  /** Some salesmen, goods or days alone. */
  get isNarrow(): boolean {
    const { categories, from, owners, to } = this.shown;
    return owners.length > 0 || categories.length > 0 || Boolean(from ?? to);
  }

  /** What the filter offers besides. */
  get categories(): readonly { CategoryID: number }[] {
    return [];
  }

  async #filter(): Promise<void> {
    const { app, categories, days, shown, team } = this;
    const today = this.now();
    const listOf = (ids: readonly number[]) => (ids.length > 0 ? ids : undefined);
    const chosen = await askWhose(
      app,
      { salesmen: team, categories, days },
      {
        owners: listOf(shown.owners),
        categories: listOf(shown.categories),
        from: shown.from ?? today,
        to: shown.to ?? today,
      },
    );
    if (!chosen) return;
    const { from, owners = [], to } = chosen;
    await this.ask({ owners, categories: chosen.categories ?? [], from, to });
  }

  async onDashboardLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const [name = '', id = ''] = key.split(/_(.*)/s);
    if (key === 'Refresh') {
      if (!this.isAsking) await this.ask();
    } else if (key === 'Filter') await this.#filter();
    else if (name === 'Expand') {
      if (!this.open.delete(id)) this.open.add(id);
    } else await this.keys[name]?.(id);
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
  }
}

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
import { getDateMonth, toDateTolkaString, toTolkaDate } from '../../base/dates.ts';
import {
  type About,
  askTeam,
  keptTeam,
  readTeam,
  type Salesman,
  type TeamFigures,
  type TeamQuestion,
} from '../../core/product/askTeam.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { type Failure, tellWhy } from '../../data/outcomes.ts';
import type { KeyTap } from '../../kit/label.ts';
import { askWhose } from '../../ui/dynamic-filter/askWhose.ts';

const dayOf = (moment = ''): string => moment.slice(0, 8);
const isSameDay = (one: Date | undefined, other: Date): boolean =>
  one !== undefined && toDateTolkaString(one) === toDateTolkaString(other);

export abstract class DashboardController<
  Figures,
  Config extends object = object,
> extends ScreenController<Config> {
  abstract readonly question: TeamQuestion<Figures>;
  /** Whether she chooses the days as well: one, or the first and the last. */
  readonly days: 'one' | 'period' | undefined;
  /** Whose figures she has chosen holds when she comes back. Elsewhere it is again whom home shows: mostly the whole team. */
  readonly remembersOwners: boolean = false;
  /** All salesmen are here, however many of them she looks at: the company need not be asked for some. */
  readonly narrowsHere: boolean = false;
  /** Home has asked for less than is shown here. Its answer only helps out until there is one of this day. */
  readonly tellsMore: boolean = false;
  /** What else can be tapped, by the part of the key before "_"; what comes behind it is handed over: `Items_12`. */
  readonly keys: Readonly<Record<string, (id: string, element?: HTMLElement) => unknown>> = {};

  /** The answer that is shown. */
  told: TeamFigures<Figures> | undefined;
  team: readonly Salesman[] = [];
  isAsking = false;
  /** Why there is no newer one. */
  failure: Failure | undefined;
  searchText = '';
  /** The rows whose figures are open. */
  readonly open = new Set<string>();
  /** Whose or which row has the inner page that is open now. */
  rowId = 0;

  #heading: () => Titlebar = () => ({});
  #askings = 0;
  /** What she has asked for in vain. */
  #unanswered: About | undefined;
  /** For whom home shows it. */
  #atHome: readonly number[] | undefined;
  /** Whom she looks at of those who are here; everybody without it. */
  #chosen: readonly number[] | undefined;

  async initPanel(): Promise<void> {
    const { app, place, question } = this;
    const [own, atHome] = [await keptTeam(app, question, place), await keptTeam(app, question)];
    this.told = own;
    if (atHome && !(own && this.#holds(own, atHome))) this.told = atHome;
    this.team = await readTeam(app);
    this.openPage({ name: 'rows' });
    this.#atHome = atHome?.owners;
    this.run(() => this.ask(this.asksFirst));
  }

  /** For whom and when it is asked as soon as it is open. */
  get asksFirst(): About {
    return { ...this.shown, owners: this.remembersOwners ? this.shown.owners : this.#atHome };
  }

  /** She has tapped on a figure at home, and wants that day whatever she has chosen here before. */
  get isOfHome(): boolean {
    return false;
  }

  get place() {
    return { screen: this.panelCode };
  }

  /** Whether the answer that was asked here stays, although home may have a newer one. */
  #holds(own: TeamFigures<Figures>, atHome: TeamFigures<Figures>): boolean {
    if (this.isOfHome && dayOf(own.to) !== dayOf(atHome.to)) return false;
    const isOfHerDays = this.shown.from ?? this.shown.to;
    return (
      own.toldAt >= atHome.toldAt || (this.tellsMore && (Boolean(isOfHerDays) || own.to >= dayOf(atHome.to)))
    );
  }

  /**
   * For whom and when it is shown, nobody and nothing named for all of them. Days that ended on the day of the answer go on until today, and what was
   * the month so far is that of the month that goes on now.
   */
  get shown() {
    const { days, told } = this;
    const { categories = [] } = told ?? {};
    const owners = this.narrowsHere ? this.#chosen : told?.owners.length ? told.owners : undefined;
    const isCurrent = dayOf(told?.to) === dayOf(told?.toldAt);
    const isOneDay = dayOf(told?.from) === dayOf(told?.to);
    const isMonthSoFar = isCurrent && dayOf(told?.from) === `${told?.to.slice(0, 6)}01`;
    const first = isMonthSoFar ? getDateMonth(this.now()) : toTolkaDate(told?.from);
    const from = days && !(isCurrent && isOneDay) ? first : undefined;
    return { owners, categories, from, to: days && !isCurrent ? toTolkaDate(told?.to) : undefined };
  }

  /** The figures stay as they are until others come. What was asked last counts, and is asked again if nobody has answered. */
  async ask(about: About = this.#unanswered ?? this.shown): Promise<void> {
    const { app, core, place, question } = this;
    const asking = ++this.#askings;
    this.isAsking = true;
    core.redraw();
    const owners = this.narrowsHere ? [] : about.owners;
    const asked = await askTeam(app, question, { ...about, owners, ...place }, { silent: true });
    if (asking !== this.#askings) return;
    this.isAsking = false;
    this.failure = asked.ok ? undefined : asked;
    this.#unanswered = asked.ok ? undefined : about;
    if (asked.ok) {
      this.told = asked.reply;
      this.team = await readTeam(app);
      this.changeLanguage();
    } else if (asked.reason === 'notAssigned' && core.activePanel === this) await tellWhy(core, asked);
    core.redraw();
  }

  /** Some salesmen, goods or days alone. */
  get isNarrow(): boolean {
    const { categories, from, owners, to } = this.shown;
    return owners !== undefined || categories.length > 0 || Boolean(from ?? to);
  }

  /** What the filter offers besides. */
  get categories(): readonly { CategoryID: number }[] {
    return [];
  }

  async #filter(): Promise<void> {
    const { app, categories, days, shown, team } = this;
    const today = this.now();
    const chosen = await askWhose(
      app,
      { salesmen: team, categories, days },
      {
        owners: this.narrowsHere ? this.#chosen : shown.owners,
        categories: shown.categories.length > 0 ? shown.categories : undefined,
        from: shown.from ?? today,
        to: shown.to ?? today,
      },
    );
    if (!chosen) return;
    const { from, owners, to } = chosen;
    if (this.narrowsHere) this.narrow(owners);
    const isOfSameDays = isSameDay(from, shown.from ?? today) && isSameDay(to, shown.to ?? today);
    if (!(this.narrowsHere && isOfSameDays))
      await this.ask({ owners, categories: chosen.categories ?? [], from, to });
  }

  /** Goes on with some of the salesmen who are here, or with everybody. */
  narrow(owners: readonly number[] | undefined): void {
    this.#chosen = owners;
  }

  /** Those of the rows here whom she has chosen. */
  chosenOf<Row>(rows: readonly Row[], idOf: (row: Row) => number): readonly Row[] {
    const chosen = this.#chosen;
    return chosen ? rows.filter((row) => chosen.includes(idOf(row))) : rows;
  }

  /** What belongs to a row has a page of its own, under its name. Each answer brings new figures there too. */
  openRow(id: number, heading: () => Titlebar): void {
    this.rowId = id;
    this.#heading = heading;
    this.openPage({ name: 'row' });
    this.changeLanguage();
  }

  changeLanguage(): void {
    if (this.page?.name === 'row') this.titlebar = { option2: 'titlebarSearch', ...this.#heading() };
  }

  async onDashboardLabelTap({ element, key }: KeyTap): Promise<void> {
    const [name = '', id = ''] = key.split(/_(.*)/s);
    if (key === 'Refresh') {
      if (!this.isAsking) await this.ask();
    } else if (key === 'Filter') await this.#filter();
    else if (name === 'Expand') {
      if (!this.open.delete(id)) this.open.add(id);
    } else if (name === 'Picture') {
      const [mediaType, mediaId] = id.split('_').map(Number);
      await this.core.addPanelModal('core-fullimage', {
        RecordData: {},
        fieldName: 'Thumbnail',
        ...(mediaType && mediaId && { mediaType, mediaId }),
      });
    } else await this.keys[name]?.(id, element);
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
  }
}

/**
 * What exceptions and tasks are narrowed by, one filter for their screens. What is unticked there is not shown, and what comes later is:
 *
 *   readonly filter = new SmartFilter<TrackedTask>(this, { due: 'TaskToDate', asksPlanned: true });
 *   if (await this.filter.ask(this.tasks)) this.showTasks();
 *   this.tasks.filter(this.filter.admits);
 *
 * The title bar says that it is on, with `this.filter.titlebar({ title })`.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toDateTolkaString } from '../base/dates.ts';
import { type InLanguages, namesFrom } from '../base/names.ts';
import { type Translations, texts } from '../base/translations.ts';
import type { TrackedException, TrackedTask } from '../core/product/exceptions.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Titlebar } from '../core/screens/screen.ts';
import { compareValues, RecordStore } from '../data/RecordStore.ts';
import { icon } from '../kit/icon.ts';
import { bringIntoView } from '../kit/scroll.ts';
import {
  type Caption,
  type CheckListTab,
  captionOf,
  type DayTab,
  type FilterRow,
  showDynamicFilter,
} from '../ui/dynamic-filter/showDynamicFilter.ts';
import { importanceNames } from './texts.ts';

type Tracked = TrackedException | TrackedTask;
type FilterID = FilterRow['FilterID'];

const words = texts({
  importance: ['Importance', 'الأهمية', 'Importance'],
  status: ['Status', 'الحالة', 'Statut'],
  noticed: ['Exception', 'الاستثناء', 'Exception'],
  about: ['About', 'بخصوص', 'Concerne'],
  customers: ['Customers', 'العملاء', 'Clients'],
  salesmen: ['Salesmen', 'المندوبون', 'Vendeurs'],
  names: ['Names', 'الأسماء', 'Noms'],
  area: ['Area', 'المنطقة', 'Zone'],
  due: ['Due on', 'تُستحق في', 'À faire le'],
  expiry: ['Ends on', 'تنتهي في', 'Se termine le'],
  planning: ['Planning', 'الجدولة', 'Planification'],
  planned: ['Planned', 'مجدولة', 'Planifiées'],
  notPlanned: ['Not planned', 'غير مجدولة', 'Non planifiées'],
  none: ['None', 'بدون', 'Sans'],
  showAll: ['Show all', 'عرض الكل', 'Tout afficher'],
});

/** What rows are ticked by: each value that they have is one to tick, what has none is ticked by its own row. */
interface Criterion {
  name: Translations;
  idOf: (row: Tracked) => FilterID | null;
  captionOf: (row: Tracked) => Caption;
  /** Its values have an order of their own; others go by their names. */
  isOrdered?: true;
}

/**
 * Hands on a row's names under the field name that the dialog shows, so that GeoDescLan1 is found
 * as FilterDescLan1. The cast is needed because the type of a row does not promise these fields.
 */
const named =
  (field: 'GeoDesc' | 'ExceptionDesc' | 'Status' | 'TargetDesc') =>
  (row: Tracked): Caption =>
    namesFrom(row as Partial<InLanguages<typeof field>>, field, 'FilterDesc');

const CRITERIA: readonly Criterion[] = [
  {
    name: words.importance,
    idOf: (row) => row.ExceptionImportanceID,
    captionOf: ({ ExceptionImportanceID }) =>
      captionOf(importanceNames[ExceptionImportanceID!] ?? words.none),
    isOrdered: true,
  },
  { name: words.status, idOf: (row) => row.StatusID, captionOf: named('Status'), isOrdered: true },
  { name: words.noticed, idOf: (row) => row.ExceptionID, captionOf: named('ExceptionDesc') },
  { name: words.area, idOf: (row) => row.GeoID, captionOf: named('GeoDesc') },
  {
    name: words.about,
    // These ids are made up here and also set the order, customers first. They must not be 0,
    // which is NONE. Each row gets one of the two, so this list has no row None.
    idOf: ({ TargetCustomerID }) => (TargetCustomerID ? 1 : 2),
    captionOf: ({ TargetCustomerID }) => captionOf(TargetCustomerID ? words.customers : words.salesmen),
    isOrdered: true,
  },
  { name: words.names, idOf: (row) => row.Target, captionOf: named('TargetDesc') },
];

/**
 * Kept out of CRITERIA because only screens that pass `asksPlanned` offer it.
 */
const PLANNING: Criterion = {
  name: words.planning,
  idOf: ({ TaskScheduleDate }) => (TaskScheduleDate ? 1 : 2),
  captionOf: ({ TaskScheduleDate }) => captionOf(TaskScheduleDate ? words.planned : words.notPlanned),
  isOrdered: true,
};

/**
 * Takes the place of a missing id, in `admits` and in #tabOf alike. A real id of 0 would fall
 * together with it.
 */
const NONE = 0;

export class SmartFilter<Row extends Tracked> {
  readonly #screen: ScreenController;
  readonly #due: keyof Row & string;
  readonly #criteria: readonly Criterion[];
  /**
   * Only criteria with at least one unticked value are in here, so its size is the number of lists
   * that narrow. The map is replaced as a whole, never changed in place.
   */
  #unticked: ReadonlyMap<Criterion, ReadonlySet<FilterID>> = new Map();
  #dueOn: Date | undefined;
  #endsOn: Date | undefined;

  /** `due` is the field with the day that something is due on. */
  constructor(
    screen: ScreenController,
    { asksPlanned = false, due }: { due: keyof Row & string; asksPlanned?: boolean },
  ) {
    this.#screen = screen;
    this.#due = due;
    this.#criteria = asksPlanned ? [...CRITERIA, PLANNING] : CRITERIA;
  }

  /** By how many of its conditions it narrows the list. */
  get #applied(): number {
    // Medium and Low unticked and a day chosen for what is due make 2: one list and one day.
    return this.#unticked.size + [this.#dueOn, this.#endsOn].filter(Boolean).length;
  }
  get isApplied(): boolean {
    return this.#applied > 0;
  }

  clear(): void {
    this.#unticked = new Map();
    this.#dueOn = undefined;
    this.#endsOn = undefined;
  }

  /**
   * An arrow function in a field, so that it can be handed to filter() as it is and keeps its
   * `this`. A row must pass both days and all lists; without any condition each row passes.
   */
  readonly admits = (row: Row): boolean =>
    isOn(row[this.#due] as string | null, this.#dueOn) &&
    isOn(row.TaskExpiryDate, this.#endsOn) &&
    [...this.#unticked].every(([{ idOf }, values]) => !values.has(idOf(row) ?? NONE));

  /** Whether it was applied. `rows` are all that there are. */
  async ask(rows: readonly Row[]): Promise<boolean> {
    // A list with a single value offers no choice and is left out, unless something in it is
    // unticked: without its tab that could not be ticked again.
    const lists = this.#criteria
      .map((criterion) => ({ criterion, tab: this.#tabOf(criterion, rows) }))
      .filter(({ criterion, tab }) => tab.FilterStore.totalCount > 1 || this.#unticked.has(criterion));
    // The dialog writes the chosen day into this object and the next one, which is why they are
    // kept in variables and read again after the answer.
    const due: DayTab = { ...captionOf(words.due), Selected: 0, filterType: 3, day: this.#dueOn };
    const ends: DayTab = { ...captionOf(words.expiry), Selected: 0, filterType: 3, day: this.#endsOn };
    const answer = await showDynamicFilter(this.#screen.app, {
      FilterList: [...lists.map(({ tab }) => tab), due, ends],
    });
    // Whoever leaves without applying keeps the filter as it was, since nothing has been taken
    // over yet.
    if (!answer) return false;
    // Built anew from the tabs. Lists where all is ticked are dropped, else `isApplied` would stay
    // true. An unticked value that no row has any longer is forgotten here.
    this.#unticked = new Map(
      lists
        .map(({ criterion, tab }) => [criterion, untickedIn(tab)] as const)
        .filter(([, unticked]) => unticked.size > 0),
    );
    this.#dueOn = due.day;
    this.#endsOn = ends.day;
    return true;
  }

  /**
   * Collects the values that the rows have, each once, with the caption of the first row that has
   * it. A value is ticked unless it was unticked before, so new values start ticked.
   */
  #tabOf(criterion: Criterion, rows: readonly Row[]): CheckListTab {
    const unticked = this.#unticked.get(criterion);
    const values = new Map<FilterID, FilterRow>();
    for (const row of rows) {
      const FilterID = criterion.idOf(row) ?? NONE;
      if (values.has(FilterID)) continue;
      const caption = FilterID === NONE ? captionOf(words.none) : criterion.captionOf(row);
      values.set(FilterID, { ...caption, FilterID, isChecked: unticked?.has(FilterID) ? 0 : 1 });
    }
    const place = (row: FilterRow) =>
      criterion.isOrdered ? row.FilterID : this.#screen.lan(row, 'FilterDesc');
    const FilterStore = new RecordStore(values.values());
    const isNone = ({ FilterID }: FilterRow) => Number(FilterID === NONE);
    // None comes last whatever the order: its 1 against the 0 of any other row decides before the
    // places are compared. The rest go by id, or by name in the user's language.
    FilterStore.sort((a, b) => isNone(a) - isNone(b) || compareValues(place(a), place(b)));
    return { ...captionOf(criterion.name), Selected: 0, filterType: 1, hidesIds: true, FilterStore };
  }

  // How it shows --------------------------------------------------------------------------------------------------

  titlebar(bar: Titlebar): Titlebar {
    // `bar` comes last, so a screen can override any of these. A count of 0 becomes undefined, so
    // that no badge says 0.
    return {
      option2: 'titlebarSearch',
      option3: 'smartFilter',
      smartFilterActiveCls: this.isApplied,
      badges: { smartFilter: this.#applied || undefined },
      ...bar,
    };
  }

  /** The way back to all, among the chips that narrow the list. Its key is "ShowAll". */
  chip(): TemplateResult | typeof nothing {
    // The chip only reports its key; the screen has to call clear() and draw its list again.
    if (!this.isApplied) return nothing;
    return html`<button class="chip" key="ShowAll" ${ref(bringIntoView)}>${icon('close')}${this.#screen.text(words.showAll)}</button>`;
  }
}

const untickedIn = ({ FilterStore }: CheckListTab): ReadonlySet<FilterID> =>
  new Set(FilterStore.allRows.filter(({ isChecked }) => !isChecked).map((row) => row.FilterID));

/**
 * Without a day any moment will do. With one, only the beginning of the moment is compared, so the
 * time of day does not matter, and a row without a moment does not pass.
 */
const isOn = (moment: string | null, day: Date | undefined): boolean =>
  !day || (moment ?? '').startsWith(toDateTolkaString(day));

/**
 * What the user checks and which days he chooses. The rows and tabs of the opener stay as they are until the filter is
 * applied.
 */
import { addDays, diffDays, getDateMonth, toToday } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy, words } from '../../kit/search.ts';
import type {
  CheckListTab,
  DatesTab,
  DynamicFilterAnswer,
  DynamicFilterOptions,
  FilterDates,
  FilterRow,
  FilterTab,
} from './showDynamicFilter.ts';
import texts from './texts.ts';

interface DynamicFilterConfig extends DynamicFilterOptions {
  /** Takes the answer; there is none when the user has left the screen. */
  callback(answer?: DynamicFilterAnswer): unknown;
}

/**
 * The field that the day from the calendar goes into, for each key of a tab of dates. ChangeDay is
 * not among them, as its day belongs to a single tab.
 */
const DATES: Record<string, keyof FilterDates> = {
  ChangeSingleDate: 'singleFilteredDate',
  ChangeFromDate: 'fromDate',
  ChangeToDate: 'toDate',
};

/**
 * Any other message, or none, stands for a period with a first and a last day.
 */
export const asksOneDay = ({ filterMessage }: DatesTab): boolean => filterMessage === 'DateFilterTplMessage';

/**
 * The fields hold a draft that each tap replaces, while config keeps what the opener gave.
 * isChanged and isApplied compare the two, so nothing may be written into the tabs before #apply
 * has asked both. The answer leaves through onRemovePanel, whichever way the screen is closed.
 */
export class DynamicFilterController extends ScreenController<DynamicFilterConfig> {
  shown!: FilterTab;
  /** The checked rows of all tabs. */
  checked: ReadonlySet<FilterRow> = new Set();
  /** The list leaves out what is not checked. */
  ShowOnlySelected = false;
  /** What the rows are searched for. */
  search = '';

  /**
   * Shared by all tabs of filterType 2, so a day chosen on one of them holds for the others too.
   */
  dates: FilterDates = {};
  /** Those of the tabs that have one day of their own. */
  days: ReadonlyMap<FilterTab, Date | undefined> = new Map();
  withTax: 0 | 1 = 0;
  voucherNumber = '';

  /**
   * The text of a row depends on the language, which is why changeLanguage builds this anew. A row
   * is also found by its ID.
   */
  #find = searchBy<FilterRow>((row) => [this.lan(row, 'FilterDesc'), String(row.FilterID)]);

  /**
   * There must be at least one tab. The first one is shown when none has Selected 1.
   */
  initPanel(config: DynamicFilterConfig): void {
    const { FilterList: tabs, withTax = 0, voucherNumber = '' } = config;
    this.show(tabs.find(({ Selected }) => Selected === 1) ?? tabs[0]!);
    this.checked = new Set(checkedRows(tabs));
    this.dates = givenDates(config);
    this.days = new Map(tabs.map((tab) => [tab, givenDay(tab)]));
    this.withTax = withTax;
    this.voucherNumber = voucherNumber;
  }

  /**
   * Only a tab of rows gets the search key in the title bar.
   */
  show(tab: FilterTab): void {
    this.shown = tab;
    const { title } = texts;
    const searched = tab.filterType === 1 ? { option2: 'titlebarSearch' } : {};
    this.titlebar = { title, ...searched };
  }

  // What is shown -------------------------------------------------------------------------------------------------

  get rows(): readonly FilterRow[] {
    if (this.shown.filterType !== 1) return [];
    const { allRows } = this.shown.FilterStore;
    // A search goes through all rows of the tab and takes precedence over ShowOnlySelected, so it
    // also finds rows that are not checked.
    if (this.search) return this.#find(words(this.search))(allRows);
    return this.ShowOnlySelected ? allRows.filter((row) => this.checked.has(row)) : allRows;
  }

  /**
   * The set holds the rows of all tabs, so its size would be too large for one of them.
   */
  countChecked({ FilterStore }: CheckListTab): number {
    return FilterStore.allRows.filter((row) => this.checked.has(row)).length;
  }

  areAllChecked(tab: CheckListTab): boolean {
    return this.countChecked(tab) === tab.FilterStore.totalCount;
  }

  /** Whether the tab narrows the report. Of days that nobody has changed, the opener knows best. */
  isApplied(tab: FilterTab): boolean {
    if (tab.filterType === 1) return !this.areAllChecked(tab);
    // Any chosen day narrows the report, even today.
    if (tab.filterType === 3) return this.days.get(tab) !== undefined;
    const { OriginalFromDate, OriginalToDate } = this.config;
    const before = tabPeriod(tab, givenDates(this.config));
    const now = tabPeriod(tab, this.dates);
    // What was noted when the filter was last applied holds as long as the period is the one
    // given. Opened again with 1 to 2 March and ApplyFilter 1, the tab stays applied until a day
    // changes.
    if (tab.ApplyFilter !== undefined && isSamePeriod(before, now)) return tab.ApplyFilter === 1;
    const today = this.utils.getToday();
    // The period that counts as no filter. Without original days it is today alone: on 2 March, 2
    // to 2 March narrows nothing, while 1 to 2 March does.
    const none: Period = asksOneDay(tab)
      ? [today, today]
      : [OriginalFromDate ?? today, OriginalToDate ?? today];
    return !isSamePeriod(now, none);
  }

  get isChanged(): boolean {
    const { config, dates, checked } = this;
    const before = checkedRows(config.FilterList);
    const given = givenDates(config);
    // With equal numbers it is enough to look whether each row checked before still is. A row
    // unchecked and checked again is therefore no change.
    return (
      before.length !== checked.size ||
      before.some((row) => !checked.has(row)) ||
      !isSamePeriod([dates.fromDate, dates.toDate], [given.fromDate, given.toDate]) ||
      !isSamePeriod([dates.singleFilteredDate, undefined], [given.singleFilteredDate, undefined]) ||
      config.FilterList.some((tab) => !isSameDay(givenDay(tab), this.days.get(tab))) ||
      this.withTax !== (config.withTax ?? 0) ||
      this.voucherNumber !== (config.voucherNumber ?? '')
    );
  }

  // What is done --------------------------------------------------------------------------------------------------

  async onDynamicFilterLabelTap({ key, element }: KeyTap): Promise<void> {
    // "FilterList_2" gives the name and the place of the tab. Keys without an underscore leave the
    // id undefined.
    const [name, id] = key.split('_');
    const quick = quickPeriod(key, this.utils.getToday());
    const date = DATES[key];
    // The order matters for the quick keys. On a tab with a day of its own they must reach #setDay
    // first, or they would change the dates of the whole filter. Elsewhere they fill all three
    // dates, so that tabs asking for one day and tabs asking for a period both follow.
    if (name === 'FilterList') this.#turnTo(Number(id));
    else if (key === 'SelectAll') this.#checkAll();
    else if (key === 'Selected') this.#showSelected();
    else if (key === 'TaxFilter') this.withTax = this.withTax ? 0 : 1;
    else if (key === 'ApplyFilter') await this.#apply();
    else if (key === 'cancel') await this.core.screens.titlebar.onBackButtonTap(this);
    else if (key === 'GetAnyDate') this.#setDay(undefined);
    else if (this.shown.filterType === 3 && quick) this.#setDay(quick[0]);
    else if (key === 'ChangeDay') await this.#chooseDay(element);
    else if (quick) this.dates = { singleFilteredDate: quick[0], fromDate: quick[0], toDate: quick[1] };
    else if (date) await this.#chooseDate(date, element);
  }

  onDynamicFilterLabelInput({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key === 'VoucherNumber') this.voucherNumber = value;
  }

  #turnTo(place: number): void {
    this.core.endSearch();
    this.ShowOnlySelected = false;
    // A place without a tab keeps the one that is shown.
    this.show(this.config.FilterList[place] ?? this.shown);
  }

  onFilteredDataListItemTap({ record }: Pick<RecordTap<FilterRow>, 'record'>): void {
    this.core.endSearch();
    this.#check([record], !this.checked.has(record));
  }

  /** What the list shows, which a search may have narrowed. */
  #checkAll(): void {
    // Has to be read before the search ends, because the getter works from the search text.
    // Afterwards it would give more rows than the user saw when he tapped.
    const { rows } = this;
    const areChecked = rows.every((row) => this.checked.has(row));
    this.core.endSearch();
    // Otherwise the list would be empty as soon as its rows are unchecked.
    if (areChecked) this.ShowOnlySelected = false;
    this.#check(rows, !areChecked);
  }

  #showSelected(): void {
    this.core.endSearch();
    this.ShowOnlySelected = !this.ShowOnlySelected;
  }

  #check(rows: readonly FilterRow[], isChecked: boolean): void {
    // A copy, so a set handed out earlier does not change under its holder.
    const checked = new Set(this.checked);
    for (const row of rows) {
      if (isChecked) checked.add(row);
      else checked.delete(row);
    }
    this.checked = checked;
  }

  async #chooseDate(name: keyof FilterDates, dom: Element | undefined): Promise<void> {
    // Leaving the calendar without a day keeps the old one.
    const date = await this.tolka.showDatePicker({ dateValue: this.dates[name], dom });
    if (date) this.dates = { ...this.dates, [name]: toToday(date) };
  }

  #setDay(day: Date | undefined): void {
    this.days = new Map(this.days).set(this.shown, day);
  }

  async #chooseDay(dom: Element | undefined): Promise<void> {
    const date = await this.tolka.showDatePicker({ dateValue: this.days.get(this.shown), dom });
    if (date) this.#setDay(toToday(date));
  }

  geTitlebarSearchData(text: string): void {
    this.search = text;
  }

  changeLanguage(): void {
    this.#find = searchBy<FilterRow>((row) => [this.lan(row, 'FilterDesc'), String(row.FilterID)]);
  }

  // The end -------------------------------------------------------------------------------------------------------

  async #apply(): Promise<void> {
    const { config, core, dates, shown, utils } = this;
    const { fromDate, toDate } = dates;
    // Stands before anything is written, so a refusal leaves the tabs as they were. It is skipped
    // when either day is missing, and a first day equal to the last passes.
    if (fromDate && toDate && utils.toFiscDate(fromDate) > utils.toFiscDate(toDate))
      return core.showMessage('invalidEnteredDates');

    // This and the next step must come before the loop. The loop writes marks, days and dates into
    // the very objects they compare with, after which the draft would seem unchanged.
    const FilterIsChanged = this.isChanged ? 1 : 0;
    const applied = config.FilterList.map((tab) => (this.isApplied(tab) ? 1 : 0));
    config.FilterList.forEach((tab, index) => {
      tab.ApplyFilter = applied[index]!;
      tab.Selected = tab === shown ? 1 : 0;
      // Each tab of dates gets the same days and the same tax choice.
      if (tab.filterType === 2) Object.assign(tab, dates, { withTax: this.withTax });
      else if (tab.filterType === 3) tab.day = this.days.get(tab);
      else narrow(tab, this.checked);
    });
    // The store and allSelected speak of the shown tab only. Applied from a tab of days,
    // allSelected is true even if rows are unchecked on another tab; those tabs tell it by their
    // own ApplyFilter.
    this.#answer = {
      ...dates,
      FilterList: config.FilterList,
      checkedStore: shown.filterType === 1 ? shown.FilterStore : undefined,
      allSelected: shown.filterType !== 1 || this.areAllChecked(shown),
      withTax: this.withTax,
      voucherNumber: this.voucherNumber,
      FilterIsChanged,
    };
    core.removePanel(this);
  }

  /**
   * Stays undefined until #apply gets through, which is how the opener learns that the user has
   * left without applying.
   */
  #answer: DynamicFilterAnswer | undefined;

  async onBackButtonTap(): Promise<boolean> {
    // True keeps the screen open. That happens only when something has changed and the user does
    // not confirm.
    return this.isChanged && !(await this.core.showConfirmMessage('cancelInvoice'));
  }

  onRemovePanel(): void {
    this.run(() => this.config.callback(this.#answer));
  }
}

/**
 * Taken from allRows, since a filter applied earlier hides the unchecked rows from the store's own
 * list.
 */
const checkedRows = (tabs: readonly FilterTab[]): FilterRow[] =>
  tabs.flatMap((tab) =>
    tab.filterType === 1 ? tab.FilterStore.allRows.filter(({ isChecked }) => isChecked === 1) : [],
  );

function narrow({ FilterStore }: CheckListTab, checked: ReadonlySet<FilterRow>): void {
  // The marks come first, as the filter below reads them.
  for (const row of FilterStore.allRows) row.isChecked = checked.has(row) ? 1 : 0;
  // The old filter goes before the new one is set, so that a row left out last time can come back
  // once it is checked.
  FilterStore.clearFilter(true);
  FilterStore.filter(({ isChecked }) => isChecked === 1);
}

/** The days that the opener has given: those of the whole filter, else those of its tab of days. */
function givenDates({ FilterList, ...dates }: DynamicFilterOptions): FilterDates {
  // Only the first tab of days is asked. Each date is looked up by itself, so the first day may
  // come from the options and the last one from the tab.
  const tab = FilterList.find((one) => one.filterType === 2);
  const day = (name: keyof FilterDates): Date | undefined => {
    const date = dates[name] ?? tab?.[name];
    return date && toToday(date);
  };
  return { singleFilteredDate: day('singleFilteredDate'), fromDate: day('fromDate'), toDate: day('toDate') };
}

/**
 * Tabs of another kind also give undefined, as they do in the map of days, so they never count as
 * changed here.
 */
const givenDay = (tab: FilterTab): Date | undefined => (tab.filterType === 3 ? tab.day : undefined);

/**
 * A single day becomes a period that begins and ends on it, so both kinds of tab can be compared
 * alike.
 */
export const tabPeriod = (
  tab: DatesTab,
  { singleFilteredDate: day, fromDate, toDate }: FilterDates,
): Period => (asksOneDay(tab) ? [day, day] : [fromDate, toDate]);

// Days -----------------------------------------------------------------------------------------------------------------

/** The first and the last day. */
type Period = readonly [Date | undefined, Date | undefined];

/** The keys of the days that are asked for most, each with one tap. */
export type QuickKey = 'GetMTDDate' | 'GetTodayDate' | 'GetYesterdayDate' | 'GetTomorrowDate';

/** The days that they stand for. */
const PERIODS: Record<QuickKey, (today: Date) => readonly [Date, Date]> = {
  // Stands first on purpose of the lookup in quickKeyOf: on the first of a month this and today
  // are the same period, and where both are offered this key is the one found.
  GetMTDDate: (today) => [getDateMonth(today), today],
  GetTodayDate: (today) => [today, today],
  GetYesterdayDate: (today) => [addDays(today, -1), addDays(today, -1)],
  GetTomorrowDate: (today) => [addDays(today, 1), addDays(today, 1)],
};

/**
 * Gives undefined for other keys, by which the tap handler tells that no quick key was meant.
 */
const quickPeriod = (key: string, today: Date): readonly [Date, Date] | undefined =>
  PERIODS[key as QuickKey]?.(today);

/**
 * Two missing days are the same, while a missing one differs from any date. The time of day does
 * not count.
 */
const isSameDay = (one: Date | undefined, other: Date | undefined): boolean =>
  one && other ? diffDays(one, other) === 0 : one === other;

const isSamePeriod = (one: Period, other: Period): boolean =>
  isSameDay(one[0], other[0]) && isSameDay(one[1], other[1]);

/** The key that stands for the period, of those that are offered. */
export const quickKeyOf = (period: Period, today: Date, offered: readonly QuickKey[]): QuickKey | undefined =>
  (Object.keys(PERIODS) as QuickKey[]).find(
    (key) => offered.includes(key) && isSamePeriod(period, PERIODS[key](today)),
  );

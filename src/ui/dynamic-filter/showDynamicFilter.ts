/**
 * Lets the user narrow a report by several criteria at once:
 *
 *   const filter = await showDynamicFilter(this.app, { FilterList: [salesmen, dates] });
 *   if (filter) this.reload(salesmen.FilterStore.rows, filter.fromDate, filter.toDate);
 */
import type { App } from '../../app.ts';
import type { InLanguages } from '../../base/names.ts';
import type { Translations } from '../../base/translations.ts';
import { RecordStore } from '../../data/RecordStore.ts';

/** Nothing when the user has left the filter. */
export const showDynamicFilter = (
  { core }: App,
  options: DynamicFilterOptions,
): Promise<DynamicFilterAnswer | undefined> =>
  new Promise((resolve, reject) => {
    core.addPanel('tolka-dynamicfilter', { ...options, callback: resolve }).then((screen) => {
      if (!screen) resolve(undefined);
    }, reject);
  });

/** The chosen ones of an applied filter. All of them are no choice. */
export const checkedIn = ({ FilterStore }: CheckListTab): number[] | undefined =>
  FilterStore.count === FilterStore.totalCount
    ? undefined
    : FilterStore.rows.map(({ FilterID }) => Number(FilterID));

// What a report may be narrowed by -------------------------------------------------------------------------------------

export type Caption = Partial<InLanguages<'FilterDesc'>>;

/** What has a text of the app for a name. */
export const captionOf = ([english, arabic, french]: Translations): Caption => ({
  FilterDescLan1: english,
  FilterDescLan2: arabic,
  FilterDescLan3: french,
});

/** A row to check, with whatever else the opener reads from it. */
export interface FilterRow extends Caption {
  FilterID: number | string;
  isChecked: 0 | 1;
}

/** Openers describe the tabs, and find there what was chosen once it has been applied. */
interface Tab extends Caption {
  FilterID?: number;
  /** 1 for the tab that is shown first. */
  Selected: 0 | 1;
  /** 1 while it narrows the report. */
  ApplyFilter?: 0 | 1;
}

export interface CheckListTab extends Tab {
  filterType: 1;
  FilterStore: RecordStore<FilterRow>;
  /** Nobody knows its rows by their ids. */
  hidesIds?: true;
}

/** Those of `chosen` are checked, and all rows where nobody has chosen yet. */
export const checkList = (
  name: Translations,
  rows: readonly Omit<FilterRow, 'isChecked'>[],
  chosen: readonly number[] | undefined,
): CheckListTab => ({
  ...captionOf(name),
  Selected: 0,
  filterType: 1,
  FilterStore: new RecordStore(
    rows.map((row) => ({ ...row, isChecked: chosen?.includes(Number(row.FilterID)) === false ? 0 : 1 })),
  ),
});

export interface FilterDates {
  singleFilteredDate?: Date | undefined;
  fromDate?: Date | undefined;
  toDate?: Date | undefined;
}

/** One day is asked, or the first and the last; for vouchers also a number. */
export interface DatesTab extends Tab, FilterDates {
  filterType: 2;
  filterMessage: 'DateFilterTplMessage' | 'FromToDateFilterTplMessage' | 'FromToDateVouchersFilterTplMessage';
  withTax?: 0 | 1;
}

/** It may be any day, until one is chosen: when something is due, or ends. */
export interface DayTab extends Tab {
  filterType: 3;
  day?: Date | undefined;
}

export type FilterTab = CheckListTab | DatesTab | DayTab;

export interface DynamicFilterOptions extends FilterDates {
  FilterList: readonly FilterTab[];
  /** The days that count as no filter; today, unless said otherwise. */
  OriginalFromDate?: Date | undefined;
  OriginalToDate?: Date | undefined;
  /** Whether amounts include the tax; asked where it is given. */
  withTax?: 0 | 1;
  voucherNumber?: string;
}

export interface DynamicFilterAnswer extends FilterDates {
  /** The tabs as they were given: the stores of check lists show the checked rows, and still hold all. */
  FilterList: readonly FilterTab[];
  /** The store of the tab that was shown; none of days. */
  checkedStore: RecordStore<FilterRow> | undefined;
  /** All rows of that tab are checked. */
  allSelected: boolean;
  withTax: 0 | 1;
  voucherNumber: string;
  /** 1 when anything is not as it was. */
  FilterIsChanged: 0 | 1;
}

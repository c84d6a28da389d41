/*
 * Drives the whole filter screen as a user would, by taps and typing, and then looks at both the
 * answer and the tabs that were handed in. Each test calls open for a fresh app and fresh tabs,
 * since applying a filter writes into them. The tests build on a test app whose today is 2 March
 * 2026, which the expected periods show.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { CheckListTab, DatesTab, DayTab, DynamicFilterOptions, FilterRow } from './showDynamicFilter.ts';
import { showDynamicFilter } from './showDynamicFilter.ts';

/**
 * One name serves all three languages, so the tests need not care which one the app runs in.
 */
const caption = (name: string) => ({ FilterDescLan1: name, FilterDescLan2: name, FilterDescLan3: name });
/**
 * Rows start out checked, so an untouched list narrows nothing. The IDs count from 1, in the order
 * of the names.
 */
const row = (name: string, index: number): FilterRow => ({
  ...caption(name),
  FilterID: index + 1,
  isChecked: 1,
});

/**
 * Opens on the team tab, the one with Selected 1. The options given replace the usual ones, so a
 * test can bring its own FilterList.
 */
async function open(options: Partial<DynamicFilterOptions> = {}) {
  const t = await startTestApp({ user: 'sami' });
  const store = (...names: string[]) => new RecordStore(names.map(row));
  const team: CheckListTab = {
    ...caption('Team'),
    Selected: 1,
    filterType: 1,
    FilterStore: store('Sami Haddad', 'Maya Karam', 'Omar Haddad', 'Lina Omar Sami'),
  };
  const customers: CheckListTab = {
    ...caption('Customers'),
    Selected: 0,
    filterType: 1,
    FilterStore: store('Al Hilal'),
  };
  // Both days are today, which counts as no filter when the opener names no original period.
  const days: DatesTab = {
    ...caption('Date'),
    Selected: 0,
    filterType: 2,
    filterMessage: 'FromToDateFilterTplMessage',
    fromDate: new Date(2026, 2, 2),
    toDate: new Date(2026, 2, 2),
  };
  const filter = await t.run(() =>
    showDynamicFilter(t.app, { FilterList: [team, customers, days], ...options }),
  );
  // Reads the rows that the store still lets through, where allRows would also give those filtered
  // out.
  const names = () => team.FilterStore.rows.map(({ FilterDescLan1 }) => FilterDescLan1);
  return { t, team, days, filter, names };
}

test('what is checked narrows the stores of the opener once it is applied, and not before', async () => {
  const { t, team, filter, names } = await open();
  await t.tap('row', 'Maya Karam');
  // The tap has changed only the set of the screen. The store still lets four rows through, and
  // Maya's own mark is still 1.
  expect([names().length, team.FilterStore.allRows[1]!.isChecked]).toEqual([4, 1]);
  await t.tap('ApplyFilter');
  expect(filter.answer).toMatchObject({
    allSelected: false,
    FilterIsChanged: 1,
    checkedStore: team.FilterStore,
  });
  // Three rows are left, yet totalCount stays 4, because it also counts the row that the filter
  // hides.
  expect([names(), team.FilterStore.totalCount, team.ApplyFilter]).toEqual([
    ['Sami Haddad', 'Omar Haddad', 'Lina Omar Sami'],
    4,
    1,
  ]);
});

test('applied untouched, it says that nothing is left out', async () => {
  const { t, team, days, filter } = await open();
  await t.tap('ApplyFilter');
  expect(filter.answer).toMatchObject({ allSelected: true, FilterIsChanged: 0 });
  expect([team.ApplyFilter, days.ApplyFilter]).toEqual([0, 0]);
});

test('leaving asks only when something would be lost, also on a tab that is not shown, and changes nothing', async () => {
  const untouched = await open();
  // Turning to another tab is no change, so leaving afterwards asks nothing.
  await untouched.t.tap('FilterList_1');
  await untouched.t.tap('cancel');
  expect(untouched.filter).toEqual({ isDone: true, answer: undefined });

  const { t, filter, names } = await open();
  await t.tap('row', 'Maya Karam');
  await t.tap('FilterList_1');
  await t.tap('cancel');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('no');
  expect(filter.isDone).toBe(false);
  // The refusal has kept the change, so the second attempt asks again.
  await t.tap('cancel');
  await t.tap('yes');
  expect([filter.answer, names().length]).toEqual([undefined, 4]);
});

test('a search finds rows with any of the words, first those with all; "all" means those it shows', async () => {
  const { t, filter, names } = await open();
  // All four rows were checked, so this first tap unchecks them all.
  await t.tap('SelectAll');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'omar sami');
  expect(t.shown()).toMatch(/Lina Omar Sami.*Sami Haddad.*Omar Haddad/);
  // None of the three rows found is checked, so this tap checks those three and leaves Maya Karam
  // unchecked.
  await t.tap('SelectAll');
  await t.tap('Selected');
  expect(t.shown()).not.toContain('Maya Karam');
  await t.tap('ApplyFilter');
  expect([filter.isDone, names()]).toEqual([true, ['Sami Haddad', 'Omar Haddad', 'Lina Omar Sami']]);
});

test('days: one tap for the usual ones, and no last day before the first', async () => {
  const { t, days, filter } = await open();
  await t.tap('FilterList_2');
  await t.tap('GetYesterdayDate');
  expect(document.querySelector('[key=GetYesterdayDate]')!.getAttribute('aria-pressed')).toBe('true');
  await t.tap('ChangeFromDate');
  // Yesterday had set both days to 1 March. The first day now becomes 20 March and lies after the
  // last, which is refused when applied.
  await t.tap('d_20');
  await t.tap('Ok');
  await t.tap('ApplyFilter');
  expect(t.message()).toBe('invalidEnteredDates');
  await t.tap('ok');
  await t.tap('GetMTDDate');
  await t.tap('ApplyFilter');
  // From the first of the month to today, which makes 1 to 2 March.
  expect(filter.answer).toMatchObject({ fromDate: new Date(2026, 2, 1), toDate: new Date(2026, 2, 2) });
  expect(days).toMatchObject({ fromDate: new Date(2026, 2, 1), ApplyFilter: 1 });
});

test('a day that may be any narrows nothing until it is chosen, and each tab has its own', async () => {
  const day = (name: string): DayTab => ({ ...caption(name), Selected: 0, filterType: 3 });
  const [due, ends] = [day('Due on'), day('Ends on')];
  const { t, filter } = await open({ FilterList: [due, ends] });
  // Gives the first tab a day that GetAnyDate takes away again below, while the day of the second
  // tab has to stay.
  await t.tap('GetTomorrowDate');
  await t.tap('FilterList_1');
  await t.tap('ChangeDay');
  await t.tap('d_20');
  await t.tap('Ok');
  await t.tap('FilterList_0');
  await t.tap('GetAnyDate');
  await t.tap('ApplyFilter');
  expect(filter.answer).toMatchObject({ FilterIsChanged: 1 });
  expect([due.day, due.ApplyFilter, ends.day, ends.ApplyFilter]).toEqual([
    undefined,
    0,
    new Date(2026, 2, 20),
    1,
  ]);
});

/*
 * Tests the date picker in two ways: dateAfter alone, with keys and dates from a table, and the
 * whole dialog in a test app, opened and tapped like a user would. The dialog tests cover what is
 * answered, the limits, the first day of the week and the offer to schedule all tasks.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { dateAfter } from './DatePickerController.ts';

/**
 * Months count from 0 in a Date, so this is 2 March 2026, eight in the morning.
 */
const NOW = new Date(2026, 2, 2, 8, 0);

// The cases sit where calendars are uneven: 31 January plus a month is 28 February in 2026, and 31
// March less a month is 29 February in the leap year 2024. The keys d_, m_ and y_ name the day,
// month or year itself instead of a step.
test.each([
  ['Day_Up', new Date(2025, 11, 31, 9, 30), new Date(2026, 0, 1, 9, 30)],
  ['Month_Up', new Date(2026, 0, 31), new Date(2026, 1, 28)],
  ['Month_Down', new Date(2024, 2, 31), new Date(2024, 1, 29)],
  ['Year_Up', new Date(2024, 1, 29), new Date(2025, 1, 28)],
  ['d_5', new Date(2026, 7, 12, 9, 30), new Date(2026, 7, 5, 9, 30)],
  ['m_2', new Date(2026, 4, 31), new Date(2026, 1, 28)],
  ['y_2028', new Date(2024, 1, 29), new Date(2028, 1, 29)],
  ['Today', new Date(2020, 0, 1), NOW],
])('%s', (key, date, expected) => {
  expect(dateAfter(key, date, NOW)).toEqual(expected);
});

test('the chosen day keeps the time of day; leaving answers nothing and changes nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const dateValue = new Date(2026, 7, 12, 10, 30);
  const left = await t.run(() => t.app.tolka.showDatePicker({ dateValue }));
  await t.tap('d_20');
  await t.tap('Cancel');
  // Still the 12th although the 20th was tapped: the picker works on a copy of the opener's date.
  expect([left, dateValue.getDate()]).toEqual([{ isDone: true, answer: undefined }, 12]);

  const chosen = await t.run(() => t.app.tolka.showDatePicker({ dateValue }));
  // Choosing a month leaves the months open, so Day_Self has to bring back the days before d_30
  // can be tapped. The date goes from 12 August to 12 September and then to the 30th.
  await t.tap('Month_Self');
  await t.tap('m_9');
  await t.tap('Day_Self');
  await t.tap('d_30');
  await t.tap('Ok');
  expect(toTolkaString(chosen.answer!)).toBe('20260930103000000');
});

test('days outside of the limits cannot be reached, by whichever key', async () => {
  const t = await startTestApp({ user: 'sami' });
  // 10 March to 5 April, both included.
  const limits = { min: new Date(2026, 2, 10), max: new Date(2026, 3, 5) };
  const chosen = await t.run(() =>
    t.app.tolka.showDatePicker({ ...limits, dateValue: new Date(2026, 2, 20, 7) }),
  );
  await expect(t.tap('d_9')).rejects.toThrow('disabled');
  await expect(t.tap('Today')).rejects.toThrow('disabled');
  // A month after 20 March is 20 April, past the last day, so the choice falls back to 5 April.
  // The hour stays 7, from the opener's date and not from the limit.
  await t.tap('Month_Up');
  await t.tap('Ok');
  expect(chosen.answer).toEqual(new Date(2026, 3, 5, 7));
});

// Without a setting the language decides; with 6 the week begins on Saturday, whose Arabic letter
// is expected.
test.each([
  ['en', undefined, 'Sun'],
  ['fr', undefined, 'lun'],
  ['ar', 6, 'س'],
] as const)(
  'a week in %s, where the company begins it on %s, begins with "%s"',
  async (lang, StartingDayOfWeek, first) => {
    const t = await startTestApp({ user: 'sami', settings: { StartingDayOfWeek } });
    t.app.core.changeLanguageTo(lang);
    await t.run(() => t.app.tolka.showDatePicker());
    expect(document.querySelector('.days')!.textContent!.trim()).toMatch(new RegExp(`^${first}`));
  },
);

test('tasks may be scheduled all at once, where the opener offers it', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Opened by its screen name, as the answer wanted here is the whole record and not only the
  // date.
  const chosen = await t.run(() =>
    t.app.core.addPanelModal('tolka-datepicker', { ScheduleAlltasks: 0, openTasks: 7 }),
  );
  expect(t.shown()).toContain('All 7 open tasks');
  await t.tap('ScheduleAlltasks');
  await t.tap('Ok');
  // The offer was made with 0, which means shown but off; the tap turns it to 1.
  expect(chosen.answer).toMatchObject({ ScheduleAlltasks: 1 });
});

/*
 * Tests the filter without the screen's own lists: it reads all exceptions, lets a SmartFilter ask
 * about them in its real dialog, and compares what `admits` lets through with a plain filter over
 * the same rows. One filter is asked several times within a test, so what was chosen before still
 * holds.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { addDays, toTolkaString } from '../base/dates.ts';
import { readExceptions, type TrackedException } from '../core/product/exceptions.ts';
import { SmartFilter } from './SmartFilter.ts';

/**
 * The keys of the tabs are numbered, so a tab is found by its caption.
 */
const tabOf = (name: string): string =>
  [...document.querySelectorAll('[key^=FilterList]')]
    .find((tab) => tab.textContent!.includes(name))!
    .getAttribute('key')!;

async function start() {
  const t = await startTestApp({ hhType: 'KySupervisor', role: 'supervisor', user: 'huda' });
  const { core, data } = t.app;
  const rows = await data.transaction((tx) => readExceptions(t.app, tx));
  const filter = new SmartFilter<TrackedException>(core.activePanel!, { due: 'ExceptionDueDate' });
  const ask = async (...taps: [key: string, text?: string][]) => {
    // ask() ends only when the dialog is closed, so its answer is not there yet; it is looked at
    // after ApplyFilter.
    const asked = await t.run(() => filter.ask(rows));
    for (const [key, text] of taps) await t.tap(key === 'tab' ? tabOf(text!) : key, text);
    await t.tap('ApplyFilter');
    expect(asked.answer).toBe(true);
    return rows.filter(filter.admits);
  };
  return { t, rows, filter, ask };
}

test('an area that is unticked is not shown, and who is in none has a row to tick', async () => {
  const { ask, filter, rows } = await start();
  const areas = new Set(rows.map(({ GeoDescLan1 }) => GeoDescLan1));
  // The area of the first row, which may be null; that one is ticked by the row None.
  const [area] = areas;
  const left = await ask(['tab', 'Area'], ['row', area ?? 'None']);
  expect(left).toEqual(rows.filter(({ GeoDescLan1 }) => GeoDescLan1 !== area));
  expect([left.length > 0, filter.isApplied]).toEqual([true, true]);

  // It is still unticked there; what comes later is not.
  expect(await ask(['tab', 'Area'], ['row', area ?? 'None'])).toEqual(rows);
  // With everything ticked again no condition is left, not even an empty one.
  expect(filter.isApplied).toBe(false);
});

test('conditions hold together: high importance, a customer, due on a day', async () => {
  const { ask, filter, rows, t } = await start();
  const high = rows.filter((row) => row.ExceptionImportanceID === 1 && row.TargetCustomerID);
  expect(await ask(['row', 'Medium'], ['row', 'Low'], ['tab', 'About'], ['row', 'Salesmen'])).toEqual(high);
  const tomorrow = toTolkaString(addDays(t.app.core.getDate(), 1)).slice(0, 8);
  // The earlier choices were not undone, so the day narrows `high` further.
  expect(await ask(['tab', 'Due on'], ['GetTomorrowDate'])).toEqual(
    high.filter(({ ExceptionDueDate }) => ExceptionDueDate.startsWith(tomorrow)),
  );
  filter.clear();
  expect(rows.filter(filter.admits)).toEqual(rows);
});

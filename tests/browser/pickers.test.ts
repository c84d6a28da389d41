/*
 * Opens the dialogs in which something is picked or filled in, and checks that they are accessible
 * and still fit when a keyboard leaves little height. The openers in widgets run inside the page
 * and do not wait for an answer, so the test can look at a dialog while it is open and then remove
 * it. A second test drives the calendar by keyboard alone, in English and in Arabic.
 */
import { expect, test } from 'vitest';
import type { App } from '../../src/app.ts';
import { openBrowser } from './browser.ts';

/** They run in the page, so each brings along what it needs. */
const widgets: Record<string, (app: App) => unknown> = {
  'a list of thousands': async ({ core, data }) => {
    const items = await data.transaction((tx) =>
      tx.getData<{ ItemID: number }, []>({ text: 'SELECT * FROM bfrdItem' }),
    );
    // The items are repeated until there are 2000 rows, and the index replaces ItemID to keep the
    // values unique. So the chosen value 1500 belongs to a single row, far down the list.
    const rows = Array.from({ length: 2000 }, (_, index) => ({
      ...items[index % items.length],
      ItemID: index,
    }));
    void core.showMenuList({
      rows,
      valueField: 'ItemID',
      displayField: 'ItemName' as never,
      title: 'Item',
      value: 1500,
    });
  },
  'a list to check': ({ tolka }) => {
    const rows = ['Good', 'Damaged'].map((name, id) => ({ id, name }));
    void tolka.showSearchableMenuList({
      rows,
      valueField: 'id',
      displayField: 'name',
      value: [1],
      isMultiSelection: true,
    });
  },
  'a calendar': ({ tolka }) => void tolka.showDatePicker(),
  'a text': ({ core }) => void core.showInput('note', { inputIsBarcodeFill: true }),
  'options of a document': ({ tolka }) =>
    void tolka.showOptions({
      labelTitle: 'optionsMessage',
      PONumber: '',
      PODate: '20260302000000000',
      Notes: '',
    }),
  'a new batch': ({ core }) =>
    void core.addPanelModal('tolka-itembatchinfo', {
      BatchItemData: { BatchNumber: '' },
      itemStatusStore: [],
    }),
  'a new password': ({ tolka }) => void tolka.showChangePassword(),
  'a colour': ({ core }) => void core.addPanelModal('core-colorpicker', { RecordData: { HHNoteColor: 3 } }),
  categories: async ({ core, data }) => {
    const rows = await data.transaction((tx) =>
      tx.getData<{ CategoryID: number }, []>({ text: 'SELECT * FROM bfrdItem' }),
    );
    void core.addPanelModal('core-itemcategory', { itemStore: { rows }, NumberOfItems: 3 });
  },
};

test('what is picked and filled in fits every screen, and can be used by everybody', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  for (const [name, open] of Object.entries(widgets)) {
    await t.run(open);
    await t.page.locator('.layer').waitFor();
    await t.isAccessible();
    // With the keyboard of a phone open, what is typed and the next step are still seen.
    await t.page.setViewportSize({ width: 360, height: 400 });
    await t.settled();
    // The sheet may not be wider than the window, and must lie between 0 and the 400 pixels that
    // are left.
    const isSeen = await t.page.evaluate(() => {
      const sheet = document.querySelector('.layer > *')!;
      const { top, bottom } = sheet.getBoundingClientRect();
      return sheet.scrollWidth <= innerWidth && top >= 0 && bottom <= innerHeight;
    });
    // The name stands on both sides only so that a failure tells which dialog it was.
    expect([name, isSeen]).toEqual([name, true]);
    await t.page.setViewportSize({ width: 360, height: 740 });
    await t.run(({ core }) => core.removePanelModal());
    // The old layer must be gone before the next round, whose wait for a layer would otherwise be
    // met by this one.
    await t.page.locator('.layer').waitFor({ state: 'detached' });
  }
});

test('a day is chosen with the keyboard, in the direction in which it is read', async () => {
  const t = await openBrowser({ size: 'desktop' });
  await t.firstDownload();
  const choose = async (lang: 'en' | 'ar', ...keys: string[]) => {
    // The function is carried into the page without its surroundings, so it cannot read lang. Each
    // language therefore has its own.
    await t.run(
      lang === 'en' ? ({ core }) => core.changeLanguageTo('en') : ({ core }) => core.changeLanguageTo('ar'),
    );
    await t.run(({ tolka }) => {
      const asked = tolka.showDatePicker({ dateValue: new Date(2026, 2, 31, 12) });
      // The promise settles only after a day has been chosen, so it is not awaited here. The title
      // carries the date out of the page.
      void asked.then((date) => {
        document.title = String(date);
      });
    });
    await t.press(...keys, 'Enter');
    await t.settled();
    return t.page.title();
  };
  // From 31 March, right is a day later, 1 April; up is a week earlier, 25 March; PageUp is a
  // month earlier, 25 February. The hour given at the start is kept.
  expect(await choose('en', 'ArrowRight', 'ArrowUp', 'PageUp')).toContain('Feb 25 2026 12:00');
  // In Arabic the days run to the left, so right goes back to 30 March, then to 23 March and 23
  // February.
  expect(await choose('ar', 'ArrowRight', 'ArrowUp', 'PageUp')).toContain('Feb 23 2026 12:00');
});

/*
 * Gives the active screen 5000 made-up records to search and follows the title bar's search from
 * typing to the choice.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('a search offers what it found, of thousands only those in view, and hands over the choice', async () => {
  const t = await startTestApp({ user: 'sami' });
  const screen = t.app.core.activePanel!;
  const items = Array.from({ length: 5000 }, (_, id) => ({ key: `Item_${id}`, name: `Juice ${id}` }));
  screen.getSearchData = (text) => items.filter(({ name }) => name.includes(text));
  screen.onSearch = vi.fn();
  t.app.core.setTitlebar({ title: 'Items', option2: 'search' });
  await t.wait(100);

  await t.tap('search');
  await t.type('searchField', 'Juice');
  // All 5000 names contain the word, so a list that drew each hit would fail here.
  expect(document.querySelectorAll('.findings li').length).toBeLessThan(100);
  await t.type('searchField', 'Coffee');
  expect(t.shown()).toContain('Nothing found');
  // Ids end at 4999, so only "Juice 4321" contains these four digits.
  await t.type('searchField', '4321');
  await t.tap('Item_4321');
  expect(screen.onSearch).toHaveBeenCalledWith('Item_4321');
  expect(t.app.core.searchIsActive).toBe(false);
});

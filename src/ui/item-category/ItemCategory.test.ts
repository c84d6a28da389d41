/*
 * Checks the tree and the initials of categories on made-up values, then the panel itself with the
 * items of the test database. The tests of the panel tap through what `open` has opened and read
 * the answer after it closes.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { type Category, categoriesOf, initialsOf } from './itemCategories.ts';

const category = (CategoryID: number, CategoryParentID: number, CategoryLevelNo: number) =>
  ({ CategoryID, CategoryParentID, CategoryLevelNo }) as Category;

test('the tree holds the categories of the items and all above them', () => {
  // Category 4 brings in 3, 2 and 1 above it. Category 9 has no items and none below it, so it
  // falls out, and the repeated item adds nothing twice.
  const all = [category(1, 0, 1), category(2, 1, 2), category(9, 1, 2), category(3, 2, 3), category(4, 3, 4)];
  const tree = categoriesOf(all, [{ CategoryID: 4 }, { CategoryID: 4 }]);
  expect(tree.map(({ CategoryID }) => CategoryID)).toEqual([1, 2, 3, 4]);
});

// The first letters of the first two words count, so "Rice and pulses" gives RA and not RP; a
// single word gives its first two letters.
test.each([
  ['soft drinks', 'SD'],
  ['Dairy', 'DA'],
  ['Rice and pulses', 'RA'],
  ['X', 'X'],
])('%s is known as %s', (name, initials) => expect(initialsOf(name)).toBe(initials));

async function open(CheckedItems?: Screens['core-itemcategory']['config']['CheckedItems']) {
  const t = await startTestApp({ user: 'sami' });
  const rows = await t.rows<{ CategoryID: number }>('SELECT CategoryID FROM bfrdItem');
  const chosen = await t.run(() =>
    t.app.core.addPanelModal('core-itemcategory', { itemStore: { rows }, CheckedItems }),
  );
  // `chosen` is handed out while the panel is still open: its `answer` is there only after a tap
  // on "ok".
  return { t, chosen };
}

test('what lies below a category goes with it, and the others stay as they were chosen', async () => {
  const { t, chosen } = await open();
  await t.tap('Category_1'); // water, of the drinks
  await t.tap('Category_102'); // all food
  expect(t.shown()).not.toContain('Dairy');
  await t.tap('ok');
  const rows = await t.rows<{ CategoryID: number }>('SELECT CategoryID FROM bfrdAllItemCategory ORDER BY 1');
  const { unchecked, catFilterIsChanged } = chosen.answer!;
  const left = rows.filter(({ CategoryID }) => !unchecked.has(CategoryID));
  expect([left.map(({ CategoryID }) => CategoryID), catFilterIsChanged]).toEqual([
    [6, 8, 12, 13, 101, 103],
    1,
  ]);

  // Goes on from the earlier answer. Checking 102 again brings back all that lies below it, so
  // only 1 stays out.
  const again = await open(chosen.answer);
  await again.t.tap('Category_102');
  await again.t.tap('ok');
  expect([...again.chosen.answer!.unchecked]).toEqual([1]);
});

test('nothing is left out until the user says so, nor when he leaves', async () => {
  const { t, chosen } = await open();
  // The first tap leaves out the whole first level with its branches, the second takes all of it
  // back.
  await t.tap('All_1');
  await t.tap('All_1');
  await t.tap('ok');
  expect(chosen.answer).toMatchObject({ catFilterIsChanged: 0, unchecked: new Set() });
  const left = await open();
  await left.t.tap('All_1');
  await left.t.tap('cancel');
  expect(left.chosen).toEqual({ isDone: true, answer: undefined });
});

/*
 * Opens the sales target screen in the test app, once as the salesman's own and once as that of a
 * visited customer, and reads what is shown after each tap. Changes to the data come before the
 * screen is opened, because it reads its rows on opening and later taps only sort, filter or
 * switch them.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { SalesTargetController } from './SalesTargetController.ts';

const OWN = 'tolka-salestarget';
const targetOf = (t: TestApp) => t.app.core.activePanel as SalesTargetController;
/** Only the value of dairy is wanted. */
const noQuantity = (t: TestApp) =>
  t.app.data.transaction((tx) =>
    tx.updateData({
      bfrdCategoryTarget: [{ pk: { CategoryID: 2 }, dt: { TargetQty: null } }],
      bfrdItemTarget: [{ pk: {}, dt: { TargetQty: null } }],
    }),
  );

// Only TargetMode 2 begins with values; no setting at all and the other modes begin with
// quantities.
test.each([
  [{}, 'Qty'],
  [{ TargetMode: 1 }, 'Qty'],
  [{ TargetMode: 2 }, 'Value'],
  [{ TargetMode: 3 }, 'Qty'],
])('with %o the categories are counted by %s', async (settings, measure) => {
  const t = await startTestApp({ user: 'sami', settings });
  await t.open(OWN);
  expect(targetOf(t)).toMatchObject({ measure, listed: 'Category' });
});

test('the salesman sees his month as a whole, by categories and by items, in value and in quantity', async () => {
  const t = await startTestApp({ user: 'sami', settings: { TargetMode: 2 } });
  await t.open(OWN);
  expect(t.shown()).toMatch(
    /March 3 % Target [\d,]+ SAR behind [\d,]+ SAR of 126,000 SAR .* Categories Items Water and juices \d+ % [\d,]+ of 42,000 SAR/,
  );
  await t.tap('Expand', 'Details');
  // Two of 31 working days are gone, so 126,000 × 2 / 31 = 8,129 SAR should have been sold by now.
  expect(t.shown()).toMatch(
    /Expected by today 8,129 SAR To sell each day [\d,]+ SAR Sold .* Working days gone 2 of 31/,
  );
  await t.tap('ItemTarget');
  expect(t.shown()).toMatch(/Orange juice 200 ml \d+ % [\d,]+ of 16,800 SAR/);
  await t.tap('FilterByQuantity');
  expect(t.shown()).toMatch(/Orange juice 200 ml \d+ % \d+ of 467 Carton/);

  // The spy must be in place before the taps. An item is asked for by its own number, a category
  // by its CategoryID, each with its own media type.
  const opened = vi.spyOn(t.app.core, 'addPanelModal');
  await t.tap('ItemThumbnail', 'Orange juice 200 ml');
  await t.tap('CategoryTarget');
  await t.tap('ItemThumbnail', 'Dairy');
  expect(opened.mock.calls).toMatchObject([
    ['core-fullimage', { mediaType: 1, mediaId: 1031 }],
    ['core-fullimage', { mediaType: 7, mediaId: 2 }],
  ]);
});

test('a search finds what has no target, also where the company hides it, by its name in the language of the user', async () => {
  // With 0 the list keeps only rows that have a target in the chosen measure. Dairy has lost its
  // quantity but not its value, so it comes and goes with the measure.
  const t = await startTestApp({ user: 'sami', settings: { ItemsAndCategoriesInMobileTargetScreen: 0 } });
  await noQuantity(t);
  await t.open(OWN);
  const names = () => targetOf(t).store.rows.map(({ NameLan1 }) => NameLan1);
  expect(names()).not.toContain('Dairy');
  await t.tap('FilterByValue');
  expect(names()).toContain('Dairy');
  await t.tap('FilterByQuantity');
  const screen = targetOf(t);
  // A search clears that filter first, so Dairy is found while quantities are shown, whatever the
  // case of the letters.
  screen.geTitlebarSearchData('dAIR');
  expect(names()).toEqual(['Dairy']);
  screen.geTitlebarSearchData('laitiers');
  expect(names()).toEqual([]);
  // An empty search brings the narrow list back.
  screen.geTitlebarSearchData('');
  expect(names()).not.toContain('Dairy');
});

test('what should be sold to a customer is there before he has bought anything', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  await t.visitCustomer();
  await t.app.data.transaction((tx) => tx.deleteData({ bfrdMonthSales: {} }));
  await t.open('tolka-customersalestarget');
  expect(t.shown()).toMatch(/March 0 % .* Water and juices 0 % 0 of [\d,]+ SAR/);
  // For a customer each key goes back and forth: this one from value to quantity, the next from
  // categories to items. Tapping both again returns to the start, in either order.
  await t.tap('QuantityView');
  await t.tap('TargetView');
  expect(t.shown()).toMatch(/Orange juice 200 ml 0 % 0 of \d+ Carton/);
  await t.tap('TargetView');
  await t.tap('QuantityView');
  expect(t.shown()).toMatch(/Water and juices 0 % 0 of [\d,]+ SAR/);
});

test('who has no target is told so', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction((tx) =>
    tx.deleteData({ bfrdCategoryTarget: {}, bfrdItemTarget: {}, bfrdMonthSales: {} }),
  );
  await t.open(OWN);
  expect(t.shown()).toContain('No target for this month');
});

/*
 * Runs the sales-by-category dashboard in a test app as a supervisor, then checks its reader
 * directly with small answers. The first test moves from home's figures offline to the full answer
 * online, so its steps depend on each other and their order matters. The second puts 5,000 items
 * into the kept figures and stays offline, so what it draws comes from there. The last two call
 * categorySales.read without an app, for the cutting of decimals, the choice of salesmen and the
 * kind of pictures.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { keepFigures } from '../../core/product/keptFigures.ts';
import { categorySales, totalOf } from './categorySales.ts';

const start = (deviceType: 'Phone' | 'Desktop' = 'Phone') =>
  startTestApp({
    user: 'huda',
    role: 'supervisor',
    hhType: 'KySupervisor',
    company: createCompany(),
    device: { deviceType },
  });

/**
 * Thousands separators go first, since Number('1,234.50') is NaN. A missing match counts as an
 * empty text and gives 0.
 */
const toNumber = (text = ''): number => Number(text.replaceAll(',', ''));

test('without a network she has what home was told; then all of it, whose totals are those of the salesmen seen', async () => {
  const t = await start();
  const net = () => toNumber(/Net sales ([\d,.]+) SAR/.exec(t.shown())?.[1]);
  const open = async () => {
    await t.tap('Expand', 'most sold');
    await t.tap('SalesByCategoryDetails');
  };
  // Home was answered during the start, so its figures exist. Such an answer has no TotalNetSales,
  // so read falls back to ofHome, whose list of salesmen is empty: hence "Not told yet" below.
  t.isOnline = false;
  await open();
  expect(t.shown()).toMatch(
    /The company does not answer .* Sales [\d,.]+ SAR .* Water and juices [\d,.]+ Share/,
  );
  await t.tap('salesFilter');
  expect(t.shown()).toContain('Not told yet');

  t.isOnline = true;
  await t.tap('Refresh');
  const ofTeam = net();
  // The whole match at index 0 becomes NaN and is skipped by the destructuring.
  const [, omar, tariq] = /Omar Khalil ([\d,.]+) .* Tariq Salem ([\d,.]+)/.exec(t.shown())!.map(toNumber);
  expect(t.shown()).not.toMatch(/Sami Haddad/); // He has not sold anything yet.
  await t.tap('Filter');
  await t.tap('row', 'Youssef Amer');
  await t.tap('ApplyFilter');
  // Tapping his row took Youssef Amer out. Of the three left, Sami Haddad adds 0, so two figures
  // make the sum. It is a sum of fractions, hence toBeCloseTo.
  expect(net()).toBeCloseTo(omar! + tariq!);
  expect(t.shown()).toContain('Today · 3 salesmen');
  await t.tap('CategoryFilter');
  expect(net()).toBe(ofTeam);
  expect(t.shown()).toContain('Today · Whole team');

  await t.tap('Bar_2');
  expect(document.querySelector('.row.on')?.textContent).toContain('Dairy');
  await t.tap('Items_2');
  expect(t.shown()).toMatch(/^Dairy Today/);
});

test('thousands of items are drawn as far as they are seen, at a desk too, in four orders', async () => {
  const t = await start('Desktop');
  const now = toTolkaString(t.app.core.getDate());
  // Names run against the numbers: index 0 is Item 5000 and index 4998 is Item 2. Category 1 gets
  // the even indexes, 2,500 items.
  const items = Array.from({ length: 5_000 }, (_, index) => ({
    ItemCategoryID: 1 + (index % 2),
    ItemID: index,
    ItemNumber: String(index),
    ItemNameLan1: `Item ${5_000 - index}`,
    CategoryItemTotalNetSales: 1,
  }));
  await keepFigures(t.app, 'DSBC supervisor-salesbycategorydetails', {
    ...{ owners: [], categories: [], from: now, to: now },
    data: [{ TotalNetSales: 5_000, NumberOfFractionDigits: 2 }],
    data3: [{ ItemCategoryID: 1, ItemCategoryDescLan1: 'Even', CategoryTotalNetSales: 2_500 }],
    data4: items,
  });
  t.isOnline = false;
  await t.open('supervisor-salesbycategorydetails');
  await t.tap('Items_1');
  const first = () => /Item \d+/.exec(t.shown())?.[0];
  expect(document.querySelectorAll('[key^=Expand_]').length).toBeLessThan(100);
  const found = [first()];
  for (const order of ['Name, Z to A', 'Number, highest first', 'Number, lowest first']) {
    await t.tap('OrderBy');
    await t.pick(order);
    found.push(first());
  }
  // Item 5000 leads from Z to A only if the numbers within names are compared as numbers; as plain
  // text Item 998 would lead.
  expect(found).toEqual(['Item 2', 'Item 5000', 'Item 2', 'Item 5000']);
  await t.run(() => t.app.core.activePanel!.geTitlebarSearchData!('4998'));
  // Item 4998 has the number 2, and the number 4998 belongs to Item 2. With the lowest number
  // first, Item 4998 leads even if both are found.
  expect(first()).toBe('Item 4998');
});

const header = { TotalNetSales: 200.129, ReturnPercent: 12.345, NumberOfFractionDigits: 2 };

test.each([
  { net: 10.999, rate: 0, shown: { net: 10.99, returned: 0 } },
  { net: 0, rate: 100, shown: { net: 0, returned: 100 } },
  { net: -5, rate: 150, shown: { net: -5, returned: 150 } },
  { net: 0, rate: 0, shown: undefined },
])('a salesman with $net and $rate % returned', ({ net, rate, shown }) => {
  const idle = { OwnerID: 1, OwnerTotalNetSales: 0, OwnerReturnPercent: 0 };
  const own = { OwnerID: 2, OwnerTotalNetSales: net, OwnerReturnPercent: rate };
  // Both idle rows have neither sales nor returns, so read drops them. A net of -5 stays because
  // its return rate is above 0.
  const sales = categorySales.read({ data: [header], data1: [idle, idle, own] })!;
  // Decimals are cut, not rounded: 200.129 becomes 200.12.
  expect(sales.total).toMatchObject({ net: 200.12, returned: 12.34 });
  expect(sales.salesman).toEqual(shown ? [expect.objectContaining({ id: 2, ...shown })] : []);
  // A rate is given for exactly one salesman; for an empty list it is undefined.
  expect(totalOf(sales.salesman).returned).toBe(shown?.returned);
});

test.each([
  [0, 7],
  [1, 15],
  [3, 17],
  [8, 22],
])('a category of the setting %i has a picture of the kind %i', (CategorySetting, mediaType) => {
  const data3 = [{ ItemCategoryID: 4, CategoryTotalNetSales: 1, CategorySetting }];
  expect(categorySales.read({ data: [header], data3 })!.category[0]).toMatchObject({ id: 4, mediaType });
});

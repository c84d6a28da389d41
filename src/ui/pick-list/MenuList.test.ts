/*
 * Drives the pick list through a running test app: by typing, tapping and scanning. `t.run`
 * returns while the list is still open, and the object it gives turns to `isDone` with an `answer`
 * once the list closes.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { showMultiBarcode } from './showMultiBarcode.ts';

/**
 * Everything follows from the index: 42 has ID 43, number 10042 and barcode 62942, and odd ones
 * are tea.
 */
const items = Array.from({ length: 2000 }, (_, index) => ({
  ItemID: index + 1,
  ItemNumber: String(10_000 + index),
  ItemNameLan1: index % 2 ? 'Green tea' : 'Coffee',
  ItemNameLan3: index % 2 ? 'Thé vert' : 'Café',
  ItemUnitBarcode1: `629${index}`,
}));
const options = {
  rows: items,
  valueField: 'ItemID',
  displayField: 'ItemName',
  more: ({ ItemNumber }: (typeof items)[number]) => ItemNumber,
  // Without this the list would not take scans itself.
  barcodes: ({ ItemUnitBarcode1 }: (typeof items)[number]) => [ItemUnitBarcode1],
} as const;

test('a long list is searched by all words at once, and Enter takes the only one left', async () => {
  const t = await startTestApp({ user: 'sami' });
  const picked = await t.run(() => t.app.core.showMenuList(options));
  await t.type('search', 'TEA 1000');
  expect(t.shown()).toContain(
    'Green tea 10001 Green tea 10003 Green tea 10005 Green tea 10007 Green tea 10009',
  );
  // Five are left, so Enter takes none.
  await t.press('Enter', 'search');
  expect(picked.isDone).toBe(false);
  await t.type('search', 'the 6291999');
  await t.press('Enter', 'search');
  expect(picked.answer).toBe(items[1999]);
});

test('several are answered by their values; what was chosen before stays until it is confirmed', async () => {
  const t = await startTestApp({ user: 'sami' });
  const value = [7, 3];
  const ask = () =>
    t.run(() => t.app.tolka.showSearchableMenuList({ ...options, value, isMultiSelection: true }));
  const left = await ask();
  await t.tap('selectAll');
  await t.tap('cancel');
  // Selecting all works on a copy, so cancelling answers undefined and leaves the opener's array
  // alone.
  expect([left, value]).toEqual([{ isDone: true, answer: undefined }, [7, 3]]);

  const chosen = await ask();
  await t.pick('10002'); // no longer
  // Finds 11990 to 11999 and also 11199, which contains 1199 too; the odd ones are IDs 1992 to
  // 2000 and 1200.
  await t.type('search', 'tea 1199');
  await t.tap('selectAll');
  // A scan looks through all entries, not just those the search shows, so it adds the coffee with
  // ID 5.
  await t.scan('6294');
  await t.tap('ok');
  expect(chosen.answer).toEqual([5, 7, 1200, 1992, 1994, 1996, 1998, 2000]);
});

test('a scan picks its record, and an unknown one says so', async () => {
  const t = await startTestApp({ user: 'sami' });
  const picked = await t.run(() => t.app.core.showMenuList(options));
  await t.scan('unknown');
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  // Barcodes are compared whole: 6294 belongs to another record.
  await t.scan('62942');
  expect(picked.answer).toBe(items[42]);
});

test('of several records with the same barcode the user says which one is meant', async () => {
  const t = await startTestApp({ user: 'sami' });
  const places = { ...options, rows: items.slice(0, 2), value: 1 };
  const meant = await t.run(() => showMultiBarcode(t.app, places));
  await t.pick('10001');
  expect(meant.answer).toBe(items[1]);
  const asBefore = await t.run(() => showMultiBarcode(t.app, places));
  await t.pick('10000');
  // Picking the record that already holds closes the list, but answers undefined.
  expect(asBefore).toEqual({ isDone: true, answer: undefined });
});

/*
 * Checks which areas a tree lists, how choices spread to parents or children, and how a search
 * narrows and reorders the rows. Each test builds its own tree from small made-up rows linked by
 * GeoParentID, acts on areas looked up with find, and compares IDs in order.
 */
import { expect, test } from 'vitest';
import type { Geo } from '../../data/tables/customers.ts';
import { type Area, AreaTree, pathOf } from './AreaTree.ts';

/**
 * Only these four columns exist; the cast hides that the rest of Geo is missing. A parent of 0
 * marks the top.
 */
const area = (GeoID: number, GeoParentID: number, GeoLevelNo: number, name = `Area ${GeoID}`) =>
  ({ GeoID, GeoParentID, GeoLevelNo, GeoDescLan1: name }) as Geo;
const nameOf = ({ GeoDescLan1 }: Area) => GeoDescLan1!;
const ids = (areas: readonly Area[]) => areas.map(({ GeoID }) => GeoID);

/** 1 ┬ 2 ┬ 4, 5 · 3 ─ 6; the areas come in any order. */
const country = [
  area(4, 2, 3, 'Old Harbour'),
  area(6, 3, 3, 'Harbour Hill'),
  area(2, 1, 2, 'North'),
  area(1, 0, 1, 'Coast'),
  area(5, 2, 3, 'Mill'),
  area(3, 1, 2, 'Harbour Land'),
];

test.each([
  ['of seven levels the five finest', 7, 1, [3, 4, 5, 6, 7]],
  ['of three levels all', 3, 1, [1, 2, 3]],
  ['from where the company begins', 3, 2, [2, 3]],
])('shows %s', (_, finest, highest, expected) => {
  const chain = Array.from({ length: finest }, (_, index) => area(index + 1, index, index + 1));
  // Reversed, so children arrive before their parents and the tree cannot lean on the input order.
  const tree = new AreaTree(chain.reverse(), highest);
  expect(ids(tree.store.rows)).toEqual(expected);
  expect(ids(pathOf(tree.find(finest)!))).toEqual(expected);
});

test('one area is chosen with those that it lies in, and a choice always holds', () => {
  const tree = new AreaTree(country);
  tree.choose(tree.find(6)!);
  tree.choose(tree.find(4)!);
  // Choosing the same area again must keep it, not clear it.
  tree.choose(tree.find(4)!);
  expect([ids(tree.checked), tree.chosen?.GeoID]).toEqual([[1, 2, 4], 4]);
  expect(ids(tree.store.rows)).toEqual([1, 2, 4, 5, 3, 6]);
});

test('several areas are chosen with all that lies in them', () => {
  const tree = new AreaTree(country);
  tree.toggle(tree.find(1)!);
  // Unchecking 4 leaves its parents 1 and 2 checked.
  tree.toggle(tree.find(4)!);
  expect(ids(tree.checked)).toEqual([1, 2, 5, 3, 6]);
  tree.remove(tree.find(2)!);
  expect(ids(tree.checked)).toEqual([1, 3, 6]);
});

test('a search leaves what contains a word, with the way to it, the most findings first', () => {
  const tree = new AreaTree(country, 2);
  tree.choose(tree.find(5)!);
  tree.search('mill nowhere', nameOf);
  expect(ids(tree.store.rows)).toEqual([2, 5]);
  tree.search('harbour', nameOf);
  // The branch of 3 has two findings, 3 and 6, and so precedes that of 2, which has only 4.
  expect(ids(tree.store.rows)).toEqual([3, 6, 2, 4]);
  tree.search('nowhere', nameOf);
  expect(tree.store.rows).toEqual([]);
  tree.search('', nameOf);
  expect(ids(tree.store.rows)).toEqual([2, 4, 5, 3]);
});

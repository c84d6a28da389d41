/** The kinds of saved documents that a list has, whichever feature they belong to: each is a file in a folder `kinds/`. */
import type { SavedKind, SavedList } from './savedKind.ts';

const found = import.meta.glob<{ default: SavedKind | SavedKind[] }>('../../*/**/kinds/*.ts', {
  eager: true,
});

export const savedKinds = (list: SavedList): SavedKind[] =>
  Object.values(found)
    .flatMap((module) => module.default)
    .filter(({ lists }) => lists.includes(list));

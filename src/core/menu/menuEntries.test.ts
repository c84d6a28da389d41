/*
 * Checks how refreshStates settles locks and folders, and which entries shownAt lets through. Each
 * test builds a small menu from one blank entry, changing only the fields that matter to it. The
 * state tests run the whole list through refreshStates and compare the results in list order; the
 * last one compares menu codes and sets no states.
 */
import { expect, test } from 'vitest';
import {
  type MenuEntry,
  MenuState,
  refreshStates,
  settingEntries,
  shownAt,
  synchronizationEntries,
} from './menuEntries.ts';

const { Enabled, Finished, NotCompleted, Locked, Disabled } = MenuState;

/**
 * The first of these belongs to level 1 and the main tab, is no folder and requires nothing, which
 * gives every built entry its defaults.
 */
const [blank] = synchronizationEntries();

/** An operation at level 1 unless said otherwise. */
const entry = (MenuId: number, fields: Partial<MenuEntry> = {}): MenuEntry => ({
  ...blank!,
  MenuId,
  MenuCode: `code-${MenuId}`,
  ...fields,
});
const folder = (MenuId: number, fields: Partial<MenuEntry> = {}): MenuEntry =>
  entry(MenuId, { MenuIsFolder: 1, MenuHaveChild: 1, ...fields });

/**
 * refreshStates writes into the entries themselves, so a second call starts from the states the
 * first one left.
 */
function statesOf(entries: MenuEntry[]): number[] {
  refreshStates(entries);
  return entries.map(({ MenuOperationState }) => MenuOperationState);
}

test('an operation is locked until the one before it is done, wherever that stands in the list', () => {
  const first = entry(10);
  const entries = [
    entry(12, { RequireMenuId: 11 }),
    entry(11, { RequireMenuId: 10 }),
    first,
    ...settingEntries(),
  ];
  // Entry 11 waits for 10, which is enabled but not done; 12 waits for 11, and a locked entry
  // counts as not done either. The two setting entries require nothing.
  expect(statesOf(entries)).toEqual([Locked, Locked, Enabled, Enabled, Enabled]);
  // The second pass must also lift the lock stored on 11. It becomes enabled, which is still not
  // done, so 12 stays locked.
  first.MenuOperationState = Finished;
  expect(statesOf(entries).slice(0, 3)).toEqual([Locked, Enabled, Finished]);
});

// Only enabled and locked entries hold up others, so 11 does not wait for the disabled 10.
test('an operation that the company has blocked is disabled, and holds up nothing', () => {
  expect(statesOf([entry(10, { MenuIsBlocked: 1 }), entry(11, { RequireMenuId: 10 })])).toEqual([
    Disabled,
    Enabled,
  ]);
});

// Each row holds a name, the states of the children and the state expected of their folder.
test.each([
  ['without entries', [], Disabled],
  ['all done', [Finished, Finished], Finished],
  ['done but for what is switched off', [Finished, Disabled], Finished],
  ['partly done', [Finished, Enabled], NotCompleted],
  ['partly done, the rest begun', [Finished, NotCompleted], NotCompleted],
  ['begun', [NotCompleted, Disabled], NotCompleted],
  ['partly switched off', [Enabled, Disabled], Disabled],
  ['not begun', [Enabled, Enabled], Enabled],
])('a folder %s', (_, children, state) => {
  // Ids from 20 on keep clear of the folders 1 and 2.
  const entries = children.map((MenuOperationState, index) =>
    entry(index + 20, { ParentMenuId: 2, MenuOperationState }),
  );
  // The folder around it counts with the same state.
  expect(statesOf([folder(1), folder(2, { ParentMenuId: 1 }), ...entries]).slice(0, 2)).toEqual([
    state,
    state,
  ]);
});

// Entry 3 is not given as locked: the lock follows from 4 in the same pass, and the folder must
// see that result, not the stored state.
test('a partly done folder with a locked entry is not completed', () => {
  const entries = [
    folder(1),
    entry(2, { ParentMenuId: 1, MenuOperationState: Finished }),
    entry(3, { ParentMenuId: 1, RequireMenuId: 4 }),
    entry(4),
  ];
  expect(statesOf(entries)).toEqual([NotCompleted, Finished, Locked, Enabled]);
});

test('one level and one tab are shown, down to the folder that was opened', () => {
  const entries = [
    folder(1),
    folder(2, { ParentMenuId: 1 }),
    entry(3, { ParentMenuId: 2 }),
    entry(4, { MenuType: 1 }),
    entry(5, { MenuLevel: 2 }),
    folder(6),
    entry(7, { ParentMenuId: 6 }),
    ...settingEntries(),
  ];
  const shown = (MenuLevel: number, MenuType: number, ParentMenuId: number): string[] =>
    entries.filter(shownAt({ MenuLevel, MenuType, ParentMenuId }, entries)).map(({ MenuCode }) => MenuCode);

  expect(shown(1, 0, 0)).toEqual(['code-1', 'code-6']);
  // Opening folder 2 also keeps its parent 1 open, so 3 appears, while 7 stays hidden in the
  // closed folder 6.
  expect(shown(1, 0, 2)).toEqual(['code-1', 'code-2', 'code-3', 'code-6']);
  expect(shown(1, 1, 0)).toEqual(['code-4']);
  expect(shown(2, 0, 0)).toEqual(['code-5']);
  // Setting entries have level 0, which fits every level, here 3.
  expect(shown(3, 2, 0)).toEqual(['aboutButton', 'settingButton']);
});

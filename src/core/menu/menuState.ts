/**
 * What can be done now: the operation state of each menu entry. Screens set the states of their own entries; locks and
 * folders follow from them.
 */
import { isFolder, type MenuEntry } from './menuEntries.ts';

export const MenuState = { Enabled: 0, Finished: 1, NotCompleted: 2, Locked: 3, Disabled: 4 } as const;
export type MenuState = (typeof MenuState)[keyof typeof MenuState];

/** The entry that must be done before this one. Ids are looked up at the entry's own level first. */
export function requiredEntry(entry: MenuEntry, entries: readonly MenuEntry[]): MenuEntry | undefined {
  if (entry.RequireMenuId === 0) return undefined;
  const named = entries.filter(({ MenuId, MenuLevel }) => MenuId === entry.RequireMenuId && MenuLevel !== 0);
  return named.find(({ MenuLevel }) => MenuLevel === entry.MenuLevel) ?? named[0];
}

export const childrenOf = (folder: MenuEntry, entries: readonly MenuEntry[]): MenuEntry[] =>
  entries.filter(
    ({ ParentMenuId, MenuLevel }) => ParentMenuId === folder.MenuId && MenuLevel === folder.MenuLevel,
  );

/** Brings locks and folders in line with the states that were set. */
export function refreshStates(entries: readonly MenuEntry[]): void {
  const known = new Map<MenuEntry, number>();

  const stateOf = (entry: MenuEntry): number => {
    const found = known.get(entry);
    if (found !== undefined) return found;
    known.set(entry, entry.MenuOperationState); // ends the search where entries name each other in a circle
    const state = isFolder(entry)
      ? stateOfFolder(new Set(childrenOf(entry, entries).map(stateOf)))
      : stateOfOperation(entry);
    known.set(entry, state);
    return state;
  };

  const stateOfOperation = (entry: MenuEntry): number => {
    if (entry.MenuIsBlocked) return MenuState.Disabled;
    const required = requiredEntry(entry, entries);
    // What is itself locked has not been done either.
    if (required && isPending(stateOf(required))) return MenuState.Locked;
    return entry.MenuOperationState === MenuState.Locked ? MenuState.Enabled : entry.MenuOperationState;
  };

  const states = entries.map(stateOf);
  entries.forEach((entry, index) => {
    entry.MenuOperationState = states[index]!;
  });
}

const isPending = (state: number): boolean => state === MenuState.Enabled || state === MenuState.Locked;

function stateOfFolder(children: Set<number>): number {
  const { Enabled, Finished, NotCompleted, Locked, Disabled } = MenuState;
  if (children.size === 0) return Disabled;
  if (children.has(Finished)) {
    return [Enabled, NotCompleted, Locked].some((state) => children.has(state)) ? NotCompleted : Finished;
  }
  return [NotCompleted, Locked, Disabled].find((state) => children.has(state)) ?? Enabled;
}

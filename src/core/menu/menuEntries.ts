/**
 * The entries of the side menu: where they come from, which are shown, and what can be done now. The company sends them, a tree
 * for each journey level; the app adds its own settings, and a way to synchronise where a user has no menu yet.
 */
import type { Translations } from '../../base/translations.ts';
import type { HHUserMenu } from '../../data/tables/menu.ts';
import { entryTexts } from './texts.ts';

export type MenuEntry = HHUserMenu;

/** Where the user is in his day. */
export const JourneyLevel = { Company: 1, Travelling: 2, Customer: 3 } as const;
export const MenuTab = { Main: 0, Extra: 1, Settings: 2, ScreenAction: 3 } as const;

/** The entry of who brings orders to their customers. */
export const DELIVERIES = "sales-invoice.{featureCode:'Y'}";

/** Where people of the company write to each other. */
export const MESSAGES = 'notifications-notificationlist';

export const isFolder = (entry: MenuEntry): boolean => entry.MenuIsFolder === 1;

type OwnEntry = Pick<MenuEntry, 'MenuCode' | 'MenuId' | 'MenuLevel' | 'MenuType' | 'MenuIconStyle'> &
  Partial<MenuEntry>;

function ownEntry(fields: OwnEntry, name: Translations, fullName = name): MenuEntry {
  return {
    HHUserID: 0,
    ParentMenuId: 0,
    MenuLan1: name[0],
    MenuLan2: name[1],
    MenuLan3: name[2],
    MenuLan4: name[0],
    MenuFullDescLan1: fullName[0],
    MenuFullDescLan2: fullName[1],
    MenuFullDescLan3: fullName[2],
    MenuFullDescLan4: fullName[0],
    MenuIcon: '0x',
    MenuIndex: 0,
    MenuHaveChild: 0,
    MenuIsFolder: 0,
    RequireMenuId: 0,
    MenuIsBlocked: 0,
    MenuIsExtra: 0,
    MenuIsFirst: 0,
    MenuIsLast: 0,
    MenuOperationState: 0,
    MenuOpenState: 0,
    MenuChecked: 0,
    ...fields,
  };
}

/** The app's own entries, on the settings tab of every level. */
export const settingEntries = (): MenuEntry[] =>
  (
    [
      ['aboutButton', '&#xe64b'],
      ['settingButton', '&#xe64a'],
    ] as const
  ).map(([MenuCode, MenuIconStyle], MenuId) =>
    ownEntry(
      { MenuCode, MenuId, MenuLevel: 0, MenuType: MenuTab.Settings, MenuIconStyle },
      entryTexts[MenuCode],
    ),
  );

/** The entries for a user without a menu: at every level he can still synchronise, which may bring one. */
export const synchronizationEntries = (): MenuEntry[] =>
  Object.values(JourneyLevel).map((MenuLevel) =>
    ownEntry(
      {
        MenuCode: 'core-synchronization',
        MenuId: 3,
        MenuLevel,
        MenuType: MenuTab.Main,
        MenuIndex: 1,
        MenuIconStyle: '&#xe616',
      },
      entryTexts.SynchronizationMsg,
      entryTexts.SynchronizationFullMsg,
    ),
  );

// What is shown -------------------------------------------------------------------------------------------------------

/** The part of the menu that is seen. */
export interface MenuPlace {
  MenuLevel: number;
  MenuType: number;
  /** The folder that was opened; 0 for none. */
  ParentMenuId: number;
}

/**
 * A test for the entries of one journey level and one tab, down to the folder that was opened. The folders on the way to it stay
 * in sight with all that stands beside them.
 */
export function shownAt(place: MenuPlace, entries: readonly MenuEntry[]): (entry: MenuEntry) => boolean {
  const here = entries.filter(({ MenuLevel, MenuType }) => {
    return MenuType === place.MenuType && (MenuLevel === 0 || MenuLevel === place.MenuLevel);
  });
  const open = new Set([0]);
  let folder = here.find((entry) => isFolder(entry) && entry.MenuId === place.ParentMenuId);
  while (folder && !open.has(folder.MenuId)) {
    open.add(folder.MenuId);
    const { ParentMenuId } = folder;
    folder = here.find((entry) => isFolder(entry) && entry.MenuId === ParentMenuId);
  }
  const shown = new Set(
    here.filter(({ MenuLevel, ParentMenuId }) => MenuLevel === 0 || open.has(ParentMenuId)),
  );
  return (entry) => shown.has(entry);
}

// What can be done now ------------------------------------------------------------------------------------------------

/** The operation state of an entry. Screens set the states of their own entries; locks and folders follow from them. */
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

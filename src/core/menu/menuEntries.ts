/**
 * The entries of the side menu. They come from the company, a tree for each journey level; the app adds its own
 * settings, and a way to synchronise where a user has no menu yet.
 */
import type { Translations } from '../../base/translations.ts';
import type { HHUserMenu } from '../../data/tables/menu.ts';
import { entryTexts } from './texts.ts';

export type MenuEntry = HHUserMenu;

/** Where the user is in his day. */
export const JourneyLevel = { Company: 1, Travelling: 2, Customer: 3 } as const;
export const MenuTab = { Main: 0, Extra: 1, Settings: 2, ScreenAction: 3 } as const;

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

/** Shown on the settings tab at every level. */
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

/** For a user without a menu: at every level he can still synchronise, which may bring one. */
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

/** Which entries are seen: those of one journey level and one tab, down to the folder that was opened. */
import { isFolder, type MenuEntry } from './menuEntries.ts';

export interface MenuPlace {
  MenuLevel: number;
  MenuType: number;
  /** The folder that was opened; 0 for none. */
  ParentMenuId: number;
}

/** A test for the entries at the place. The folders on the way to it stay in sight with all that stands beside them. */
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

/** The side menu of each user, one tree for each journey level. */
import { bit, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdHHUserMenu = table('bfrdHHUserMenu', {
  HHUserID: int,
  MenuId: int,
  /** The folder that holds the entry; 0 at the root. */
  ParentMenuId: int,
  MenuLevel: int,
  MenuType: int,
  MenuCode: text,
  ...inLanguages('Menu'),
  ...inLanguages('MenuFullDesc'),
  MenuIcon: text,
  MenuIconStyle: text,
  MenuIndex: int,
  MenuHaveChild: bit,
  MenuIsFolder: bit,
  /** The entry that must be done before this one; 0 for none. */
  RequireMenuId: int,
  MenuIsBlocked: bit,
  MenuIsExtra: bit,
  MenuIsFirst: bit,
  MenuIsLast: bit,
  // The server sends 0 in these; the menu fills them while the user works.
  MenuOperationState: int,
  MenuOpenState: int,
  MenuChecked: int,
});
export type HHUserMenu = Row<typeof bfrdHHUserMenu>;

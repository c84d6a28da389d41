import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { MenuEntry } from './menuEntries.ts';

const MENU_OF_USER = sql<MenuEntry, [userId: number]>`
  SELECT * FROM bfrdHHUserMenu WHERE HHUserID = ? ORDER BY MenuLevel, MenuIndex, MenuId`;

export const getMainMenu = (tx: Transaction, userId: number): Promise<MenuEntry[]> =>
  tx.getData(MENU_OF_USER, userId);

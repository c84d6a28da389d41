/**
 * The definitions of both databases. Each file beside this one holds the tables of one subject; a new file is
 * added to the list of subjects, a new table or column needs nothing but its own line.
 */
import * as accessCards from './accessCards.ts';
import * as activityLog from './activityLog.ts';
import * as customers from './customers.ts';
import * as dashboard from './dashboard.ts';
import * as einvoice from './einvoice.ts';
import { indexes } from './indexes.ts';
import * as items from './items.ts';
import * as journey from './journey.ts';
import * as loyalty from './loyalty.ts';
import * as media from './media.ts';
import * as menu from './menu.ts';
import * as owner from './owner.ts';
import * as route from './route.ts';
import * as sales from './sales.ts';
import * as settings from './settings.ts';
import * as sync from './sync.ts';
import type { Table } from './table.ts';
import * as users from './users.ts';
import * as visits from './visits.ts';
import * as vouchers from './vouchers.ts';
import * as workingDay from './workingDay.ts';

const subjects = [
  sync,
  settings,
  owner,
  users,
  menu,
  customers,
  route,
  items,
  vouchers,
  sales,
  activityLog,
  accessCards,
  einvoice,
  media,
  dashboard,
  visits,
  loyalty,
  journey,
  workingDay,
];

/** The tables of the main database: `bfrd` downloaded, `bfru` made on the device, `sys` the app's own. */
export const tables: readonly Table[] = subjects.flatMap((subject) => Object.values(subject) as Table[]);

const byName = new Map(tables.map((table) => [table.name.toLowerCase(), table]));

/** Names are matched without regard to case, as the database does. */
export const tableByName = (name: string): Table | undefined => byName.get(name.toLowerCase());

/** The tables of the device's own database, which no download replaces: table → column → its full SQL type. */
export const localTables: Readonly<Record<string, Readonly<Record<string, string>>>> = {};

export { indexes };

/** Follows from the definitions, so that a new column or index always reaches the databases that are already there. */
export const version = fingerprint(
  JSON.stringify([tables.map(({ name, columns }) => [name, columns]), indexes]),
);

/** 32 bits are plenty to tell a changed text from the one before it (FNV-1a). */
function fingerprint(text: string): string {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return (hash >>> 0).toString(16).padStart(8, '0');
}

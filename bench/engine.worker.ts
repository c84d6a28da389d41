/**
 * SQLite alone, on the same storage as the app: prepared statements that are bound and stepped, and nothing around them.
 * Each task answers the milliseconds that it took.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { CLASS_PRICES } from '../src/core/product/customerPrices.ts';
import type { SqlValue } from '../src/data/sql.ts';
import { createTable } from '../src/data/tables/ddl.ts';
import { indexes, tables } from '../src/data/tables/index.ts';
import { VAN_BATCHES, VAN_PLACES } from '../src/documents/queries.ts';
import { Connection } from '../src/platform/storage/Connection.ts';
import { ITEMS as ITEMS_ON_OFFER } from '../src/sales/model/queries.ts';
import { STOCK_ITEMS, STOCK_PRICES } from '../src/stock/document/queries.ts';
import { CUSTOMERS } from '../src/visits/lists/queries.ts';
import { savedWeek } from './savedWeek.ts';
import { ITEMS, invoice, OPEN_INVOICES, priceCheck } from './work.ts';

type Insert = { sql: string; rows: SqlValue[][] };

/**
 * Makes one statement for each table, with the columns of its first row; a table without rows has
 * none to offer and is dropped. Rows { a: 1, b: 2 } and { a: 3 } of t give INSERT INTO t (a,b)
 * VALUES (?,?) with [1, 2] and [3, null].
 */
const inserts = (data: Iterable<[string, object[]]>): Insert[] =>
  [...data]
    .filter(([, rows]) => rows.length > 0)
    .map(([table, rows]) => {
      const columns = Object.keys(rows[0]!);
      return {
        sql: `INSERT INTO ${table} (${columns}) VALUES (${columns.map(() => '?')})`,
        rows: rows.map((row) => columns.map((column) => (row as Record<string, SqlValue>)[column] ?? null)),
      };
    });

const sqlite3 = await sqlite3InitModule();
const pool = await sqlite3.installOpfsSAHPoolVfs({
  name: 'engine',
  directory: '/engine',
  initialCapacity: 6,
});
const db = new Connection(sqlite3, '/engine.db', pool.vfsName);
db.script('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = TRUNCATE');

function timed(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/**
 * A single transaction around all tables, so the cost of making it durable is paid once, at
 * COMMIT, and not for each row.
 */
function write(work: Insert[]): void {
  db.run('BEGIN');
  for (const { sql, rows } of work) db.runEach(sql, rows);
  db.run('COMMIT');
}

const CUSTOMER = 101;
const CLASS = 1;

/**
 * Shared by write and savePrices, so no two of their documents get the same number.
 */
let serial = 0;
const tasks = {
  // Has to run before the other tasks, which need its tables. Fetching and parsing stay outside
  // the time. The indexes follow the rows, so they are built once and not kept up to date at each
  // insert.
  load: async () => {
    const work = inserts(await (await fetch('/rows.json')).json());
    return timed(() => {
      for (const table of tables) db.run(createTable(table));
      write(work);
      for (const index of indexes) db.run(index);
    });
  },
  read: async () => timed(() => db.run(ITEMS)),
  readCustomers: async () => timed(() => db.run(CUSTOMERS.text)),
  readOpenInvoices: async () => timed(() => db.run(OPEN_INVOICES)),
  readVoucher: async () =>
    timed(() => {
      db.run(ITEMS_ON_OFFER.ViewInSales.text);
      db.run(CLASS_PRICES.text, [CLASS]);
      db.run(VAN_PLACES.text, [CUSTOMER]);
      db.run(VAN_BATCHES.text, [CUSTOMER]);
    }),
  // The same van queries as for a voucher, but with null in place of a customer.
  readStock: async () =>
    timed(() => {
      db.run(STOCK_ITEMS.text);
      db.run(STOCK_PRICES.text, [CLASS]);
      db.run(VAN_PLACES.text, [null]);
      db.run(VAN_BATCHES.text, [null]);
    }),
  saveWeek: async () => timed(() => write(inserts(Object.entries(savedWeek())))),
  write: async () => {
    const work = inserts(Object.entries(invoice(++serial)));
    return timed(() => write(work));
  },
  savePrices: async () => {
    const work = inserts(Object.entries(priceCheck(++serial)));
    return timed(() => write(work));
  },
};
/** One of these, or a query that only the page can put together. */
export type EngineTask = keyof typeof tasks | { query: string };

// A string names a task, an object brings its own query. Answers do not say which task they belong
// to, so the page has to wait for one before it sends the next.
addEventListener('message', async ({ data }: MessageEvent<EngineTask>) =>
  postMessage(typeof data === 'string' ? await tasks[data]() : timed(() => db.run(data.query))),
);
// Sent once the database is open and the listener is in place; the page waits for it before its
// first task.
postMessage('ready');

/*
 * Prepares each registered statement against empty in-memory tables and collects the failures with
 * their texts, so that one run names them all.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { expect, test } from 'vitest';
import { statements } from '../sql.ts';
import { createTable } from '../tables/ddl.ts';
import { localTables, tables } from '../tables/index.ts';

test('every statement of the app fits the schema', async () => {
  const modules = import.meta.glob('/src/**/queries.ts', { eager: true });
  expect(Object.keys(modules).length).toBeGreaterThan(0);

  const { oo1 } = await sqlite3InitModule();
  const db = new oo1.DB(':memory:');
  // Preparing fails on an unknown function, so `fold` has to exist. No statement is run, so what
  // it returns does not matter.
  db.createFunction('fold', (_, text) => text);
  db.exec(["ATTACH ':memory:' AS local", ...tables.map(createTable)].join(';'));
  for (const [name, columns] of Object.entries(localTables))
    db.exec(`CREATE TABLE local.${name} (${Object.keys(columns)})`);
  const wrong = statements.flatMap(({ text }) => {
    try {
      db.prepare(text).finalize();
      return [];
    } catch (error) {
      return [`${(error as Error).message}: ${text}`];
    }
  });
  db.close();
  expect(wrong).toEqual([]);
});

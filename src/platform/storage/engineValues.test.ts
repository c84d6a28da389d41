import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { expect, test } from 'vitest';
import { Connection } from './Connection.ts';

/** What a value may be, and how it may have come about: each has another record in the engine. */
const VALUES = `
  SELECT NULL, 0, -7, 2147483648, -9007199254740991, 2.5, -1e300, '', 'بقالة', 'a' || char(0) || 'b',
    hex(zeroblob(20000)), Whole, Fraction, Stored, CAST(Whole AS TEXT), Whole || '', Fraction + 0.5, max(Whole, 3)
  FROM t ORDER BY Stored`;

test('values are read as the engine itself tells them', async () => {
  const sqlite3 = await sqlite3InitModule();
  const place = { filename: '/values', vfs: 'memdb' };
  const itself = new sqlite3.oo1.DB(place);
  itself.exec(`CREATE TABLE t (Whole INTEGER, Fraction REAL, Stored NUMERIC);
    INSERT INTO t VALUES (5, 5, 'text'), (6, 0.1, 12.0), (7, 1e20, '34'), (8, -3, NULL)`);
  const connection = new Connection(sqlite3, place.filename, place.vfs);
  expect(connection.values(VALUES)).toEqual(itself.selectArrays(VALUES).flat());

  // JavaScript would round the first. No query of the app reads bytes.
  expect(connection.values('SELECT 9007199254740993, -20260307120000123')).toEqual([
    '9007199254740993',
    '-20260307120000123',
  ]);
  expect(() => connection.values("SELECT x'00' AS Picture")).toThrow('Picture');
  connection.close();
  itself.close();
});

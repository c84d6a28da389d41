/*
 * Selects rows through the whole storage, engine included, and compares the objects that arrive
 * with those expected.
 */
import { expect, test } from 'vitest';
import { memoryStorage } from './memoryStorage.ts';

test('thousands of rows, which travel in parts, arrive whole and in order, each with its own statement', async () => {
  const storage = await memoryStorage();
  const numbered = (name: string, count: number) => ({
    sql: `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${count})
      SELECT i AS Id, '${name} ' || i AS Name, NULL AS Empty FROM n`,
    rows: true,
  });
  const expected = (name: string, count: number) =>
    Array.from({ length: count }, (_, i) => ({ Id: i + 1, Name: `${name} ${i + 1}`, Empty: null }));

  // At three columns, 20000 rows make 60000 values and 7000 make 21000, both more than the 16384
  // of one part. The Arabic texts have more bytes than characters. The step between selects
  // nothing but keeps its place among the answers.
  const steps = [numbered('water', 20000), { sql: 'CREATE TABLE t (a)' }, numbered('مياه', 7000)];
  const [first, , second] = await storage.run(steps);
  expect(first).toEqual(expected('water', 20000));
  expect(second).toEqual(expected('مياه', 7000));
});

test('of two columns with one name the last one counts, also when it is empty', async () => {
  const storage = await memoryStorage();
  // The later NULL must wipe out the 'a' before it.
  const [rows] = await storage.run([
    { sql: "SELECT 1 AS Id, 'a' AS Name, NULL AS Name, 2 AS Id", rows: true },
  ]);
  expect(rows).toEqual([{ Id: 2, Name: null }]);
});

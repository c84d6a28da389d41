/*
 * Searches the source code and the table definitions for mistakes that would lose or split data
 * between phone and company, without running the app. Each test gathers the offenders into a list
 * and expects it to be empty, so a failure names them along with the remedy.
 */
import { expect, test } from 'vitest';
import { CHANGED_BY_WORK, KNOWN_BETTER } from '../src/core/product/waitingWork.ts';
import { tables } from '../src/data/tables/index.ts';
import { isDeviceMade } from '../src/data/tables/table.ts';
import { modules } from './modules.ts';

const COMMENTS = /\/\*[\s\S]*?\*\/|\/\/.*/g;
const CHANGES = /\b(?:UPDATE|DELETE\s+FROM)\s+"?bfru\w+[^`;]*/gi;

test('SQL that changes rows of the device tells the upload', () => {
  // A DELETE is reported in any case, an UPDATE if it does not mention _IsUploaded.
  const silent = [...modules.values()].flatMap(({ file, code }) =>
    [...code.replace(COMMENTS, '').matchAll(CHANGES)]
      .filter(([statement]) => /^DELETE/i.test(statement) || !statement.includes('_IsUploaded'))
      .map(([statement]) => `${file}: ${statement}`),
  );
  expect(
    silent,
    'The company would keep the old rows. Take tx.updateData and tx.deleteData, or set _IsUploaded to 0 as well.',
  ).toEqual([]);
});

test('the lines of a document name the same document as its header', () => {
  const made = tables.filter(({ name }) => isDeviceMade(name));
  const headers = new Map(made.map(({ name, key }) => [key.join(), name]));
  // Finds tables whose first two key columns are the whole key of another, but whose document is
  // still their full key.
  const apart = made
    .filter(({ key, document }) => key.length > 2 && headers.has(key.slice(0, 2).join()) && document === key)
    .map(({ name, key }) => `${name} belongs to ${headers.get(key.slice(0, 2).join())}`);
  expect(
    apart,
    'Name the type and the number of the document behind the key: its rows would reach the company apart.',
  ).toEqual([]);
});

test('what the work changes in the data of the company outlasts the next download', () => {
  // Finds tables in SQL and as property names; the lookahead passes over type declarations.
  const WRITES = /(?:UPDATE|INSERT INTO|DELETE FROM)\s+"?(bfrd\w+)|\b(bfrd\w+): (?!object|string)/g;
  const written = [...modules.values()]
    .filter(({ file }) => !/^data\/|\/test\w+\.ts$/.test(file))
    .flatMap(({ code }) => [...code.replace(COMMENTS, '').matchAll(WRITES)].map(([, a, b]) => a ?? b!));
  const forgotten = new Set(
    written.filter((table) => !CHANGED_BY_WORK.includes(table) && !KNOWN_BETTER[table]),
  );
  expect([...forgotten], 'Add them to the effects in src/core/product/waitingWork.ts.').toEqual([]);
});

/*
 * Checks which rows `asRows` lets through, and with which values, when only `Id` is needed.
 */
import { expect, test } from 'vitest';
import { bit, decimal, int, table, text } from '../tables/table.ts';
import { asRows } from './asRows.ts';

/**
 * `Note` alone is nullable: unreadable there gives null, elsewhere '' or 0.
 */
const goods = table('goods', { Id: int, Name: text, Price: decimal, IsNet: bit, Note: text.null });

// An `Id` of '1' is text, not a number, so its row is dropped like one without `Id`.
test.each<[string, unknown, object[]]>([
  [
    'as agreed',
    [{ Id: 1, Name: 'a', Price: 1.5, IsNet: true, More: 1 }],
    [{ Id: 1, Name: 'a', Price: 1.5, IsNet: 1, Note: null }],
  ],
  [
    'of another kind',
    [{ Id: 1, Name: {}, Price: 'x', IsNet: [], Note: 3 }],
    [{ Id: 1, Name: '', Price: 0, IsNet: 0, Note: null }],
  ],
  ['without what they need', [{ Id: '1' }, null, 'x', [], { Name: 'a' }], []],
  ['no list', { Id: 1 }, []],
])('rows %s', (_, rows, expected) => {
  expect(asRows(goods, rows, ['Id'])).toEqual(expected);
});

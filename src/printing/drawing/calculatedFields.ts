/**
 * Computes the fields that a layout adds to the data, such as `Iif([Qty] > 0, [Total] / [Qty], 0)`. An expression reaches the fields of its
 * own row, constants and the functions below, and nothing else of the program.
 */
import { toTolkaString } from '../../base/dates.ts';
import { type Compute, type ExpressionLanguage, parseExpression } from '../../core/utils/expressions.ts';
import { exact, round } from '../../core/utils/numbers.ts';
import type { PrintRow } from '../printData.ts';

/** The values of a field for all rows; empty ones where the expression is broken. */
export function getCalculatedFieldsValus(rows: readonly PrintRow[], Expression: string): unknown[] {
  try {
    const compute = parseExpression(Expression, LANGUAGE);
    return rows.map((row) => {
      const value = compute(row);
      return typeof value === 'number' && !Number.isFinite(value) ? null : (value ?? null);
    });
  } catch {
    return rows.map(() => null);
  }
}

/** Dates are the digits in which they are stored, so that a part of them can be cut out. */
const textOf = (value: unknown): string =>
  value instanceof Date ? toTolkaString(value) : String(value ?? '');
/** An empty field counts as nothing. */
const numberOf = (value: unknown): number => (value === null ? 0 : Number(value));
const isTrue = (value: unknown): boolean => value === true || (value !== false && numberOf(value) !== 0);

const isNumber = (value: unknown): boolean => !(value instanceof Date) && !Number.isNaN(numberOf(value));

/** Below 0, 0 or above it, as the first value comes before the other one. Two texts are never compared as numbers. */
function order(one: unknown, other: unknown): number {
  const areNumbers =
    isNumber(one) && isNumber(other) && !(typeof one === 'string' && typeof other === 'string');
  const [first, second] = areNumbers ? [numberOf(one), numberOf(other)] : [textOf(one), textOf(other)];
  return first < second ? -1 : first > second ? 1 : 0;
}

const arithmetic =
  (compute: (one: number, other: number) => number) =>
  (one: unknown, other: unknown): number =>
    exact(compute(numberOf(one), numberOf(other)));
const comparison = (isSo: (order: number) => boolean) => (one: unknown, other: unknown) =>
  isSo(order(one, other));
const isEqual = comparison((order) => order === 0);
const isDifferent = comparison((order) => order !== 0);

const add = arithmetic((one, other) => one + other);
const isText = (value: unknown): boolean => typeof value === 'string' || value instanceof Date;

/** The loosest first: those of a later line are done before those of an earlier one. */
const OPERATORS: ExpressionLanguage<PrintRow>['operators'] = [
  { or: (one, other) => isTrue(one) || isTrue(other), '||': (one, other) => isTrue(one) || isTrue(other) },
  { and: (one, other) => isTrue(one) && isTrue(other), '&&': (one, other) => isTrue(one) && isTrue(other) },
  {
    '=': isEqual,
    '==': isEqual,
    '<>': isDifferent,
    '!=': isDifferent,
    '<': comparison((order) => order < 0),
    '<=': comparison((order) => order <= 0),
    '>': comparison((order) => order > 0),
    '>=': comparison((order) => order >= 0),
  },
  {
    '+': (one, other) => (isText(one) || isText(other) ? textOf(one) + textOf(other) : add(one, other)),
    '-': arithmetic((one, other) => one - other),
    '&': (one, other) => textOf(one) + textOf(other),
  },
  {
    '*': arithmetic((one, other) => one * other),
    '/': arithmetic((one, other) => one / other),
    '%': arithmetic((one, other) => one % other),
  },
];

const isEmpty = (value: unknown): boolean => value === null || value === '';

const FUNCTIONS: NonNullable<ExpressionLanguage<PrintRow>['functions']> = {
  iif: (condition, yes, no) => (isTrue(condition) ? yes : no),
  isnull: (value, instead) => (instead === undefined ? value === null : (value ?? instead)),
  isnullorempty: isEmpty,
  concat: (...values) => values.map(textOf).join(''),
  len: (value) => textOf(value).length,
  substring: (value, start, length) =>
    textOf(value).substr(numberOf(start), length === undefined ? undefined : numberOf(length)),
  upper: (value) => textOf(value).toUpperCase(),
  lower: (value) => textOf(value).toLowerCase(),
  trim: (value) => textOf(value).trim(),
  replace: (value, old, instead) => textOf(value).replaceAll(textOf(old), () => textOf(instead)),
  contains: (value, part) => textOf(value).includes(textOf(part)),
  startswith: (value, part) => textOf(value).startsWith(textOf(part)),
  endswith: (value, part) => textOf(value).endsWith(textOf(part)),
  tostr: textOf,
  todecimal: numberOf,
  toint: (value) => Math.trunc(numberOf(value)),
  abs: (value) => Math.abs(numberOf(value)),
  floor: (value) => Math.floor(numberOf(value)),
  ceiling: (value) => Math.ceil(numberOf(value)),
  round: (value, decimals = 0) => round(numberOf(value), numberOf(decimals)),
  min: (one, other) => (order(one, other) <= 0 ? one : other),
  max: (one, other) => (order(one, other) >= 0 ? one : other),
};

/** With or without the name of its data set. */
function fieldOf(path: string): Compute<PrintRow> {
  const name = path.slice(path.lastIndexOf('.') + 1).trim();
  return (row) => (Object.hasOwn(row, name) ? (row[name] ?? null) : null);
}

const LANGUAGE: ExpressionLanguage<PrintRow> = {
  operators: OPERATORS,
  comparisons: 2,
  functions: FUNCTIONS,
  constants: { true: true, false: false, null: null },
  field: fieldOf,
  isTrue,
  numberOf,
};

/*
 * Checks how readFigures turns the JSON that comes with an exception into percentages, for target,
 * item and customer templates and for one that tells nothing. The customer asked about is 101 in
 * both tables, so a row with that id counts as his own and the rest stay in the list. The second
 * table feeds it empty, malformed or oddly shaped JSON and expects an empty list, not a throw.
 */
import { expect, test } from 'vitest';
import { readFigures } from './exceptionFigures.ts';

const HIM = { CustomerID: 101 };
/**
 * The percentages expected below are returns over sales: 50 of 200 gives 25, 9 of 100 gives 9, and
 * 50 of 1234.5 gives 4.05, hence 4.
 */
const sold = (MTDSales: number, MTDReturn: number, whose = {}) => ({ MTDSales, MTDReturn, ...whose });

test.each([
  ['a target, as a whole percentage', 3, { SalesTargetAchievementPerc: 0.876 }, { achieved: 88, each: [] }],
  ['a target that was beaten', 3, { SalesTargetAchievementPerc: 1.145 }, { achieved: 115, each: [] }],
  ['a target that nobody has reckoned', 3, { SalesTargetAchievementPerc: null }, { each: [] }],
  [
    'items',
    1,
    { List: [sold(1234.5, 50, { ItemID: 7 }), sold(0, 20, { ItemID: 8 })] },
    { each: [4, undefined] },
  ],
  ['a customer', 4, sold(200, 50), { own: 25, each: [] }],
  [
    'a customer and others',
    5,
    { ...sold(200, 50), List: [sold(200, 50, HIM), sold(100, 9)] },
    { own: 25, each: [9] },
  ],
  ['a customer, in the list alone', 4, { List: [sold(200, 50, HIM)] }, { own: 25, each: [] }],
  [
    'a customer whose own figures are empty',
    4,
    { MTDSales: null, List: [sold(200, 50, HIM)] },
    { own: 25, each: [] },
  ],
  ['a customer who has only returned', 4, { MTDReturn: 50 }, { own: undefined, each: [] }],
  ['nothing', 6, { List: [sold(200, 50)] }, { each: [] }],
])('what an exception tells of %s', (_, ExceptionTemplateID, told, expected) => {
  const figures = readFigures({ ExceptionTemplateID, TargetCustomerID: 101 }, JSON.stringify(told));
  const each = figures.each.map(({ percent }) => percent);
  // toEqual takes an undefined property for a missing one, so a row may leave out what it does not
  // expect.
  expect({ achieved: figures.achieved, own: figures.own?.percent, each }).toEqual(expected);
});

test.each([null, '', '[]', 'null', '{"List": 5}', 'no figures'])(
  '%j tells nothing, and harms nobody',
  (json) => {
    expect(readFigures({ ExceptionTemplateID: 4, TargetCustomerID: 101 }, json).each).toEqual([]);
  },
);

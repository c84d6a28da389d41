/*
 * Checks the keypads by typing on them: a pad is created, a string of keys is pressed one after
 * another, and the value and often the shown texts are compared. Pads are not changed in place, so
 * each press works on the result of the one before. The tables cover quantities in units, single
 * numbers and codes, prices, and what sets one keypad apart from another.
 */
import { describe, expect, test } from 'vitest';
import { createPad, focusOn, keypads, type PadKey, padValue, press } from './pad.ts';

/**
 * They differ in the first digit: `UNITS` lets it replace the number shown, `RECORD` appends it.
 */
const { 'tolka-unitquantity': UNITS, 'tolka-numberentry': RECORD } = keypads;

/** Keys as they are typed: `<` deletes, `!` holds the key before it, `C` clears. */
const KEYS: Record<string, PadKey> = { '<': 'delete', '.': 'dot', '+': 'plus', '-': 'minus', C: 'clear' };

function type<Pad extends ReturnType<typeof createPad>>(pad: Pad, keys: string): Pad {
  // Each match is one key and, if present, the `!` after it: `.!3` becomes a held dot and then a
  // 3.
  const pressed = [...keys.matchAll(/([^!])(!?)/g)];
  return pressed.reduce(
    (now, [, key = '', held]) => press(now, KEYS[key] ?? (key as PadKey), !!held) as Pad,
    pad,
  );
}

describe('a quantity in pieces, boxes of 12 and cartons of 10 boxes', () => {
  // Texts run from the smallest unit up: 145 is 1 piece, 2 boxes and 1 carton, 1 + 24 + 120.
  // Typing 5 replaces the pieces only, so 5 + 24 + 120 makes 149. A `-` stands for no value, which
  // is not the same as 0. In the row with `+<<`, -1 becomes `-1+`, then `-1`, then a lone minus,
  // which turns into 0.
  test.each<[number | null, string, number | null, ...shown: string[]]>([
    [145, '', 145, '1', '2', '1'],
    [145, '5', 149, '5', '2', '1'],
    [145, '57', 201, '57', '2', '1'],
    [145, '.3', 385, '1', '2', '3'], // from the smallest unit the dot goes round to the largest
    [145, '..3', 157, '1', '3', '1'],
    [145, '.!3', 157, '1', '3', '1'],
    [145, '<', 144, '0', '2', '1'],
    [145, '<!', 0, '0', '0', '0'],
    [null, '', null, '-', '-', '-'],
    [null, '.', null, '-', '-', '-'],
    [null, '0', 0, '0', '0', '0'],
    [null, '<', 0, '0', '0', '0'],
    [null, '7', 7, '7', '0', '0'],
    [0, '12+5', 17, '12+5', '0', '0'],
    [0, '12+5.', 17, '17', '0', '0'],
    [0, '12+5-3', 14, '17-3', '0', '0'],
    [0, '5-12', 0, '5-12', '0', '0'],
    [0, '5+', 5, '5+', '0', '0'],
    [0, '1234567890123', 123456789012, '123456789012', '0', '0'],
    [-145, '', -145, '-1', '-2', '-1'],
    [-145, '+<<', -144, '0', '-2', '-1'],
    [2.5, '', 2.5, '2', '0', '0'], // a look changes nothing
  ])('%s and "%s" make %s', (start, keys, value, ...texts) => {
    const pad = type(createPad(UNITS, 'unitQty', start, { packs: [1, 12, 120] }), keys);
    expect([padValue(pad), pad.texts]).toEqual([value, texts]);
  });
});

// A second dot within one number is ignored, so `1..5.5` reads 1.55. Percentages are typed as 15
// and kept as 0.15. Codes keep their leading zeros and have no limit of 12 characters.
test.each<['int' | 'money' | 'float' | 'percent' | 'string', number | string | null, string, unknown]>([
  ['int', 5, '.7', 7],
  ['money', 5, '.5', 0.5],
  ['money', 5, '1..5.5', 1.55],
  ['money', 0, '1.5+2.25', 3.75],
  ['money', 0, '1.005', 1.01],
  ['float', null, '3.6725', 3.6725],
  ['float', 0, '.1+.2', 0.3],
  ['percent', 0.07, '', 0.07],
  ['percent', 0.07, '15', 0.15],
  ['string', null, '007', '007'],
  ['string', null, '007+', '007'],
  ['string', '12', '12345678901234567', '12345678901234567'],
  ['string', null, '5-12', '-7'],
])('%s %s and "%s" make %s', (kind, start, keys, value) => {
  // `toBe` allows no rounding error: `.1+.2` must give exactly 0.3, not the 0.30000000000000004 of
  // plain addition.
  expect(padValue(type(createPad(UNITS, kind, start as never), keys))).toBe(value);
});

test('a rate that follows from an amount is shown short, and stays what it is', () => {
  // As a percentage this is 36.98224…, shown with four decimals. Reading the value back from that
  // text would lose digits, so an untouched pad must return its start.
  const pad = createPad(UNITS, 'percent', 5 / 13.52);
  expect([pad.texts, padValue(pad)]).toEqual([['36.9822'], 5 / 13.52]);
});

describe('prices of the units', () => {
  const prices = (start: (number | null)[], isTied = false) =>
    createPad(UNITS, 'unitPrice', start, { packs: [1, 12, 120], isTied });

  test('a unit may have none; typing one leaves the others', () => {
    expect(padValue(type(focusOn(prices([2, null, 200]), 1), '22.5'))).toEqual([2, 22.5, 200]);
    // The first digit in an empty field turns the other empty units into 0.
    expect(padValue(type(prices([null, null, null]), '3'))).toEqual([3, 0, 0]);
  });

  test('tied prices follow the one that was typed, and no other', () => {
    const box = type(focusOn(prices([1, 12, 120], true), 1), '10');
    // 10 for a box of 12 makes 10 / 12 for a piece and 100 for a carton. Moving the focus must not
    // work them out again from the rounded 0.833333.
    expect(padValue(box)).toEqual([0.833333, 10, 100]);
    expect(padValue(focusOn(box, 0))).toEqual([0.833333, 10, 100]);
    // They do so under the finger.
    expect(type(prices([null, null, null], true), '5.25').texts).toEqual(['5.25', '63', '630']);
  });
});

// `+` counts up at once in the numpad, and `-` at 0 does nothing. `C` turns 57 back into the 5 it
// was opened with.
test.each<[keyof typeof keypads, string, number, string]>([
  ['tolka-numpad', '0', 50, '50'],
  ['tolka-numpad', '+', 6, '6'],
  ['tolka-numpad', '<-', 0, '0'],
  ['tolka-numberentry', '0', 50, '50'],
  ['tolka-numberentry', '7C', 5, '5'],
  ['tolka-unitquantity', '0', 0, '0'],
])('in the keypad "%s" %s after 5 makes %s', (name, keys, value, shown) => {
  const pad = type(createPad(keypads[name], 'int', 5), keys);
  expect([padValue(pad), pad.texts]).toEqual([value, [shown]]);
});

test('a number longer than any that can be typed can be made shorter', () => {
  const pad = createPad(RECORD, 'float', 12345.6789012345);
  // The 1 is refused because the text has 16 characters already, over the limit of 12. Both
  // deletions pass, though 14 characters are still too many, since each makes it shorter.
  expect(padValue(type(pad, '1<<'))).toBe(12345.67890123);
});

/*
 * Plays both devices in turn: a request or an answer is written with some rules and read back with
 * the same ones. Scrambled rules pin complete codes, while rules that move nothing leave the woven
 * digits readable, so that layout, check digit and refusals show in plain text.
 */
import { describe, expect, test } from 'vitest';
import {
  allowedValue,
  type CodeRules,
  type CodeValue,
  decodeKey,
  encodeKey,
  newChallenge,
  readAnswer,
  readRequest,
  writeAnswer,
  writeRequest,
} from './approvalCodes.ts';

/**
 * The head of a request takes 4 + 3 + 4 = 11 digits, that of an answer 3 + 4 = 7; the slices below
 * count on it.
 */
const rules: CodeRules = {
  alphabet: '5830729416',
  vector: [0, 1, 9, 7],
  lengths: { owner: 4, trans: 3, challenge: 4, user: 3 },
};
/** Nothing is moved, so that codes can be read. */
const plain: CodeRules = { ...rules, alphabet: '0123456789', vector: [0, 0, 0, 0] };

const decimal = (value: number): CodeValue => ({ value, isDecimal: true });
const whole = (value: number): CodeValue => ({ value, isDecimal: false });

test('a request and its answer, as they are read out over the phone', () => {
  // The keys are padded to 0101 and 031 and woven with 2046 into 00213001416, before the vector
  // moves each digit.
  const request = { ownerKey: 101, transKey: 31, challenge: '2046', values: [] };
  expect(writeRequest(rules, request)).toBe('07723732461');
  expect(readRequest(rules, '07723732461')).toEqual(request);

  expect(writeAnswer(rules, { userKey: 103, challenge: '2046', values: [decimal(149.5)] })).toBe(
    '19353117169051',
  );
  const answer = readAnswer(rules, '19353117169051');
  expect(answer).toEqual({ userKey: '103', challenge: '2046', values: '411495' });
  expect(allowedValue(answer!.values)).toBe(149.5);
});

test('the fields of a request are woven into each other, and its values follow them', () => {
  const request = { ownerKey: 57, transKey: 12, challenge: '0815', values: [4711, 24] };
  const code = writeRequest(plain, request);
  expect(code).toBe(`000${'018'}${'521'}${'75'}${'44711224'}`);
  expect(readRequest(plain, code)).toEqual(request);
  // The cut leaves "22", which announces two digits but has one, so that value is dropped. Ten
  // digits cannot even fill the head.
  expect(readRequest(plain, code.slice(0, -1))?.values).toEqual([4711]);
  expect(readRequest(plain, code.slice(0, 10))).toBeUndefined();
});

test('an answer must be whole, with the sum of what it allows', () => {
  const answer = { userKey: 7, challenge: '0000', values: [whole(150)] };
  expect(writeAnswer(plain, answer)).toBe('000070031509');
  expect(writeAnswer(plain, { ...answer, values: [] })).toBe('0000700');
  // The first three are too short, the fourth has a lone digit behind its head, and the last two
  // fail the check: 3160 sums to 10, which calls for 0.
  for (const wrong of ['', '0', '000070', '00007003', '000070031508', '000070031609']) {
    expect(readAnswer(plain, wrong), wrong).toBeUndefined();
  }
});

test.each([
  [whole(150), '3150'],
  [whole(0), '10'],
  [whole(12.5), undefined],
  [whole(-1), undefined],
  [decimal(150), '30150'],
  [decimal(12.5), '31125'],
  [decimal(0.5), '115'],
  [decimal(0.05), '2205'],
  [decimal(0), '100'],
  [whole(1_234_567_890), undefined],
  [decimal(Number.NaN), undefined],
])('%j is written as %s', (value, text) => {
  const code = writeAnswer(plain, { userKey: 0, challenge: '0000', values: [value] });
  expect(code?.slice(7, -1)).toBe(text);
  if (text) expect(allowedValue(text)).toBe(value.value);
});

describe('scrambling', () => {
  test('is undone by the same vector, however large', () => {
    const far = { ...rules, vector: [0, 4711, 31, 99] };
    const code = encodeKey('0123456789', far);
    expect([code[0], code[4], code[8]]).toEqual(['0', '4', '8']);
    expect(decodeKey(code, far)).toBe('0123456789');
    // A missing character has index -1, which `at` counts from the end.
    expect(decodeKey('x', rules)).toBe(rules.alphabet.at(-1));
  });

  test('of another day makes another request', () => {
    // Only the third number, the day, differs. The code can still be read, but as owner 131 with
    // challenge 7041.
    const tomorrow = { ...rules, vector: [0, 1, 10, 7] };
    expect(readRequest(tomorrow, '07723732461')).not.toMatchObject({ ownerKey: 101, transKey: 31 });
  });
});

test('a challenge has its full length', () => {
  const challenges = Array.from({ length: 50 }, () => newChallenge(rules));
  expect(challenges.filter((one) => /^\d{4}$/.test(one))).toHaveLength(50);
  // Chance may repeat a challenge, since newChallenge remembers none.
  expect(new Set(challenges).size).toBeGreaterThan(40);
});

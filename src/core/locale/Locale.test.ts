/*
 * Runs fillText over one text per language to check which phrase a count picks and how parameters
 * are put in.
 */
import { expect, test } from 'vitest';
import { fillText } from './Locale.ts';

/**
 * Arabic gives four phrases where five are possible: 200 % 100 is 0, which asks for the fifth, so
 * the last one given serves.
 */
const points = {
  en: 'Only {0|1 point|# points} left',
  ar: 'بقي {0|نقطة واحدة|نقطتان|# نقاط|# نقطة}',
  fr: 'Plus que {0|# point|# points}',
} as const;

test.each([
  ['en', 1, 'Only 1 point left'],
  ['en', 0, 'Only 0 points left'],
  ['en', '1,001', 'Only 1,001 points left'],
  ['fr', 0, 'Plus que 0 point'],
  ['fr', '1,50', 'Plus que 1,50 point'],
  ['fr', '1\u202f001', 'Plus que 1\u202f001 points'],
  ['ar', 1, 'بقي نقطة واحدة'],
  ['ar', 2, 'بقي نقطتان'],
  ['ar', 10, 'بقي 10 نقاط'],
  ['ar', 11, 'بقي 11 نقطة'],
  ['ar', 103, 'بقي 103 نقاط'],
  ['ar', 200, 'بقي 200 نقطة'],
] as const)('in %s, %s is counted as in "%s"', (language, count, expected) => {
  expect(fillText(points[language], [count], language)).toBe(expected);
});

// `$&` would mean the match in a plain replacement string.
test('a parameter is put in as it is, and a place without one stays', () => {
  expect(fillText('{0} and {1} of {2|one|#}', ['$& {1}', 2], 'en')).toBe('$& {1} and 2 of {2|one|#}');
});

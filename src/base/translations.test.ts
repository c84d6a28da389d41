/*
 * Checks which part of an entry `resolveVariant` picks by feature, app type and company, and what
 * it falls back to when a key is absent.
 */
import { expect, test } from 'vitest';
import { resolveVariant } from './translations.ts';

const app = { hhType: 'Tolka', customerId: 3, featureCode: undefined };

// "KyStore" has no key beside "Tolka", so the search runs again for "Tolka" and finds "T". Company
// 3 has no `c3`, so `c0` holds.
test.each([
  ['a plain text', 'all', app, 'all'],
  ['its own app type', { Tolka: 'T', KyAC: 'A' }, { ...app, hhType: 'KyAC' }, 'A'],
  ['another app type', { Tolka: 'T', KyAC: 'A' }, { ...app, hhType: 'KyStore' }, 'T'],
  ['its feature', { main: 'M', QUO: 'Q' }, { ...app, featureCode: 'QUO' }, 'Q'],
  ['another feature', { main: 'M', QUO: 'Q' }, { ...app, featureCode: 'CO' }, 'M'],
  [
    'app type inside the feature',
    { QUO: { Tolka: 'QT', KyAC: 'QA' } },
    { ...app, featureCode: 'QUO', hhType: 'KyAC' },
    'QA',
  ],
  ['its company', { Tolka: { c0: 'all', c7: 'seven' } }, { ...app, customerId: 7 }, 'seven'],
  ['another company', { Tolka: { c0: 'all', c7: 'seven' } }, app, 'all'],
])('%s', (_, entry, variant, expected) => {
  expect(resolveVariant(entry, variant)).toBe(expected);
});

/*
 * Checks how the welcome block merges its records, and what a warehouse keeper sees.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { mergeFilled } from './welcome.ts';

test('what the company leaves empty is told by the owner or the user', () => {
  const company = { BranchID: 0, Tel: '', Name: 'Green Valley' };
  const owner = { BranchID: 3, Tel: null, Name: 'Walid' };
  // 0, '' and null are passed over, so Tel comes from the last record; Name stays with the first.
  expect(mergeFilled(company, owner, undefined, { Tel: '12', BranchID: 4 })).toEqual({
    BranchID: 3,
    Tel: '12',
    Name: 'Green Valley',
  });
});

test('a warehouse keeper is welcomed', async () => {
  const t = await startTestApp({ user: 'walid' });
  expect(t.shown()).toContain('Welcome, Walid Amin Branch Riyadh branch');
});

/*
 * Drives the home block of the yearly target through the test app: a hint before the first
 * refresh, amounts after it, then the chip that opens the months.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('the year is told when he asks for it, and leads to its months', async () => {
  const t = await startTestApp({ user: 'sami' });
  expect(t.shown()).toContain('Sold this year Refresh to see it');
  await t.tap('Expand', 'Sold this year');
  await t.tap('RefreshTargetPlan');
  expect(t.shown()).toMatch(/Sold this year [\d,]+ SAR [\d,]+ SAR behind Target of the year 1,440,000 SAR/);
  await t.tap('ShowTargetPlanDetails');
  expect(t.app.core.activePanel!.type).toBe('yearlytargetplan');
});

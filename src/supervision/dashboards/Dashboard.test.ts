import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';

const start = (company = createCompany()) =>
  startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', company });

const toNumber = (text: string): number => Number(text.replace(',', ''));

test('it opens with what home has shown, for whom and when she chooses, and comes back so', async () => {
  const t = await start();
  const net = () => toNumber(/Net sales ([\d,.]+) SAR/.exec(t.shown())![1]!);
  await t.wait(3 * 60_000);
  t.isOnline = false;
  const atHome = /Net sales · Today ([\d,.]+)/.exec(t.shown())![1]!;
  await t.tap('Expand', 'Net sales');
  await t.tap('WorkSummaryDetails');
  expect(net()).toBe(toNumber(atHome));
  expect(t.shown()).toContain('The company does not answer Last figures: Today 8:00 AM');

  t.isOnline = true;
  await t.tap('Refresh');
  expect(t.shown()).not.toContain('does not answer');
  await t.tap('Filter');
  await t.tap('row', 'Omar Khalil');
  await t.tap('row', 'Youssef Amer');
  await t.tap('FilterList_1');
  await t.tap('GetMTDDate');
  await t.tap('ApplyFilter');
  expect(t.shown()).toContain('01/03/2026 – Today · 2 salesmen');
  const ofMonth = net();
  expect(ofMonth).toBeGreaterThan(toNumber(atHome));
  expect(t.shown()).toMatch(/Tariq Salem/);
  expect(t.shown()).not.toMatch(/Omar Khalil/);

  // Home has its own figures, and the day goes on.
  await t.run(() => t.app.core.screens.titlebar.onBackButtonTap());
  expect(t.shown()).toContain(`Today ${atHome}`);
  await t.tap('WorkSummaryDetails');
  expect(net()).toBe(ofMonth);
});

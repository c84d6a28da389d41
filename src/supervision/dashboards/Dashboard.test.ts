/*
 * Runs the app as a supervisor of a sandbox company and follows her from home into the dashboards.
 * The tests tap by key, read figures from the text on the screen and compare them with what home
 * or another view has shown. Clock, network and late answers are set by hand, to check which
 * answer is shown and which days it is said to cover. Each test starts its own app, but the steps
 * within one build on each other.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { sumOf } from '../../base/arrays.ts';
import { round } from '../../core/utils/numbers.ts';

const start = (company = createCompany()) =>
  startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', company });

/**
 * "1,234.50" becomes 1234.5. Words that are no number become NaN, which is how `figure` passes on
 * that it has found nothing.
 */
const toNumber = (text: string): number => Number(text.replaceAll(',', ''));

/** The number that stands behind these words. */
const figure = (t: TestApp, words: string): number =>
  toNumber(new RegExp(`${words} (-?[\\d,.]+)`).exec(t.shown())?.[1] ?? `nothing behind "${words}"`);

test('it opens with what home has shown, for whom and when she chooses, and comes back so', async () => {
  const t = await start();
  const net = () => toNumber(/Net sales ([\d,.]+) SAR/.exec(t.shown())![1]!);
  await t.wait(3 * 60_000);
  // From here on the request that the dashboard makes on opening fails, so its figures can come
  // only from the answer kept for home.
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
  // The filter opens with everybody chosen, so a tap takes a salesman out: these two leave two
  // others, Tariq Salem among them.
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

test('the target of the month is told by category and by salesman, and for some of both', async () => {
  const t = await start();
  const atHome = figure(t, 'Target of March');
  await t.tap('Expand', 'Target of March');
  await t.tap('Achievement');
  expect(figure(t, 'Target of March')).toBe(atHome);
  await t.tap('Expand_2');
  const sold = figure(t, 'Dairy .*? Sold');
  await t.tap('salesmen');
  expect(t.shown()).toMatch(/Sami Haddad .* Omar Khalil/);
  expect(t.shown()).not.toContain('Dairy');

  await t.tap('Filter');
  // Leads to the goods here, but to the days in the work summary and in sales by category.
  // `SelectAll` then clears the list, so that Dairy alone is chosen.
  await t.tap('FilterList_1');
  await t.tap('SelectAll');
  await t.tap('row', 'Dairy');
  await t.tap('ApplyFilter');
  expect(t.shown()).toContain('Whole team · Dairy');
  expect(figure(t, 'behind')).toBe(sold);
});

test('a promotion has a page with what the company has written about it', async () => {
  const t = await start();
  const atHome = figure(t, 'Sold in promotions · Today');
  await t.tap('Expand', 'Sold in promotions');
  await t.tap('PromotionsDetails');
  // Home shows whole numbers and the page decimals, so the page is rounded before they are
  // compared.
  expect(Math.round(figure(t, 'Sold in promotions .*? SAR'))).toBe(atHome);
  const sold = figure(t, 'Orange juice: 12 \\+ 2');
  await t.run(() => t.app.core.changeLanguageTo('ar'));
  await t.tap('promotionDetails_1');
  expect(t.shown()).toContain('مع كل 12 عبوة عصير برتقال من أي حجم يحصل العميل على عبوتين 330 مل مجانًا.');
  expect(figure(t, 'اليوم')).toBe(sold);
  await t.tap('backButton');
  expect(t.shown()).toContain('المبيعات ضمن العروض');
});

test('the year is told month by month in any language, for whom home shows it', async () => {
  const t = await start();
  await t.tap('Expand', 'Sales 2026');
  await t.tap('FilterYTD');
  await t.tap('row', 'Sami Haddad');
  await t.tap('ApplyFilter');
  const atHome = figure(t, 'Sales 2026');
  await t.tap('YTDDetails');
  expect(t.shown()).toContain('3 salesmen');
  expect(figure(t, 'Net sales 2026')).toBe(atHome);
  const months = ['January', 'February', 'March'].map((name) => figure(t, name));
  expect(
    round(
      sumOf(months, (sold) => sold),
      2,
    ),
  ).toBe(atHome);

  // French has a decimal comma, which `toNumber` would drop, making 12,50 into 1250. So the
  // pattern checks the form and not the amount.
  t.isOnline = false;
  await t.run(() => t.app.core.changeLanguageTo('fr'));
  expect(t.shown()).toMatch(/janvier [\d ]+,\d\d février/);
});

test('what she has asked last counts, however late the company answers', async () => {
  const t = await start();
  const operation = 'GetSupervisorDashboadWorkSummary';
  const choose = async (...keys: [string, string?][]) => {
    await t.tap('Filter');
    for (const key of keys) await t.tap(...key);
    await t.tap('ApplyFilter');
  };
  t.company.fail(operation, 'delay:60000');
  await t.open('supervisor-worksummarydetails');
  await choose(['SelectAll'], ['row', 'Omar Khalil']);
  expect(t.shown()).toContain('Today · Omar Khalil');
  // Now the answer to the first request, for the whole team, comes in. `ask` has counted a newer
  // request since and must drop it; the offline visit below shows that Omar's answer is also the
  // one kept.
  await t.wait(60_000);
  await t.tap('backButton');
  t.isOnline = false;
  await t.open('supervisor-worksummarydetails');
  expect(t.shown()).toContain('Today · Omar Khalil');

  await choose(['FilterList_1'], ['GetYesterdayDate']);
  expect(t.shown()).toMatch(/Today · Omar Khalil The company does not answer/);
  t.isOnline = true;
  // Yesterday was asked for in vain, and `ask` remembers that: without a new choice, Refresh asks
  // for yesterday and not for the day still shown.
  await t.tap('Refresh');
  expect(t.shown()).toContain('Yesterday · Omar Khalil');
});

test('today is the new day after midnight, though the answer came only then', async () => {
  const t = await start();
  // Asked at 23:59:50 on 2 March and answered 20 seconds later, at 00:00:10 on 3 March: the
  // figures are yesterday's by then.
  t.setClock(new Date(2026, 2, 2, 23, 59, 50));
  t.company.fail('GetSupervisorDashboadWorkSummary', 'delay:20000');
  await t.open('supervisor-worksummarydetails');
  await t.wait(20_000);
  expect(t.shown()).toContain('Yesterday · Whole team');
  // She never chose 2 March, so the day must go on with the clock and not be asked for again as a
  // fixed date.
  await t.tap('Refresh');
  expect(t.shown()).toContain('Today · Whole team');
});

test('the month so far is that of the new month, and a full device shows what it cannot keep', async () => {
  const t = await start();
  t.setClock(new Date(2026, 2, 31, 9, 0));
  await t.open('supervisor-salesbycategorydetails');
  await t.tap('Filter');
  await t.tap('FilterList_1');
  await t.tap('GetMTDDate');
  await t.tap('ApplyFilter');
  expect(t.shown()).toContain('01/03/2026 – Today');
  await t.tap('backButton');

  // Months count from 0, so this is 3 April. The kept answer runs from 1 March to the day it was
  // given, which `shown` takes as the month so far and moves to 1 April.
  t.setClock(new Date(2026, 3, 3, 9, 0));
  vi.spyOn(console, 'error').mockReturnValue();
  // Nothing can be stored any more, so the new answer has to reach the screen straight from the
  // reply.
  t.app.data.objects.put = () => Promise.reject(new Error('QuotaExceededError'));
  await t.open('supervisor-salesbycategorydetails');
  expect(t.shown()).toContain('01/04/2026 – Today');
});

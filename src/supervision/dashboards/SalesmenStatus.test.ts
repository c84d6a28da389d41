/*
 * Plays a supervisor's way through the status of her salesmen, from home to a salesman, his visits
 * and a customer, and back. The second test switches the network off and on to tell what is drawn
 * from kept answers from what is asked anew, so each step relies on the state left by the one
 * before. The last test checks minutesOf alone, which gives the length of a visit.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';
import { minutesOf } from './teamVisits.ts';

const start = (company = createCompany()) =>
  startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', company });

test('she sees the day of each salesman, his visits, and the customer with what is known of him', async () => {
  const t = await start();
  await t.tap('Salesman_106');
  await t.tap('Visits_106');
  expect(t.shown()).toMatch(
    /Omar Khalil Today .* Palm Supermarket [\d.,]+ 5:20 AM – 5:32 AM · 12 min .* There since 7:50 AM/,
  );
  await t.tap('Customer_0');
  expect(t.shown()).toMatch(
    /Palm Supermarket .* Balance .* Visit 02\/03\/2026 5:20 AM · Omar Khalil Invoice .* Omar Khalil/,
  );
  await t.tap('backButton');
  await t.tap('backButton');
  // The text is part of a customer's name, not of a salesman's: Omar Khalil is found through his
  // visit there.
  await t.run(() => t.app.core.activePanel!.geTitlebarSearchData!('palm super'));
  expect(t.shown()).toMatch(/Omar Khalil/);
  expect(t.shown()).not.toMatch(/Tariq Salem/);
});

test('she looks at some of them without asking again. The day that she chooses holds when she comes back', async () => {
  const t = await start();
  const sales = () => Number(/Sales ([\d,.]+) SAR/.exec(t.shown())![1]!.replace(',', ''));
  await t.tap('showSalesmenDetails');
  const all = sales();
  // Offline from here, so narrowing to some salesmen has to work on the answer already held. The
  // missing "does not answer" shows that nothing was asked.
  t.isOnline = false;
  await t.tap('Filter');
  await t.tap('row', 'Omar Khalil');
  await t.tap('ApplyFilter');
  expect(t.shown()).toContain('Today · 3 salesmen');
  expect(t.shown()).not.toMatch(/Omar Khalil|does not answer/);
  expect(sales()).toBeLessThan(all);

  t.isOnline = true;
  await t.tap('Filter');
  await t.tap('FilterList_1');
  await t.tap('GetYesterdayDate');
  await t.tap('ApplyFilter');
  expect(t.shown()).toMatch(/Yesterday · 3 salesmen .* Sami Haddad Sales [1-9]/);
  await t.tap('backButton');
  // Home is refreshed while online, before the network goes again. The details then still open
  // with yesterday, though the choice of salesmen is back to the whole team.
  await t.run(() => t.app.core.activePanel!.onTitlebarButtonTap?.('refresh'));
  t.isOnline = false;
  await t.tap('showSalesmenDetails');
  expect(t.shown()).toMatch(/Yesterday · Whole team The company does not answer .* Sami Haddad Sales [1-9]/);
  await t.tap('Visits_101');
  expect(t.shown()).toMatch(/Sami Haddad Yesterday .* min/);

  // At home it is today.
  await t.tap('backButton');
  await t.tap('backButton');
  await t.tap('Salesman_106');
  await t.tap('Visits_106');
  expect(t.shown()).toMatch(/^Omar Khalil Today/);

  // Once the company answers, his visits are there as well.
  t.isOnline = true;
  // The page is left and opened again, now online, and this time the length of a visit must be
  // there too.
  await t.tap('backButton');
  await t.tap('backButton');
  await t.tap('Visits_106');
  expect(t.shown()).toMatch(/^Omar Khalil Today .* min/);
});

/**
 * Date, hour and minute, then five zeros for seconds and milliseconds: at('10:50') is
 * 20260305105000000.
 */
const at = (time: string) => `20260305${time.replace(':', '')}00000`;

// Clock minutes are counted, not full sixty seconds: 23:50:59.999 to 00:10:00.000 is 20, though
// little more than 19 have passed. Midnight may lie between. An exit before the arrival, or a
// missing time, gives undefined, while equal times give 0.
test.each([
  [at('10:50'), at('11:10'), 20],
  [at('09:05'), at('10:45'), 100],
  ['20260305235059999', '20260306001000000', 20],
  [at('10:50'), at('10:50'), 0],
  [at('10:50'), null, undefined],
  [null, at('10:50'), undefined],
  [at('10:50'), at('10:40'), undefined],
])('from %s to %s are %s minutes', (customerVisitDate, customerExitDate, minutes) => {
  expect(minutesOf({ customerExitDate, customerVisitDate })).toBe(minutes);
});

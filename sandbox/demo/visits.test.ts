/*
 * Walks today's route in order, tries to leave each customer, and checks which message, if any,
 * holds the salesman back there.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { dueWork } from './visits.ts';

test('the last customers of the route ask for some work before they are left, the others for nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const route = await t.rows<{ CustomerID: number }>(
    'SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence',
  );
  expect(route).toHaveLength(14);
  const asked: Record<number, string> = {};
  for (const [index, { CustomerID }] of route.entries()) {
    t.app.core.setSetting('VisitCustomerID', CustomerID);
    // Not awaited, since a message that it raises is answered only by the tap below.
    void t.app.customer.exitCustomer();
    await t.wait(0);
    if (!t.message()) continue;
    // Places in dueWork count from 1, the index from 0.
    asked[index + 1] = t.message()!;
    await t.tap('ok');
  }
  expect(asked).toEqual({
    [dueWork.survey]: 'MustFillSurveys',
    [dueWork.order]: 'MustMakeOrder',
    [dueWork.fixtures]: 'MustMakeFixtureCheck',
    [dueWork.locations]: 'MustTrackLocations',
  });
});

import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';

test('a visit from the tap to the road again, with a killed app in between', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<Customer>(`
    SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerID IN (
      SELECT CustomerID FROM bfrdInvoiceAging WHERE InvoiceDueDate < '20260302') ORDER BY CustomerSequence`);
  await t.startJourney();
  await t.run(() => t.app.customer.visitCustomer(customer!));
  expect(t.message()).toBe('OutstandingInvoicesNotification');
  await t.tap('ok');
  expect(t.shown()).toContain(customer!.CustomerDescLan1);

  await t.restart();
  await t.signIn('sami');
  await t.tap('exitCustomer');
  await t.tap('yes');
  expect(t.app.menu.menuLevel).toBe(2);
  expect(await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID IN (13, 28)')).toEqual([
    { HHActionID: 13 },
    { HHActionID: 28 },
  ]);
});

test('a step that only a supervisor may allow says so, and does not take place', async () => {
  const t = await startTestApp({ user: 'sami', settings: { CustomerVisitGpsMode: 3 } });
  await t.startJourney();
  const [customer] = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1');
  await t.run(() => t.app.customer.visitCustomer(customer!));
  expect(t.shown()).toContain(t.app.core.getText('positionUnknown'));
  expect(t.shown()).toContain('supervisor');
  await t.tap('cancel');
  expect([t.app.core.modalPanels, t.app.core.getIntSetting('VisitCustomerID', 0)]).toEqual([[], 0]);
});

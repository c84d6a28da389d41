/*
 * Plays visits by user 'sami' through a test app that each test starts afresh with its own device,
 * company or settings. Journeys and visits are begun through the app's own methods, messages are
 * answered by taps on their buttons, and the outcome is read from the screen, the menu level, the
 * settings and the log rows. Order matters: a visit or an exit stops at each question, so the tap
 * that answers it must come before the next expectation.
 */
import { describe, expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { dayUploads } from '../../../sandbox/demo/synchronisation.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';

test('a visit from the tap to the road again, with a killed app in between', async () => {
  const fix = { latitude: 24.7, longitude: 46.7 };
  const device = { isLocationOn: async () => true, readPosition: async () => fix };
  const t = await startTestApp({ user: 'sami', device });
  // The overdue invoice makes the first message certain, and the sort order makes the choice of
  // customer repeatable.
  const [customer] = await t.rows<Customer>(`
    SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerID IN (
      SELECT CustomerID FROM bfrdInvoiceAging WHERE InvoiceDueDate < '20260302') ORDER BY CustomerSequence`);
  await t.startJourney();
  // This returns while the visit still waits for an answer; the taps below carry it from one
  // question to the next.
  await t.run(() => t.app.customer.visitCustomer(customer!));
  expect(t.message()).toBe('OutstandingInvoicesNotification');
  await t.tap('ok');
  expect(t.shown()).toContain('coupons wait to be redeemed');
  await t.tap('button1');
  expect(t.shown()).toContain('2 technician requests wait');
  await t.tap('cancel');
  expect(t.shown()).toContain(customer!.CustomerDescLan1);

  // The visit is not opened again after the restart: leaving works only if the open visit was kept
  // on the device.
  await t.restart();
  await t.signIn('sami');
  await t.tap('exitCustomer');
  await t.tap('yes');
  expect(t.message()).toBe('ExitWithoutRedemption');
  await t.tap('yes');
  expect(t.app.menu.menuLevel).toBe(2);
  // Exactly one row of each action: the restart must neither lose the first nor write it twice.
  expect(await t.rows('SELECT HHActionID, Latitude FROM bfruHHUserLog WHERE HHActionID IN (13, 28)')).toEqual(
    [
      { HHActionID: 13, Latitude: fix.latitude },
      { HHActionID: 28, Latitude: fix.latitude },
    ],
  );
});

test('where people try the app, the company has the work of a visit when the customer is left', async () => {
  const company = createCompany();
  company.change((data) => void data.set(dayUploads.table.name, dayUploads.rows));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  // Still empty during the visit, which proves that the row below arrives with the exit.
  expect(await company.uploaded('bfruHHUserLog')).toEqual([]);
  await t.run(() => t.app.customer.exitCustomer());
  expect(await company.uploaded('bfruHHUserLog')).toContainEqual(expect.objectContaining({ HHActionID: 28 }));
});

test('a step that only a supervisor may allow says so, and does not take place', async () => {
  const t = await startTestApp({ user: 'sami', settings: { CustomerVisitGpsMode: 3 } });
  await t.startJourney();
  // The customer needs a noted place, as `atCustomer` passes one without coordinates before it
  // asks for a position.
  const [customer] = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1');
  await t.run(() => t.app.customer.visitCustomer(customer!));
  expect(t.shown()).toContain(t.app.core.getText('positionUnknown'));
  expect(t.shown()).toContain('read this to Huda Nasser');
  await t.tap('cancel');
  expect([t.app.core.modalPanels, t.app.core.getIntSetting('VisitCustomerID', 0)]).toEqual([[], 0]);
});

test('visits of the month count for its limit, however often the device has synchronised since', async () => {
  const t = await startTestApp({ user: 'sami', settings: { MaxNumberOfVisitsPerMonth: 1 } });
  await t.visitCustomer();
  const customer = t.app.menu.CustomerRecord!;
  await t.run(() => t.app.customer.exitCustomer());
  // Day 32 of March overflows to the first of April, so the one visit allowed per month is used up
  // on day 20 and free again on day 32.
  for (const [day, isRefused] of [
    [20, true],
    [32, false],
  ] as const) {
    t.setClock(new Date(2026, 2, day, 8, 0));
    const synced = await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: String(day) }));
    expect(synced.answer).toEqual({ ok: true });
    await t.run(() => t.app.customer.visitCustomer(customer));
    expect(t.shown().includes(t.app.core.getText('tooManyVisits', [1]))).toBe(isRefused);
    // Only a refusal leaves a question open, and it must be gone before the next round.
    if (isRefused) await t.tap('cancel');
  }
  expect(t.app.menu.menuLevel).toBe(3);
});

describe('a colleague who signs in while a visit is open', () => {
  const visitWithWork = async () => {
    // Invoice mode 3 demands an invoice in each visit, so an exit that asks for none shows that
    // the colleague is spared.
    const t = await startTestApp({ user: 'sami', settings: { MustMakeInvoice: 3, CustomerExitGpsMode: 2 } });
    await t.visitCustomer();
    await t.restart();
    await t.signIn('walid');
    expect(t.message()).toBe('colleagueVisit');
    expect(t.shown()).toContain(`Sami Haddad's visit to ${t.app.menu.CustomerRecord!.CustomerDescLan1}`);
    return t;
  };

  test('closes it without the work that was not his, in his own name', async () => {
    const t = await visitWithWork();
    await t.tap('yes');
    // The journey is offered only once the visit has ended and the level has dropped from 3 to 2.
    expect(t.message()).toBe('colleagueJourney');
    expect([t.app.menu.menuLevel, t.app.core.getIntSetting('VisitCustomerID')]).toEqual([2, 0]);
    expect(await t.rows('SELECT HHUserID FROM bfruHHUserLog WHERE HHActionID = 28')).toEqual([
      { HHUserID: 4 },
    ]);
  });

  test('can sign out again, and the visit goes on', async () => {
    const t = await visitWithWork();
    // Refusing ends the offers at once: the journey is not asked about while the visit is open.
    await t.tap('no');
    await t.run(() => t.app.menu.onMenuLabelTap({ key: 'logoutButton' }));
    expect(t.app.core.activePanel?.panelCode).toBe('core-login');
    await t.signIn('sami');
    // The visit is his own, so `getColleague` finds nobody to ask about.
    expect(t.message()).toBeUndefined();
    expect(t.app.menu.menuLevel).toBe(3);
  });
});

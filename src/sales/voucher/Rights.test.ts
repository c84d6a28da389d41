/*
 * Checks who may open and save which documents, and what becomes of a voucher when the app stops
 * in between. `allow` rewrites the rights in the database, and the tests call it between opening,
 * restarting and saving to show which right counts at which moment. A voucher begun in time is
 * measured by other rules than a new one. The tests at the end add a second user on the same
 * device, where each person's goods and approvals must stay their own.
 */
import { describe, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { testApproval } from '../../ui/access-card/testApproval.ts';
import { screenOf, tapAll } from './testScreen.ts';

/**
 * All six bits set: 32 + 16 + 8 + 4 + 2 + 1. `ALL - 1` is 62, which takes away the lowest bit
 * alone.
 */
const ALL = 63;

/** What he may do with these kinds of documents, and when. */
async function allow(
  t: TestApp,
  codes: readonly string[],
  Privilege: number,
  hours = ['19000101000000000', '19000101235959000'],
) {
  // Holidays get the same rights as other days, and without given hours the whole day is allowed.
  // The codes travel as one JSON list, so any number of them fits one parameter. Kinds that are
  // not named keep what they had.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      `UPDATE bfrdHHUserPrivilegeVou SET Privilege = ?1, HolidayPrivilege = ?1, StartTime = ?2, EndTime = ?3
       WHERE VouType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN (SELECT value FROM json_each(?4)))`,
      [Privilege, ...hours, JSON.stringify(codes)],
    ),
  );
}

const SALES = ['CASHINV', 'CREDITINV', 'FREEINV'];
const ORDERS = ['ORDER', 'FREEORDER'];

// Each row names a screen, how it is opened, and all the documents it can make. A screen with
// several kinds is closed when every one of them is forbidden; the later test on cash and credit
// shows that one allowed kind is enough.
test.each<[string, object, readonly string[]]>([
  ['sales-invoice', {}, SALES],
  ['sales-invoice', { featureCode: 'IR' }, SALES],
  ['sales-invoice', { featureCode: 'Y' }, SALES],
  ['sales-invoice', { featureCode: 'V' }, SALES],
  ['sales-invoice', { featureCode: 'GT' }, ['FREEINV']],
  ['sales-invoice', { featureCode: 'R' }, ['RETURN']],
  ['sales-invoice', { featureCode: 'MULR' }, ['RETURN']],
  ['sales-invoice', { featureCode: 'F', isReturnRequest: 1 }, ['RETRNREQST']],
  ['sales-invoice', { featureCode: 'O' }, ORDERS],
  ['sales-invoice', { featureCode: 'CO' }, ['CUSSTOCKREQ']],
  ['sales-invoice', { featureCode: 'QUO' }, ['PRICEQUOTATION']],
  ['sales-invoice', { featureCode: 'QTO' }, ['ORDER']],
  ['sales-invoice', { featureCode: 'D' }, ['DISTRIBUTION']],
  ['sales-invoice', { featureCode: 'SO' }, ['SALESOUTCHK']],
  ['sales-order', {}, ORDERS],
  ['sales-waterdelivery', {}, ['WATERDELIVERY']],
  ['sales-coupontechnician', {}, ['COUPONREDEEM']],
])('who may not make its documents does not get into %s %o', async (code, config, documents) => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  // Everything but the lowest bit is left, and that alone must keep him out.
  await allow(t, documents, ALL - 1);
  await t.run(() => t.app.core.screens.addPanel(code, config));
  // One panel is left, so the refused screen was not put on top of it.
  expect([t.message(), t.app.core.panels.length]).toEqual(['NoPrivilegeToAccess', 1]);
});

// The hours are checked when a voucher begins, the right itself also when it is saved. That is why
// the evening does not stop this invoice, but a right of 0 does.
test('what was begun in time is saved after hours, also when the app was killed, unless the right is gone', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const morning = ['19000101070000000', '19000101090000000'];
  await allow(t, SALES, ALL, morning);
  await t.open('sales-invoice');
  await tapAll(t, ['item', 'Still water'], '1', 'ok');
  // Eight in the evening, long after the allowed hours from seven to nine; months count from 0, so
  // 2 is March.
  t.setClock(new Date(2026, 2, 2, 20));
  await t.restart();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next');
  await allow(t, SALES, 0);
  await t.tap('yes');
  // The refused saving leaves the goods on the screen, to be saved later.
  expect([t.message(), screenOf(t).voucher.filled.length]).toEqual(['NoPrivilegeToAccess', 1]);
  await t.tap('ok');
  // The right is back with the morning hours, and it is still evening: the voucher now passes
  // because it was begun in time.
  await allow(t, SALES, ALL, morning);
  await tapAll(t, 'Next', 'yes');
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toHaveLength(1);
  // The next one would begin too late.
  await t.open('sales-invoice');
  expect([t.message(), screenOf(t)]).toEqual(['NoPrivilegeToAccess', undefined]);
});

// Cash sales and normal orders are forbidden, so a new voucher starts with the kind that remains.
// An order to be delivered brings its own way of paying, and is refused before any goods are
// filled in.
test('who may sell or order in one way only begins so, and delivers no order that is paid in another', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Saj Corner Bakery');
  await allow(t, ['CASHINV', 'ORDER'], 0);
  await t.open('sales-invoice');
  expect(screenOf(t).voucher.header.invoiceType).toBe('creditInvoice');
  t.app.core.removePanel();
  await t.open('sales-invoice', { featureCode: 'O' });
  expect(screenOf(t).voucher.header.orderType).toBe('freeOrder');
  t.app.core.removePanel();
  await t.open('sales-invoice', { featureCode: 'Y' });
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  expect([t.message(), screenOf(t).voucher.filled.length]).toEqual(['NoPrivilegeToAccess', 0]);
});

// A refusal must not throw the kept voucher away, neither at the restart nor when he tries to open
// the screen himself.
test('a voucher that cannot come back after a restart is there when it can be opened again', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice');
  await tapAll(t, ['item', 'Still water'], '1', 'ok');
  await allow(t, SALES, 0);
  await t.restart();
  expect(t.message()).toBe('NoPrivilegeToAccess');
  await t.tap('ok');
  await t.signIn('sami');
  // He is with the customer already.
  expect(t.app.core.messages.told).toBeUndefined();
  await t.open('sales-invoice');
  expect([t.message(), t.app.core.panels.length]).toEqual(['NoPrivilegeToAccess', 1]);
  await t.tap('ok');
  await allow(t, SALES, ALL);
  // A return is another kind of voucher, so it starts empty and leaves the kept invoice for the
  // next opening.
  await t.open("sales-invoice.{featureCode:'R'}");
  expect(screenOf(t).voucher.filled).toEqual([]);
  t.app.core.removePanel();
  await t.open('sales-invoice');
  expect(screenOf(t).voucher.filled).toHaveLength(1);
});

describe('a colleague who signs in after the app was killed', () => {
  // Undefined means that no voucher is open, an empty list that one is open without goods.
  const entered = (t: TestApp) => screenOf(t)?.voucher.filled.map(({ ItemID }) => ItemID);
  const CHEESE = 2081;
  const WATER = 1013;

  // He leaves a line and an approval behind when the app stops, and she is the one who signs in
  // next. She is then faced with a question about his visit, which each test answers in its own
  // way.
  async function interrupted() {
    const t = await startTestApp({ user: 'sami', settings: { AllowChangePrice: 2 } });
    await t.visitCustomer('Al Hilal Grocery');
    await t.open('sales-invoice');
    // The question about a request does not come up in every case, so it is answered if it is
    // there.
    if (t.app.core.getActiveModal()) await t.tap('ok', 'Without a request');
    const { asker, voucher } = screenOf(t);
    asker.approvals.add(testApproval('CHNGITMPRICE'));
    await t.run(() => voucher.enter(voucher.line(WATER)!, 'Invoice', { ItemQty: 2 }));
    await t.restart();
    await t.signIn('carla');
    return t;
  }

  // With no she leaves his visit going and works at the same customer. The restarts change between
  // the two users, and each must find their own goods again.
  test('makes her own voucher there, and he goes on with his', async () => {
    const t = await interrupted();
    await t.tap('no');
    expect(t.app.core.panels).toHaveLength(1);
    await t.open('sales-invoice');
    if (t.app.core.getActiveModal()) await t.tap('ok', 'Without a request');
    // Neither his goods nor his approval may pass to her: an approval was given to him.
    expect([entered(t), screenOf(t).asker.approvals.held]).toEqual([[], []]);
    const { voucher } = screenOf(t);
    await t.run(() => voucher.enter(voucher.line(CHEESE)!, 'Invoice', { ItemQty: 1 }));
    await t.restart();
    await t.signIn('sami');
    // His approval returns together with his water.
    expect([entered(t), screenOf(t).asker.approvals.held.length]).toEqual([[WATER], 1]);
    await t.restart();
    await t.signIn('carla');
    await t.tap('no');
    expect(entered(t)).toEqual([CHEESE]);
  });

  // With yes she ends his visit. His voucher then waits for that customer: it is missing at the
  // next one he visits, and is there when he comes back to the first.
  test('may end the visit: he is told, and finds his voucher when he visits this customer again', async () => {
    const t = await interrupted();
    await tapAll(t, 'yes', 'no');
    await t.run(() => t.app.menu.onMenuLabelTap({ key: 'logoutButton' }));
    await t.signIn('sami');
    // He learns of it at his own sign-in, with the customer's name.
    expect(document.querySelector('.told')!.textContent).toContain(
      'What you had begun is kept: Al Hilal Grocery',
    );
    await t.visitCustomer();
    await t.open('sales-invoice');
    // Another customer's voucher starts empty, although his goods are still kept.
    expect(entered(t)).toEqual([]);
    t.app.core.removePanel();
    await t.run(() => t.app.customer.exitCustomer());
    await t.visitCustomer('Al Hilal Grocery');
    expect(entered(t)).toEqual([WATER]);
    // Given up, it does not come back.
    t.app.core.removePanel();
    // Some time passes between giving the voucher up and the restart, so that the restart meets
    // the state after it.
    await t.wait(1000);
    await t.restart();
    await t.signIn('sami');
    // No screen opens by itself, so there is no voucher to ask, not even an empty one.
    expect(entered(t)).toBeUndefined();
  });
});

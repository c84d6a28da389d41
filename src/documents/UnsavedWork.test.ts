/*
 * Drives the app through restarts to check what comes back of unsaved work and what stays gone.
 * Each test starts its own app, enters something by taps, restarts, and then judges by the open
 * screens, the message told or the text shown. The `restart` helper also signs the same user in
 * again, since kept work comes back for its own user.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import type { Approvals } from '../ui/access-card/Approvals.ts';
import { testApproval } from '../ui/access-card/testApproval.ts';

const openScreens = ({ app }: TestApp) => app.core.panels.map(({ type }) => type);
const approvalsOf = ({ app }: TestApp) =>
  (app.core.activePanel as unknown as { asker: { approvals: Approvals } }).asker.approvals;

async function tapAll(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}
async function restart(t: TestApp): Promise<void> {
  await t.restart();
  await t.signIn('sami');
}

test('nobody enters anything again after a restart, nor asks a supervisor twice; what is given up or saved is gone', async () => {
  const settings = { LoadScreenMode: 2, AllowExceedMaxStockVal: 0, AllowExceedMaxVanSize: 0 };
  const t = await startTestApp({ user: 'sami', settings });
  // With limits of 1 the accepted load exceeds both, so one save needs two separate approvals.
  await t.rows('UPDATE bfrdOwner SET OwnerMaxStockVal = 1');
  await t.rows('UPDATE bfrdOwnerVan SET VanSize = 1');
  const open = async () => {
    await t.open('store-manualload');
    await tapAll(t, 'AcceptAll', 'yes');
  };
  await open();
  await t.tap('backButton');
  expect(t.message()).toBe('cancelOrder');
  await t.tap('yes');
  await restart(t);
  expect(openScreens(t)).toEqual(['home']);
  // Nothing is entered this time: the back key leaves without a question, so nothing of the
  // abandoned load was taken up.
  await t.open('store-manualload');
  await t.tap('backButton');
  expect(openScreens(t)).toEqual(['home']);

  await open();
  await tapAll(t, 'Confirm', 'yes');
  await t.approve('EXDMAXSTOCKVAL');
  await restart(t);
  // Leads straight to the second approval, because the first one was restored together with the
  // goods.
  await tapAll(t, 'Confirm', 'yes');
  await t.approve('EXDMAXVANSIZE');
  expect(await t.rows('SELECT * FROM bfruACReason')).toHaveLength(2);
  await restart(t);
  expect(openScreens(t)).toEqual(['home']);
});

test('an app that is killed right after the save says so, whatever else is entered then, and offers nothing again', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualload');
  await tapAll(t, 'item', '1', 'ok', 'Next');
  // The save runs through but its screen stays open, as if the app had died between saving and
  // closing.
  const close = vi.spyOn(t.app.core, 'removePanel').mockImplementation(() => {});
  await tapAll(t, 'Confirm', 'yes');
  await t.open('store-stockrequest');
  await tapAll(t, 'item', '2', 'ok');
  close.mockRestore();
  await t.restart();
  expect(t.app.core.messages.told).toMatchObject({ text: 'Saved: Load' });
  // Twice, because the unsaved request has to survive each restart, while the message about the
  // load is gone by then.
  for (const _ of ['first', 'second']) {
    await restart(t);
    expect(openScreens(t)).toEqual(['home', 'stockrequest']);
  }
  expect(t.app.core.messages.told).toBeUndefined();
});

type Kept = Record<'entered' | 'approvals', object>;
const inOne = ({ approvals, entered }: Kept) => ({ ...entered, approvals });
// Each `old` rebuilds a form that `keptIn` still reads: approvals inside `entered`; both side by
// side inside `unsaved`; or all in one inside `unsaved`, which then counts as the entered values
// itself.
test.each<[string, code: string, old: (kept: Kept) => object]>([
  ['goods', 'store-manualunload', (kept) => ({ entered: inOne(kept) })],
  ['a payment', 'sales-advancedpayment', (kept) => ({ unsaved: kept })],
  ['a voucher', 'sales-invoice', (kept) => ({ unsaved: inOne(kept) })],
])('%s that an earlier version of the app has kept is there as well', async (_, code, old) => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open(code as 'sales-invoice');
  if (code === 'sales-advancedpayment') await tapAll(t, 'PaymentType', 'Value', '1', 'ok', 'OK');
  else await tapAll(t, 'item', '1', 'ok');
  approvalsOf(t).add(testApproval('TRIED'));
  const { runtime } = t.app.core.activePanel!;
  const shown = t.shown();
  await t.wait(1000);
  // All values stood within the one text of all screens.
  const entry = { ...runtime, id: 'before', d: old(runtime!.d as Kept) };
  t.app.core.setSetting('RuntimeData', JSON.stringify({ [code]: entry }));
  await t.wait(1000);
  await restart(t);
  expect(t.shown()).toBe(shown);
  expect(approvalsOf(t).get('TRIED')).toBeTruthy();
});

/*
 * Follows a voucher through its save and looks at what comes after: which events are checked, what
 * reaches the company, which screens remain open and what the salesman is told. The helper `save`
 * enters water and taps through to the confirmation; tests that must change something just before
 * the last 'yes' tap the same way by hand. `openScreens` reads the codes of the open panels, where
 * 'tolka-home' alone means that the voucher has been closed.
 */
import { expect, test, vi } from 'vitest';
import type { TestApp } from '../../../tests/app.ts';
import { Scope } from '../../data/tables/sync.ts';
import { save as saveVoucher } from './save.ts';
import { openVoucherScreen, screenOf } from './testScreen.ts';
import type { InvoiceConfig } from './VoucherScreen.ts';

type Settings = Record<string, string | number>;

async function open(config: InvoiceConfig = {}, settings: Settings = {}) {
  const { t } = await openVoucherScreen(config, settings);
  return t;
}

const openScreens = ({ app }: TestApp) => app.core.panels.map(({ panelCode }) => panelCode);

/**
 * The given keys go to the keypad and must include the 'ok' that closes it. The two Next and the
 * 'yes' that follow lead to the confirmation and through it.
 */
async function save(t: TestApp, ...keys: string[]): Promise<void> {
  await t.tap('item', 'Still water 600 ml');
  for (const key of [...keys, 'Next', 'Next', 'yes']) await t.tap(key);
}

// biome-ignore format: to be read as a table
test.each<[string, InvoiceConfig, Settings, string[]]>([
  ['an invoice',                      {},                     {}, ['CONFINVRETACCPRO']],
  ['an order',                        { featureCode: 'O' },   {}, ['CONFINVRETACCPRO']],
  ['an order that is checked online', { featureCode: 'O' },   { SalesOrderWHStockValidationMode: 6 }, ['UPLDORDERTAKING', 'CONFINVRETACCPRO']],
  ['a stock request',                 { featureCode: 'CO' },  {}, []],
])('the company can have %s sent at once', async (_, config, settings, events) => {
  const t = await open(config, settings);
  // The spy is set after the screen has opened, so it counts the events from the entry onwards.
  // Their order matters too: an order checked online is uploaded before the general event is
  // looked at.
  const asked = vi.spyOn(t.app.sync, 'checkSyncEvent');
  await save(t, '1', 'ok');
  expect(asked.mock.calls.map(([event]) => event)).toEqual(events);
});

test('whoever sells from the warehouse tells it before he goes on, and hears when that fails', async () => {
  const t = await open();
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  // Set on the open voucher only now, when the pages lie behind it, so that the lost connection is
  // met by the save and not by an earlier step.
  Object.assign(screenOf(t).voucher.terms, { AllowOnlineInvoice: true });
  t.isOnline = false;
  await t.tap('yes');
  expect(openScreens(t)).toEqual(['tolka-home']);
  expect(t.message()).toBeTruthy();
  expect(await t.company.uploaded('bfruInvoiceHeader')).toEqual([]);
});

// biome-ignore format: to be read as a table
test.each<[string, synchronises: 0 | 1, fault: (t: TestApp) => unknown, message: string]>([
  ['an upload that throws',   0, (t) => vi.spyOn(t.app.sync, 'fullUpload').mockRejectedValue(new Error('Unexpected')), 'savedAllTheSame'],
  ['an invoice not wanted',   0, (t) => t.company.refuse('INV00007', 'Busy'), 'missingSyncData'],
  ['the same, with new data', 1, (t) => t.company.refuse('INV00007', 'Busy'), 'missingSyncData'],
])('whatever goes wrong after the save, the document is closed and its salesman knows: %s', async (_, synchronises, fault, message) => {
  const t = await open({}, { SynchBehaviourForOnlineVouchers: synchronises });
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  Object.assign(screenOf(t).voucher.terms, { AllowOnlineInvoice: true });
  // The fault is put in place last, so entry and pages run undisturbed and only what the final
  // 'yes' starts can fail.
  fault(t);
  await t.tap('yes');
  expect([t.message(), openScreens(t)]).toEqual([message, ['tolka-home']]);
});

test('whoever taps twice, since nothing seems to happen, saves once', async () => {
  const t = await open({ featureCode: 'O' });
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next']) await t.tap(key);
  const screen = screenOf(t);
  // Both saves start before either has ended. Although 'yes' is tapped twice, the second ends in
  // 'savedBefore' and there is a single order.
  await t.run(() => Promise.all([saveVoucher(screen), saveVoucher(screen)]));
  for (const _ of ['first', 'second']) await t.tap('yes');
  expect(t.message()).toBe('savedBefore');
  expect(await t.rows('SELECT OrderNumber FROM bfruOrderHeader')).toHaveLength(1);
});

test('where the company wants to know first what a customer has left, the invoice follows by itself, once a visit', async () => {
  const t = await open({}, { DistributionBeforeInvoice: 1 });
  // The screen is asked for an invoice but opens as kind 'D'. Saving that leads to a new screen
  // whose panel code carries the feature code 'I'.
  expect(screenOf(t).voucher.kind.featureCode).toBe('D');
  await save(t, '1', 'ok');
  expect(openScreens(t)).toEqual(['tolka-home', 'sales-invoice.{featureCode:"I"}']);
  expect(screenOf(t).voucher.kind.featureCode).toBe('I');
  // The invoice is left unsaved. Opening the screen again within the same visit still gives 'I',
  // so what was found in the shop is not asked for twice.
  await t.tap('backButton');
  await t.open('sales-invoice');
  expect(screenOf(t).voucher.kind.featureCode).toBe('I');
});

test('a synchronisation that the company wants after each invoice does not keep the salesman waiting', async () => {
  const t = await open();
  // Adds an upload for the event that is checked after an invoice. No key is tapped between the
  // save and the checks below, yet the voucher is closed and the company has its one invoice.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      'INSERT INTO bfrdSynchEvent (SynchEventCode, SynchScopeID, SynchEventModeID) VALUES (?, ?, 0)',
      ['CONFINVRETACCPRO', Scope.Upload],
    ),
  );
  await save(t, '1', 'ok');
  expect(openScreens(t)).toEqual(['tolka-home']);
  expect(await t.company.uploaded('bfruInvoiceHeader')).toHaveLength(1);
});

/**
 * After every download: the database gets the tables that this version of the app needs, everything that is kept in
 * memory or derived from master data is read anew, and the open screens are told.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../database/Transaction.ts';
import { failedBy } from './exceptions.ts';
import { readHeldInvoices, readRules } from './masterData.ts';
import { type Done, done } from './outcomes.ts';
import { copyPendingZatca, ownerIsActive, ownerPrinters, updateCustomerLastVisitDate } from './queries.ts';
import { keepNumbers } from './upload/keepNumbers.ts';

/** `backName` tells the screens where the data come from. */
export async function finishDownload(app: App, backName: string): Promise<Done> {
  const { core, data, device, sync } = app;
  await data.checkDatabaseStructure();
  // A first download leaves nothing of the database before it, but for these.
  await sync.batchCopies.align();
  try {
    await data.transaction((tx) => readAnew(app, tx));
  } catch (error) {
    return failedBy(app, 'finishDownload', error, 'syncNotCompleted');
  }

  await readHeldInvoices(app);
  const screen = core.activePanel;
  if (screen && 'refreshCustomerList' in screen) core.run(() => (screen as RouteList).refreshCustomerList());
  device.registerPushNotification();
  await core.update.updateApp();
  // What it tells the user must not hold up the synchronisation.
  core.run(() => device.getActivePosition());
  core.onPanelChange('download', { backName });
  return done;
}

interface RouteList {
  refreshCustomerList(): unknown;
}

async function readAnew(app: App, tx: Transaction): Promise<void> {
  const { core, menu, tolka } = app;
  await readRules(app, tx);
  await tolka.countWaitingWork(tx);
  await keepNumbers(app, tx);
  const visited = core.getIntSetting('VisitCustomerID', 0);
  if (visited === 0) {
    await tolka.updateCustomerRouteAfterSync(tx);
    await tolka.setRoute(tx);
    await tolka.setVanSetting(tx);
  } else await updateCustomerLastVisitDate(tx, visited, core.getIntSetting('LogVisitID', 0));

  await menu.refreshMenu(tx);
  await setDefaultPrinter(app, tx);
  await setOwnerIsActive(tx);
  await copyPendingZatca(tx);
  await tolka.updateUnvisitedCustomers(tx);
  await setBaseCurrencySymbole(app, tx);

  const now = toTolkaString(core.getDate());
  tx.setSetting('ImgsURLParam', `?_m=${now}`);
  tx.setSetting('OwnerMustSynch', 0);
  tx.setSetting('isConnected', 1);
  tx.setSetting('unfinishedDownload', null);
  for (const time of ['lastSync', 'exceptionLastUpdate', 'lastUpload']) tx.setSetting(time, now);
}

/**
 * The company's default, unless it lets the user choose and he has. The resolution follows the printer that was in use so
 * far.
 */
async function setDefaultPrinter({ core, tolka }: App, tx: Transaction): Promise<void> {
  const printers = await ownerPrinters(tx);
  const find = (setting: string) =>
    printers.find(({ PrinterID }) => PrinterID === core.getIntSetting(setting, 0));
  const used = find('PrinterID');
  if (used) tx.setSetting('PrinterDotPerInch', used.PrinterDotPerInch);
  const chosen = tolka.getSetting('AllowChangePrinter', 0) ? find('ChosenPrinterID') : undefined;
  tx.setSetting('PrinterID', chosen?.PrinterID ?? (printers[0]?.DefaultPrinterID || 0));
}

async function setOwnerIsActive(tx: Transaction): Promise<void> {
  tx.setSetting('OwnerIsActive', (await ownerIsActive(tx))?.OwnerIsActive ?? 0);
}

async function setBaseCurrencySymbole({ tolka }: App, tx: Transaction): Promise<void> {
  const base = await tolka.getBaseCurrencyData(tx);
  if (base) tx.setSetting('CurrencySymbol', base.CurrencySymbol);
}

/**
 * A full download replaces the company's data on the device. A device with files takes a ready database, which the
 * service prepares as a package; a plain browser takes the same data as text.
 *
 * The data in use change in one step, when everything has arrived. The setting `unfinishedDownload` tells a restarted
 * app what is left to do: "import" the package that lies ready, or "finish" what follows.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../database/Transaction.ts';
import { DOWNLOADED_PACKAGE } from '../device/files.ts';
import { type Done, done, endedBy, failed, percentOf, showStep } from '../outcomes.ts';
import {
  parseReply,
  postRequest,
  type RequestOptions,
  refused,
  STREAM_TIMEOUT,
  SYNC_FIELDS,
  serviceAddress,
  serviceFields,
} from './companyService.ts';
import { loadTables, runSchema, tablesToFill } from './dataStream.ts';
import { failedBy } from './failures.ts';
import { waitForJob } from './jobs.ts';
import { readMasterData, readRules } from './masterData.ts';
import { STOCK_IS_OLD } from './partialDownload.ts';
import {
  copyPendingZatca,
  nameOwners,
  ownerIsActive,
  ownerPrinters,
  refuseFaultyData,
  updateCustomerLastVisitDate,
} from './queries.ts';
import { keepOwnerOfData } from './upload/deviceRows.ts';
import { keepNumbers } from './upload/refusedDocuments.ts';
import { settleSentBatches } from './upload/uploadBatches.ts';

export interface DownloadOptions {
  /** Names the run for the service, which keeps the package under it. A new name unless said otherwise. */
  syncDownloadGuid?: string;
  /** 1 refreshes pictures and files as well. */
  IncludeMedia?: number;
}

/** The first download of a device. */
export async function firstDownload(app: App): Promise<Done> {
  const connected = await app.sync.connect();
  if (!connected.ok) return endedBy(connected);
  // The company goes on numbering where the work ends that it knows. What an earlier installation has left here comes
  // before that: else its numbers would be given out again.
  const settled = await settleSentBatches(app);
  if (!settled.ok) return settled;
  return app.sync.download();
}

export function download(app: App, options: DownloadOptions): Promise<Done> {
  const { core, platform, sales, sync } = app;
  return showStep(app, 'Downloading', async () => {
    const settled = await sales.settleCancellations();
    if (!settled.ok) return settled;
    sync.isDownloading = true;
    try {
      const replaced = platform.storage.hasFiles
        ? await replaceByPackage(app, options.syncDownloadGuid ?? crypto.randomUUID())
        : await replaceByStreams(app);
      if (!replaced.ok) return replaced;
      // The new data are in use: they are put in order even when a picture cannot be had.
      let media = done;
      if (options.IncludeMedia === 1) {
        core.setSetting('SyncIncludeMedia', 1);
        media = await sync.downloadMedia();
      }
      const finished = await sync.finishDownload('download');
      return finished.ok ? media : finished;
    } finally {
      sync.isDownloading = false;
    }
  });
}

/** Ends a download that was interrupted when its data had already arrived. */
export async function resumeDownload(app: App): Promise<Done> {
  if (app.core.getSetting('unfinishedDownload') === 'import') {
    // The company's settings say which vouchers go over.
    await readMasterData(app);
    const imported = await syncDownloadLocal(app);
    if (!imported.ok) return imported;
  }
  return app.sync.finishDownload('download');
}

// The package -----------------------------------------------------------------------------------------------------------

async function replaceByPackage(app: App, syncDownloadGuid: string): Promise<Done> {
  const { core, sync } = app;
  for (const step of [syncDownloadServer, syncDownloadFile, syncDownloadLocal]) {
    if (sync.isStopped) return { ok: false };
    // A step that tells nothing of its own must not stand under the last words of the one before.
    core.setMask('Downloading');
    const result = await step(app, syncDownloadGuid);
    if (!result.ok) return result;
  }
  return done;
}

/** Waits until the service has the package ready. */
const syncDownloadServer = (app: App, syncGuid: string): Promise<Done> =>
  waitForJob(app, {
    operation: 'SyncDownload',
    fields: { syncGuid },
    every: 5_000,
    mask: 'syncDownloadPrepare',
  });

async function syncDownloadFile(app: App, syncGuid: string): Promise<Done> {
  const { core, device, sync } = app;
  const fetched = await device.downloadFile({
    fileUrl: serviceAddress(sync.url, 'GetSyncStream'),
    fileName: DOWNLOADED_PACKAGE,
    params: Object.fromEntries(serviceFields(app, { syncGuid }, ['companyId', 'ownerId'])),
    onProgress: ({ loaded, total }) => {
      // On a bad line the rest would take minutes.
      if (sync.isStopped) throw new Error('Stopped');
      if (total) core.setMask('syncDownload', [percentOf(loaded, total), Math.round(total / 1000)]);
    },
  });
  if (fetched.ok) return done;
  return sync.isStopped
    ? { ok: false }
    : failedBy(app, 'syncDownloadFile', fetched.message, 'InvalidConnection');
}

async function syncDownloadLocal(app: App): Promise<Done> {
  const { core, data, device } = app;
  // A download that brings nothing usable leaves an earlier one as unfinished as it was.
  const before = core.getSetting('unfinishedDownload') === 'finish' ? 'finish' : null;
  try {
    await data.transaction(async (tx) => {
      await keepOwnerOfData(tx);
      tx.setSetting('unfinishedDownload', 'import');
    });
    const imported = await device.extractDownload();
    // True from now on, even when a full device cannot note it.
    core.setSetting('unfinishedDownload', imported.ok ? 'finish' : before);
    if (imported.ok) core.setSetting('isConnected', 1);
    await data.saveSettings().catch(() => {});
    await device.deleteFile({ fileName: DOWNLOADED_PACKAGE });
    return imported.ok ? done : failedBy(app, 'syncDownloadLocal', imported.message, 'InvalidDownload');
  } catch (error) {
    return failedBy(app, 'syncDownloadLocal', error, 'InvalidDownload');
  }
}

// The text streams ------------------------------------------------------------------------------------------------------

/** The setting with the tables that each stream must have. */
const WANTED_TABLES = 'downloadedTables';

async function replaceByStreams(app: App): Promise<Done> {
  const { core, data, sync } = app;
  const isFirst = core.getIntSetting('isConnected', 0) === 0;
  if (isFirst || !core.getSetting(WANTED_TABLES)) {
    const schema = await fetchStream(app, 'DatabaseSchema');
    if (!schema.ok) return schema;
    try {
      if (isFirst) await data.transaction((tx) => runSchema(tx, schema.text));
    } catch (error) {
      return failedBy(app, 'DatabaseSchema', error, 'InvalidDownload');
    }
    core.setSetting(WANTED_TABLES, JSON.stringify(tablesToFill(schema.text)));
  }
  const stream = await fetchStream(
    app,
    'FullDownloadJS',
    { useUploadData: !isFirst },
    { timeout: STREAM_TIMEOUT },
  );
  return stream.ok ? sync.insertTables(stream.text) : stream;
}

async function fetchStream(
  app: App,
  operation: string,
  fields: { useUploadData?: boolean } = {},
  options: RequestOptions = {},
): Promise<{ ok: true; text: string } | (Done & { ok: false })> {
  const answer = await postRequest(app, operation, fields, { ...options, standard: SYNC_FIELDS });
  if (!answer.ok) return failed('ServerNotAvailable');
  // A refusal comes in the form of every other reply.
  const reply = parseReply(answer.text);
  return reply ? failed(refused(reply).message) : answer;
}

/** Puts a data stream in the place of the data in use, all or nothing. */
export async function insertTables(app: App, stream: string): Promise<Done> {
  try {
    await app.data.transaction(async (tx) => {
      await keepOwnerOfData(tx);
      await loadTables(tx, stream, app.core.getObjectSetting<string[]>(WANTED_TABLES, []));
      await refuseFaultyData(app, tx);
      tx.setSetting('isConnected', 1);
      tx.setSetting('unfinishedDownload', 'finish');
    });
    return done;
  } catch (error) {
    // The company may fill others by now: the next download asks for its schema.
    app.core.setSetting(WANTED_TABLES, null);
    return failedBy(app, 'insertTables', error, 'InvalidDownload');
  }
}

// What follows ----------------------------------------------------------------------------------------------------------

/**
 * Follows every download: the database gets the tables that this version of the app needs, everything that is kept in
 * memory or derived from master data is read anew, and the open screens are told. `backName` tells them where the data come from.
 */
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

  await app.tolka.readHeldInvoices();
  device.registerPushNotification();
  await core.update.updateApp();
  // What it tells the user must not hold up the synchronisation.
  core.run(() => device.getActivePosition());
  core.onPanelChange('download', { backName });
  return done;
}

async function readAnew(app: App, tx: Transaction): Promise<void> {
  const { core, menu, tolka } = app;
  await nameOwners(app, tx);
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
  tx.setSetting(STOCK_IS_OLD, null);
  for (const time of ['lastSync', 'exceptionLastUpdate', 'lastUpload']) tx.setSetting(time, now);
}

/**
 * Takes the printer that the company has chosen, unless it lets the user choose and he has. The resolution follows the printer
 * that was in use so far.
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

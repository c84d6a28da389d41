/**
 * The company service (`this.sync`): online requests, downloads and uploads. One line for each thing it offers; the
 * modules beside this file hold how it is done.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import type { Place } from '../../base/places.ts';
import type { MapTiles } from '../../kit/map/map.ts';
import { queue } from '../../platform/storage/queue.ts';
import type { SystemColor } from '../tables/settings.ts';
import { type Fields, post, type RequestOptions, readAnswer } from './companyService.ts';
import { type ConnectReply, connect } from './connect.ts';
import { loadDeployment } from './deployment.ts';
import { type DownloadOptions, download, firstDownload, insertTables, resumeDownload } from './download.ts';
import { insertSyncException, type SyncException } from './exceptions.ts';
import { finishDownload } from './finishDownload.ts';
import { type FullSyncOptions, fullSync } from './fullSync.ts';
import { getRoutine, type Routine, type RoutineAnswer } from './loyaltyService.ts';
import { type Directions, getDirections, mapTiles } from './maps.ts';
import { readMasterData } from './masterData.ts';
import { downloadMedia } from './media.ts';
import type { Done, Outcome } from './outcomes.ts';
import { showStep } from './progress.ts';
import { BatchCopies } from './upload/BatchCopies.ts';
import { getUploadData } from './upload/batches.ts';
import { type WaitingWork, waitingWork } from './upload/deviceRows.ts';
import { type RefusedDocument, refusedDocuments, releaseRefused } from './upload/refused.ts';
import { checkUploadRecord, fullUpload, insertUploadRecords, type UploadOptions } from './upload/upload.ts';

export class SyncController {
  /** The address in use; the first configured one until a connect has moved on. */
  url = '';
  /** A synchronisation runs. The user stops it by switching this off: it ends after the step at hand. */
  isSync = false;
  /** Set from the start of a synchronisation until one succeeds. */
  isSyncStarted = false;
  /** The company's data are being replaced. */
  isDownloading = false;
  /** When the synchronisation at hand began. */
  startSync: Date | undefined;
  /** The company's colours. */
  Colors: readonly SystemColor[] = [];
  /** Where e-invoices go; empty when the company has no gateway. */
  ZatcaGatewayUrl = '';

  readonly app: App;
  readonly batchCopies: BatchCopies;
  /** Two uploads at once would settle each other's batches. */
  #uploads = queue();
  #sending = queue();

  constructor(app: App) {
    this.app = app;
    this.batchCopies = new BatchCopies(app);
  }

  // Requests --------------------------------------------------------------------------------------------------------

  /**
   * Connects and sends one request: the standard fields, then those given. What can go wrong on the way is a value; the
   * caller chooses the words for it.
   */
  request<Result extends object = object>(
    operation: string,
    fields: Fields = {},
    options: RequestOptions = {},
  ): Promise<Outcome<Result>> {
    const work = async (): Promise<Outcome<Result>> => {
      const connected = options.followsUp ? undefined : await connect(this.app);
      if (connected && !connected.ok) return connected;
      return readAnswer(await post(this.app, operation, fields, options));
    };
    return options.silent ? work() : showStep(this.app, 'Connecting', work);
  }

  /** Proves that the service is reachable and tells whose the device is. `request` does it by itself. */
  connect({ silent = false } = {}): Promise<Outcome<ConnectReply>> {
    return silent ? connect(this.app) : showStep(this.app, 'Connecting', () => connect(this.app));
  }

  /** Reads where this app finds its company service; changes nothing on a device that knows. */
  loadDeployment(): Promise<Done> {
    return loadDeployment(this.app);
  }

  /** The way by car between two places, for a map. */
  getDirections(from: Place, to: Place): Promise<Directions> {
    return getDirections(this.app, from, to);
  }
  /** Where maps take their streets from. */
  get mapTiles(): MapTiles | undefined {
    return mapTiles(this.app);
  }

  /** Runs a routine of the technicians' loyalty service. */
  getRoutine<Row extends object>(routine: Routine): Promise<RoutineAnswer<Row>> {
    return getRoutine(this.app, routine);
  }

  // Downloads -------------------------------------------------------------------------------------------------------

  firstDownload(): Promise<Done> {
    return firstDownload(this.app);
  }
  /** Replaces the company's data on the device. */
  download(options: DownloadOptions): Promise<Done> {
    return download(this.app, options);
  }
  /** Brings pictures and files into line with the company's data. */
  downloadMedia(): Promise<Done> {
    return downloadMedia(this.app);
  }
  /** Puts a data stream in the place of the data in use. */
  insertTables(stream: string): Promise<Done> {
    return insertTables(this.app, stream);
  }
  /** What follows every download; screens get the name as `backName`. */
  finishDownload(name: string): Promise<Done> {
    return finishDownload(this.app, name);
  }
  /** At the start of the app: brings back what it keeps in memory of the company's data. */
  readMasterData(): Promise<void> {
    return readMasterData(this.app);
  }
  /** At the start of the app: completes a download that was interrupted after its data had arrived. */
  resume(): Promise<Done> {
    return resumeDownload(this.app);
  }

  // Uploads ---------------------------------------------------------------------------------------------------------

  /**
   * Sends everything that waits and makes sure that it has arrived. "missingSyncData" tells that the company has all but
   * some documents that it does not want.
   */
  fullUpload(_options: UploadOptions = {}): Promise<Done> {
    return this.#uploads(() => fullUpload(this.app));
  }
  /** Puts all rows that wait into upload batches. After the commit of the rows: batches have their own transactions. */
  getUploadData(): Promise<Done> {
    return getUploadData(this.app);
  }
  /** Sends everything that the company does not have, as it is now. */
  InsertUploadRecords(): Promise<Done> {
    return this.#sending(() => insertUploadRecords(this.app));
  }
  /** Asks which of the sent batches have arrived. */
  checkUploadRecord(): Promise<Done> {
    return checkUploadRecord(this.app);
  }

  /** How much of the work on this device the company does not have. */
  waitingWork(): Promise<WaitingWork> {
    return this.app.data.transaction(waitingWork);
  }
  /** The documents that the company has refused, with its reasons. They stay on the device and hold up nothing else. */
  refusedDocuments(): Promise<RefusedDocument[]> {
    return refusedDocuments(this.app);
  }
  /** Sends them once more, as they are now, with everything else that waits. A full synchronisation does so by itself. */
  async retryRefused(options?: UploadOptions): Promise<Done> {
    await this.app.data.transaction(releaseRefused);
    return this.fullUpload(options);
  }

  /** Sends everything that waits, and then replaces the company's data. */
  fullSync(options: FullSyncOptions): Promise<Done> {
    return fullSync(this.app, options);
  }

  // What others ask -------------------------------------------------------------------------------------------------

  /**
   * Asked before a screen opens. While the data are being replaced, or are not in order after a broken-off download,
   * only the shell's own screens open, from which the user can synchronise again.
   */
  checkIfSyncComplete(screenCode: string): boolean {
    if (/^(core-|tolka-home)/.test(screenCode)) return true;
    const { core } = this.app;
    if (!this.isDownloading && core.getSetting('unfinishedDownload') === undefined) return true;
    void core.showMessage(this.isDownloading ? 'syncRunning' : 'syncNotCompleted');
    return false;
  }

  /**
   * Runs the synchronisation that the company demands at this moment of the working day. With mode 3 the caller must not
   * go on. Nothing is demanded as long as no synchronisation is tied to an event.
   */
  async checkSyncEvent(_event: string, _customer?: object): Promise<SyncEventAnswer> {
    return { ok: true };
  }

  /** Notes a failure for the company's engineers. Never fails, and nobody waits for it. */
  insertSyncException(exception: SyncException): void {
    insertSyncException(this.app, exception);
  }
}

export type SyncEventAnswer = { ok: true } | { ok: false; message: string; mode: number };

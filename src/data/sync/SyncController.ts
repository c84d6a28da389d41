/**
 * The company service (`this.sync`): online requests, downloads and uploads. One line for each thing it offers; the
 * modules beside this file hold how it is done.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { queue } from '../../base/async.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { MapTiles } from '../../kit/map/map.ts';
import { updatePushRegistrationId } from '../device/pushNotifications.ts';
import { type Done, done, failed, type Outcome, showStep } from '../outcomes.ts';
import type { SystemColor } from '../tables/settings.ts';
import { Scope } from '../tables/sync.ts';
import { type Fields, outcomeOf, postRequest, type RequestOptions } from './companyService.ts';
import { type ConnectReply, connect } from './connect.ts';
import { loadDeployment } from './deployment.ts';
import type { DownloadOptions } from './download.ts';
import { type Explanation, explain, insertSyncException, type SyncException } from './failures.ts';
import type { LoyaltyAnswer, LoyaltyRequest, Resource, Routine, RoutineAnswer } from './loyaltyService.ts';
import { type Directions, getDirections, getStreetAddress, mapTiles } from './mapService.ts';
import { readMasterData } from './masterData.ts';
import type { PartialDownload } from './partialDownload.ts';
import { Rescue } from './Rescue.ts';
import type { RunOptions } from './runScope.ts';
import { checkSyncEvent, dueRun, type ScheduledRun, type SyncEventAnswer } from './schedule.ts';
import { BatchCopies } from './upload/BatchCopies.ts';
import { type WaitingWork, waitingWork } from './upload/deviceRows.ts';
import type { RefusedDocument } from './upload/refusedDocuments.ts';
import type { UploadEnd } from './upload/uploadBatches.ts';
import type { PictureUpload } from './uploadPictures.ts';

/** Everything longer than a request. */
const synchronisation = () => import('./synchronisation.ts');

export class SyncController {
  /** The address in use; the first configured one until a connect has moved on. */
  url = '';
  /** A synchronisation runs. */
  isSyncStarted = false;
  /** The synchronisation goes on. The user stops it by switching this off: it ends after the step at hand. */
  isSync = false;
  /** The company's schedule has begun a synchronisation, or the user is deciding what becomes of one that failed. */
  isScheduledStarted = false;
  /** The company's data are being replaced. */
  isDownloading = false;
  /** The company's colours. */
  Colors: readonly SystemColor[] = [];
  /** Where e-invoices go; empty when the company has no gateway. */
  ZatcaGatewayUrl = '';

  /** What others do when work has reached the company, such as asking for an answer that depends on it. No upload waits for it. */
  readonly afterUploads: (() => Promise<void>)[] = [];

  readonly app: App;
  readonly batchCopies: BatchCopies;
  /** Rescues the work when the browser's data are deleted while the app is open. */
  readonly rescue: Rescue;
  #runs = queue();
  #sending = queue();

  constructor(app: App) {
    this.app = app;
    this.batchCopies = new BatchCopies(app);
    this.rescue = new Rescue(app);
  }

  /** The user has stopped the synchronisation at hand. */
  get isStopped(): boolean {
    return this.isSyncStarted && !this.isSync;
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
      return outcomeOf(await postRequest(this.app, operation, fields, options), options);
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
  getDirections(from: GeoPoint, to: GeoPoint): Promise<Directions> {
    return getDirections(this.app, from, to);
  }
  /** The street and number of a place; nothing where nobody tells. */
  getStreetAddress(place: GeoPoint): Promise<string | undefined> {
    return getStreetAddress(this.app, place);
  }
  /** Where maps take their streets from. */
  get mapTiles(): MapTiles | undefined {
    return mapTiles(this.app);
  }

  /** Runs a routine of the technicians' loyalty service. */
  async getRoutine<Row extends object>(routine: Routine): Promise<RoutineAnswer<Row>> {
    return (await synchronisation()).getRoutine(this.app, routine);
  }
  /** Changes records there, of the kind that `UpdateType` names. */
  async uploadUpdate(
    token: string,
    type: number,
    tables: Readonly<Record<string, readonly object[]>>,
  ): Promise<boolean> {
    return (await synchronisation()).uploadUpdate(this.app, token, type, tables);
  }
  /** Sends it pictures. */
  async uploadResource(token: string, resources: readonly Resource[]): Promise<boolean> {
    return (await synchronisation()).uploadResource(this.app, token, resources);
  }
  /** Any other request to that service. */
  async eFoilRequest(request: LoyaltyRequest): Promise<LoyaltyAnswer> {
    return (await synchronisation()).eFoilRequest(this.app, request);
  }

  // Downloads -------------------------------------------------------------------------------------------------------

  async firstDownload(): Promise<Done> {
    return (await synchronisation()).firstDownload(this.app);
  }
  /** Replaces the company's data on the device. */
  async download(options: DownloadOptions = {}): Promise<Done> {
    return (await synchronisation()).download(this.app, options);
  }
  /** Brings pictures and files into line with the company's data. */
  async downloadMedia(): Promise<Done> {
    return (await synchronisation()).downloadMedia(this.app);
  }
  /** Puts a data stream in the place of the data in use. */
  async insertTables(stream: string): Promise<Done> {
    return (await synchronisation()).insertTables(this.app, stream);
  }
  /** What follows every download; screens get the name as `backName`. */
  async finishDownload(name: string): Promise<Done> {
    return (await synchronisation()).finishDownload(this.app, name);
  }
  /** Brings back what the app keeps in memory of the company's data, at its start. */
  readMasterData(): Promise<void> {
    return readMasterData(this.app);
  }
  /** Completes a download that was interrupted after its data had arrived, at the start of the app. */
  async resume(): Promise<Done> {
    if (!this.app.core.getSetting('unfinishedDownload')) return done;
    return (await synchronisation()).resumeDownload(this.app);
  }

  // Synchronisations ------------------------------------------------------------------------------------------------

  /**
   * Does what `SynchScopeID` says. All others here that send work go through it, or wait for it. They follow one another: two at
   * once would settle each other's batches.
   */
  runScope(scope: Scope, options?: RunOptions): Promise<UploadEnd> {
    return this.#runs(async () => (await synchronisation()).runScope(this.app, scope, options));
  }
  /** Sends everything that waits, and then replaces the company's data. */
  async fullSync(options?: RunOptions): Promise<Done> {
    const ended = await this.runScope(Scope.Sync, options);
    return ended.ok ? done : ended;
  }
  /**
   * Sends everything that waits and makes sure that it has arrived. "missingSyncData" tells that the company has all but
   * some documents that it does not want.
   */
  async fullUpload(options?: RunOptions): Promise<Done> {
    const ended = await this.runScope(Scope.Upload, options);
    if (!ended.ok) return ended;
    return ended.refused > 0 ? failed('missingSyncData') : done;
  }
  /** Sends the work, and takes one group of the company's data anew. */
  startPartialDownload(options: PartialDownload): Promise<Done> {
    return this.#runs(async () => (await synchronisation()).startPartialDownload(this.app, options));
  }
  /** Does what no synchronisation may run beside. It must not ask for one itself. */
  betweenRuns<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.#runs(work);
  }
  /**
   * Asks the company what depends on the work that it has. No upload may run meanwhile, and where an answer to one was lost, nobody knows
   * what has arrived: that is settled first.
   */
  askAboutWork<Result extends object>(ask: () => Promise<Outcome<Result>>): Promise<Outcome<Result>> {
    return this.#runs(async () => {
      const settled = await (await synchronisation()).settleSentBatches(this.app);
      if (settled.ok) return ask();
      return { ...settled, reason: 'noConnection', message: settled.message ?? 'ServerNotAvailable' };
    });
  }
  /** The synchronisation that the company's schedule wants now, if any. */
  dueRun(): Promise<ScheduledRun | undefined> {
    return dueRun(this.app);
  }
  /**
   * Runs the synchronisation that the company wants at this moment of the working day, and always answers. With mode 3 the
   * caller must not go on, which the user has been told; of any other failure the caller tells him the message, or goes on.
   */
  checkSyncEvent(event: string, customer?: object): Promise<SyncEventAnswer> {
    return checkSyncEvent(this.app, event, customer);
  }
  /** Tells the user how a synchronisation has failed, and with a name the company's engineers as well. */
  explain(failure: Done & { ok: false }, explanation?: Explanation): Promise<void> {
    return explain(this.app, failure, explanation);
  }

  // Uploads ---------------------------------------------------------------------------------------------------------

  /** Puts all rows that wait into upload batches. After the commit of the rows: batches have their own transactions. */
  async getUploadData(): Promise<Done> {
    return (await synchronisation()).getUploadData(this.app);
  }
  /** Sends everything that the company does not have, as it is now. */
  InsertUploadRecords(): Promise<Done> {
    return this.#sending(async () => (await synchronisation()).insertUploadRecords(this.app));
  }
  /** Asks which of the sent batches have arrived. */
  async checkUploadRecord(): Promise<Done> {
    return (await synchronisation()).checkUploadRecord(this.app);
  }
  /** Sends pictures that were taken here. */
  async syncUploadImage(options: PictureUpload): Promise<UploadEnd> {
    return (await synchronisation()).syncUploadImage(this.app, options);
  }
  /** Sends the company a copy of everything that was made on the device. */
  async backup(): Promise<Done> {
    return (await synchronisation()).backup(this.app);
  }

  /** How much work waits to be sent. What the company has refused does not. */
  waitingWork(): Promise<WaitingWork> {
    return this.app.data.transaction(waitingWork);
  }
  /** The documents that the company has refused, with its reasons. They stay on the device and hold up nothing else. */
  async refusedDocuments(): Promise<RefusedDocument[]> {
    return (await synchronisation()).refusedDocuments(this.app);
  }
  /** How many documents and pictures the company has refused. */
  async countRefused(): Promise<number> {
    return (await this.refusedDocuments()).length + this.app.core.images.refused.length;
  }
  /** Sends them once more, as they are now, with everything else that waits. A full synchronisation does so by itself. */
  async retryRefused(options?: RunOptions): Promise<Done> {
    await this.app.data.transaction((await synchronisation()).releaseRefused);
    return this.fullUpload(options);
  }

  // What the company is told of the device --------------------------------------------------------------------------

  /** The activity log is complete. Only after a synchronisation, whose next one says it again should this one fail. */
  async UpdateHHUserLogSyncVerification(): Promise<void> {
    await this.request('UpdateHHUserLogSyncVerification', {}, { silent: true });
  }
  /** Tells the company by what its messages reach the device, when that has changed. */
  updatePushRegistrationId(): Promise<void> {
    return updatePushRegistrationId(this.app);
  }

  // What others ask -------------------------------------------------------------------------------------------------

  /**
   * Whether a screen may open. While the data are being replaced, or are not in order after a broken-off download,
   * only the shell's own screens open, from which the user can synchronise again.
   */
  checkIfSyncComplete(screenCode: string): boolean {
    if (/^(core-|tolka-home)/.test(screenCode)) return true;
    const { core } = this.app;
    if (!this.isDownloading && core.getSetting('unfinishedDownload') === undefined) return true;
    void core.showMessage(this.isDownloading ? 'syncRunning' : 'syncNotCompleted');
    return false;
  }

  /** Notes a failure for the company's engineers. Never fails, and nobody waits for it. */
  insertSyncException(exception: SyncException): void {
    insertSyncException(this.app, exception);
  }
}

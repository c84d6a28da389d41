/**
 * Where the salesman has been, for companies that want to know: while somebody is signed in, the position is read at fixed
 * intervals, and kept when he has moved far enough. The rows go to the company with all other work, or each at once.
 */
import type { App } from '../../app.ts';
import { toSqlDateFormat, toTolkaString } from '../../base/dates.ts';
import { type GeoPoint, getDistance, isValidLocation } from '../../base/geoPoint.ts';
import type { Reading } from '../../platform/device/DeviceInfo.ts';
import { sql } from '../sql.ts';
import { ownerOfData } from '../sync/upload/deviceRows.ts';
import type { GpsLog } from '../tables/activityLog.ts';

/** The values of `GpsTrackingMode` with which there is a log. */
const WITH_OTHER_WORK = 1;
const AT_ONCE = 2;

/** How long a reading may take, in milliseconds. The next one is not far. */
const TIMEOUT = 5_000;
/** How often a reading that can be no place is taken again. After that the company shall see what the device says. */
const MOST_REJECTED = 3;

const LAST_LOGGED = 'lastPositionCoordinates';

export class PositionLog {
  #app: App;
  #timer: ReturnType<typeof setInterval> | undefined;
  /** Since the last row. */
  #rejected = 0;
  #isReading = false;
  #isSending = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** Begins, goes on or ends as the company's settings are now. */
  async restart(): Promise<void> {
    const { core, device, platform } = this.#app;
    this.#stop();
    const period = this.#setting('GpsLogPeriod', 60);
    const isWanted = [WITH_OTHER_WORK, AT_ONCE].includes(this.#setting('GpsTrackingMode', 0)) && period > 0;
    if (!isWanted || core.deviceType === 'Desktop') return;
    if (!platform.device.readPosition) return core.showMessage('NotSupported');
    if (!(await device.checkLocation())) return core.showMessage('TurnOnLocation');
    this.#stop(); // another restart may have overtaken this one
    this.#timer = setInterval(() => this.#tick(), period * 1000);
  }

  #stop(): void {
    clearInterval(this.#timer);
  }

  #setting(code: string, otherwise: number): number {
    return this.#app.tolka.getSetting(code, otherwise);
  }

  /** Nobody waits for it, and what goes wrong is nothing that the user has asked for. */
  async #tick(): Promise<void> {
    try {
      const isLogged = await this.#logReading();
      if (isLogged && this.#setting('GpsTrackingMode', 0) === AT_ONCE) await this.#send();
    } catch (error) {
      this.#app.core.messages.logDefect(error);
    }
  }

  async #logReading(): Promise<boolean> {
    if (this.#isReading || this.#app.core.activePanel?.panelCode === 'core-login') return false;
    this.#isReading = true;
    try {
      const reading = await this.#read();
      if (!reading || !this.#isFarEnough(reading)) return false;
      await this.#keep(reading);
      return true;
    } finally {
      this.#isReading = false;
    }
  }

  async #send(): Promise<void> {
    // The run at hand comes to the new row as well.
    if (this.#isSending) return;
    this.#isSending = true;
    await sendPositions(this.#app).finally(() => {
      this.#isSending = false;
    });
  }

  async #read(): Promise<Reading | undefined> {
    const reading = await this.#app.platform.device.readPosition?.(TIMEOUT);
    if (!reading || this.#rejected >= MOST_REJECTED) return reading;
    if (isValidLocation(reading.latitude, reading.longitude)) return reading;
    this.#rejected++;
    return this.#read();
  }

  #isFarEnough({ latitude, longitude }: Reading): boolean {
    const distance = this.#setting('GpsLogDistance', 100);
    const last = this.#app.core.getObjectSetting<GeoPoint>(LAST_LOGGED);
    return (
      distance <= 0 || !last || getDistance(last.latitude, last.longitude, latitude, longitude) >= distance
    );
  }

  async #keep(reading: Reading): Promise<void> {
    const { core, data } = this.#app;
    const { latitude: Latitude, longitude: Longitude, accuracy: Accuracy = null } = reading;
    const HHUserID = core.getSetting('HHUserID', '');
    const GpsFullInfo = JSON.stringify({
      VisitCustomerID: core.getSetting('VisitCustomerID', ''),
      HHUserID,
      LogJourneyID: core.getSetting('LogJourneyID', ''),
      BranchID: core.getSetting('branchId', ''),
      Latitude,
      Longitude,
      Accuracy,
      Altitude: reading.altitude ?? null,
      AltitudeAccuracy: reading.altitudeAccuracy ?? null,
      Heading: reading.heading ?? null,
      Speed: reading.speed ?? null,
    });
    const GpsLogDate = toTolkaString(core.getDate());
    await data.transaction(async (tx) => {
      await tx.insertData({
        bfruGpsLog: [{ GpsLogDate, HHUserID, Latitude, Longitude, Accuracy, GpsFullInfo }],
      });
      tx.setSetting(LAST_LOGGED, JSON.stringify({ longitude: Longitude, latitude: Latitude }));
    });
    this.#rejected = 0;
  }
}

/** The next position to send. What was made for another salesman goes out under his name, with other work. */
const NEXT = sql<GpsLog & { Id: number }, [ownerId: number, after: number]>`
  SELECT Id, GpsLogDate, HHUserID, Latitude, Longitude, Accuracy, GpsFullInfo FROM bfruGpsLog
  WHERE _IsUploaded = 0 AND coalesce(_OwnerID, ?1) = ?1 AND Id > ?2 ORDER BY Id LIMIT 1`;

/** Marks a position as sent, unless an upload has packed the row meanwhile, which then settles it. */
const MARK_SENT = 'UPDATE bfruGpsLog SET _IsUploaded = 1, _OwnerID = ? WHERE Id = ? AND _IsUploaded = 0';

const SEND_REQUEST = {
  silent: true,
  followsUp: true,
  takesAnyAnswer: true,
  standard: ['dbVersion', 'companyId', 'ownerId'],
} as const;

/**
 * Brings positions to the company one by one, for companies that want to see at once where their salesmen are. One that is
 * refused waits on, and holds up no other. Without a connection all wait for the next position, or for the next upload.
 */
export async function sendPositions({ core, data, sync }: App): Promise<void> {
  if (!(await sync.connect({ silent: true })).ok) return;
  const ownerId = core.getIntSetting('ownerId', 0);
  // They go out under his name, with his other work.
  if ((await data.transaction(ownerOfData)) !== ownerId) return;
  const nextAfter = (id: number) => data.transaction((tx) => tx.getRecord(NEXT, ownerId, id));
  for (let next = await nextAfter(0); next; next = await nextAfter(next.Id)) {
    const { Id, GpsLogDate: insertDate, ...row } = next;
    const JsonData = JSON.stringify({ GpsLogDate: toSqlDateFormat(insertDate), ...row, insertDate });
    const sent = await sync.request('UploadGpsRecord', { JsonData }, SEND_REQUEST);
    if (sent.ok) await data.transaction((tx) => tx.executeSql(MARK_SENT, [ownerId, Id]));
    else if (sent.reason !== 'refused') return;
  }
}

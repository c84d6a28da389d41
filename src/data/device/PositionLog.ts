/**
 * Where the salesman has been, for companies that want to know: while somebody is signed in, the position is read at fixed
 * intervals, and kept when he has moved far enough. The rows go to the company with all other work, or each at once.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { type GeoPoint, getDistance, isValidLocation } from '../../base/geoPoint.ts';
import type { Reading } from '../../platform/device/position.ts';
import { sendPositions } from './sendPositions.ts';

/** The values of `GpsTrackingMode` with which there is a log. */
const WITH_OTHER_WORK = 1;
const AT_ONCE = 2;

/** In milliseconds. The next reading is not far. */
const TIMEOUT = 5_000;
/** So often a reading that can be no place is taken again. After that the company shall see what the device says. */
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

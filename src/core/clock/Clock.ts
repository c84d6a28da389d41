/**
 * The app's notion of the current time: the device's clock, corrected by the difference to the company server's clock
 * at the last connect. About every time stamp comes from here.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';

/** Devices correct their clocks by themselves; that much is no sign of a clock set back. */
const TOLERANCE_MS = 2 * 60_000;

export class Clock {
  #app: App;
  /** The latest time seen, since 1970: local time repeats an hour when summer time ends. */
  #latest: number;

  constructor(app: App) {
    this.#app = app;
    this.#latest = app.data.settings.getIntSetting('lastInstant', 0);
  }

  getDate(): Date {
    const now = this.#corrected();
    if (now > this.#latest) this.#see(now);
    return new Date(now);
  }

  /** The clock now lies before a time that the app has already seen, also before a restart. */
  isSetBack(): boolean {
    return this.#corrected() < this.#latest - TOLERANCE_MS;
  }

  /** The server has told its time: the app follows it from now on, also backwards. */
  setServerTime(serverDate: string): void {
    const { settings } = this.#app.core;
    settings.setSetting('serverDate', serverDate);
    settings.setSetting('smartDate', new Date());
    this.#see(this.#corrected());
  }

  #see(now: number): void {
    const { settings } = this.#app.core;
    this.#latest = now;
    settings.note('lastInstant', now);
    settings.note('lastDate', toTolkaString(new Date(now)));
  }

  #corrected(): number {
    const { settings } = this.#app.core;
    const device = Date.now();
    const serverDate = toTolkaDate(settings.getSetting('serverDate'));
    const smartDate = toTolkaDate(settings.getSetting('smartDate'));
    if (!serverDate || !smartDate) return device;
    const deviation = this.#app.tolka.getSetting('DeviationFromServerTimeInMinute', 0);
    return device + serverDate.getTime() - smartDate.getTime() + deviation * 60_000;
  }
}

/**
 * The app's notion of the current time: the device's clock, corrected by the difference to the company server's clock
 * at the last connect. About every time stamp comes from here.
 */
import type { App } from '../../app.ts';
import { type Moment, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { correctFuture, lastUploadedStep } from './queries.ts';

/** Devices correct their clocks by themselves; that much is no sign of a clock set back. */
const TOLERANCE_MS = 2 * 60_000;
/** The difference below which two clocks mean the same time, whatever their time zones. */
const SAME_MS = 24 * 60 * 60_000;
/** The setting that says that the company's engineers know of their server's wrong time. */
const TOLD = 'isServerTimeTold';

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

  /**
   * The company's server has told its time: the app follows it, also backwards, and corrects what was noted ahead of it.
   * A time that cannot be right changes nothing.
   */
  async followServer(serverDate: string): Promise<void> {
    const { core, data, sync } = this.#app;
    const time = toTolkaDate(serverDate);
    if (!time) return;
    if (this.#withDeviation(time) >= this.#latest) return this.setServerTime(serverDate);

    let isRight = true;
    await data
      .transaction(async (tx) => {
        const lastUploaded = await lastUploadedStep(tx);
        isRight = this.#isPossible(time, [lastUploaded, core.getSetting('lastSync')]);
        if (!isRight) return;
        this.setServerTime(serverDate);
        await correctFuture(tx, toTolkaString(core.getDate()));
      })
      // What cannot be corrected, as on a full device, keeps nobody from working.
      .catch(() => {});
    // Told once: each note is work for the next upload, whose connections would note it again.
    if (isRight || core.getSetting(TOLD)) return;
    core.setSetting(TOLD, 1);
    sync.insertSyncException({
      HHExceptionFunction: 'Connect',
      HHExceptionMessage: 'The server told a time that lies before work that it has',
      HHExceptionTrack: serverDate,
    });
  }

  /** Makes this the app's time from now on. */
  setServerTime(serverDate: string): void {
    const { settings } = this.#app.core;
    settings.setSetting('serverDate', serverDate);
    settings.setSetting('smartDate', new Date());
    settings.setSetting(TOLD, null);
    this.#see(this.#corrected());
  }

  /**
   * Whether the server's time can be right. It cannot lie before work that the company has, unless the device's own clock says so
   * too: then that work was dated by a wrong clock.
   */
  #isPossible(time: Date, done: Moment[]): boolean {
    const known = Math.max(...done.map((moment) => toTolkaDate(moment)?.getTime() ?? 0));
    if (this.#withDeviation(time) >= known) return true;
    const device = Date.now();
    return device < known && Math.abs(device - time.getTime()) < SAME_MS;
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
    return this.#withDeviation(serverDate) + device - smartDate.getTime();
  }

  /** The company may want its devices a little ahead of its server, or behind. */
  #withDeviation(serverDate: Date): number {
    const minutes = this.#app.tolka.getSetting('DeviationFromServerTimeInMinute', 0);
    return serverDate.getTime() + minutes * 60_000;
  }
}

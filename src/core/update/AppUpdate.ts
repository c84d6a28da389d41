/**
 * New versions of the app (`core.update`). They are looked for after every download and come along the road of the device,
 * see `platform/device/updates.ts`. Nothing is replaced under the user's hands: a new version begins when he starts the app
 * anew, here or by himself, or when he signs out.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { inTime } from '../../base/async.ts';
import { type Done, done, showStep } from '../../data/outcomes.ts';
import { failedBy } from '../../data/sync/failures.ts';
import type { Updates } from '../../platform/device/updates.ts';

/** `begin` starts the version that lies ready now. */
export type RoadEnd = { ok: true; begin?: () => unknown } | (Done & { ok: false });

type Road<Name> = (app: App, by: Extract<Updates, { road: Name }>, isAsked: boolean) => Promise<RoadEnd>;

/** What brings a new version along each road. The longer ones are loaded when they are needed: a device has one of them. */
const ROADS: { [Name in Updates['road']]: Road<Name> } = {
  async browser({ core }, by) {
    try {
      const found = await inTime(by.look(), PATIENCE, 'No answer');
      core.update.isFetching = found !== 'none' && !core.update.isReady;
      return { ok: true };
    } catch {
      return { ok: false, message: 'updateNotLooked' };
    }
  },
  async plugin(app, by, isAsked) {
    try {
      const { updateByPlugin } = await import('./updateRoads.ts');
      await updateByPlugin(app, by, isAsked);
      return { ok: true };
    } catch (error) {
      return failedBy(app, 'updateApp', error, 'updateFailed');
    }
  },
  async host(app, by) {
    const { updateByHost } = await import('./updateRoads.ts');
    return updateByHost(app, by);
  },
  /** The service looks by itself. */
  service: async () => ({ ok: true }),
};

/** How long the browser may take to look for a version, in milliseconds. */
const PATIENCE = 20_000;

export class AppUpdate {
  /** A browser is storing a new version. */
  isFetching = false;
  /** The package that a live-update service has installed. */
  installed: { appVersion: string; label: string } | undefined;

  #app: App;
  #begin: (() => unknown) | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  /** A new version lies ready. */
  get isReady(): boolean {
    return this.#begin !== undefined;
  }

  /** Whether the user can look for one. */
  get isLookedFor(): boolean {
    const { updates } = this.#app.platform.device;
    return updates !== undefined && updates.road !== 'service';
  }

  /** Begins to listen for new versions at the start of the app, once it knows what the company wants. */
  async listen(): Promise<void> {
    const { updates } = this.#app.platform.device;
    if (updates?.road === 'browser')
      updates.onStored((isReady) => this.#hasEnded(isReady ? () => updates.restart() : undefined));
    if (updates?.road !== 'service') return;
    const { answerLookUps } = await import('./updateRoads.ts');
    answerLookUps(this.#app, updates);
    this.installed = await updates.current();
  }

  /** What could not be fetched leaves an earlier one as it is. */
  #hasEnded(begin = this.#begin): void {
    this.#begin = begin;
    this.isFetching = false;
    this.#app.core.redraw();
  }

  /**
   * Looks for a new version after every download. The user waits, and hears of failures, only where the app itself has to fetch
   * the version.
   */
  async updateApp(): Promise<void> {
    const { core, platform } = this.#app;
    if (platform.device.updates?.road === 'browser') return void this.#take(false);
    const ended = await showStep(this.#app, 'CurrentVersion', () => this.#take(false));
    if (!ended.ok && ended.message) void core.showMessage(ended.message);
  }

  /** Looks for a new version because the user wants to have it. */
  look(): Promise<Done> {
    return showStep(this.#app, 'CurrentVersion', () => this.#take(true));
  }

  async #take(isAsked: boolean): Promise<Done> {
    const { updates } = this.#app.platform.device;
    if (!updates || this.isReady) return done;
    const road = ROADS[updates.road] as Road<string>;
    const ended = await road(this.#app, updates as never, isAsked);
    if (ended.ok && ended.begin) this.#hasEnded(ended.begin);
    return ended;
  }

  /** Begins with the version that lies ready. What is open but not saved comes back as after any other restart. */
  async restart(): Promise<void> {
    await this.#app.data.saveSettings();
    await this.#begin?.();
  }
}

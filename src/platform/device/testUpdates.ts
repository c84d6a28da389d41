/** Stand-ins for those who bring new versions to a device. Tests tell them what there is, and what fails. */
import type { BrowserUpdates, DesktopHost, LiveUpdates, RemotePackage, UpdatePlugin } from './updates.ts';

export class TestBrowserUpdates implements BrowserUpdates {
  readonly road = 'browser';
  /**
   * What `look` answers; 'no network' is no answer but makes it fail instead.
   */
  found: Awaited<ReturnType<BrowserUpdates['look']>> | 'no network' = 'none';
  restarts = 0;
  /**
   * Does nothing until `onStored` hands over a listener, so an earlier `finish` is lost. A later
   * listener replaces the one before.
   */
  #tell: (isReady: boolean) => void = () => {};

  async look() {
    if (this.found === 'no network') throw new TypeError('Failed to update a ServiceWorker');
    return this.found;
  }
  onStored(listener: (isReady: boolean) => void): void {
    this.#tell = listener;
  }
  async restart(): Promise<void> {
    // Only counted: the page that runs the tests stays loaded.
    this.restarts++;
  }

  /** The new version has been stored, or could not be. */
  finish(isReady = true): void {
    this.#tell(isReady);
  }
}

export class TestUpdatePlugin implements UpdatePlugin {
  readonly road = 'plugin';
  version = '613';
  confirmed = 0;

  async confirmVersion(): Promise<void> {
    this.confirmed++;
  }
  getVersion = async () => this.version;
  async newVersion(versionId: string): Promise<void> {
    // `getVersion` answers with this id from now on: after `newVersion('614')` it gives '614' in
    // place of '613'.
    this.version = versionId;
  }
}

export class TestDesktopHost implements DesktopHost {
  readonly road = 'host';
  /** What it was told to do. */
  steps: string[] = [];

  async installUpdate({ updatePackageFilePath }: { updatePackageFilePath: string }) {
    this.steps.push(`install ${updatePackageFilePath}`);
    // The same version whatever the path, which is kept only in `steps`.
    return { version: '2.6.614' };
  }
  async runUpdater(): Promise<void> {
    this.steps.push('run updater');
  }
  reload(): void {
    this.steps.push('reload');
  }
}

export class TestLiveUpdates implements LiveUpdates {
  readonly road = 'service';
  installed = { appVersion: '2.6.0', label: 'v7' };
  /**
   * Finds no package until `onLookUp` has handed over who is asked.
   */
  #lookUp: (deploymentKey: string) => Promise<RemotePackage | undefined> = async () => undefined;

  current = async () => this.installed;
  onLookUp(lookUp: (deploymentKey: string) => Promise<RemotePackage | undefined>): void {
    this.#lookUp = lookUp;
  }

  /**
   * Plays the service's part: asks whoever was handed over last, with a fixed key, and passes on
   * the package or the failure.
   */
  look(): Promise<RemotePackage | undefined> {
    return this.#lookUp('key');
  }
}

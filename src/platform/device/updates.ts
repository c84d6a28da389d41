/** How new versions of this app reach a device. Each platform has its own road. */
export type Updates = BrowserUpdates | UpdatePlugin | DesktopHost | LiveUpdates;

/** A browser fetches a new version by itself, beside the work, and keeps it until the app is started anew. */
export interface BrowserUpdates {
  road: 'browser';
  /** Looks for one, and stores the version in use where the browser does not have it. Fails without a network. */
  look(): Promise<'none' | 'fetching' | 'ready'>;
  /** Tells when one lies ready, also one that was stored before this start, and when one could not be stored. */
  onStored(listener: (isReady: boolean) => void): void;
  /** Starts the app anew with it. */
  restart(): Promise<void>;
}

/** A shell that runs whatever content it was given last. It fails in its own words. */
export interface UpdatePlugin {
  road: 'plugin';
  /** Tells the shell that the running content works. */
  confirmVersion(): Promise<void>;
  getVersion(): Promise<string>;
  /** Runs the content in the folder "version" followed by this id from now on. */
  newVersion(versionId: string): Promise<void>;
}

/** The desktop application around the app. */
export interface DesktopHost {
  road: 'host';
  installUpdate(options: { updatePackageFilePath: string }): Promise<{ version: string }>;
  /** Replaces the host itself by the package that was fetched. */
  runUpdater(): Promise<void>;
  reload(): void;
}

/** A service that updates apps. The company decides which version it finds. */
export interface LiveUpdates {
  road: 'service';
  /** What is installed now; nothing while the app runs as it was delivered. */
  current(): Promise<{ appVersion: string; label: string } | undefined>;
  /**
   * Hands over who is asked whenever the service looks for a version. The service installs a package only when its content matches
   * the hash.
   */
  onLookUp(lookUp: (deploymentKey: string) => Promise<RemotePackage | undefined>): void;
}

export interface RemotePackage {
  appVersion: string;
  description: string;
  label: string;
  isMandatory: boolean;
  packageHash: string;
  packageSize: number;
  downloadUrl: string;
  deploymentKey: string;
  failedInstall: false;
}

/** The native part of the app, where there is one. */
export interface Shell {
  /** In whole numbers with dots between them. */
  version: string;
  /** The number of the package that it was installed from. */
  packageVersion: string;
}

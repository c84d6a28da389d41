/** Stand-ins for a device and its parts. Tests tell them what there is, and what fails. */
import type {
  BluetoothSerial,
  BuiltInScanner,
  Camera,
  CardTerminals,
  DeviceInfo,
  InnerPrinter,
  PushListener,
  PushOptions,
  PushService,
  SerialLine,
} from './DeviceInfo.ts';
import type { BrowserUpdates, DesktopHost, LiveUpdates, RemotePackage, UpdatePlugin } from './updates.ts';

/** A phone's browser: nothing happens on the device unless a test makes it. */
export const testPhone: DeviceInfo = {
  deviceType: 'Phone',
  platform: 'Web',
  model: 'Test phone',
  version: '14',
  manufacturer: 'Nobody',
  isOnline: () => true,
  onNetworkChange: () => {},
  onBattery: () => {},
  onOrientationChange: () => {},
  onBackKey: () => {},
  navigate: async () => true,
  openCamera: async () => undefined,
  chooseFile: async () => undefined,
  // Writes down what it was asked for: nobody here can look at pictures.
  scalePicture: async (picture, { width, height, quality }) =>
    new Blob([picture, width ? ` in ${width}×${height}` : '', ` at ${quality}`], { type: 'image/jpeg' }),
  restart: () => {},
  print: async () => true,
  copyText: async () => true,
  listen: async () => undefined,
};

/** A camera: it sees what they put before it. */

export class TestCamera implements Camera {
  readonly preview = document.createElement('video');
  picture = 'a picture';
  isOpen = true;
  #see: (code: string | undefined) => void = () => {};

  takePicture = async () => new Blob([this.picture], { type: 'image/jpeg' });
  readCode = () =>
    new Promise<string | undefined>((resolve) => {
      this.#see = resolve;
    });

  close(): void {
    this.isOpen = false;
    this.#see(undefined);
  }

  /** Holds a barcode before it. */
  show(code: string): void {
    this.#see(code);
  }
}

/** A Bluetooth printer: it keeps the bytes that it gets, and behaves as badly as it is told. */

type Step = 'checkIsOn' | 'connect' | 'write' | 'disconnect';

export class TestPrinter implements BluetoothSerial {
  /** What was written, piece by piece, and when. */
  pieces: { data: Uint8Array; time: number }[] = [];
  address: string | undefined;
  isConnected = false;
  /** What fails, with the printer's words; "silence" never answers. */
  faults: Partial<Record<Step, string>> = {};

  get text(): string {
    return this.pieces.map(({ data }) => String.fromCharCode(...data)).join('');
  }
  /** All that it got. `pagesOf` in `sandbox/printer.ts` shows what is on its paper then. */
  get bytes(): Uint8Array {
    return Uint8Array.from(this.pieces.flatMap(({ data }) => [...data]));
  }

  checkIsOn = () => this.#does('checkIsOn');

  async connect(address: string): Promise<SerialLine> {
    await this.#does('connect');
    if (this.isConnected) throw new Error('Somebody else is connected');
    this.address = address;
    this.isConnected = true;
    return {
      write: async (data) => {
        await this.#does('write');
        this.pieces.push({ data, time: Date.now() });
      },
      disconnect: async () => {
        await this.#does('disconnect');
        this.isConnected = false;
      },
    };
  }

  async #does(step: Step): Promise<void> {
    const fault = this.faults[step];
    if (fault === 'silence') await new Promise(() => {});
    if (fault) throw new Error(fault);
  }
}

/** A printer built into a device: it keeps the pictures that it gets, or fails with the words that it is told. */
export class TestInnerPrinter implements InnerPrinter {
  pictures: Blob[] = [];
  fault: string | undefined;

  async print(pictures: AsyncIterable<Blob>): Promise<void> {
    for await (const picture of pictures) {
      if (this.fault) throw new Error(this.fault);
      this.pictures.push(picture);
    }
  }
}

/** A scanner built into a device,: `scan` pulls its trigger, which does nothing while it is paused. */

export class TestScanner implements BuiltInScanner {
  formats = '';
  #isOn = false;
  #listeners: ((text: string) => void)[] = [];

  onScan(listener: (text: string) => void): void {
    this.#listeners.push(listener);
  }
  start(): void {
    this.#isOn = true;
  }
  stop(): void {
    this.#isOn = false;
  }
  setProperties({ SCAN_FORMATS }: { SCAN_FORMATS: string }): void {
    this.formats = SCAN_FORMATS;
  }

  scan(text: string): void {
    if (this.#isOn) for (const listener of this.#listeners) listener(text);
  }
}

/** A push service: it says what a test makes it say, to whom has registered last. */

export class TestPush implements PushService {
  senderID = '';
  listener: PushListener | undefined;

  register({ senderID }: PushOptions, listener: PushListener): void {
    this.senderID = senderID;
    this.listener = listener;
  }
}

/** Terminal apps: they write down what they are asked, and answer what and when a test wants. */

export class TestTerminals implements CardTerminals {
  commands: [command: string, ...request: unknown[]][] = [];
  /** Refuses all commands with these words. */
  refusal: string | undefined;
  #answers = new Map<string, (...texts: string[]) => void>();

  async send(command: string, request: readonly unknown[]): Promise<void> {
    if (this.refusal) throw new Error(this.refusal);
    this.commands.push([command, ...request]);
  }

  listen(answers: Parameters<CardTerminals['listen']>[0]): void {
    for (const [name, hear] of Object.entries(answers)) this.#answers.set(name, hear);
  }

  answer(name: string, ...texts: string[]): void {
    this.#answers.get(name)?.(...texts);
  }
}

// Those who bring new versions to a device, one for each road.

export class TestBrowserUpdates implements BrowserUpdates {
  readonly road = 'browser';
  found: Awaited<ReturnType<BrowserUpdates['look']>> | 'no network' = 'none';
  restarts = 0;
  #tell: (isReady: boolean) => void = () => {};

  async look() {
    if (this.found === 'no network') throw new TypeError('Failed to update a ServiceWorker');
    return this.found;
  }
  onStored(listener: (isReady: boolean) => void): void {
    this.#tell = listener;
  }
  async restart(): Promise<void> {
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
    this.version = versionId;
  }
}

export class TestDesktopHost implements DesktopHost {
  readonly road = 'host';
  /** What it was told to do. */
  steps: string[] = [];

  async installUpdate({ updatePackageFilePath }: { updatePackageFilePath: string }) {
    this.steps.push(`install ${updatePackageFilePath}`);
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
  #lookUp: (deploymentKey: string) => Promise<RemotePackage | undefined> = async () => undefined;

  current = async () => this.installed;
  onLookUp(lookUp: (deploymentKey: string) => Promise<RemotePackage | undefined>): void {
    this.#lookUp = lookUp;
  }

  look(): Promise<RemotePackage | undefined> {
    return this.#lookUp('key');
  }
}

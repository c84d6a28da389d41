import type { GeoPoint } from '../../base/geoPoint.ts';
import type { BluetoothSerial } from './bluetooth.ts';
import type { Camera } from './camera.ts';
import type { KeyboardListener } from './keyboard.ts';
import type { PictureSize } from './pictures.ts';
import type { Reading } from './position.ts';
import type { PushService } from './push.ts';
import type { BuiltInScanners } from './scanners.ts';
import type { CardTerminals, PaymentDevices } from './terminals.ts';
import type { Shell, Updates } from './updates.ts';

/** The device as the platform describes it, and the few things it does on its own. */
export interface DeviceInfo {
  deviceType: 'Desktop' | 'Tablet' | 'Phone';
  /** "Android", "iOS", "Web", or "None" in a browser without private file storage, which takes the text streams. */
  platform: string;
  model: string;
  version: string;
  manufacturer: string;
  /** The platform's own identifier; a browser has none. */
  identifier?: string;
  /** False when there is surely no network. */
  isOnline(): boolean;
  onNetworkChange(listener: () => void): void;
  onBattery(listener: (level: number) => void): void;
  onOrientationChange(listener: () => void): void;
  /** The hardware back key, or the browser's back. */
  onBackKey(listener: () => void): void;
  /** Keys that no field takes, and scanners that act as a keyboard. */
  onKeyboard?(listener: KeyboardListener): void;
  scanners?: BuiltInScanners;
  /**
   * One reading of where the device is; nothing when it fails or takes longer than this, 10 seconds unless said otherwise.
   * Absent where there are none.
   */
  readPosition?(timeout?: number): Promise<Reading | undefined>;
  /** Tells of every reading until the answer is called. */
  watchPosition?(listener: (reading: Reading) => void, timeout: number): () => void;
  /** Whether the app may know where the device is. */
  isLocationOn?(): Promise<boolean>;
  /** Hands a place to the device's navigation app, which leads there. False when none has opened. */
  navigate(to: GeoPoint, from?: GeoPoint): Promise<boolean>;
  /** Nothing where there is no camera, or where the app may not use it. */
  openCamera(): Promise<Camera | undefined>;
  /** A picture or any other file that the user chooses; nothing when he chose none. */
  chooseFile(from: 'camera' | 'library'): Promise<File | undefined>;
  scalePicture(picture: Blob, size: PictureSize): Promise<Blob>;
  /** Shows the device's print dialog for a document: PDF, or a page as browsers show them. */
  print?(document: Blob): Promise<void>;
  /** Absent where no printers can be reached over Bluetooth. */
  bluetooth?: BluetoothSerial;
  /** Only a native shell has these. */
  shell?: Shell;
  push?: PushService;
  cardTerminals?: CardTerminals;
  paymentDevices?: PaymentDevices;
  /** Keeps the screen on until the answer is called: a device that sleeps cuts its connections. */
  keepAwake?(): Promise<() => void>;
  /** Whether the app can be opened without a network. Absent where it always can. */
  opensOffline?(): Promise<boolean>;
  /** Absent where somebody else brings new versions of the app. */
  updates?: Updates;
  /** Starts the app anew. */
  restart(): void;
  copyText(text: string): Promise<boolean>;
  /** Speech to text; nothing where the device cannot. */
  listen(language: string): Promise<string | undefined>;
}

/** The device that the app runs on, as the platform describes it: what a browser or a shell around the app offers. */
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Shell, Updates } from './updates.ts';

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
  /** False while nobody can see the app. */
  isInSight?(): boolean;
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
  /** Shows the device's print dialog for a PDF document. False where none comes up: then another app can print it, by `share`. */
  print?(pdf: Blob): Promise<boolean>;
  /** Shows a file, or leaves that to another app. A file without a type is never run. */
  open?(file: File): Promise<void>;
  /**
   * Hands a file to another app, which the user chooses, or lays it where he finds it. Whether he did so nobody knows. False where nothing
   * has happened, because browsers want a tap right before it.
   */
  share?(file: File): Promise<boolean>;
  /** Absent where no printers can be reached over Bluetooth. */
  bluetooth?: BluetoothSerial;
  innerPrinter?: InnerPrinter;
  /** Only a native shell has these. */
  shell?: Shell;
  push?: PushService;
  cardTerminals?: CardTerminals;
  paymentDevices?: PaymentDevices;
  /** Keeps the screen on until the answer is called: a device that sleeps cuts its connections. */
  keepAwake?(): Promise<() => void>;
  /** Whether the app can be opened without a network. Absent where it always can. */
  opensOffline?(): Promise<boolean>;
  /** Asks the browser never to delete the app's data by itself. It may put that to the user, who answers when he likes. */
  protectData?(): void;
  /** Whether the answer was no. Some browsers never give one. */
  mayLoseData?(): boolean;
  /** True in a tab of a browser that deletes what nobody has opened for a week. On the home screen the app has data of its own, which stay. */
  forgetsSoon?: boolean;
  /** Absent where somebody else brings new versions of the app. */
  updates?: Updates;
  /** Starts the app anew. */
  restart(): void;
  copyText(text: string): Promise<boolean>;
  /** Speech to text; nothing where the device cannot. */
  listen(language: string): Promise<string | undefined>;
}

/** Who takes what is typed and scanned with a keyboard. */
export interface KeyboardListener {
  /** The code of the key that ends a scan; none while scans are not wanted from keyboards. */
  endKey(): number | undefined;
  /** Whether anybody takes a scan now. If not, what a scanner types into a field stays there. */
  takesScans(): boolean;
  scan(text: string): void;
  /** Whether a keypad is about to come into sight. What is typed by then is meant for it, and not for the field that still has the focus. */
  opensKeypad(): boolean;
  /** A key that no field takes, and all that was typed since the last Enter. Answers whether anybody wants keys. */
  key(keyCode: number, typed: string): boolean;
}

/** One reading of the position, with whatever the device can tell. */
export interface Reading {
  latitude: number;
  longitude: number;
  /** In metres. */
  accuracy?: number | null;
  altitude?: number | null;
  altitudeAccuracy?: number | null;
  /** In degrees from north, while it moves. */
  heading?: number | null;
  /** In metres per second. */
  speed?: number | null;
}

/** The device's camera, while a picture is taken or a barcode is looked for. */
export interface Camera {
  /** What it sees, to be put into the page. */
  readonly preview: Element;
  takePicture(): Promise<Blob>;
  /** The text of the barcode that comes into view; nothing when the camera was closed before. */
  readCode(): Promise<string | undefined>;
  /** Absent where the camera has no light. */
  setTorch?(isOn: boolean): Promise<void>;
  close(): void;
}

/** How large a picture may be. It keeps its proportions, and stays as it is when it is smaller. */
export interface PictureSize {
  width?: number | undefined;
  height?: number | undefined;
  /** 1 to 100. */
  quality: number;
}

/** Bluetooth devices that take bytes over a serial line, as the printers on a salesman's belt do. */
export interface BluetoothSerial {
  /** Fails in the platform's own words while Bluetooth is switched off. */
  checkIsOn(): Promise<void>;
  /** The address has the form "AA:BB:CC:DD:EE:FF". */
  connect(address: string): Promise<SerialLine>;
  /** Lets the user point at his printer. Only where the platform cannot find one by its address. */
  choose?(): Promise<void>;
}

export interface SerialLine {
  write(data: Uint8Array<ArrayBuffer>): Promise<void>;
  disconnect(): Promise<void>;
}

/** A printer that is built into the device. Only a native shell reaches it. */
export interface InnerPrinter {
  /** Prints pictures in black and white, each right below the one before. Fails in the printer's own words. */
  print(pictures: AsyncIterable<Blob>): Promise<void>;
}

/** The barcodes that scanners are asked to read. */
export const SCAN_FORMATS =
  'CODE_39,CODE_93,CODE_128,DATA_MATRIX,ITF,CODABAR,EAN_13,EAN_8,UPC_A,QR_CODE,PDF_417';

/** A scanner that is built into the device. */
export interface BuiltInScanner {
  onScan(listener: (text: string) => void): void;
  start(): void;
  stop(): void;
  setProperties?(properties: { SCAN_FORMATS: string }): void;
}

/** A shell around the app offers them, each in the way of its maker; a plain browser has none. */
export interface BuiltInScanners {
  honeywell?: BuiltInScanner;
  pm80?: BuiltInScanner;
  /** Scanning apps beside this one send it messages. */
  onIntent?(listener: (extras: Readonly<Record<string, unknown>>) => void): void;
}

/** The service by which a company reaches its devices. Only a native shell is registered with one. */
export interface PushService {
  /** Registers a listener. Whoever does so last is told, at once of the device's id and from then on of every message. */
  register(options: PushOptions, listener: PushListener): void;
}

export interface PushOptions {
  /** The id of the deployment as a sender, where the platform asks for one. */
  senderID: string;
}

export interface PushListener {
  registered(registrationId: string): void;
  notified(notification: PushNotification): void;
  failed(words: string): void;
}

export interface PushNotification {
  message: string;
  NotificationType?: number | string;
  /** The fields that the company has added. One platform puts them into a `body`. */
  additionalData: Readonly<Record<string, unknown>>;
}

/** Terminal apps for cards, beside this one on the same device. Only a native shell joins them to it. */
export interface CardTerminals {
  /** Hands over a command, which is refused in the terminal's own words. What comes of it is told later, by an answer. */
  send(command: string, request: readonly unknown[]): Promise<void>;
  /** Lets these answers come here from now on, and no longer to who has listened before. */
  listen(answers: Readonly<Record<string, (...texts: string[]) => void>>): void;
}

/** Other devices that take payments. Each answers in a form of its own, or fails in its own words. */
export interface PaymentDevices {
  momkinInitialize(accessKey: string, value: string): Promise<unknown>;
  momkinCheckEligibility(): Promise<unknown>;
  momkinRequestInstallPermission(): Promise<unknown>;
  momkinInstallApps(): Promise<unknown>;
  momkinUpdateApps(): Promise<unknown>;
  momkinForceUpdate(): Promise<unknown>;
  /** An object or a JSON text, with a list of payments somewhere in it or without one. Nothing where the wallet was not reached. */
  momkinGetTransactions(from: Date, to: Date): Promise<unknown>;
  momkinPay(amount: number): Promise<unknown>;
  /**
   * Takes a payment on a card machine of the counter. Fails where the machine was not reached, so that nobody was asked for money; answers
   * nothing where it has fallen silent.
   */
  spanPayment(request: SpanRequest): Promise<SpanReply | string | undefined>;
  openCashDrawer(): Promise<unknown>;
}

/** What a card machine is to charge, and the way to it: a serial port, or an address in the network. */
export interface SpanRequest {
  SpanMachineID: string;
  SpanMachineConnectionModeID: number;
  /** As they were set up for the machine; 0 where it has none. */
  port: string | number;
  rate: string | number;
  parity: string | number;
  dataBits: string | number;
  stopBits: string | number;
  ipAddress: string | null;
  byCOM: boolean;
  byIP: boolean;
  PaymentVal: number;
  /** The number of the receipt that is to tell of it. */
  refTrxNumber: string;
  /** Tells the payment from all others: whoever hears it twice charges once. */
  paymentUniqueID: string;
}

export interface SpanReply {
  ResponseCodeData?: { IsApproved?: boolean; Description?: string };
  /** By which the bank knows the payment. */
  RRN?: string;
  TerminalID?: string;
  Amount?: number | string;
}

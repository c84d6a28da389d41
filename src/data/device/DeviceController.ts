/**
 * The app's bridge to the phone, tablet or desktop that it runs on (`this.device`): who the device is, what it may be
 * used for, and its files.
 */
import './texts.ts';
import type { App, AppType } from '../../app.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { BluetoothSerial, CardTerminals, PaymentDevices } from '../../platform/device/DeviceInfo.ts';
import { networkPrinter } from '../../platform/device/networkPrinter.ts';
import { networkTerminals } from '../../platform/device/networkTerminals.ts';
import { attempt } from '../outcomes.ts';
import {
  listenToKeyboard,
  listenToScanners,
  setScannerProperties,
  switchScanners,
} from './barcodeScanners.ts';
import * as pictures from './cameraPictures.ts';
import * as files from './files.ts';
import {
  type FoundPosition,
  findPosition,
  isKnown,
  keepPositionFresh,
  type Position,
  type PositionOptions,
  recallPosition,
} from './findPosition.ts';
import { type FeatureAction, type HardwareFeature, ruleFor } from './hardwareFeatures.ts';
import { PositionLog } from './PositionLog.ts';
import { type Account, isPassword, storedPassword } from './password.ts';
import {
  askPaymentDevice,
  GEIDEA_TERMINAL,
  NEARPAY_TERMINAL,
  type PaymentAnswer,
  type PaymentRequest,
  type ReconciliationMethod,
  reconcile,
} from './paymentDevices.ts';
import { registerPushNotification } from './pushNotifications.ts';
import { type BluetoothPrint, sendBluetooth } from './sendBluetooth.ts';

/** A device serves several apps; the company service tells them apart by these. */
const ID_PREFIX: Record<AppType, string> = {
  Tolka: '',
  KyAC: '01',
  KyMerchandising: '02',
  KySupervisor: '03',
  TolkaPlus: '04',
  KyStore: '05',
};

export class DeviceController {
  batteryStatus = { level: 50, isPlugged: true };
  /** Nowhere, until the first fix. */
  lastPosition: Position = { latitude: 999, longitude: 999, LivePosition: false };
  /** When the last position was taken. */
  lastPositionDate: Date | undefined;

  readonly app: App;
  #positionLog: PositionLog;
  #cardTerminals: CardTerminals | undefined;
  #endWatch: (() => void) | undefined;
  /** The look for a barcode that is going on. */
  #scan: Promise<void> | undefined;

  constructor(app: App) {
    this.app = app;
    this.#positionLog = new PositionLog(app);
  }

  /** Joins the device to the app, once at its start. */
  initDevice(): void {
    const { core, platform } = this.app;
    recallPosition(this.app);
    platform.device.onBattery((level) => {
      this.batteryStatus.level = level;
    });
    platform.device.onNetworkChange(() => core.redraw());
    this.startBarcode();
    platform.device.onOrientationChange(() => {
      const screen = core.activePanel;
      if (screen?.refreshHome) core.run(() => screen.refreshHome?.());
    });
    platform.device.onBackKey(() => {
      // Running work is not left by accident.
      if (core.messages.mask) return;
      core.run(() => core.screens.titlebar.onBackButtonTap());
    });
    listenToKeyboard(this.app);
    this.registerPushNotification();
  }

  // Who it is -------------------------------------------------------------------------------------------------------

  /** The name under which the company knows the device. A device without one of its own gets it here, and keeps it. */
  getDeviceId(): string {
    const { core, platform } = this.app;
    let id = platform.device.identifier ?? core.getSetting('deviceId');
    if (!id) {
      id = crypto.randomUUID();
      core.setSetting('deviceId', id);
    }
    return ID_PREFIX[core.hhType] + id;
  }

  /** Keeps the device's name for the next start, which finds no settings: the company goes on knowing the device. */
  async keepDeviceId(): Promise<void> {
    const { core, data } = this.app;
    const id = core.getSetting('deviceId');
    if (id) await data.objects.put('DeviceName', { name: 'deviceId', id });
  }
  async recallDeviceId(): Promise<void> {
    const { core, data, platform } = this.app;
    if (platform.device.identifier ?? core.getSetting('deviceId')) return;
    const kept = await data.objects.get<{ id: string }>('DeviceName', 'deviceId');
    if (!kept) return;
    core.setSetting('deviceId', kept.id);
    await data.saveSettings();
    await data.objects.delete('DeviceName', 'deviceId');
  }

  getDevicePlatform(): string {
    return this.app.platform.device.platform;
  }
  getDeviceModel(): string {
    return this.app.platform.device.model;
  }
  getDeviceVersion(): string {
    return this.app.platform.device.version;
  }
  getDeviceManufacturer(): string {
    return this.app.platform.device.manufacturer;
  }

  /** False when there is surely no network. */
  get isOnline(): boolean {
    return this.app.platform.device.isOnline();
  }

  /** False while the app lies behind another one, or the phone is locked. */
  get isInSight(): boolean {
    return this.app.platform.device.isInSight?.() ?? true;
  }

  /**
   * The form in which the company sends and takes the password of a user, the signed-in one unless said otherwise. What
   * is typed is turned into it and never kept.
   */
  async decodePassword(typed: string, userId?: number): Promise<string> {
    return storedPassword(typed, await this.#accountOf(userId));
  }
  /** Whether what is typed is the password that was stored for a user. */
  async isPassword(typed: string, stored: string, userId?: number): Promise<boolean> {
    return isPassword(typed, stored, await this.#accountOf(userId));
  }
  async #accountOf(HHUserID = this.app.core.getIntSetting('HHUserID', 0)): Promise<Account> {
    const { core, data, tolka } = this.app;
    // Of the data in use: the device may have been given to another company since they came.
    const company = await data.transaction((tx) => tolka.getCompany(tx));
    return { dbVersion: core.getSetting('dbVersion', 'Tolka'), CompanyID: company?.CompanyID ?? 0, HHUserID };
  }

  /** No platform tells these to an app any more; the company's forms still have a place for them. */
  getDeviceIRAddress(): string {
    return '';
  }
  getDeviceBTAddress(): string {
    return '';
  }
  getDeviceWiFiAddress(): string {
    return '';
  }

  // Where it is -----------------------------------------------------------------------------------------------------

  /**
   * The position for the work at hand: a fresh one, else the last known. Nothing when location is switched off or not
   * allowed and the work must end there; the user has been told.
   */
  getPosition(options?: PositionOptions): Promise<FoundPosition | undefined> {
    return findPosition(this.app, options);
  }

  /** Keeps the last known position fresh until it is switched off again. */
  watchPosition(isOn: boolean): void {
    if (isOn) this.#endWatch ??= keepPositionFresh(this.app);
    else {
      this.#endWatch?.();
      this.#endWatch = undefined;
    }
  }
  /** Begins or ends the log of positions, as the company wants it. Tells the user what is in the way. */
  getActivePosition(): Promise<void> {
    return this.#positionLog.restart();
  }

  /** Whether the device lets the app know where it is; nothing when that cannot be told. */
  async checkLocation(): Promise<boolean | undefined> {
    return this.app.platform.device.isLocationOn?.();
  }

  /** Lets the device's own navigation app lead the user there. Where there is none, he is told the place. */
  async navigate(to: GeoPoint): Promise<void> {
    const { core, platform } = this.app;
    const from = isKnown(this.lastPosition) ? this.lastPosition : undefined;
    if (await platform.device.navigate(to, from)) return;
    await core.showMessage('noNavigation', [[to.latitude, to.longitude].join(', ')]);
  }

  // What it may be used for -----------------------------------------------------------------------------------------

  /**
   * The company may restrict a feature on certain models. Action 2 is asked before the use, which a false answer
   * forbids; action 1 right after it, and only warns. The user has been told either way.
   */
  checkHardwareFeaturesControl(feature: HardwareFeature, action: FeatureAction): boolean {
    const { core, tolka } = this.app;
    const rule = ruleFor(
      tolka.getSetting('HardwareFeaturesControl', ''),
      feature,
      action,
      this.getDeviceModel(),
    );
    if (!rule) return true;
    void core.showMessage(rule[`errorMsg${core.LangTag}`] || 'featureNotAllowed');
    return action === 1;
  }

  // Pictures and scans ----------------------------------------------------------------------------------------------

  /**
   * Takes a picture, or lets the user choose a file, and keeps it at `images/<pictureId>`. Nothing when the company does
   * not allow it here.
   */
  getCameraPicture(options: pictures.PictureOptions) {
    return pictures.getCameraPicture(this.app, options);
  }
  /** Hands over the picture itself and keeps no file. */
  getCameraPictureFoil(options: Parameters<typeof pictures.getCameraPictureFoil>[1] = {}) {
    return pictures.getCameraPictureFoil(this.app, options);
  }
  /** Makes a picture file smaller; it keeps its proportions. */
  resizeImage(options: pictures.Resizing) {
    return pictures.resizeImage(this.app, options);
  }

  /** Looks for a barcode with the camera, or lets the user type it. It goes the way of all scans, to `core.readBarcode`. */
  showBarcodeScanner(): Promise<void> {
    this.#scan ??= this.#scanWithCamera().finally(() => {
      this.#scan = undefined;
    });
    return this.#scan;
  }

  async #scanWithCamera(): Promise<void> {
    if (!this.checkHardwareFeaturesControl('barcode', 2)) return;
    const text = await this.app.core.addPanelModal('core-barcodescanner');
    if (text) this.app.core.readBarcode(text);
  }

  /** The scanner that is built into the device is paused while its camera is in use. */
  startBarcode(): void {
    switchScanners(this.app, true);
  }
  stopBarcode(): void {
    switchScanners(this.app, false);
  }
  /** Joins that scanner to the app, where its model and the company allow it. */
  listenToScanners(): void {
    listenToScanners(this.app);
  }
  honeywellPluginSetProperty(): void {
    setScannerProperties(this.app);
  }

  copyToClipboard(text: string): Promise<boolean> {
    return this.app.platform.device.copyText(text);
  }

  /** What was said, as text; nothing when nobody spoke or the device cannot listen. */
  identifySpeech(): Promise<string | undefined> {
    return this.app.platform.device.listen(this.app.core.LangCode);
  }

  // Printers, payments and messages of the company -------------------------------------------------------------------

  /** Small printers: those on this device's own Bluetooth, or the computer in the network that the deployment names. */
  get bluetooth(): BluetoothSerial | undefined {
    const { core, platform } = this.app;
    const address = core.getSetting('PrinterUrl', '');
    return address
      ? networkPrinter((...request) => platform.fetch(...request), address)
      : platform.device.bluetooth;
  }

  /** Sends a print to a Bluetooth printer. Nothing when the company does not allow it here. */
  sendBluetooth(print: BluetoothPrint) {
    return sendBluetooth(this.app, print);
  }

  /** Terminal apps on this device, or the terminal in the network that the deployment names. */
  get cardTerminals(): CardTerminals | undefined {
    const { core, platform } = this.app;
    const address = core.getSetting('PaymentTerminalUrl', '');
    this.#cardTerminals ??=
      platform.device.cardTerminals ??
      (address ? networkTerminals((...request) => platform.fetch(...request), address) : undefined);
    return this.#cardTerminals;
  }

  /** Lets the payment terminals add up what was paid, if the company wants it at this moment. */
  geideaPaymentGatewayReconciliation(method: ReconciliationMethod): Promise<void> {
    return reconcile(this.app, GEIDEA_TERMINAL, method);
  }
  geideaNearpayPaymentGatewayReconciliation(method: ReconciliationMethod): Promise<void> {
    return reconcile(this.app, NEARPAY_TERMINAL, method);
  }

  /** Takes a payment with "momkinPay", opens the cash drawer and the like. What a device refuses it tells in its own words. */
  askPaymentDevice<Name extends PaymentRequest>(
    name: Name,
    ...request: Parameters<PaymentDevices[Name]>
  ): Promise<PaymentAnswer> {
    return askPaymentDevice(this.app, name, ...request);
  }

  /** Lets the drawer of the till spring open. Where that fails, he is told. */
  async openCashDrawer(): Promise<void> {
    const asked = await this.askPaymentDevice('openCashDrawer');
    if (!asked.ok) await this.app.core.showMessage(asked.message);
  }

  /** Lets the company reach the device, where a push service exists. */
  registerPushNotification(): void {
    registerPushNotification(this.app);
  }

  // Files, by names below the app's data folder -------------------------------------------------------------------------

  downloadFile(options: files.Download) {
    return files.downloadFile(this.app, options);
  }
  uploadFile(options: files.Upload) {
    return files.uploadFile(this.app, options);
  }
  /** Takes the place of an earlier file of that name. */
  writeFile({ fileName, fileData }: files.WrittenFile) {
    return attempt(() => this.app.platform.storage.files.write(fileName, fileData));
  }
  /** The text of a file; empty when there is none. */
  readFile({ fileName }: files.FileName) {
    return files.readText(this.app, fileName);
  }
  deleteFile({ fileName }: files.FileName) {
    return attempt(() => this.app.platform.storage.files.delete(fileName));
  }
  copyFile(options: files.Copy) {
    return files.copyFile(this.app, options);
  }
  /** The names of the files in a folder. */
  getFiles(folder: string) {
    return files.listFiles(this.app, folder);
  }

  /** Hands a PDF file to the device's own print dialog. */
  print({ fileName }: files.FileName) {
    return files.printFile(this.app, fileName);
  }
  /** Shows a file of any kind, in another app where that knows it better. */
  openFile(options: files.FileName & { name: string }) {
    return files.openFile(this.app, options);
  }

  /** Puts the data of the downloaded package in the place of the database in use. */
  extractDownload() {
    return files.extractDownload(this.app);
  }
  /** Writes all rows that were made on the device into a package for the company. */
  extractBackup() {
    return attempt(() => this.app.data.exportPackage(files.BACKUP_PACKAGE));
  }
}

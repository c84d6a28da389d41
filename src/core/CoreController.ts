/**
 * The shell, as every screen and controller sees it (`this.core`). One line for each thing it offers; the folders
 * beside this file hold how it is done.
 */
import type { App, AppType } from '../app.ts';
import type { Text } from '../base/translations.ts';
import type { DeviceSettings, SettingValue } from '../data/DeviceSettings.ts';
import { Clock } from './clock/Clock.ts';
import { Images } from './images/Images.ts';
import { type Language, Locale } from './locale/Locale.ts';
import { WrongTries } from './login/WrongTries.ts';
import type { NewMessageBoxOptions } from './messages/core-newmessagebox.ts';
import {
  type BusyOptions,
  type ConfirmOptions,
  type InputOptions,
  type Mask,
  type MenuListOptions,
  Messages,
  type NoticeOptions,
} from './messages/Messages.ts';
import { Dispatch } from './screens/Dispatch.ts';
import type { PushMessage, ScreenController } from './screens/ScreenController.ts';
import { ScreenStack } from './screens/ScreenStack.ts';
import type { Titlebar } from './screens/screen.ts';
import type { AnswerOf, Code, ConfigFor, DialogConfigFor, ScreenOf } from './screens/screenCodes.ts';
import { Ticks } from './screens/Ticks.ts';
import { AppUpdate } from './update/AppUpdate.ts';
import { release } from './update/release.ts';

// biome-ignore format: one line for each thing that the shell offers
export class CoreController {
  readonly hhVersion = release.hhVersion;
  readonly hhBuild = release.hhBuild;
  readonly AppPackageVersionNumber = release.AppPackageVersionNumber;
  readonly appName = 'com.tolka.tolka';
  readonly hhType: AppType;
  readonly deviceType: 'Desktop' | 'Tablet' | 'Phone';

  readonly app: App;
  readonly settings: DeviceSettings;
  readonly clock: Clock;
  readonly ticks: Ticks;
  readonly locale: Locale;
  readonly screens: ScreenStack;
  readonly messages: Messages;
  readonly dispatch: Dispatch;
  readonly images: Images;
  readonly update: AppUpdate;
  /** Lets nobody find a code or a password by trying. */
  readonly tries: WrongTries;

  #draw: (() => void)[] = [];

  constructor(app: App, hhType: AppType) {
    this.app = app;
    this.hhType = hhType;
    this.deviceType = app.platform.device.deviceType;
    this.settings = app.data.settings;
    this.clock = new Clock(app);
    this.ticks = new Ticks(app);
    this.locale = new Locale(app);
    this.screens = new ScreenStack(app);
    this.messages = new Messages(app);
    this.dispatch = new Dispatch(app);
    this.images = new Images(app);
    this.update = new AppUpdate(app);
    this.tries = new WrongTries(app);
  }

  /** The variant of texts and rules for the company that the device serves. */
  get customerId() { return this.settings.getIntSetting('customerId', 0); }
  /** The version of the table definitions, sent with every synchronisation. */
  get hhDbVersion() { return this.app.data.getVersion(); }

  // Device settings ---------------------------------------------------------------------------------------------

  getSetting(key: string): string | undefined;
  getSetting(key: string, otherwise: string): string;
  getSetting(key: string, otherwise?: string) { return this.settings.getSetting(key, otherwise as string); }
  getIntSetting(key: string): number | undefined;
  getIntSetting(key: string, otherwise: number): number;
  getIntSetting(key: string, otherwise?: number) { return this.settings.getIntSetting(key, otherwise as number); }
  getObjectSetting<Value>(key: string): Value | undefined;
  getObjectSetting<Value>(key: string, otherwise: Value): Value;
  getObjectSetting<Value>(key: string, otherwise?: Value) { return this.settings.getObjectSetting(key, otherwise as Value); }
  getDateSetting(key: string): Date | undefined;
  getDateSetting(key: string, otherwise: Date): Date;
  getDateSetting(key: string, otherwise?: Date) { return this.settings.getDateSetting(key, otherwise as Date); }
  /** Stored with the next commit. What must change together with rows is set by their transaction instead. */
  setSetting(key: string, value: SettingValue) { this.settings.setSetting(key, value); }

  // Screens and dialogs -----------------------------------------------------------------------------------------

  /** Open screens, the lowest first. */
  get panels(): readonly ScreenController[] { return this.screens.panels; }
  get activePanel(): ScreenController | undefined { return this.screens.activePanel; }
  /** Open dialogs, the lowest first. */
  get modalPanels(): readonly ScreenController[] { return this.screens.modalPanels; }
  /** Opens the screen of a code on top. Answers it once it is in place; nothing when it was open already or refused. */
  addPanel<Given extends string>(code: Code<Given>, ...[config]: ConfigFor<Given>) {
    return this.screens.addPanel(code, config) as Promise<ScreenOf<Given> | undefined>;
  }
  /** Closes the top screen, or the given one wherever it lies. */
  removePanel(panel?: ScreenController) { return this.screens.removePanel(panel); }
  /** Opens a dialog and waits for its answer; none when the user dismissed it. */
  addPanelModal<Given extends string>(code: Code<Given>, ...[config]: DialogConfigFor<Given>) {
    return this.screens.addPanelModal(code, config) as Promise<AnswerOf<Given> | undefined>;
  }
  /** Closes the top dialog without an answer. */
  removePanelModal() { this.screens.removePanelModal(); }
  closeModal(dialog: ScreenController, answer?: unknown) { this.screens.closeModal(dialog, answer); }
  getActiveModal() { return this.screens.modalPanels.at(-1); }
  /** The open screen of this code's type, such as `tolka-home`. */
  getViewController(screenType: string) { return this.screens.getViewController(screenType); }
  showHelpPanel() { return this.screens.showHelpPanel(); }
  /** Puts unsaved values of a screen where a restart finds them. */
  addRuntime(screen: ScreenController, key: string, data?: object) { this.screens.runtime.add(screen, key, data); }
  saveRuntimeCard(screen: ScreenController, itemId: string) { this.screens.runtime.saveCard(screen, itemId); }
  setTitlebar(titlebar?: Titlebar) { this.screens.titlebar.set(titlebar); }
  get searchIsActive() { return this.screens.titlebar.searchIsActive; }
  /** Ends the title-bar search, if one is open. */
  endSearch() { this.screens.titlebar.endSearch(); }
  onPanelChange(event: string, data: object) { this.screens.onPanelChange(event, data); }

  // Messages ----------------------------------------------------------------------------------------------------

  /** A notice with one key; goes on when the user has closed it. A text that is no key is shown as it is. */
  showMessage(key: string, params: readonly unknown[] = [], options: NoticeOptions = {}): Promise<void> {
    return this.messages.showMessage(key, params, options);
  }
  /** Says what was done, in a line that goes by itself: nobody has to close it, and nothing waits for it. */
  tell(key: string, params: readonly unknown[] = []) { this.messages.tell(key, params); }
  /** A question: true for yes, false for no, nothing when it was dismissed. */
  showConfirmMessage(key: string, params: readonly unknown[] = [], options: ConfirmOptions = {}) {
    return this.messages.showConfirmMessage(key, params, options);
  }
  /** Covers the app while the work runs, and uncovers it however the work ends. */
  busy<Result>(key: string, work: (mask: Mask) => Promise<Result>, options: BusyOptions = {}) { return this.messages.busy(key, work, options); }
  /** Tells how far the work is that covers the app. Without such work there is no mask, and nothing is told. */
  setMask(key: string, params: readonly unknown[] = []) { this.messages.setMask(key, params); }
  /** A list to pick from; answers the chosen record. */
  showMenuList<Row extends object>(options: MenuListOptions<Row>) { return this.messages.showMenuList(options); }
  /** Asks for a line of text; nothing when it was not confirmed. */
  showInput(key: string, options: InputOptions = {}) { return this.messages.showInput(key, options); }
  /** A message with fields and keys of its own; answers the key that was tapped and what was entered. */
  showNewMessageBox<Data extends object>(options: NewMessageBoxOptions<Data>) { return this.messages.showNewMessageBox(options); }

  // Texts and languages -----------------------------------------------------------------------------------------

  get LangCode(): Language { return this.locale.LangCode; }
  /** The suffix of the language's columns in master data: "Lan1" to "Lan3". */
  get LangTag() { return this.locale.LangTag; }
  get LangDir() { return this.locale.LangDir; }
  getText(text: Text | string, params: readonly unknown[] = [], featureCode?: string) {
    return this.locale.getText(text, params, featureCode);
  }
  getFormatString(key: string, params: readonly unknown[] = []) { return this.locale.getFormatString(key, params); }
  /** The value of a record in the user's language: `lan(customer, 'CustomerDesc')`. */
  lan(record: object, field: string) { return this.locale.lan(record, field); }
  changeLanguageTo(code: Language) { this.locale.changeLanguageTo(code); }

  // Time, scans, pushes -----------------------------------------------------------------------------------------

  /** The current time, corrected to the company server's clock. */
  getDate() { return this.clock.getDate(); }
  readBarcode(text: string) { this.dispatch.readBarcode(text); }
  /** A key pressed outside of all fields, and what was typed since the last Enter. */
  accessNumpadByKeyboard(keyCode: number, typed: string) { return this.dispatch.accessNumpadByKeyboard(keyCode, typed); }
  pushNotification(message: PushMessage) { this.dispatch.pushNotification(message); }

  // Drawing -----------------------------------------------------------------------------------------------------

  /** Draws the app anew, soon and once. Handlers need not ask: it happens when they have run. */
  redraw(): void {
    for (const draw of this.#draw) draw();
  }

  onRedraw(draw: () => void): void {
    this.#draw.push(draw);
  }

  /**
   * Runs a handler of the user interface: draws at once and when it has settled, and reports what it throws. May be
   * awaited, and never fails itself.
   */
  async run(handler: () => unknown): Promise<void> {
    try {
      const settled = handler();
      this.redraw();
      await settled;
    } catch (error) {
      this.messages.reportDefect(error);
    }
    this.redraw();
  }
}

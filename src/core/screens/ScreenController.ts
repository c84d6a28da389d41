/**
 * The base of every screen and dialog: what the shell gives to a screen, and the members by which it may take part.
 * A controller holds state and handlers and knows no DOM, so tests run it without a browser.
 */
import type { TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { MapHost, MapTiles } from '../../kit/map/map.ts';
import type { PictureHost } from '../../kit/picture.ts';
import type { MenuController } from '../menu/MenuController.ts';
import type { Right } from '../product/privileges.ts';
import type { RuntimeEntry } from './Runtime.ts';
import type { ScreenConfig, ScreenDefinition, Titlebar } from './screen.ts';
import type { SearchHit } from './TitlebarState.ts';

/** The answer of an `initPanel` that does not want its screen shown; made by `refuse`. */
export const REFUSED = Symbol('refused');

/** An inner page of a screen. The one being left may refuse, also after asking the user or the service. */
export interface Page {
  /** The view's name for it. */
  name: string;
  titlebar?: Titlebar | undefined;
  confirmContainer?: () => boolean | Promise<boolean>;
}

export interface PushMessage {
  NotificationType: number | string;
  [field: string]: unknown;
}

export abstract class ScreenController<Config extends object = object, Answer = unknown>
  implements MapHost, PictureHost
{
  readonly app: App;
  definition!: ScreenDefinition;
  /** The full code that the screen was opened with: its identity. */
  panelCode = '';
  /** What it was opened with. */
  config!: Config & ScreenConfig;
  /** The screen that was active when this one opened. */
  parentPanel: ScreenController | undefined;
  featureCode: string | undefined;
  PanelRestrictioncode: string | undefined;
  titlebar: Titlebar | undefined;
  /** The inner page shown now; none on a screen of one page. */
  page: Page | undefined;
  /** The pages to go back to. */
  containerList: Page[] = [];
  /** Dialogs only: 1 for the lowest. */
  modalIndex = 0;
  /** The screen that a dialog in the place of a foot belongs to. */
  inFootOf: ScreenController | undefined;

  constructor(app: App) {
    this.app = app;
  }

  // Members that a screen offers when it wants to be asked.

  /**
   * The right to the document that is made here: `right = (): Right => ({ makes: ['RECEIPT'] });`. Who lacks it does not get in,
   * whatever road has led him here.
   */
  right?(): Right;
  /** Prepares the screen before it is shown. Whatever it answers shows the screen, except `this.refuse(...)`. */
  initPanel?(config: Config & ScreenConfig): unknown;
  /** Called in place of `initPanel` when the open screen is asked for again. */
  refreshPanel?(config: Config & ScreenConfig): unknown;
  onRemovePanel?(): void;
  /** The screen above has closed, and this one is on top again. */
  onDialogClose?(closed: ScreenController): unknown;
  /** True when the screen dealt with the back key itself. */
  onBackButtonTap?(): boolean | Promise<boolean>;
  /** A menu entry that is an action of this screen. */
  onMenuButtonTap?(menuCode: string): unknown;
  /** An option button of the title bar that the shell does not know. */
  onTitlebarButtonTap?(key: string): unknown;
  /** The number that counts, such as a running total: in the title bar while a dialog covers the foot where it stands. */
  titlebarTotal?(): TemplateResult;
  /** Text typed into the title bar: narrows what the screen shows. The empty text ends the search. */
  geTitlebarSearchData?(text: string): unknown;
  /** Text typed into the search panel of the title bar: the findings, of which one may be chosen. */
  getSearchData?(text: string): SearchHit[];
  onSearch?(key: string): unknown;
  readBarcode?(text: string): unknown;
  /** Whether a scan is one of goods that are sold here: then no dialog above takes it for something else. */
  sellsCode?(scan: string): boolean;
  accessNumpadByKeyboard?(keyCode: number, typed: string): unknown;
  pushNotification?(message: PushMessage): unknown;
  /** Called every 60 seconds, and every second. */
  refreshInterval?(): unknown;
  refreshIntervalPerSecound?(): unknown;
  changeLanguage?(): unknown;
  refreshHome?(): unknown;
  /**
   * Something was saved, cancelled or downloaded since this screen has read its data: now, or while it lay under others. It reads them anew, and
   * keeps what was entered. What has come last is named; there may have been more.
   */
  onPanelChange?(event: string, data: object): unknown;

  get core() {
    return this.app.core;
  }
  get tolka() {
    return this.app.tolka;
  }
  get utils() {
    return this.app.utils;
  }
  get data() {
    return this.app.data;
  }
  get sync() {
    return this.app.sync;
  }
  get device() {
    return this.app.device;
  }
  get action() {
    return this.app.action;
  }
  get customer() {
    return this.app.customer;
  }
  get menu(): MenuController {
    return this.app.menu;
  }

  /** The name other screens know it by, such as "customerlist". */
  get type(): string {
    return this.definition.type;
  }

  /** The dialog that stands in the place of this screen's foot, such as the keypad that a tap on another row moves on. */
  get dialogInFoot(): ScreenController | undefined {
    return this.core.modalPanels.findLast(({ inFootOf }) => inFootOf === this);
  }

  /** A text in the language of the user, with the variant for this feature, app type and company. */
  text(text: Text | string, ...params: unknown[]): string {
    return this.core.getText(text, params, this.featureCode);
  }

  /** The value of a record in the user's language: `lan(customer, 'CustomerDesc')`. */
  lan(record: object, field: string): string {
    return this.core.lan(record, field);
  }

  /** The field that `focusField` has named, until it has the cursor. */
  fieldToFocus: string | undefined;

  /** Puts the cursor into a field, such as the first one of a new page, with its text selected, so that typing replaces it. */
  focusField(key: string): void {
    this.fieldToFocus = key;
  }

  /** Tells what is wrong with a field. Then the cursor is back in it. */
  async refuseField(key: string, message: string, params: readonly unknown[] = []): Promise<void> {
    await this.core.showMessage(message, params);
    this.focusField(key);
  }

  /** What was kept of this screen with `core.addRuntime` and `core.saveRuntimeCard` when the app was killed. */
  get runtime(): RuntimeEntry | undefined {
    return this.core.screens.runtime.entry(this);
  }

  /** There is unsaved work to go on with. */
  get isBegun(): boolean {
    return Object.keys(this.runtime?.d ?? {}).length > 0;
  }

  view(): TemplateResult {
    return this.definition.view(this);
  }

  /** Keeps the screen from opening, as an answer of `initPanel`, and says why. `return this.refuse('InvalidOwnerVan')` */
  refuse(message?: string, ...params: unknown[]): typeof REFUSED {
    if (message) void this.core.showMessage(message, params);
    return REFUSED;
  }

  /**
   * Goes to an inner page; the back key returns to the page left, which is then as it was: its title bar, the place of its
   * list, what had the focus. The first page is where the screen begins: it is mostly opened in `initPanel`, and the back
   * key leaves the screen from there.
   */
  openPage(page: Page): void {
    if (this.page) this.containerList.push(Object.assign(this.page, { titlebar: this.titlebar }));
    this.#showPage(this.page ? { ...page } : { titlebar: this.titlebar, ...page });
  }

  /** Goes back one page, unless the page refuses to be left. Answers whether there was a page to go back to. */
  async closePage(): Promise<boolean> {
    const previous = this.containerList.at(-1);
    if (!previous) return false;
    if (this.page?.confirmContainer && !(await this.page.confirmContainer())) return true;
    if (this.containerList.at(-1) !== previous) return true; // left in another way while the question was open
    this.containerList.pop();
    this.#showPage(previous);
    return true;
  }

  #showPage(page: Page): void {
    this.core.endSearch();
    this.page = page;
    this.titlebar = page.titlebar ?? this.definition.titlebar;
    this.core.redraw();
  }

  /** For `refreshPanel`: begins anew with something else, such as the next salesman. */
  async openAnew(config: object): Promise<void> {
    this.core.removePanel(this);
    await this.core.addPanel(this.panelCode, config);
  }

  /** Dialogs: closes this dialog and gives the answer to its opener; none when the user dismissed it. */
  close(answer?: Answer): void {
    this.core.closeModal(this, answer);
  }

  // What the kit asks of the screen that its labels, pictures and maps belong to.

  now(): Date {
    return this.core.getDate();
  }

  guardTap(): Promise<boolean> {
    return this.tolka.checkChangeDate();
  }

  run(handler: () => unknown): void {
    this.core.run(handler);
  }

  readFile(fileName: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
    return this.app.platform.storage.files.read(fileName);
  }

  get mapTiles(): MapTiles | undefined {
    return this.sync.mapTiles;
  }

  /** Labels hide their optional parts, on every screen alike. */
  setAutoHide(value: number): void {
    this.core.setSetting('AutoHide', value);
  }
}

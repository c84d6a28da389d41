/**
 * The two stacks on which the whole user interface runs: open screens, of which the top one is active, and dialogs
 * above them. Everything is opened by its code: the name of its module, where wanted followed by a configuration, as
 * in `sales-invoice.{featureCode:'QUO'}`. The whole code is the identity of the open screen.
 */
import type { App } from '../../app.ts';
import { nextTurn } from '../../data/database/OpenTransaction.ts';
import { type KeptScreen, Runtime } from './Runtime.ts';
import { findScreen } from './registry.ts';
import { REFUSED, type ScreenController } from './ScreenController.ts';
import type { ScreenConfig } from './screen.ts';
import { TitlebarState } from './TitlebarState.ts';

/**
 * How a dialog lies on the app, besides its own keys. There are four places, and each has the size that reads best:
 * over the whole app, at the edge of a wide screen, beside an element of it, and else in its middle. On phones all but
 * the first rise from below. Other sizes and offsets may be given and change nothing.
 */
export interface DialogConfig extends ScreenConfig {
  /** A tap beside the dialog closes it. */
  hideOnTap?: boolean;
  hideOnMaskTap?: boolean;
  /** "100%" in both covers the app. */
  width?: string;
  height?: string;
  /** At the edge of a wide screen. */
  right?: string | number;
  /** Beside this element on a wide screen, pointing at it. */
  dom?: Element | undefined;
}

/** Dialogs that cover the app are screens in all but name; the others are sheets. */
export const coversApp = (dialog: ScreenController): boolean => {
  const { width, height } = dialog.config as DialogConfig;
  return dialog.definition.coversApp || (width === '100%' && height === '100%');
};

export class ScreenStack {
  panels: readonly ScreenController[] = [];
  modalPanels: readonly ScreenController[] = [];
  /** The screen that is seen. A screen opened silently is active, but not seen until something brings it up. */
  shownPanel: ScreenController | undefined;

  readonly titlebar: TitlebarState;
  readonly runtime: Runtime;

  #app: App;
  /** Codes of the screens that are being prepared. */
  #opening = new Set<string>();
  /** For each screen that is being prepared, the dialogs that were open when it was asked for. */
  #preparing: (readonly ScreenController[])[] = [];
  #answers = new Map<ScreenController, (answer: unknown) => void>();
  #explained = new WeakSet<ScreenController>();
  /** How many changes of the data there were, and how many of them each screen knows. */
  #changes = 0;
  /** Which of them has brought new data last. */
  #download = 0;
  #known = new WeakMap<ScreenController, number>();
  #lastChange: [event: string, data: object] = ['', {}];

  constructor(app: App) {
    this.#app = app;
    this.titlebar = new TitlebarState(app);
    this.runtime = new Runtime(app);
  }

  get activePanel(): ScreenController | undefined {
    return this.panels.at(-1);
  }

  /** Something was asked for and is not there yet. While it asks the user a question, it is he who is waited for. */
  get isPreparing(): boolean {
    const dialogs = this.#preparing.at(-1);
    return dialogs !== undefined && this.isTop(dialogs);
  }

  /** No dialog has opened above these. */
  isTop(dialogs: readonly ScreenController[]): boolean {
    return this.modalPanels.every((dialog) => dialogs.includes(dialog));
  }

  /** The side menu lies over the screen with the dialog in its foot, and under all other dialogs. */
  get isMenuOnTop(): boolean {
    const top = this.modalPanels.at(-1);
    return this.#app.menu.isShown && (!top || top.inFootOf !== undefined);
  }

  getViewController(screenType: string): ScreenController | undefined {
    return this.panels.find((screen) => screenTypeOf(screen.panelCode) === screenType);
  }

  async addPanel(code: string, config?: ScreenConfig): Promise<ScreenController | undefined> {
    // A second tap while the screen is still being prepared opens nothing twice.
    if (!code || this.#opening.has(code)) return undefined;
    if (!this.#app.sync.checkIfSyncComplete(code)) return undefined;
    this.titlebar.endSearch();

    const open = this.panels.find((screen) => screen.panelCode === code);
    if (open) {
      await this.#bringUp(open, config ?? (await literalOf(code)));
      return undefined;
    }

    const wasAtLogin = this.#isAtLogin;
    this.#opening.add(code);
    try {
      return await this.#preparation(async () => {
        const screen = await this.#create(code, config ?? (await literalOf(code)));
        if (!screen || !this.#mayOpen(screen)) return undefined;
        this.runtime.findAgain(code, config);
        const wasKept = this.runtime.entry(screen) !== undefined;
        let isOpen = false;
        try {
          const isReady = await this.#isReady(screen);
          // Another screen may have opened in the meantime, or he has signed out.
          isOpen = isReady && this.#mayOpen(screen) && (wasAtLogin || !this.#isAtLogin);
        } finally {
          if (!isOpen) this.runtime.refused(screen, wasKept);
        }
        if (!isOpen) return undefined;
        this.#push(screen, config);
        return screen;
      });
    } finally {
      this.#opening.delete(code);
    }
  }

  /** Closes a screen whose work is not given up: it waits for its user, and for the customer that it is for. */
  setAside(screen: ScreenController): void {
    const isKept = this.runtime.entry(screen) !== undefined;
    this.runtime.setAside(screen.panelCode);
    this.removePanel(screen, !isKept);
  }

  /** Closes the top screen, or the given one wherever it lies. */
  removePanel(screen = this.activePanel, isGivenUp = true): void {
    if (!screen || !this.panels.includes(screen)) return;
    const wasTop = screen === this.activePanel;
    this.titlebar.endSearch();
    this.panels = this.panels.filter((other) => other !== screen);
    // Whatever it fails to tidy up, it is closed.
    if (isGivenUp) this.#app.core.run(() => screen.onRemovePanel?.());
    this.runtime.closed(screen);
    this.runtime.restack(this.panels);

    const top = this.activePanel;
    if (wasTop || screen === this.shownPanel) this.shownPanel = top;
    this.#closeLeftInFeet();
    this.tellInSight();
    if (wasTop && top?.onDialogClose) this.#app.core.run(() => top.onDialogClose?.(screen));
    this.#app.menu.refreshMenuOpenState();
    this.#app.core.redraw();
    this.#explainNew(this.shownPanel);
  }

  async addPanelModal(code: string, config: ScreenConfig = {}): Promise<unknown> {
    if (!code) return undefined;
    const dialog = await this.#preparation(async () => {
      const created = await this.#create(code, config);
      return created && (await this.#isReady(created)) ? created : undefined;
    });
    if (!dialog) return undefined;
    dialog.modalIndex = (this.modalPanels.at(-1)?.modalIndex ?? 0) + 1;
    if (dialog.definition.inFoot) dialog.inFootOf = this.#screenWithFoot();

    const answer = new Promise<unknown>((resolve) => this.#answers.set(dialog, resolve));
    // One dialog of a kind: who opened the other is told that his question will not be answered.
    const other = this.modalPanels.find(({ definition }) => definition === dialog.definition);
    this.modalPanels = [...this.modalPanels, dialog];
    if (other && !dialog.definition.stacks) this.closeModal(other);
    this.#app.core.redraw();
    return answer;
  }

  /** The dialog closes before its opener goes on. */
  closeModal(dialog: ScreenController, answer?: unknown): void {
    if (!this.modalPanels.includes(dialog)) return;
    this.modalPanels = this.modalPanels.filter((other) => other !== dialog);
    this.#app.core.run(() => dialog.onRemovePanel?.());
    if (this.titlebar.search?.screen === dialog) this.titlebar.endSearch();
    this.#answers.get(dialog)?.(answer);
    this.#answers.delete(dialog);
    this.#closeLeftInFeet();
    this.#app.core.redraw();
  }

  /** Brings the dialog that was opened with this configuration above all others. */
  raise(config: DialogConfig): void {
    const opened = this.modalPanels.filter((dialog) => dialog.config === config);
    this.modalPanels = [...this.modalPanels.filter((dialog) => !opened.includes(dialog)), ...opened];
    this.#app.core.redraw();
  }

  removePanelModal(): void {
    const top = this.modalPanels.at(-1);
    if (top) this.closeModal(top);
  }

  /** A tap beside the dialog: the dialog may deal with it as with its back key. */
  async onMaskTap(dialog: ScreenController): Promise<void> {
    const { hideOnTap, hideOnMaskTap } = dialog.config as DialogConfig;
    if (hideOnTap || hideOnMaskTap) await this.titlebar.onBackButtonTap(dialog);
  }

  /** Escape leaves what a tap beside it closes, and what has a way back: its own, a title bar, or the foot it stands in. */
  async onEscape(dialog: ScreenController): Promise<void> {
    if (dialog.onBackButtonTap || dialog.inFootOf || coversApp(dialog))
      await this.titlebar.onBackButtonTap(dialog);
    else await this.onMaskTap(dialog);
  }

  /**
   * Reopens, in their old order, the screens with unsaved work of the signed-in user and the customer at hand: silently, where the
   * login lies above them. What a colleague has open is set aside for him.
   */
  async loadRuntime(silent = true): Promise<void> {
    for (const screen of this.panels) if (this.runtime.isOfColleague(screen)) this.setAside(screen);
    const open = this.panels.map(({ panelCode }) => panelCode);
    this.#afterLogin = [];
    for (const kept of this.runtime.toRestore(open)) {
      const definition = await findScreen(screenTypeOf(kept.code), this.#isDesktop);
      if (silent && definition?.isOnline) this.#afterLogin.push(kept);
      else await this.#reopen(kept, silent);
    }
  }

  #afterLogin: KeptScreen[] = [];
  /** What could not come back before: nobody waits for the company to sign in. */
  async loadAfterLogin(): Promise<void> {
    for (const kept of this.#afterLogin.splice(0)) await this.#reopen(kept, false);
  }

  async #reopen({ code, config }: KeptScreen, silent: boolean): Promise<void> {
    // What cannot be brought back must not keep the app from starting.
    await this.#app.core.run(async () =>
      this.addPanel(code, { ...(await literalOf(code)), ...config, silent }),
    );
    if (!this.panels.some(({ panelCode }) => panelCode === code)) this.runtime.setAside(code);
  }

  /** Explains the active screen. */
  async showHelpPanel(): Promise<void> {
    if (this.activePanel?.definition.help) await this.addPanelModal('core-help');
    else await this.#app.core.showMessage('noHelp');
  }

  /** Screens explain themselves when they are seen first, until the user has had enough of it. */
  #explainNew(screen: ScreenController | undefined): void {
    const { core } = this.#app;
    if (!screen?.definition.help || this.#explained.has(screen)) return;
    this.#explained.add(screen);
    if (core.getIntSetting('showHelpNextTime', 1) === 1) core.run(() => this.showHelpPanel());
  }

  /** Something was saved, cancelled, downloaded or sent: what screens have read of it is old. Called where that happens, for all of them. */
  onPanelChange(event: string, data: object): void {
    this.#changes++;
    this.#lastChange = [event, data];
    if (event === 'download') this.#download = this.#changes;
    this.tellInSight();
  }

  /**
   * Whoever looks at a screen sees at once what has changed. One that lies under others hears of it when it is looked at again: once, however
   * much was saved meanwhile, and nothing is read that nobody sees. So does one whose own work covers the app: if it closes with what it has saved,
   * it is not told at all. Only new data reach it in the midst of that, since what is being saved has to fit them.
   */
  tellInSight(): void {
    nextTurn(() => {
      const { core } = this.#app;
      const due = core.messages.isWorking ? this.#download : this.#changes;
      for (const screen of [this.shownPanel, ...this.modalPanels]) {
        if (!screen || this.#known.get(screen)! >= due) continue;
        this.#known.set(screen, this.#changes);
        if (screen.onPanelChange) core.run(() => screen.onPanelChange?.(...this.#lastChange));
      }
    });
  }

  get #isAtLogin(): boolean {
    return this.activePanel?.panelCode === 'core-login';
  }

  get #isDesktop(): boolean {
    return this.#app.core.deviceType === 'Desktop';
  }

  /** Tells the user that his tap was taken, should the work need a moment. */
  async #preparation<Result>(work: () => Promise<Result>): Promise<Result> {
    const { core } = this.#app;
    const dialogs = [...this.modalPanels];
    this.#preparing = [...this.#preparing, dialogs];
    core.redraw();
    try {
      return await work();
    } finally {
      this.#preparing = this.#preparing.filter((other) => other !== dialogs);
      core.redraw();
    }
  }

  async #create(code: string, config: ScreenConfig): Promise<ScreenController | undefined> {
    const definition = await findScreen(screenTypeOf(code), this.#isDesktop);
    if (!definition) {
      void this.#app.core.showMessage('screenNotAvailable');
      return undefined;
    }
    const screen = new definition.controller(this.#app);
    this.#known.set(screen, this.#changes);
    screen.definition = definition;
    screen.panelCode = code;
    screen.config = config;
    screen.parentPanel = this.activePanel;
    screen.titlebar = definition.titlebar;
    screen.featureCode = config.featureCode ?? screen.featureCode;
    screen.PanelRestrictioncode = config.PanelRestrictioncode ?? screen.PanelRestrictioncode;
    return screen;
  }

  #mayOpen(screen: ScreenController): boolean {
    if (!this.activePanel || !isRestricted(this.activePanel, screen)) return true;
    void this.#app.core.showMessage('closeOpenPanel');
    return false;
  }

  /** Whether a screen may open: its user has the right to it, and the screen itself has no objection. */
  async #isReady(screen: ScreenController): Promise<boolean> {
    const { core, data, tolka } = this.#app;
    const right = screen.right?.();
    if (right && !(await data.transaction((tx) => tolka.hasRight(tx, right, screen.isBegun)))) {
      void core.showMessage('NoPrivilegeToAccess');
      return false;
    }
    return (await screen.initPanel?.(screen.config)) !== REFUSED;
  }

  #push(screen: ScreenController, config: ScreenConfig | undefined): void {
    const { core, menu } = this.#app;
    this.panels = [...this.panels, screen];
    if (!screen.config.silent) {
      this.shownPanel = screen;
      this.#closeLeftInFeet();
      menu.setMenuWidth(0);
    }
    this.runtime.opened(screen, config);
    this.runtime.restack(this.panels);
    menu.refreshMenuOpenState();
    core.redraw();
    if (!screen.config.silent) this.#explainNew(screen);
  }

  async #bringUp(screen: ScreenController, config: ScreenConfig): Promise<void> {
    this.panels = [...this.panels.filter((other) => other !== screen), screen];
    this.shownPanel = screen;
    this.#closeLeftInFeet();
    this.runtime.restack(this.panels);
    this.#app.menu.setMenuWidth(0);
    this.#app.menu.refreshMenuOpenState();
    this.#app.core.redraw();
    this.tellInSight();
    await screen.refreshPanel?.(config);
  }

  /** The screen in whose foot a dialog belongs. Sheets have no foot: on one of them it is a sheet as well. */
  #screenWithFoot(): ScreenController | undefined {
    const top = this.modalPanels.at(-1);
    if (!top) return this.shownPanel;
    return top.inFootOf ?? (coversApp(top) ? top : undefined);
  }

  /** Dialogs in the place of a foot go with their screen. */
  #closeLeftInFeet(): void {
    const inView = [this.shownPanel, ...this.modalPanels];
    const left = this.modalPanels.find(({ inFootOf }) => inFootOf && !inView.includes(inFootOf));
    if (left) this.closeModal(left);
  }
}

/** The module name at the head of a screen code. */
export function screenTypeOf(code: string): string {
  return code.split('.', 1)[0] ?? '';
}

/** The configuration written into a code: a relaxed literal, read as data and never run. */
async function literalOf(code: string): Promise<ScreenConfig> {
  const literal = code.split('.')[1];
  if (!literal) return {};
  const { default: json5 } = await import('json5');
  return json5.parse(literal);
}

/** Whether a screen may not lie on the active one, as both would change the same stock or the same documents. */
function isRestricted(active: ScreenController, next: ScreenController): boolean {
  const types = [active.type, next.type];
  if (types.includes('deliverynoteconversion') && types.includes('stocktaking')) return true;
  if (!active.PanelRestrictioncode || active.PanelRestrictioncode !== next.PanelRestrictioncode) return false;
  const allowed = active.definition.AllowedPanels;
  if (allowed && !allowed.includes(next.type)) return false;
  // The route list may open a stock request for a customer who is not visited.
  const isOffSiteRequest = next.panelCode.includes('isOffSite') && next.panelCode.includes('CustomerID');
  return !(active.type === 'customerlist' && isOffSiteRequest);
}
